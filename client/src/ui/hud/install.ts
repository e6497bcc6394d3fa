import { installOperations } from "../../base/install";
import { itemPictureOps } from "../icons/item-pictures";
import { actionButtonOps } from "../input/action-buttons";
import { heldInputOps } from "../input/held-input";
import { joystickOps } from "../input/joystick";
import { keyboardOps } from "../input/keyboard";
import { minimapOps } from "../maps/minimap";
import { regionMapOps } from "../maps/region-map";
import { chatPanelOps } from "../panels/chat";
import { dragOps } from "../panels/drag";
import { inventoryPanelOps } from "../panels/inventory";
import { lootPanelOps } from "../panels/loot";
import { mapPanelOps } from "../panels/map";
import { panelWindowOps } from "../panels/window";
import { screenOps } from "../screens/screen-ops";
import { floatingTextOps } from "./floating-texts";
import { frameUpdateOps } from "./frame-update";
import { hotbarViewOps } from "./hotbar-view";
import { Hud } from "./hud";
import { interactionPlateOps } from "./interaction-plate";
import { labelOps } from "./labels";
import { laterOps } from "./later";
import { layoutOps } from "./layout";
import { messageLogOps } from "./message-log";
import { noticeOps } from "./notices";
import { progressBarOps } from "./progress-bar";
import { statusRowOps } from "./status-row";

installOperations(Hud, [
  layoutOps,
  messageLogOps,
  noticeOps,
  frameUpdateOps,
  statusRowOps,
  labelOps,
  floatingTextOps,
  hotbarViewOps,
  interactionPlateOps,
  progressBarOps,
  laterOps,
  heldInputOps,
  actionButtonOps,
  joystickOps,
  keyboardOps,
  panelWindowOps,
  chatPanelOps,
  inventoryPanelOps,
  dragOps,
  lootPanelOps,
  mapPanelOps,
  minimapOps,
  regionMapOps,
  itemPictureOps,
  screenOps,
]);

/** The HUD with all its operations. Create it once the page's elements exist. */
export { Hud };
