import type { Object3D, Vector3 } from "three";
import type {
  Buff,
  CombatTarget,
  Creature,
  CreatureOptions,
  HitOptions,
  PetCommand,
  SelectedTarget,
  SpecialState,
  SpellButtonState,
  StatParts,
} from "../combat/types";
import type {
  Barding,
  CreatureDef,
  ItemDef,
  ItemPiece,
  ItemStack,
  MealEffect,
  QuestDef,
  RecipeDef,
} from "../data/types";
import type { ModelOpts } from "../models/types";
import type { NetMessage } from "../net/types";
import type { MountedArea, ResourceNode, SpawnZone } from "../world/types";
import type { GameFields } from "./fields";
import type {
  ChainState,
  CharacterState,
  Corpse,
  CrossingBanner,
  DiaryState,
  GroundPoint,
  Hotbar,
  HotbarEntry,
  HotbarState,
  InteractTarget,
  LawZone,
  Notoriety,
  Npc,
  OverheadLabel,
  QuestLog,
  SkillLock,
  StatKey,
} from "./types";

/** The one running game. The class that carries these operations is being built; its shape is settled. */
export interface Game extends GameFields {
  // Every day
  readonly monsters: Creature[];
  readonly radius: number;
  update(dt: number): void;
  /** A floating text and a log line, at most once in `interval` seconds for each text. */
  hint(text: string, color?: string, interval?: number): void;
  say(text: string): void;
  headPos(): Vector3;
  inTown(point?: GroundPoint): boolean;
  isNight(): boolean;
  riskAt(point?: GroundPoint): LawZone;
  faceTo(point: GroundPoint): void;
  flashModel(): void;
  title(): string;
  skillTotal(): number;
  nearestMonster(range: number): Creature | null;
  /** Runs an action after so many seconds of play. */
  later(seconds: number, action: () => void): void;

  // Saving
  /** Answers whether the record was written. */
  save(key?: string): boolean;
  netSave(force?: boolean): boolean;
  loadState(record: CharacterState): void;

  // Bag, equipment, bank
  addItem(id: string, qty?: number, props?: Partial<ItemPiece> | null): boolean;
  /** Goods that must not be lost: they go into the bag even when it is full. */
  receiveItem(id: string, qty?: number, props?: Partial<ItemPiece> | null): boolean;
  removeItem(id: string, n: number, filter?: ((entry: ItemStack) => boolean) | null): void;
  countItem(id: string): number;
  bagFits(items: readonly ItemStack[], freed?: number): boolean;
  equipItem(index: number, force?: boolean): void;
  unequip(slot: string): void;
  dropItem(index: number): void;
  moveInvItem(from: number, to: number): number;
  sortInv(): boolean;
  swapWeapon(): void;
  refreshEquipVisual(): void;
  storage(kind?: string): ItemStack[];
  deposit(index: number, kind?: string): void;
  withdraw(index: number, kind?: string): void;
  bankGold(n: number): void;
  useItem(index: number): void;
  eatBest(): void;
  quickPotion(): void;
  bandageKey(): void;

  // Hotbars and skills
  readonly hotbar: Hotbar;
  styleKey(): string;
  setHotbar(slot: number, entry: HotbarEntry | null): void;
  hotbarState(slot: number): HotbarState | null;
  useHotbar(slot: number): void;
  gainSkill(skill: string, difficulty: number, factor?: number): void;
  trainRate(kind?: "skillRate" | "statRate"): number;
  setLocalRate(value: unknown): number;
  setLock(skill: string, lock: SkillLock): void;

  // Pointer, dodge, war mode
  pickAt(x: number, y: number): boolean;
  hoverAt(x: number, y: number): "atk" | "usa" | "fala" | null;
  cycleTarget(dir?: number): SelectedTarget | null;
  dodge(): boolean;
  setWar(on: boolean): void;
  toggleMount(): void;
  attachMount(pet: Creature): void;
  detachMount(pet: Creature): void;
  restorePets(): void;

