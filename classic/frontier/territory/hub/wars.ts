/** Alliance wars: the side's own with its operation, declarations, the other wars and the rules. */
import * as embassy from '../../alliance/embassy/screens.ts';
import * as jointFront from '../../alliance/joint-front/screens.ts';
import type { PublicAlliance } from '../../engine/snapshots.ts';
import { alliance, coords, playerName, until } from '../../phone/kit/board.ts';
import { button, go, meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { caption, more, picture, rows } from '../../phone/kit/pieces.ts';
import { esc, label, n, t } from '../../phone/kit/text.ts';
import {
  PLAN_CAPTURES,
  PLAN_CORES,
  PLAN_HOLD,
  PLAN_MEMBERS,
  PLAN_POINTS,
  type PlanId,
  PLANS,
  PULSE_EVERY,
  TRUCE,
  WAR_FINAL,
  WAR_LENGTH,
  WAR_MUSTER,
} from '../season/tables.ts';
import type { PublicWar } from '../season/view.ts';
import type { WarPlan } from '../war/plans.ts';
import { CAPTURE, CONQUEST, CONTROL, FINAL_TIMES, REGIONAL, SHARE, SIEGE_HELD, SIEGE_WON } from '../war/tables.ts';
import { ownWar } from './panel.ts';
import { scene, sceneCard } from './pieces.ts';
import { mayLead, phaseLine, side, sideTitle, siteName } from './state.ts';

/**
 * Draws the alliance war screen as a string of cards: the side's own war, declarations, the other
 * wars and a folded timeline. The wars function joins them, and board serves both own and foreign
 * wars, adding the operation and participation parts only where the seat's side is fighting and
 * the war isn't a legacy one. Choosing an operation or a rival takes two steps: the first press is
 * read back from phone.chosen.hub, and only then does the control that gives the order appear.
 * Parts with nothing to show return an empty string, which vanishes in the join.
 */
const WAR_SCENE = 5;

/** Minutes of a war at which points begin, its final phase begins, and it ends. */
const BEGINS = WAR_MUSTER / 60;
/**
 * Counted back from the end, since WAR_FINAL is the length of the last phase and not its start. A
 * war of 1800 s with a final phase of 300 s would give minute 25.
 */
const FINAL = (WAR_LENGTH - WAR_FINAL) / 60;
const ENDS = WAR_LENGTH / 60;

const { victory } = SHARE;

type Side = PublicWar['sides'][number];

// The operation of the own side.

const rules = (id: PlanId): string =>
  ({
    advance: t(
      `Prenez ${PLAN_CAPTURES} secteurs différents dans la région disputée. Répartissez les prises entre les commandants.`,
      `Capture ${PLAN_CAPTURES} different sectors in the contested region. Split the captures between commanders.`,
    ),
    siege: t(
      'Gagnez un même siège offensif contre le camp adverse avec le nombre requis de commandants. Utilisez un rassemblement.',
      'Win one offensive siege against the rival side with the required commanders. Use a rally.',
    ),
    hold: t(
      `Inscrivez-vous puis gardez la ville disputée reliée à un QG pendant ${PLAN_HOLD} s sans interruption.`,
      `Sign up and keep the contested city connected to an HQ for ${PLAN_HOLD} uninterrupted seconds.`,
    ),
  })[id];

/**
 * The wording knows just two cases, one commander or two, so a need above 2 would require new text
 * here.
 */
const required = (need: number): string =>
  need === 1 ? t('1 commandant', '1 commander') : t('2 commandants distincts', '2 different commanders');

const reward = (): string =>
  `+${PLAN_POINTS}${t(
    ` points de guerre et ${PLAN_CORES} cristaux par participant.`,
    ` war points and ${PLAN_CORES} crystals per participant.`,
  )}`;

/**
 * The card itself only selects. The confirm control is built for the one card whose id is held in
 * phone.chosen.hub.operation, so selecting another card moves the confirmation there.
 */
function choice(phone: Phone, id: PlanId): string {
  const pending = phone.chosen.hub.operation === id;
  const face = caption(picture('war-works', PLANS[id].art), '', label(PLANS[id]), rules(id));
  const confirm = () => control(phone, 'twPlan', t('Confirmer pour cette guerre', 'Confirm for this war'), { id });
  return `<div class="tw-plan">
    ${button('twSelectPlan', face, { id, look: 'vr-launch', pressed: pending })}
    ${pending ? confirm() : ''}
  </div>`;
}

function choices(phone: Phone, war: PublicWar): string {
  // Selection closes for all operations once less than one full hold fits before the end of the
  // war; with exactly PLAN_HOLD seconds left it is still open. This comes before the check on
  // command, so members without a mandate also learn that the window is closed.
  if (war.end - phone.v.time < PLAN_HOLD) {
    return `<p class="vr-note">${t('Délai de sélection écoulé.', 'Selection window closed.')}</p>`;
  }
  if (!mayLead(phone)) {
    return `<p class="vr-note">${t(
      'Le commandement peut encore choisir une opération commune.',
      'Command can still choose a joint operation.',
    )}</p>`;
  }
  // The need is capped by the size of the alliance, so a commander alone in one is asked for 1 and
  // not for partners who don't exist.
  const members = phone.v.players.filter((who) => who.alliance === phone.m.alliance).length;
  const rule = t(
    'Une opération par guerre. Seules les actions après la mobilisation comptent.',
    'One operation per war. Only actions after muster count.',
  );
  // Holding needs a contested city, so that operation is dropped when the war has no front.
  const open = (Object.keys(PLANS) as PlanId[]).filter((id) => id !== 'hold' || war.front !== null);
  return `
    ${tiny(t('Choix du commandement', 'Command decision'))}
    <p>${rule} ${required(Math.min(PLAN_MEMBERS, members))} · ${reward()}</p>
    ${open.map((id) => choice(phone, id)).join('')}
  `;
}

const names = (phone: Phone, ids: readonly string[]): string =>
  ids.map((id) => playerName(phone, id)).join(', ') || '—';

/** What the operation has come to so far. */
function progress(phone: Phone, { id, tiles, since }: WarPlan): string {
  // A siege is a single event with no count to show, so it gets no meter.
  if (id === 'siege') return '';
  // A hold counts whole seconds since it began: since 100 at time 130.7 gives 30. While since is
  // null no hold is running and the count is 0.
  const [name, done, goal, unit] =
    id === 'hold'
      ? [t('Maintien', 'Hold'), since === null ? 0 : Math.floor(phone.v.time - since), PLAN_HOLD, ' s']
      : [t('Prises', 'Captures'), tiles.length, PLAN_CAPTURES, ''];
  // The count stops at the goal, so a hold that has run past it, or extra captures, can't push the
  // meter above 1.
  const count = Math.min(goal, done);
  return `${row(name, `<b>${count} / ${goal}${unit}</b>`)}<div class="time">${meter(count / goal)}</div>`;
}

function running(phone: Phone, plan: WarPlan): string {
  const { id, need, joined, members, done } = plan;
  const state = done ? t('Objectif atteint', 'Objective complete') : t('Opération en cours', 'Operation underway');
  // Wrapped in a function so that the control is built only if the last lines of the markup need
  // it: the operation is still open and the seat hasn't joined.
  const join = () => control(phone, 'twJoin', t('Je participe', 'Count me in'), { id });
  const rally = () => go('twAlliance', t('Organiser un rassemblement', 'Organize a rally'));
  return `
    ${caption(picture('war-works', PLANS[id].art), state, label(PLANS[id]), reward())}
    <p>${rules(id)}</p>
    ${done ? '' : progress(phone, plan)}
    ${rows(
      row(t('Effectif requis', 'Required'), `<b>${required(need)}</b>`),
      row(t('Volontaires', 'Volunteers'), `<b>${names(phone, joined)}</b>`),
      done || members.length ? row(t('Participants', 'Contributors'), `<b>${names(phone, members)}</b>`) : '',
    )}
    ${done || joined.includes(phone.m.id) ? '' : join()}
    ${!done && id === 'siege' ? rally() : ''}
  `;
}

function operation(phone: Phone, war: PublicWar): string {
  // The plan comes from the seat's own state and not from the war passed in, so this may only be
  // called for the war of the seat's side. The war itself is used just to offer choices while no
  // plan is set.
  const { plan } = phone.m.tarrowen;
  return `<div class="tw-part">${plan ? running(phone, plan) : choices(phone, war)}</div>`;
}

// The score board of a war.

function scores(phone: Phone, { sides: [a, b], legacy }: PublicWar): string {
  const head = (who: Side) =>
    `<div><b>${sideTitle(phone, who.id)}</b>${legacy ? '' : `<strong>${n(who.total)}</strong>`}</div>`;
  const heads = `<div class="tw-duel">${head(a)}<i>VS</i>${head(b)}</div>`;
  // Legacy wars show the two names alone, without totals, split bar or breakdown.
  if (legacy) return heads;
  const line = (name: string, key: 'land' | 'sieges' | 'control' | 'bonus') =>
    `<div><b>${n(a[key])}</b><span>${name}</span><b>${n(b[key])}</b></div>`;
  // The bar shows the first side's share: 30 against 10 gives 75%. While neither side has points,
  // the fallback of 50 avoids a division by zero and draws an even bar.
  const total = a.total + b.total;
  return `
    ${heads}
    <div class="tw-split"><i style="width:${total ? (100 * a.total) / total : 50}%"></i></div>
    ${tiny(t('Points de guerre', 'War points'))}
    <div class="tw-score">
      ${line(t('Prises', 'Captures'), 'land')}
      ${line(t('Sièges', 'Sieges'), 'sieges')}
      ${line(t('Contrôle', 'Control'), 'control')}
      ${line(t('Opération', 'Operation'), 'bonus')}
    </div>
  `;
}

/**
 * The next flag only changes the look: it makes this button the prominent one. The action and its
 * target city stay the same.
 */
function front(phone: Phone, { front: city }: PublicWar, next: boolean): string {
  if (city === null) return '';
  const name = siteName(phone, city);
  return `<div class="tw-part">
    ${row(`${tiny(t('Région disputée', 'Contested region'))}<b>${name}</b>`, `<b>${coords(phone, city)}</b>`)}
    ${button('twFront', `${t('Préparer la tarrowen', 'Plan the advance')} · ${name}`, { id: city, look: next ? 'vr-go vr-wide' : 'vr-wide' })}
    ${tiny(
      t(
        `Chaque prise dans la région vaut ${REGIONAL} points supplémentaires. Relie la ville pour gagner ${CONTROL.front} points supplémentaires toutes les ${PULSE_EVERY} s, puis ${FINAL_TIMES * CONTROL.front} en fin de guerre.`,
        `Each capture in this region earns ${REGIONAL} extra points. Link the city for ${CONTROL.front} extra points every ${PULSE_EVERY} s, rising to ${FINAL_TIMES * CONTROL.front} in the final phase.`,
      ),
    )}
  </div>`;
}

/**
 * Depends on the seat's id being in the active list of its own side, so the note explains how to
 * qualify until the id turns up there.
 */
const participation = (phone: Phone, own: Side): string =>
  own.active.includes(phone.m.id)
    ? `<p class="vr-good">✓ ${t('Ta participation est enregistrée.', 'Your participation is recorded.')}</p>`
    : `<p class="vr-note">${t(
        'Après la mobilisation, capture un secteur ou participe à un siège entre les deux camps pour recevoir une récompense.',
        'After the muster, capture a sector or take part in a siege between both sides to earn a reward.',
      )}</p>`;

function board(phone: Phone, war: PublicWar): string {
  // Undefined for a war between two other sides, which removes the operation and participation
  // parts below.
  const own = war.sides.find(({ id }) => id === side(phone));
  const ending = t('Fin dans ', 'Ends in ') + until(phone, war.end);
  const old = t(
    'Duel commencé avant la mise à jour. Les règles initiales restent en vigueur.',
    'This duel started before the update and keeps its original rules.',
  );
  return sceneCard(
    scene('regions', WAR_SCENE, t('Guerre d’alliance', 'Alliance war'), phaseLine(phone, war), ending),
    scores(phone, war),
    front(phone, war, !!own && !phone.chosen.hub.operation),
    own && !war.legacy ? operation(phone, war) + participation(phone, own) : '',
    war.legacy ? tiny(old) : '',
  );
}

// Declaring one.

function opponent(phone: Phone, { id, name, score, bot, war, truceUntil = 0 }: PublicAlliance): string {
  const { time } = phone.v;
  // The first non-empty reason wins: the embassy's, then a running war, then the cooldown. A
  // missing truceUntil counts as 0 and so never blocks once play time has started.
  const closed =
    embassy.why(phone, id) ||
    (war ? t('Déjà en guerre', 'At war') : '') ||
    (truceUntil > time ? t('Délai ', 'Cooldown ') + until(phone, truceUntil) : '');
  // One of three states: the reason it is closed, a challenge button, or the declaration with a
  // way to cancel. The closed test comes first, so a rival who was already selected loses the
  // declare control as soon as a reason appears.
  const answer = () => {
    if (closed) return tiny(closed);
    // The selection holds a single id, so challenging another alliance puts this card back to its
    // first state.
    if (phone.chosen.hub.rival !== id) {
      return button('twChallenge', `${t('Défier', 'Challenge')} ${esc(name)}`, { id, look: 'vr-wide' });
    }
    const declare = control(phone, 'twWar', t('Déclarer la guerre', 'Declare war'), { id, look: 'vr-danger' });
    return `${embassy.war(phone, id)}<div class="vr-two">${button('twCancel', t('Annuler', 'Cancel'))}${declare}</div>`;
  };
  return `<div class="tw-part">
    ${row(`<b>${esc(name)}</b>${bot ? ` · ${t('IA', 'AI')}` : ''}`, `<b>${n(score)} pts</b>`)}
    ${answer()}
  </div>`;
}

/**
 * The tests run from the most basic obstacle to the most temporary: no alliance, a war already
 * running, no right to declare, own cooldown, too little season left. Each returns at once, so the
 * list of opponents is built only when none of them applies.
 */
function declarations(phone: Phone): string {
  const { m, v } = phone;
  const own = alliance(phone, m.alliance);
  if (!own) {
    const text = t(
      'Crée ou rejoins une alliance pour participer aux guerres.',
      'Create or join an alliance to participate in wars.',
    );
    return sceneCard(
      scene('regions', WAR_SCENE, t('Guerre d’alliance', 'Alliance war'), text),
      button('twAlliance', t('Alliances', 'Alliances'), { look: 'vr-go vr-wide' }),
    );
  }
  // Nothing is drawn here during a war, as the alliance can't pick another opponent meanwhile.
  if (own.war) return '';
  // Being the leader is enough; other members need the declares right in their command.
  if (own.leader !== m.id && !m.command?.declares) {
    return panel(
      `<p>${t(
        'Une déclaration exige le chef ou un mandat de guerre du conseil.',
        'Only the leader or a council officer with a war mandate may declare war.',
      )}</p>`,
    );
  }
  const { truceUntil = 0 } = own;
  if (truceUntil > v.time) {
    return panel(
      row(t('Délai avant déclaration', 'Declaration cooldown'), `<b class="vr-gold">${until(phone, truceUntil)}</b>`),
    );
  }
  // A whole war has to fit in what is left of the season. With exactly WAR_LENGTH remaining,
  // declaring is still offered.
  if (v.left < WAR_LENGTH) {
    return panel(
      `<p>${t(`La saison se termine dans moins de ${ENDS} min.`, `Less than ${ENDS} min remain in this season.`)}</p>`,
    );
  }
  // Alliances that can't be challenged now stay in the list, and opponent shows the reason in
  // place of the button.
  const others = v.alliances.filter(({ id }) => id !== own.id);
  const list = others.map((entry) => opponent(phone, entry)).join('');
  return sceneCard(
    scene(
      'regions',
      WAR_SCENE,
      t('Guerre d’alliance', 'Alliance war'),
      t('Choisir un adversaire', 'Choose an opponent'),
    ),
    list || `<p>${t('Aucune autre alliance.', 'No other alliance.')}</p>`,
  );
}

/**
 * Most figures come from the tables and follow them when they change. Some wording is fixed,
 * though: "first minute" fits a WAR_MUSTER of 60, "double" fits a FINAL_TIMES of 2, and the 1
 * point per linked sector is written out. Change those rules and this text has to be edited by
 * hand.
 */
const timeline = (): string =>
  more(
    t('Déroulement', 'War timeline'),
    [
      t(
        `0–${BEGINS} min · Mobilisation. Organise tes armées. Les points de guerre commencent après cette minute.`,
        `0–${BEGINS} min · Muster armies. War scoring begins after this first minute.`,
      ),
      t(
        `${BEGINS}–${FINAL} min · Chaque nouveau secteur vaut ${CAPTURE} point, ou ${CONQUEST} pris à l’adversaire. Chaque QG adverse percé vaut ${SIEGE_WON} points. Défendre un QG vaut ${SIEGE_HELD} points. Chaque cible compte une fois par résultat.`,
        `${BEGINS}–${FINAL} min · Each new sector earns ${CAPTURE} point, or ${CONQUEST} if taken from the rival. Breach an enemy HQ for ${SIEGE_WON} or defend one for ${SIEGE_HELD}. Each target counts once per outcome.`,
      ),
      t(
        `Toutes les ${PULSE_EVERY} s, gagne 1 point par secteur relié (maximum ${CONTROL.land}), ${CONTROL.city} par ville reliée et ${CONTROL.capital} pour la capitale reliée. De ${FINAL} à ${ENDS} min, les villes et la capitale rapportent le double. Les prises et sièges comptent jusqu’à la fin.`,
        `Every ${PULSE_EVERY} s earn 1 per linked sector (up to ${CONTROL.land}), ${CONTROL.city} per linked city and ${CONTROL.capital} for the linked capital. From minute ${FINAL} to ${ENDS}, city and capital points double. Captures and sieges count until the end.`,
      ),
      t(
        'Dès la déclaration, les sièges contre le rival et les premières prises de ses secteurs doublent les points de saison correspondants.',
        'From declaration onward, sieges against the rival and first captures of rival sectors double their usual season points.',
      ),
      t(
        `Les participants gagnants se partagent ${victory.points} points de saison et reçoivent chacun ${victory.cores} cristaux et ${victory.tickets} billets. Les autres participants gagnent ${SHARE.cores} cristaux. Les déclarations sont ensuite bloquées ${TRUCE / 60} min. Les attaques restent possibles.`,
        `Winning participants share ${victory.points} season points and each get ${victory.cores} crystals and ${victory.tickets} tickets. Other participants earn ${SHARE.cores} crystals. Declarations then pause for ${TRUCE / 60} min. Attacks remain possible.`,
      ),
    ]
      .map((text) => `<p>${text}</p>`)
      .join(''),
  );

export function wars(phone: Phone): string {
  const own = ownWar(phone);
  // Compared by reference, so ownWar has to hand back the very object from this array; a copy
  // would make the own war appear twice. When there is no own war, the filter keeps them all.
  const others = phone.v.tarrowen.wars.filter((war) => war !== own);
  return [
    own ? board(phone, own) : '',
    jointFront.history(phone),
    declarations(phone),
    ...others.map((war) => board(phone, war)),
    timeline(),
  ].join('');
}
