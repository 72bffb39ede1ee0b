/** Which report the map's follow-up strip wants to see next: read once by the siege reports. */
const KEY = 'varrow.replay';

interface Replay {
  sector: number;
  at: number;
}

export function rememberReplay(sector: number, at: number): void {
  try {
    sessionStorage.setItem(KEY, JSON.stringify({ sector, at }));
  } catch {
    // The reports open without it.
  }
}

export function takeReplay(): Replay | null {
  try {
    const text = sessionStorage.getItem(KEY);
    sessionStorage.removeItem(KEY);
    const { sector, at } = JSON.parse(text!);
    return { sector: Number(sector), at: Number(at) };
  } catch {
    return null;
  }
}
