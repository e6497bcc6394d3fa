/*
 * Checks that the town renders with a finite camera position and a bounded number of draw calls,
 * and that tone mapping fits the way the renderer outputs.
 */
import { ACESFilmicToneMapping, CustomToneMapping, ShaderChunk } from "three";
import { checksOf } from "../../registry";

const check = checksOf("render", { draws: true, bothWays: true });

check(136, "cena renderiza sem NaN e com poucas chamadas de desenho", (a, d) => {
  const { renderer, post } = window.__tessmar;
  d.tp("town");
  d.step(0.2);
  // Clears the counters, so draws made while stepping do not count towards the limit of 2500.
  renderer.info.reset();
  post.render(0.016, 1, false, 0);
  a.finite(d.g.camera.position.x, "câmera");
  const { calls } = renderer.info.render;
  a.gt(calls, 0, "desenhou");
  a.lt(calls, 2500, `draw calls: ${calls}`);
});

check(406, "celular (desenho direto): a gradação de cor vai no mapeamento de tom", (a) => {
  const { direct, renderer } = window.__tessmar;
  if (direct) {
    a.eq(renderer.toneMapping, CustomToneMapping, "mapeamento de tom próprio");
    a.ok(ShaderChunk.tonemapping_pars_fragment.includes("mix( vec3( l ), c, 0.9 )"), "com a gradação de cor");
  } else a.eq(renderer.toneMapping, ACESFilmicToneMapping, "a gradação fica na última passada");
});
