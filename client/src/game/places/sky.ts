import { Color, Vector3 } from "three";
import { nowSeconds } from "../../base/clock";
import { feature, lasting } from "../../base/feature";
import { ITEMS } from "../../data/index";
import { uGold, uLift, uOpenDay, uRim, waterLight } from "../../render/uniforms";
import type { Game } from "../game";
import type { Rgb } from "../rules/light";
import { makeSkyValues, type SkyInput, type SkyValues, skyValues } from "../rules/sky-values";

const _input: SkyInput = {
  dayTime: 0,
  area: "town",
  x: 0,
  z: 0,
  ghost: false,
  nightSight: false,
  torch: false,
  heroLight: true,
  time: 0,
};
const _values: SkyValues = makeSkyValues();
const _color = new Color();
const _directTint = new Color(1, 1, 1);

/** The values are linear light already, as the scene's colours are. */
function paint(color: Color, rgb: Rgb): void {
  color.r = rgb[0];
  color.g = rgb[1];
  color.b = rgb[2];
}

export const skyOps = feature({
  /** Smoothed colour of sky and fog. */
  fogC: lasting(() => null as Color | null),
  /** Colour factors for the last pass of the picture. */
  tint: lasting(() => null as Vector3 | null),

  /** Sets sky, fog, lights and water for this hour and place. */
  updateSky(dt = 0.016): void {
    const shield = this.state.equip.shield;
    _input.dayTime = this.state.dayTime;
    _input.area = this.lastArea ?? "town";
    _input.x = this.pos.x;
    _input.z = this.pos.z;
    _input.ghost = !!this.state.ghost;
    _input.nightSight = (this.status.light ?? 0) > 0;
    _input.torch = !!shield && !!ITEMS[shield.id]?.torch && !this.state.ghost && !this.action;
    _input.heroLight = !!this.heroLight;
    _input.time = nowSeconds();
    const sky = skyValues(_input, _values);
    lightScene(this, sky, dt);
    lightWater(this, sky);

    this.tint ??= new Vector3();
    this.tint.set(sky.tint[0], sky.tint[1], sky.tint[2]);
    if ((globalThis as { __tessmar?: { direct?: boolean } }).__tessmar?.direct) tintLights(this, dt);
  },
});

function lightScene(game: Game, sky: SkyValues, dt: number): void {
  const { scene, sun, hemi, heroLight, pos } = game;
  paint(_color, sky.sky);
  if (!game.fogC) game.fogC = _color.clone();
  else game.fogC.lerp(_color, Math.min(1, 1.5 * dt));
  const shown = sky.sudden ? _color : game.fogC;
  (scene.background as Color | null)?.copy?.(shown);
  const fog = scene.fog as { color: Color; near: number; far: number } | null;
  if (fog) {
    fog.color.copy(shown);
    fog.near = sky.fogNear;
    fog.far = sky.fogFar;
  }
  scene.environmentIntensity = sky.env;

  sun.intensity = sky.sun;
  paint(sun.color, sky.sunColor);
  sun.position.set(pos.x + sky.sunOffset[0], pos.y + sky.sunOffset[1], pos.z + sky.sunOffset[2]);
  sun.target.position.copy(pos);
  hemi.intensity = sky.hemi;
  paint(hemi.color, sky.hemiColor);
  uRim.value = sky.rim;
  uOpenDay.value = sky.open;
  uLift.value = sky.lift;
  uGold.value = sky.gold;
  for (const light of game.world.lights) light.userData.k = sky.lamps;
  if (heroLight) {
    heroLight.position.set(pos.x, pos.y + 3.2, pos.z + 0.8);
    heroLight.intensity = sky.hero;
    paint(heroLight.color, sky.heroColor);
  }
}

function lightWater(game: Game, sky: SkyValues): void {
  const { uSun, uSunCol, uSky, uFog, uFogNear, uFogFar, uLight } = waterLight;
  if (game.fogC && !sky.sudden) uFog.value.copy(game.fogC);
  else paint(uFog.value, sky.sky);
  uFogNear.value = sky.fogNear;
  uFogFar.value = sky.fogFar;
  uLight.value = sky.water;
  uSky.value.copy(uFog.value).multiplyScalar(1.3);
  uSun.value.copy(game.sun.position).sub(game.pos).normalize();
  uSunCol.value.copy(game.sun.color).multiplyScalar(sky.day);
}

/** Without the last pass of the picture the colour factors go into the lights themselves. */
function tintLights(game: Game, dt: number): void {
  const tint = game.tint;
  if (!tint) return;
  _directTint.lerp(_color.setRGB(tint.x, tint.y, tint.z), Math.min(1, 1.5 * dt));
  game.sun.color.multiply(_directTint);
  game.hemi.color.multiply(_directTint);
  (game.scene.fog as { color: Color } | null)?.color.multiply(_directTint);
  const background = game.scene.background as Color | null;
  if (background?.isColor) background.multiply(_directTint);
}
