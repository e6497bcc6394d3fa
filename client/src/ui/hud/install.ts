import { installOperations, type Joined } from "../../base/install";
import * as sets from "../sets";
import { Hud } from "./hud";

/** Everything the interface can do. Importing this file puts it on the `Hud` class, once. */
installOperations(Hud, Object.values(sets));

/** The same as a type: what `this` can do inside every set. */
export interface HudFeatures extends Joined<typeof sets> {}

/** The HUD with all its operations. Create it once the page's elements exist. */
export { Hud };
