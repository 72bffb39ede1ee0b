/** The one screen on which every duel of heroes is watched and played. */
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { POWERS } from '../../battles/powers/tables.ts';
import { art, heroName, unspoken } from '../../phone/kit/heroes.ts';
import { line } from '../../phone/kit/icons.ts';
import { button, go, meter, panel, tiny } from '../../phone/kit/markup.ts';
import { armed, confirmed, control, unavailable } from '../../phone/kit/orders.ts';
import type { Painter, Phone, Tap } from '../../phone/kit/phone.ts';
import { clock as time, esc, label, n, t } from '../../phone/kit/text.ts';
import { verdict } from '../../phone/kit/verdict.ts';
import { BONDS } from '../../progression/paragons/tables.ts';
import { tiers } from '../laurels/tables.ts';
import { ROUNDS } from '../spire/tables.ts';
import { faceToFace } from './lineup-screens.ts';
import { type ArenaCue, watchLeague } from './panel.ts';
import { aftermath, type Playback, playback, seek, waiting } from './playback-screens.ts';
import type { ArenaFrame, ArenaInputKind, ArenaMatch, ArenaUnit, Bout } from './records.ts';
import { duelIsComing, paintArena } from './renderer.ts';
import { DIVISION_STAGES, DIVISIONS, EVENT_AGE, LIMIT, MANUAL, TICKS_PER_SECOND } from './tables.ts';

/**
 * The same 100 at which the engine lets a power be cast and at which it caps the gauge.
 */
const FULL = 100;
/** A replay's bar and clock are drawn again so often, ms. */
const REDRAW = 240;
/**
 * Ticks that one tap on the replay's jump buttons moves, shown there as 3 s.
 */
const SEEK = 30;
/** How far back the sounds look for a blow, ticks. */
const HEARD = 3;

/**
 * Divisions count from 0 while stages count from 1, hence the subtraction. Stage 0 is raised to 1
 * first, otherwise it would land in division -1.
 */
export const division = (stage: number): number => Math.floor((Math.max(1, stage) - 1) / DIVISION_STAGES);

/** Whom the computer's side stands for. */
function rivalName(g: ArenaMatch): string {
  // A null id marks the computer's side. Only a player's name is escaped here, because it is free
  // text going into markup; the other names come from the game's tables.
  if (g.ids[1] !== null) return esc(g.names[1]);
  if (g.laurel) return `Double · ${heroName(g.laurel.id)}`;
  if (g.spire) return label(BONDS[g.house ?? 0]);
  return label(DIVISIONS[division(g.stage)]);
}

const sideName = (g: ArenaMatch, side: number): string => (side ? rivalName(g) : esc(g.names[0]));

/** What is fought for, in a few words. */
function subject(g: ArenaMatch): string {
  // Rounds are stored from 0 and shown from 1, so round 0 reads as 1 of ROUNDS. Stage 0 belongs to
  // a friendly match and yields an empty text.
  if (g.spire) return `${t('Étage ', 'Floor ')}${g.floor} · ${(g.round ?? 0) + 1}/${ROUNDS}`;
  if (g.laurel) return label(tiers[g.laurel.tier]);
  return g.stage ? `${t('Étape ', 'Stage ')}${g.stage}` : '';
}

// Head.

const unitsOf = (f: ArenaFrame, side: number): ArenaUnit[] => f.units.filter((unit) => unit.side === side);

/**
 * The face shown is the first hero still standing in slot order, or slot 0 once all are down, so a
 * team needs at least one hero. The percentage is rounded up: 1 health of 1000 still reads 1 %,
 * and 0 % means that nobody is left. An onlooker has side -1 and sees side 0 as his own.
 */
