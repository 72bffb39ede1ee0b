/** The members of an alliance: charter, requests, ranks. */
import { hqArt } from '../../shared/drawing/map-sprites.ts';
import { dateTime, esc, grouped, picture } from '../kit/markup.ts';
import {
  attributes,
  box,
  check,
  choice,
  field,
  fold,
  form,
  hidden,
  item,
  list,
  note,
  options,
  order,
  submit,
  text,
} from '../kit/pieces.ts';
import type { AllianceDetail, AllianceMember, Charter, SocialState } from '../snapshot.ts';
import { card, commander, muted, ways } from './markup.ts';
import { ABSENCE_DAYS, MOST_MEMBERS } from './rules.ts';

/** Levels of the headquarters of all cities, by player. */
export type Towns = ReadonlyMap<number, number>;

/**
 * Gives two neighbours without a common wrapper: the column with charter, requests and departure,
 * then the roll of members. `towns` is only handed through to the roll, for the pictures.
 */
export function people(social: SocialState, a: AllianceDetail, player: number, towns: Towns): string {
  const { rank, settings, requests, successionBlock } = a;
  // Requests run in both directions. An application can be admitted, while an invitation that was
  // sent can only wait or be withdrawn, and one order removes either. The `player` of a request is
  // renamed because that name already means the viewer.
  const waiting = requests.map(({ player: id, name, kind }) =>
    item(
      'sg-line',
      text('', `<b>${esc(name)}</b>`),
      ways(
        kind === 'apply'
          ? order('social.accept', { id }, 'Admettre', 'btn blue', { about: name })
          : muted('Invitation envoyée'),
        order('social.reject', { id }, 'Retirer', 'btn', { about: name }),
      ),
    ),
  );
  // Rank decides what appears: the charter for rank 5, the invitation from the `manage` threshold
  // upwards, the claim to succession for everybody below 5. `+` binds tighter than `&&`, so button
  // and reason appear or vanish together. A text in `successionBlock` disables the button and is
  // shown as the reason; an empty one does neither.
  return (
    box(
      'sg-column',
      card(
        'alliance',
        'Charte et recrutement',
        rank === 5 && charter(settings),
        rank >= settings.manage && form('social.invite', 'form', commander(), submit('Inviter')),
        list('sg-lines', waiting),
        rank < 5 &&
          order('social.succeed', {}, `Revendiquer la succession après ${ABSENCE_DAYS} jours d’absence`, 'btn', {
            disabled: !!successionBlock,
          }) + (successionBlock && note(esc(successionBlock))),
      ),
      fold(
        'leave',
        'Quitter l’alliance',
        'card flat',
        box(
          'fields',
          text(
            '',
            'Attente d’une heure avant de rejoindre une alliance. Le commandement passe au prochain membre. Sans membre restant, l’alliance perd ses terres et son trésor.',
          ),
          order('social.leave', {}, 'Confirmer mon départ', 'btn red'),
        ),
      ),
    ) + roll(social, a, player, towns)
  );
}

/**
 * The keys are the numbers that are compared as ranks elsewhere. Whole-number keys are listed in
 * ascending order, so the selects run from R1 to R5, even where `command` replaces the last label.
 */
const RANKS = { 1: 'R1', 2: 'R2', 3: 'R3', 4: 'R4', 5: 'R5' };

/**
 * The form sends all of its fields together, so those with a saved value start from it, except for
 * the colour. The three thresholds are minimum ranks: with `manage` at 3, ranks 3 to 5 may
 * recruit.
 */
