import { launchBrowser, openPage, watchForTrouble } from "./browser";
import { enterGame, frames } from "./play";
import { buildGame, serveBuilt } from "./serve";

/** Files that the game asks for and can do without. Delete a row when its file ships. */
export const OPTIONAL_FILES: readonly string[] = [];

/** Opens the built page as a player would, and looks whether anything complains or the picture is one flat colour. */
export async function browserRun(): Promise<{ passed: number; failed: number }> {
  await buildGame();
  const site = await serveBuilt();
  const browser = await launchBrowser();
  const faults: string[] = [];
  try {
    const page = await openPage(browser);
    const trouble = watchForTrouble(page, OPTIONAL_FILES);
    const hosts = new Set<string>();
    page.on("request", (request) => hosts.add(new URL(request.url()).host));
    await enterGame(page, site.url);
    await frames(page, 5);
    const picture = await page.screenshot({ type: "png" });
    const colours = await page.evaluate(
      async (bytes) => {
        const image = await createImageBitmap(new Blob([new Uint8Array(bytes)]));
        const canvas = new OffscreenCanvas(64, 36);
        const context = canvas.getContext("2d");
        if (!context) return 0;
        context.drawImage(image, 0, 0, 64, 36);
        return new Set(new Uint32Array(context.getImageData(0, 0, 64, 36).data.buffer)).size;
      },
      [...picture],
    );
    faults.push(...trouble);
    if (colours < 10) faults.push(`the picture has only ${colours} colours`);
    hosts.delete(new URL(site.url).host);
    hosts.delete("");
    if (hosts.size) faults.push(`the page asked other hosts: ${[...hosts].join(", ")}`);
  } finally {
    await browser.close();
    await site.close();
  }
  for (const fault of faults) console.error(fault);
  return { passed: faults.length ? 0 : 1, failed: faults.length };
}
