import type { SoundName } from "../../audio/types";
import { numberFrom } from "../../base/loose";
import { tableOf } from "../../base/table";
import { decimal } from "../../base/text";
import { MONSTERS } from "../../data/index";
import { RITUAL } from "../rules/events/settings";

/** What the player reads and hears of the world events. The messages may come from a server: any field may be anything. */

export interface EventMessageLike {
  t: string;
  [field: string]: unknown;
}

interface Told {
  log?: string;
  color?: string;
  toast?: string;
  sound?: SoundName;
}

const n = (v: unknown): number => numberFrom(v, 0);

/** Whole minutes, and never none. */
export const minutesCeil = (seconds: unknown): number => Math.max(1, Math.ceil(n(seconds) / 60));

/** By the message's type and the event's key. */
const TEXTS = tableOf<(message: EventMessageLike) => Told>()({
  "evwarn:inv": ({ in: seconds }) => ({
    log: `Tambores no Acampamento Orc… Uma invasão marcha para a vila em ${minutesCeil(seconds)} min!`,
    color: "#ffb060",
    toast: "Tambores no Acampamento Orc!",
    sound: "roar",
  }),
  "evcancel:inv": () => ({
    log: "Os tambores silenciaram: ninguém no vale para enfrentar a horda.",
    color: "#aaaaaa",
  }),
  "evstart:inv": ({ of, limit }) => ({
    log: `Invasão Orc! Onda 1/${n(of)}: goblins e orcs marcham do acampamento ao portão leste. Vençam as ${n(of)} ondas em ${minutesCeil(limit)} min.`,
    color: "#ff9a5a",
    toast: "Invasão Orc! Defendam o portão leste",
  }),
  "evwave:inv": ({ wave, of, endsIn }) => ({
    log: `Invasão Orc: onda ${n(wave)}/${n(of)}${n(wave) >= n(of) ? " — Grul, o Quebra-Ossos, lidera a última!" : "."} (${minutesCeil(endsIn)} min)`,
    color: "#ff9a5a",
    toast: `Onda ${n(wave)}/${n(of)}`,
  }),
  "evend:inv": ({ win, penalty }) =>
    win
      ? {
          log: "A horda foi rechaçada! Os defensores recebem a recompensa da vila.",
          color: "#9aff6a",
          toast: "A vila resistiu à invasão!",
        }
      : {
          log: `A invasão não foi contida: os vendedores da vila sobem os preços em 10% por ${minutesCeil(penalty)} min.`,
          color: "#ff7a5a",
          toast: "Os orcs saquearam as carroças…",
        },
  "evstart:rit": ({ of }) => ({
    log: `O Altar Afogado desperta! Onda 1/${n(of)}: carniçais do brejo saem da lama.`,
    color: "#c9a0ff",
    toast: "O Ritual do Campeão começou",
  }),
  "evwave:rit"({ wave, of, champion, hpMult }) {
    if (!champion) return { log: `Ritual: onda ${n(wave)}/${n(of)}.`, color: "#c9a0ff" };
    const name = MONSTERS[RITUAL.champion]?.name ?? "";
    const grown = n(hpMult) > 1 ? ` (vida ×${decimal(n(hpMult))} pelo grupo)` : "";
    return { log: `${name} ergue-se do altar${grown}!`, color: "#ff6b3d", toast: `${name} emergiu!`, sound: "roar" };
  },
  "evend:rit": ({ win }) =>
    win
      ? {
          log: "O Rei-Carniçal caiu. O altar volta a adormecer.",
          color: "#9aff6a",
          toast: "Campeão derrotado!",
        }
      : { log: "O ritual se desfez: ninguém ficou junto ao altar.", color: "#aaaaaa" },
});

export const eventText = (message: EventMessageLike): Told | undefined =>
  TEXTS[`${message.t}:${String(message["k"])}`]?.(message);
