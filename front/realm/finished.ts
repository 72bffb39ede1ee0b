/** JSON text of a part that many answers carry, made once. */
export interface Finished<T> {
  readonly text: string;
  /** Says which text it is. */
  readonly digest: string;
  /** Never there: keeps the type of what was written. */
  readonly of?: T;
}

const made = new WeakSet<object>();

/** 53 bits, enough to tell versions of one part from each other. */
function digest(text: string): string {
  let a = 0xdeadbeef;
  let b = 0x41c6ce57;
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i);
    a = Math.imul(a ^ code, 2_654_435_761);
    b = Math.imul(b ^ code, 1_597_334_677);
  }
  a = Math.imul(a ^ (a >>> 16), 2_246_822_507) ^ Math.imul(b ^ (b >>> 13), 3_266_489_909);
  b = Math.imul(b ^ (b >>> 16), 2_246_822_507) ^ Math.imul(a ^ (a >>> 13), 3_266_489_909);
  return (2 ** 32 * (b & 0x1fffff) + (a >>> 0)).toString(36);
}

/** Writes a part out; keep the result with `remember`, or it is made for every answer. */
export function finished<T>(value: T): Finished<T> {
  const text = JSON.stringify(value);
  const part = { text, digest: digest(text) };
  made.add(part);
  return part;
}

export const isFinished = (value: unknown): value is Finished<unknown> =>
  typeof value === 'object' && value !== null && made.has(value);