function corner({ game, frame, side: me }: Playback, side: 0 | 1): string {
  const team = unitsOf(frame, side);
  const sum = (key: 'hp' | 'max') => team.reduce((all, unit) => all + unit[key], 0);
  const share = sum('hp') / sum('max');
  const leader = team.find((unit) => unit.hp > 0) ?? team[0]!;
  const own = side === Math.max(0, me);
  return `<div class="lg-corner${side ? ' right' : ''}${own ? '' : ' rival'}">
    ${art(leader.id, '', leader.dressed)}
    <div><b>${sideName(game, side)}</b>${meter(share)}<small>${Math.ceil(100 * share)} %</small></div>
  </div>`;
}

/**
 * A live match counts down to the tick limit, a replay counts up from its start. Both are worked
 * out in ticks and then turned into seconds.
 */
function head(show: Playback): string {
  const { game, clock, live } = show;
  const seconds = (live ? LIMIT - clock : Math.floor(clock)) / TICKS_PER_SECOND;
  return `<header class="lg-head">
    ${corner(show, 0)}
    <div class="lg-clock"><time>${time(seconds)}</time><small>${subject(game)}</small></div>
    ${corner(show, 1)}
  </header>`;
}

const sound = ({ laneSound }: Phone): string =>
  button('laneSound', line(laneSound ? 'sound' : 'muted'), {
    spoken: t('Effets sonores', 'Sound effects'),
    look: 'lg-sound',
    pressed: laneSound,
  });

// Controls of a live match.

function target(phone: Phone, { frame, side }: Playback, unit: ArenaUnit): string {
  // The frame keeps the focus after its target has fallen, so health is checked too; otherwise a
  // fallen rival would stay marked. The cast of side holds because controls returns early for
  // onlookers.
  const chosen = frame.focus[side as 0 | 1] === unit.slot && unit.hp > 0;
  return button('lgFocus', art(unit.id, '', unit.dressed) + meter(unit.hp / unit.max), {
    id: unit.slot,
    look: 'lg-target',
    pressed: chosen,
    disabled: !unit.hp || unavailable(phone),
    spoken: heroName(unit.id),
  });
}

function powerButton(phone: Phone, { frame }: Playback, unit: ArenaUnit): string {
  const full = unit.energy >= FULL;
  // Mirrors the conditions under which the engine casts: alive, gauge full and cooldown over. A
  // button enabled earlier would send orders that the host drops.
  const ready = unit.hp > 0 && full && unit.ready <= frame.tick;
  const name = heroName(unit.id);
  const power = label(POWERS[unit.id]);
  // Used only while the power is not ready. A full gauge shows the cooldown left, rounded up so
  // that it does not read 0 s too early: 25 ticks at ten a second give 3 s. A gauge still filling
  // is rounded down, so it cannot read 100 % before it is full.
  const state = () => {
    if (!unit.hp) return t('À terre', 'Down');
    return full ? `${Math.ceil((unit.ready - frame.tick) / TICKS_PER_SECOND)} s` : `${Math.floor(unit.energy)} %`;
  };
  const gauge = `<i class="lg-gauge" style="height:${Math.floor(unit.energy)}%"></i>`;
  const text = ready ? `<b>${power}</b>` : `<b>${name}</b><small>${state()}</small>`;
  return button('lgCast', `${gauge}${art(unit.id, '', unit.dressed)}${meter(unit.hp / unit.max)}<span>${text}</span>`, {
    id: unit.slot,
    look: `lg-cast${ready ? ' ready' : ''}${unit.hp ? '' : ' down'}`,
    disabled: !ready || unavailable(phone),
    spoken: `${name} · ${ready ? power : state()}`,
  });
}

