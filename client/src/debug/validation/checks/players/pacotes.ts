import type { BufferGeometry, Mesh, MeshStandardMaterial } from "three";
import { decodeEquip, encodeEquip } from "../../../../game/rules/gear";
import type { Model } from "../../../../models/types";
import type { RemotePlayer } from "../../../../net/types";
import { bareNet, dropRemotes, sentOf } from "../../fixtures/fake-net";
import { openField } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

const check = checksOf("rig");

/**
 * Red and blue of a body's skin, each the mean of all its points. A loaded animal has the colour that lies over its
 * coat's picture, which is grey then: another check looks at it.
 */
function redAndBlue({ mesh, mats, animal }: Model): readonly [red: number, blue: number] {
  if (animal) {
    const coat = (mats as MeshStandardMaterial[]).find(({ map }) => map)?.color;
    return [coat?.r ?? 1, coat?.b ?? 0];
  }
  const { geometry, material } = mesh as Mesh<BufferGeometry, MeshStandardMaterial>;
  const colours = geometry.getAttribute("color");
  let [red, blue] = [0, 0];
  for (let i = 0; i < colours.count; i++) {
    red += colours.getX(i);
    blue += colours.getZ(i);
  }
  return [(red * material.color.r) / colours.count, (blue * material.color.b) / colours.count];
}

check(232, "outro jogador: armadura com o metal e montaria aparecem (eq/mt da rede)", (a, d) => {
  const { g } = d;
  openField(d);
  d.equip("peitoral");
  d.equip("elmo");
  const { chest } = g.state.equip;
  if (chest) chest.mat = "cobre";
  const eq = encodeEquip(g.state.equip);
  a.ok(eq.includes("peitoral:cobre") && eq.includes("elmo"), `código do equipamento (${eq})`);
  const { id, mat } = decodeEquip(eq).chest ?? {};
  a.ok(id === "peitoral" && mat === "cobre", "ida e volta");
  a.eq(Object.values(decodeEquip(`x|lixo:naoexiste|${"z".repeat(300)}`)).filter(Boolean).length, 0, "código inválido");

  const sent = bareNet(g);
  onEnd(() => dropRemotes(g));
  const state = () => {
    sent.length = 0;
    g.netT = 0;
    d.step(0.2);
    return sentOf(sent, "state")[0];
  };
  a.eq(state()?.eq, eq, "estado enviado leva o equipamento");

  const { x, z } = g.pos;
  const rider = { id: 994, name: "Cavaleiro", color: "#33aa66", skin: "#e0ac7e", x: x + 3, z, r: 0, hp: 50, mhp: 50 };
  const tell = (more: object) => g.onNet({ t: "states", list: [{ ...rider, n: "b", ...more }] });
  const live = () => {
    for (let i = 0; i < 10; i++) g.remotesTick(0.05);
  };
  const stands = (model: Model | null | undefined) => model?.root.parent === (g.scene as unknown);
  tell({ eq, mt: "cavalo" });
  const remote = g.remotes.get(994) as RemotePlayer;
  a.ok(remote, "remoto criado");
  live();
  const worn = () => remote.model.opts;
  a.eq(worn()?.chest, "metal", "peitoral de placas aparece");
  a.eq(worn()?.helm, "metal", "elmo aparece");
  a.eq(worn()?.chestMat, "cobre", "metal do peitoral");
  a.ok(stands(remote.mount), "cavalo do outro jogador na cena");
  a.ok(remote.anim.mounted, "cavaleiro sentado");
  a.gt(remote.model.root.position.y - remote.pos.y, 0.6, "cavaleiro em cima da sela");
  tell({ eq: "", mt: null });
  a.ok(!remote.mount, "desmontou: cavalo some");
  a.ok(!worn()?.chest, "tirou a armadura");

  const dragon = ["dragao_branco", x + 6, z + 1, 0.5, 1];
  tell({ pt: [dragon, ["lobo", x + 4, z - 2, 0, 0]] });
  a.eq(remote.pets.length, 2, "dois animais do outro jogador");
  const [first] = remote.pets;
  if (!first) return;
  a.ok(stands(first.model), "dragão na cena");
  const [red, blue] = redAndBlue(first.model);
  a.gt(blue / red, 0.7, "dragão branco (cor da variante)");
  const [plainRed, plainBlue] = redAndBlue(g.creatureBody("dragao") as Model);
  a.gt(Math.abs(red - plainRed) + Math.abs(blue - plainBlue), 0.3, "não a cor do dragão comum");
  live();
  a.lt(Math.hypot(first.pos.x - x - 6, first.pos.z - z - 1), 0.5, "na posição informada");
  tell({ pt: [] });
  a.eq(remote.pets.length, 0, "animal guardado/morto some");

  tell({ eq, lk: { sex: "female", hair: "long", hairColor: "#1c1410" } });
  live();
  a.eq(g.remotes.get(994), remote, "mesmo jogador (não recriado)");
  a.eq(worn()?.sex, "female", "virou personagem feminina");
  a.eq(worn()?.chest, "metal", "armadura reaplicada no modelo novo");
  a.ok(stands(remote.model), "modelo novo na cena");

  g.addPet(d.spawn("lobo", 3, { owner: "me" }));
  a.eq(state()?.pt?.[0]?.[0], "lobo", "meu animal vai no estado");
});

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
