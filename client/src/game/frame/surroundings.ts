/*
 * Watches where the player stands and brings sky, sound, banners and the outgoing state in line
 * with it. `surroundings` looks about five times a second and stores the area in `game.lastArea`,
 * which `dayAndSky` and `music` read later in the same frame. The other steps run on countdowns of
 * their own, declared in `surroundingFields`. `music` comes before `hurtTimer`, so it sees a wound
 * before this frame's time is taken off it.
 */
import type { MusicContext } from "../../audio/types";
import { feature, lasting } from "../../base/feature";
import { tableOf } from "../../base/table";
import { decimal } from "../../base/text";
import { FAILURE } from "../../base/text-colors";
import { ISLAND_TEXTS } from "../../island/rules/layout";
import { REGIONS } from "../../world/terrain/frames";
import type { Game } from "../game";
import { DAY_SECONDS } from "../rules/sky-values";
import type { LawZone } from "../types";
import type { FrameSteps } from "./frame";

/** What the place does to the player's eyes and ears, and the saves in between. */

/** What the player reads on coming to a place inside an area. The areas' own records hold theirs. */
const BANNERS = tableOf<string>()({
  icelair: "Covil do Dragão Ancestral — perigo mortal!",
  town: "Vila de Aurora — zona segura",
  lake: "Lago Espelhado",
  forest: "Bosque Verdejante",
  mountains: "Montes de Ferro",
  graveyard: "Cemitério Esquecido — perigo!",
  orccamp: "Acampamento Orc — perigo extremo!",
  meadow: "Campos de Aurora",
});

/**
 * One record, rewritten before each `sound.music.update`.
 */
const _music: MusicContext = { area: null, night: false, combat: false, enabled: true };

export const surroundingFields = feature({
  /** Seconds until the next look for something to use, the next look for hunters and the next word to the server. */
  interactT: 0,
  musicChk: 0,
  netT: 0,
  /** Seconds left of combat music. */
  combatT: 0,
  /** Seconds until the next footstep, and how many there were. */
  stepT: 0,
  stepN: 0,
  toldWeight: false,
  /** Ambience area under the player, refreshed every .2 s, and its law. */
  lastArea: lasting(() => null as string | null),
  lastRisk: lasting(() => null as LawZone | null),
});

export const surroundingSteps = {
  surroundings(game, frame) {
    game.interactT -= frame.dt;
    if (game.interactT > 0) return;
    // The wait starts anew and the overshoot is dropped, so the looks come a little less often
    // than five times a second. All that follows shares this pace.
    game.interactT = 0.2;
    lookForUse(game);
    game.watchPlacePanel();
    noticeArea(game);
    noticeLaw(game);
    noticeWeight(game, frame.excess);
  },
  dayAndSky(game, { dt }) {
    // The time of day is a fraction from 0 up to but not including 1; the remainder wraps it at
    // the end of a day.
    game.state.dayTime = (game.state.dayTime + dt / DAY_SECONDS) % 1;
    game.updateSky(dt);
    game.fx.ambient(dt, game.pos, game.isNight(), game.lastArea ?? "town");
  },
  music(game, { dt }) {
    game.combatT = Math.max(0, game.combatT - dt);
    game.musicChk -= dt;
    if (game.musicChk <= 0) {
      game.musicChk = 0.5;
      // Checked twice a second, and each sign of danger sets the full 6 seconds again. Combat
      // music therefore outlasts the last sign by about that long.
      if (game.hurtT > 0 || isHunted(game)) game.combatT = 6;
    }
    const sound = game.sound;
    sound.listen(game.pos, game.camera, game.world);
    _music.area = game.lastArea;
    _music.night = game.isNight();
    _music.combat = game.combatT > 0 && !game.state.ghost;
    _music.enabled = sound.enabled;
    sound.music.update(dt, _music);
  },
  hurtTimer(game, { dt }) {
    game.hurtT = Math.max(0, game.hurtT - dt);
  },
  footsteps(game, { dt }) {
    if (!game.anim.moving || game.state.ghost || game.dyingT > 0) return;
    // The countdown stands still while the hero does, and goes on from there when he moves again.
    game.stepT -= dt;
    if (game.stepT <= 0) footstep(game);
  },
  stateStream(game, { dt }) {
    // This also runs down without a connection, so the first frame after connecting sends at once.
    // Below, a carry of -0.007 makes the next wait 0.093; a long debt is cut to 0, so it does not
    // end in a burst of messages.
    game.netT -= dt;
    if (!game.net?.connected || game.netT > 0) return;
    // What is left over counts for the next one, or there would be eight a second instead of ten.
    game.netT = Math.max(0, game.netT + 0.1);
    game.netSendState();
  },
} satisfies FrameSteps;

