/*
 * Checks that character creation and save migration turn any look, skin tone or free build into a
 * legal character. Most cases feed raw or damaged input to `sanitizeLook`, `normalizeSkin`,
 * `normalizeBuild` or `newCharacter` and compare the result with a literal or with a limit from
 * `START`. Save cases take a finished character through `stored`, damage or age the copy, and pass
 * it to `normalizeState`. Ready-made templates are held to the same limits, and the starting kit
 * is checked against the chosen skills. Each check builds its own characters, so none depends on
 * another having run.
 */
import { ITEMS, SKILLS, START, TEMPLATES } from "../../../../data/index";
import {
  DEFAULT_SKIN,
  HAIR_COLORS,
  HAIR_STYLES,
  heroOpts,
  normalizeSkin,
  SKIN_TONES,
  sanitizeLook,
} from "../../../../game/rules/appearance";
import { newCharacter, normalizeBuild } from "../../../../game/rules/creation";
import { combatStyle } from "../../../../game/rules/gear";
import { normalizeState } from "../../../../game/rules/normalize";
import type { CharacterState } from "../../../../game/types";
import { stored } from "../../fixtures/copy";
import { checksOf } from "../../registry";

const check = checksOf("criacao", { headless: true });
/**
 * Objects are compared as JSON text, so key order matters too: a result with the right values in
 * another order fails.
 */
const json = JSON.stringify;
const sum = (values: Record<string, number>): number =>
  Object.values(values).reduce((total, value) => total + value, 0);
/**
 * The cast lets one helper pass a template name, a build object or null, which the declared
 * parameter type would refuse. Name and colours are fixed because these cases look at skills,
 * stats and kit.
 */
const made = (spec: unknown): CharacterState => newCharacter("A", "#000000", "#000000", spec as string);
/**
 * Adds up every stack of the id, so a supply split over several stacks still counts in full; an
 * item that is not carried gives 0.
 */
const has = (state: CharacterState, id: string): number =>
  state.inv.filter((stack) => stack.id === id).reduce((total, stack) => total + stack.qty, 0);

