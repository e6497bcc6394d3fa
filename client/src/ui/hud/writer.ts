/**
 * Writes page elements only when a shown value changes. What was written last is kept on the element itself, which
 * costs less than asking the page.
 */

interface Written extends HTMLElement {
  _text?: string;
  _figure?: number;
  _styles?: Record<string, string>;
  _classes?: Record<string, boolean>;
}

export function writeText(element: HTMLElement, text: string): void {
  const written = element as Written;
  if (written._text === text) return;
  written._text = text;
  element.textContent = text;
}

/** Writes a number. Its text is made only when the number is another one. */
export function writeFigure(element: HTMLElement, figure: number, show: (figure: number) => string = String): void {
  const written = element as Written;
  if (written._figure === figure) return;
  written._figure = figure;
  writeText(element, show(figure));
}

/** Sets a style property or variable; an empty value removes it. */
export function writeStyle(element: HTMLElement, property: string, value: string): void {
  const written = element as Written;
  written._styles ??= {};
  if (written._styles[property] === value) return;
  written._styles[property] = value;
  if (value) element.style.setProperty(property, value);
  else element.style.removeProperty(property);
}

/** The page itself leaves a class alone that is already as wanted. */
export const writeClass = (element: HTMLElement, name: string, on: boolean): void => {
  element.classList.toggle(name, on);
};

/** For a class that nobody else gives to the element, nor takes from it: dozens of them are as they were in every frame. */
export function writeOwnClass(element: HTMLElement, name: string, on: boolean): void {
  const written = element as Written;
  written._classes ??= {};
  if (written._classes[name] === on) return;
  written._classes[name] = on;
  element.classList.toggle(name, on);
}

/** A fraction as a width: 0.305 gives "30.5%". Never below nothing. */
export const percent = (fraction: number): string => `${(Math.max(0, fraction || 0) * 100).toFixed(1)}%`;
