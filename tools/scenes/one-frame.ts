/** For modules that tools load into the running game's page. */

/** Lets the game play on without drawing. */
export function tick(dt: number): void {
  const { game } = window.__tessmar;
  game?.update(dt);
  game?.world.update(dt, performance.now() / 1000);
  game?.fx.update(dt);
}
