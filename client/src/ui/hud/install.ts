import { installOperations } from "../../base/install";
import { type ItemPictureOps, itemPictureOps } from "../icons/item-pictures";
import { type ActionButtonOps, actionButtonOps } from "../input/action-buttons";
import { type HeldInputOps, heldInputOps } from "../input/held-input";
import { type JoystickOps, joystickOps } from "../input/joystick";
import { type KeyboardOps, keyboardOps } from "../input/keyboard";
import { type MinimapOps, minimapOps } from "../maps/minimap";
import { type RegionMapOps, regionMapOps } from "../maps/region-map";
import { type ChatPanelOps, chatPanelOps } from "../panels/chat";
import { type DragOps, dragOps } from "../panels/drag";
import { type InventoryPanelOps, inventoryPanelOps } from "../panels/inventory";
import { type LootPanelOps, lootPanelOps } from "../panels/loot";
import { type MapPanelOps, mapPanelOps } from "../panels/map";
import { type PanelWindowOps, panelWindowOps } from "../panels/window";
import { type CrossingOps, crossingOps } from "../screens/crossing";
import { type FloatingTextOps, floatingTextOps } from "./floating-texts";
import { type FrameUpdateOps, frameUpdateOps } from "./frame-update";
import { type HotbarViewOps, hotbarViewOps } from "./hotbar-view";
import { Hud } from "./hud";
import { type InteractionPlateOps, interactionPlateOps } from "./interaction-plate";
import { type LabelOps, labelOps } from "./labels";
import { type LaterOps, laterOps } from "./later";
import { type LayoutOps, layoutOps } from "./layout";
import { type MessageLogOps, messageLogOps } from "./message-log";
import { type NoticeOps, noticeOps } from "./notices";
import { type ProgressBarOps, progressBarOps } from "./progress-bar";
import { type StatusRowOps, statusRowOps } from "./status-row";

/** Everything the interface can do. Importing this file puts it on the `Hud` class, once. Name a new set in both lists. */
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
  crossingOps,
]);

/** The same sets as a type: what `this` can do inside every one of them. */
export interface HudFeatures
  extends LayoutOps,
    MessageLogOps,
    NoticeOps,
    FrameUpdateOps,
    StatusRowOps,
    LabelOps,
    FloatingTextOps,
    HotbarViewOps,
    InteractionPlateOps,
    ProgressBarOps,
    LaterOps,
    HeldInputOps,
    ActionButtonOps,
    JoystickOps,
    KeyboardOps,
    PanelWindowOps,
    ChatPanelOps,
    InventoryPanelOps,
    DragOps,
    LootPanelOps,
    MapPanelOps,
    MinimapOps,
    RegionMapOps,
    ItemPictureOps,
    CrossingOps {}

/** The HUD with all its operations. Create it once the page's elements exist. */
export { Hud };