check(10, "aparência: sanitizeLook, novo personagem, heroOpts e saves antigos/corrompidos", (a) => {
  // This second palette entry has two roles: the valid colour in most cases, and the fallback
  // expected when a colour is rejected.
  const usual = HAIR_COLORS[1];
  const male = (look: object) => sanitizeLook({ sex: "male", hair: "short", hairColor: usual, ...look });
  const female = (look: object) => sanitizeLook({ sex: "female", hair: "long", hairColor: usual, ...look });
  a.eq(sanitizeLook(null), null, "nada");
  a.eq(sanitizeLook("x"), null, "texto");
  a.eq(
    json(sanitizeLook({ sex: "female", hair: "buns", hairColor: "#8a3a1a", beard: true })),
    json({ sex: "female", hair: "rabo", hairColor: "#8a3a1a", beard: false }),
    "penteado antigo, mulher sem barba",
  );
  // Old hair names are translated before the list for the sex is applied, so "buns" becomes "rabo"
  // for a man as well, while a name unknown to both falls back to "short".
  a.eq(male({ hair: "buns" })?.hair, "rabo", "homem com coques");
  a.eq(male({ hair: "chanel" })?.hair, "medio", "homem com chanel");
  a.eq(male({ hair: "zz" })?.hair, "short", "penteado desconhecido");
  a.eq(female({ hair: "bald" })?.hair, "buzzedf", "mulher careca");
  a.eq(male({ beard: "rala" })?.beard, "rala", "barba rala");
  a.eq(female({ beard: "rala" })?.beard, false, "mulher com barba rala");

  a.eq(normalizeSkin("#e0ac7e"), "#cfa386", "pele antiga");
  // Old tones match in any letter case, and the replacement comes back in lower case.
  a.eq(normalizeSkin("#6B4428"), "#5d3a26", "pele antiga em maiúsculas");
  a.eq(normalizeSkin("lixo"), DEFAULT_SKIN, "pele inválida");
  a.eq(normalizeSkin("#123456"), "#123456", "tom livre");
  // Every palette tone must map to itself; otherwise loading a save again could shift the skin a
  // second time.
  for (const [tone] of SKIN_TONES) a.eq(normalizeSkin(tone), tone, tone);
  const skin = normalizeState(newCharacter("Pele", "#2f6fd6", "#b07a4f", "guerreiro")).skin;
  a.eq(skin, "#a7734f", "save antigo: tom de pele migrado");
  // 13607814 is 0xcfa386, the number form of the tone that replaces #e0ac7e above, so the
  // migration also has to happen on this path, which does not go through a save.
  a.eq(
    heroOpts("#2f6fd6", "#e0ac7e", "x").skin,
    13607814,
    "heroOpts converte a pele antiga (jogador remoto de cliente antigo)",
  );

  a.eq(male({ sex: "??" })?.sex, "male", "sexo desconhecido");
  a.eq(male({ beard: 1 })?.beard, "full", "barba 1");
  a.eq(male({ beard: "goatee" })?.beard, "goatee", "cavanhaque");
  a.eq(male({ beard: "x" })?.beard, "full", "barba desconhecida");
  a.eq(female({ beard: "goatee" })?.beard, false, "mulher com cavanhaque");
  // Three-digit hex is refused just like a colour word; both end at the fallback colour.
  for (const hairColor of ["red", "#123"]) a.eq(male({ hairColor })?.hairColor, usual, `cor ${hairColor}`);
  // Walks each style offered for each sex, so a style added to the list but not accepted by the
  // sanitizer shows up here.
  for (const sex of ["male", "female"] as const)
    for (const [hair] of HAIR_STYLES[sex]) a.eq(sanitizeLook({ sex, hair })?.hair, hair, `${sex}: ${hair}`);

  const color = HAIR_COLORS[5] ?? "";
  // The cast carries an outdated look past the type, to prove that `newCharacter` cleans it by
  // itself.
  const look = { sex: "female", hair: "buns", hairColor: color, beard: true } as unknown as CharacterState["look"];
  const aster = newCharacter("Aster", "#2f6fd6", "#e0ac7e", "guerreiro", look);
  a.eq(json(aster.look), json({ sex: "female", hair: "rabo", hairColor: color, beard: false }), "novo personagem");
  const opts = heroOpts(aster.color, aster.skin, aster.name, aster.look);
  a.eq(opts.sex, "female", "heroOpts: sexo");
  a.eq(opts.hairStyle, "rabo", "heroOpts: penteado");
  // The look keeps "#rrggbb" text while the model options hold a number, so the leading sign is
  // cut off before parsing as hex.
  a.eq(opts.hair, Number.parseInt(color.slice(1), 16), "heroOpts: cor");
  a.eq(opts.beard, false, "heroOpts: barba");
  a.eq(json(normalizeState(stored(aster)).look), json(aster.look), "aparência preservada");

  const old = normalizeState({ ...stored(aster), look: undefined });
  a.eq(old.look, null, "save antigo sem aparência");
  // With no look stored, the appearance has to be worked out from the other arguments. Two calls
  // with equal arguments must agree, or the hero would change between draws.
  const first = heroOpts(old.color, old.skin, old.name, old.look);
  a.eq(first.sex, "male", "save antigo: homem");
  a.eq(
    json(first),
    json(heroOpts(old.color, old.skin, old.name, old.look)),
    "save antigo: aparência estável pelo nome",
  );
  // Each bad field falls back alone: the hair to "long", the colour to the second palette entry,
  // and the beard to false because the valid sex is kept.
  const hostile = { sex: "female", hair: "<img src=x>", hairColor: "javascript:", beard: true };
  a.eq(
    json(normalizeState({ ...stored(aster), look: hostile }).look),
    json({ sex: "female", hair: "long", hairColor: usual, beard: false }),
    "aparência corrompida é saneada",
  );
  a.eq(newCharacter("Sem", "#2f6fd6", "#e0ac7e", "guerreiro").look, null, "sem aparência");
});

check(11, "modelos prontos respeitam as regras de criação", (a) => {
  for (const [key, { skills, stats }] of Object.entries(TEMPLATES)) {
    const values = Object.values(skills) as number[];
    a.ok(values.length <= START.skillCount, `${key}: skills`);
    a.ok(sum(skills as Record<string, number>) <= START.skillPoints, `${key}: pontos`);
    a.ok(
      values.every((value) => value <= START.skillMax),
      `${key}: máximo`,
    );
    // Skill points may be left unspent, but attribute points have to add up exactly, hence
    // equality here and upper bounds above.
    a.eq(sum(stats), START.statPoints, `${key}: atributos`);
    a.ok(
      Object.values(stats).every((value) => value >= START.statMin && value <= START.statMax),
      `${key}: limites`,
    );
  }
});

check(12, "todas as skills existem no personagem e podem ser aprendidas", (a) => {
  const state = made("guerreiro");
  // The skill table drives the loop, so a new skill must also reach fresh characters, with its
  // lock at "up", or it could not be trained.
  for (const id of Object.keys(SKILLS)) {
    a.ok(id in state.skills, `skill ${id}`);
    a.eq(state.locks[id], "up", `trava ${id}`);
  }
});

