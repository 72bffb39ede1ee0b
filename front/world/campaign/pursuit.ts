/** The strip that follows an army from its departure to the outcome, and the view that goes with it. */
import { LATEST } from '../../kit/late-orders.ts';
import { grouped } from '../../kit/markup.ts';
import { box, link, text } from '../../kit/pieces.ts';
import type { PlayerSnapshot, Territory, WorldArmy, WorldBattleReport } from '../../snapshot.ts';
import { button, icon, timer, words } from '../markup.ts';
import type { MapChoices } from '../choices.ts';
import { phases, UNDERWAY } from '../../ground/siege-orders.ts';
import { baseYield, nextTarget, pilotSlot, redirectButton, soldiers } from '../dispatch/panel.ts';
import { portrait } from '../dispatch/squads.ts';
import { upcoming } from '../dispatch/targets.ts';
import { center } from '../../ground/geometry.ts';
import { neighbours, tooMany } from '../../ground/campaign-route.ts';

/**
 * An army that leaves so soon after its order takes the view along, whatever it shows by then. A redeployment that has not
 * begun is forgotten. Both in ms of the snapshot's time.
 */
const PATIENCE = 15_000;
const FOLLOWING_ZOOM = 12;

export const underway = ({ phase }: Pick<WorldArmy, 'phase'>): boolean => UNDERWAY.includes(phase);

const ownArmies = ({ world, player }: PlayerSnapshot): WorldArmy[] =>
  world.armies.filter((army) => army.player === player.id);

export function track(c: MapChoices, army: WorldArmy, since: number, goal = c.goal): void {
  c.pending = null;
  c.follow = { id: army.id, sector: army.sector, since, goal };
  c.id = army.sector;
  c.panel = '';
  c.layer = 'political';
  c.zoom = FOLLOWING_ZOOM;
  c.locked = true;
}

/** Finds the armies of the orders that were just sent. */
function expectArmies(c: MapChoices, now: number, own: WorldArmy[]): void {
  const { pendingRedirect: moved } = c;
  if (moved) {
    const army = own.find(({ id }) => id === moved.id);
    if (army?.sector === moved.sector && army.revision !== moved.revision && army.phase === 'out') {
      c.redirect = null;
      c.pendingRedirect = null;
      track(c, army, moved.at);
    } else if (now - moved.at > PATIENCE) c.pendingRedirect = null;
  }
  // Whoever follows an army already expects no other.
  const { pending: sent } = c;
  if (sent) {
    const army = own.find(({ id, sector }) => sector === sent.sector && !sent.ids.includes(id));
    const late = now - sent.at > PATIENCE;
    // After a tunnel, the sheet that sent it would offer the next army. Whoever has gone on is not called back.
    if (army && (!late || (c.id === sent.sector && c.panel === 'focus'))) track(c, army, sent.at, sent.goal);
    else if (army || now - sent.at > LATEST) c.pending = null;
  }
  if (c.follow === undefined) {
    const army = own.find(underway);
    if (army) track(c, army, army.depart);
    else c.follow = null;
  }
}

interface Progress {
  army?: WorldArmy;
  result?: WorldBattleReport;
  done: boolean;
}

function progress({ follow }: MapChoices, s: PlayerSnapshot): Progress {
  const army = ownArmies(s).find(({ id }) => id === follow!.id);
  const result = s.world.battles?.find(
    ({ sector, at, attack }) =>
      sector === follow!.sector && at >= follow!.since && attack.some(({ player }) => player === s.player.id),
  );
  return { army, result, done: !army || (!underway(army) && !(army.phase === 'return' && !result)) };
}

