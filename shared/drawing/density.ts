/** More pixels for a CSS pixel are not seen, but paid for. */
const MOST = 2;
/** CSS pixels of a large phone's screen. Without a graphics chip, more of them are too many for two pixels each. */
const PHONE = 440 * 960;
/** What browsers call a processor that draws in the chip's place. */
const SOFTWARE = /swiftshader|llvmpipe|software|basic render/i;

let chip: boolean | undefined;

/** Whether a graphics chip draws for this browser. Asked once, and not on phones: the answer takes a moment. */
function hasChip(): boolean {
  if (chip !== undefined) return chip;
  const probe = document.createElement('canvas').getContext('webgl', { failIfMajorPerformanceCaveat: true });
  if (!probe) return (chip = false);
  const names = probe.getExtension('WEBGL_debug_renderer_info');
  chip = !SOFTWARE.test(String(probe.getParameter(names?.UNMASKED_RENDERER_WEBGL ?? probe.RENDERER)));
  probe.getExtension('WEBGL_lose_context')?.loseContext();
  return chip;
}

/** Pixels for each CSS pixel of a moving picture of this size. */
export function density(w: number, h: number): number {
  const own = Math.min(MOST, globalThis.devicePixelRatio || 1);
  return own > 1 && w * h > PHONE && !hasChip() ? 1 : own;
}
