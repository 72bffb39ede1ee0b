import type { Recruited } from '../../ground/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { MOST_STARS, own } from '../kit/display.ts';
import type { Shell } from '../kit/state.ts';

/** Recruiting with tickets: what a draw can bring, and what the last one brought. */
export interface DrawsScreen {
  odds(): string;
  reveal(): string;
  recruitButton(): string;
  drawButtons(): string;
}

const BATCH_TICKETS = 10;

/** One drawn hero; no shards for a new one. */
type Draw = Pick<Recruited, 'id' | 'shards'>;

/** The hero has shards that only the exchange can use. */
export const sparing = ({ m }: Shell, hero: string): boolean => m.stars[hero] === MOST_STARS && m.shards[hero] > 0;

export function drawsScreen(shell: Shell): DrawsScreen {
  const { t, n, control, button } = shell;

  const recruitButton = () =>
    control('recruit', `${t('Recruter', 'Recruit')} · ${shell.tickets(1)}`, shell.m.tickets < 1, '', 'vr-wide');

  const drawButtons = () => {
    const promise = `<small>SSR ${t('garanti', 'guaranteed')}</small>`;
    const ten = control(
      'recruitTen',
      `×10 · ${shell.tickets(BATCH_TICKETS)} ${promise}`,
      shell.m.tickets < BATCH_TICKETS,
      '',
      'vr-wide vr-blue',
    );
    return `<div class="vr-two">${recruitButton()}${ten}</div>`;
  };

  function odds(): string {
    return `
      ${shell.panel(`
        <h2>${t('Recrutement', 'Recruitment')}</h2>
        <p>${t(
          'Un billet gagné en jeu donne un tirage. Un doublon donne cinq fragments. Dix tirages en une fois garantissent au moins un SSR.',
          'One earned ticket buys a draw. Duplicates give five shards. A batch of ten guarantees at least one SSR.',
        )}</p>
        <p class="vr-odds"><b>R 55 %\u3000SR 35 %\u3000SSR 10 %</b></p>
        <p>${t(
          'Ces chances concernent un tirage ordinaire. Les héros à objectif entrent dans le tirage après leur recrutement gratuit.',
          'These are the odds of a regular draw. Objective heroes join the pool after you claim them for free.',
        )}</p>
        <p>${t(
          'Pour viser un héros déjà recruté, ouvre sa fiche. Deux billets donnent cinq fragments quand il en manque pour sa prochaine étoile.',
          'To target an owned hero, open their profile. Two tickets give five shards when you need shards for the next star.',
        )}</p>
        ${drawButtons()}
      `)}
      ${Object.keys(HEROES).some((hero) => sparing(shell, hero)) ? shell.screens.trade.exchangeLink() : ''}
      ${button('earnedList', t('Voir les héros à objectif', 'See objective heroes'), 'vr-wide')}
      ${shell.m.lastRecruit ? button('reveal', t('Dernier tirage', 'Last draw'), 'vr-wide') : ''}
    `;
  }

  const summary = ({ shards }: Draw) => (shards ? `+${n(shards)} ${t('fragments', 'shards')}` : t('Nouveau', 'New'));

  /** Ten draws: the best one first, then the rest. */
  function tenDraws(batch: Draw[], top: Draw): string {
    const fresh = batch.filter(({ shards }) => !shards).length;
    const featured = shell.panels.journeys.welcome(top.id, `SSR · ${summary(top)}`);
    const cards = batch
      .filter((draw) => draw !== top)
      .map((draw) =>
        button(
          'selectHero',
          `${shell.portrait(draw.id)}<b>${shell.label(own(HEROES, draw.id))}</b><small>${summary(draw)}</small>`,
          `vr-herocard ${shell.rarity(draw.id)}`,
          false,
          draw.id,
        ),
      );
    return `
      ${shell.title(t('Dix tirages', 'Ten draws'), `${t('Nouveaux héros', 'New heroes')} · ${fresh}`)}
      ${button('selectHero', featured, 'vr-featured', false, top.id)}
      <div class="vr-grid">${cards.join('')}</div>
    `;
  }

  function singleDraw(draw: Draw): string {
    const outcome = draw.shards ? summary(draw) : t('Nouveau héros', 'New hero');
    return `
      ${shell.panels.journeys.welcome(draw.id, `${shell.rarity(draw.id)} · ${outcome}`)}
      ${button('selectHero', t('Voir le héros', 'View hero'), 'vr-wide', false, draw.id)}
    `;
  }

  function reveal(): string {
    const last = shell.m.lastRecruit;
    if (!last) return '';
    const best = last.batch?.filter(({ id }) => shell.rarity(id) === 'SSR') ?? [];
    const top = best.find(({ shards }) => !shards) ?? best[0];
    return `
      ${last.batch && top ? tenDraws(last.batch, top) : singleDraw(last)}
      ${shell.row(t('Billets restants', 'Tickets left'), shell.tickets(shell.m.tickets))}
      ${drawButtons()}
    `;
  }

  return { odds, reveal, recruitButton, drawButtons };
}
