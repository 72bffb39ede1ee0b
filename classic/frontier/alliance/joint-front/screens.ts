/*
 * Builds the markup for a two-sector alliance offensive: a map link, a card for the running pair
 * or its latest result, and a list of recent results. The drawing functions return strings, and an
 * empty string means there is nothing to draw. Buttons carry an action name and often an id; the
 * taps table at the end handles the jf actions by reading the pair again, because it may have
 * changed since the markup was drawn. Which result is unfolded, and whether older ones show, is
 * kept in phone.chosen.jointFront: taps change it and the cards read it.
 */
import './panel.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { tileOf } from '../../ground/lookups.ts';
import { track } from '../../phone/kit/navigation.ts';
import { teams } from '../../phone/kit/armies.ts';
import { coords, player, until } from '../../phone/kit/board.ts';
import { button, row, tiny } from '../../phone/kit/markup.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { esc, n, t } from '../../phone/kit/text.ts';
import { planAttack } from '../../phone/war/mission.ts';
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { ownWar } from '../../territory/hub/panel.ts';
import { cover, landmark, sceneCard, sectorButton } from '../../territory/hub/pieces.ts';
import { cityName, isOurs } from '../../territory/hub/state.ts';
import { PLAN_CAPTURES } from '../../territory/season/tables.ts';
import { current, type Invitation, isOpen, lastResult, type Result, results } from './panel.ts';
import type { JointLeg } from './rules.ts';

/**
 * French comes first, the argument order of t, so an entry can be spread straight into that call.
 */
type Texts = readonly [fr: string, en: string];

/**
 * Keyed by the whole state union, so a state added to JointLeg does not compile until it has both
 * texts here.
 */
const STATES: Record<JointLeg['state'], Texts> = {
  moving: ['En opération', 'In action'],
  won: ['Prise réussie', 'Captured'],
  lost: ['Repli', 'Defeated'],
  withdrawn: ['Rappel', 'Recalled'],
};
/**
 * Suffixes for the state text, each bringing its own separator: a won leg that was cut off reads
 * "Captured · cut off". A linked leg adds nothing.
 */
const LINKS: Record<NonNullable<JointLeg['link']>, Texts> = {
  linked: ['', ''],
  cut: [' · isolée', ' · cut off'],
  outside: [' · hors du camp', ' · outside your side'],
};

const jointName = (): string => t('Offensive coordonnée', 'Joint offensive');
/**
 * The name is escaped here because callers put the result straight into markup. When nothing is
 * left of it, a dash keeps the line from looking broken.
 */
const commander = (phone: Phone, id: string): string => esc(player(phone, id)?.name) || '—';
const stateOf = ({ state }: JointLeg): string => t(...STATES[state]);
/**
 * The text goes into the button as it is, so callers must pass text that is already fit for
 * markup.
 */
const onward = (action: string, text: string, id: string | number): string =>
  button(action, `<span class="vr-flex">${text}</span> ›`, { id, look: 'vr-wide vr-open' });

/** A link on the map while an offensive runs. */
export function link(phone: Phone): string {
  const pair = current(phone);
  // The last result is fetched only when no pair runs. After the next check one of the two exists,
  // which is what lets news assert last when pair is missing.
  const last = pair ? undefined : lastResult(phone);
  if (!pair && !last) return '';
  // A result shows its score, such as 1/2. An open invitation shows the target and the time left;
  // once it has closed, the lead's sector stands there without a clock.
  const news = () => {
    if (!pair) return `${last!.held}/2`;
    return isOpen(phone, pair)
      ? `${coords(phone, pair.target)} · ${until(phone, pair.end)}`
      : coords(phone, pair.lead.tile);
  };
  return button('twOpen', `${jointName()} · ${news()} ›`, { id: 'map', look: 'jf-link' });
}

// The present pair.

const leg = (phone: Phone, tile: number, who: string, state: string): string =>
  button(
    'twTile',
    `${landmark(phone, tile)}<span><b>${coords(phone, tile)}</b><span>${who}</span><small>${state}</small></span>`,
    { id: tile, look: 'jf-leg' },
  );

const moving = (phone: Phone, move: JointLeg): string =>
  leg(phone, move.tile, commander(phone, move.id), stateOf(move));

/** Why the seat cannot march on the target now; empty when it can. */
function obstacle(phone: Phone, { target, parallel, lead }: Invitation): string {
  // The checks run from the most final reason to the most passing one, and the first that applies
  // is the only one shown.
  if (isOurs(phone, target)) return t('Ton camp possède déjà la case.', 'Your side already owns this sector.');
  // In a pair that is not parallel, the road to the target depends on the lead's capture. While
  // that march is under way, waiting is the useful advice; otherwise the general reasons are
  // listed.
  if (!phone.m.targets.includes(target)) {
    return !parallel && lead.state === 'moving'
      ? t('Attends la prise alliée pour ouvrir le passage.', 'Wait for the allied capture to open the road.')
      : t(
          'Case indisponible. Vérifie la liaison, les opérations et les trêves.',
          'Unavailable. Check links, other operations and truces.',
        );
  }
  // Both are needed: at least MIN_TROOPS available and at least one formation from teams.
  if (phone.m.available >= MIN_TROOPS && teams(phone).length) return '';
  return t(
    `Il faut une formation disponible et ${spelled(MIN_TROOPS)} troupes libres.`,
    `You need an available formation and ${inEnglish(MIN_TROOPS)} free troops.`,
  );
}

