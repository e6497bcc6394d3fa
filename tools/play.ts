import type { Page } from "playwright-core";
import type { DebugHandle } from "../client/src/render/types";

declare global {
  interface Window {
    __tessmar: DebugHandle;
  }
}

/** Opens the page and waits until a game runs in it. */
export async function enterGame(page: Page, url: string): Promise<void> {
  await page.goto(url);
  await page.waitForFunction(() => window.__tessmar?.game, undefined, { timeout: 120_000 });
}

/** Lets the page draw some frames. */
export const frames = (page: Page, count: number): Promise<void> =>
  page.evaluate(async (n) => {
    for (let i = 0; i < n; i++) await new Promise(requestAnimationFrame);
  }, count);

export interface FrameCost {
  calls: number;
  triangles: number;
  geometries: number;
  textures: number;
  programs: number;
}

/** The cost of one whole frame. The frame loop resets the counters itself, so they are read right after a frame. */
export async function frameCost(page: Page): Promise<FrameCost> {
  await frames(page, 2);
  return page.evaluate(() => {
    const { render, memory, programs } = window.__tessmar.renderer.info;
    return {
      calls: render.calls,
      triangles: render.triangles,
      geometries: memory.geometries ?? 0,
      textures: memory.textures ?? 0,
      programs: programs?.length ?? 0,
    };
  });
}
