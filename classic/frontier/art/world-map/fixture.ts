import { vi } from 'vitest';

/** A browser without eyes: it takes every drawing call and shows nothing. Texts are 0.6 of their size a letter. */
const silent = (canvas: object) =>
  new Proxy({ canvas, globalAlpha: 1 } as Record<string | symbol, unknown>, {
    get(context, key) {
      if (key in context) return context[key];
      if (key === 'measureText') return (text: string) => ({ width: 12 * text.length });
      return () => ({ data: [], addColorStop() {} });
    },
  });

/** A canvas of this size in CSS pixels, shown at the page's corner. */
export function blindCanvas(width: number, height: number): HTMLCanvasElement {
  const canvas = { clientWidth: width, clientHeight: height, width: 0, height: 0 };
  const context = silent(canvas);
  const place = { left: 0, top: 0, width, height };
  return Object.assign(canvas, {
    getContext: () => context,
    getBoundingClientRect: () => place,
  }) as unknown as HTMLCanvasElement;
}

/** No picture ever arrives. */
export function blindPage(): void {
  const documentElement = { classList: { contains: () => false } };
  vi.stubGlobal('document', { documentElement, hidden: false, createElement: () => blindCanvas(1, 1) });
  vi.stubGlobal('fetch', () => new Promise(() => undefined));
  vi.stubGlobal(
    'Path2D',
    class {
      rect() {}
      moveTo() {}
      lineTo() {}
      quadraticCurveTo() {}
      closePath() {}
    },
  );
}