function controls(phone: Phone, show: Playback): string {
  const { frame, side } = show;
  // Onlookers have side -1 and get no controls. The casts of side to 0 or 1 below, and in the
  // target buttons, rely on this return.
  if (side < 0) return '';
  const auto = frame.auto[side as 0 | 1];
  // A focus of -1, the state before any choice, matches no slot, and a fallen target is dropped;
  // in both cases the label stays empty.
  const chosen = unitsOf(frame, 1 - side).find(({ slot, hp }) => slot === frame.focus[side as 0 | 1] && hp > 0);
  // Giving up takes two taps. After the first the order is armed, and the button changes its words
  // and look to ask for the second.
  const last = armed(phone, 'lgYield');
  return `
    <div class="lg-label"><span>${t('Cible prioritaire', 'Priority target')}</span><b>${chosen ? heroName(chosen.id) : ''}</b></div>
    <div class="lg-five">${unitsOf(frame, 1 - side)
      .map((unit) => target(phone, show, unit))
      .join('')}</div>
    <div class="lg-label"><span>${t('Pouvoirs', 'Powers')}</span><span>${t(`+${MANUAL} % à la main`, `+${MANUAL}% by hand`)}</span></div>
    <div class="lg-five">${unitsOf(frame, side)
      .map((unit) => powerButton(phone, show, unit))
      .join('')}</div>
    <div class="vr-two">
      ${control(phone, 'lgAuto', auto ? '✓ Auto' : 'Auto', { look: 'lg-auto', pressed: auto })}
      ${control(phone, 'lgYield', last ? t('Confirmer l’abandon', 'Confirm forfeit') : t('Abandonner', 'Forfeit'), { look: last ? 'vr-danger' : 'lg-yield' })}
    </div>
    <p class="lg-hint">${t(
      `La première ligne protège l’arrière. Auto désactivé : lance toi-même les pouvoirs à 100 %, ils gagnent ${MANUAL} %.`,
      `The front line protects the rear. With Auto off, cast powers yourself at 100% for a ${MANUAL}% bonus.`,
    )}</p>
  `;
}

// Replay and result.

function replay({ chosen }: Phone, { game, clock }: Playback): string {
  // Needs a finished match, since the bar divides by its end. A forfeit at tick 0 gives an end of
  // 0, and the floor of 1 avoids dividing by it.
  const { paused } = chosen.league;
  return `<div class="lg-replay">
    ${button('lgSeek', '−3 s', { id: -SEEK })}
    ${button('lgPause', paused ? `▶ ${t('Lire', 'Play')}` : `❚❚ ${t('Pause', 'Pause')}`)}
    ${button('lgSeek', '+3 s', { id: SEEK })}
    ${meter(clock / Math.max(1, game.end!))}
  </div>`;
}

/**
 * Winner 2 is a draw. An onlooker's side of -1 is raised to 0, so the result is told from the
 * first team's view.
 */
export const outcome = ({ winner }: ArenaMatch, side: number): string => {
  if (winner === 2) return t('Égalité', 'Draw');
  return winner === Math.max(0, side) ? t('Victoire', 'Victory') : t('Défaite', 'Defeat');
};

export const ticketText = (count: number): string =>
  `${count} ${count > 1 ? t('billets', 'tickets') : t('billet', 'ticket')}`;

/** What the match brought, and the way on. */
function conclusion(phone: Phone, g: ArenaMatch): string {
  // The kinds of match are tested one after another and the league comes last, as the case for
  // whatever carries no laurel, spire or cargo. A new kind must return before that point, or it
  // would lead back to the league.
  const on = (action: string, text: string, id: string | number = '') =>
    button(action, text, { id, look: 'vr-go vr-wide' });
  if (g.laurel) {
    // The hero's owner fights on side 0 and the double on side 1. A draw is 2 and so does not earn
    // the distinction.
    const won = g.winner === 0;
    const text = won
      ? t('Distinction obtenue · Voir le héros', 'Distinction earned · View hero')
      : t('Revoir l’épreuve', 'Review trial');
    return on('lrSelect', text, g.laurel.id);
  }
  if (g.spire) {
    const paid = g.prize ? `<p class="lg-prize">✦ ${n(g.prize.dust)} ${t('éclats reçus', 'sparks received')}</p>` : '';
    const text = phone.m.spire.run
      ? t('Continuer l’ascension', 'Continue climb')
      : t('Retour aux tours', 'Back to towers');
    return paid + on('spHome', text);
  }
  if (g.cargo) return on('ftHome', t('Retour aux transports', 'Back to freight'));
  const { loot } = g;
  const paid = loot
    ? `<p class="lg-prize">${t('Prime reçue · ', 'Reward · ')}◆ ${n(loot.cores)} · ${ticketText(loot.tickets)}</p>`
    : '';
  return paid + on('lgHome', t('Retour en ligue', 'Back to league'));
}

