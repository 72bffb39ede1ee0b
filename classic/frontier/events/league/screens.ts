/*
 * Builds the league's home, friends and rules dialogs as markup and turns their taps into orders
 * or local choices. The chosen army and stage live in phone.chosen.league; taps write them, and
 * the next drawing reads them back through army and stageOf. Matches, invitations and ranks come
 * from phone.m.arena and change through orders, not here. The exported tables connect dialogs,
 * canvas, pictures and taps to the phone, while the fight itself is drawn by the fight and
 * playback modules.
 */
import { capitalized, inEnglish, spelled } from '../../../../shared/typography.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { player } from '../../phone/kit/board.ts';
import { icon } from '../../phone/kit/icons.ts';
import { button, go, panel, row, shortcuts, title } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { clock, esc, label, t } from '../../phone/kit/text.ts';
import { opponent } from './engine.ts';
import { challenged, division, fight, outcome, paint, taps as fightTaps, ticketText } from './fight-screens.ts';
import { prize } from './league.ts';
import { armies, meeting } from './lineup-screens.ts';
import { headings, watchRaid, watchTower, watchTrial } from './panel.ts';
import { playback } from './playback-screens.ts';
import type { ArenaMatch, Bout } from './records.ts';
import { picturesOf } from './renderer.ts';
import { ARCHIVED, DIVISION_STAGES, DIVISIONS, LATE, LIMIT, MANUAL, STAGES, TICKS_PER_SECOND } from './tables.ts';

const nameOf = (phone: Phone, id: string | null): string => esc(player(phone, id)?.name);

/** The player is neither in a match nor in an invitation. */
const isFree = ({ m }: Phone): boolean => !m.arena.live && !m.arena.invite;

/**
 * An army number with no team gives an empty list, which the callers read as a reason to disable
 * their buttons.
 */
const army = ({ chosen, m }: Phone) => m.arena.teams[chosen.league.army] ?? [];

/** The chosen stage, or the next one. */
const stageOf = ({ chosen, m }: Phone): number => Math.min(STAGES, m.league.cleared + 1, chosen.league.stage || STAGES);

/** The duel at the chosen stage. */
function stageDuel(phone: Phone): Bout {
  // stageOf takes the smallest of the last stage, the next uncleared one and the choice. With 4
  // cleared, a choice of 9 gives 5 and a choice of 3 stays 3; a choice of 0 sets no limit of its
  // own and also gives 5.
  const stage = stageOf(phone);
  return { stage, teams: [army(phone), opponent(stage, { heroes: HEROES })] };
}

// What is under way.

function challenge(phone: Phone): string {
  // A live match hides any invitation: its watch button is returned before the invitation is
  // looked at.
  const { live, invite } = phone.m.arena;
  if (live)
    return button('lgWatch', `▶ ${t('Voir le combat en cours', 'Watch live match')}`, { look: 'vr-go vr-wide' });
  if (!invite) return '';
  const left = `<time>${clock(invite.end - phone.v.time)}</time>`;
  const received = invite.to === phone.m.id;
  const heading = received ? t('Défi reçu', 'Incoming challenge') : t('Défi envoyé', 'Challenge sent');
  // Refusing a received challenge and cancelling a sent one are the same action with the same id;
  // only the wording differs.
  const decline = button('lgDecline', received ? t('Refuser', 'Decline') : t('Annuler', 'Cancel'), {
    id: invite.id,
    look: 'vr-wide',
    disabled: unavailable(phone),
  });
  // Called only for the player who was challenged. It brings its own army picker because home and
  // friends hide theirs while an invitation is open.
  const answer = () => `
    ${armies(phone, 'lgArmy', phone.chosen.league.army)}
    ${control(phone, 'lgAccept', `${t('Accepter', 'Accept')} · ${left}`, { id: invite.id, disabled: !army(phone).length })}
  `;
  return panel(`
    ${title(heading, nameOf(phone, received ? invite.from : invite.to))}
    ${received ? answer() : row(t('Temps restant', 'Time left'), `<span class="vr-gold">${left}</span>`)}
    ${decline}
  `);
}

// Home.

function reward(phone: Phone, stage: number): string {
  if (stage <= phone.m.league.cleared) return t('Prime déjà reçue', 'First win already rewarded');
  const { cores, tickets } = prize(stage);
  return `${t('Première victoire · ', 'First win · ')}<b>◆&nbsp;${cores} · ${ticketText(tickets)}</b>`;
}

