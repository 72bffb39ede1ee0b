import type { Shell } from '../../phone/state.ts';

/** The siege film in its layer above every screen. */
export interface SiegeFilm {
  openFilm(id: string, replay: boolean): void;
  /** `deselect`: the host may forget the recording. */
  closeFilm(deselect?: boolean): void;
  /** Takes a snapshot; `reset`: another seat or campaign. */
  receiveFilm(reset: boolean): void;
  renderFilm(): void;
  /** Advances and draws the film; animation-clock milliseconds. */
  paintFilm(now: number): void;
}

// stand-in: siege film
export function siegeFilm(_shell: Shell): SiegeFilm {
  return {
    openFilm: () => undefined,
    closeFilm: () => undefined,
    receiveFilm: () => undefined,
    renderFilm: () => undefined,
    paintFilm: () => undefined,
  };
}
