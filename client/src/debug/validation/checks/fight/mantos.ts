/*
 * Dresses animated heroes in capes and measures the result: first how the cape fits, hangs and
 * moves on a loose model, then how it travels from the equipment slot to the own hero and to a
 * remote player. The loose models are driven by live, which steps the animation by hand, and
 * hangsOn confirms that the cape mesh sits in the model's tree. Without a ready rig there is
 * nothing to measure, so the check passes at once.
 */
import type { Mesh, MeshStandardMaterial } from "three";
import { heroOpts } from "../../../../game/rules/appearance";
import { encodeEquip } from "../../../../game/rules/gear";
import { newAnimState } from "../../../../models/anim-state";
import { animate, makeHumanoid, setManto } from "../../../../models/models";
import { rigReady } from "../../../../models/rig/rig";
import type { AnimState, Model } from "../../../../models/types";
import { dropRemotes } from "../../fixtures/fake-net";
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

/** Capes of heroes with bodies from files. */

/** Lets a body be drawn for a while. */
function live(model: Model, doing: Partial<AnimState>, frames = 20): void {
  // Each call starts from a fresh state and lets doing override the defaults, so a run does not
  // leak into the mounted pose. Only what the model itself holds, such as the cape's lift, carries
  // over. The default 20 frames of 1/30 s make about 0.67 s.
  const state = Object.assign(newAnimState(), { t: 0, moving: false, attack: -1, dead: 0, cast: 0, speedK: 1 }, doing);
  for (let i = 0; i < frames; i++) {
    model.root.updateMatrixWorld(true);
    animate(model, state, 1 / 30);
  }
}

const hangsOn = (mesh: Mesh, { root }: Model): boolean => {
  // traverse cannot be stopped early, so the flag latches on the first match and later objects
  // cannot clear it.
  let found = false;
  root.traverse((object) => {
    found ||= object === mesh;
  });
  return found;
};

checksOf("rig")(
  233,
  "manto: encaixe pela armadura, fecho do tier, balanço ao correr e montado, troca de tier e outro jogador",
  (a, d) => {
    if (!rigReady()) return a.ok(true, "sem personagem animado: sem manto");
    openField(d);
    const { g } = d;
    const hero = (sex: "male" | "female"): Model =>
      makeHumanoid(heroOpts("#2f6fd6", "#cfa386", "Manto", { sex, hair: "short", hairColor: "#3a2416", beard: false }));
    const model = hero("male");
    // Leather chest with metal legs is a deliberate mix: the expected fit is "fullplate", so the
    // bulkier leg piece has to win over the chest.
    Object.assign(model.opts!, { chest: "leather", legs: "metal" });
    model.rebuild?.();
    setManto(model, 5);
    const cape = model.manto;
    a.ok(cape, "manto montado");
    if (!cape) return;
    a.eq(cape.vari, "fullplate", "encaixe do mais volumoso (perneira de placas)");
    a.eq(cape.tier, 5, "tier V");
    a.gt(cape.fechos.length, 0, "fecho do tier");
    const sways = !!cape.mesh.geometry.getAttribute("balanco");
    a.ok(hangsOn(cape.mesh, model) && sways, "malha no boneco com o peso do balanço");

    live(model, {});
    // Copied as a number before the run, because the same cape object is updated in place by the
    // next frames.
    const rest = cape.lift;
    live(model, { moving: true, speedK: 1.5 });
    a.gt(cape.lift, rest + 0.2, `correndo o pano sobe (${rest.toFixed(2)} → ${cape.lift.toFixed(2)} rad)`);
    a.lt(cape.lift, 0.75, "sem virar bandeira");
    live(model, { mounted: true });
    a.gt(cape.dobra, 1, `montado: dobra por cima da garupa (${cape.dobra.toFixed(2)} rad)`);
    a.lt(cape.lift, 0.4, "montado: o alto desce até o assento");

    setManto(model, 2);
    a.eq(model.manto?.tier, 2, "troca de tier refaz");
    setManto(model, null);
    a.ok(!model.manto, "sem manto");

    const heroine = hero("female");
    setManto(heroine, 1);
    a.eq(heroine.manto?.vari, "roupa", "heroína de roupa base");
    a.eq(
      (heroine.manto?.mesh.material as MeshStandardMaterial | undefined)?.alphaTest,
      0.5,
      "T1: barra desfiada (alfa)",
    );

    onEnd(() => {
      dropRemotes(g);
      d.unequipAll();
    });
    // Equipping comes after the undo is registered, and the equipment is encoded only once the
    // cape is on.
    d.equip("manto_des_3");
    const eq = encodeEquip(g.state.equip);
    a.ok(eq.includes("manto_des_3"), "manto vai no código do equipamento");
    a.eq(g.model.manto?.tier, 3, "meu herói com o manto III");
    const { x, z } = g.pos;
    const other = {
      id: 995,
      name: "Capa",
      x: x + 3,
      z,
      color: "#aa3333",
      skin: "#e0ac7e",
      r: 0,
      hp: 50,
      mhp: 50,
      n: "b",
    };
    // The remote player receives the hero's own encoded equipment, so tier 3 on its model proves
    // the code survives the round trip.
    g.onNet({ t: "states", list: [{ ...other, eq }] });
    a.eq(g.remotes.get(995)?.model.manto?.tier, 3, "outro jogador com o manto III");
    dropRemotes(g);
    g.unequip("back");
    a.ok(!g.model.manto, "tirou o manto");
  },
);