function stages(phone: Phone, stage: number): string {
  const { cleared } = phone.m.league;
  // Divisions count from 0, so stage 30 is in division 5 and its row runs from 5 × 5 + 1 = 26 to
  // 30.
  const first = division(stage) * DIVISION_STAGES + 1;
  const last = first + DIVISION_STAGES - 1;
  // The arrows are ordinary stage buttons: back selects the last stage of the previous division,
  // forward the first of the next. Forward opens once this whole division is cleared, which makes
  // its target exactly the next stage allowed.
  const step = (id: number, sign: string, spoken: string, disabled: boolean) =>
    button('lgStage', sign, { id, spoken, disabled, look: 'lg-step' });
  const one = (i: number) =>
    button('lgStage', `${i <= cleared ? '✓ ' : ''}${i}`, {
      id: i,
      pressed: i === stage,
      disabled: i > cleared + 1,
      look: i % DIVISION_STAGES ? '' : 'boss',
    });
  return `<div class="lg-stages">
    ${step(first - 1, '‹', t('Division précédente', 'Previous division'), first === 1)}
    ${Array.from({ length: DIVISION_STAGES }, (_, i) => one(first + i)).join('')}
    ${step(last + 1, '›', t('Division suivante', 'Next division'), last === STAGES || cleared < last)}
  </div>`;
}

function replays(phone: Phone): string {
  const { archive } = phone.m.arena;
  const one = (g: ArenaMatch) => {
    // The player's place in ids, 0 or 1, also indexes names, so 1 - side is the rival. If that
    // name is empty, the division and stage are shown in its place.
    const side = g.ids.indexOf(phone.m.id);
    const rival = g.laurel
      ? `Double · ${label(HEROES[g.laurel.id])}`
      : esc(g.names[1 - side]) || `${label(DIVISIONS[division(g.stage)])} · ${g.stage}`;
    // end is counted in ticks while clock takes seconds, hence the division.
    const length = clock(g.end! / TICKS_PER_SECOND);
    // Winner 2 means that neither side won, so it must be tested before the comparison with side;
    // otherwise a draw would be coloured as a loss.
    const mood = g.winner === 2 ? '' : g.winner === side ? 'vr-good' : 'vr-low';
    const text = `<span class="vr-flex"><b class="${mood}">${outcome(g, side)}</b> · ${rival}</span><small>▶ ${t('Revoir', 'Replay')} · ${length}</small>`;
    return button('lgReplay', text, { id: g.id, look: 'vr-wide vr-open' });
  };
  return archive.length
    ? `<h3>${t(`${capitalized(spelled(ARCHIVED))} derniers combats`, `Last ${inEnglish(ARCHIVED)} matches`)}</h3>${shortcuts(archive.map(one).join(''))}`
    : '';
}

function home(phone: Phone): string {
  const stage = stageOf(phone);
  const bout = stageDuel(phone);
  const text = `<b>${label(DIVISIONS[division(stage)])} · ${stage} / ${STAGES}</b><span>${reward(phone, stage)}</span>`;
  // Drawn only when the player is free. The button carries the stage shown above it, and an empty
  // army disables it.
  const enter = () => `
    <div class="vr-sticky">${control(phone, 'lgStart', t('Entrer dans l’arène', 'Enter arena'), { id: stage, disabled: !bout.teams[0].length })}</div>
    <p class="vr-tiny">${t(
      'Aucune perte. Tes héros peuvent aussi participer pendant une marche.',
      'No losses. Even deployed heroes can compete.',
    )}</p>
  `;
  // Left out during an invitation, where challenge already shows a picker to the player who must
  // answer, so the two do not appear together.
  const choice = isFree(phone) ? armies(phone, 'lgArmy', phone.chosen.league.army) : '';
  const { lgFriends, lgRules } = headings(phone);
  return `
    ${challenge(phone)}
    ${meeting(bout, text)}
    ${panel(stages(phone, stage) + choice)}
    ${isFree(phone) ? enter() : ''}
    ${shortcuts(go('lgFriends', lgFriends) + go('lgRules', lgRules))}
    ${replays(phone)}
  `;
}

// Friendly matches.

function friends(phone: Phone): string {
  const { ranks } = phone.m.arena;
  // Closes every invite button at once when the player is engaged, has an empty army or cannot
  // send orders; busy and away then close single rows.
  const closed = !isFree(phone) || !army(phone).length || unavailable(phone);
  // The rank is the position in the list as received, with no sorting here. The player's own row
  // gets a star in place of the invite button.
  const line = ({ id, cleared, wins, losses, draws, busy, away }: (typeof ranks)[number], i: number) => {
    const me = id === phone.m.id;
    const text = busy ? t('Occupé', 'Busy') : away ? t('Absent', 'Away') : t('Défier', 'Challenge');
    const invite = button('lgInvite', text, { id, disabled: busy || away || closed, about: nameOf(phone, id) });
    const score = `<small>${cleared} / ${STAGES} · ${wins} / ${losses} / ${draws}</small>`;
    return `<div class="lg-rank${me ? ' me' : ''}"><span><b>#${i + 1} · ${nameOf(phone, id)}</b>${score}</span>${me ? '★' : invite}</div>`;
  };
  return `
    ${challenge(phone)}
    ${isFree(phone) ? panel(armies(phone, 'lgArmy', phone.chosen.league.army)) : ''}
    ${panel(`
      ${title(
        t(
          'Étapes terminées · Victoires / défaites / égalités entre joueurs',
          'Stages cleared · Player wins / losses / draws',
        ),
        t('Classement de la campagne', 'Campaign leaderboard'),
      )}
      <div class="vr-rows">${ranks.map(line).join('')}</div>
    `)}
    <p class="vr-tiny">${t(
      'Un défi attend une minute de jeu dans la boîte de l’autre joueur.',
      'A challenge waits one minute of game time in the other player’s inbox.',
    )}</p>
  `;
}

