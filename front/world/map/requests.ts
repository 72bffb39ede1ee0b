/** What other screens ask of the map before it opens; each request is served once. */

const waiting: { defense: string | number | null; fronts: boolean; objective: string } = {
  defense: null,
  fronts: false,
  objective: '',
};

/** Opens the frontier defence with this id at the next render. */
export function requestDefense(id: string | number): void {
  waiting.defense = id;
}

/** Opens the outbreak's fronts at the next render. */
export function requestFronts(): void {
  waiting.fronts = true;
}

/** Acts on a target at the next binding: "defense", "rampart", "home", "tarrowen", "army-7" or "depot-42". */
export function requestObjective(target: string): void {
  waiting.objective = target;
}

export function takeDefense(): string | number | null {
  const id = waiting.defense;
  waiting.defense = null;
  return id;
}

export function takeFronts(): boolean {
  const wanted = waiting.fronts;
  waiting.fronts = false;
  return wanted;
}

export function takeObjective(): string {
  const target = waiting.objective;
  waiting.objective = '';
  return target;
}

/** Closes the open panel, or else takes back the choice of an army; false when neither was there. */
export function back(root: ParentNode): boolean {
  const control =
    root.querySelector<HTMLElement>('.wm-panel:not([hidden]) .vd-back-bar [data-wm-close]') ??
    root.querySelector<HTMLElement>('.wm-destination:not([hidden]) [data-wm-cancel-route]');
  control?.click();
  return !!control;
}