function invitation(phone: Phone, pair: Invitation): string {
  const { id, target } = pair;
  const name = coords(phone, target);
  // One value steers two things: a reason prints the warning and disables Prepare, while an empty
  // one does neither. Ignore stays independent of it.
  const reason = obstacle(phone, pair);
  return `
    <p>${t(
      `Prends ${name} pour ton camp. Tu choisis ta formation avant tout départ. Butin normal de tarrowen.`,
      `Take ${name} for your side. Choose a formation before dispatch. Normal tarrowen loot applies.`,
    )}</p>
    ${reason && `<p class="vr-low">${reason}</p>`}
    <div class="tw-actions">
      ${control(phone, 'jfPrepare', `${t('Préparer', 'Prepare')} ${name}`, { id, look: 'vr-go', disabled: !!reason })}
      ${control(phone, 'jfDismiss', t('Ignorer', 'Ignore'), { id, look: '' })}
    </div>
  `;
}

/** Where the pair leads: the war's objective, or the road to the city. */
function purpose(phone: Phone, goal: number): string {
  // Outside the seat's own war the button leads to the route towards the goal city. In a war it
  // opens the war view, with the capture count only while an advance plan is unfinished.
  if (!ownWar(phone)) return onward('twRoute', `${t('Itinéraire vers', 'Route to')} ${coords(phone, goal)}`, goal);
  const { plan } = phone.m.tarrowen;
  const text =
    plan?.id === 'advance' && !plan.done
      ? `${t('Objectif de guerre', 'War objective')} · ${plan.tiles.length}/${PLAN_CAPTURES}`
      : t('Suivre la guerre', 'Follow the war');
  return onward('twOpen', text, 'war');
}

/**
 * The lead's leg is drawn in any case. The second place holds the wing once there is one, and
 * until then the bare target with its defense. The invitation appears only while isOpen holds;
 * afterwards a hint about following the march replaces it.
 */
function active(phone: Phone, pair: Invitation): string {
  const { lead, wing, goal, target, regional, parallel } = pair;
  const open = isOpen(phone, pair);
  const line = () => {
    if (regional) return t('Étends le contrôle de la région en guerre.', 'Expand control in the disputed region.');
    return parallel
      ? t('Deux approches vers la même ville.', 'Two approaches to the same city.')
      : t('Prolonge la route ouverte par ton allié.', 'Extend the road your ally is opening.');
  };
  const defense = `${t('Défense', 'Defense')} ${n(tileOf(phone.v, target).power)}`;
  // The follow button is for the wing's own commander, and only while that march is still moving.
  const own = wing?.id === phone.m.id && wing.state === 'moving';
  return sceneCard(
    cover(
      'joint-front',
      `${jointName()} · ${open ? until(phone, pair.end) : t('Suivi', 'Tracking')}`,
      cityName(phone, goal),
      line(),
    ),
    `<div class="jf-legs">
      ${moving(phone, lead)}
      ${wing ? moving(phone, wing) : leg(phone, target, t('À prendre', 'To capture'), defense)}
    </div>`,
    open
      ? invitation(phone, pair)
      : tiny(t('Touche une case pour suivre la marche ou le combat.', 'Tap a sector to follow the march or battle.')),
    own ? button('jfTrack', t('Suivre ma formation', 'Follow my formation'), { look: 'vr-go vr-wide' }) : '',
    purpose(phone, goal),
  );
}

// What came of the last ones.

function endLeg(phone: Phone, move: JointLeg): string {
  const link = move.link ? t(...LINKS[move.link]) : '';
  return leg(phone, move.tile, commander(phone, move.id), stateOf(move) + link);
}

/**
 * Offers one next step towards the city. The order decides: a command front already on the goal
 * wins over a direct assault, and the route is the fallback when the goal is not among the
 * targets.
 */
function next(phone: Phone, goal: number): string {
  if (phone.m.command?.front?.tile === goal) {
    return onward('cpOpen', t('Voir les avant-postes', 'View outposts'), '');
  }
  return phone.m.targets.includes(goal)
    ? sectorButton(phone, goal, `${t('Préparer l’assaut', 'Prepare an assault')} · `)
    : onward('twJointRoute', `${t('Itinéraire actuel', 'Current route')} · ${coords(phone, goal)}`, goal);
}

