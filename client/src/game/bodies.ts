import { bleach } from "../models/beasts/bleach";
import {
  animate,
  flash,
  flashRim,
  MONSTER_WEAPON,
  makeHumanoid,
  makeMonsterModel,
  makeRing,
  setChest,
  setHeld,
  setHelm,
  setManto,
} from "../models/models";
import { showInFront } from "../models/signals/in-front";
import type { Bodies } from "./types";

/** The bodies that the player sees. A game without a page gets others. */
export const modelBodies: Bodies = {
  monsterWeapon: MONSTER_WEAPON,
  makeHumanoid,
  makeMonsterModel,
  animate,
  setHeld,
  setHelm,
  setChest,
  setManto,
  flash,
  flashRim,
  showInFront,
  makeRing,
  bleach,
};
