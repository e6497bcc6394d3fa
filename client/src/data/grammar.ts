/**
 * Gender and number of names, for all sentences that put a name together with other words. The first word decides; what
 * its ending does not tell stands in the lists.
 */

/** First words that are feminine, or masculine, against their ending. */
const FEMININE = new Set(["serpente", "flor", "raiz", "carne", "chave", "semente", "mó", "mãe", "torre", "estepe"]);
const MASCULINE = new Set(["mapa", "druida", "pirata", "contra"]);
const FEMININE_END = /(?:a|ã|gem|ção|são|dade)s?$/;

/** Plurals that the endings do not give. */
const PLURALS: { readonly [word: string]: string } = {
  pão: "pães",
  ancião: "anciãos",
  raiz: "raízes",
  wyrm: "wyrms",
  lich: "liches",
  múndi: "múndi",
  sangue: "sangue",
  viking: "viking",
};
const ENDS: readonly (readonly [end: RegExp, plural: string])[] = [
  [/s$/, "s"],
  [/ão$/, "ões"],
  [/m$/, "ns"],
  [/el$/, "éis"],
  [/([aou])l$/, "$1is"],
  [/([rz])$/, "$1es"],
  [/$/, "s"],
];
/** From these words on a name only tells more about the thing: "Lobos das Neves", "Chaves de Osso". */
const REST = /[ -](?:d[aeo]s?|em|n[ao]s?|com)(?=[ -])|[,:(]/;

/** What describes the thing itself though it stands at the end: "Machados de Lenhador Lendários". */
const LAST = /(Cinzento|Lendári[oa]|Reforçad[oa]|Temperad[oa])$/;

const firstWord = (name: string): string => /^[^\s,:-]*/.exec(name)![0].toLowerCase();

function isFeminine(name: string): boolean {
  const word = firstWord(name);
  return FEMININE.has(word) || (FEMININE_END.test(word) && !MASCULINE.has(word));
}

/** Names that are plural by themselves: "Luvas de Couro", "Picos Gelados". */
const isPlural = (name: string): boolean => /[aeo]s$/.test(firstWord(name));

/** The article of a name: "o", "a", "os" or "as". The same letters end what is said of it: `domad${o(name)}`. */
export const o = (name: string): string => (isFeminine(name) ? "a" : "o") + (isPlural(name) ? "s" : "");

/** "um" or "uma". */
export const um = (name: string): string => (isFeminine(name) ? "uma" : "um");

/** "ele" or "ela", "eles" or "elas". */
export const ele = (name: string): string => (isFeminine(name) ? "ela" : "ele") + (isPlural(name) ? "s" : "");

/** Words that become one with an article. "a" does so by itself: "ao", "à". */
type Preposition = "" | "a" | "de" | "em";

/** A name with its article: "a Vila de Aurora", "na Vila de Aurora", "ao Porto de Salmoura". */
export function the(name: string, after: Preposition = ""): string {
  const article = o(name);
  if (after === "a") return `${isFeminine(name) ? article.replace("a", "à") : `a${article}`} ${name}`;
  return `${{ "": "", de: "d", em: "n" }[after]}${article} ${name}`;
}

/** An animal within a sentence: "o Cavalo", "no Cavalo"; by a name of its own it has no article: "Trovão", "em Trovão". */
export const called = (
  { petName, def }: { readonly petName?: string | null; readonly def: { readonly name: string } },
  after: Preposition = "",
): string => (petName ? `${after} ${petName}`.trim() : the(def.name, after));

/** "1 dia", "3 dias". */
export const some = (n: number, one: string, many = `${one}s`): string => `${n} ${n === 1 ? one : many}`;

function pluralWord(word: string): string {
  const own = PLURALS[word.toLowerCase()];
  if (own) return word[0] + own.slice(1);
  const [end, plural] = ENDS.find(([ending]) => ending.test(word))!;
  return word.replace(end, plural);
}

/** "Lobos Cinzentos". */
export function plural(name: string): string {
  const at = name.search(REST);
  const head = at < 0 ? name : name.slice(0, at);
  return head.replace(/[^\s-]+/g, pluralWord) + name.slice(head.length).replace(LAST, "$1s");
}

/** A name as it stands after a number: "1 Lobo Cinzento", "5 Lobos Cinzentos". */
export const counted = (n: number, name: string): string => `${n} ${n === 1 ? name : plural(name)}`;

/** Words said of the hero that have a form of their own for a woman. */
const HEROINE: { readonly [word: string]: string } = {
  "Grão-Mestre": "Grã-Mestra",
  Mestre: "Mestra",
  Lorde: "Lady",
};

/** A title, craft or rank of the hero as it is said of a woman: "Novata Espadachim", "Aprendiz Domadora". */
export const ofHeroine = (title: string): string =>
  title.replace(/\S+/g, (word) => HEROINE[word] ?? word.replace(/ão$/, "ã").replace(/o$/, "a").replace(/dor$/, "dora"));
