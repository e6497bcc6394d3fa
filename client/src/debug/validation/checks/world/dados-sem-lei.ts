/** What the catalogues promise of the lawless regions. */
import { BOSS_CHESTS } from "../../../../combat/rules/boss-chests";
import { CARAVAN_POSTS } from "../../../../data/caravan-posts";
import { creatureTier, MONSTERS, VENDORS } from "../../../../data/index";
import { skinTier } from "../../../../data/trade/spoils";
import { AREA_DEFS } from "../../../../world/rules/areas";
import { LAWLESS } from "../../../../world/rules/law";
import { MASMORRAS, masmorraAt, masmorraSpawns } from "../../../../world/terrain/dungeons/levels";
import { regionAt } from "../../../../world/terrain/frames";
import { DESFILADEIRO, desfiladeiroSpawns } from "../../../../world/terrain/regions/desfiladeiro";
import { ERMO, ermoSpawns, inErmo } from "../../../../world/terrain/regions/ermo";
import { insideArea } from "../../fixtures/areas";
import { dpsEsperado } from "../../fixtures/expected-damage";
import { semEmoji } from "../../fixtures/region";
import {
  creature,
  kitsWithinWeight,
  levelsWithin,
  lootOf,
  postOf,
  stretches,
  zonesOf,
} from "../../fixtures/region-data";
import { checksOf } from "../../registry";

/**
 * Gorvak is listed with the ordinary creatures, so the loot rule covers him too, while the checks
 * on levels, tints and tier plates drop him through his boss flag.
 */
const CANYON_TYPES = ["salteador", "orc_rubro", "troll_rubro", "golem_rubro", "gorvak"];
/**
 * The herald, `arauto_geada`, is a boss, yet the list is never filtered: he must also have a zone,
 * a tint and tier 5.
 */
const WASTE_TYPES = [
  ...["carnical_geada", "esqueleto_geada", "lich_geada", "bruxa_geada", "troll_gelo", "lobo_geada"],
  ...["boi_geada", "arauto_geada"],
];

checksOf("desfiladeiro")(
  340,
  "dados: criaturas T4 (skills 85–100), zonas de área vermelha (+50% de ouro), Gorvak sem Âmago de Valorita; o Bastião Rubro é ramal do Pântano; kits ≤ 3 MB",
  async (a) => {
    const zones = desfiladeiroSpawns();
    // The `true` marks the zones as lawless; the orderly regions pass `false` in the same place.
    zonesOf(a, zones, true, [15, 50]);
    a.ok(
      zones.every((zone) => insideArea(zone, DESFILADEIRO)),
      "zonas dentro do Desfiladeiro",
    );
    const common = CANYON_TYPES.filter((type) => !MONSTERS[type]?.boss);
    levelsWithin(a, common, 85, 100);
    for (const type of common) {
      const def = creature(a, type);
      a.ok(def.tint, `${type}: modelo que já existe, em outra cor`);
      a.eq(creatureTier(def), 4, `${type}: plaqueta T4`);
    }
    const chief = creature(a, "gorvak");
    a.ok(
      chief.boss && chief.model === "orc" && chief.tierCap === 4 && chief.respawn === 600,
      "Gorvak: chefe de campo T4 (o orc), volta em 10 min",
    );
    for (const type of CANYON_TYPES)
      a.ok(!lootOf(creature(a, type), "amago_valorita"), "ninguém solta Âmago de Valorita (regra das joias)");
    // A missing entry counts as a chance of 1, so a Gorvak without this core fails instead of
    // slipping under the limit. The limit is 0.1501 because the comparison is strict and exactly
    // 15% must pass.
    const chance = lootOf(chief, "amago_verita")?.[1] ?? 1;
    a.lt(chance, 0.1501, `Gorvak: Âmago de Verita em ${chance}`);
    a.ok(
      LAWLESS.has("desfiladeiro") && AREA_DEFS["desfiladeiro"]?.sub.includes("área vermelha"),
      "marcado como área vermelha (região, posto e travessia)",
    );
    postOf(a, "desfiladeiro", "Tropeiro Bento", true);
    a.eq(CARAVAN_POSTS["desfiladeiro"]?.via, "swamp", "ramal do Pântano");
    // The four routes fit together. The bastion hangs off the swamp by one stretch, so three from
    // the village means two to the swamp plus one. Bastion to `ice` is two because the way leads
    // back through the swamp: one stretch there, one onward.
    stretches(a, "swamp", "desfiladeiro", 1, "Palafitas → Bastião: 1 trecho");
    stretches(a, "vila", "desfiladeiro", 3, "vila → Bastião: 3 trechos");
    stretches(a, "desfiladeiro", "ice", 2, "Bastião → Fortim: 2 trechos (volta pelas Palafitas)");
    stretches(a, "vila", "ice", 3, "os trechos antigos não mudaram");
    a.eq(VENDORS["abilio"]?.post, "desfiladeiro", "mercador do Bastião");
    await kitsWithinWeight(a, "desfiladeiro", "kits do Desfiladeiro");
    const { cx, half } = DESFILADEIRO;
    // The centre and both edges are tested, so the band must include its own borders: a lookup
    // that left out `cx - half` or `cx + half` would fail here.
    for (const x of [cx, cx - half, cx + half]) a.eq(regionAt(x)?.key, "desfiladeiro", `região em x ${x}`);
    a.eq(masmorraAt(4400)?.key, "forja", "faixa própria, sem tirar a Forja Afundada");
  },
);

