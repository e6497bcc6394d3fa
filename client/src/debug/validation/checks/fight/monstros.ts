/*
 * Follows marked creatures from their rules to the world. It compares the marked sheet of each
 * monster type with the plain one, samples the odds, then takes one goblin through marking,
 * flashing, rebirth, labelling, refused taming and death. The same goblin is used throughout, so
 * the steps depend on their order: the chance is raised to 1 only after the unmarked look has been
 * recorded. The previous chance and an empty target are restored at the end.
 */
import type { MeshStandardMaterial } from "three";
import { makeRng } from "../../../../base/random";
import { isMarkable, MARKED, markedDef, rollMarked } from "../../../../combat/rules/marked";
import { MONSTERS } from "../../../../data/index";
import type { SpawnZone } from "../../../../world/types";
import { openField } from "../../fixtures/field";
import { showHud, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("monstros");

check(
  292,
  'A7: criatura marcada offline — ~3% nas zonas, vida ×2, dano ×1,3, ouro ×3, indomável, selo "Marcado" e brilho sem material novo',
  async (a, d) => {
    const { g } = d;
    a.eq(MARKED.chance, 0.03, "chance");
    a.eq(g.markChance, 0, "sem marcadas nos testes");
    let markable = 0;
    for (const [type, def] of Object.entries(MONSTERS)) {
      const marked = markedDef(type);
      // A type that cannot be marked must give back the very same sheet object, not an equal copy.
      if (!isMarkable(def)) {
        a.ok(marked === def, `${type}: ficha comum`);
        continue;
      }
      markable++;
      // Damage is rounded to one decimal and gold to whole coins: a damage bound of 5 gives
      // round(65) / 10 = 6.5, and one of 10 gives 13.
      const dmg = def.dmg.map((bound) => Math.round(bound * 13) / 10);
      const gold = def.gold.map((bound) => Math.round(bound * 3));
      a.eq(
        JSON.stringify([marked.marked, marked.hp, marked.dmg, marked.gold, marked.tame, marked.level]),
        JSON.stringify([true, Math.round(def.hp * 2), dmg, gold, null, def.level]),
        `${type}: ficha marcada`,
      );
    }
    a.gt(markable, 25, "fichas marcáveis");
    const can = (type: string): boolean => isMarkable(MONSTERS[type]);
    a.eq(["grul", "coelho", "cavalo", "goblin", "javali"].map(can).join(), "false,false,false,true,true", "quem pode");
    // Three calls must yield one shared object; the later comparison of live.def with markedDef by
    // identity relies on it.
    a.eq(new Set([1, 2, 3].map(() => markedDef("goblin"))).size, 1, "uma ficha por tipo");
    const { goblin } = MONSTERS;
    if (!goblin) return;
    // A fixed seed keeps the sample repeatable. With 40,000 draws about 1,200 hits are expected,
    // and the tolerance of 0.004 allows 160 more or fewer.
    const rng = makeRng(7);
    let share = 0;
    for (let i = 0; i < 40_000; i++) if (rollMarked(goblin, MARKED.chance, rng)) share += 1 / 40_000;
    a.near(share, 0.03, 0.004, `sorteio: ${share.toFixed(4)}`);

    const { markChance } = g;
    onEnd(() => {
      g.markChance = markChance;
      g.target = null;
    });
    openField(d, 40);
    const zone = { type: "goblin", x: g.pos.x + 4, z: g.pos.z + 3, r: 0.5, count: 1 } as SpawnZone;
    const live = g.newCreature("goblin", { zone });
    g.creatures.push(live);
    a.ok(!live.marked && live.maxHp === 60, "comum com vida 60");

    // Collects materials by identity, so a clone with equal values would still count as new.
    const materials = (): Set<unknown> => {
      const found = new Set<unknown>();
      live.model.root.traverse((part) => {
        const { material } = part as unknown as { material?: unknown };
        if (material) found.add(material);
      });
      return found;
    };
    const glow = (): string =>
      (live.model.mats as MeshStandardMaterial[])
        .map(({ emissive, emissiveIntensity }) => `${emissive.getHex()}:${emissiveIntensity}`)
        .join();
    const glowing = (): boolean =>
      (live.model.mats as MeshStandardMaterial[]).every(({ emissive }) => emissive.getHex() === MARKED.glow);
    const before = materials();
    const dull = glow();
    live.setMarked(true);
    const after = materials();
    a.ok(after.size === before.size && [...after].every((each) => before.has(each)), "nenhum material novo");
    a.ok(glowing(), "brilho da marca");
    // The hit flash also touches the glow, so switching it off has to bring back the mark's colour
    // and not the dull one.
    g.bodies.flash(live.model, true);
    g.bodies.flash(live.model, false);
    a.ok(glowing(), "o piscar de golpe deixa a marca");
    live.setMarked(false);
    a.eq(glow(), dull, "brilho de antes");

    // With the chance at 1 the next spawn in the zone has to be marked, and the goblin's 60 life
    // becomes 120.
    g.markChance = 1;
    live.spawn();
    a.ok(live.marked && live.def === markedDef("goblin"), "marcada ao nascer");
    a.eq(JSON.stringify([live.maxHp, live.hp, live.def.dmg]), "[120,120,[6.5,13]]", "vida e dano");

    // Applied to both goblins before the labels are read, so that neither is hunting the hero and
    // the mark is the difference left between them.
    const calm = { state: "idle", target: null, aggressive: false };
    Object.assign(live, calm);
    g.target = null;
    d.step(0.1);
    const at = (angle: number): [number, number] => [g.pos.x + 8.8 * Math.sin(angle), g.pos.z + 8.8 * Math.cos(angle)];
    // Tries angles from 0 to 6.2 rad in steps of 0.2 on a circle of 8.8 m and keeps the first
    // whose point, 2 m above the ground, projects into the camera's view with a 5% margin.
    const seen = Array.from({ length: 32 }, (_, i) => i * 0.2).find((angle) => {
      const [x, z] = at(angle);
      const point = g.pos
        .clone()
        .set(x, g.world.heightAt(x, z) + 2, z)
        .project(g.camera);
      return Math.abs(point.x) <= 1.05 && Math.abs(point.y) <= 1.05 && point.z < 1;
    });
    a.ok(seen !== undefined, "um lugar à vista a 8,8 m");
    // Compared with undefined because angle 0 is a valid find.
    if (seen === undefined) return;
    live.place(...at(seen));
    // 0.15 rad at 8.8 m puts the plain goblin about 1.3 m beside the marked one, equally far from
    // the hero.
    const common = d.spawn("goblin", 8.8, { angle: seen + 0.15 });
    common.place(...at(seen + 0.15));
    for (const each of [live, common]) Object.assign(each, calm);
    showHud(d);
    const { labelEls } = wholeHud(d);
    a.eq(labelEls.get(`m${live.id}`)?.querySelector(".lmark")?.textContent, "Marcado", "selo");
    a.ok(!labelEls.has(`m${common.id}`), "a comum ainda não tem plaqueta");
    d.remove(common);

    d.skill("domar", 100);
    d.target(live);
    g.startTaming();
    a.ok(d.logHas("marcada não se deixa domar", 5), "indomável");
    await d.withRng("unlucky", () => live.die(g.me));
    a.eq(g.corpses.find((corpse) => corpse.c === live)?.gold, 75, "ouro ×3");
    d.remove(live);
    // The chance is still 1 here, so an unmarked goblin shows that a spawn without a zone is not
    // drawn at all.
    const loose = d.spawn("goblin", 4);
    a.ok(!loose.marked, "fora das zonas, nunca");
    d.remove(loose);
  },
);
