/*
 * Draws rows of eight moments for animation clips, and for people walking or striking at a given
 * pace. `drawClips` picks clips by the beginnings of their names, sets up hands and state from
 * `SHOWN`, and steps the rig itself in each cell's `after`, at 60 frames a second. The cells of a
 * row share one model and one state, so they must be drawn from left to right.
 */
import { newAnimState } from "../../client/src/models/anim-state";
import { setHeld } from "../../client/src/models/models";
import { setRigLib } from "../../client/src/models/rig/library";
import { animateRig, makeRigAdapter } from "../../client/src/models/rig/rig";
import type { Model } from "../../client/src/models/types";
import { CLIPS } from "../assets/bodies/clips/clips";
import { openAllClips } from "../assets/bodies/clips/open";
import { mannequinLibrary } from "../assets/bodies/mannequin";
import { SHOWN } from "./clip-states";
import { type Cell, drawSheet } from "./sheet";
import type { Studio, View } from "./studio";

/** Eight moments of each clip of loaded people, held and gripped as in the game. */

const VIEWS: Readonly<Record<string, View>> = {
  side: { tall: 2.5, yaw: Math.PI / 2 - 0.25 },
  front: { tall: 2.5, yaw: 0.3 },
  phone: { tall: 3, middle: 0.9, yaw: 0.7, pitch: 0.85 },
};

/**
 * A shallow copy relabelled as an animal without a rig: root and parts stay shared, so what
 * `animateRig` does to the original shows in the copy.
 */
const bare = (model: Model): Model => ({ ...model, rig: false, kind: "animal", animal: false });

/** Eight moments, a twelfth of a second apart, of somebody who goes so many metres a second; with a "+" he strikes. */
function pacing(asked: string, view: View): Cell[] {
  // `Number` accepts the leading plus, so "+3" gives a pace of 3 and also makes `strikes` true.
  const pace = Number(asked);
  const strikes = asked.startsWith("+");
  const model = makeRigAdapter({ kind: "human", hero: true, sex: "male" }) as Model;
  if (strikes) setHeld(model, "sword");
  const state = newAnimState({ moving: true, speedK: pace / 6.2 });
  return Array.from({ length: 8 }, (_, i) => ({
    label: `${asked} m/s, ${(i / 12).toFixed(2)}`,
    model: () => bare(model),
    after: () => {
      // The first cell runs 120 frames, 2 s, to settle into the gait; each later one adds 5
      // frames, a twelfth of a second.
      for (let k = 0; k < (i ? 5 : 120); k++) {
        model.root.position.z += pace / 60;
        // Runs on without a jump between cells: 0 at the first frame of cell 1, 5/36 at the first
        // of cell 2, 34/36 at the last of cell 7.
        if (strikes && i) state.attack = (5 * i + k - 5) / 36;
        animateRig(model, state, 1 / 60);
      }
    },
    view,
  }));
}

/** Clips whose names begin so; for a number, people at that pace. */
export async function drawClips(studio: Studio, names: readonly string[], view: string): Promise<HTMLCanvasElement> {
  setRigLib(mannequinLibrary(await openAllClips()));
  const seen = VIEWS[view] ?? VIEWS["side"]!;
  const all = Object.assign({}, ...Object.values(CLIPS)) as (typeof CLIPS)["anims"];
  const cells = Object.entries(all)
    .filter(([name]) => !names.length || names.some((wanted) => name.startsWith(wanted)))
    .flatMap(([name, { seconds, loop }]): Cell[] => {
      const { held = [null], state } = SHOWN[name] ?? {};
      const model = makeRigAdapter({ kind: "human", hero: true, sex: "male" }) as Model;
      setHeld(model, ...held);
      // A clip without a state of its own is played as an attack that forces it by name.
      const now = newAnimState(state ?? { attack: 0.1, forceClip: name, attackDur: seconds / 1.15 });
      const pass = (time: number): void => {
        for (let i = 0; i < Math.round(time * 60); i++) animateRig(model, now, 1 / 60);
      };
      // A loop's end equals its start, so eight steps leave the end out; seven steps let the last
      // cell of a single clip show its final pose.
      const moments = loop ? 8 : 7;
      // States that do more than play a clip are run in for one length of it, but the cast for a
      // single frame, since 0.02 s rounds to 1.
      if (state) pass(name === "Fishing_Cast" ? 0.02 : seconds);
      return Array.from({ length: 8 }, (_, i) => ({
        label: `${name} ${((i * seconds) / moments).toFixed(2)}`,
        // For the sheet it has no motion of its own.
        model: () => bare(model),
        // 0.017 s rounds to one frame, enough to pose the body for the first cell.
        after: () => pass(i ? seconds / moments : 0.017),
        view: seen,
      }));
    })
    .concat(names.filter(Number).flatMap((pace) => pacing(pace, seen)));
  const canvas = drawSheet(studio, { columns: 8, width: 200, height: 210, cells });
  setRigLib(null);
  return canvas;
}
