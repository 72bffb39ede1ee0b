/** The world council: what the governor proposes to everybody, and what everybody thinks of it. */
import { SECTORS } from '../ground/geometry.ts';
import { esc, grouped, scene } from '../kit/markup.ts';
import {
  attributes,
  box,
  field,
  fold,
  form,
  hidden,
  type Inside,
  kick,
  note,
  order,
  section,
  submit,
  text,
} from '../kit/pieces.ts';
import type { CouncilMotion, StateSnapshot } from '../snapshot.ts';
import { commander, number } from './markup.ts';
import { SUPPORT_HOURS, YIELD } from './rules.ts';

/** The palace on the sheet of the regions. */
const CAPITAL = 4;

/**
 * Both outcomes of `council` go through here, with or without a government, so the two share the
 * same classes.
 */
const card = (...inside: Inside[]): string => section('card sg-council', ...inside);

/** `selected` is the sector that a new objective begins with, or 0. */
export function council(s: StateSnapshot, selected = 0): string {
  // A missing `social` and a world without a governor end in the same card. Everything below this
  // branch may therefore count on `government`.
  const government = s.social?.government;
  if (!government) {
    return card(
      scene('regions', CAPITAL, 22),
      text('', 'Le chef de l’alliance qui détient la capitale peut proposer un objectif à tout le monde.'),
    );
  }
  // `cabinet` may be absent and becomes an empty list, because `map` and `some` run on it below. A
  // missing motion needs no default: it is tested where it is shown.
  const { banner, name, governor, cabinet = [], motion } = government;
  const governs = governor === s.player?.id;
  // Leaving an office is an appointment too: the player's own id goes out with the role `retirer`,
  // the same action that the governor's form sends. `s.player!` holds there because the name of an
  // office has just matched the player's name. The governor is recognised by id instead, and
  // `governs` opens both folds.
  return card(
    kick(`Conseil mondial · ${banner}`),
    `<h2>Gouverneur · ${esc(name)}</h2>`,
    motion ? proposal(s, motion) : text('', 'Aucune proposition visible.'),
    text('', cabinet.map((office) => `${esc(office.name)} · ${esc(office.role)}`).join(' / ')),
    cabinet.some((office) => office.name === s.player?.name) &&
      order('social.appoint', { target: `${s.player!.id}`, role: 'retirer' }, 'Quitter ma fonction'),
    governs && support(),
    note('Vote consultatif modifiable. Aucun transfert de ressources ou avantage de combat.'),
    governs && propose(selected),
  );
}

/**
 * Only `yes` and `total` arrive, so the votes against are the difference: 7 of 10 gives 7 for and
 * 3 against. The hidden `time` is the one field of the form that tells which motion the vote
 * belongs to.
 */
function proposal(s: StateSnapshot, { sector, notice, yes, total, mine, time }: CouncilMotion): string {
  // Sectors count from 1 and the array from 0, so sector 4 reads entry 3. Where the list or the
  // entry is missing, the number stands in for the name.
  const place = s.social?.territories?.[sector - 1]?.name ?? `Secteur ${sector}`;
  // `mine` has three states. Null must be tested first, or somebody who hasn't voted would read
  // that they are against.
  const own = mine === null ? 'Ton avis est attendu.' : `Ton vote est ${mine ? 'favorable' : 'défavorable'}.`;
  const vote = (value: 'yes' | 'no', label: string): string => {
    // With `mine` true the yes button is pressed, with false the no button. Null equals neither
    // comparison, so both stay unpressed.
    const state = { name: 'vote', value, 'aria-pressed': String(mine === (value === 'yes')) };
    // Without a `type` this button submits the form and sends its own value as `vote`. The button
    // that locates the target has `type="button"` for the opposite reason: it must not cast a
    // vote.
    return `<button class="btn"${attributes(state)}>${label}</button>`;
  };
  return [
    text('sg-motion', `<b>⚑ ${esc(place)}</b> · ${esc(notice)}`),
    text('', `${grouped(yes)} pour · ${grouped(total - yes)} contre · ${own}`),
    form(
      'social.vote',
      'sg-vote',
      hidden('time', time),
      vote('yes', 'Soutenir'),
      vote('no', 'Refuser'),
      `<button type="button" class="btn" data-locate="${sector}">Voir la cible</button>`,
    ),
  ].join('');
}

/**
 * One form both names and dismisses, depending on what is typed as the role. `typed` is declared
 * further down, which works because nothing calls this function while the module is still loading.
 */
const support = (): string =>
  fold(
    'cabinet',
    'Nominations et soutien',
    '',
    box(
      'fields',
      form('social.appoint', 'fields', commander(), typed('Fonction ou retirer', 'role', 32), submit('Mettre à jour')),
      order('social.boost', {}, `Production mondiale +${YIELD.support} points pendant ${SUPPORT_HOURS} h`),
    ),
  );

const typed = (label: string, name: string, maxlength: number): string =>
  field(label, name, { maxlength, value: '', autocomplete: 'off', required: true });

/**
 * A `selected` of 0 lies below the minimum of 1, so the browser holds the form back until a sector
 * up to `SECTORS` is entered.
 */
const propose = (selected: number): string =>
  fold(
    'objective',
    'Proposer un objectif mondial',
    '',
    box(
      'fields',
      text(
        '',
        'Une proposition par heure. Sa publication dans le chat mondial remplace le marqueur et remet les votes à zéro.',
      ),
      form(
        'social.objective',
        'fields',
        number('Numéro de secteur', 'sector', 1, SECTORS, selected),
        typed('Annonce publique', 'notice', 200),
        submit('Publier'),
      ),
    ),
  );
