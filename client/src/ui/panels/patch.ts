/** The hero turns on a canvas of his own here: the page leaves what is inside alone. */
const ALIVE = "dollview";

/** Whether an element holds other elements and no text beside them. */
const isFrame = (element: Element): boolean =>
  element.childElementCount > 0 && element.childElementCount === element.childNodes.length;

/**
 * Makes a shown piece of the page equal to a freshly written one, and touches only what differs: most changes of a full
 * bag are one slot and a line of figures. `next` is used up.
 */
export function patch(shown: Element, next: Element): void {
  const old = [...shown.children];
  const fresh = [...next.children];
  if (old.length !== fresh.length) {
    shown.replaceChildren(...fresh);
    return;
  }
  old.forEach((element, i) => {
    const wanted = fresh[i]!;
    if (element.classList.contains(ALIVE) && wanted.classList.contains(ALIVE)) element.className = wanted.className;
    else if (element.isEqualNode(wanted)) return;
    else if (isFrame(element) && isFrame(wanted) && element.cloneNode().isEqualNode(wanted.cloneNode()))
      patch(element, wanted);
    else element.replaceWith(wanted);
  });
}
