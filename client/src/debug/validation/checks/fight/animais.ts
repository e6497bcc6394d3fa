import type { Creature } from "../../../../combat/types";
import { openField } from "../../fixtures/field";
import { wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";

const check = checksOf("animais");

check(81, "minimapa: seus animais em verde, selvagem hostil em vermelho", (a, d) => {
  const { g } = d;
  const hud = wholeHud(d);
  openField(d);
  const pet = d.spawn("lobo", 6, { owner: "me" });
  g.pets.push(pet);
  Object.assign(pet, { command: "ficar", aggressive: true });
  const wild = d.spawn("lobo", 6);
  wild.place(2 * g.pos.x - pet.pos.x, 2 * g.pos.z - pet.pos.z);
  Object.assign(wild, { aggressive: true, state: "idle", target: null });
  hud.drawMinimap();
  const canvas = hud.el.minimap;
  const context = canvas.getContext("2d");
  /** Metres from the player, in the middle, to the map's edge. */
  const reach = 60;
  const pixelAt = (creature: Creature): [number, number, number] => {
    const half = canvas.width / 2;
    const x = half + ((creature.pos.x - g.pos.x) / reach) * half;
    const y = half + ((creature.pos.z - g.pos.z) / reach) * half;
    const [r = 0, green = 0, b = 0] = context?.getImageData(Math.round(x), Math.round(y), 1, 1).data ?? [];
    return [r, green, b];
  };
  const [petRed, petGreen, petBlue] = pixelAt(pet);
  a.ok(petGreen > 150 && petGreen > 1.6 * petRed, `animal domado verde: ${petRed}, ${petGreen}, ${petBlue}`);
  const [red, green, blue] = pixelAt(wild);
  a.ok(red > 150 && red > 1.6 * green, `lobo selvagem vermelho: ${red}, ${green}, ${blue}`);
});
