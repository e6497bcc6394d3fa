import { checksOf } from "../../registry";

const check = checksOf("magia");

check(68, "meditação acelera mana; armadura de metal atrapalha", (a, d) => {
  const { g } = d;
  const gained = (): number => {
    g.state.mana = 0;
    g.lastCombat = -1e9;
    d.step(3);
    return g.state.mana;
  };
  d.skill("meditacao", 0);
  const plain = gained();
  d.skill("meditacao", 100);
  const trained = gained();
  a.gt(trained, 2 * plain, "meditação");
  d.equip("cota_malha");
  a.ok(g.metalArmor(), "cota é metal");
  a.lt(gained(), trained, "metal reduz");
});
