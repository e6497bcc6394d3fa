import { installOperations } from "../base/install";
import { type CombatOps, combatSets } from "../combat/sets";
import { type BasicOps, basicOps } from "../game/character/basics";
import { type EquipLookOps, equipLookOps } from "../game/character/equip-look";
import { type HeroOps, heroOps } from "../game/character/hero";
import { type HotbarOps, hotbarOps } from "../game/character/hotbar";
import { type InventoryOps, inventoryOps } from "../game/character/inventory";
import { type ItemUseOps, itemUseOps } from "../game/character/item-use";
import { type MealOps, mealOps } from "../game/character/meals";
import { type PersistenceOps, persistenceOps } from "../game/character/persistence";
import { type PetOps, petOps } from "../game/character/pets";
import { type ResetOps, resetOps } from "../game/character/reset";
import { type SkillUseOps, skillUseOps } from "../game/character/skill-use";
import { type SkillOps, skillOps } from "../game/character/skills";
import { type ChatOps, chatOps } from "../game/chat";
import { type ChestMeshOps, chestMeshOps } from "../game/death/chest-mesh";
import { type CorpseOps, corpseOps } from "../game/death/corpses";
import { type DeathOps, deathOps } from "../game/death/death";
import { type GhostLookOps, ghostLookOps } from "../game/death/ghost-look";
import { type KillOps, killOps } from "../game/death/kills";
import { type OwnCorpseOps, ownCorpseOps } from "../game/death/own-corpse";
import { type PlayerCorpseOps, playerCorpseOps } from "../game/death/player-corpses";
import { type DelayOps, delayOps } from "../game/frame/delays";
import { type UpdateOps, updateOps } from "../game/frame/update";
import { Game } from "../game/game";
import { type AnimalOps, animalOps } from "../game/later/animals";
import { type CaravanOps, caravanOps } from "../game/later/caravan";
import { type ContractOps, contractOps } from "../game/later/contracts";
import { type GuideOps, guideOps } from "../game/later/guide";
import { type IslandOps, islandOps } from "../game/later/island";
import { type MarkerOps, markerOps } from "../game/later/npc-markers";
import { type OnlineOps, onlineOps } from "../game/later/online";
import { type SpecialMoveOps, specialMoveOps } from "../game/later/special-moves";
import { type SpellOps, spellOps } from "../game/later/spells";
import { type StoryOps, storyOps } from "../game/later/stories";
import { type TradeOps, tradeOps } from "../game/later/trade";
import { type TreasureOps, treasureOps } from "../game/later/treasure";
import { type WorldEventOps, worldEventOps } from "../game/later/world-events";
import { type AreaOps, areaOps } from "../game/places/areas";
import { type CameraOps, cameraOps } from "../game/places/camera";
import { type GatheringOps, gatheringOps } from "../game/places/gathering";
import { type HousePlacementOps, housePlacementOps } from "../game/places/house-placement";
import { type InteractOps, interactOps } from "../game/places/interact";
import { type LabelOps, labelOps } from "../game/places/labels";
import { type LawOps, lawOps } from "../game/places/law";
import { type MovementOps, movementOps } from "../game/places/movement";
import { type NpcOps, npcOps } from "../game/places/npcs";
import { type SkyOps, skyOps } from "../game/places/sky";
import { type TargetingOps, targetingOps } from "../game/places/targeting";
import type { GameOptions } from "../game/types";

/**
 * Everything the game can do. Importing this file puts it on the `Game` class, once.
 * Whoever builds a feature of `game/later/` deletes its stand-in there and names the real set here, in both lists.
 */
installOperations(Game, [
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
  mealOps,
  hotbarOps,
  skillOps,
  skillUseOps,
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

/** The same sets as a type: what `this` can do inside every one of them. */
export interface Features
  extends UpdateOps,
    DelayOps,
    BasicOps,
    ChatOps,
    ResetOps,
    PersistenceOps,
    HeroOps,
    EquipLookOps,
    InventoryOps,
    ItemUseOps,
    MealOps,
    HotbarOps,
    SkillOps,
    SkillUseOps,
    PetOps,
    CombatOps,
    DeathOps,
    GhostLookOps,
    OwnCorpseOps,
    PlayerCorpseOps,
    CorpseOps,
    KillOps,
    ChestMeshOps,
    AreaOps,
    MovementOps,
    CameraOps,
    SkyOps,
    InteractOps,
    GatheringOps,
    NpcOps,
    LawOps,
    LabelOps,
    TargetingOps,
    HousePlacementOps,
    SpecialMoveOps,
    SpellOps,
    AnimalOps,
    TradeOps,
    TreasureOps,
    ContractOps,
    GuideOps,
    StoryOps,
    CaravanOps,
    IslandOps,
    OnlineOps,
    WorldEventOps,
    MarkerOps {}

export const createGame = (options: GameOptions): Game => new Game(options);
