import type { Shell } from './state.ts';
import type { RallyView } from '../battles/rally/rules.ts';
import type { PublicCommander } from '../engine/snapshots.ts';

/** Headquarters on the board: the list, one of them, and who stands where. */
export interface BasesScreen {
  /** The `front` dialog. */
  front(): string;
  /** The `stronghold` dialog. */
  stronghold(): string;
  baseRow(player: PublicCommander): string;
  /** Shows a sector that was searched for. */
  findSector(sector: number): void;
  /** The commander whose headquarters stands on the sector. */
  baseAt(sector: number): PublicCommander | undefined;
  /** The seat itself or an ally. */
  friendly(player: PublicCommander | undefined): boolean;
  /** A forming group of the seat’s alliance. */
  canJoin(rally: RallyView | undefined): boolean;
  /** The rally concerns the seat or an ally. */
  relevant(rally: RallyView): boolean;
  botAllies(): PublicCommander[];
  /** The shield’s time left, or nothing. */
  shield(player: PublicCommander): string;
  skillLabel(player: PublicCommander): string;
  /** The alliance’s name, and whether a computer plays. */
  faction(player: PublicCommander): string;
  crest(player: PublicCommander): string;
  /** The season insignia. */
  badge(player: Pick<PublicCommander, 'badge'>): string;
}

// stand-in: bases
export function basesScreen(_shell: Shell): BasesScreen {
  return {
    front: () => '',
    stronghold: () => '',
    baseRow: () => '',
    findSector: () => undefined,
    baseAt: () => undefined,
    friendly: () => false,
    canJoin: () => false,
    relevant: () => false,
    botAllies: () => [],
    shield: () => '',
    skillLabel: () => '',
    faction: () => '',
    crest: () => '',
    badge: () => '',
  };
}