  // People and the law
  mkNPC(
    name: string,
    x: number,
    z: number,
    rot: number,
    look: ModelOpts,
    held?: readonly [string | null, string | null] | null,
    patrol?: readonly (readonly [number, number])[] | null,
    vendor?: string | null,
    role?: string | null,
  ): Npc;
  notoriety(): Notoriety;
  becomeCriminal(reason: string): void;

  // Death and bodies
  die(): void;
  setGhost(on: boolean, silent?: boolean): void;
  resurrect(): void;
  applyGhostMats(on: boolean): void;
  corpseMesh(corpse: Corpse, rot?: number, look?: ModelOpts): void;
  takeLoot(corpse: Corpse, what: "all" | "gold" | number): void;
  skinCorpse(corpse: Corpse): void;
  skinNearest(): boolean;
  lootAllOpen(): void;
  removeCorpse(corpse: Corpse): void;
  onCreatureDied(creature: Creature, killer?: CombatTarget | null): void;
  killRewards(creature: Creature | { type: string; def: CreatureDef; pos: Vector3; net?: number | string }): void;
  makeChestMesh(): Object3D;

  // Places
  tryMove(dx: number, dz: number): void;
  updateCamera(dt: number): void;
  updateSky(dt?: number): void;
  labels(list: OverheadLabel[]): OverheadLabel[];
  travel(destination: string, arg?: string | null, banner?: CrossingBanner | null): Promise<boolean>;
  travelPlace(x: number, z: number): void;
  crossTo(area: string, arrive?: (() => void) | null, banner?: CrossingBanner | null): Promise<boolean>;
  zoneLive(zone: SpawnZone): boolean;
  onAreaMount(id: string, area: MountedArea): void;
  onAreaUnmount(id: string, area: MountedArea): void;
  findInteract(): InteractTarget | null;
  interact(): void;
  cancelAction(): void;
  toolTier(kind: string): number;
  bladeTier(): number;
  fishTier(): number;
  gatherDur(skill: string, node?: ResourceNode | null): number;
  startPlacing(): void;
  cancelPlacing(): void;
  confirmPlacing(): void;
  rotatePlacing(): void;

  // Attributes
  stat(key: StatKey): number;
  statParts(key: StatKey): StatParts;
  gmBonus(key: StatKey): number;
  readonly maxHp: number;
  readonly maxMana: number;
  readonly maxStam: number;
  rideBonus(): CreatureDef["rideBonus"] | null;
  metalArmor(): boolean;
  metalSpellPen(): number;
  skill(id: string): number;
  weight(): number;
  maxWeight(): number;
  overweight(): number;
  armor(): number;
  hitChance(attack: number, defence: number): number;
  parryChance(): number;

  // Fighting
  weaponDef(): ItemDef;
  weaponSkillKey(): string;
  swingDelay(): number;
  dmgMult(): number;
  dmgRange(): [number, number];
  bestAmmo(base: string): string | null;
  resolvePlayerHit(target: CombatTarget): void;
  hurtCreature(target: CombatTarget, amount: number, options?: HitOptions): void;
  damagePlayer(amount: number, source?: CombatTarget | null): void;
  creatureStrike(creature: Creature, victim: CombatTarget): void;
  markCombat(): void;
  inPvP(window?: number): boolean;
  nearestCreature(radius: number, filter?: (creature: Creature) => boolean): Creature | null;
  nearestEnemy(radius: number): Creature | null;
  throwBomb(index: number): void;
  specialFor(slot: number): string | null;
  specialState(slot: number): SpecialState | null;
  specialCD(id: string): number;
  armSpecial(slot: number): void;
  wearEquip(slot: string, points?: number): void;
  repairItem(
    ref: { eq: string; inv?: undefined } | { inv: number; eq?: undefined },
    paid?: boolean,
    factor?: number,
    smith?: string,
  ): boolean;
  repairChance(stack: ItemPiece): number;
  useBandage(target?: CombatTarget | null): void;
  addBuff(stat: Buff["stat"], amount: number, seconds: number, name: string): boolean;
  buffCheck(stat: Buff["stat"], amount: number, name: string): { win: StatKey[]; lose: [StatKey, number][] };
  buffMsg(name: string, lose: readonly (readonly [StatKey, number])[]): string;
  eatMeal(id: string): boolean;
  mealFx(key: "hp" | "mana" | "carga" | "vigor"): number;
  mealLabel(meal?: MealEffect | null): string;
  mealOk(food: ItemDef): boolean;
  setHidden(on: boolean, reason?: string): void;
  tryHide(): void;
  breakHide(): void;
  useSkill(id: string): void;
  newCreature(type: string, options?: CreatureOptions): Creature;

