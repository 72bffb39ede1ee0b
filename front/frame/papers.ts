/** Papers that fly from a point and fall, over whatever is celebrated. `gain.css` moves them. */
const COUNT = 26;
/** The golden angle strews without a pattern. */
const TURN = 2.4;

/** As markup; `colors` are values for style sheets, and take turns. */
export const papers = (colors: readonly string[]): string =>
  Array.from({ length: COUNT }, (_, i) => {
    const far = 70 + 105 * ((i * 0.618) % 1);
    const [x, y] = [Math.cos(TURN * i) * far, Math.sin(TURN * i) * far * 0.8 - 46].map(Math.round);
    return `<i class="paper" style="--x:${x}px;--y:${y}px;--turn:${97 * i}deg;background:${colors[i % colors.length]}"></i>`;
  }).join('');