function result(phone: Phone, { game, frame, side }: Playback): string {
  const me = Math.max(0, side);
  // Compared with the other side rather than with not having won, so a draw shows no advice: for
  // side 0 only winner 1 is a defeat.
  const lost = game.winner === 1 - me;
  const tip = t(
    'Place un garde devant ou un soigneur derrière, puis concentre tes attaques sur un adversaire.',
    'Put a guard in front or a healer behind, then focus one rival.',
  );
  // The bars of both teams share one scale, the highest damage so far. Before the first damage
  // that is 0, and the floor of 1 keeps the division from giving NaN.
  const most = Math.max(1, ...frame.units.map(({ damage }) => damage));
  const share = (unit: ArenaUnit) => `<div class="lg-share${unit.side === me ? '' : ' rival'}">
    ${unspoken(art(unit.id, '', unit.dressed))}
    <div><b>${heroName(unit.id)}</b> <small>${sideName(game, unit.side)}</small>${meter(unit.damage / most)}</div>
    <span>${n(unit.damage)} / ${n(unit.healing)}</span>
  </div>`;
  // The verdict comes from the finished match and stays put, while the shares below come from the
  // frame at the replay's clock and change as the player jumps about. A draw is passed on as null,
  // neither won nor lost.
  return `
    ${verdict({ won: game.winner === 2 ? null : !lost, word: outcome(game, side), after: conclusion(phone, game) })}
    ${lost ? `<p class="vr-note">${tip}</p>` : ''}
    ${panel(tiny(t('Dégâts / soins à cet instant', 'Damage / healing at this point')) + frame.units.map(share).join(''))}
  `;
}

/** A friendly match before it begins: only the duel shows the other team. */
export const challenged = ({ m, chosen }: Phone): Bout => ({
  stage: 0,
  teams: [m.arena.teams[chosen.league.army] ?? [], []],
});

/**
 * Without a match there are three ways out: a player still entering sees his own lineup, the tower
 * offers the way back, and the league draws its home screen. With a match, the foot holds either
 * live controls or the replay bar and result. It is inert while another match is being entered, so
 * that taps do not reach the old one.
 */
export function fight(phone: Phone, home: (phone: Phone) => string): string {
  const show = playback(phone);
  const entering = waiting(phone) ? `<b>${t('Entrée dans l’arène…', 'Entering arena…')}</b>` : '';
  if (!show) {
    if (entering) return `<section class="lg-wait lg-stage">${faceToFace(challenged(phone))}${entering}</section>`;
    return phone.chosen.league.arena === 'tower'
      ? panel(go('spHome', t('Retour aux tours', 'Back to towers')))
      : home(phone);
  }
  const name = t('Combat des héros', 'Hero match');
  const still = duelIsComing(show.game) ? faceToFace(show.game) : '';
  const stage = `<div class="lg-stage">${sound(phone)}<canvas data-art="league" role="img" aria-label="${name}"></canvas>${still}${entering}</div>`;
  return `<div class="vr-fight lg-fight ${show.live ? 'live' : 'over'}">
    ${head(show)}
    ${stage}
    <div class="lg-foot"${entering && ' inert'}>${show.live ? controls(phone, show) : replay(phone, show) + result(phone, show)}</div>
  </div>`;
}

// Painting and sounds.

function heard({ game, clock, frame }: Playback): ArenaCue {
  // Takes the newest event that crosses from one side to the other, which leaves out heals,
  // shields and boosts given to allies. At clock 50 it accepts ticks 47 and later.
  const blow = frame.events.findLast((e) => e.side !== e.to && e.t >= clock - HEARD);
  // With no blow to report, the cue is dated at the far edge of the window, so a blow found later
  // in the same match is not dated before it.
  if (!blow) return { key: game.id, at: Math.floor(clock) - HEARD, x: 360 };
  // The position follows the team that was struck: 920 for side 1, 360 for side 0. Anything but a
  // basic attack counts as strong.
  return { key: game.id, at: blow.t, x: blow.to ? 920 : 360, strong: blow.kind !== 'basic' };
}

