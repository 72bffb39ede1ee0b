/** The strip that follows an army from its departure to the outcome, and the camera that goes with it. */
import { grouped } from '../../kit/markup.ts';
import type { StateSnapshot, WorldArmy, WorldBattleReport } from '../../snapshot.ts';
import { icon, timer } from '../map/markup.ts';
import type { MapCamera } from '../map/rules.ts';
import { phases, UNDERWAY } from '../../ground/siege-orders.ts';
import { baseYield, nextTarget, pilot, redirectButton, soldiers } from '../dispatch/panel.ts';
import { portrait } from '../dispatch/squads.ts';
import { upcoming } from '../dispatch/targets.ts';
import { center } from '../../ground/geometry.ts';
import { neighbours } from '../../ground/campaign-route.ts';

/** An order that no army has answered by then is forgotten, ms of the snapshot's time. */
const PATIENCE = 15_000;
const FOLLOWING_ZOOM = 12;

export const underway = ({ phase }: Pick<WorldArmy, 'phase'>): boolean => UNDERWAY.includes(phase);

const ownArmies = ({ world, player }: StateSnapshot): WorldArmy[] =>
  world!.armies.filter((army) => army.player === player!.id);

export function track(c: MapCamera, army: WorldArmy, since: number, goal = c.goal): void {
  c.pending = null;
  c.follow = { id: army.id, sector: army.sector, since, goal };
  c.id = army.sector;
  c.panel = '';
  c.layer = 'political';
  c.zoom = FOLLOWING_ZOOM;
  c.locked = true;
}

/** Finds the armies of the orders that were just sent. */
function expectArmies(c: MapCamera, now: number, own: WorldArmy[]): void {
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
    if (army) track(c, army, sent.at, sent.goal);
    else if (now - sent.at > PATIENCE) c.pending = null;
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

function progress({ follow }: MapCamera, s: StateSnapshot): Progress {
  const army = ownArmies(s).find(({ id }) => id === follow!.id);
  const result = s.world!.battles?.find(
    ({ sector, at, attack }) =>
      sector === follow!.sector && at >= follow!.since && attack.some(({ player }) => player === s.player!.id),
  );
  return { army, result, done: !army || (!underway(army) && !(army.phase === 'return' && !result)) };
}

/** Brings the followed army up to date, and the camera to its outcome. */
export function settlePursuit(c: MapCamera, s: StateSnapshot): void {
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
export function pursuit(c: MapCamera, s: StateSnapshot): string {
  return c.follow ? strip(c, s, progress(c, s)) : '';
}

function strip(c: MapCamera, s: StateSnapshot, { army, result, done }: Progress): string {
  const { sector, goal } = c.follow!;
  const { territories = [], alliance } = s.social!;
  const title = !done
    ? phases[army!.phase]
    : result
      ? result.won
        ? 'Territoire conquis'
        : 'Assaut repoussé'
      : army?.phase === 'guard'
        ? 'Garnison en place'
        : 'Retour à la cité';
  const detail = !done
    ? `${soldiers(army!)} · ${timer(army!.due)}`
    : result
      ? `Attaque ${grouped(result.atk)} · Défense ${grouped(result.def)}`
      : soldiers(army!);
  const land = territories[sector - 1];
  const open = neighbours(sector).filter((id) => territories[id - 1]?.available).length;
  const gain =
    done && result?.won && land && land.owner === alliance?.id
      ? `<p class="wm-gain">⚑ ${baseYield(s, land)}/h de base · ${open} voisin(s) accessible(s)</p>`
      : '';
  const wanted = goal ? territories[goal - 1] : undefined;
  const step = territories[(c.path?.[0] ?? 0) - 1];
  const next =
    step && step.id !== sector ? step : wanted?.available && wanted.id !== sector ? wanted : upcoming(s, sector);
  const replay = result
    ? `<a class="btn" href="#battles" data-wm-replay="${result.at}" data-wm-site="${result.sector}">▶ Revoir</a>`
    : '';
  const outcome = done
    ? replay + nextTarget(next, 'Cible suivante')
    : `<div class="wm-piloting" data-wm-piloting="${army!.id}">${pilot(army!, s.now)}</div>`;
  const captain = army?.team?.heroes[0];
  const lead = done ? `data-wm-go="${sector}"` : `data-wm-track="${army!.id}"`;
  const bar = done ? gain : '<progress aria-label="Progression de la phase" max="1" value="0"></progress>';
  return `<aside class="wm-pursuit${done ? ' settled' : ''}${result?.won ? ' won' : ''}"><button type="button" class="wm-route" ${lead}>${icon(7)}${captain ? portrait(captain) : ''}<span><b>${title} · ${sector}</b><small>${detail}</small></span></button><button type="button" class="wm-stop" data-wm-stop aria-label="Masquer le suivi">⌄</button>${bar}<div class="wm-outcome">${outcome}${army ? redirectButton(army) : ''}</div></aside>`;
}
