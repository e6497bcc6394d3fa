/*
 * Turns one chat line into a call on the debug interface and answers in the game's log. runCommand
 * splits the line into words, finds the handler by the first one and hands it the rest as text,
 * along with a function that prints. Handlers convert the numbers but leave checking to the
 * interface. What it throws comes back to runCommand and is printed as an error, so a handler
 * reports success only after its call has returned.
 */
import { removeStored } from "../base/storage";
import { table } from "../base/table";
import { SKILLS, TEMPLATES } from "../data/index";
import { nameOfCreature, nameOfItem } from "../data/names";
import type { DebugApi } from "./types";

const ANSWER = "#9fe7ff";
const GOOD = "#9aff6a";
const SOME_FAILED = "#ff9f70";
const BAD = "#ff7070";

/** Failures that "/validar" lists by name. */
const LISTED_FAILURES = 12;

export const HELP: readonly string[] = [
  "/skill <id> <v>   — define uma skill (ex.: /skill magia 100)",
  "/skills <v>   — todas as skills",
  "/stat str|dex|int <v>",
  "/item <id> [qtd]   — dá um item",
  "/gold <n>",
  "/learn [all|id]   — magias no grimório",
  "/regs [qtd]   — reagentes",
  "/tp <x> <z> | /tp <area|estação>",
  "/spawn <criatura> [dist]",
  "/heal",
  "/god",
  "/time <0..1>",
  "/char <modelo>   — novo personagem de teste",
  "/stage [v]   — jogador de teste: todas as skills em 99 (ou v) e todos os equipamentos",
  "/state   — resumo",
  "/validar [grupo]   — roda a bateria de validações",
  "/debug off",
];

type Say = (text: string, color?: string) => void;

/** Typed words, after the command itself. */
type Args = (string | undefined)[];
type Command = (dbg: DebugApi, args: Args, say: Say) => void | Promise<void>;

/** NaN for what is missing, which the interface refuses. */
const number = (text: string | undefined): number => Number(text || Number.NaN);

async function validate(dbg: DebugApi, args: Args, say: Say): Promise<void> {
  say("rodando validações…");
  // The words are joined again, so a filter may contain spaces. With none typed, undefined selects
  // every check.
  const report = await dbg.validate(args.join(" ") || undefined);
  const summary = `${report.passed}/${report.total} OK · ${report.failed} falha(s) · ${(report.ms / 1000).toFixed(1)}s`;
  say(summary, report.failed ? SOME_FAILED : GOOD);
  for (const { group, name, error } of report.failures.slice(0, LISTED_FAILURES))
    say(`✗ ${group} › ${name}: ${error}`, BAD);
}

function stage(dbg: DebugApi, [value = "99"]: Args, say: Say): void {
  const done = dbg.stage(number(value));
  say(`jogador de teste: skills ${done.skills}, ${done.bag} itens na mochila, ${done.bank} no banco`);
}

function help(dbg: DebugApi, _args: Args, say: Say): void {
  for (const line of dbg.help()) say(line);
}

/**
 * Keys are matched exactly as typed, so "/Skill" is unknown. Aliases such as `ajuda` and `teste`
 * share one handler.
 */
const COMMANDS = table<string, Command>({
  help,
  ajuda: help,
  // A missing id becomes an empty string, which the interface refuses as an unknown skill.
  skill(dbg, [id = "", value], say) {
    dbg.skill(id, number(value));
    say(`${SKILLS[id]?.name} = ${value}`);
  },
  skills(dbg, [value], say) {
    dbg.skills(number(value));
    say(`todas as skills = ${value}`);
  },
  stat(dbg, [name = "", value], say) {
    dbg.stat(name, number(value));
    say(`${name} = ${value}`);
  },
  item(dbg, [id = "", qty = "1"], say) {
    dbg.give(id, number(qty));
    say(`+${qty} ${nameOfItem(id)}`);
  },
  gold(dbg, [amount], say) {
    dbg.gold(number(amount));
    say(`ouro = ${amount}`);
  },
  learn(dbg, [spell = "all"], say) {
    dbg.learn(spell);
    say("magias aprendidas");
  },
  regs(dbg, [qty = "50"], say) {
    dbg.reagents(number(qty));
    say("reagentes adicionados");
  },
  tp(dbg, args, say) {
    const [x = "", z] = args;
    // One word is a place name, even if it looks like a number: "/tp 5" searches for a place
    // called 5. In other cases the first two words are coordinates.
    say(JSON.stringify(args.length === 1 ? dbg.tp(x) : dbg.tp(number(x), number(z))));
  },
  spawn(dbg, [type = "", distance = "5"], say) {
    dbg.spawn(type, number(distance));
    say(`surgiu ${nameOfCreature(type)}`);
  },
  heal(dbg, _args, say) {
    dbg.heal();
    say("curado");
  },
  stage,
  teste: stage,
  god(dbg, _args, say) {
    dbg.god(!dbg.g.__god);
    // The flag is read again here, after the switch, so the answer tells the new state.
    say(`modo deus ${dbg.g.__god ? "ligado" : "desligado"}`);
  },
  time: (dbg, [t]) => dbg.time(number(t)),
  char(dbg, [template = ""], say) {
    // An unknown or missing template falls back to "guerreiro" instead of failing, and the current
    // name is kept.
    dbg.newChar(template in TEMPLATES ? template : "guerreiro", dbg.g.state.name);
    say("novo personagem de teste");
  },
  state: (dbg, _args, say) => say(JSON.stringify(dbg.snapshot())),
  validar: validate,
  validate,
  debug(_dbg, [what], say) {
    if (what !== "off") return;
    removeStored("tessmar_debug");
    say("modo debug desligado (recarregue)");
  },
});

/** Interprets one "/" line of the chat. Never rejects: what went wrong is answered in the log. */
export async function runCommand(dbg: DebugApi, line: string): Promise<void> {
  const say: Say = (text, color = ANSWER) => dbg.g.ui.log(`[debug] ${text}`, color);
  // Drops the first character, the slash: "/skill pesca 77" gives the word "skill" and the
  // arguments "pesca" and "77". A lone "/" gives an empty word, answered as unknown.
  const [word = "", ...args] = line.trim().slice(1).split(/\s+/);
  const command = COMMANDS[word];
  if (!command) {
    say("comando desconhecido — /help");
    return;
  }
  try {
    // Awaited inside the try, so that a rejected promise, as from a validation run, is caught like
    // a direct throw.
    await command(dbg, args, say);
  } catch (error) {
    say(`erro: ${error instanceof Error ? error.message : error}`, BAD);
  }
}
