import { isIPv6 } from 'node:net';

/** Whoever has one address of version 6 has 2^64 of them: they count as one visitor. */
export function household(ip: string): string {
  const mapped = /^::ffff:([\d.]+)$/i.exec(ip);
  if (mapped) return mapped[1]!;
  if (!isIPv6(ip)) return ip;
  const [head = '', tail] = ip.split('%')[0]!.split('::');
  const first = head ? head.split(':') : [];
  const last = tail ? tail.split(':') : [];
  const zeros = tail === undefined ? 0 : 8 - first.length - last.length;
  return [...first, ...Array<string>(Math.max(0, zeros)).fill('0'), ...last]
    .slice(0, 4)
    .map((part) => parseInt(part, 16).toString(16))
    .join(':');
}

/** Whoever rents a server may have thousands of households of version 6, and they begin alike. */
export const neighbourhood = (house: string): string => house.split(':').slice(0, 3).join(':');

export const isLocal = (ip: string): boolean => /^(::ffff:)?127\.|^::1$/i.test(ip);

/** A browser says which page sends; only our own may. */
export const isOwnPage = (origin: string | undefined, host: string): boolean => {
  try {
    return origin !== undefined && new URL(origin).host === host.toLowerCase();
  } catch {
    return false;
  }
};
