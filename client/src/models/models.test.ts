/*
 * Builds game bodies, weapons, heads and lofts, and measures the results: pose boxes, triangle
 * counts, skin weights, materials and normals. Almost everything goes through the exports of
 * `models`, as game code would use them. The order matters at the top: the refusal test has to run
 * while nothing is initialised, and only then does the `bodies` group call initBareModels once for
 * all its nested groups. The two tests at the end call the geometry builders directly and look at
 * bare vertices.
 */
import { type Material, Mesh, type MeshStandardMaterial, Vector3 } from "three";
import { beforeAll, describe, expect, it } from "vitest";
import { BODY_FRONT, MONSTERS, mobReach } from "../data/creatures/index";
import { TOWNSPEOPLE } from "../game/rules/npc-table";
import { bleach } from "./beasts/bleach";
import { creatureLook } from "./creature-looks";
import { EYES, headGeometry, MOUTH } from "./kit/head";
import { loftGeometry, type Ring } from "./kit/loft";
import * as models from "./models";
import { initBareModels, live, MODEL_KEYS, poseBox } from "./testing";
import type { Model } from "./types";

const { flash, flashRim, makeHumanoid, makeMonsterModel, makeWeapon, setChest, setHeld, setHelm, setManto } = models;

// Has to stay above and outside the `bodies` group, whose beforeAll would otherwise have set the
// models up already and nothing would throw. The string only has to occur somewhere in the error
// message.
it("refuses to build before the textures are there", () => {
  expect(() => makeHumanoid()).toThrow("initModels");
  expect(() => makeWeapon("sword")).toThrow("initModels");
});