function charter({ tag, badge, description, welcome, closed, manage, spend, plan }: Charter): string {
  // Unlike `named`, these fields aren't required, so a text can be emptied.
  const words = (label: string, name: string, maxlength: number, value: string): string =>
    field(label, name, { maxlength, value, autocomplete: 'off' });
  // The colour starts empty whatever was saved before. The browser doesn't check a pattern on an
  // empty field, so it can stay blank; otherwise it takes a hash and six hexadecimal digits, which
  // makes the 7 characters: `#7dbbac` passes, `7dbbac` doesn't.
  return form(
    'social.profile',
    'fields',
    box('two', words('Sigle', 'tag', 6, tag), words('Emblème ou émoji', 'badge', 8, badge)),
    words('Présentation publique', 'description', 180, description),
    words('Bienvenue et annonce interne', 'welcome', 240, welcome),
    field('Couleur territoriale (facultative)', 'color', {
      maxlength: 7,
      value: '',
      autocomplete: 'off',
      placeholder: '#7dbbac',
      pattern: '#[0-9a-fA-F]{6}',
    }),
    check('Admission sur demande', 'closed', closed),
    box(
      'sg-thresholds',
      choice('Recrutement et diplomatie', 'manage', RANKS, manage),
      choice('Trésorerie', 'spend', RANKS, spend),
      choice('Opérations', 'plan', RANKS, plan),
    ),
    submit('Enregistrer la charte'),
  );
}

function roll(social: SocialState, a: AllianceDetail, player: number, towns: Towns): string {
  const { members, rank } = a;
  const rows = members.map((member) => {
    const { id, name, points, seen } = member;
    // `||` covers a player without an entry in `towns` as well as a level of 0: both get the
    // picture of level 1.
    return item(
      `sg-member with-art${id === player ? ' me' : ''}`,
      picture('capitals', 3, 3, hqArt(towns.get(id) || 1)),
      text(
        '',
        `<b>R${member.rank} · ${esc(name)}</b> · ${grouped(points)} points<small>nº ${id} · ${dateTime(seen)}</small>`,
      ),
      command(a, member, player),
    );
  });
  // The offer to recruit needs the highest rank and a free place, so it disappears once the roll
  // is full.
  return card(
    'troops',
    `Effectif · ${grouped(members.length)} / ${MOST_MEMBERS}`,
    rank === 5 && members.length < MOST_MEMBERS && recruiting(social, members),
    `<ul class="sg-roll">${rows.join('')}</ul>`,
  );
}

/**
 * Outside practice, the order asks for simulated players to fill up. In practice there is one
 * partner to add: as soon as a bot is among the members, advice replaces the button, and it
 * returns when that bot is excluded.
 */
function recruiting({ practice }: SocialState, members: AllianceMember[]): string {
  if (!practice) return order('social.fill', {}, 'Recruter des joueurs simulés disponibles');
  return members.some(({ bot }) => bot)
    ? text('', 'Ouvre Monde puis Alliés pour visiter la base du partenaire simulé. Il ne lit pas les messages.')
    : text('', 'Tu testes seul ? Ajoute un partenaire simulé pour visiter sa cité. Tu peux l’exclure ensuite.') +
        order('practiceAlly', {}, 'Ajouter un allié simulé');
}

/** What the viewer may do with another member. */
function command({ rank, settings }: AllianceDetail, member: AllianceMember, player: number): string {
  const { id, name, bot } = member;
  // Nobody gets commands on their own row; leaving has its own fold in `people`.
  if (id === player) return '';
  // Takes rank 5 out for simulated players, who are offered R1 to R4 only and so can't be handed
  // the command.
  const { 5: _, ...lower } = RANKS;
  // For a real player, choosing 5 hands over the command, so that option says so instead of just
  // naming the rank.
  const ranks: Record<string, string> = bot ? lower : { ...RANKS, 5: 'R5 · transférer le commandement' };
  const select = attributes({ name: 'rank', 'aria-label': `Nouveau rang de ${name}` });
  const promote =
    rank === 5 &&
    form(
      'social.rank',
      '',
      hidden('id', id),
      `<select${select}>${options(ranks, member.rank)}</select>`,
      submit('Appliquer', 'btn', { about: name }),
    );
  // Both conditions count, and the second is strict: with `manage` at 3, a member of rank 4 can
  // exclude one of rank 3 but not another of rank 4. The id in the key keeps the folds of
  // different members apart.
  const exclude =
    rank >= settings.manage &&
    rank > member.rank &&
    fold(`kick-${id}`, 'Exclusion', '', order('social.kick', { id }, `Exclure ${name}`, 'btn red'));
  // Without either right there is no box at all, rather than an empty one in the row.
  return promote || exclude ? box('sg-command', promote, exclude) : '';
}
