import { readdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Document, Material, Texture } from "@gltf-transform/core";
import sharp from "sharp";
import { modelIO } from "./compact";
import { ARMS } from "./models";
import { slim } from "./slim";

/** How many dots of each picture lie on a metre of whoever wears it, at most. */
type Dots = Readonly<Record<"colour" | "relief" | "surface" | "glow", number>>;

interface Rule {
  /** Files under `assets/`. */
  files: RegExp;
  full: Dots;
  light: Dots;
}

/**
 * The graphics card holds every dot in four bytes, however small the file is. The game's eye shows a metre with 80 to
 * 140 dots on a desktop and with 40 on a phone; the bag and the portraits look at the hero alone, with up to 400.
 * Relief and surface are seen less than colour.
 */
const RULES: readonly Rule[] = [
  {
    files: /^chars\/base_.*_mpfb$/,
    full: { colour: 500, relief: 360, surface: 200, glow: 200 },
    light: { colour: 240, relief: 140, surface: 100, glow: 100 },
  },
  // Townspeople show their faces, and little else of their skin.
  {
    files: /^chars\/base_(fe)?male$/,
    full: { colour: 250, relief: 120, surface: 70, glow: 100 },
    light: { colour: 175, relief: 60, surface: 45, glow: 60 },
  },
  // Hair is a few locks painted once and worn a hundred times.
  {
    files: /^chars\/cabelos_/,
    full: { colour: 2000, relief: 800, surface: 200, glow: 200 },
    light: { colour: 2000, relief: 400, surface: 100, glow: 100 },
  },
  {
    files: /^armors\/(conj|manto)_/,
    full: { colour: 400, relief: 300, surface: 160, glow: 200 },
    light: { colour: 160, relief: 60, surface: 60, glow: 60 },
  },
  {
    files: /^chars\//,
    full: { colour: 200, relief: 120, surface: 70, glow: 100 },
    light: { colour: 110, relief: 60, surface: 45, glow: 60 },
  },
  // The game draws these half as large again as they are made.
  {
    files: /^monsters\/(ieti|elemental_gelo)$/,
    full: { colour: 240, relief: 170, surface: 80, glow: 120 },
    light: { colour: 100, relief: 60, surface: 40, glow: 50 },
  },
  // Eight eyes, each by itself.
  {
    files: /^animals\/aranha$/,
    full: { colour: 190, relief: 110, surface: 60, glow: 120 },
    light: { colour: 130, relief: 45, surface: 28, glow: 90 },
  },
  // Small faces that must be read from far above.
  {
    files: /^monsters\/(chefe|esqueleto|golem_basalto)$/,
    full: { colour: 220, relief: 120, surface: 60, glow: 150 },
    light: { colour: 120, relief: 45, surface: 28, glow: 90 },
  },
  {
    files: /^(armors|monsters|animals)\//,
    full: { colour: 170, relief: 110, surface: 60, glow: 90 },
    light: { colour: 75, relief: 45, surface: 28, glow: 36 },
  },
  {
    files: new RegExp(`^(${ARMS.join("|")})$`),
    full: { colour: 200, relief: 120, surface: 70, glow: 100 },
    light: { colour: 90, relief: 60, surface: 40, glow: 60 },
  },
];

/** Small things keep pictures with so long an edge: they cost nothing. */
const LEAST = { full: 128, light: 64 };

/** What is this near to its size is left as it is, so that nothing is encoded twice. */
const NEAR = 0.95;

type Corner = number[];

const sub = (a: Corner, b: Corner): Corner => a.map((value, i) => value - b[i]!);
const cross = ([a = 0, b = 0, c = 0]: Corner, [d = 0, e = 0, f = 0]: Corner): number =>
  Math.hypot(b * f - c * e, c * d - a * f, a * e - b * d);

/** The share of a picture's edge that lies on a metre of whatever wears a material. */
function edgePerMetre(document: Document, material: Material): number {
  let picture = 0;
  let skin = 0;
  for (const primitive of document
    .getRoot()
    .listMeshes()
    .flatMap((mesh) => mesh.listPrimitives())) {
    const [place, spot] = [primitive.getAttribute("POSITION"), primitive.getAttribute("TEXCOORD_0")];
    if (primitive.getMaterial() !== material || !place || !spot) continue;
    const corners = primitive.getIndices()!.getArray()!;
    const area = (rows: typeof place, i: number): number => {
      const [a, b, c] = [0, 1, 2].map((k) => rows.getElement(corners[i + k]!, []));
      return cross(sub(b!, a!), sub(c!, a!));
    };
    for (let i = 0; i < corners.length; i += 3) {
      skin += area(place, i);
      picture += area(spot, i);
    }
  }
  return skin ? Math.sqrt(picture / skin) : 0;
}

/** Makes a picture smaller, if it has more dots for each metre than are wanted. Answers whether it had. */
async function shrink(texture: Texture, perMetre: number, wanted: number, least: number): Promise<boolean> {
  const picture = sharp(texture.getImage()!);
  const { width, height } = await picture.metadata();
  const share = Math.max(wanted / (perMetre * Math.sqrt(width * height)), least / Math.max(width, height));
  if (!(share < NEAR)) return false;
  picture.resize(Math.round(width * share), Math.round(height * share), { fit: "fill" });
  const bytes =
    texture.getMimeType() === "image/jpeg"
      ? picture.jpeg({ quality: 82, chromaSubsampling: "4:4:4", mozjpeg: true })
      : picture.webp({ quality: 86, alphaQuality: 90, effort: 6, smartSubsample: true });
  texture.setImage(new Uint8Array(await bytes.toBuffer()));
  return true;
}

/** The limits for a model file; scenery has none, since its pictures are baked as large as they are wanted. */
function ruleFor(path: string): Dots | undefined {
  const file = path.slice(0, -".glb".length).split("/").slice(-2).join("/");
  return RULES.find(({ files }) => files.test(file))?.[isLight(path) ? "light" : "full"];
}

const isLight = (path: string): boolean => path.split("/").includes("leve");

/**
 * Brings the pictures of a body or a weapon down to what is seen of them. Answers whether any was too large.
 */
export async function fitPictures(document: Document, path: string): Promise<boolean> {
  const dots = ruleFor(path);
  if (!dots) return false;
  let changed = false;
  const done = new Set<Texture>();
  for (const material of document.getRoot().listMaterials()) {
    const perMetre = edgePerMetre(document, material);
    const pictures = {
      colour: material.getBaseColorTexture(),
      relief: material.getNormalTexture(),
      surface: material.getMetallicRoughnessTexture(),
      glow: material.getEmissiveTexture(),
    };
    for (const [kind, texture] of Object.entries(pictures) as [keyof Dots, Texture | null][]) {
      if (!texture || done.has(texture)) continue;
      done.add(texture);
      if (await shrink(texture, perMetre, dots[kind], isLight(path) ? LEAST.light : LEAST.full)) changed = true;
    }
  }
  return changed;
}

/** Lays the table on the files as they are, full and light: nothing has to be made anew when it changes. */
export async function fitShipped(assets: string): Promise<void> {
  const io = await modelIO();
  for (const file of (readdirSync(assets, { recursive: true }) as string[]).sort()) {
    if (!file.endsWith(".glb") || !ruleFor(file)) continue;
    const path = join(assets, file);
    const document = await io.read(path);
    if (await fitPictures(document, path)) writeFileSync(path, slim(await io.writeBinary(document)));
  }
}