describe("bodies", () => {
  beforeAll(initBareModels);

  it.each(MODEL_KEYS)("builds %s, standing on the ground and behind its reach", (key) => {
    expect(creatureLook(key), "a body of its own").toBeDefined();
    const defs = Object.values(MONSTERS).filter((def) => def.model === key);
    // Several monsters can share one body at different scales, so each is measured. A key that no
    // monster uses is still built once, at scale 1.
    for (const def of defs.length ? defs : [{ scale: 1, range: 1.5, model: key }]) {
      const model = makeMonsterModel(key, def.scale ?? 1);
      // The return ends the whole test for this key, not just one pass of the loop: a vortex is
      // built but never measured.
      if (model.kind === "vortex") return;
      live(model, {});
      const box = poseBox(model);
      const size = box.getSize(new Vector3());
      // The tolerance grows with large bodies but does not shrink with small ones: scale 2 allows
      // 0.07, scale 0.5 still 0.035. Through Math.abs, floating counts as much as sinking.
      expect(Math.abs(box.min.y), "feet").toBeLessThan(0.035 * Math.max(1, def.scale ?? 1));
      expect(size.y).toBeGreaterThan(model.height * 0.55);
      expect(size.y).toBeLessThan(model.height * 1.35);
      // Whoever it fights stands where it stops to strike, and is .3 m thick.
      const snout = poseBox(model, key === "serpente" ? ["head", "s0"] : ["head"]).max.z;
      // With a reach of 2 the head may come no further forward than 1.5.
      expect(snout, "snout").toBeLessThan(mobReach(def) - 0.2 - 0.3);
      // The opposite bound keeps BODY_FRONT honest: an entry of 1 at scale 1.5 needs a snout
      // beyond 0.9. Keys without an entry, or with 0, are left out.
      if (BODY_FRONT[key] && !["crab", "spider"].includes(key))
        expect(snout).toBeGreaterThan(BODY_FRONT[key] * (def.scale ?? 1) * 0.6);
    }
  });

  it("keeps every body within what a crowd of them may cost", () => {
    const triangles = (model: Model): number => {
      let count = 0;
      model.root.traverse((object) => {
        // Three indices make a triangle, or three positions where there is no index. The traversal
        // also visits hidden meshes, so they count too.
        if (object instanceof Mesh) count += (object.geometry.index ?? object.geometry.attributes.position).count / 3;
      });
      return count;
    };
    const hero = { hero: true, hairStyle: "long", beard: "full", chest: "chain", pauldron: "metal" } as const;
    expect(triangles(makeHumanoid(hero))).toBeLessThanOrEqual(7000);
    // Hair is short unless the look names its own, because the spread comes after it. The cape
    // comes after the spread, so a look's own cape is dropped.
    for (const { name, look } of TOWNSPEOPLE)
      expect(triangles(makeHumanoid({ hairStyle: "short", ...look, cape: undefined })), name).toBeLessThanOrEqual(2200);
    for (const [type, def] of Object.entries(MONSTERS)) {
      const model = makeMonsterModel(def.model, def.scale, type);
      // Humanoid is asked first, so wings do not raise the limit of a humanoid.
      const most = model.kind === "humanoid" ? 2200 : model.wings ? 3500 : 2000;
      expect(triangles(model), type).toBeLessThanOrEqual(most);
    }
  });

  it("hangs every point of a body on its bones with its whole weight", () => {
    for (const model of [
      makeHumanoid({ hero: true, chest: "metal", mantle: 1 }),
      ...MODEL_KEYS.map((key) => makeMonsterModel(key)),
    ]) {
      // A model whose mesh has no geometry or no skin weights gives a count of 0 and passes
      // untested.
      const weight = (model.mesh as Mesh).geometry?.getAttribute("skinWeight");
      for (let i = 0; i < (weight?.count ?? 0); i++) {
        const shares = [weight!.getX(i), weight!.getY(i), weight!.getZ(i), weight!.getW(i)];
        // Skinning adds up the bones' transforms by weight, so shares that sum to less than 1
        // would pull the vertex toward the origin. The 1e-5 leaves room for float rounding.
        if (Math.min(...shares) < 0 || Math.abs(shares.reduce((a, b) => a + b) - 1) > 1e-5)
          expect.fail(`${model.sub}: ${shares}`);
      }
    }
  });

  it("gives a plain human for keys that nobody knows", () => {
    // The first two names exist on every ordinary object through its prototype, so a plain table
    // lookup would find something for them. The third is simply absent.
    for (const key of ["constructor", "__proto__", "nada"]) {
      const model = makeMonsterModel(key, 1.2);
      expect([model.kind, model.sub, model.root.scale.x]).toEqual(["humanoid", "human", 1.2]);
    }
  });

  it("exports the names that scripts look for", () => {
    // Only runtime values are counted, since types leave no key. Adding or removing an export
    // means changing this number.
    expect(Object.keys(models)).toHaveLength(21);
  });

  it("keeps the boar smaller than the bear", () => {
    const [boar, bear] = ["boar", "bear"].map((key) => poseBox(makeMonsterModel(key)).getSize(new Vector3()));
    expect(boar!.y).toBeGreaterThan(0.9);
    expect(boar!.y).toBeLessThan(1.15);
    // Compares the volumes of the bounding boxes, so a boar that is low but very long would fail
    // as well.
    expect(boar!.x * boar!.y * boar!.z).toBeLessThan(0.8 * bear!.x * bear!.y * bear!.z);
  });

  describe("what hands hold", () => {
    const held = (model: Model) => model.held.map((object) => [object.name, object.parent?.name]);

    // Each row holds a title, the two arguments of setHeld, the expected pairs of object and
    // parent name, and the weapon kind. The pairs are compared in order, weapon first. Knuckles
    // are two nameless objects, and a shield leaves only the one on haR.
    it.each([
      [
        "a sword and a shield",
        ["sword", "woodshield"],
        [
          ["sword", "haR"],
          ["woodshield", "elL"],
        ],
        "sword",
      ],
      [
        "a bow and a shield",
        ["bow", "metalshield"],
        [
          ["bow", "haL"],
          ["metalshield", "elL"],
        ],
        "bow",
      ],
      ["a torch alone", [null, "torch"], [["torch", "haL"]], null],
      ["nothing", ["none", null], [], null],
      [
        "knuckles",
        ["knuckle", null],
        [
          ["", "haR"],
          ["", "haL"],
        ],
        null,
      ],
      [
        "knuckles and a shield",
        ["knuckle", "woodshield"],
        [
          ["", "haR"],
          ["woodshield", "elL"],
        ],
        null,
      ],
    ] as const)("%s", (_name, [weapon, offhand], expected, kind) => {
      const model = makeHumanoid();
      // Fills both hands first, so anything the second call fails to take away shows up in the
      // list.
      setHeld(model, "axe", "torch");
      setHeld(model, weapon, offhand);
      expect(held(model)).toEqual(expected);
      expect(model.weaponKind).toBe(kind);
    });

    it("is nothing on beasts, and an empty thing for unknown kinds", () => {
      const wolf = makeMonsterModel("wolf");
      setHeld(wolf, "sword", "torch");
      setChest(wolf, "metal");
      setHelm(wolf, true);
      setManto(wolf, 3);
      expect(wolf.held).toEqual([]);
      for (const kind of ["none", "constructor", "knuckle", "nada"]) {
        const thing = makeWeapon(kind);
        expect([thing instanceof Mesh, thing.children.length, thing.userData.pega]).toEqual([false, 0, 0]);
      }
      expect(makeWeapon("qstaff").userData.pega).toBe(0.4);
    });

    it("shares the material of a tint", () => {
      const [a, b, plain] = [makeWeapon("sword", 0x8a5a2a), makeWeapon("axe", 0x8a5a2a), makeWeapon("sword")] as Mesh[];
      // Compared by identity: a change to this material would show on every weapon of that tint.
      expect(a!.material).toBe(b!.material);
      expect(a!.geometry).toBe(plain!.geometry);
      expect(plain!.material).not.toBe(a!.material);
    });
  });

  describe("armour", () => {
    it("is changed in place, frees the old skin and falls back to the first pauldron", () => {
      const look = { pauldron: "leather" as const };
      const model = makeHumanoid(look);
      const mesh = model.mesh as Mesh;
      let freed = 0;
      // The listener sits on the geometry of the moment. A rebuild puts a new one in its place, so
      // watch has to be called again before the next change.
      const watch = () => mesh.geometry.addEventListener("dispose", () => freed++);
      watch();
      setChest(model, "chain");
      expect(model.opts.pauldron).toBe("metal");
      watch();
      setChest(model, "leather");
      expect(model.opts.pauldron).toBe("leather");
      watch();
      setHelm(model, true);
      setHelm(model, "metal");
      // Three skins were watched, the last one before the first helm call. Whatever the second
      // helm call frees is not counted.
      expect(freed).toBe(3);
      expect(look).toEqual({ pauldron: "leather" });
    });

    it("bakes in the rest pose, wherever the body stands", () => {
      const [still, moved] = [makeHumanoid(), makeHumanoid()];
      // Place and pose are both disturbed before the rebuild; if either leaked into the baked
      // vertices, the first 100 would differ from those of the untouched body.
      moved.root.position.set(40, 3, -7);
      live(moved, { moving: true, attack: 0.4 });
      moved.rebuild();
      const at = (model: Model) => [...(model.mesh as Mesh).geometry.getAttribute("position").array.slice(0, 300)];
      expect(at(moved)).toEqual(at(still));
    });

    // Fractions are cut down and the result is held between 1 and 5, so 2.9 gives 2 and 0.5 still
    // gives 1. Exactly 0 means no cape, like null.
    it.each([
      [7, 5],
      [2.9, 2],
      [0.5, 1],
      [0, null],
      [null, null],
    ])("keeps the cape tier %s as %s", (tier, kept) => {
      // Starts from 4, which no row expects, so a call that did nothing cannot pass.
      const model = makeHumanoid({ manto: 4 });
      setManto(model, tier);
      expect(model.opts.manto).toBe(kept);
    });
  });

  describe("signals", () => {
    it("flashes a marked creature and gives it the mark's glow back", () => {
      const model = makeMonsterModel("orc");
      const material = model.mats[0] as MeshStandardMaterial;
      flash(model, true);
      // Switching on twice must not store the flash colour as the creature's own, or switching off
      // would leave it glowing.
      flash(model, true);
      flash(model, false);
      expect(material.emissive.getHex()).toBe(0);
      // Switching off restores the glow from `e0` and `ei0` in userData, so a lasting mark has to
      // be written there and not only on the material.
      (material.userData["e0"] as MeshStandardMaterial["emissive"]).set(0x4020ff);
      material.userData["ei0"] = 0.7;
      flash(model, true);
      expect(material.emissive.getHex()).toBe(0x8a1a10);
      flash(model, false);
      expect([material.emissive.getHex(), material.emissiveIntensity]).toEqual([0x4020ff, 0.7]);
    });

    it("makes outlines once, and dresses them in new armour", () => {
      const hero = makeHumanoid({ hero: true });
      setHeld(hero, "sword");
      const shells = () => {
        const found: Mesh[] = [];
        hero.root.traverse((object) => {
          if (object.userData["rimOf"]) found.push(object as Mesh);
        });
        return found;
      };
      flashRim(hero, true);
      expect(shells()).toHaveLength(2);
      expect(shells().every((shell) => shell.visible && shell.material === models.rimMaterial())).toBe(true);
      flashRim(hero, false);
      // The new chest replaces the body's geometry while the outlines are hidden. The next
      // flashRim has to point the existing shell at it instead of adding a third.
      setChest(hero, "metal");
      flashRim(hero, true);
      expect(shells()).toHaveLength(2);
      expect(shells().some((shell) => shell.geometry === (hero.mesh as Mesh).geometry)).toBe(true);
      flashRim(hero, false);
      expect(shells().some((shell) => shell.visible)).toBe(false);
    });

    it("whitens a coat without touching its herd", () => {
      const [white, grey] = [makeMonsterModel("bear"), makeMonsterModel("bear")];
      const mesh = (model: Model) => model.mesh as Mesh;
      // The premise of the test: both bears start with one shared geometry. If bleach wrote into
      // it, both means would rise together and the ratio below would stay at 1.
      expect(mesh(white).geometry).toBe(mesh(grey).geometry);
      bleach(white);
      const mean = (model: Model) => {
        const { array } = mesh(model).geometry.getAttribute("color");
        return (array as Float32Array).reduce((sum, value) => sum + value, 0) / array.length;
      };
      expect(mean(white)).toBeGreaterThan(2.5 * mean(grey));
      expect((mesh(white).material as Material).vertexColors).toBe(true);
    });
  });
});

