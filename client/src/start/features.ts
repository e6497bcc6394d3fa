import { combatSets } from "../combat/sets";
import { basicOps } from "../game/character/basics";
import { equipLookOps } from "../game/character/equip-look";
import { heroOps } from "../game/character/hero";
import { hotbarOps } from "../game/character/hotbar";
import { inventoryOps } from "../game/character/inventory";
import { itemUseOps } from "../game/character/item-use";
import { persistenceOps } from "../game/character/persistence";
import { petOps } from "../game/character/pets";
import { resetOps } from "../game/character/reset";
import { skillOps } from "../game/character/skills";
import { chatOps } from "../game/chat";
import { chestMeshOps } from "../game/death/chest-mesh";
import { corpseOps } from "../game/death/corpses";
import { deathOps } from "../game/death/death";
import { ghostLookOps } from "../game/death/ghost-look";
import { killOps } from "../game/death/kills";
import { ownCorpseOps } from "../game/death/own-corpse";
import { playerCorpseOps } from "../game/death/player-corpses";
import { delayOps } from "../game/frame/delays";
import { updateOps } from "../game/frame/update";
import { Game } from "../game/game";
import { installGame } from "../game/install";
import { animalOps } from "../game/later/animals";
import { caravanOps } from "../game/later/caravan";
import { contractOps } from "../game/later/contracts";
import { guideOps } from "../game/later/guide";
import { islandOps } from "../game/later/island";
import { markerOps } from "../game/later/npc-markers";
import { onlineOps } from "../game/later/online";
import { specialMoveOps } from "../game/later/special-moves";
import { spellOps } from "../game/later/spells";
import { storyOps } from "../game/later/stories";
import { tradeOps } from "../game/later/trade";
import { treasureOps } from "../game/later/treasure";
import { worldEventOps } from "../game/later/world-events";
import { areaOps } from "../game/places/areas";
import { cameraOps } from "../game/places/camera";
import { gatheringOps } from "../game/places/gathering";
import { housePlacementOps } from "../game/places/house-placement";
import { interactOps } from "../game/places/interact";
import { labelOps } from "../game/places/labels";
import { lawOps } from "../game/places/law";
import { movementOps } from "../game/places/movement";
import { npcOps } from "../game/places/npcs";
import { skyOps } from "../game/places/sky";
import { targetingOps } from "../game/places/targeting";
import type { GameOptions } from "../game/types";

/**
 * Everything the game can do. Importing this file puts it on the `Game` class, once.
 * Whoever builds a feature of `game/later/` deletes its stand-in there and lists the real set here.
 */
installGame([
  // The frame and the everyday
  updateOps,
  delayOps,
  basicOps,
  chatOps,
  resetOps,
  persistenceOps,

  // The character
  heroOps,
  equipLookOps,
  inventoryOps,
  itemUseOps,
  hotbarOps,
  skillOps,
  petOps,

  // Fighting, and the creatures
  ...combatSets,

  // Death and what it leaves
  deathOps,
  ghostLookOps,
  ownCorpseOps,
  playerCorpseOps,
  corpseOps,
  killOps,
  chestMeshOps,

  // Places and people
  areaOps,
  movementOps,
  cameraOps,
  skyOps,
  interactOps,
  gatheringOps,
  npcOps,
  lawOps,
  labelOps,
  targetingOps,
  housePlacementOps,

  // Not built yet
  specialMoveOps,
  spellOps,
  animalOps,
  tradeOps,
  treasureOps,
  contractOps,
  guideOps,
  storyOps,
  caravanOps,
  islandOps,
  onlineOps,
  worldEventOps,
  markerOps,
]);

export const createGame = (options: GameOptions): Game => new Game(options);
