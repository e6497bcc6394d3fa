import { writeStored } from "../../../../base/storage";
import { loadSave } from "../../../../game/rules/saves";
import type { HotbarEntry } from "../../../../game/types";
import { stored } from "../../fixtures/copy";
import { checksOf } from "../../registry";

const check = checksOf("save", { headless: true });
/** Gone after the check: the run puts the storage back. */
const TEST_KEY = "tessmar_save_validacao";
const idOf = (entry: HotbarEntry | null | undefined): string | null => (entry && "id" in entry ? entry.id : null);

check(135, "salvar e carregar preserva o personagem", (a, d) => {
  d.skill("pesca", 66.6);
  d.give("katana", 1, { mat: "ouro" });
  d.equip("arco");
  d.g.setHotbar(0, { t: "item", id: "pocao_mana" });
  const copy = stored(d.g.state);
  a.eq(copy.skills.pesca, 66.6, "pesca");
  a.ok(
    copy.inv.some((stack) => stack.id === "katana" && stack.mat === "ouro"),
    "katana de ouro",
  );
  a.eq(idOf(copy.hotbars.arquearia?.[0]), "pocao_mana", "atalho por arma salvo");
});

check(196, "save real (loadSave) restaura personagem e pets; save antigo/corrompido não quebra", (a, d) => {
  const { g } = d;
  d.tp(-40, 60);
  d.clearArea(30);
  d.skill("pesca", 66.6);
  d.gold(1234);
  d.give("katana", 1, { mat: "ouro" });
  d.equip("arco");
  g.setHotbar(0, { t: "item", id: "pocao_mana" });
  const wolf = d.spawn("lobo", 2, { owner: "me" });
  g.pets.push(wolf);
  Object.assign(wolf, { petName: "Brasa", command: "ficar" });
  g.state.karma = -42;
  // The run has switched this game's saving off; the class still knows how.
  const save = (Object.getPrototypeOf(g) as typeof g).save;
  save.call(g, TEST_KEY);

  const record = loadSave(TEST_KEY);
  a.ok(record, "registro salvo");
  if (!record) return;
  a.eq(record.skills.pesca, 66.6, "pesca");
  a.eq(record.gold, 1234, "ouro");
  a.eq(record.equip.weapon?.id, "arco", "arma");
  a.ok(
    record.inv.some((stack) => stack.id === "katana" && stack.mat === "ouro"),
    "katana de ouro",
  );
  a.eq(idOf(record.hotbars.arquearia?.[0]), "pocao_mana", "atalho");
  a.eq(record.karma, -42, "karma");
  a.near(record.pos.x, g.pos.x, 0.01, "x");
  a.near(record.pos.z, g.pos.z, 0.01, "z");
  const isBrasa = (type: string, command: string) => type === "lobo" && command === "ficar";
  a.ok(
    record.pets.some((pet) => pet.name === "Brasa" && isBrasa(pet.type, pet.command)),
    "pet salvo",
  );

  d.newChar("guerreiro");
  g.state = record;
  g.pets = [];
  g.restorePets();
  const back = g.pets.find((pet) => pet.petName === "Brasa");
  a.ok(back?.isPet && isBrasa(back.type, back.command), "pet de volta");

  const old = {
    name: "Velho",
    skills: { pesca: 10 },
    inv: [null, { id: "item_que_nao_existe" }, { id: "pao", qty: 2 }],
  };
  writeStored(TEST_KEY, JSON.stringify(old));
  const mended = loadSave(TEST_KEY);
  a.eq(mended?.name, "Velho", "nome");
  a.eq(mended?.skills.pesca, 10, "pesca antiga");
  a.eq(mended?.skills.magia, 0, "skill ausente");
  a.eq(mended?.inv.length, 1, "mochila saneada");
  for (const field of ["locks", "equip", "stats", "bank", "hotbars"] as const) a.ok(mended?.[field], field);
  a.finite(mended?.pos.x, "posição");
  a.ok(mended?.color.startsWith("#") && mended.skin.startsWith("#"), "cores");

  writeStored(TEST_KEY, "{quebrado");
  a.eq(loadSave(TEST_KEY), null, "JSON inválido → null (sem exceção)");
});