function lookForUse(game: Game): void {
  game.interactable = game.dyingT > 0 ? null : game.findInteract();
  const busy = game.action || game.status.taming;
  // Placing something comes first, then stopping what is under way, then the thing within reach.
  // Null means there is nothing to offer.
  game.ui.setInteract(game.placing ? "Construir" : busy ? "Parar" : (game.interactable?.label ?? null));
}

function noticeArea(game: Game): void {
  const area = game.world.areaAt(game.pos.x, game.pos.z);
  if (area === game.lastArea) return;
  const text = area === "ilha" ? ISLAND_TEXTS.banner(game.state.name) : (BANNERS[area] ?? REGIONS[area]?.banner);
  // The first area after the start is stored without a banner, as there was none before it. An
  // area without a text is stored just the same.
  if (game.lastArea && text) game.ui.areaBanner(text);
  game.lastArea = area;
}

function noticeLaw(game: Game): void {
  const risk = game.riskAt();
  const before = game.lastRisk;
  if (risk === before) return;
  // The first zone is not told, and ghosts are told nothing. The new zone is stored and shown in
  // any case, so a ghost who returns to life gets no late message.
  if (before && !game.state.ghost) tellLaw(game, before, risk);
  game.lastRisk = risk;
  game.ui.setRisk?.(risk);
}

/**
 * Speaks only on entering or leaving "semlei"; a change between the other zones is silent.
 */
function tellLaw(game: Game, before: LawZone, risk: LawZone): void {
  if (risk === "semlei")
    game.ui.log(
      "Você entrou numa ÁREA VERMELHA: monstros dão +50% de ouro e há mais veios ricos, mas se morrer aqui sua mochila, seu equipamento e seu ouro ficam no corpo e podem ser saqueados.",
      "#ff6a5a",
    );
  else if (before === "semlei")
    game.ui.log(
      risk === "protegida"
        ? "Você está numa zona segura."
        : "Você saiu da área vermelha: aqui, morrer não faz perder itens.",
      "#9fe0a0",
    );
}

function noticeWeight(game: Game, excess: number): void {
  // One warning for each time the load goes over the limit. Dropping back to it, or becoming a
  // ghost, arms the warning again, since `excess` is then 0 or less.
  if (excess <= 0) game.toldWeight = false;
  else if (!game.toldWeight) {
    game.toldWeight = true;
    game.ui.log(
      `Sobrecarregad${game.o}! (${decimal(game.weight())}/${game.maxWeight()} kg) — você anda devagar e cansa rápido.`,
      FAILURE,
    );
  }
}

function isHunted(game: Game): boolean {
  for (const creature of game.creatures) {
    // Aiming at the player means holding the very object `game.me`, so it has to stay the same one
    // throughout.
    if (creature.target !== game.me || !creature.alive) continue;
    if (Math.abs(creature.pos.x - game.pos.x) + Math.abs(creature.pos.z - game.pos.z) < 40) return true;
  }
  return false;
}

function footstep(game: Game): void {
  const { pos, hidden, sound } = game;
  const mounted = !!game.mount;
  const quiet = hidden || (game.anim.speedK ?? 1) < 0.6;
  // On foot this is 0.28 s between steps, or 0.42 when hidden or slow; mounted it is 0.15 or
  // 0.225.
  game.stepT = (mounted ? 0.15 : 0.28) * (quiet ? 1.5 : 1);
  const ground = game.world.groundKind?.(pos.x, pos.z) ?? "dirt";
  if (mounted) sound.play("hoof", ground === "stone" ? { vol: 1, rate: 1.15 } : { vol: 0.75, rate: 0.95 });
  else {
    sound.play(`step_${ground}`, { vol: hidden ? 0.35 : 1 });
    game.stepN++;
    // Metal armour sounds on every second step.
    if (game.stepN % 2 === 0 && game.metalArmor()) sound.play("gear", { vol: hidden ? 0.3 : 1 });
  }
  // A hidden player is still heard, more softly on foot, but raises no dust.
  if (hidden) return;
  if (game.fx.stepFx) game.fx.stepFx(pos.x, pos.y, pos.z, ground, mounted);
  else game.fx.dust?.(pos.x, pos.y, pos.z, mounted ? 3 : 2);
}