export const paint: Painter = (phone, canvas) => {
  // One time is read for the whole frame, so that playback and aftermath agree on it.
  const now = performance.now();
  const choice = phone.chosen.league;
  // Read before playback runs. If the replay becomes paused during this frame, the old value still
  // says it was playing, and the page is drawn at once instead of after the REDRAW delay, which
  // brings the bar and the pause button up to date.
  const playing = !choice.paused;
  const show = playback(phone, now);
  choice.cue = show && !waiting(phone) ? heard(show) : null;
  if (!show) return;
  const { game, frame, clock, side, live } = show;
  // A recording waits for its teams; a duel waits for nobody.
  if (!live && playing && duelIsComing(game)) seek(phone, choice.cursor, false);
  // Ticks gone by since the end, added to the clock so that the last effects can play out although
  // the frame stands still. Calm pages add all of EVENT_AGE at once, the age at which the engine
  // drops an event.
  const after = aftermath(phone, show, now);
  // Calm pages show the end as it stays.
  const time = clock + (after && isCalm() ? EVENT_AGE : after);
  // Onlookers, with side -1, are shown the focus of side 0.
  paintArena(canvas, game, frame, time, side, frame.focus[side === 1 ? 1 : 0], isCalm());
  // No snapshot tells of a replay's progress.
  if (!live && playing && (choice.paused || now - phone.lastRender > REDRAW)) phone.render();
};

// Taps.

const orders = { cargo: 'freightPlay', tower: 'spirePlay', league: 'leaguePlay' } as const;

/** Sends what the player does in a live match. */
const plays =
  (kind: ArenaInputKind): Tap =>
  (phone, id) => {
    const show = playback(phone);
    // These checks come before the confirmation, so a tap that cannot be sent does not arm the
    // forfeit either.
    if (!show?.live || show.side < 0 || unavailable(phone) || waiting(phone)) return;
    if (kind === 'yield' && !confirmed(phone, 'lgYield')) return;
    const auto = show.frame.auto[show.side as 0 | 1];
    // For automatic powers the slot carries the wanted state, not a hero: 0 when they are on now,
    // 1 when they are off. For a focus or cast it is the unit's slot from the button, and a
    // forfeit, which has no id, sends 0.
    const slot = kind === 'auto' ? Number(!auto) : Number(id || 0);
    // The arena picks the order type, and the match id goes along because the engine refuses an
    // order meant for another match.
    phone.send({ type: orders[phone.chosen.league.arena], id: show.game.id, kind, slot });
  };

/**
 * The keys are the action names given to the buttons above; renaming one without the other leaves
 * a button without effect.
 */
export const taps: Record<string, Tap> = {
  lgWatch: (phone) => watchLeague(phone),
  lgReplay: (phone, id) => watchLeague(phone, id),
  lgCast: plays('cast'),
  lgFocus: plays('focus'),
  lgAuto: plays('auto'),
  lgYield: plays('yield'),
  // The id is a signed number of ticks, -30 or 30. The goal is held between 0 and the match's end,
  // so going back from tick 12 lands on 0. A paused replay stays paused.
  lgSeek(phone, id) {
    const show = playback(phone);
    if (!show || show.live) return;
    const tick = Math.min(show.game.end!, Math.max(0, show.clock + Number(id)));
    seek(phone, tick, phone.chosen.league.paused);
  },
  lgPause(phone) {
    const show = playback(phone);
    if (!show || show.live) return;
    const { paused } = phone.chosen.league;
    // Play on a replay that is paused at its end starts again from 0, as there is nothing left to
    // show. Otherwise the clock keeps its place and only the pause flips.
    seek(phone, paused && show.clock >= show.game.end! ? 0 : show.clock, !paused);
  },
};
