import { makeDiplomacy } from '../../alliance/embassy/panel.ts';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import type { Operation } from '../../phone/kit/state.ts';

export interface TarrowenPanel extends PanelExtension {
  /** Takes every snapshot. */
  receive(): void;
  /** Opens the review of the season that has ended. */
  rollover(): void;
  /** The way to that review, for a while after the season’s end. */
  endCard(): string;
  /** Unread messages of the alliance room. */
  unread(): number;
  /** The hub’s card for a sector, or nothing. */
  sector(sector: number): string;
  /** Shares a sector with the alliance. */
  share(sector: number): string;
  room(): string;
  alliance(): string;
  season(): string;
  paths(): string;
  /** The season’s passage at a sector, or nothing. */
  pathHint(sector: number, short?: boolean): string;
  cityAlert(): string;
  /** A link to the city war of a march, or nothing. */
  cityOrder(order: Operation): string;
  atlasLink(sector: number): string;
  /** The seat’s convoy is on the road. */
  convoy(): boolean;
  joint: { pending(): number; link(): string };
  storm: { link(): string; paint(canvas: HTMLCanvasElement, time: number): void };
  command: { pending(): number; link(): string };
  embassy: {
    /** Offers received. */
    incoming(): number;
    /** The seat may not join that alliance, or found one. */
    locked(alliance?: string): boolean;
    /** The pact of a side, or nothing. */
    warning(side: string): string;
    /** That the side is protected from the seat, or nothing. */
    notice(side: string): string;
    link(): string;
  };
}

// stand-in: territory hub; only the embassy is there
export function makeTarrowen(ui: PanelContext): TarrowenPanel {
  const embassy = makeDiplomacy(ui);
  return {
    headings: () => ({ twDiplomacy: embassy.title() }),
    panels: () => ({ twDiplomacy: embassy.panel }),
    click: embassy.click,
    receive: () => undefined,
    rollover: () => undefined,
    endCard: () => '',
    unread: () => 0,
    sector: () => '',
    share: () => '',
    room: () => '',
    alliance: () => '',
    season: () => '',
    paths: () => '',
    pathHint: () => '',
    cityAlert: () => '',
    cityOrder: () => '',
    atlasLink: () => '',
    convoy: () => false,
    joint: { pending: () => 0, link: () => '' },
    storm: { link: () => '', paint: () => undefined },
    command: { pending: () => 0, link: () => '' },
    embassy,
  };
}
