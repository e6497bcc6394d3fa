import { type Object3D, PointLight, Vector3 } from "three";
import { feature, fresh, lasting } from "../../base/feature";
import type { PlayerStatus } from "../../combat/types";
import { newAnimState } from "../../models/anim-state";
import type { HumanoidModel } from "../../models/types";
import { flagsOf } from "../../render/flags";
import { heroOpts } from "../rules/appearance";
import type { PlayerInput } from "../types";
import { freeBody } from "./free-body";

export const heroOps = feature({
  input: fresh((): PlayerInput => ({ jx: 0, jz: 0, attack: false })),
  pos: lasting(() => new Vector3()),
  /** Yaw; facing (dx, dz) is atan2(dx, dz). */
  rotY: 0,
  anim: fresh(newAnimState),
  status: fresh((): PlayerStatus => ({ buffs: [] })),
  camTarget: lasting(() => new Vector3()),
  /** Missing on quality "baixo". */
  heroLight: lasting(() => null as PointLight | null),

  /** Builds the hero's body from the record, in place of the one there was. */
  makeHero(): void {
    const { color, skin, name, look } = this.state;
    const old = this.model as HumanoidModel | undefined;
    if (old) freeBody(old.root);
    this.model = this.bodies.makeHumanoid(heroOpts(color, skin, name, look)) as HumanoidModel;
    this.model.hero = true;
    // That pass knows no swinging cape: corners between his legs would show on it as stains. Nobody else is in it, either.
    flagsOf(this.model.root).noAO = true;
    this.scene.add(this.model.root);
    this.model.root.position.copy(this.pos);
    this.refreshEquipVisual();
  },

  /** Puts the player on the ground of a point, with the camera above and behind him. */
  placePlayer(x: number, z: number): void {
    this.pos.set(x, this.world.heightAt(x, z), z);
    this.camTarget.copy(this.pos);
    this.camera.position.set(x, this.pos.y + 18, z + 13);
  },

  /** The ring under the target, and the light that goes with the hero. */
  makeHeroLights(): void {
    const ring: Object3D = this.bodies.makeRing(0xff3b3b, 1);
    ring.visible = false;
    this.ring = ring;
    this.scene.add(ring);
    this.heroLight = null;
    if (this.quality === "baixo") this.sound.lite = true;
    else {
      this.heroLight = new PointLight(0xffc890, 0, 14, 1.6);
      this.scene.add(this.heroLight);
    }
  },
});
