/*
 * Turns a shape name into a finished model: it picks a coat, stands the skeleton up, bakes skin
 * and rigid pieces into one geometry and assembles the model around it. The bones must stand
 * before baking, because the sculpt reads its joints from their world matrices. Saddle, wings and
 * the griffin's seat depend on the key or shape.
 */
import { Object3D } from "three";
import { nativeRandom } from "../../../base/random";
import type { Model } from "../../types";
import { assembleBeast, bakeBeast } from "../beast";
import { addBridle, addSaddle, girthOf, hasSaddle } from "../harness";
import { paintCoat } from "./coat";
import { addQuadruped } from "./mesh";
import { outlineOf } from "./outlines";
import { quadSculpt } from "./sculpt";
import { COAT_PALETTES, type Palette, QUAD_SHAPES, type QuadShape } from "./shapes";
import { QUAD_INDEX, quadSkeleton, standQuad } from "./skeleton";
import { addWings } from "./wings";

/** A shaped four-legged animal, in a given coat of its palettes or of those of another name, or in one drawn at random. */
export function makeQuadModel(key: string, scale: number, breed = key, wanted?: number): Model {
  // The casts hide a missing entry, so key must be in QUAD_SHAPES and breed in COAT_PALETTES.
  const shape = QUAD_SHAPES[key] as QuadShape;
  const coats = COAT_PALETTES[breed] as readonly Palette[];
  // Wraps a wanted number round the list: with a horse's four coats, 5 gives coat 1. It must be
  // whole and not negative.
  const coat = (wanted ?? Math.floor(nativeRandom() * coats.length)) % coats.length;
  const palette = coats[coat] as Palette;
  const bones = quadSkeleton(shape);
  standQuad(bones, shape);
  const outline = outlineOf(key);
  const shapeOf = (saddled: boolean) =>
    bakeBeast(
      `${breed}:${coat}${saddled ? ":saddled" : ""}`,
      bones,
      QUAD_INDEX,
      (put, g, flesh) => {
        const sculpt = quadSculpt(bones, put, { flesh, g, shape, outline, palette });
        addQuadruped(sculpt);
        if (!saddled) return;
        addSaddle(key, girthOf(outline), (cuts, seg, look) => sculpt.solid("body", cuts, seg, look));
        if (!shape.headKind) addBridle(sculpt);
      },
      {
        scales: shape.scales ?? false,
        reach: 1.3 * shape.legR[0],
        paint: (body, patches) => paintCoat(body, patches, key, shape, palette),
      },
    );
  const model = assembleBeast({
    kind: "quad",
    sub: key,
    bones,
    geometry: shapeOf(false),
    scale,
    height: shape.legH + 2 * shape.bodyR + 0.3,
    shadow: Math.min(0.6 * shape.len, 1.6),
    bodyY: shape.legH + 0.06,
    big: true,
  });
  // The plain geometry is already in place; this lets the model ask for the saddled one later.
  if (hasSaddle(key)) model.shapeOf = shapeOf;
  if (shape.wings) addWings(model, palette, shape.headKind === "eagle", shape.headKind === "eagle" ? 0.72 : 1.25);
  if (key === "griffin") {
    // Riders look for it by name.
    const saddle = new Object3D();
    saddle.name = "saddle";
    // Takes off the bodyY given above, so the seat lies 1.3 over the ground: 1.3 - 0.94 = 0.36
    // above the body bone.
    saddle.position.set(0, 1.3 - (shape.legH + 0.06), 0.12);
    model.bones["body"]?.add(saddle);
  }
  return model;
}
