import { esc, grouped } from '../kit/markup.ts';
import type { ItemTarget, PassChest, StateSnapshot, SupplyCatalogue } from '../snapshot.ts';
import { accent, chest, duration, HOUR, progress, sign, tile, view } from './markup.ts';
import { CHEST_GOLD, PASS_LEVELS, PASS_STEP } from './tables.ts';

type Targets = NonNullable<NonNullable<StateSnapshot['world']>['city']>['itemTargets'];

export function inventory(s: StateSnapshot): string {
  const e = s.economy!;
  const { supplies, chests = [] } = e;
  const closed = chests.filter(({ opened }) => !opened);
  const opened = chests.filter((entry) => entry.opened);
  return `<div class="fit narrow ec" style="${accent(e)}"><section class="cover slim">${view('inventory', 75)}<div class="say"><span class="kick">Saison ${esc(e.season)} · Passe niv. ${esc(e.level)}</span><h1>Inventaire</h1></div></section><div class="pad">
${supplies ? login(supplies, s.now) + contents(supplies, s.world?.city?.itemTargets) : ''}
${waiting(closed, e.season)}
${nextChest(s)}
${opened.length ? received(opened, e.season) : ''}
${reserves(s)}
<a class="card link next" href="#shop">Boutique et passe</a></div></div>`;
}

/** Every supply order echoes the quote that it was given for. */
const quote = ({ stamp, revision }: SupplyCatalogue): string =>
  `data-stamp="${esc(stamp)}" data-revision="${esc(revision)}"`;

function login(supplies: SupplyCatalogue, now: number): string {
  const { calendar, index, claimed, items, resetAt } = supplies;
  const days = calendar.map((id, i) => {
    const taken = i < index || (i === index && claimed);
    const today = i === index ? 'aria-current="date"' : '';
    return `<li ${today} class="${taken ? 'taken' : ''}" title="${esc(items[id]?.name)}">${tile(id)}<b>${taken ? '✓ ' : 'J'}${i + 1}</b></li>`;
  });
  const gift = items[calendar[index] ?? ''];
  const state = claimed
    ? `<p class="gain">✓ ${esc(gift?.name)} reçu</p><p class="muted">Prochain cadeau dans ${duration(resetAt, now, HOUR)}. Tu gardes ta progression si tu manques un jour.</p>`
    : `<button type="button" class="go" data-action="economy.loginGift" ${quote(supplies)}>Recevoir · ${esc(gift?.name)}</button><p class="muted">${esc(gift?.description)}</p>`;
  return `<section class="card"><h2>${sign('gift')}Cadeau de connexion</h2><ol class="ec-week">${days.join('')}</ol>${state}</section>`;
}

/** What to do when a tool has nothing to act on. */
const HINTS: Record<keyof Targets, string> = {
  build: 'Lance un chantier dans ta ville.',
  study: 'Lance une recherche en ville.',
  module: 'Aucun héros disponible à améliorer.',
};
const isAimed = (id: string): id is keyof Targets => Object.hasOwn(HINTS, id);

function contents(supplies: SupplyCatalogue, targets: Targets | undefined): string {
  const held = Object.entries(supplies.items).filter(([, { count }]) => count > 0);
  const cards = held.map(
    ([id, { name, description, count, chest: isChest }]) =>
      `<section class="ec-item">${tile(id)}<div><h3>${esc(name)} × ${esc(count)}</h3><p class="muted">${esc(description)}</p></div>${use(id, isChest, supplies, isAimed(id) ? (targets?.[id] ?? []) : undefined)}</section>`,
  );
  const list = cards.join('') || '<p>Réclame ton cadeau ou visite la boutique pour remplir ton sac.</p>';
  return `<section class="card"><h2>${chest()}Mes objets</h2>${list}<a class="link next" href="#shop">Boutique du jour et d’alliance</a></section>`;
}

