/*
 * Checks the rules that turn a creature's type, definition and height into a struck material, a
 * voice, audible steps and a playback rate. Most cases use small made-up definitions, while the
 * walking test reads the real monster data. Several rows pin the order of the rules: a summoned
 * skeleton is magic before it is bone.
 */
import { expect, it } from "vitest";
import { MONSTERS } from "../../data/index";
import type { CreatureDef } from "../../data/types";
import { creatureVoice, hardFooted, hitMaterial, voiceRate } from "./creature-sounds";

const creature = (type: string, def: Partial<CreatureDef> = {}) => ({
  type,
  def: { armor: 0, ...def } as CreatureDef,
});

it.each([
  ["a wolf", creature("lobo"), "flesh", "growl"],
  ["a summoned skeleton", creature("esqueleto", { summoned: true }), "magic", null],
  ["a skeleton", creature("esqueleto", { undead: true }), "bone", null],
  ["a lich", creature("lich", { undead: true }), "bone", "groan"],
  ["a golem", creature("golem_basalto", { armor: 30 }), "stone", null],
  ["a crab", creature("caranguejo"), "armor", "growl"],
  ["a knight", creature("cavaleiro", { armor: 14 }), "armor", "growl"],
  ["a deer", creature("cervo", { passive: true }), "flesh", null],
  ["a spider", creature("aranha"), "flesh", "hiss"],
  ["a witch who is a boss", creature("bruxa_anciao", { boss: true }), "flesh", "roar"],
  ["a creature without a definition", { type: "lobo" }, "flesh", null],
])("%s", (_, who, material, voice) => {
  expect([hitMaterial(who), creatureVoice(who)]).toEqual([material, voice]);
});

it("the silent ones of stone, bone or shell are heard walking", () => {
  // The lich is bone as well, but it has a voice, so its steps drop out.
  const heard = ["esqueleto", "golem_basalto", "caranguejo", "lich", "cervo"].filter((type) =>
    hardFooted({ type, def: MONSTERS[type] }),
  );
  expect(heard).toEqual(["esqueleto", "golem_basalto", "caranguejo"]);
});

it("the bigger, the deeper", () => {
  // Height 3 gives 1.7 / 3.15 = 0.54, raised to 0.6; 0 counts as 1.6; 0.4 gives 3.09, cut to 1.5.
  const rates = [3, 1.6, 0, 0.4].map((height) => voiceRate({ type: "lobo", model: { height } }));
  expect(rates.map((rate) => Number(rate.toFixed(2)))).toEqual([0.6, 0.97, 0.97, 1.5]);
});
