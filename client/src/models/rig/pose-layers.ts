import { type Bone, Quaternion, Vector3 } from "three";

/**
 * The mixer writes a bone only when its value changed since the last frame. On a held frame, layers that add to the
 * clip's pose would add to their own result: so the clip's pose is kept, and given back before each step of the mixer.
 */
export class PosedBones {
  private readonly bones: Bone[];
  private readonly turns: Quaternion[];
  private readonly places: Vector3[];
  private known = false;

  constructor(bones: Record<string, Bone | undefined>) {
    this.bones = Object.values(bones).filter((bone) => bone !== undefined);
    this.turns = this.bones.map(() => new Quaternion());
    this.places = this.bones.map(() => new Vector3());
  }

  restore(): void {
    if (!this.known) return;
    for (let i = 0; i < this.bones.length; i++) {
      this.bones[i]!.quaternion.copy(this.turns[i]!);
      this.bones[i]!.position.copy(this.places[i]!);
    }
  }

  remember(): void {
    for (let i = 0; i < this.bones.length; i++) {
      this.turns[i]!.copy(this.bones[i]!.quaternion);
      this.places[i]!.copy(this.bones[i]!.position);
    }
    this.known = true;
  }
}
