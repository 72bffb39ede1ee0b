/** The world council: what the governor proposes to everybody, and what everybody thinks of it. */
import { esc, grouped, scene } from '../kit/markup.ts';
import type { CouncilMotion, StateSnapshot } from '../snapshot.ts';
import { act, commanderField, field, fold, form, hidden, numberField } from './markup.ts';

const SECTORS = 500;
/** The palace on the sheet of the regions. */
const CAPITAL = 4;

/** `selected` is the sector that a new objective begins with, or 0. */
export function council(s: StateSnapshot, selected = 0): string {
  const government = s.social?.government;
  if (!government) {
    return `<section class="card sg-council">${scene('regions', CAPITAL, 22)}<p>Le chef de l’alliance qui détient la capitale peut proposer un objectif à tout le monde.</p></section>`;
  }
  const { banner, name, governor, cabinet = [], motion } = government;
  const governs = governor === s.player?.id;
  const offices = cabinet.map((office) => `${esc(office.name)} · ${esc(office.role)}`).join(' / ');
  return `<section class="card sg-council"><span class="kick">Conseil mondial · ${esc(banner)}</span><h2>Gouverneur · ${esc(name)}</h2>${
    motion ? proposal(s, motion) : '<p>Aucune proposition visible.</p>'
  }<p>${offices}</p>${governs ? support() : ''}<p class="muted">Vote consultatif modifiable. Aucun transfert de ressources ou avantage de combat.</p>${
    governs ? propose(selected) : ''
  }</section>`;
}

function proposal(s: StateSnapshot, { sector, notice, yes, total, mine, time }: CouncilMotion): string {
  const place = s.social?.territories?.[sector - 1]?.name ?? `Secteur ${sector}`;
  const own = mine === null ? 'Ton avis est attendu.' : `Ton vote est ${mine ? 'favorable' : 'défavorable'}.`;
  return `<p class="sg-motion"><b>⚑ ${esc(place)}</b> · ${esc(notice)}</p><p>${grouped(yes)} pour · ${grouped(total - yes)} contre · ${own}</p><form class="sg-vote" data-action="social.vote">${hidden('time', time)}<button class="btn" name="vote" value="yes" aria-pressed="${mine === true}">Soutenir</button><button class="btn" name="vote" value="no" aria-pressed="${mine === false}">Refuser</button><button type="button" class="btn" data-locate="${sector}">Voir la cible</button></form>`;
}

const support = (): string =>
  fold(
    'cabinet',
    'Nominations et soutien',
    `<div class="fields">${form('appoint', commanderField() + field('Fonction ou retirer', 'role', 32), 'Mettre à jour', 'fields')}${act('boost', '', 'Production mondiale +5 points pendant 6 h')}</div>`,
  );

const propose = (selected: number): string =>
  fold(
    'objective',
    'Proposer un objectif mondial',
    `<div class="fields"><p>Une proposition par heure. Sa publication dans le chat mondial remplace le marqueur et remet les votes à zéro.</p>${form(
      'objective',
      numberField('Numéro de secteur', 'sector', 1, SECTORS, selected) + field('Annonce publique', 'notice', 200),
      'Publier',
      'fields',
    )}</div>`,
  );
