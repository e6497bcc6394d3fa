import { encodeEquip } from "../../../../game/rules/gear";
import type { RemotePlayer } from "../../../../net/types";
import { bareNet, dropRemotes, sentOf } from "../../fixtures/fake-net";
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("rig");

check(236, "rede: pacote parcial do outro jogador mantém o resto; o meu estado só leva o que mudou", (a, d) => {
  const { g } = d;
  openField(d);
  d.equip("peitoral");
  const sent = bareNet(g);
  onEnd(() => dropRemotes(g));
  const { x, z } = g.pos;
  const eq = encodeEquip(g.state.equip);
  const states = (on: number, ...list: object[]) => g.onNet({ t: "states", on, list });
  const rest = { hp: 40, mhp: 50, n: "b", ti: "Escudeiro", eq };
  states(12, { id: 993, name: "Parcial", color: "#33aa66", skin: "#e0ac7e", x: x + 3, z, r: 0, ...rest });
  const remote = g.remotes.get(993) as RemotePlayer;
  a.ok(remote, "remoto criado com tudo");
  states(12, { id: 993, x: x + 4, z, r: 1 });
  a.eq(g.remotes.get(993), remote, "só a posição: mesmo remoto (não recriado)");
  a.eq(remote.name, "Parcial", "nome continua");
  a.eq(remote.hp, 40, "vida continua");
  a.eq(remote.title, "Escudeiro", "título continua");
  a.eq(remote.eq, eq, "armadura continua");
  a.near(remote.target.x, x + 4, 0.01, "posição nova");
  states(13, { id: 993 });
  a.ok(g.remotes.has(993), "só o id (parado): continua na tela");
  a.near(remote.target.x, x + 4, 0.01, "e no mesmo lugar");
  a.eq(g.diviviN, 13, "divivi no servidor");
  states(13);
  a.ok(!g.remotes.has(993), "saiu da vista: some");

  const next = () => {
    sent.length = 0;
    g.netT = 0;
    d.step(0.2);
    return sentOf(sent, "state")[0];
  };
  g.netUp = null;
  const first = next();
  a.ok(first?.eq === eq && "ti" in first && "w" in first, "primeiro estado vai completo");
  a.ok(!("eq" in (next() ?? {})), "sem mudança: o equipamento não vai de novo");
  d.equip("elmo");
  const changed = next();
  a.ok(
    changed?.eq === encodeEquip(g.state.equip) && !("ti" in changed),
    "mudou o equipamento: vai só ele (com posição e vitais)",
  );
});
