import type { PageId } from "./markup";

/** Small helpers for page elements, shared by the HUD, the panels and the screens. */

export const query = <E extends Element = HTMLElement>(selector: string, root: ParentNode = document): E | null =>
  root.querySelector<E>(selector);

export const byId = <E extends HTMLElement = HTMLElement>(id: PageId): E | null =>
  document.getElementById(id) as E | null;

/** A new element. An empty markup text counts as given; an absent one leaves the element alone. */
export function makeEl<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  className?: string | null,
  markup?: string | null,
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  if (className) element.className = className;
  if (markup !== undefined && markup !== null) element.innerHTML = markup;
  return element;
}

/** What a click does on every element that the selector finds now. */
export function onClick(
  root: ParentNode,
  selector: string,
  action: (element: HTMLElement, event: MouseEvent) => void,
): void {
  for (const element of root.querySelectorAll<HTMLElement>(selector))
    element.onclick = (event) => action(element, event);
}

/** Plays a style animation from its start, also when it is running or just ended. */
export function restartAnimation(element: HTMLElement, className: string): void {
  element.classList.remove(className);
  void element.offsetWidth; // without a style read in between, the browser sees no change
  element.classList.add(className);
}

export const reducedMotion = (): boolean => matchMedia("(prefers-reduced-motion: reduce)").matches;
