/** Pictures of the road to which a dialog leads: they are fetched while the dialog is read. */
import { LANDS, TITAN_ROUTES } from '../../art/lane/tables.ts';
import { nextStage } from '../../battles/expedition/progress.ts';
import { level } from '../../battles/expedition/rules.ts';
import { fresh, route } from '../../battles/trail/rules.ts';
import { SITES } from '../../progression/outskirts/tables.ts';
import { inPassing, sheet } from '../../../../shared/drawing/sheets.ts';
import { operation } from '../kit/armies.ts';
import { isMarch } from '../kit/board.ts';
import type { Phone, Screens } from '../kit/phone.ts';

/** Those of a route, and of a sector's road without one; then the heroes, who are nobody as long as theirs are missing. */
export const roadPictures = (region = -1): string[] => [
  region < 0 ? 'road' : 'routes',
  LANDS[region + 1]!.sheet,
  'vanguard',
];

/** These battles begin at the tap, so their pictures are unpacked too, down to the first crate: nobody starts on bare earth. */
function ofStage(stage: number): string[] {
  const pictures = [...roadPictures(level(stage).region), 'supplies', 'mobs'];
  inPassing(() => pictures.forEach(sheet));
  return pictures;
}

/** Seconds before the followed army arrives in which its road is unpacked. */
const SOON = 3;

function nextRoad(phone: Phone): string[] {
  const { v, watching } = phone;
  const order = watching === null ? undefined : operation(phone, watching);
  if (!order || !isMarch(order) || order.end - v.time > SOON) return [];
  if (order.kind !== 'attack' && order.kind !== 'hunt') return [];
  const pictures = roadPictures(order.kind === 'hunt' ? TITAN_ROUTES[v.titan?.index ?? 0] : undefined);
  pictures.forEach(sheet);
  return pictures;
}

export const ahead: Screens['ahead'] = {
  road: nextRoad,
  exBook: ({ chosen, m }) => ofStage(chosen.expedition.selected || nextStage(m.front)),
  trHome: ({ v, m }) => ofStage(route(v, m.trail ?? fresh()).stage),
  ouSite: ({ chosen }) => ofStage(SITES[chosen.outskirts.selected]!.stage),
  msTitan: ({ v }) => roadPictures(TITAN_ROUTES[v.titan?.index ?? 0]),
};
