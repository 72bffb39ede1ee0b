import type { Shell } from './state.ts';
import type { PublicAlliance } from '../engine/snapshots.ts';

/** The alliance tab. */
export interface AllianceScreen {
  /** The tab’s body. */
  groups(): string;
  /** `under`: the seat cannot change sides now. */
  allianceList(own: PublicAlliance | undefined, under: boolean): string;
  cohesionPanel(own: PublicAlliance | undefined): string;
  /** The `cohesion` dialog. */
  cohesion(): string;
  warPanel(own: PublicAlliance | undefined): string;
  duelLink(): string;
  breachLink(): string;
  banner(alliance: PublicAlliance): string;
}

// stand-in: alliance
export function allianceScreen(_shell: Shell): AllianceScreen {
  return {
    groups: () => '',
    allianceList: () => '',
    cohesionPanel: () => '',
    cohesion: () => '',
    warPanel: () => '',
    duelLink: () => '',
    breachLink: () => '',
    banner: () => '',
  };
}
