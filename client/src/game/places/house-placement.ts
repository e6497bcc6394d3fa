import type { Object3D } from "three";
import { feature, lasting } from "../../base/feature";
import { REFUSAL } from "../../base/text-colors";

/** Houses stand on the player's island now. The screen and old servers still ask for them out here. */
export const housePlacementOps = feature({
  placing: lasting(() => null as { mesh?: Object3D } | null),

  startPlacing(): void {
    this.ui.log(
      "As casas agora ficam na sua ilha: fale com o Barqueiro no cais oeste da vila, ou com a Arquiteta Lia.",
      REFUSAL,
    );
  },
  cancelPlacing(): void {
    if (!this.placing) return;
    if (this.placing.mesh) this.scene.remove(this.placing.mesh);
    this.placing = null;
    this.ui.showPlacement(false);
  },
  confirmPlacing(): void {
    this.cancelPlacing();
  },
  placementTick(_dt?: number): void {},
  rotatePlacing(): void {},
  placeHouseAt(): void {},
  demolishHouse(): void {},
});
