import { getBounds, type Node } from "@gltf-transform/core";
import { Box3, BoxGeometry, Group, Mesh, MeshStandardMaterial, type Object3D, Vector3 } from "three";
import type { Kit } from "../../client/src/world/areas/types";
import { AREA_DEFS } from "../../client/src/world/rules/areas";
import { modelIO } from "./compact";

const WOOD = new MeshStandardMaterial({ name: "modelo" });

/** A block as large as the piece, with the piece's named children at their places. */
function block(node: Node): Object3D {
  const { min, max } = getBounds(node);
  const box = new Box3(new Vector3(...min), new Vector3(...max));
  const [size, middle] = [box.getSize(new Vector3()), box.getCenter(new Vector3())];
  const out = new Group().add(
    new Mesh(new BoxGeometry(size.x, size.y, size.z).translate(middle.x, middle.y, middle.z), WOOD),
  );
  out.name = node.getName();
  node.traverse((child) => {
    if (child === node) return;
    const marker = new Group();
    marker.name = child.getName();
    marker.position.set(...child.getWorldTranslation());
    out.add(marker);
  });
  return out;
}

/** The shipped kits as blocks, by file, for tests that build whole lands without a page. `folder` is "" or "leve/". */
export async function kitBlocks(folder = ""): Promise<Map<string, Kit>> {
  const io = await modelIO();
  const kits = new Map<string, Kit>();
  for (const file of new Set(Object.values(AREA_DEFS).flatMap((area) => Object.values(area.kits)))) {
    const scene = (await io.read(`client/public/assets/${folder}${file}`)).getRoot().listScenes()[0]!;
    kits.set(file, Object.fromEntries(scene.listChildren().map((node) => [node.getName(), block(node)])));
  }
  return kits;
}