/** Brings the followed army up to date, and the view to its outcome. */
export function settlePursuit(c: MapChoices, s: PlayerSnapshot): void {
  const own = ownArmies(s);
  expectArmies(c, s.now, own);
  if (!c.follow) return;
  const moved = own.find(({ id, sector }) => id === c.follow!.id && sector !== c.follow!.sector);
  // Another device may have sent it elsewhere.
  if (moved) c.follow = { id: moved.id, sector: moved.sector, since: moved.depart };
  const { army, result, done } = progress(c, s);
  if (!done) return;
  if (!result && !army) c.follow = null;
  else if (!c.follow.finished && !c.redirect) {
    c.follow.finished = true;
    Object.assign(c, center(c.follow.sector), { layer: 'political', locked: false });
  }
}

/** Nothing when no army is followed. */
export function pursuit(c: MapChoices, s: PlayerSnapshot): string {
  if (!c.follow) return '';
  const { army, result, done } = progress(c, s);
  return army && !done ? marching(army, s.now) : settled(c, s, army, result);
}

interface Strip {
  look?: string;
  /** What a tap on it shows. */
  does: Parameters<typeof button>[0];
  army: WorldArmy | undefined;
  title: string;
  detail: string;
  /** How far the march is, or what was won. */
  gauge: string;
  actions: string;
}

function strip({ look = '', does, army, title, detail, gauge, actions }: Strip): string {
  const captain = army?.team?.heroes[0];
  return [
    `<aside class="wm-pursuit${look}">`,
    button(does, 'wm-route', `${icon(7)}${captain ? portrait(captain) : ''}${words(title, detail)}`),
    button({ wmStop: true }, 'wm-stop', '⌄', { 'aria-label': 'Masquer le suivi' }),
    gauge,
    box('wm-outcome', actions, army && redirectButton(army)),
    '</aside>',
  ].join('');
}

const marching = (army: WorldArmy, now: number): string =>
  strip({
    does: { wmTrack: army.id },
    army,
    title: `${phases[army.phase]} · ${army.sector}`,
    detail: `${soldiers(army)} · ${timer(army.due)}`,
    gauge: '<progress aria-label="Progression de la phase" max="1" value="0"></progress>',
    actions: pilotSlot(army, now),
  });

function settled(c: MapChoices, s: PlayerSnapshot, army?: WorldArmy, result?: WorldBattleReport): string {
  const { sector } = c.follow!;
  const outcome = result
    ? result.won
      ? 'Territoire conquis'
      : 'Assaut repoussé'
    : army?.phase === 'guard'
      ? 'Garnison en place'
      : 'Retour à la cité';
  return strip({
    look: result?.won ? ' settled won' : ' settled',
    does: { wmGo: sector },
    army,
    title: `${outcome} · ${sector}`,
    detail: result ? `Attaque ${grouped(result.atk)} · Défense ${grouped(result.def)}` : army ? soldiers(army) : '',
    gauge: result?.won ? gain(s, sector) : '',
    actions: `${result ? replay(result) : ''}${nextTarget(following(c, s), 'Cible suivante')}`,
  });
}

/** What the won land brings, if it is still held. */
function gain(s: PlayerSnapshot, sector: number): string {
  const { territories = [], alliance } = s.social;
  const land = territories[sector - 1];
  if (!land || land.owner !== alliance?.id) return '';
  const open = neighbours(sector).filter((id) => territories[id - 1]?.available).length;
  return text('wm-gain', `⚑ ${baseYield(s, land)}/h de base · ${open} voisin(s) accessible(s)`);
}

/** The campaign's next step, else the land that was wanted from the start, else the best one that can be taken. */
function following({ follow, path }: MapChoices, s: PlayerSnapshot): Territory | undefined {
  const { sector, goal } = follow!;
  const { territories = [] } = s.social;
  const wanted = territories[(goal ?? 0) - 1];
  const chosen = [territories[(path?.[0] ?? 0) - 1], wanted?.available ? wanted : undefined];
  return chosen.find((t) => t && t.id !== sector && !tooMany(s.world, t)) ?? upcoming(s, sector);
}

const replay = ({ at, sector }: WorldBattleReport): string =>
  link('battles', 'btn', '▶ Revoir', { 'data-wm-replay': at, 'data-wm-site': sector });
