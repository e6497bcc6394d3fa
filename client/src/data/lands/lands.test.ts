import { expect, test } from "vitest";
import { AMBIENCE } from "../../audio/rules/profiles";
import { THEMES } from "../../audio/rules/themes";
import { REGIONS } from "../../world/terrain/frames";
import { LANDS } from "./lands";

test("the lands' tables know every land, and nothing else that an outside text may name", () => {
  for (const made of [AMBIENCE, THEMES, REGIONS]) {
    expect(Object.keys(made)).toEqual(expect.arrayContaining(Object.keys(LANDS)));
    expect(made["constructor"]).toBeUndefined();
  }
});
