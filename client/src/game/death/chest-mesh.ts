import { BoxGeometry, CylinderGeometry, Group, type Material, Mesh, MeshStandardMaterial } from "three";
import { feature } from "../../base/feature";

export const chestMeshOps = feature({
  /** An open chest with gold in it, not yet in the scene. Its shapes are its owner's to free. */
  makeChestMesh(): Group {
    const M = this.world.M as Record<string, Material> | undefined;
    const plain = (color: number, metalness = 0): Material =>
      new MeshStandardMaterial({ color, metalness, roughness: 0.6 });
    const stone = M?.stone ?? plain(0x6a6a66);
    const wood = M?.darkwood ?? plain(0x4a2e1a);
    const iron = M?.iron ?? plain(0x55585c, 0.7);
    const gold = M?.gold ?? plain(0xe0b040, 0.8);
    const chest = new Group();
    const box = (
      material: Material,
      w: number,
      h: number,
      d: number,
      x: number,
      y: number,
      z: number,
      tilt = 0,
    ): void => {
      const mesh = new Mesh(new BoxGeometry(w, h, d), material);
      mesh.position.set(x, y, z);
      mesh.rotation.x = tilt;
      mesh.castShadow = mesh.receiveShadow = true;
      chest.add(mesh);
    };
    box(stone, 1.5, 0.12, 1.1, 0, 0.04, 0);
    // Four walls and a floor, so that one looks into it.
    box(wood, 1.1, 0.08, 0.7, 0, 0.16, 0);
    box(wood, 1.1, 0.5, 0.07, 0, 0.38, 0.33);
    box(wood, 1.1, 0.5, 0.07, 0, 0.38, -0.33);
    box(wood, 0.07, 0.5, 0.6, 0.52, 0.38, 0);
    box(wood, 0.07, 0.5, 0.6, -0.52, 0.38, 0);
    box(wood, 1.14, 0.12, 0.66, 0, 0.86, -0.56, -1.15);
    for (const x of [-0.38, 0.38]) {
      box(iron, 0.09, 0.53, 0.74, x, 0.38, 0);
      box(iron, 0.09, 0.14, 0.68, x, 0.87, -0.57, -1.15);
    }
    box(iron, 0.16, 0.18, 0.04, 0, 0.5, 0.38);
    box(gold, 0.92, 0.3, 0.56, 0, 0.4, 0);
    for (let i = 0; i < 14; i++) {
      const coin = new Mesh(new CylinderGeometry(0.075, 0.075, 0.02, 10), gold);
      const a = i * 2.4;
      const r = 0.05 + 0.022 * i;
      coin.position.set(Math.cos(a) * r * 1.2, 0.57 + (i % 3) * 0.02, Math.sin(a) * r * 0.7);
      coin.rotation.set(0.3 * Math.sin(i), 0, 0.3 * Math.cos(i * 1.7));
      chest.add(coin);
    }
    return chest;
  },
});
