/** Everything that loaded bodies are asked for; also what scripts find under `rig` of the debug handle. */

export { STATION_WORK } from "../../data/trade/stations";
export { animStep } from "../motion/throttle";
export { makeRigAdapter, rigOptsFrom } from "./adapter";
export { animateAnimal, makeAnimalRig } from "./animals";
export { animateRig } from "./animate-rig";
export { ARCO_CLIP } from "./choose-clip";
export { corrigePostura, endireita, rotOnlyClip } from "./clip-ops";
export { PEGA_DEDOS } from "./grip";
export { makeRigHuman } from "./human";
export { animalRig, fatorQuadril, heroiAntigo, loadRig, rigLib, rigMonster, rigReady } from "./library";
export {
  ANIMAL_BASE,
  ANIMAL_RIGS,
  ARMOR_BASE,
  CHAR_BASE,
  MANTO_ARQ,
  MONSTER_BASE,
  MONSTER_RIGS,
  OWN_PROPORTIONS,
  POSTURA,
  POSTURA_HEROI,
} from "./names";
export { CAVALEIRO, RIDE } from "./rider";
export { ganhoPele, tintaPano } from "./skin-shaders";
export { DUAS_MAOS, MINERAR_KEYS } from "./two-hands";
export { PEGA_INCLINA, WORK, WORK_GRIP } from "./work-table";