// Rules.

const RULES = [
  [
    'people',
    'Ton équipe',
    'Your team',
    'La ligue prend une copie de ta formation : niveaux, étoiles, équipement, compétences, maîtrise, voie et synergies. Les deux premiers héros protègent les autres.',
    'The league takes a copy of your formation: levels, stars, gear, skills, mastery, path and synergies. The first two heroes protect the rest.',
  ],
  [
    'sword',
    'Pendant le combat',
    'During the match',
    `Les attaques simples doivent d’abord briser la première ligne. Touche un adversaire pour le viser. Sans Auto, tu dépenses toi-même une jauge pleine : un pouvoir lancé à la main est ${MANUAL} % plus fort.`,
    `Basic attacks must break the front line first. Tap a rival to focus it. With Auto off you spend a full gauge yourself: powers cast by hand are ${MANUAL}% stronger.`,
  ],
  [
    'time',
    'Fin du combat',
    'How it ends',
    `Les dégâts augmentent après ${LATE / TICKS_PER_SECOND} s. À ${LIMIT / TICKS_PER_SECOND} s, le camp qui garde la plus grande part de sa vie gagne. Les défis amicaux ne donnent aucune ressource.`,
    `Damage rises after ${LATE / TICKS_PER_SECOND} s. At ${LIMIT / TICKS_PER_SECOND} s the side with the greater share of its health wins. Friendly matches give no resources.`,
  ],
] as const;

/**
 * RULES is built once and keeps both languages, so the choice is left to t at each drawing. Its
 * seconds and percentage come from the tables and follow a change made there.
 */
const rules = (): string =>
  RULES.map(([sign, fr, en, textFr, textEn]) =>
    panel(`<h3>${icon(sign)}${t(fr, en)}</h3><p>${t(textFr, textEn)}</p>`),
  ).join('');

export const dialogs: Screens['dialogs'] = {
  lgHome: home,
  // home is handed over as the view to fall back on when there is no match to show, for instance
  // when a requested one does not arrive in time.
  lgFight: (phone) => fight(phone, home),
  lgFriends: friends,
  lgRules: rules,
};

export const canvases: Screens['canvases'] = { league: paint };

/**
 * Keeps the same priority as challenge: the live match, then the invitation, and only then the
 * duel at the chosen stage.
 */
const nextDuel = (phone: Phone): Bout =>
  phone.m.arena.live ?? (phone.m.arena.invite ? challenged(phone) : stageDuel(phone));

export const fights: Screens['fights'] = {
  lgHome: (phone) => picturesOf(nextDuel(phone)),
  lgFriends: (phone) => picturesOf(phone.m.arena.live ?? challenged(phone)),
  lgFight(phone) {
    const show = playback(phone);
    // Playback can have nothing to show while a match is still awaited, and then no pictures are
    // asked for.
    return show ? picturesOf(show.game) : [];
  },
};

/**
 * The fight taps are spread first, so an entry below would win over one of the same name.
 */
export const taps: Screens['taps'] = {
  ...fightTaps,
  lgArmy(phone, id) {
    phone.chosen.league.army = Number(id);
  },
  lgStage(phone, id) {
    // Stored as given, without a range check; stageOf limits it each time it is read.
    phone.chosen.league.stage = Number(id);
    // The fight screen shows the league when there is no match.
    if (phone.dialog !== 'lgHome') openDialog(phone, 'lgHome');
  },
  lgInvite: (phone, id) => phone.send({ type: 'leagueInvite', id, army: phone.chosen.league.army }),
  lgDecline: (phone, id) => phone.send({ type: 'leagueDecline', id }),
  lgStart(phone, id) {
    // The duel is built from the current choices and passed on to watchTrial, because the fight
    // dialog opens right after the order, possibly before the match itself has arrived.
    const bout = stageDuel(phone);
    phone.send({ type: 'leagueStage', army: phone.chosen.league.army, stage: Number(id) });
    watchTrial(phone, bout);
  },
  lgAccept(phone, id) {
    // The army is read at the moment of accepting, so the picker inside the invitation panel
    // decides which team fights.
    phone.send({ type: 'leagueAccept', id, army: phone.chosen.league.army });
    watchTrial(phone);
  },
  lgSpire: (phone, id) => watchTower(phone, id),
  lgCargo: (phone, id) => watchRaid(phone, id),
};