function details(phone: Phone, { lead, wing, follow, before, after, goal, reached, open }: Result): string {
  // A missing leg, or one without points, counts as zero: 3 for the lead, 1 for the wing and no
  // follow-up give +4. A sum of zero drops the line below.
  const points = [lead, wing, follow].reduce((sum, move) => sum + (move?.warPoints ?? 0), 0);
  // Drawn only if both counts are numbers. Testing the type rather than the truth keeps a finish
  // of 0 visible, as in 2 → 0.
  const left = () =>
    row(
      t('Prises restantes au départ et à la fin', 'Captures left at start and finish'),
      `<b>${before} → ${after}</b>`,
    );
  // A linked city outranks an opened frontier, so open matters only when reached is false.
  const outcome = () => {
    if (reached) return t('Ville reliée à la fin de l’opération.', 'City linked at the end of the operation.');
    return open
      ? t('L’avance a ouvert la frontière de la ville.', 'The advance opened the city frontier.')
      : t(
          'La ville restait hors de portée à la fin de l’opération.',
          'The city was still out of reach when the operation ended.',
        );
  };
  return `
    <div class="jf-legs">${endLeg(phone, lead)}${wing ? endLeg(phone, wing) : ''}</div>
    ${typeof before === 'number' && typeof after === 'number' ? left() : ''}
    ${points ? `<p class="vr-good">+${n(points)} ${t('points de guerre sur les prises', 'war points from captures')}</p>` : ''}
    ${follow ? `<b>${t('Suite de l’avance', 'Follow-up advance')}</b>${endLeg(phone, follow)}` : ''}
    <p>${outcome()}</p>
    ${next(phone, goal)}
  `;
}

function resultCard(phone: Phone, result: Result): string {
  const { id, goal, held, follow } = result;
  // A single id is stored, so at most one result is unfolded at a time, across the card and the
  // history alike.
  const expanded = phone.chosen.jointFront.result === id;
  const linked = t('secteurs reliés à la fin', 'sectors linked at close');
  const face = `<span class="vr-flex">${jointName()} · ${cityName(phone, goal)}<br><small>${held}/2 ${linked}</small></span>`;
  // The state comes from follow, not from the argument, so this must be called only when a
  // follow-up exists, as the markup below does.
  const news = ({ id: who, tile }: JointLeg) =>
    `${commander(phone, who)} · ${coords(phone, tile)} · ${stateOf(follow!)}`;
  return `<section class="vr-panel tw-card jf-result">
    ${follow ? tiny(news(follow)) : ''}
    ${button('jfResult', `${face} <b>${expanded ? '−' : '+'}</b>`, { id, look: 'vr-wide vr-open', expanded })}
    ${expanded ? details(phone, result) : ''}
  </section>`;
}

/** The present offensive, or its result for a while. */
export function card(phone: Phone): string {
  const pair = current(phone);
  if (pair) return active(phone, pair);
  const last = lastResult(phone);
  return last ? resultCard(phone, last) : '';
}

/** Recent offensives in two legs. */
export function history(phone: Phone): string {
  // The first entry gets its own card and the rest wait behind a toggle that counts them: four
  // results give "Show previous · 3".
  const [newest, ...older] = results(phone);
  if (!newest) return '';
  const shown = phone.chosen.jointFront.older;
  const text = shown
    ? t('Masquer les précédentes', 'Hide previous')
    : `${t('Voir les précédentes', 'Show previous')} · ${older.length}`;
  return `
    <h3>${t('Offensives coordonnées récentes', 'Recent joint offensives')}</h3>
    ${resultCard(phone, newest)}
    ${older.length ? button('jfOlder', text, { look: 'vr-wide', expanded: shown }) : ''}
    ${shown ? older.map((result) => resultCard(phone, result)).join('') : ''}
  `;
}

/** The invitation of that id while a partner may join. */
function offer(phone: Phone, id: string): Invitation | null {
  // Both conditions matter: a button drawn for an earlier pair fails on the id, and one drawn
  // before the window closed fails on isOpen.
  const pair = current(phone);
  return pair?.id === id && isOpen(phone, pair) ? pair : null;
}

export const taps: Screens['taps'] = {
  jfPrepare(phone, id) {
    const pair = offer(phone, id);
    if (pair) planAttack(phone, pair.target);
  },
  // Dismissing sends an order, so besides a live offer it needs orders to be available at this
  // moment.
  jfDismiss(phone, id) {
    if (offer(phone, id) && !unavailable(phone)) phone.send({ type: 'jointDismiss', id });
  },
  // The wing is compared with the seat's own id again, so an outdated button cannot follow another
  // commander's army.
  jfTrack(phone) {
    const wing = current(phone)?.wing;
    if (wing?.id === phone.m.id) track(phone, wing.army);
  },
  jfResult(phone, id) {
    const choice = phone.chosen.jointFront;
    // Tapping the unfolded result clears the choice and folds it; tapping another one moves the
    // choice there.
    choice.result = choice.result === id ? '' : id;
  },
  jfOlder(phone) {
    phone.chosen.jointFront.older = !phone.chosen.jointFront.older;
  },
};