/** `targets` are absent for items that need none. */
function use(id: string, isChest: boolean, supplies: SupplyCatalogue, targets: ItemTarget[] | undefined): string {
  if (targets && !targets.length) return `<a class="link" href="#city">${HINTS[id as keyof Targets]} ›</a>`;
  const label = isChest
    ? 'Ouvrir ce coffre'
    : id === 'module'
      ? 'Installer le kit'
      : targets
        ? 'Accélérer'
        : 'Utiliser une caisse';
  const choice = targets
    ? `<label>${id === 'module' ? 'Héros et équipement' : 'Travail à accélérer'}<select name="target" required><option value="">Choisir…</option>${targets.map((one) => target(one, targets.length === 1)).join('')}</select></label>`
    : '';
  return `<form class="fields" data-action="economy.useItem" data-id="${esc(id)}" data-projection="pack-${esc(id)}" ${quote(supplies)}>${choice}<button class="btn">${label}</button></form>`;
}

/** The only one is chosen already. */
const target = ({ key, name, seconds }: ItemTarget, only: boolean): string =>
  `<option value="${esc(key)}"${only ? ' selected' : ''}>${esc(name)}${seconds ? ` · ${esc(seconds)} s` : ''}</option>`;

const worth = ({ gold, stars }: Pick<PassChest, 'gold' | 'stars'>): string =>
  `<span class="reward"><span>${esc(gold)} or</span>${stars ? ' <span>1 étoile</span>' : ''}</span>`;

function waiting(closed: PassChest[], season: number): string {
  const ids = closed.map(({ id }) => id).join(',');
  const all =
    closed.length > 1
      ? `<button type="button" class="btn blue" data-action="economy.openChest" data-ids="${esc(ids)}">Tout ouvrir (${closed.length})</button>`
      : '';
  const cards = closed.map((entry) => {
    const name = `Passe · niv. ${esc(entry.level)}${entry.season === season ? '' : ` · S${esc(entry.season)}`}`;
    return `<li>${chest()}<span class="grow"><b>${name}</b>${worth(entry)}</span><button type="button" class="btn" aria-label="Ouvrir · ${name}" data-action="economy.openChest" data-ids="${esc(entry.id)}">Ouvrir</button></li>`;
  });
  return `<section class="card"><h2>Coffres du passe à ouvrir · ${closed.length}</h2>${all}${cards.length ? `<ul class="ec-chests">${cards.join('')}</ul>` : ''}</section>`;
}

function nextChest({ economy }: StateSnapshot): string {
  const { level, xp, premium } = economy!;
  if (level >= PASS_LEVELS) return '<section class="card"><p>Niveau maximal du passe atteint.</p></section>';
  const step = xp % PASS_STEP;
  return `<section class="card"><h2>Prochain coffre · niv. ${esc(level + 1)}</h2>${progress(step, PASS_STEP, 'Progression du prochain coffre')}${worth({ gold: CHEST_GOLD, stars: premium ? 1 : 0 })}<p>Gagne encore ${PASS_STEP - step} XP en expédition ou en guerre.</p><a class="link next" href="#expeditions">Partir en expédition</a></section>`;
}

const received = (opened: PassChest[], season: number): string =>
  `<details class="card" data-disclosure="received"><summary>Déjà reçu · saison ${esc(season)}</summary><p class="muted">Ces récompenses ont déjà été ajoutées à tes réserves.</p><ul class="ec-chests">${opened
    .toReversed()
    .map((entry) => `<li><b class="gain">✓ Niv. ${esc(entry.level)}</b>${worth(entry)}</li>`)
    .join('')}</ul></details>`;

function reserves({ player, economy, world }: StateSnapshot): string {
  const city = world?.city;
  const cells: [string, number][] = [
    ['Or', player?.gold ?? 0],
    ['Étoiles', economy!.stars],
  ];
  if (city) {
    cells.push(
      ['Vivres', city.food],
      ['Métal', city.metal],
      ['Cristaux', city.cores],
      ['Billets de recrutement', city.tickets ?? 0],
    );
  }
  const list = cells.map(([name, n]) => `<div><dt>${name}</dt><dd>${grouped(Math.floor(n))}</dd></div>`);
  return `<section class="card"><h2>Mes réserves</h2><dl class="stock">${list.join('')}</dl></section>`;
}
