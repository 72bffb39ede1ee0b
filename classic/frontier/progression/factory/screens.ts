/*
 * Renders the workshop's dialogs as HTML strings and turns taps on them into orders for the host.
 * The dialogs read the commander from `phone.m`, the time from `phone.v`, and the chosen product
 * and size from `phone.chosen.factory`. Several buttons pack their arguments into one id joined by
 * `|`, which the handler of the same action splits again, so both sides must change together.
 * Orders leave through `send` with the workshop's revision; while one waits for its answer,
 * further orders are ignored, but picking a product or a size still works.
 */
import './panel.css';
import { HEROES, TECH } from '../../ground/vocabulary.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { openDialog, scrollTop } from '../../phone/kit/navigation.ts';
import { armed, ask, confirmed, control, unanswered } from '../../phone/kit/orders.ts';
import { buildingName } from '../../phone/kit/building.ts';
import type { Phone, Screens, Tap } from '../../phone/kit/phone.ts';
import { art, unspoken } from '../../phone/kit/heroes.ts';
import { caption, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { clock, esc, label, n, t } from '../../phone/kit/text.ts';
import { CORPS } from '../specialists/tables.ts';
import { headings } from './panel.ts';
import {
  bookXP,
  capacity,
  type FactoryBatch,
  type FactoryOrder,
  type FastKind,
  type FastTarget,
  quote,
  requests,
  tasks,
} from './rules.ts';
import { BATCH_SIZES, BOOK_XP, FAST_SECONDS, type Input, PRIZE, products, raw, RESERVE } from './tables.ts';

/** Milliseconds for which a sent order blocks the next one, unless the host answers earlier. */
const ANSWER = 1200;

/**
 * These three are indices into `products`, used for both names and pictures: 3 is the time
 * reserve, 5 the ticket and 6 the manual. Reordering that table means changing them too.
 */
const TIME_PICTURE = 3;
const TICKET = 5;
const MANUAL = 6;

type Texts = readonly [fr: string, en: string];

/**
 * The raw goods are left out on purpose: `inputName` takes a missing entry as the sign to look in
 * `products`.
 */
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

const goods = (product: number): string => picture('factory-goods', product);

const factory = (phone: Phone) => phone.m.factory;
/**
 * Compares with the revision that `send` passed to `ask`, so both must use the same 'factory' key.
 */
const blocked = (phone: Phone): boolean => unanswered(phone, 'factory', factory(phone).revision);

const goodName = (index: number): string => {
  const [fr, en] = products[index]!;
  return t(fr, en);
};
const inputName = (input: Input): string => {
  const base = BASE_INPUTS[input];
  // A raw good has the same index in `raw` as in `products`: 'cloth' is at 1 in both, which gives
  // "Fabric".
  return base ? t(...base) : goodName((raw as string[]).indexOf(input));
};

/** An order's control; all of them wait for the host's answer. */
const order = (
  phone: Phone,
  action: string,
  text: string,
  disabled: boolean,
  id: string | number,
  classes = 'vr-wide',
  about = '',
): string => control(phone, action, text, { id, look: classes, disabled: disabled || blocked(phone), about });

/** A wide link to the feature. */
export const link = (phone: Phone, make = go): string =>
  make('fxHome', `${headings().fxHome} · ${factory(phone).queue.length}/${capacity(phone.m)}`);

const site = (id: string, text: string): string => go('building', text, id);

function stock(phone: Phone): string {
  const { alloy, cloth, cell, seconds, books } = factory(phone);
  // Each amount is already formatted here, because the reserve is shown as a time and the others
  // as plain numbers.
  const shown: [index: number, amount: string][] = [
    [0, n(alloy)],
    [1, n(cloth)],
    [2, n(cell)],
    [TIME_PICTURE, clock(seconds)],
    [MANUAL, n(books)],
  ];
  const good = ([index, amount]: (typeof shown)[number]) =>
    `<span role="img" aria-label="${goodName(index)} ${amount}" title="${goodName(index)}">${goods(index)}<b>${amount}</b></span>`;
  return `<div class="fx-stock">${shown.map(good).join('')}</div>`;
}

// Queue and catalogue.

function overview(phone: Phone): string {
  const { queue, made } = factory(phone);
  const { fxTrade, fxGifts } = headings();
  return panel(`
    ${title(
      `${t('Lots en cours', 'Production queue')} · ${queue.length}/${capacity(phone.m)}`,
      `${t('Fabriqués', 'Made')} · ${n(made)}`,
    )}
    ${stock(phone)}
    ${phone.m.buildings.workshop ? '' : site('workshop', t('Construis l’atelier pour fabriquer', 'Build the workshop to manufacture'))}
    ${go('fxStock', t('Utiliser le temps et les manuels', 'Use time and manuals'))}
    ${go('fxTrade', fxTrade)}
    ${go('fxGifts', fxGifts)}
  `);
}

function batch(phone: Phone, { i, count: units, start, end }: FactoryBatch, position: number): string {
  // This key must equal the one that `twice` builds for `fxCancel`, for instance
  // `factoryCancel:1/12` for position 1 at revision 12. With the revision in it, a first tap no
  // longer counts once the queue has changed and the position may mean another batch.
  const asked = armed(phone, `factoryCancel:${position}/${factory(phone).revision}`);
  const cancel = () =>
    order(
      phone,
      'fxCancel',
      asked
        ? t('Annuler et récupérer les ressources ?', 'Cancel and recover supplies?')
        : t('Annuler le lot', 'Cancel batch'),
      false,
      position,
      asked ? 'vr-danger vr-wide' : 'vr-wide',
      `${goodName(i)} × ${units}`,
    );
  // For a batch that still waits, this includes the time of the batches ahead of it, since `end`
  // is a moment and not a duration.
  const left = clock(end - phone.v.time);
  // Position 0 is the batch in progress: it gets a progress bar and no cancel button, and the
  // later ones get the reverse.
  return panel(`
    ${row(`<b>${goodName(i)} × ${units}</b>`, `<span class="vr-gold">${left}</span>`)}
    ${position ? cancel() : `<div class="time">${meter((phone.v.time - start) / (end - start))}</div>`}
  `);
}

function catalogue(): string {
  // The no-break space keeps the building's name and its level on one line.
  const entry = ([, , building, level]: (typeof products)[number], i: number) =>
    button('fxPick', `${goods(i)}<b>${goodName(i)}</b><small>${buildingName(building)}\u00a0${level}</small>`, {
      id: i,
    });
  return `<div class="vr-grid fx-goods">${products.map(entry).join('')}</div>`;
}

const home = (phone: Phone): string => `
  ${overview(phone)}
  ${factory(phone)
    .queue.map((entry, position) => batch(phone, entry, position))
    .join('')}
  <p>${t(
    'Les lots avancent aussi hors ligne. Les composants manquants sont fabriqués dans le même lot. Améliore l’atelier pour gagner du temps et des places.',
    'Batches continue offline. Missing parts are made within each batch. Upgrade the workshop for speed and more slots.',
  )}</p>
  ${catalogue()}
`;

// One product.

function orderForm(phone: Phone): string {
  // `fxPick` and `fxCount` write this choice; the form keeps no state of its own.
  const { product, count } = phone.chosen.factory;
  const { queue } = factory(phone);
  const offer = quote(phone.m, product, count)!;
  const [, , building, level] = products[product]!;
  // A product made in the workshop itself ends up with one entry, as the second key overwrites the
  // first. The ticket needs two: workshop 1 and academy 2.
  const needs: Record<string, number> = { workshop: 1, [building]: level };
  const missing = Object.entries(needs).filter(([id, need]) => phone.m.buildings[id]! < need);
  const price = Object.entries(offer.paid).map(([input, amount]) => `${inputName(input as Input)} × ${amount}`);
  // A new batch starts after the last one in the queue. With that one ending at 1300 and the time
  // at 1000, the wait is 300, so a batch of 225 is ready in 525. An empty queue would give a
  // negative number, which becomes 0.
  const wait = Math.max(0, (queue.at(-1)?.end ?? 0) - phone.v.time);
  const full = queue.length >= capacity(phone.m);
  const size = (value: number) => button('fxCount', String(value), { id: value, pressed: value === count });
  // The label gives one reason at a time, lack of resources before a full queue. Buildings that
  // are missing or too low appear as links above the button instead.
  const text = () => {
    if (!offer.affordable) return t('Ressources insuffisantes', 'Insufficient resources');
    return full ? t('File pleine', 'Queue full') : t('Lancer la fabrication', 'Start production');
  };
  return `
    ${panel(`
      ${caption(goods(product), `${buildingName(building)} ${level}`, goodName(product))}
      ${stock(phone)}
      <h3>${t('Quantité', 'Quantity')}</h3>
      <div class="vr-tabs">${BATCH_SIZES.map(size).join('')}</div>
      <p>${price.join(' · ')}</p>
      ${rows(
        ...offer.steps.map(({ i, n }) => row(goodName(i), `<b>× ${n}</b>`)),
        row(headings().fxMake, `<b>${clock(offer.duration)}</b>`),
        row(t('Prêt dans', 'Ready in'), `<b>${clock(offer.duration + wait)}</b>`),
      )}
      ${missing.map(([id, need]) => site(id, `${buildingName(id)} ${need}`)).join('')}
      ${order(phone, 'fxMakeNow', text(), !offer.ready || !offer.affordable || full, '', 'vr-go vr-wide')}
    `)}
    ${link(phone)}
  `;
}

// Time and manuals.

function taskName({ kind, id }: FastTarget): string {
  if (kind === 'build') return buildingName(id);
  // An id that `TECH` does not have leaves `study` undefined, and the task then gets the general
  // name for its kind.
  const study = kind === 'study' ? own(TECH, id) : undefined;
  if (study) return label(study);
  return t(...TASKS[kind]) + (kind === 'drill' ? ` · ${label(own(CORPS, id))}` : '');
}

function speedUps(phone: Phone, target: FastTarget): string {
  const reserve = factory(phone).seconds;
  const left = target.j.end - phone.v.time;
  // Neither the reserve nor the remaining time can be exceeded. With 200 usable, the options are
  // 60 and 300, since 200 is more than 60 but not more than 300. With an empty reserve only the
  // first option is left, and it is disabled.
  const usable = Math.min(reserve, left);
  // A longer option only helps when the shorter one does not use up everything.
  const options = FAST_SECONDS.filter((_, i) => i === 0 || usable > FAST_SECONDS[i - 1]!);
  // The label shows what the tap can really use, but the id carries the full option: with 200
  // usable, the 300 button reads as 200 and still sends 300. This local function hides the
  // imported `button`.
  const button = (seconds: number) =>
    order(
      phone,
      'fxFast',
      `−${clock(Math.min(seconds, usable))}`,
      !reserve,
      `${target.key}|${seconds}`,
      '',
      taskName(target),
    );
  return panel(`
    ${row(`<b>${taskName(target)}</b>`, `<span class="vr-gold">${clock(left)}</span>`)}
    <div class="vr-three">${options.map(button).join('')}</div>
  `);
}

function manuals(phone: Phone): string {
  const { books } = factory(phone);
  // Heroes who would gain nothing from a manual are left out, and the others show their own gain,
  // which may be below the maximum named in the text.
  const readers = Object.keys(HEROES)
    .map((id) => ({ id, gain: bookXP(phone.m, id) }))
    .filter(({ gain }) => gain > 0);
  return panel(`
    ${row(`<b>${t('Manuels de maîtrise', 'Mastery manuals')}</b>`, `<b>${n(books)}</b>`)}
    <p>${t(
      `Un manuel donne jusqu’à ${BOOK_XP} points de maîtrise à un héros.`,
      `One manual gives a hero up to ${BOOK_XP} mastery points.`,
    )}</p>
    <div class="vr-three">${readers.map(({ id, gain }) => order(phone, 'fxBook', `${unspoken(art(id))}${label(HEROES[id])} +${gain}`, !books, id, 'fx-reader')).join('')}</div>
  `);
}

function supplies(phone: Phone): string {
  const targets = tasks(phone.m);
  return `
    ${plaque(
      goods(TIME_PICTURE),
      `${title(t('Temps disponible', 'Available time'), clock(factory(phone).seconds))}
      ${tiny(
        t(
          'Seul le temps nécessaire est déduit, à la seconde près.',
          'Only the time needed is deducted, rounded up to a second.',
        ),
      )}`,
    )}
    ${targets.length ? targets.map((target) => speedUps(phone, target)).join('') : `<p class="vr-note">${t('Aucun travail à accélérer.', 'No active work to speed up.')}</p>`}
    ${manuals(phone)}
    ${link(phone)}
  `;
}

// Market and gifts.

type MarketOrder = ReturnType<typeof requests>[number];

/**
 * `market` uses this test to find the order to highlight and `marketOrder` to disable its button,
 * so the highlighted order can be delivered unless another order is still waiting.
 */
const deliverable = (phone: Phone, { i, count, done }: MarketOrder): boolean =>
  !done && !!phone.m.buildings.market && factory(phone)[raw[i]!] >= count;

/** `first`: the one to deliver now. */
function marketOrder(phone: Phone, entry: MarketOrder, first: boolean): string {
  const { day, i, count: wanted, prize, done } = entry;
  // `prize` is an index into this list, so its order has to match the numbering in `requests`: 0
  // is 10 minutes of reserve, 1 is two tickets and 2 is three sparks.
  const prizes = [
    t(`${PRIZE.seconds / 60} min de réserve`, `${PRIZE.seconds / 60} min time reserve`),
    `${goodName(TICKET)} × ${PRIZE.tickets}`,
    t(`${PRIZE.sparks} éclats d’héritage`, `${PRIZE.sparks} heirloom sparks`),
  ];
  const text = done ? t('Livré', 'Delivered') : `${t('Livrer pour ', 'Deliver for ')}${prizes[prize]}`;
  return panel(`
    ${caption(goods(i), '', `${goodName(i)} × ${wanted}`)}
    ${order(phone, 'fxTradeNow', text, !deliverable(phone, entry), `${i}|${day}`, first ? 'vr-go vr-wide' : 'vr-blue vr-wide')}
    ${done ? '' : button('fxPick', t('Fabriquer', 'Produce'), { id: i, look: 'vr-wide', about: goodName(i) })}
  `);
}

function market(phone: Phone): string {
  const list = requests(phone.m, phone.m.calendar);
  // When nothing can be delivered this is undefined, which equals no entry, so no order is
  // highlighted.
  const next = list.find((entry) => deliverable(phone, entry));
  return `
  ${panel(`
    ${stock(phone)}
    ${row(t('Renouvellement', 'Refresh'), `<span class="vr-gold">${clock(phone.v.dayLeft)}</span>`)}
    ${phone.m.buildings.market ? '' : site('market', t('Construis le marché', 'Build market'))}
  `)}
  ${list.map((entry) => marketOrder(phone, entry, entry === next)).join('')}
  ${link(phone)}
`;
}

/** Inside the main front allies live on its map. */
const worldHelp = (): string =>
  panel(`
    <p>${t(
      'Dans le monde, tes alliés ont leur cité sur la carte. Ouvre-la pour leur envoyer des vivres et du métal.',
      'In the world your allies have their cities on the map. Open one to send food and metal.',
    )}</p>
    ${go('pzVisits', t('Aider un allié', 'Help an ally'))}
  `);

function gifts(phone: Phone): string {
  const { seconds, books } = factory(phone);
  const { alliance, id: self } = phone.m;
  // Without an alliance the list is empty at once; otherwise two players who both have none could
  // count as allies.
  const friends = alliance
    ? phone.v.players.filter((player) => !player.bot && player.alliance === alliance && player.id !== self)
    : [];
  const gift = ({ name, home }: (typeof friends)[number], kind: 'seconds' | 'books') => {
    // The same string is the button's id and the end of the confirmation key. `fxGive` hands the
    // id to `twice` unchanged, which is how the second tap finds the first.
    const key = `${home}|${kind}`;
    const asked = armed(phone, `factoryGive:${key}`);
    // A gift of time is one whole unit of the reserve, 180 seconds or "3 min", so the button needs
    // at least that much in stock; a manual needs just one.
    const item = kind === 'seconds' ? `${RESERVE / 60} min` : goodName(MANUAL);
    const text = `${asked ? t('Confirmer le don', 'Confirm gift') : t('Donner', 'Give')} · ${item}`;
    return order(
      phone,
      'fxGive',
      text,
      kind === 'seconds' ? seconds < RESERVE : !books,
      key,
      asked ? 'vr-go' : '',
      esc(name),
    );
  };
  const friend = (player: (typeof friends)[number]) =>
    panel(`<h3>${esc(player.name)}</h3><div class="vr-two">${gift(player, 'seconds')}${gift(player, 'books')}</div>`);
  const nobody = t('Aucun destinataire disponible.', 'No eligible recipients.');
  return `
    ${panel(`
      ${stock(phone)}
      <p>${t(
        'Transfère une partie de ta réserve à un autre joueur de ton alliance.',
        'Transfer supplies to another human player in your alliance.',
      )}</p>
    `)}
    ${friends.length ? friends.map(friend).join('') : `<p class="vr-note">${nobody}</p>`}
    ${phone.embedded ? worldHelp() : ''}
    ${link(phone)}
  `;
}

/** An order before it gets the workshop's revision. */
type Draft = FactoryOrder extends infer O ? (O extends unknown ? Omit<O, 'revision'> : never) : never;

/**
 * The revision is read at the tap and not when the button was drawn, and the same value goes into
 * the order and into `ask`.
 */
function send(phone: Phone, draft: Draft): void {
  const { revision } = factory(phone);
  ask(phone, 'factory', revision, { ...draft, revision } as FactoryOrder, ANSWER);
}

/** Sends at the second tap; the first one asks. */
function twice(phone: Phone, key: string, draft: Draft): void {
  // The prefix is the order's type, so the `armed` calls in `batch` and `gift` must spell out
  // `factoryCancel:` and `factoryGive:` in the same way.
  if (confirmed(phone, `${draft.type}:${key}`)) send(phone, draft);
}

/**
 * These handlers do not check for a waiting order themselves. `taps` wraps them with that check,
 * which also covers a button drawn before the order was sent.
 */
const orders: Record<string, Tap> = {
  fxMakeNow(phone) {
    const { product, count } = phone.chosen.factory;
    send(phone, { type: 'factoryMake', index: product, count });
    // The queue opens straight away, without waiting for the host's answer.
    openDialog(phone, 'fxHome');
    scrollTop(phone);
  },
  fxCancel: (phone, id) =>
    twice(phone, `${id}/${factory(phone).revision}`, { type: 'factoryCancel', index: Number(id) }),
  fxTradeNow(phone, id) {
    // The default of -1 replaces a part that is absent: "2" alone gives index 2 and day -1.
    const [index = -1, day = -1] = id.split('|').map(Number);
    send(phone, { type: 'factoryTrade', index, day });
  },
  fxFast(phone, id) {
    // Only the first two parts are used, so a task's key must not contain `|` itself.
    const [key = '', seconds] = id.split('|');
    send(phone, { type: 'factoryFast', id: key, seconds: Number(seconds) });
  },
  fxBook: (phone, id) => send(phone, { type: 'factoryBook', id }),
  fxGive(phone, id) {
    const [tile, kind] = id.split('|') as [string, 'books' | 'seconds'];
    twice(phone, id, { type: 'factoryGive', tile: Number(tile), id: kind });
  },
};

export const dialogs: Screens['dialogs'] = {
  fxHome: home,
  fxMake: orderForm,
  fxStock: supplies,
  fxTrade: market,
  fxGifts: gifts,
};

export const taps: Screens['taps'] = {
  // Both the catalogue and the market's "Produce" button lead here. The size goes back to 1, so a
  // larger one chosen for another product is not carried over.
  fxPick(phone, id) {
    phone.chosen.factory.product = Number(id);
    phone.chosen.factory.count = 1;
    openDialog(phone, 'fxMake');
  },
  fxCount(phone, id) {
    phone.chosen.factory.count = Number(id);
  },
  ...Object.fromEntries(
    Object.entries(orders).map(([action, order]): [string, Tap] => [
      action,
      (phone, id, element) => (blocked(phone) ? undefined : order(phone, id, element)),
    ]),
  ),
};
