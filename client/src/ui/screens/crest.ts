/** The game's coat of arms. Every crest of a page needs an id of its own for its gradients. */
export function crestSvg(id: string): string {
  // Offsets run from 0 to 1 along the gradient.
  const stop = (offset: number, color: string) => `<stop offset="${offset}" stop-color="${color}"/>`;
  // The id is the prefix of all three gradients: "tvc" gives "tvcg", "tvcf" and "tvcm". Two crests
  // sharing an id on one page would both resolve to the first one's gradients. It is written in
  // unescaped, so keep it to plain letters and digits.
  const gold = `url(#${id}g)`;
  const rivet = (x: number, y: number, r: number) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${gold}"/>`;
  // SVG paints in document order, so the order of the paths is the order of the layers. The
  // chevron is drawn twice along the same line, 12 wide in dark and then 8 wide in gold, which
  // leaves a dark rim of 2 on each side.
  return (
    `<svg class="crest" viewBox="0 0 120 140" aria-hidden="true" focusable="false"><defs>` +
    `<linearGradient id="${id}g" x1="0" y1="0" x2="0" y2="1">` +
    `${stop(0, "#f7e3ad")}${stop(0.45, "#d0a04c")}${stop(0.7, "#96652a")}${stop(1, "#4a2e14")}</linearGradient>` +
    `<radialGradient id="${id}f" cx=".5" cy=".38" r=".75">` +
    `${stop(0, "#3d2a1c")}${stop(0.6, "#14100d")}${stop(1, "#0c0a09")}</radialGradient>` +
    `<radialGradient id="${id}m" cx=".38" cy=".32" r=".7">` +
    `${stop(0, "#ff9d84")}${stop(0.35, "#c92f24")}${stop(1, "#520f10")}</radialGradient></defs>` +
    `<path d="M60 4L112 18V58C112 98 88 121 60 136C32 121 8 98 8 58V18Z" fill="url(#${id}f)" stroke="${gold}" stroke-width="4" stroke-linejoin="round"/>` +
    `<path d="M60 12.5L104 24.5V58C104 92 84 112 60 126C36 112 16 92 16 58V24.5Z" fill="none" stroke="#6e4a22" stroke-width="1.5"/>` +
    `<path d="M62 6.5L109.5 19.5V56" fill="none" stroke="#fff3d0" stroke-width="1" opacity=".4"/>` +
    `${rivet(20, 27, 2.6)}${rivet(100, 27, 2.6)}${rivet(20, 70, 2.2)}${rivet(100, 70, 2.2)}` +
    `<path d="M30 32L60 106L90 32" fill="none" stroke="#060404" stroke-width="12" opacity=".7"/>` +
    `<path d="M30 32L60 106L90 32" fill="none" stroke="${gold}" stroke-width="8" stroke-linejoin="miter"/>` +
    `<path d="M28.5 35L58 107" fill="none" stroke="#fff3d0" stroke-width="1" opacity=".6"/>` +
    `<path d="M21 32H41M79 32H99" fill="none" stroke="#d9b062" stroke-width="5"/>` +
    `<path d="M60 106V122" fill="none" stroke="#96652a" stroke-width="4"/>` +
    `<path d="M60 46L69 58L60 70L51 58Z" fill="url(#${id}m)" stroke="#2c0607" stroke-width="1.5"/>` +
    `<path d="M60 49L65.5 57H60Z" fill="#ffd9cc" opacity=".7"/></svg>`
  );
}
