/**
 * Where a window or a row has just gone, the next touch was still meant for it: a second tap of two, or a thumb that was
 * on its way. Its place takes none until the player has had time to see what lies there now.
 */

/** Nobody answers a new picture sooner, ms. */
const SEEN = 350;
/** A second tap comes down so near to the first, px. */
const SAME_PLACE = 40;
/** What one holds down blindly: a thumb may go back to it at once, unless it only taps a second time. */
const HELD = "#joyzone, #btn-attack";

export type Box = Pick<DOMRect, "left" | "right" | "top" | "bottom">;

interface GonePlace extends Box {
  /** A press took it away, and not a key or the game. */
  pressed: boolean;
  /** Ms of the page's clock; without an end until the new picture stands. */
  until: number;
}

let gone: GonePlace[] = [];
/** The last press that was let through. */
const last = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY, pointer: "" };
/** Presses that are down and were not. */
const refused = new Set<number>();

/** A slow phone draws the new picture late. The second of two frames begins when the first one stands. */
const afterPicture = (action: () => void): void =>
  void requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(action)));

const pressedLately = (): boolean => performance.now() - last.time < 1000;

/** Something that filled this place has gone from the page. */
export function leavePlace({ left, right, top, bottom }: Box, whenShown = afterPicture): void {
  const place = { left, right, top, bottom, until: Number.POSITIVE_INFINITY, pressed: pressedLately() };
  gone.push(place);
  whenShown(() => {
    place.until = performance.now() + SEEN;
  });
}

/** A window has come over what was pressed just now: the second of two taps was not meant for the window. */
export function coverPress(): void {
  const { x, y } = last;
  const far = SAME_PLACE;
  if (pressedLately()) leavePlace({ left: x - far, right: x + far, top: y - far, bottom: y + far });
}

type Press = Pick<MouseEvent, "clientX" | "clientY" | "timeStamp"> & { pointerType?: string };

/**
 * Whether a press at this time was meant for what has gone from there. Who closes a window with a key has his mouse on the
 * picture already.
 */
export function isTooSoon({ clientX: x, clientY: y, timeStamp, pointerType }: Press, held = false): boolean {
  gone = gone.filter(({ until }) => until > timeStamp);
  if (held && Math.hypot(x - last.x, y - last.y) > SAME_PLACE) return false;
  return gone.some(
    ({ left, right, top, bottom, pressed }) =>
      x >= left && x <= right && y >= top && y <= bottom && (pressed || pointerType !== "mouse"),
  );
}

/** The row of a list under the last press, if that was of late, and how long its list is. */
export function pressedRow(): { box: Box; rows: number } | null {
  if (performance.now() - last.time > 1500) return null;
  const row = document.elementFromPoint(last.x, last.y)?.closest(".vrow, .stores .islot:not(.empty)");
  const rows = row?.parentElement?.querySelectorAll(":scope > :not(.empty)").length ?? 0;
  return row ? { box: row.getBoundingClientRect(), rows } : null;
}

/** Guards the page. Scripts press elements, not places: theirs always count. */
export function guardGonePlaces(): void {
  const stop = (event: Event): void => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  /** Whether the click to come belongs to a press that was not let through. */
  let clickRefused = false;
  const press = (event: PointerEvent): void => {
    if (!event.isTrusted) return;
    const held = event.target instanceof Element && event.target.closest(HELD) !== null;
    clickRefused = isTooSoon(event, held);
    if (clickRefused) {
      refused.add(event.pointerId);
      stop(event);
      return;
    }
    last.x = event.clientX;
    last.y = event.clientY;
    last.time = performance.now();
    last.pointer = event.pointerType;
  };
  const release = (event: PointerEvent): void => {
    if (refused.delete(event.pointerId)) stop(event);
  };
  const click = (event: MouseEvent): void => {
    if (!event.isTrusted || event.detail === 0) return;
    // A slow page has heard the second press before the first click took the window away.
    const { clientX, clientY, timeStamp } = event;
    if (clickRefused || isTooSoon({ clientX, clientY, timeStamp, pointerType: last.pointer })) stop(event);
  };
  window.addEventListener("pointerdown", press, true);
  window.addEventListener("pointerup", release, true);
  window.addEventListener("pointercancel", release, true);
  window.addEventListener("mousedown", click, true);
  window.addEventListener("click", click, true);
}
