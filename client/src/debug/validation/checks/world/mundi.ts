import { find, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";

const check = checksOf("mundi");

check(
  400,
  "minimapa e mapa da região mostram os portões com o destino; longe, o portão fica na borda do minimapa",
  async (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    const mark = (to: string) => hud.mmGates.find((gate) => gate.to === to);
    const sorted = (list: (string | undefined)[]) => list.sort().join();
    hud.closePanel();
    d.tp("town");
    d.step(0.2);
    hud.drawMinimap();
    a.eq(sorted(hud.mmGates.map((gate) => gate.to)), "ash,coast,covas", "portões do vale");
    a.ok(
      hud.mmGates.every((gate) => gate.edge),
      "longe: na borda",
    );
    a.gt(mark("ash")?.y ?? 0, 75, "Cinzaterra ao sul");
    a.lt(mark("coast")?.x ?? 150, 75, "Costa a oeste");
    a.lt(mark("covas")?.y ?? 150, 75, "Covas ao norte");

    g.pos.set(0, g.world.heightAt(0, 175), 175);
    d.step(0.3);
    hud.drawMinimap();
    a.ok(mark("ash") && !mark("ash")?.edge, "perto: no lugar");
    a.eq(mark("ash")?.name, "Cinzaterra", "nome curto");

    hud.openPanel("map");
    hud.drawBigMap();
    const names = ["Charneca de Cinzaterra", "Costa de Salmoura", "Covas dos Goblins"];
    a.eq(sorted(hud.bmGates.map((gate) => gate.name)), names.join(), "mapa do vale");
    hud.closePanel();
    await g.travel("ash");
    d.step(0.4);
    hud.openPanel("map");
    hud.drawBigMap();
    a.eq(sorted(hud.bmGates.map((gate) => gate.to)), "forja,swamp,vale,varga", "mapa de Cinzaterra");
    a.ok(find("#panel .legend .ld.gate"), "legenda");
    hud.closePanel();
    await g.travel("vale");
  },
);