  // Magic
  bookTier(): number;
  hasBook(): boolean;
  knows(spell: string): boolean;
  hasRegs(spell: string): boolean;
  castChance(spell: string, fromScroll?: boolean): number;
  spellState(spell: string): SpellButtonState;
  castSpell(spell: string, fromScroll?: boolean): void;
  castScroll(index: number): void;
  learnScroll(index: number): void;

  // Animals
  followers(): number;
  startTaming(creature?: Creature | null): void;
  animalLore(creature?: Creature | null): void;
  petCommand(pet: Creature, command: PetCommand | "liberar" | "montar"): void;
  stowPet(pet: Creature): boolean;
  releasePet(index: number): void;
  revivePet(pet: Creature): void;
  buyPet(type: string, price: number): void;
  mountPet(pet: Creature): void;
  dismount(thrown?: boolean): void;
  bestBardaIdx(): number;
  wearBarda(pet: Creature, index?: number): boolean;
  takeBarda(pet: Creature, silent?: boolean): boolean;
  applyBarda(pet: Creature, barding: Barding | null): void;

  // Work and trade
  craftToolNeed(recipe: RecipeDef, material?: string): { tool: string; tier: number } | null;
  craftChance(recipe: RecipeDef, material?: string): number;
  canCraft(recipe: RecipeDef, times?: number, material?: string): boolean;
  craft(id: string, material?: string): boolean;
  buyPrice(id: string, vendor: string): number;
  buy(id: string, vendor: string): void;
  sellUnitAt(stack: ItemPiece, vendor: string): number;
  sell(index: number, whole?: boolean, vendor?: string): void;
  decodeMap(index: number): void;
  nearTreasure(): number;
  buyFarm(animal: string, vendor: string): void;

  // Contracts, guide, diary, stories
  quests(): QuestLog;
  questTier(kind: string): number;
  refreshQuestOffers(): string[];
  acceptQuest(id: string): boolean;
  turnInQuest(id: string): boolean;
  abandonQuest(id: string): void;
  questProgress(entry: { id: string; got?: number }): number;
  questReady(entry: { id: string; got?: number }): boolean;
  deliverCount(id: string): number;
  craftOrderItems(quest: QuestDef): ItemStack[];
  onQuestKill(creature: { type: string; def?: CreatureDef; pos?: Vector3; shared?: boolean }): void;
  tutActive(): boolean;
  tutStep(): { id: string; n: number; txt: (game: Game) => string } | null;
  tutText(): string;
  tutEvent(event: string, payload?: Record<string, unknown>, n?: number): boolean;
  tutSkip(): void;
  tutResume(): void;
  diario(): DiaryState;
  diarioShown(): boolean;
  diarioNext(): { id: string; nome: string; txt: string } | null;
  diarioText(goal?: { id: string; nome: string; txt: string } | null): string;
  diarioMark(id: string, quiet?: boolean): boolean;
  diarioHide(hide?: boolean): void;
  cadeias(): ChainState;
  chainCur(): ChainState["cur"];
  chainStep(): unknown;
  chainOffers(): string[];
  chainStart(id: string): boolean;
  chainDrop(): boolean;
  chainText(): string;
  chainZone(step?: unknown): GroundPoint | null;

  // Online play
  onNet(message: NetMessage): void;
  netOffline(): void;
  netHas(feature: string): boolean;
  netFx(fields: Record<string, unknown>): void;
  netSendState(): void;
}
