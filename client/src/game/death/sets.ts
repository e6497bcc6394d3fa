export { chestMeshOps } from "./chest-mesh";
export { corpseOps } from "./corpses";
export { deathOps } from "./death";
export { ghostLookOps } from "./ghost-look";
export { killOps } from "./kills";
export { ownCorpseOps } from "./own-corpse";
export { playerCorpseOps } from "./player-corpses";
