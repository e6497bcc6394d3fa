import { mkdirSync, writeFileSync } from "node:fs";
import sharp from "sharp";
import { openPage, withBrowser } from "../browser";
import { enterGame, frames } from "../play";
import { serveSources } from "../serve";

/** Views of the game itself, at dusk: where the camera stands and what it looks at. */
interface View {
  width: number;
  height: number;
  from: [x: number, above: number, z: number];
  to: [x: number, above: number, z: number];
  hour: number;
}

/** The road to the town, as one comes home. */
const ROAD: View = { width: 1920, height: 1080, from: [-3.5, 2.6, 66], to: [0.5, 5.2, 30], hour: 18.6 };

/**
 * Darkens a view toward its middle, where the bar and the names stand, and toward its edges: what is left is a ring of
 * warm light round the text.
 */
const shade = (width: number, height: number): Buffer =>
  Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><defs>
    <radialGradient id="m" cx=".5" cy=".55" r=".42"><stop offset="0" stop-color="#07070a" stop-opacity=".78"/>
    <stop offset=".55" stop-color="#07070a" stop-opacity=".5"/><stop offset="1" stop-color="#07070a" stop-opacity="0"/></radialGradient>
    <radialGradient id="e" cx=".5" cy=".5" r=".75"><stop offset=".55" stop-color="#07070a" stop-opacity="0"/>
    <stop offset="1" stop-color="#07070a" stop-opacity=".85"/></radialGradient></defs>
    <rect width="100%" height="100%" fill="#0a0810" fill-opacity=".22"/>
    <rect width="100%" height="100%" fill="url(#m)"/><rect width="100%" height="100%" fill="url(#e)"/></svg>`,
  );

/** Takes the pictures behind the loading screen from the running game, so that they show what awaits the player. */
export async function makeBackgrounds(out: string): Promise<void> {
  mkdirSync(out, { recursive: true });
  await withBrowser(serveSources(), async (browser, site) => {
    const page = await openPage(browser, { width: 1280, height: 720, storage: { tessmar_quality: "alto" } });
    await enterGame(page, site.url);
    await page.addStyleTag({ content: "#hud { visibility: hidden }" });
    await page.evaluate(
      async ({ from, to, hour }) => {
        const { dbg, game } = window.__tessmar;
        if (!dbg || !game) throw new Error("no game runs");
        dbg.god();
        await dbg.tpWait(from[0] + 6, from[2] + 14);
        dbg.time(hour / 24);
        dbg.step(2);
        dbg.time(hour / 24);
        const { heightAt } = game.world;
        game.updateCamera = () => {
          game.camera.position.set(from[0], heightAt(from[0], from[2]) + from[1], from[2]);
          game.camera.lookAt(to[0], heightAt(to[0], to[2]) + to[1], to[2]);
        };
      },
      { from: ROAD.from, to: ROAD.to, hour: ROAD.hour },
    );
    await page.setViewportSize({ width: ROAD.width, height: ROAD.height });
    await frames(page, 6);
    const view = await page.screenshot();
    const shaded = await sharp(view)
      .composite([{ input: shade(ROAD.width, ROAD.height) }])
      .png()
      .toBuffer();
    const picture = await sharp(shaded).resize(960, 540).webp({ quality: 70, effort: 6 }).toBuffer();
    writeFileSync(`${out}/tela_fundo_leve.webp`, picture);
    writeFileSync(`${out}/tela_fundo_leve_full.png`, view);
    console.log(`${out}/tela_fundo_leve.webp: ${Math.round(picture.length / 1024)} KB`);
  });
}
