/*
 * Turns one snapshot into the HTML string of the bag page; it keeps no state and binds no events.
 * What each part needs is handed down from the snapshot: the login calendar and held items from
 * the supplies, chests split into closed and opened, and the stocks of player and city. A button
 * or form only carries an action name with its fields. Supply orders also carry the quote of the
 * catalogue they were drawn from, so markup and quote must come from the same snapshot.
 */
import { HOUR } from '../../shared/milliseconds.ts';
import { esc, grouped, view } from '../kit/markup.ts';
import {
  type Attributes,
  attributes,
  box,
  cover,
  fold,
  formWith,
  item,
  kick,
  link,
  list,
  note,
  order,
  section,
  sends,
  submit,
  text,
} from '../kit/pieces.ts';
import type { ItemTarget, PassChest, StateSnapshot, SupplyCatalogue, With } from '../snapshot.ts';
import { accent, card, chest, column, done, duration, progress, sign, tile, titled } from './markup.ts';
import { CHEST_GOLD, PASS_LEVELS, PASS_STEP } from './tables.ts';

type Targets = NonNullable<NonNullable<StateSnapshot['world']>['city']>['itemTargets'];

export function inventory(s: With<'economy'>): string {
  const e = s.economy;
  const { supplies, chests = [] } = e;
  // Opened and closed chests go separate ways: closed ones get buttons, opened ones only a folded
  // list, which is left out while there are none.
  const closed = chests.filter(({ opened }) => !opened);
  const opened = chests.filter((entry) => entry.opened);
  return [
    `<div class="fit narrow ec" style="${accent(e)}">`,
    cover('slim', view('inventory', 75), kick(`Saison ${e.season} · Passe niv. ${e.level}`), '<h1>Inventaire</h1>'),
    box(
      'pad',
      supplies && column(login(supplies, s.now), contents(supplies, s.world?.city?.itemTargets)),
      column(
        waiting(closed, e.season),
        nextChest(s),
        opened.length > 0 && received(opened, e.season),
        reserves(s),
        link('shop', 'card link next', 'Boutique et passe'),
      ),
    ),
    '</div>',
  ].join('');
}

/** Every supply order echoes the quote that it was given for. */
const quote = ({ stamp, revision }: SupplyCatalogue): { stamp: string; revision: number } => ({ stamp, revision });

function login(supplies: SupplyCatalogue, now: number): string {
  const { calendar, index, claimed, items, resetAt } = supplies;
  const days = calendar.map((id, i) => {
    // Days before `index` count as taken, today only once it is claimed. With `index` 2, days 1
    // and 2 show a tick, and the third reads J3 until its gift is received, then ✓ 3.
    const taken = i < index || (i === index && claimed);
    // `deliver` finds today by this `aria-current` and takes the picture inside it for its flight,
    // so both have to stay in the list item.
    const state = attributes({
      'aria-current': i === index && 'date',
      class: taken ? 'taken' : '',
      title: items[id]?.name,
    });
    return `<li${state}>${tile(id)}<b>${taken ? '✓ ' : 'J'}${i + 1}</b></li>`;
  });
  // An `index` outside the calendar ends in empty words here instead of an error.
  const { name = '', description = '' } = items[calendar[index] ?? ''] ?? {};
  return card(
    titled(sign('gift'), 'Cadeau de connexion'),
    `<ol class="ec-week">${days.join('')}</ol>`,
    ...(claimed
      ? [
          done(`${name} reçu`),
          note(`Prochain cadeau dans ${duration(resetAt, now, HOUR)}. Tu gardes ta progression si tu manques un jour.`),
        ]
      : [order('economy.loginGift', quote(supplies), `Recevoir · ${name}`, 'go'), note(esc(description))]),
  );
}

/** What to do when a tool has nothing to act on. */
const HINTS: Record<keyof Targets, string> = {
  build: 'Lance un chantier dans ta ville.',
  study: 'Lance une recherche en ville.',
  module: 'Aucun héros disponible à améliorer.',
};
/**
 * Own keys only: with `in`, an id such as `toString` would pass as a tool.
 */
const isAimed = (id: string): id is keyof Targets => Object.hasOwn(HINTS, id);

function contents(supplies: SupplyCatalogue, targets: Targets | undefined): string {
  const held = Object.entries(supplies.items).filter(([, { count }]) => count > 0);
  // For a tool, missing targets become an empty list; any other item gets `undefined`. `use` tells
  // the two apart: the first has nothing to act on, the second needs no target.
  const cards = held.map(([id, { name, description, count, chest: isChest }]) =>
    section(
      'ec-item',
      tile(id),
      box('', `<h3>${esc(name)} × ${esc(count)}</h3>`, note(esc(description))),
      use(id, isChest, supplies, isAimed(id) ? (targets?.[id] ?? []) : undefined),
    ),
  );
  return card(
    titled(chest(), 'Mes objets'),
    cards.join('') || text('', 'Réclame ton cadeau ou visite la boutique pour remplir ton sac.'),
    link('shop', 'link next', 'Boutique du jour et d’alliance'),
  );
}

const USES: Record<string, string> = { module: 'Installer le kit', ration: 'Utiliser une caisse' };

