import './panel.css';
import { BUILDINGS, HEROES, TECH } from '../../ground/vocabulary.ts';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { own } from '../../phone/kit/display.ts';
import { caption, picture, rows } from '../../phone/kit/pieces.ts';
import { CORPS } from '../specialists/tables.ts';
import type { FactoryOrder } from './rules.ts';
import {
  bookXP,
  capacity,
  type FactoryBatch,
  type FastKind,
  type FastTarget,
  quote,
  requests,
  tasks,
} from './rules.ts';
import { BATCH_SIZES, FAST_SECONDS, type Input, products, raw, RESERVE } from './tables.ts';

export interface FactoryPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
}

/** Milliseconds for which a sent order blocks the next one, unless the host answers earlier. */
const ANSWER = 1200;

const TIME_PICTURE = 3;
const TICKET = 5;
const MANUAL = 6;

type Texts = readonly [fr: string, en: string];

/** An order before it gets the workshop's revision. */
type Draft = FactoryOrder extends infer O ? (O extends unknown ? Omit<O, 'revision'> : never) : never;

const BASE_INPUTS: Partial<Record<Input, Texts>> = {
  food: ['Vivres', 'Food'],
  metal: ['Métal', 'Metal'],
  cores: ['Cristaux', 'Crystals'],
};

/** Tasks that are not named by a building or a study. */
const TASKS: Record<FastKind, Texts> = {
  build: ['Chantier', 'Construction'],
  study: ['Recherche', 'Research'],
  training: ['Formation', 'Training'],
  healing: ['Soins', 'Care'],
  refining: ['Raffinage', 'Refining'],
  forging: ['Forge', 'Forge'],
  district: ['Quartier', 'District'],
  drill: ['Régiment', 'Regiment'],
  prestige: ['Prestige', 'Prestige'],
};

const goods = (product: number): string => picture('factory-goods', 3, 3, product);