checksOf("ermo")(
  386,
  "dados: Ermo T5 vermelho (≤ 50 criaturas T5 com outra cor), Atalaia a 4 trechos da vila; Sepulcro T5 vermelho com o Wyrm de Geada (dragão branco 1,5× com sopro, 30 min, Âmago de Valorita); conta de DPS para 2 a 4; kits ≤ 3 MB",
  async (a, d) => {
    const zones = ermoSpawns();
    zonesOf(a, zones, true, [30, 50]);
    a.ok(
      zones.every((zone) => inErmo(zone.x) && insideArea(zone, ERMO)),
      "zonas dentro do Ermo",
    );
    for (const type of WASTE_TYPES) {
      const def = creature(a, type);
      // The `every` above would also pass on an empty list. This `some` demands at least one zone
      // for each type, so a creature that is in the catalogue but never placed is caught.
      a.ok(
        zones.some((zone) => zone.type === type),
        `${type} tem zona`,
      );
      a.eq(creatureTier(def), 5, `${type}: T5 (nível ${def.level})`);
      a.ok(def.tint, `${type}: modelo que já existe, em outra cor`);
    }
    // Only the six models named below must occur. The set may hold others, and a type without an
    // entry merely adds `undefined`.
    const models = new Set(WASTE_TYPES.map((type) => MONSTERS[type]?.model));
    for (const model of ["carnical", "skeleton", "lich", "bruxa", "troll", "wolf"]) a.ok(models.has(model), model);
    a.eq(skinTier("boi_geada"), 5, "caça T5: o boi-das-geadas dá couro dracônico");
    const herald = creature(a, "arauto_geada");
    a.ok(herald.boss && lootOf(herald, "amago_valorita"), "Arauto: chefe com Âmago de Valorita");

    const { sepulcro } = MASMORRAS;
    a.ok(
      sepulcro.tier === 5 && sepulcro.red && sepulcro.masm && sepulcro.boss === "wyrm_geada",
      "Sepulcro T5 vermelho",
    );
    a.ok(sepulcro.entry.includes("Sepulcro de Geada · T5 · área vermelha"), "aviso da entrada");
    a.ok([sepulcro.entry, sepulcro.hint, sepulcro.sub].every(semEmoji), "textos sem emoji");

    const wyrm = creature(a, "wyrm_geada");
    const white = creature(a, "dragao_branco");
    a.eq(wyrm.model, "dragon", "Wyrm: o dragão");
    // The size is tied to the white dragon's, not to a fixed number, so rescaling that dragon
    // means rescaling the Wyrm. A missing scale counts as 1, and the tolerance absorbs
    // floating-point error.
    a.lt(Math.abs((wyrm.scale ?? 1) - 1.5 * (white.scale ?? 1)), 0.001, "1,5× o dragão branco");
    a.ok(
      wyrm.tint?.every((factor) => factor >= 1.5),
      "Wyrm branco",
    );
    // The weakest breath must hurt more than the weakest ordinary blow, since index 0 is the lower
    // end of each damage range.
    a.ok(wyrm.breath?.frost && wyrm.breath.range >= 10 && wyrm.breath.dmg[0] > wyrm.dmg[0], "sopro de geada");
    // The respawn time is stored twice, on the creature and on the dungeon, in seconds. Both must
    // say 1800, which is 30 minutes, so a change to one needs the other.
    a.ok(wyrm.respawn === 1800 && sepulcro.bossRespawn === 1800, "volta em 30 min");
    a.eq(lootOf(wyrm, "amago_valorita")?.[1], 0.2, "Âmago de Valorita em 20%");
    a.eq(lootOf(wyrm, "@scroll6-8")?.[1], 1, "pergaminho de círculo 6 a 8");
    for (const item of ["lingote_valorita", "couro_draconico", "@power"]) a.ok(lootOf(wyrm, item), `solta ${item}`);

    // `masmorraSpawns` covers the dungeons together, so the sepulchre's zones are picked out by
    // region before they are checked.
    const below = masmorraSpawns().filter(({ region }) => region === "sepulcro");
    zonesOf(a, below, true, [1, 50]);
    // A constant 0.5 in place of the random source makes the roll repeatable. If the Wyrm had no
    // chest, the fallback of no gold and no items would fail the check below.
    const { gold, items } = BOSS_CHESTS["wyrm_geada"]?.roll(() => 0.5) ?? { gold: 0, items: [] };
    a.ok(
      gold >= 1200 && gold <= 2200 && items.some(({ id }) => id === "lingote_valorita"),
      `baú do Wyrm: ${gold} de ouro`,
    );

    postOf(a, "ermo", "Vigia Solveig", true);
    stretches(a, "vila", "ermo", 4, "vila → Atalaia: 4 trechos");
    stretches(a, "ice", "ermo", 1, "Fortim → Atalaia: 1 trecho");
    a.eq(VENDORS["dagmar"]?.post, "ermo", "Dagmar fica na Atalaia");

    const one = dpsEsperado(d.g, d, 95, "valorita", wyrm);
    a.ok(one > 9 && one < 15, `dano por segundo de um herói: ${one.toFixed(1)}`);
    // Damage is assumed to add up per hero, so the time for four is exactly half the time for two.
    // With 2880 life and 12 damage per second each, two heroes need 120 s and four need 60 s.
    // Changing the Wyrm's life or the expected damage moves both times together.
    const [two, four] = [wyrm.hp / (2 * one), wyrm.hp / (4 * one)];
    a.ok(two > 95 && two < 150, `dois heróis: ${Math.round(two)} s (cerca de 120)`);
    a.ok(four > 48 && four < 75, `quatro heróis: ${Math.round(four)} s (cerca de 60)`);
    // The estimate above was handed the live game, so a new warrior is made before the remaining
    // checks.
    d.newChar("guerreiro");

    for (const area of ["ermo", "sepulcro"]) {
      const def = AREA_DEFS[area];
      a.ok(def?.build && def.mundi, `${area}: construtor e lugar no mapa-múndi`);
      await kitsWithinWeight(a, area, `kits: ${area}`);
    }
    a.ok(AREA_DEFS["ermo"]?.mundi?.liga.includes("ice"), "Ermo liga aos Picos");
    a.ok(AREA_DEFS["sepulcro"]?.mundi?.liga.includes("ermo"), "Sepulcro liga ao Ermo");
  },
);
