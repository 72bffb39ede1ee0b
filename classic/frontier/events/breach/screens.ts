/*
 * Builds the pages of the breach and turns taps on them into orders. `home` shows one of three
 * things: the end that is still playing, the live defence, or the invitation with the choice of an
 * army. What the player has picked, the last breach watched and the end being played live in
 * `phone.chosen.breach`, which markup, taps and canvas share. Taps change those choices or send an
 * order; the checks here repeat those of the rules only to explain a refusal beforehand. The
 * canvas reads the same `end` that `home` has set, so words and picture change together.
 */
import '../live.css';
import { percent } from '../../ground/gains.ts';
import './panel.css';
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { armyName, firstFreeArmy } from '../../phone/kit/armies.ts';
import { player, until } from '../../phone/kit/board.ts';
import { art, unspoken } from '../../phone/kit/heroes.ts';
import { icon, line } from '../../phone/kit/icons.ts';
import { button, go, meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import { locateSector, scrollTop } from '../../phone/kit/navigation.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens, Tap } from '../../phone/kit/phone.ts';
import { crop, picture } from '../../phone/kit/pieces.ts';
import { clock, esc, n, t } from '../../phone/kit/text.ts';
import { verdict } from '../../phone/kit/verdict.ts';
import { MIN_TROOPS, TOO_FEW } from '../../progression/sorties/tables.ts';
import { type Ending, endingOf } from './ending.ts';
import type { BreachDefender, DefenseResult } from './records.ts';
import { breachIsComing, drawBreach, endangered, type LiveBreach, pictures } from './renderer.ts';
import {
  BARRIER,
  type BreachPower,
  COST,
  END,
  FREEZE,
  LANES,
  LIMIT,
  MAX_ENERGY,
  REPAIR,
  SHOT,
  WAVES,
} from './tables.ts';

type Texts = readonly [fr: string, en: string];

/**
 * The index is the lane's number in orders and records; tiers, in contrast, count from 1.
 */
const LANE_NAMES: Texts[] = [
  ['Gauche', 'Left'],
  ['Centre', 'Center'],
  ['Droite', 'Right'],
];
const TIER_NAMES: Texts[] = [
  ['Veille', 'Watch'],
  ['Tempête', 'Storm'],
  ['Cataclysme', 'Cataclysm'],
];

/** The powers in the order of their buttons, each with its cell of the crests. */
const POWERS: [kind: BreachPower, crest: number, name: Texts][] = [
  ['wall', 1, ['Barrière', 'Barrier']],
  ['heal', 2, ['Réparer', 'Repair']],
  ['freeze', 5, ['Gel', 'Freeze']],
  ['blast', 0, ['Onde', 'Pulse']],
];

/**
 * Key and icon are listed apart because they differ for tickets.
 */
const LOOT: [key: keyof DefenseResult['loot'], icon: string, name: Texts][] = [
  ['food', 'food', ['Vivres', 'Food']],
  ['metal', 'metal', ['Métal', 'Metal']],
  ['cores', 'cores', ['Cristaux', 'Crystals']],
  ['tickets', 'ticket', ['Billets', 'Tickets']],
];

/** Percent that a lane gains by the focus. */
const FOCUS = percent(SHOT.manual - 1);
const SHARES = [0.25, 0.5, 1];
/** Seconds for which a result stands above everything else. */
const NEWS = 90;

const tierName = (tier: number): string => t(...TIER_NAMES[tier - 1]!);
const laneName = (lane: number): string => t(...LANE_NAMES[lane]!);
const live = ({ m }: Phone): LiveBreach | undefined => m.breach.live;
/**
 * Undefined also for an ally who sees the breach but has sent no army.
 */
const own = (phone: Phone): BreachDefender | undefined => live(phone)?.units.find(({ id }) => id === phone.m.id);
// Sending an army.

const troops = ({ m, chosen }: Phone): number =>
  Math.min(m.available, Math.max(MIN_TROOPS, Math.floor(m.available * chosen.breach.share)));

/** Why the army cannot go; empty when it can. */
function obstacle(phone: Phone, b: LiveBreach | undefined): string {
  // The first reason that applies is the one shown, so the order runs from the army itself to the
  // breach.
  const { m, v } = phone;
  const { army, tier } = phone.chosen.breach;
  const { record } = m.breach;
  if (m.armies[army]?.blocked) return t('Formation occupée', 'Formation busy');
  // A quarter of 12 would be 3 and is raised to the minimum of five. With only 3 available the
  // count stays 3, and this line catches it.
  if (troops(phone) < MIN_TROOPS) return t(...TOO_FEW);
  // Joining needs neither an earlier victory nor a rest nor time left in the season, so an
  // existing breach is settled here.
  if (b) return b.wave >= WAVES ? t('Dernière vague en cours', 'Final wave in progress') : '';
  // Tier 2 looks at the first entry of `best`, tier 3 at the second.
  if (tier > 1 && record.best[tier - 2]! < WAVES)
    return t('Gagne la difficulté précédente', 'Win the previous difficulty');
  if (record.ready > v.time) return `${t('Repos · ', 'Rest · ')}${until(phone, record.ready)}`;
  return v.left <= LIMIT ? t('Fin de saison imminente', 'Season ending soon') : '';
}

function tiers({ m, chosen }: Phone): string {
  const options = TIER_NAMES.map((_, k) =>
    button('bdTier', `${tierName(k + 1)}<small>${m.breach.record.best[k]}/${WAVES}</small>`, {
      id: k + 1,
      pressed: chosen.breach.tier === k + 1,
    }),
  );
  return `<div class="vr-three">${options.join('')}</div>`;
}

function deployment(phone: Phone): string {
  const { m, chosen } = phone;
  const choice = chosen.breach;
  // A negative number means that nothing is chosen yet. The choice is written back while the page
  // is built, and before the obstacle is sought, since that looks at the chosen army.
  if (choice.army < 0) choice.army = firstFreeArmy(phone);
  const b = live(phone);
  const reason = obstacle(phone, b);
  // A busy army can still be selected; the button below then says why it cannot go.
  const armies = m.armies.map(({ army, blocked, power }) =>
    button('bdArmy', `${armyName(phone, army)}<small>${blocked ? t('Occupée', 'Busy') : `⚡ ${n(power)}`}</small>`, {
      id: army,
      pressed: army === choice.army,
    }),
  );
  const shares = SHARES.map((share) =>
    button('bdShare', `${100 * share} %`, { id: share, pressed: share === choice.share }),
  );
  const squad = m.armies[choice.army]?.squad ?? [];
  const text = b ? t('Rejoindre la défense', 'Join defense') : t('Ouvrir la brèche', 'Open breach');
  const choices = panel(`
    ${b ? '' : tiers(phone)}
    ${tiny(t('Choisir une armée', 'Select an army'))}
    <div class="vr-three">${armies.join('')}</div>
    ${row(`<div class="vr-squad">${squad.map((hero) => art(hero)).join('')}</div>`, `<b>${n(troops(phone))} / ${n(m.available)}</b>`)}
    <div class="vr-three">${shares.join('')}</div>
  `);
  // The identifier is what the tap gets back: the breach when joining, the tier when opening. The
  // label gives way to the reason when there is one.
  const go = { id: b ? b.id : choice.tier, disabled: Boolean(reason) };
  return `
    ${choices}
    <div class="vr-sticky">${control(phone, b ? 'bdJoin' : 'bdStart', reason || text, go)}</div>
    ${tiny(
      t(
        'Environ trois minutes. Les troupes reviennent intactes. Tes alliés peuvent te rejoindre.',
        'About three minutes. Troops return unharmed. Your allies can join you.',
      ),
    )}
  `;
}

// The live defence.

/** Seconds below which the bar of the wall turns red. */
const WEAK = 0.45;

function head(b: LiveBreach): string {
  // Wave 0 is the time before the first assault. The clock beside the name runs to the next wave,
  // and during the last one to the end of the breach.
  const name = b.wave ? `${t('Vague ', 'Wave ')}${b.wave}/${WAVES}` : t('Préparation', 'Preparation');
  const part = b.hp / b.max;
  // `part` is a share of the full wall, so the bar is red at 45 of 100 and normal at 46.
  return `<header class="bd-head${part <= WEAK ? ' danger' : ''}">
    <div><b>${name} · <time>${clock((b.wave >= WAVES ? b.end : b.next) - b.time)}</time></b><b>♥ ${n(b.hp)}/${n(b.max)}</b></div>
    ${meter(part)}
  </header>`;
}

/** Of its picture: the three gates and the first steps before them, and the whole of their roads. */
const GATES = [0.058, 0, 0.884, 0.5] as const;
const ROADS = [0.058, 0, 0.884, 1] as const;

function field(phone: Phone, b: LiveBreach, u: BreachDefender | undefined): string {
  // The buttons are empty because the canvas shows the lanes; what they mean is only spoken. A
  // lane counts as pressed only when chosen by hand, not when Auto has led the defender there.
  const lanes = Array.from({ length: LANES }, (_, lane) =>
    button('bdLane', '', {
      id: `${b.id}|${lane}`,
      // The picture shows it in red.
      spoken:
        laneName(lane) + (b.time >= b.freezeUntil && endangered(b, lane) ? t(' · en danger', ' · in danger') : ''),
      pressed: Boolean(u && !u.auto && u.lane === lane),
      disabled: !u || unavailable(phone),
    }),
  );
  const name = t('Défense sur trois voies', 'Three-lane defense');
  // Stands in for the canvas until its pictures have loaded.
  const still = breachIsComing() ? crop('breach', ROADS, [1, 1]) : '';
  return `<div class="ev-field bd-field"><canvas data-art="breach" role="img" aria-label="${name}"></canvas>${lanes.join('')}${still}</div>`;
}

/** Why a power would do nothing now, or may not be used: a sign on its crest, and the words that it stands for. */
function refusal(
  { v }: Phone,
  b: LiveBreach,
  u: BreachDefender,
  kind: BreachPower,
): [sign: string, words: string] | null {
  // These tables follow the conditions of the powers in the rules and have to change with them, or
  // a button would promise what the order then refuses.
  const done = {
    heal: b.hp >= b.max,
    wall: b.barriers[u.lane]! >= BARRIER.refusedFrom,
    freeze: b.freezeUntil > v.time,
    blast: false,
  };
  const targets = { heal: true, wall: true, freeze: b.enemies.length, blast: b.enemies.some((e) => e.lane === u.lane) };
  // The arrival is asked first, as nothing else matters while the army is on the road. Energy and
  // rest come last, because waiting cures them.
  if (!u.arrived) return ['…', t('En route', 'Incoming')];
  if (done[kind]) return ['✓', t('Déjà fait', 'Already done')];
  if (!targets[kind]) return ['–', t('Aucun ennemi', 'No enemy')];
  if (b.energy < COST[kind]) return ['◆', t('Énergie insuffisante', 'Not enough energy')];
  // Rounded up, so 0.2 seconds of rest read as 1 s and never as 0.
  return u.ready > v.time ? ['…', `${Math.ceil(u.ready - v.time)} s`] : null;
}

function controls(phone: Phone, b: LiveBreach, u: BreachDefender): string {
  const { v, laneSound } = phone;
  // The rest after a power is shown first; otherwise the line says that the energy is shared, or
  // when the army arrives.
  const state = () => {
    if (u.ready > v.time) return until(phone, u.ready);
    return u.arrived ? t('Partagée', 'Shared') : `${t('Arrivée ', 'Arrival ')}${until(phone, u.eta)}`;
  };
  const sound = button('laneSound', line(laneSound ? 'sound' : 'muted'), {
    spoken: t('Effets sonores', 'Sound effects'),
    pressed: laneSound,
  });
  const auto = control(phone, 'bdAuto', u.auto ? '✓ Auto' : 'Auto', { id: b.id, look: '', pressed: u.auto });
  const powers = POWERS.map(([kind, crest, names]) => {
    // Without a refusal both parts are undefined: no mark, nothing more to speak, and the button
    // stays enabled.
    const [sign, words] = refusal(phone, b, u, kind) ?? [];
    const name = t(...names);
    const mark = sign ? `<em>${sign}</em>` : '';
    return control(
      phone,
      'bdPower',
      `${picture('crests', crest)}<span>${name}</span><small>◆ ${COST[kind]}</small>${mark}`,
      {
        id: `${b.id}|${kind}`,
        look: 'ev-plate ev-power',
        spoken: [name, `◆ ${COST[kind]}`, words].filter(Boolean).join(' · '),
        disabled: Boolean(sign),
      },
    );
  });
  return `
    <div class="bd-energy">
      <div><span><b>◆ ${n(b.energy)}/${MAX_ENERGY}</b><small>${state()}</small></span>${meter(b.energy / MAX_ENERGY)}</div>
      ${sound}${auto}
    </div>
    <div class="bd-powers">${powers.join('')}</div>
    ${u.auto ? '' : `<p class="bd-focus">${t(`Concentration +${FOCUS} % · `, `Focus +${FOCUS}% · `)}${laneName(u.lane)}</p>`}
  `;
}

function crew(phone: Phone, b: LiveBreach): string {
  const host = player(phone, b.host)?.name ?? '';
  const rows = b.units.map((u) => {
    // Damage and lane mean something only at the wall, so until then the time of arrival takes
    // their place.
    const state = u.arrived ? `${n(u.damage)} · ${laneName(u.lane)}` : until(phone, u.eta);
    const face = u.heroes[0] ? unspoken(art(u.heroes[0])) : '';
    // Name and colour belong to other commanders and go straight into the markup, hence the
    // escaping.
    const name = `${face}<b style="--of:${esc(u.color)}">${esc(u.name)}${u.bot ? t(' · IA', ' · AI') : ''}</b>`;
    return row(name, state);
  });
  return `<div class="bd-crew">
    ${tiny(`${tierName(b.tier)} · ${t('QG de ', 'HQ · ')}${esc(host)}`)}
    ${rows.join('')}
  </div>`;
}

/** The host may still call for a computer ally. */
function canInvite({ v, m }: Phone, b: LiveBreach): boolean {
  // Follows the rules for `breachBot`: only the host, and a single computer ally for each breach.
  if (b.host !== m.id || b.wave >= WAVES || b.units.some(({ bot }) => bot)) return false;
  // A computer commander can join only through the alliance, so a host without one gets no button.
  return Boolean(m.alliance) && v.players.some(({ bot, alliance }) => bot && alliance === m.alliance);
}

/** `over`: without its buttons, whose place stays. */
function stage(phone: Phone, b: LiveBreach, over = ''): string {
  // Looks in the breach it was given and not in the live one, which no longer exists while the end
  // is playing.
  const u = b.units.find(({ id }) => id === phone.m.id);
  const invite = canInvite(phone, b)
    ? control(phone, 'bdBot', t('Demander une armée IA', 'Request an AI army'), { id: b.id, look: 'vr-wide' })
    : '';
  return `<div class="vr-fight live ev-live bd-live${over}">
    ${head(b)}
    ${field(phone, b, u)}
    <div class="bd-controls">
      ${u ? controls(phone, b, u) : tiny(t('Aperçu de la défense', 'Defense preview'))}
      ${crew(phone, b)}
      ${invite}
      ${button('bdMap', t('Voir sur la carte', 'Show on map'), { id: b.tile, look: 'vr-wide' })}
    </div>
  </div>`;
}

// What it brought.

function result({ won, tier, completed, damage, skipped, first, loot }: DefenseResult, news = false): string {
  const word = won ? t('Victoire', 'Victory') : t('Fin de défense', 'Defense ended');
  const waves = `${completed}/${WAVES}`;
  // Prizes of zero, or missing because no damage was dealt, get no row.
  const prizes = LOOT.filter(([key]) => loot[key]).map(([key, sign, text]) =>
    row(`${icon(sign)} ${t(...text)}`, `<b>+${n(loot[key])}</b>`),
  );
  // Fresh news gets the large banner and a bar of waves; older entries get a single heading row
  // instead.
  const banner = news ? verdict({ won, word, before: `<small>${tierName(tier)} · ${waves}</small>` }) : '';
  // `skipped` counts the waves missed: 4 of them read as having joined on wave 5.
  return `${banner}<section class="vr-panel bd-result${won ? ' won' : ''}">
    ${news ? meter(completed / WAVES) : row(`<b>${tierName(tier)} · ${word}</b>`, `<b>${waves}</b>`)}
    ${row(t('Tes dégâts', 'Your damage'), n(damage))}
    ${skipped ? tiny(`${t('Arrivée à la vague ', 'Joined on wave ')}${skipped + 1}`) : ''}
    ${first ? tiny(t('Première victoire', 'First victory')) : ''}
    ${prizes.length ? `<div class="bd-loot">${prizes.join('')}</div>` : ''}
  </section>`;
}

const invitation = () => `<section class="vr-banner bd-banner">
  ${crop('breach', GATES, [1, 1])}
  <div><b>${t('Tiens le rempart', 'Hold the wall')}</b><small>${t(`${WAVES} vagues · Solo ou alliance`, `${WAVES} waves · Solo or alliance`)}</small></div>
</section>`;

/**
 * Whoever has held the wall to its end sees that before he reads of it: the page plays on for a moment. Calm pages show the
 * result at once.
 */
function ending(phone: Phone): Ending | null {
  // Compares the breach remembered from the previous rendering with the present one. When a breach
  // of one's own has vanished and a result has arrived since, its end is prepared and played for
  // END.lasts seconds. Later calls return that same end until it has run out.
  const { m, v } = phone;
  const choice = phone.chosen.breach;
  const b = live(phone);
  // Has to be taken before the next line replaces it with the present state.
  const { watched } = choice;
  choice.watched = (own(phone) && b) ?? null;
  // A breach that runs takes precedence over an end still playing.
  if (b) choice.end = null;
  else if (watched && v.time - watched.time < END.stale && !isCalm()) {
    // The newest result must not be older than the last sight of the breach, or an earlier defence
    // would be shown as this one's outcome.
    const [result] = m.breach.record.history;
    // Whoever has recalled his army gets none.
    if (result && result.at >= watched.time) {
      // Starts on the same clock by which the canvas is animated, since the drawing subtracts one
      // from the other.
      choice.end = { ending: endingOf(watched, result), since: performance.now() };
      // Nothing else is sure to render the page when the end has run out, so it calls for that
      // itself and the result can appear.
      setTimeout(() => phone.render(), 1000 * END.lasts);
      scrollTop(phone);
      // What it brought is told by the result.
      phone.pressed.at = -Infinity;
    }
  }
  // Decides by the clock and not by the timer, so any rendering after that moment clears the end.
  if (choice.end && performance.now() - choice.end.since >= 1000 * END.lasts) choice.end = null;
  return choice.end && choice.end.ending;
}

function home(phone: Phone): string {
  const { m, v } = phone;
  // Runs on every rendering, even when it returns nothing, because it also remembers the breach
  // for the next time.
  const end = ending(phone);
  if (end) return stage(phone, end.b, ` over${end.won ? '' : ' lost'}${end.broken ? ' broken' : ''}`);
  const b = live(phone);
  const { history } = m.breach.record;
  // Either 0 or 1, and used to cut the history in two: a result younger than 90 seconds goes above
  // the choice of an army, all others below it, and none appears twice.
  const news = !b && history[0] && v.time - history[0].at < NEWS ? 1 : 0;
  return [
    b ? stage(phone, b) : invitation(),
    ...history.slice(0, news).map((entry) => result(entry, true)),
    own(phone) ? '' : deployment(phone),
    go('bdHelp', t('Règles et pouvoirs', 'Rules and powers')),
    ...history.slice(news).map((entry) => result(entry)),
  ].join('');
}

/**
 * Focus, repair and freeze are filled in from the tables. The ten waves and the guardians on waves
 * 5 and 10 are written out, so these texts must be changed by hand along with the numbers.
 */
const help = () =>
  panel(`
    <h2>${t('Tiens dix vagues avec ton alliance', 'Hold ten waves with your alliance')}</h2>
    <p>${t(
      'Ouvre une brèche à ton QG ou rejoins celle de ton alliance avant la dixième vague. Chaque joueur envoie une armée. Les troupes reviennent sans pertes. Si l’hôte rappelle la sienne, la défense prend fin.',
      'Open a breach at your HQ or join your alliance’s before the tenth wave. Each player sends one army. Troops return without losses. If the host recalls theirs, the defense ends.',
    )}</p>
    <p>${t(
      `Touche une voie pour t’y concentrer : +${FOCUS} % de dégâts, mais des tirs faibles sur les côtés. Auto suit l’ennemi le plus proche du rempart.`,
      `Tap a lane to focus on it: +${FOCUS}% damage there, weak shots to the sides. Auto follows the enemy nearest the wall.`,
    )}</p>
    <p>${t(
      `Chaque ennemi vaincu recharge l’énergie partagée. Barrière protège ta voie, Réparer rend ${REPAIR} au rempart, Gel arrête les ennemis ${FREEZE} s, Onde frappe tous ceux de ta voie.`,
      `Every defeated enemy recharges the shared energy. Barrier shields your lane, Repair gives the wall ${REPAIR}, Freeze stops the enemies for ${FREEZE} s, Pulse strikes everyone in your lane.`,
    )}</p>
    <p>${t(
      'Des gardiens viennent aux vagues 5 et 10. Pour être récompensé, inflige des dégâts et reste jusqu’à la fin : les vagues comptent depuis ton arrivée. Défends les dix pour ouvrir la difficulté suivante.',
      'Guardians come on waves 5 and 10. To be rewarded, deal damage and stay until the end: waves count from your arrival. Defend all ten to unlock the next difficulty.',
    )}</p>
  `);

export const dialogs: Screens['dialogs'] = { bdHome: home, bdHelp: help };

export const fights: Screens['fights'] = { bdHome: () => pictures };

export const canvases: Screens['canvases'] = {
  // Own values come after the options and win over them. During the end `live` is undefined and
  // the picture is drawn from `end` alone.
  breach: (phone, canvas, options) =>
    drawBreach(canvas, live(phone), { ...options, me: phone.m.id, end: phone.chosen.breach.end }),
};

/** An order for the breach that the button names, while the link is up. */
const order =
  (send: (phone: Phone, id: string, what: string) => void): Tap =>
  (phone, key) => {
    // The key `bd7|2` becomes breach `bd7` and lane 2; a plain key, such as the tier, leaves the
    // second part empty.
    const [id = '', what = ''] = key.split('|');
    if (!unavailable(phone)) send(phone, id, what);
  };

/**
 * Picking tier, army or share only changes the local choice. What goes through `order` is dropped
 * while the link is down.
 */
export const taps: Screens['taps'] = {
  bdTier(phone, id) {
    phone.chosen.breach.tier = Number(id);
  },
  bdArmy(phone, id) {
    phone.chosen.breach.army = Number(id);
  },
  bdShare(phone, id) {
    phone.chosen.breach.share = Number(id);
  },
  bdStart: order((phone, tier) => {
    // The count is worked out at the tap, from the troops available then, and not read from the
    // markup.
    phone.send({ type: 'breachStart', tier: Number(tier), army: phone.chosen.breach.army, count: troops(phone) });
    scrollTop(phone);
  }),
  bdJoin: order((phone, id) => {
    phone.send({ type: 'breachJoin', id, army: phone.chosen.breach.army, count: troops(phone) });
    scrollTop(phone);
  }),
  bdLane: order((phone, id, lane) => phone.send({ type: 'breachLane', id, lane: Number(lane) })),
  bdPower: order((phone, id, kind) => phone.send({ type: 'breachPower', id, kind: kind as BreachPower })),
  bdAuto: order((phone, id) => phone.send({ type: 'breachAuto', id })),
  bdBot: order((phone, id) => phone.send({ type: 'breachBot', id })),
  // Only moves the view, so it works without the link too.
  bdMap: (phone, sector) => locateSector(phone, Number(sector)),
};