it("sculpts heads whose foremost point is the nose, and whose jaw is narrower than the skull", () => {
  for (const face of [{}, { noseLen: 1.25, nose: 0.4 }]) {
    const position = headGeometry(face).getAttribute("position");
    const all = Array.from({ length: position.count }, (_, i) => new Vector3().fromBufferAttribute(position, i));
    const nose = all.reduce((a, b) => (b.z > a.z ? b : a));
    expect(Math.abs(nose.x)).toBeLessThan(0.01);
    expect(nose.y).toBeGreaterThan(MOUTH);
    expect(nose.y).toBeLessThan(EYES);
    // Largest x within an open band of heights, which is the half-width on one side. With a skull
    // of 1, the jaw has to stay under 0.9.
    const wide = (from: number, to: number) => Math.max(...all.filter(({ y }) => y > from && y < to).map(({ x }) => x));
    expect(wide(-0.9, -0.6)).toBeLessThan(0.9 * wide(0, 0.5));
  }
});

it("lofts face outward, whichever way their rings run", () => {
  const rings: Ring[] = [0, 1, 2].map((y) => ({ p: [0, y, 0], rx: 1, rz: 0.5 }));
  for (const list of [rings, [...rings].reverse()]) {
    const geometry = loftGeometry(list, { seg: 8 });
    const position = geometry.getAttribute("position");
    const normal = geometry.getAttribute("normal");
    // Eight segments make rows of 9 vertices, the last repeating the first, so 9 to 17 is the
    // middle ring. It is centred on the y axis, so x and z of a vertex already point outward.
    for (let i = 9; i < 18; i++)
      expect(position.getX(i) * normal.getX(i) + position.getZ(i) * normal.getZ(i)).toBeGreaterThan(0);
  }
});
