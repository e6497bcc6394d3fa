/** Everything that game code needs to show an actor. These 21 names are also what scripts find under `models`. */
export { makeHumanoid, makeMonsterModel, setChest, setHelm, setManto } from "./factory";
export { animate } from "./motion/animate";
export { initModels } from "./shared";
export { flash } from "./signals/flash";
export { flashRim, RIM_COLOR, RIM_WIDTH, rimMaterial } from "./signals/outline";
export { makeRing } from "./signals/ring";
export { setHeld } from "./weapons/held";
export { makeWeapon } from "./weapons/make-weapon";
export { KNUCKLE_FIT, KNUCKLES, MONSTER_WEAPON, PEGA_Y, SHIELD_GRIP, SHIELD_GUARD } from "./weapons/tables";
