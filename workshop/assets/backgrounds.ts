import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import sharp, { type Sharp } from "sharp";
import { openPage, withBrowser } from "../../tools/lib/browser";
import { enterGame, frames } from "../../tools/lib/play";
import { serveSources } from "../../tools/lib/serve";
import { runBlender } from "./blender";

type Point = readonly [x: number, above: number, z: number];

/** A view of the game itself: where the camera stands, what it looks at, and the picture's size. */
interface View {
  width: number;
  height: number;
  from: Point;
  to: Point;
}

/** The road to the town at dusk, as one comes home. */
const DUSK = 18;
const VIEWS: Readonly<Record<string, View>> = {
  tela_fundo_leve: { width: 960, height: 540, from: [1.5, 3.6, 55], to: [0, 6, 30] },
  tela_fundo_retrato: { width: 1080, height: 1920, from: [1.2, 3, 62], to: [0, 8, 30] },
};

/** Night from above and the fires' glow below it; dark in the middle, where bar and names stand, and toward the edges: what is left is warm light round the text. */
const shade = ({ width, height }: View): Buffer =>
  Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><defs>
    <radialGradient id="m" cx=".5" cy=".55" r=".45"><stop offset="0" stop-color="#07070a" stop-opacity=".5"/>
    <stop offset=".55" stop-color="#07070a" stop-opacity=".3"/><stop offset="1" stop-color="#07070a" stop-opacity="0"/></radialGradient>
    <radialGradient id="e" cx=".5" cy=".5" r=".75"><stop offset=".55" stop-color="#07070a" stop-opacity="0"/>
    <stop offset="1" stop-color="#07070a" stop-opacity=".7"/></radialGradient>
    <linearGradient id="s" x2="0" y2="1"><stop offset="0" stop-color="#0b1226" stop-opacity=".86"/>
    <stop offset=".5" stop-color="#1c1630" stop-opacity=".3"/><stop offset=".62" stop-color="#1c1630" stop-opacity="0"/></linearGradient>
    <radialGradient id="g" cx=".5" cy=".64" r=".5"><stop offset="0" stop-color="#e07a2c" stop-opacity=".34"/>
    <stop offset="1" stop-color="#e07a2c" stop-opacity="0"/></radialGradient></defs>
    <rect width="100%" height="100%" fill="url(#s)"/><rect width="100%" height="100%" fill="url(#g)"/>
    <rect width="100%" height="100%" fill="url(#m)"/><rect width="100%" height="100%" fill="url(#e)"/></svg>`,
  );

/**
 * Makes the backgrounds of the loading and title screens. What one sees there is the running game itself, but for the
 * gate round the title, which Blender renders.
 */
export async function makeBackgrounds(folder: string, out: string, packOnly: boolean): Promise<void> {
  mkdirSync(folder, { recursive: true });
  mkdirSync(out, { recursive: true });
  const save = async (name: string, picture: Sharp): Promise<void> => {
    const bytes = await picture.webp({ quality: 86, alphaQuality: 85, effort: 6 }).toBuffer();
    writeFileSync(join(out, `${name}.webp`), bytes);
    console.log(`${out}/${name}.webp: ${Math.round(bytes.length / 1024)} KB`);
  };
  if (!packOnly) {
    await runBlender("pictures/gate", folder);
    await shoot(folder);
  }
  await save("tela_fundo", sharp(join(folder, "gate.png")).resize(1920, 1080, { kernel: "cubic" }));
  for (const [name, view] of Object.entries(VIEWS)) {
    const brighter = await sharp(join(folder, `${name}.png`))
      .modulate({ brightness: 1.35 })
      .png()
      .toBuffer();
    const layers = [{ input: shade(view) }];
    await save(name, sharp(await sharp(brighter).composite(layers).png().toBuffer()));
  }
}

/** Takes the views in the running game. */
async function shoot(folder: string): Promise<void> {
  await withBrowser(serveSources(), async (browser, site) => {
    const page = await openPage(browser, { width: 960, height: 540, storage: { tessmar_quality: "alto" } });
    await enterGame(page, site.url);
    await page.addStyleTag({ content: "#hud { visibility: hidden }" });
    for (const [name, view] of Object.entries(VIEWS)) {
      await page.setViewportSize({ width: view.width, height: view.height });
      await page.evaluate(
        async ({ from, to, hour }) => {
          const { dbg, game } = window.__tessmar;
          if (!dbg || !game) throw new Error("no game runs");
          dbg.god();
          await dbg.tpWait(from[0] + 12, from[2] + 14);
          dbg.time(hour / 24);
          dbg.step(2);
          dbg.time(hour / 24);
          const { heightAt } = game.world;
          game.updateCamera = () => {
            game.camera.position.set(from[0], heightAt(from[0], from[2]) + from[1], from[2]);
            game.camera.lookAt(to[0], heightAt(to[0], to[2]) + to[1], to[2]);
          };
        },
        { from: view.from, to: view.to, hour: DUSK },
      );
      await frames(page, 6);
      await page.screenshot({ path: join(folder, `${name}.png`) });
    }
  });
}
