import { sphereInFrustum } from "../../../../render/culling";
import { openField } from "../../fixtures/field";
import { clipName, hasCharacterAnims } from "../../fixtures/models";
import { checksOf } from "../../registry";

const check = checksOf("debug");

/** Whether a body of 2 m at this point counts as on screen. */
const onScreen = ({ x, y, z }: { x: number; y: number; z: number }): boolean => sphereInFrustum(x, y + 1, z, 2);

check(
  266,
  "d.step atualiza o enquadramento: depois de um d.tp longe, o herói e quem está perto contam como na tela",
  (a, d) => {
    const { g } = d;
    d.tp(-40, 60);
    d.step(0.2);
    a.ok(onScreen(g.pos), "herói na tela");
    d.tp(150, -150);
    d.step(0.1);
    a.ok(onScreen(g.pos), "herói na tela depois do salto");
    a.ok(!onScreen({ x: -40, y: g.world.heightAt(-40, 60), z: 60 }), "o lugar antigo saiu da tela");
    const wolf = d.spawn("lobo", 4, { passive: true });
    d.step(0.1);
    a.ok(onScreen(wolf.pos), "lobo na tela");
    d.remove(wolf);
  },
);

check(267, "newChar zera o golpe recebido: a reação Hit_* não vaza para o teste seguinte", async (a, d) => {
  const { g } = d;
  openField(d);
  g.damagePlayer(5);
  a.gt(g.hurtT, 0.25, "golpe recebido");
  d.newChar("guerreiro");
  a.eq(g.hurtT, 0, "zerado");
  d.tp(-40, 60);
  d.step(0.1);
  a.ok(!g.anim.hurt, "sem reação");
  if (await hasCharacterAnims()) a.ok(!clipName(g.model)?.startsWith("Hit_"), `clipe: ${clipName(g.model)}`);
});
