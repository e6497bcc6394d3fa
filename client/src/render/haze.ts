import { Color, type ColorSpace, type RGB } from "three";

/**
 * The colour of the haze. Every material asks for it in the canvas's own colours, in each frame; it is reckoned when it
 * has changed.
 */
export class HazeColor extends Color {
  private readonly shown = new Color();
  private readonly seen = new Color(Number.NaN, 0, 0);
  private space = "";

  override getRGB(target: RGB, space: ColorSpace): RGB {
    const { seen, shown } = this;
    if (this.space !== space || seen.r !== this.r || seen.g !== this.g || seen.b !== this.b) {
      super.getRGB(shown, space);
      seen.copy(this);
      this.space = space;
    }
    target.r = shown.r;
    target.g = shown.g;
    target.b = shown.b;
    return target;
  }
}
