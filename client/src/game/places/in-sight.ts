import type { Creature } from "../../combat/types";

/** Whether a creature can be seen. Asking gives nobody a body. */
export const inSight = (creature: Creature): boolean => creature.figure !== null && creature.model.root.visible;
