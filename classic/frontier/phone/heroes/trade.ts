import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import { exchangeQuote } from '../../progression/hero-mastery/rules.ts';
import { MOST_STARS } from '../kit/display.ts';
import type { ExchangeQuote, Shell, Swap } from '../kit/state.ts';

/** The tavern’s shard exchange. */
export interface TradeScreen {
  tradeCard(): string;
  exchangeTitle(): string;
  /** A wide button to the exchange, with the hero who gives chosen already. */
  exchangeLink(hero?: string): string;
}

/** The quotes agree in every field. */
export const sameQuote = (a: ExchangeQuote, b: ExchangeQuote): boolean =>
  (Object.keys(a) as (keyof ExchangeQuote)[]).every((key) => a[key] === b[key]);

export function tradeScreen(shell: Shell): TradeScreen {
  const { t, n } = shell;

  const heading = () => t('Échange de fragments', 'Shard exchange');
  const shards = (count: number) => `${n(count)}${t(' frag.', ' shards')}`;
  /** Shards that the hero's next star takes; 0 at the last one. */
  const needed = (hero: string) => shell.m.starCosts[hero]?.shards ?? 0;
  const ids = Object.keys(HEROES);

  /** Heroes who no longer need their shards, and those who could use them. */
  const sources = () => ids.filter((id) => shell.m.stars[id] === MOST_STARS && shell.m.shards[id] >= 1);
  const targets = () => ids.filter((id) => shell.m.heroes[id] > 0 && shell.m.shards[id] < needed(id));

  const face = (hero: string, count: string) =>
    `<span class="vr-swapface">${shell.portrait(hero)}<b>${shell.label(HEROES[hero])}</b>${count}</span>`;

  function heroChoice(action: string, hero: string, picked: boolean, count: string): string {
    const label = `${shell.portrait(hero)}<b>${shell.label(HEROES[hero])}</b><small>${count}</small>`;
    return shell.button(action, label, 'vr-pickhero', false, hero, `aria-pressed="${picked}"`);
  }

  function preview(quote: ExchangeQuote): string {
    const gains: Record<string, string> = {
      sparks: `<span class="vr-swapface">${t('Éclats d’héritage', 'Heirloom sparks')}<b>×${n(quote.gain)}</b></span>`,
      minutes: `<span class="vr-swapface"><b>${n(quote.gain / 60)} min</b></span>`,
    };
    const gain = Object.hasOwn(gains, quote.target)
      ? gains[quote.target]
      : face(quote.target, `<span class="vr-good">+${shards(quote.gain)}</span>`);
    return `<div class="vr-swap">${face(quote.id, `<span>−${n(quote.cost)}</span>`)}<i>→</i>${gain}</div>`;
  }

  function review(check: ExchangeQuote): string {
    const { from, target, count } = shell.state.swap;
    const now = exchangeQuote(shell.m, from, target, count);
    const valid = !!now && sameQuote(now, check);
    const rest = `${shell.label(HEROES[check.id])} · ${n(check.stock - check.cost)}`;
    return shell.panel(`
      ${shell.title('★★★★★', t('Confirmer cet échange ?', 'Confirm this trade?'))}
      ${preview(check)}
      ${
        valid
          ? `<p>${t('Échange définitif. Fragments restants de ', 'This trade is final. Remaining shards for ')}${rest}</p>`
          : `<p class="vr-low">${t('Le stock a changé. Revois ton choix.', 'Stock changed. Review your trade.')}</p>`
      }
      ${shell.control('shConfirm', t('Confirmer l’échange', 'Confirm trade'), !valid)}
      ${shell.button('shCancel', t('Retour sans échanger', 'Back without trading'), 'vr-wide')}
    `);
  }

  const kinds = (): [Swap['kind'], string][] => [
    ['hero', t('Héros', 'Hero')],
    ['sparks', t('Héritage', 'Heirloom')],
    ['minutes', t('Temps', 'Time')],
  ];

  function explanation(kind: Swap['kind']): string {
    if (kind === 'hero') {
      return t(
        'Deux fragments donnent un fragment du héros choisi, jusqu’à sa prochaine étoile.',
        'Two shards buy one for the chosen hero, up to the next star.',
      );
    }
    if (kind === 'sparks') {
      const text = t(
        'Cinq fragments donnent un éclat pour améliorer un héritage.',
        'Five shards buy one spark for an heirloom upgrade.',
      );
      return `${text} · ${n(shell.m.heirlooms?.dust)}`;
    }
    const text = t(
      'Cinq fragments ajoutent trois minutes à ta réserve. Atelier requis.',
      'Five shards add three minutes to your reserve. Workshop required.',
    );
    return `${text} · ${shell.clock(shell.m.factory?.seconds ?? 0)}`;
  }

  function steps(count: number, max: number): string {
    const step = (id: string, text: string, disabled: boolean, name = '') =>
      shell.button('shCount', text, '', disabled, id, name && `aria-label="${name}"`);
    return `<div class="vr-steps vr-swapcount">
      ${step('down', '−', count <= 1, t('Réduire', 'Decrease'))}
      <b>×${n(count)}</b>
      ${step('up', '+', count >= max, t('Augmenter', 'Increase'))}
      ${step('max', `Max · ${n(max)}`, count === max)}
    </div>`;
  }

  /** Why nothing can be traded yet. */
  function obstacle({ from, kind, target }: Swap): string {
    if (!sources().includes(from)) return t('Choisis un héros cinq étoiles.', 'Choose a five-star hero.');
    if (kind === 'hero' && !targets().includes(target)) {
      return t('Choisis le héros à promouvoir.', 'Choose a hero to promote.');
    }
    return t('Vérifie les fragments et les conditions ci-dessus.', 'Check the shard count and requirements above.');
  }

  function targetGrid(chosen: string): string {
    const heroes = targets();
    if (!heroes.length) {
      return `<p>${t(
        'Tous tes héros ont assez de fragments pour la prochaine étoile.',
        'All owned heroes have enough shards for their next star.',
      )}</p>`;
    }
    const cards = heroes.map((id) =>
      heroChoice('shTarget', id, id === chosen, `${n(shell.m.shards[id])} / ${n(needed(id))}`),
    );
    return `<div class="vr-grid">${cards.join('')}</div>`;
  }

  function choice(): string {
    const { swap } = shell.state;
    const { from, target, kind, count } = swap;
    const unit = exchangeQuote(shell.m, from, target, 1);
    const quote = exchangeQuote(shell.m, from, target, count);
    const givers = sources().map((id) => heroChoice('shFrom', id, id === from, shards(shell.m.shards[id])));
    const tabs = kinds().map(([id, name]) =>
      shell.button('shKind', name, '', false, id, `aria-pressed="${id === kind}"`),
    );
    return shell.panel(`
      ${shell.title(t('Héros cinq étoiles', 'Five-star heroes'), heading())}
      <p>${t(
        'Choisis les fragments à dépenser. Tu peux aussi les garder pour le mentorat.',
        'Pick shards to spend. You can also save them for mentoring.',
      )}</p>
      <div class="vr-grid">${givers.join('')}</div>
      <div class="vr-tabs">${tabs.join('')}</div>
      <p>${explanation(kind)}</p>
      ${kind === 'hero' ? targetGrid(target) : ''}
      ${unit && unit.max > 1 ? steps(count, unit.max) : ''}
      ${quote ? preview(quote) : shell.tiny(obstacle(swap))}
      ${quote ? shell.control('shReview', t('Vérifier l’échange', 'Review trade')) : ''}
    `);
  }

  function empty(): string {
    return shell.panel(
      `<h2>${heading()}</h2><p>${t(
        'Reviens avec les fragments d’un héros à cinq étoiles. Tu pourras les échanger ici ou les garder pour le mentorat.',
        'Return with shards from a five-star hero. Trade them here or save them for mentoring.',
      )}</p>`,
    );
  }

  return {
    tradeCard() {
      const { check } = shell.state.swap;
      if (check) return review(check);
      return sources().length ? choice() : empty();
    },
    exchangeTitle: heading,
    exchangeLink: (hero = '') => shell.go('shTavern', `${heading()} · ${shell.label(BUILDINGS.tavern)}`, hero),
  };
}
