import type { ClipChoice } from "./choose-clip";
import type { ClipAction } from "./clip-player";

/** A second gait beside the present clip: how much of it is seen, and that both feet land at the same time. */

interface Walker {
  actions: Record<string, ClipAction | undefined>;
  cur?: ClipAction | null;
  beside?: ClipAction | null;
}

/**
 * Before another clip begins. The gait beside the present one changes places with it, and the legs notice nothing: that is
 * answered with true. Anything else begins over both.
 */
export function stepAside(body: Walker, { clip, fade }: ClipChoice): boolean {
  const { beside, cur } = body;
  if (!beside || !cur) return false;
  if (beside.getClip().name === clip) {
    body.cur = beside;
    body.beside = cur;
    return true;
  }
  beside.fadeOut(fade < 0 ? 0.2 : fade);
  body.beside = null;
  return false;
}

/** Mixes a second gait into the present one, as much as was chosen for this frame. */
export function goBeside(body: Walker, { beside, share }: Pick<ClipChoice, "beside" | "share">): void {
  const { cur } = body;
  const second = beside ? (body.actions[beside] ?? null) : null;
  if (!cur || (!second && !body.beside)) return;
  if (body.beside !== second) {
    if (body.beside) body.beside.enabled = false;
    second?.begin(false, 1);
    body.beside = second;
  }
  cur.weight = second ? 1 - share : 1;
  if (!second) return;
  const longer = second.getClip().duration / cur.getClip().duration;
  second.weight = share;
  second.timeScale = cur.timeScale * longer;
  second.time = cur.time * longer;
}
