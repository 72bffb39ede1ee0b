interface Choice {
  /** The army that would answer; −1 until the page has shown. */
  army: number;
}

export const fresh = (): Choice => ({ army: -1 });

export const screens = () => import('./screens.ts');