check(13, "kit inicial deriva das skills escolhidas", (a) => {
  const warrior = made("guerreiro");
  a.eq(warrior.equip.weapon?.id, "espada_larga", "guerreiro: espada");
  a.ok(warrior.equip.shield, "guerreiro: escudo (tem Defesa)");
  const mage = made("mago");
  a.eq(mage.equip.weapon?.id, "cajado_nodoso", "mago: cajado");
  // Looks for the tool kind instead of an item id, so another grimoire would satisfy it too.
  a.ok(
    mage.inv.some((stack) => ITEMS[stack.id]?.tool === "magia"),
    "mago: grimório",
  );
  a.ok(mage.spells.includes("bola_de_fogo"), "mago: magia 50 → bola de fogo");
  a.ok(has(mage, "perola_negra") >= 15, "mago: reagentes");
  a.eq(made("domador").pets[0]?.type, "cavalo", "domador: cavalo");
  const archer = made("arqueiro");
  a.eq(archer.equip.weapon?.id, "arco", "arqueiro: arco");
  a.ok(has(archer, "flecha") >= 150, "arqueiro: flechas");
  a.gt(has(made("artesao"), "tora"), 0, "artesão: toras");
});

check(14, "personagem livre (pesca/cartografia/culinária) e limite por skill", (a) => {
  const state = made({ skills: { pesca: 80, cartografia: 40, culinaria: 30 }, stats: { str: 30, dex: 30, int: 30 } });
  a.eq(state.skills.pesca, START.skillMax, "pesca limitada ao máximo inicial");
  a.ok(!state.equip.weapon, "sem arma");
  a.eq(combatStyle(state.equip.weapon), "luta", "estilo");
  a.ok(has(state, "mapa_1"), "cartógrafo: mapa");
  a.ok(has(state, "carne_crua"), "cozinheiro: carne");
  a.eq(state.template, "custom", "modelo");
});

check(195, "combinações inválidas na ficha livre são normalizadas", (a) => {
  const even = { str: 30, dex: 30, int: 30 };
  const many = ["espadas", "taticas", "magia", "domar", "pesca", "cura"];
  // Six skills at 50 make 300 points, breaking the limit of 4 skills and that of 120 points at
  // once. Zeros are filtered out because a character holds an entry for every skill.
  const six = made({ skills: Object.fromEntries(many.map((id) => [id, 50])), stats: even }).skills;
  a.ok(Object.values(six).filter((value) => value > 0).length <= 4, "6 skills → no máximo 4");
  a.ok(sum(six) <= 120, "300 pts → no máximo 120");

  // One bad value of each sort: an unknown id is dropped, NaN and a negative become 0, numeric
  // text is read as a number, and 999 is cut to the starting maximum.
  const odd = { voar: 50, pesca: Number.NaN, culinaria: -20, cartografia: "40", domar: 999 };
  const { skills } = made({ skills: odd, stats: even });
  a.ok(!("voar" in skills), "skill desconhecida");
  a.eq(skills.pesca, 0, "NaN");
  a.eq(skills.culinaria, 0, "negativo");
  a.eq(skills.cartografia, 40, "texto numérico");
  a.eq(skills.domar, START.skillMax, "acima do máximo");

  // Sums far above and far below 90, a negative, missing keys and values that are not numbers. All
  // must end at exactly 90, with each attribute from 10 to 60.
  const builds = [
    { str: 200, dex: 200, int: 200 },
    { str: 0, dex: 0, int: 0 },
    { str: 60, dex: 60, int: -5 },
    {},
    { str: "x", dex: null },
  ];
  for (const stats of builds) {
    const state = made({ skills: { pesca: 30 }, stats });
    a.eq(sum(state.stats), 90, `soma ${json(stats)}`);
    a.ok(
      Object.values(state.stats).every((value) => value >= 10 && value <= 60),
      `limites ${json(stats)}`,
    );
    // A NaN that slipped through the attributes would surface in these derived values.
    a.finite(state.hp, "vida");
    a.finite(state.mana, "mana");
  }
  const empty = made({});
  a.eq(sum(empty.stats), 90, "ficha vazia: atributos");
  a.ok(
    Object.values(empty.skills).every((value) => !(value > 0)),
    "ficha vazia: skills",
  );
  a.eq(sum(made(null).stats), 90, "sem ficha");
  // Sits right on the limits, with 50 + 40 + 30 = 120 skill points and 20 + 30 + 40 = 90 attribute
  // points, so normalizing must change nothing.
  const valid = { skills: { domar: 50, pesca: 40, cartografia: 30 }, stats: { str: 20, dex: 30, int: 40 } };
  a.eq(json(normalizeBuild(valid)), json(valid), "ficha válida preservada");
});

check(15, "save antigo (hotbar única) migra para atalhos por arma", (a) => {
  const old = { ...stored(made("guerreiro")), hotbar: [{ t: "item", id: "pocao_vida" }, null, null, null, null, null] };
  // Removes the newer field so that the record has the old shape; with `hotbars` still present the
  // migration would not be put to the test.
  const { hotbars: _, ...record } = old;
  const state = normalizeState(record);
  a.ok(!("hotbar" in state), "campo antigo removido");
  // The old bar belongs under "espadas" because the warrior holds a sword.
  const first = state.hotbars.espadas?.[0];
  a.eq(first && "id" in first && first.id, "pocao_vida", "atalho antigo preservado no estilo da arma");
});