/** `targets` are absent for items that need none. */
function use(id: string, isChest: boolean, supplies: SupplyCatalogue, targets: ItemTarget[] | undefined): string {
  // A tool without targets gets no form, only its hint as a link to the city. The cast holds
  // because `contents` passes a list only for ids that `isAimed` has accepted.
  if (targets && !targets.length) return link('city', 'link', `${HINTS[id as keyof Targets]} ›`);
  // Chests come first, then an item's own words. What is left is told by its targets: `build` and
  // `study` have them and speed up work, while an unlisted item without targets borrows the words
  // of `ration`.
  const label = isChest ? 'Ouvrir ce coffre' : (USES[id] ?? (targets ? 'Accélérer' : USES.ration!));
  return formWith(
    { ...sends('economy.useItem', { id, ...quote(supplies) }), 'data-projection': `pack-${id}` },
    'fields',
    targets && aim(id === 'module' ? 'Héros et équipement' : 'Travail à accélérer', targets),
    submit(label, 'btn', { about: supplies.items[id]?.name }),
  );
}

/** The only target is chosen already. */
function aim(label: string, targets: ItemTarget[]): string {
  const rows = targets.map(
    ({ key, name, seconds }) =>
      `<option${attributes({ value: key, selected: targets.length === 1 })}>${esc(name)}${seconds ? ` · ${esc(seconds)} s` : ''}</option>`,
  );
  // The empty value together with `required` makes the browser hold the form back until a target
  // is chosen. With a single target the row above is selected, so the form can be sent at once.
  return `<label>${label}<select name="target" required><option value="">Choisir…</option>${rows.join('')}</select></label>`;
}

const worth = ({ gold, stars }: Pick<PassChest, 'gold' | 'stars'>): string =>
  `<span class="reward"><span>${esc(gold)} or</span>${stars ? ' <span>1 étoile</span>' : ''}</span>`;

/**
 * One chest or many take the same action: the ids travel as one comma-separated field, so an id
 * must not contain a comma.
 */
const open = (ids: string[], label: string, look: string, more?: Attributes): string =>
  order('economy.openChest', { ids: ids.join(',') }, label, look, more);

function waiting(closed: PassChest[], season: number): string {
  const rows = closed.map((entry) => {
    // The season is added only when it differs from the current one: in season 2, a chest left
    // from season 1 reads "Passe · niv. 3 · S1".
    const name = `Passe · niv. ${entry.level}${entry.season === season ? '' : ` · S${entry.season}`}`;
    return item(
      '',
      chest(),
      `<span class="grow"><b>${esc(name)}</b>${worth(entry)}</span>`,
      open([entry.id], 'Ouvrir', 'btn', { about: name }),
    );
  });
  // The button for all appears from two chests on; a single one has its own button already.
  return card(
    `<h2>Coffres du passe à ouvrir · ${closed.length}</h2>`,
    closed.length > 1 &&
      open(
        closed.map(({ id }) => id),
        `Tout ouvrir (${closed.length})`,
        'btn blue',
      ),
    list('ec-chests', rows),
  );
}

function nextChest({ economy }: With<'economy'>): string {
  const { level, xp, premium } = economy;
  // Must come before the sums below, or the last level would promise a chest beyond the end of the
  // pass.
  if (level >= PASS_LEVELS) return card('', text('', 'Niveau maximal du passe atteint.'));
  // XP into the current level. If a step were 10, 37 XP would show 7 of 10 and 3 to go; at exactly
  // 40 the bar starts again at 0 with a whole step ahead.
  const step = xp % PASS_STEP;
  return card(
    `<h2>Prochain coffre · niv. ${esc(level + 1)}</h2>`,
    progress(step, PASS_STEP, 'Progression du prochain coffre'),
    worth({ gold: CHEST_GOLD, stars: premium ? 1 : 0 }),
    text('', `Gagne encore ${PASS_STEP - step} XP en expédition ou en guerre.`),
    link('expeditions', 'link next', 'Partir en expédition'),
  );
}

const received = (opened: PassChest[], season: number): string =>
  fold(
    'received',
    `Déjà reçu · saison ${esc(season)}`,
    'card',
    note('Ces récompenses ont déjà été ajoutées à tes réserves.'),
    list(
      'ec-chests',
      opened.toReversed().map((entry) => item('', `<b class="gain">✓ Niv. ${esc(entry.level)}</b>`, worth(entry))),
    ),
  );

function reserves({ player, economy, world }: With<'economy'>): string {
  const city = world?.city;
  const cells: [string, number][] = [
    ['Or', player?.gold ?? 0],
    ['Étoiles', economy.stars],
  ];
  // Without a city its four stocks are left out, not shown as zero.
  if (city) {
    cells.push(
      ['Vivres', city.food],
      ['Métal', city.metal],
      ['Cristaux', city.cores],
      ['Billets de recrutement', city.tickets ?? 0],
    );
  }
  // Rounded down, so that a unit still in the making is not shown as owned: 12.9 reads 12.
  const figures = cells.map(([name, n]) => `<div><dt>${name}</dt><dd>${grouped(Math.floor(n))}</dd></div>`);
  return card('<h2>Mes réserves</h2>', `<dl class="stock">${figures.join('')}</dl>`);
}
