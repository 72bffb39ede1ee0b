interface Choice {
  /** The one open box; its key names campaign and seat, so that it does not open for another player. */
  opened: string;
}

export const fresh = (): Choice => ({ opened: '' });

export const screens = () => import('./screens.ts');
