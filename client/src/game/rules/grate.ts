import type { GroundPoint } from "../../base/points";
import { OSSUARY, OSSUARY_TEXTS } from "../../data/ossuary";

/** What the Ossário's grate answers to whoever uses it. */

/** Half a side of the square below the bars, metres. */
const GATEWAY = 2.3;

/** Whether the bars would fall on somebody. */
export const inGateway = (who: GroundPoint, grate: GroundPoint): boolean =>
  Math.abs(who.x - grate.x) < GATEWAY && Math.abs(who.z - grate.z) < GATEWAY;

export interface GrateUse {
  /** Metres from the player to the grate. */
  far: number;
  /** He stands behind it, in the Ossário. */
  inside: boolean;
  hasKey: boolean;
  ghost: boolean;
  /** A server decides for everybody; it needs an account. */
  online: boolean;
  account: boolean;
}

export type GrateAnswer =
  /** The bars rise, and a key is spent from outside. */
  | { does: "open"; spend: boolean }
  /** The server is asked. */
  | { does: "ask" }
  /** Nothing happens. `locked`: the refusal also sounds and floats over the head. */
  | { does: "nothing"; say?: string; locked?: true };

export function useGrate({ far, inside, hasKey, ghost, online, account }: GrateUse): GrateAnswer {
  if (far > OSSUARY.range)
    return { does: "nothing", say: "Use a Chave de Osso na grade do Ossário, no fundo das Criptas." };
  if (ghost) return { does: "nothing" };
  if (!inside && !hasKey) return { does: "nothing", say: OSSUARY_TEXTS.locked, locked: true };
  if (!online) return { does: "open", spend: !inside };
  if (inside || account) return { does: "ask" };
  return {
    does: "nothing",
    say: "Online, a Chave de Osso precisa de uma conta no servidor (Configurações → Conta no servidor).",
  };
}
