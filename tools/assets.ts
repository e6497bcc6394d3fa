import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { initBareModels } from "../client/src/models/testing";
import { packAnimal, shapeAnimal } from "../workshop/assets/animals/animal";
import { ANIMAL_FILES } from "../workshop/assets/animals/plans";
import { makeBackgrounds } from "../workshop/assets/backgrounds";
import { runBlender } from "../workshop/assets/blender";
import { packBody, packMasks, runPython, shapeBody } from "../workshop/assets/bodies/body";
import { writeClips } from "../workshop/assets/bodies/clips/write";
import { packPictures } from "../workshop/assets/bodies/pictures";
import { weighBodies, weightTable } from "../workshop/assets/card";
import { contactSheet } from "../workshop/assets/contact-sheet";
import { fitShipped } from "../workshop/assets/dots";
import { BODY_JOBS, MODEL_JOBS } from "../workshop/assets/models";
import { FULL, LIGHT, packScenery } from "../workshop/assets/pack";
import { makeHudPictures, makePictures } from "../workshop/assets/pictures";
import { retouchShipped } from "../workshop/assets/retouch";
import { readOptions, UsageError } from "./lib/options";

export const HELP = `npm run assets -- [name …] [--out FOLDER] [--keep FOLDER]     makes model files and pictures anew. Needs Blender.
  ${[...Object.keys(MODEL_JOBS), ...Object.keys(BODY_JOBS)].join(", ")}
  animals, without Blender: ${Object.keys(ANIMAL_FILES).join(", ")}
npm run assets -- clips                         the motions of people; without Blender. The game plays them as soon as
                                               they lie in its assets: they ship with the first body
npm run assets -- pictures [KEY …]              the pictures in the bag, or those whose key begins so
npm run assets -- sheet                         all pictures in one, icons.png: large, and as a phone shows them
npm run assets -- retouch                       lays the colours of retouch.ts on scenery as it is; without Blender
npm run assets -- fit                           makes pictures of bodies and weapons as small as dots.ts says; without Blender
npm run assets -- weigh                         what bodies and weapons weigh, sent and on the graphics card, by kind
npm run assets -- hud                           the HUD's frames and signs
npm run assets -- backgrounds                   what lies behind the loading and title screens
  --samples N      rays for each pixel            (40)
  --out FOLDER     where the files go             (client/public/assets)
  --pack           packs anew what --keep has kept, without Blender
  --keep FOLDER    keeps what Blender made, to look at`;

const kilobytes = (bytes: number): string => `${Math.round(bytes / 1024)} KB`;

async function makeModels(name: string, folder: string, out: string, packOnly: boolean): Promise<void> {
  const { script, plain, files, fineness: full = FULL } = MODEL_JOBS[name]!;
  for (const [detail, fineness, place] of [
    ["1", full, out],
    ["0.5", LIGHT, `${out}/leve`],
  ] as const) {
    const made = join(folder, `${name}-${detail}`);
    if (!packOnly && plain) runPython(`../${script}`, made, detail);
    else if (!packOnly) await runBlender(script, made, detail);
    for (const [file, share] of Object.entries(files)) {
      const path = `${place}/${file}.glb`;
      console.log(`${path}: ${kilobytes(await packScenery(made, path, fineness, share))}`);
    }
  }
}

async function makeBody(name: string, folder: string, out: string, packOnly: boolean): Promise<void> {
  const job = BODY_JOBS[name]!;
  const made = join(folder, name);
  if (!packOnly) shapeBody(job, made);
  for (const [detail, fineness, place] of [
    ["1", job.fineness ?? FULL, out],
    ["0.5", LIGHT, `${out}/leve`],
  ] as const) {
    const path = `${place}/${job.file}.glb`;
    console.log(`${path}: ${kilobytes(await packBody(job, made, path, detail, fineness))}`);
  }
  await packMasks(job, made, out);
  await packPictures(job, made, out);
}

async function makeAnimal(name: string, folder: string, out: string, packOnly: boolean): Promise<void> {
  const made = join(folder, name);
  const key = ANIMAL_FILES[name]!;
  if (!packOnly) shapeAnimal(key, made);
  for (const [detail, fineness, place] of [
    ["1", FULL, out],
    ["0.5", LIGHT, `${out}/leve`],
  ] as const) {
    const path = `${place}/animals/${name}.glb`;
    console.log(`${path}: ${kilobytes(await packAnimal(key, made, path, detail, fineness))}`);
  }
}

/** Who makes a file of this name. */
const makerOf = (name: string): typeof makeBody | undefined =>
  (
    [
      [MODEL_JOBS, makeModels],
      [BODY_JOBS, makeBody],
      [ANIMAL_FILES, makeAnimal],
    ] as const
  ).find(([jobs]) => Object.hasOwn(jobs, name))?.[1];

/** Makes files under `client/public/assets/`: see `HELP`. What comes out is committed. */
export default async function main(args: string[]): Promise<number> {
  const { options, words } = readOptions(args, { keep: "", out: "client/public/assets", samples: 40, pack: false });
  const folder = options.keep || mkdtempSync(join(tmpdir(), "tessmar-assets-"));
  try {
    if (words[0] === "clips") {
      initBareModels();
      for (const [path, bytes] of Object.entries(await writeClips(options.out)))
        console.log(`${path}: ${kilobytes(bytes)}`);
      return 0;
    }
    if (words[0] === "pictures") {
      await makePictures(folder, `${options.out}/icones`, words.slice(1), options.samples);
      return 0;
    }
    if (words[0] === "sheet") {
      await contactSheet(`${options.out}/icones`, "icons.png");
      return 0;
    }
    if (words[0] === "backgrounds") {
      await makeBackgrounds(folder, `${options.out}/ui`, options.pack);
      return 0;
    }
    if (words[0] === "retouch") {
      await retouchShipped(options.out);
      return 0;
    }
    if (words[0] === "fit") {
      await fitShipped(options.out);
      return 0;
    }
    if (words[0] === "weigh") {
      for (const light of [false, true]) {
        console.log(light ? "Light copies:" : "Full files:");
        console.table(weightTable(await weighBodies(options.out, light)));
      }
      return 0;
    }
    if (words[0] === "hud") {
      await makeHudPictures(folder, `${options.out}/ui/hud`, options.samples);
      return 0;
    }
    const unknown = words.find((word) => !makerOf(word));
    if (unknown)
      throw new UsageError(`The workshop makes no "${unknown}". "npm run assets -- --help" lists its files.`);
    for (const name of words.length ? words : Object.keys(MODEL_JOBS))
      await makerOf(name)!(name, folder, options.out, options.pack);
  } finally {
    if (!options.keep) rmSync(folder, { recursive: true, force: true });
  }
  return 0;
}