/** The workshop: batches, the reserve of time, market orders and gifts. */
export function factoryPhone(ui: PanelContext): FactoryPanel {
  const { t } = ui;
  let product = 0;
  let count = 1;
  /** What waits for a second tap: "position/revision" of a batch, or "home|kind" of a gift. */
  let pending = '';
  /** The revision when the last order left, and the monotonic time at which its block ends. */
  let sent = { revision: -1, until: 0 };

  const factory = () => ui.m.factory;
  const blocked = (): boolean => factory().revision === sent.revision && performance.now() < sent.until;

  const headings = () => ({
    fxHome: t('Manufacture', 'Factory'),
    fxMake: t('Fabrication', 'Production'),
    fxStock: t('Réserves', 'Supplies'),
    fxTrade: t('Commandes du marché', 'Market orders'),
    fxGifts: t('Dons aux alliés', 'Allied gifts'),
  });

  const siteName = (id: string): string => ui.label(own(BUILDINGS, id));
  const goodName = (index: number): string => t(products[index][0], products[index][1]);
  const inputName = (input: Input): string => {
    const base = BASE_INPUTS[input];
    return base ? t(...base) : goodName((raw as string[]).indexOf(input));
  };

  /** An order's control; all of them wait for the host's answer. */
  const order = (action: string, text: string, disabled: boolean, id: string | number, classes = 'vr-wide'): string =>
    ui.control(action, text, disabled || blocked(), id, classes);

  const link = (): string => ui.go('fxHome', `${headings().fxHome} · ${factory().queue.length}/${capacity(ui.m)}`);

  const site = (id: string, text: string): string => ui.go('building', text, id);

  function stock(): string {
    const { alloy, cloth, cell, seconds, books } = factory();
    const shown: [index: number, amount: string][] = [
      [0, ui.n(alloy)],
      [1, ui.n(cloth)],
      [2, ui.n(cell)],
      [TIME_PICTURE, ui.clock(seconds)],
      [MANUAL, ui.n(books)],
    ];
    const good = ([index, amount]: (typeof shown)[number]) =>
      `<span role="img" aria-label="${goodName(index)} ${amount}" title="${goodName(index)}">${goods(index)}<b>${amount}</b></span>`;
    return `<div class="fx-stock">${shown.map(good).join('')}</div>`;
  }

  // Queue and catalogue.

  function overview(): string {
    const { queue, made } = factory();
    const { fxTrade, fxGifts } = headings();
    return ui.panel(`
      ${ui.title(
        `${t('Lots en cours', 'Production queue')} · ${queue.length}/${capacity(ui.m)}`,
        `${t('Fabriqués', 'Made')} · ${ui.n(made)}`,
      )}
      ${stock()}
      ${ui.m.buildings.workshop ? '' : site('workshop', t('Construis l’atelier pour fabriquer', 'Build the workshop to manufacture'))}
      ${ui.go('fxStock', t('Utiliser le temps et les manuels', 'Use time and manuals'))}
      ${ui.go('fxTrade', fxTrade)}
      ${ui.go('fxGifts', fxGifts)}
    `);
  }

  function batch({ i, count: units, start, end }: FactoryBatch, position: number): string {
    const armed = pending === `${position}/${factory().revision}`;
    const cancel = () =>
      order(
        'fxCancel',
        armed
          ? t('Annuler et récupérer les ressources ?', 'Cancel and recover supplies?')
          : t('Annuler le lot', 'Cancel batch'),
        false,
        position,
        armed ? 'vr-danger vr-wide' : 'vr-wide',
      );
    const left = ui.clock(end - ui.v.time);
    return ui.panel(`
      ${ui.row(`<b>${goodName(i)} × ${units}</b>`, `<span class="vr-gold">${left}</span>`)}
      ${position ? cancel() : `<div class="time">${ui.meter((ui.v.time - start) / (end - start))}</div>`}
    `);
  }

  function catalogue(): string {
    const entry = ([, , building, level]: (typeof products)[number], i: number) =>
      ui.button(
        'fxPick',
        `${goods(i)}<b>${goodName(i)}</b><small>${siteName(building)} ${level}</small>`,
        '',
        false,
        i,
      );
    return `<div class="vr-grid fx-goods">${products.map(entry).join('')}</div>`;
  }

  const home = (): string => `
    ${overview()}
    ${factory().queue.map(batch).join('')}
    <p>${t(
      'Les lots avancent aussi hors ligne. Les composants manquants sont fabriqués dans le même lot. Améliore l’atelier pour gagner du temps et des places.',
      'Batches continue offline. Missing parts are made within each batch. Upgrade the workshop for speed and more slots.',
    )}</p>
    ${catalogue()}
  `;

  // One product.

  function orderForm(): string {
    const { queue } = factory();
    const offer = quote(ui.m, product, count)!;
    const [, , building, level] = products[product];
    const needs = { workshop: 1, [building]: level };
    const missing = Object.entries(needs).filter(([id, need]) => ui.m.buildings[id] < need);
    const price = Object.entries(offer.paid).map(([input, amount]) => `${inputName(input as Input)} × ${amount}`);
    const wait = Math.max(0, (queue.at(-1)?.end ?? 0) - ui.v.time);
    const full = queue.length >= capacity(ui.m);
    const size = (value: number) =>
      ui.button('fxCount', String(value), '', false, value, `aria-pressed="${value === count}"`);
    const text = () => {
      if (!offer.affordable) return t('Ressources insuffisantes', 'Insufficient resources');
      return full ? t('File pleine', 'Queue full') : t('Lancer la fabrication', 'Start production');
    };
    return `
      ${ui.panel(`
        ${caption(goods(product), `${siteName(building)} ${level}`, goodName(product))}
        ${stock()}
        <h3>${t('Quantité', 'Quantity')}</h3>
        <div class="vr-tabs">${BATCH_SIZES.map(size).join('')}</div>
        <p>${price.join(' · ')}</p>
        ${rows(
          ...offer.steps.map(({ i, n }) => ui.row(goodName(i), `<b>× ${n}</b>`)),
          ui.row(headings().fxMake, `<b>${ui.clock(offer.duration)}</b>`),
          ui.row(t('Prêt dans', 'Ready in'), `<b>${ui.clock(offer.duration + wait)}</b>`),
        )}
        ${missing.map(([id, need]) => site(id, `${siteName(id)} ${need}`)).join('')}
        ${order('fxMakeNow', text(), !offer.ready || !offer.affordable || full, '', 'vr-go vr-wide')}
      `)}
      ${link()}
    `;
  }

  // Time and manuals.

  function taskName({ kind, id }: FastTarget): string {
    if (kind === 'build') return siteName(id);
    const study = kind === 'study' ? own(TECH, id) : undefined;
    if (study) return ui.label(study);
    return t(...TASKS[kind]) + (kind === 'drill' ? ` · ${ui.label(own(CORPS, id))}` : '');
  }

  function speedUps(target: FastTarget): string {
    const reserve = factory().seconds;
    const left = target.j.end - ui.v.time;
    const usable = Math.min(reserve, left);
    // A longer option only helps when the shorter one does not use up everything.
    const options = FAST_SECONDS.filter((_, i) => i === 0 || usable > FAST_SECONDS[i - 1]);
    const button = (seconds: number) =>
      order('fxFast', `−${ui.clock(Math.min(seconds, usable))}`, !reserve, `${target.key}|${seconds}`, '');
    return ui.panel(`
      ${ui.row(`<b>${taskName(target)}</b>`, `<span class="vr-gold">${ui.clock(left)}</span>`)}
      <div class="vr-three">${options.map(button).join('')}</div>
    `);
  }

  function manuals(): string {
    const { books } = factory();
    const readers = Object.keys(HEROES)
      .map((id) => ({ id, gain: bookXP(ui.m, id) }))
      .filter(({ gain }) => gain > 0);
    return ui.panel(`
      ${ui.row(`<b>${t('Manuels de maîtrise', 'Mastery manuals')}</b>`, `<b>${ui.n(books)}</b>`)}
      <p>${t(
        'Un manuel donne jusqu’à 30 points de maîtrise à un héros.',
        'One manual gives a hero up to 30 mastery points.',
      )}</p>
      <div class="vr-three">${readers.map(({ id, gain }) => order('fxBook', `${ui.label(HEROES[id])} +${gain}`, !books, id, '')).join('')}</div>
    `);
  }

  function supplies(): string {
    const targets = tasks(ui.m);
    return `
      ${ui.panel(`
        ${ui.row(`<b>${t('Temps disponible', 'Available time')}</b>`, `<b>${ui.clock(factory().seconds)}</b>`)}
        ${ui.tiny(
          t(
            'Seul le temps nécessaire est déduit, à la seconde près.',
            'Only the time needed is deducted, rounded up to a second.',
          ),
        )}
      `)}
      ${targets.length ? targets.map(speedUps).join('') : `<p class="vr-note">${t('Aucun travail à accélérer.', 'No active work to speed up.')}</p>`}
      ${manuals()}
      ${link()}
    `;
  }

  // Market and gifts.

  function marketOrder({ day, i, count: wanted, prize, done }: ReturnType<typeof requests>[number]): string {
    const prizes = [
      t('10 min de réserve', '10 min time reserve'),
      `${goodName(TICKET)} × 2`,
      t('3 éclats d’héritage', '3 heirloom sparks'),
    ];
    const text = done ? t('Livré', 'Delivered') : `${t('Livrer pour ', 'Deliver for ')}${prizes[prize]}`;
    const short = factory()[raw[i]] < wanted;
    return ui.panel(`
      ${caption(goods(i), '', `${goodName(i)} × ${wanted}`)}
      ${order('fxTradeNow', text, done || !ui.m.buildings.market || short, `${i}|${day}`, 'vr-blue vr-wide')}
      ${done ? '' : ui.button('fxPick', t('Fabriquer', 'Produce'), 'vr-wide', false, i)}
    `);
  }

  const market = (): string => `
    ${ui.panel(`
      ${stock()}
      ${ui.row(t('Renouvellement', 'Refresh'), `<span class="vr-gold">${ui.clock(ui.v.dayLeft)}</span>`)}
      ${ui.m.buildings.market ? '' : site('market', t('Construis le marché', 'Build market'))}
    `)}
    ${requests(ui.m, ui.m.calendar).map(marketOrder).join('')}
    ${link()}
  `;

  function gifts(): string {
    const { seconds, books } = factory();
    const { alliance, id: self } = ui.m;
    const friends = alliance
      ? ui.v.players.filter((player) => !player.bot && player.alliance === alliance && player.id !== self)
      : [];
    const gift = (home: number, kind: 'seconds' | 'books') => {
      const key = `${home}|${kind}`;
      const armed = pending === key;
      const item = kind === 'seconds' ? '3 min' : goodName(MANUAL);
      const text = `${armed ? t('Confirmer le don', 'Confirm gift') : t('Donner', 'Give')} · ${item}`;
      return order('fxGive', text, kind === 'seconds' ? seconds < RESERVE : !books, key, armed ? 'vr-go' : '');
    };
    const friend = ({ name, home: tile }: (typeof friends)[number]) =>
      ui.panel(`<h3>${ui.esc(name)}</h3><div class="vr-two">${gift(tile, 'seconds')}${gift(tile, 'books')}</div>`);
    const nobody = t('Aucun destinataire disponible.', 'No eligible recipients.');
    return `
      ${ui.panel(`
        ${stock()}
        <p>${t(
          'Transfère une partie de ta réserve à un autre joueur de ton alliance.',
          'Transfer supplies to another human player in your alliance.',
        )}</p>
      `)}
      ${friends.length ? friends.map(friend).join('') : `<p class="vr-note">${nobody}</p>`}
      ${link()}
    `;
  }

  function send(order: Draft): void {
    const { revision } = factory();
    pending = '';
    sent = { revision, until: performance.now() + ANSWER };
    ui.send({ ...order, revision } as FactoryOrder);
  }

  /** Sends at the second tap; the first one asks. */
  function twice(key: string, order: Draft): void {
    if (pending === key) send(order);
    else pending = key;
  }

  const orders: Record<string, (id: string) => void> = {
    fxMakeNow() {
      send({ type: 'factoryMake', index: product, count });
      ui.open('fxHome');
      ui.scrollTop();
    },
    fxCancel: (id) => twice(`${id}/${factory().revision}`, { type: 'factoryCancel', index: Number(id) }),
    fxTradeNow(id) {
      const [index, day] = id.split('|').map(Number);
      send({ type: 'factoryTrade', index, day });
    },
    fxFast(id) {
      const [key, seconds] = id.split('|');
      send({ type: 'factoryFast', id: key, seconds: Number(seconds) });
    },
    fxBook: (id) => send({ type: 'factoryBook', id }),
    fxGive(id) {
      const [tile, kind] = id.split('|') as [string, 'books' | 'seconds'];
      twice(id, { type: 'factoryGive', tile: Number(tile), id: kind });
    },
  };

  return {
    headings,
    link,
    panels: () => ({ fxHome: home, fxMake: orderForm, fxStock: supplies, fxTrade: market, fxGifts: gifts }),
    click(action, id) {
      if (!action.startsWith('fx')) return false;
      if (action === 'fxPick') {
        product = Number(id);
        count = 1;
        ui.open('fxMake');
      } else if (action === 'fxCount') count = Number(id);
      else if (!blocked()) own(orders, action)?.(id);
      return true;
    },
    reset() {
      pending = '';
      product = 0;
      count = 1;
      sent = { revision: -1, until: 0 };
    },
  };
}
