import { carryMax, ITEMS } from "../../../../data/index";
import { checksOf } from "../../registry";

const check = checksOf("peso", { headless: true });

check(32, "limite de peso = 40 + 3,5×Força", (a, d) => {
  d.stat("str", 60);
  a.eq(d.g.maxWeight(), carryMax(60), "limite do personagem");
  a.eq(carryMax(60), 250, "Força 60");
});

check(33, "sobrecarga reduz a velocidade e gasta stamina", (a, d) => {
  const { g } = d;
  const walk = (): number => {
    d.tp(-30, 40);
    const { x, z } = g.pos;
    g.input.jx = 1;
    d.step(1);
    g.input.jx = 0;
    return Math.hypot(g.pos.x - x, g.pos.z - z);
  };
  d.tp("town");
  const light = walk();
  d.tp(-30, 40);
  d.give("lingote_ferro", 400);
  a.gt(g.overweight(), 0, "sobrecarregado");
  g.state.stam = g.maxStam;
  const heavy = walk();
  a.lt(heavy, 0.8 * light, `andou ${heavy.toFixed(2)} m carregado e ${light.toFixed(2)} m leve`);
  a.lt(g.state.stam, g.maxStam, "stamina gasta");
});

check(34, "armadura de placas reduz Destreza efetiva", (a, d) => {
  const plate = Object.keys(ITEMS).find((id) => ITEMS[id]?.type === "chest" && ITEMS[id]?.dexPen);
  a.ok(plate, "existe peitoral de placas");
  const before = d.g.stat("dex");
  d.equip(plate ?? "");
  a.lt(d.g.stat("dex"), before, "destreza menor");
});
