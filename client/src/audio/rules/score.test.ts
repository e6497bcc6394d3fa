/*
 * Checks the composed music against fixed melodies and against rules that hold for all themes. The
 * compose helper runs composeBar over consecutive bars with one state, and the tests read notes,
 * chord degree, pad and drums from the bars. scaleNote and drumBar are tested directly.
 */
import { describe, expect, it } from "vitest";
import { hashName } from "./kit/rate";
import { type Bar, composeBar, drumBar, type ScoreState, scaleNote } from "./score";
import { THEMES } from "./themes";

function compose(area: string, bars: number, night = false): Bar[] {
  // One state object serves all bars, so composeBar can carry on from the bar before. The seed
  // comes from the area's name, which makes each run repeat the same music.
  const state: ScoreState = { bar: 0, lastDeg: 0, seed: hashName(area) };
  return Array.from({ length: bars }, () => composeBar(THEMES[area]!, state, night));
}

/** The melody of a bar as slot:degree. */
const written = ({ notes }: Bar): string => notes.map(({ slot, degree }) => `${slot}:${degree}`).join(" ");

// "1:5" means degree 5 at slot 1. These are exact results, so a change in how composeBar draws its
// random values will break them even if the music stays valid.
it.each([
  ["town", ["0:0 1:1 2:2 3:1 4:0 5:-1 7:-2", "0:3 1:5 2:5 3:7 5:7 7:8", "0:8 2:7 3:5", "0:4 1:4 2:2 3:1 4:0 5:1"]],
  ["meadow", ["1:0 4:0 6:0", "0:6 1:6 3:4", "0:3 6:2 7:2", "0:2 1:2 2:3 7:4"]],
  ["forest", ["4:0 7:-1", "0:5 4:5 5:6", "1:7 4:6 6:7 7:7", ""]],
  ["graveyard", ["0:0", "", "", ""]],
])("%s begins with its own melody", (area, bars) => {
  expect(compose(area, 4).map(written)).toEqual(bars);
});

describe("in every theme, by day and by night", () => {
  const themes = Object.keys(THEMES).flatMap((area) => [true, false].map((night) => [area, night] as const));

  it("the melody rests at the end of eight bars, and keeps to its chord on the beat", () => {
    // 23 themes, each by day and by night. Adding a theme means raising this number by 2.
    expect(themes).toHaveLength(46);
    const faults: string[] = [];
    for (const [area, night] of themes)
      for (const { index, degree, notes } of compose(area, 128, night)) {
        // Bars count from 0, so the resting ones are 7, 15, 23 and so on.
        if (index % 8 === 7 && notes.length) faults.push(`${area}: notes in bar ${index}`);
        for (const { slot, degree: note } of notes) {
          const up = note - degree;
          // Slots 0 and 4 are on the beat and allow only 0, 2, 4 or 7 degrees above the chord's
          // own. Note 5 over degree 3 is 2 up and fits anywhere; note 4 is 1 up and fits only
          // between beats.
          const fits = slot % 4 ? up >= -3 && up <= 9 : [0, 2, 4, 7].includes(up);
          if (!fits) faults.push(`${area}: ${note} over ${degree} in bar ${index}`);
        }
      }
    // Comparing the whole list shows every fault at once, not just the first.
    expect(faults).toEqual([]);
  });

  it("drums are silent at night", () => {
    expect(compose("orccamp", 1)[0]?.drums).toBe(0.35);
    expect(compose("orccamp", 1, true)[0]?.drums).toBe(0);
  });
});

it("a choir breathes every bar, other pads every other", () => {
  expect(compose("graveyard", 4).map(({ pad }) => pad)).toEqual([1, 1, 1, 1]);
  expect(compose("town", 4).map(({ pad }) => pad)).toEqual([2, 0, 2, 0]);
});

it("degrees go on beyond the octave, in both directions", () => {
  // Seven degrees make an octave: degree 7 gives 62, twelve above the 50 of degree 0.
  expect([-1, 0, 6, 7, 9].map((degree) => scaleNote(THEMES.town, degree))).toEqual([48, 50, 60, 62, 66]);
});

it("fills come with odd bar numbers only", () => {
  const fills = (bar: number) => drumBar("fills", 1, bar).filter(({ kind }) => kind === "fill").length;
  expect([fills(1), fills(2)]).toEqual([4, 0]);
});
