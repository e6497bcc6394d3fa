import { ITEMS, VENDORS } from "../../../../data/index";
import { checksOf } from "../../registry";

const check = checksOf("regioes");

check(245, "tocha: vai na mão do escudo, não defende, queima e se apaga; vendida na vila e nos postos", (a, d) => {
  const { g } = d;
  const torch = () => g.model.held.find((thing) => thing.userData.torch);
  d.god();
  for (const vendor of ["tobias", "odete", "tome", "ivar"])
    a.ok(VENDORS[vendor]?.stock.includes("tocha"), `à venda com Tobias e nos três postos: ${vendor}`);
  d.skill("defesa", 100);
  d.equip("escudo_redondo");
  a.gt(g.parryChance(), 0, "escudo apara");
  d.equip("tocha");
  a.eq(g.state.equip.shield?.id, "tocha", "tocha na mão do escudo");
  a.eq(g.parryChance(), 0, "tocha não apara golpe");
  a.ok(torch() && torch()?.parent === g.model.parts.handL, "tocha na mão esquerda");
  a.ok(
    torch()?.children.some((child) => child.userData.flame),
    "chama acesa na ponta",
  );
  const full = ITEMS.tocha?.burn ?? 0;
  d.step(2);
  const left = g.state.equip.shield?.burn ?? full;
  a.lt(left, full - 1.5, `queima enquanto está na mão: ${left.toFixed(1)} s`);
  if (g.state.equip.shield) g.state.equip.shield.burn = 0.3;
  d.step(0.6);
  a.ok(!g.state.equip.shield, "apaga e some no fim");
  a.ok(d.logHas("tocha se apagou"), "aviso no chat");
  a.ok(!torch(), "sem tocha na mão depois de apagar");
  d.equip("machado_batalha");
  d.equip("tocha");
  a.ok(g.state.equip.shield?.id !== "tocha", "arma de duas mãos não deixa segurar a tocha");
});
