/** Which of the city's formations goes with the soldiers; chosen before they leave, shown while they are away. */
import { esc, picture } from '../../kit/markup.ts';
import { attributes, note, text } from '../../kit/pieces.ts';
import type { Branch, SquadChoice, SquadHero, WorldArmy, WorldSquad, WorldState } from '../../snapshot.ts';
import type { MapChoices } from '../choices.ts';
import { POWER_SECONDS, powers } from '../games/assault/tables.ts';
import { CAST, skills } from '../siege/tables.ts';

/**
 * Lets the player choose the formation that travels with the soldiers, and shows it again on an
 * army that has left. A choice is kept in the map's squads under a sheet's key: pickSquad writes
 * it there, and squadPicker reads it at the next drawing. Between drawings pickSquad also updates
 * the page itself, and squadOrder reads the pressed button when an order is made. The three
 * therefore depend on the same attributes and on the same order of elements.
 */
const ROLES: Record<Branch, string> = { guard: 'Garde', assault: 'Assaut', scout: 'Exploration' };
/**
 * The first two heroes stand in front and the rest in support, so the order of the list carries
 * their places.
 */
const FRONT = 2;
const MOST_BONUS = 2;

/**
 * Two decimals in the Canadian French form, so 1.5 is written 1,50.
 */
const decimal = new Intl.NumberFormat('fr-CA', { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/** `mark` stands in its corner. */
export function portrait({ portrait: cell, name }: Pick<SquadHero, 'portrait' | 'name'>, mark = ''): string {
  // One number runs through three sheets of 6, 12 and further pictures. Taking off the earlier
  // sheets gives the place within the right one: cell 20 is picture 2 of the third.
  const image =
    cell < 6
      ? picture('heroes', 3, 2, cell)
      : cell < 18
        ? picture('champions', 4, 3, cell - 6)
        : picture('paragons', 4, 3, cell - 18);
  return `<span class="sq-face" title="${esc(name)}">${image}${mark}</span>`;
}

const face = (hero: SquadHero): string => portrait(hero, `<b>${esc(hero.level)}</b>`);

function faces(heroes: SquadHero[]): string {
  // The group is announced as a single image, so names and levels are gathered into one label,
  // which is escaped as a whole.
  const spoken = heroes.map(({ name, level }) => `${name} niv. ${level}`).join(', ');
  return `<span class="sq-faces" role="img" aria-label="${esc(spoken)}">${heroes.map(face).join('')}</span>`;
}

/**
 * Armies are numbered from 0 and shown from 1.
 */
const squadName = ({ army, name }: Pick<WorldSquad, 'army' | 'name'>): string =>
  `Armée ${army + 1}${name ? ` · ${esc(name)}` : ''}`;

/** A picked formation that can't leave any more is never replaced by another: soldiers go alone. */
function selected({ squads: picks }: MapChoices, squads: WorldSquad[], key: string): WorldSquad | undefined {
  const ready = squads.filter((squad) => squad.ready);
  // A stored null means soldiers alone and matches no formation, so has is needed to tell it from
  // no choice yet. Without a choice, the active formation goes if it is ready, and otherwise the
  // first ready one.
  return picks.has(key)
    ? ready.find(({ army }) => army === picks.get(key))
    : (ready.find(({ active }) => active) ?? ready[0]);
}

export function squadPicker(c: MapChoices, { squads }: Pick<WorldState, 'squads'>, key: string): string {
  if (!squads?.length) return '';
  const chosen = selected(c, squads, key);
  // The value is written as JSON for squadOrder and pickSquad to parse, and null becomes the text
  // "null". The information must come right after its button, because pickSquad shows and hides
  // the next element.
  const option = (value: SquadChoice, pressed: boolean, title: string, info: string, disabled = false): string => {
    const state = attributes({ 'data-sq': JSON.stringify(value), 'aria-pressed': String(pressed), disabled });
    return `<button type="button"${state}>${title}</button><div class="sq-info"${pressed ? '' : ' hidden'}>${info}</div>`;
  };
  const options = squads.map((squad) => {
    // Absent heroes are named in the reason. If none is absent, a formation that isn't ready gets
    // a general one.
    const absent = squad.heroes.filter(({ id }) => squad.absent.includes(id)).map(({ name }) => esc(name));
    const reason = absent.length ? `En mission · ${absent.join(', ')}` : 'Formation indisponible';
    const title = `<span>${squadName(squad)}${squad.ready ? '' : `<small>${reason}</small>`}</span>${faces(squad.heroes)}`;
    return option(
      { army: squad.army, ids: squad.ids },
      squad === chosen,
      title,
      squad === chosen || squad.ready ? lineup(squad) : '',
      !squad.ready,
    );
  });
  // Soldiers alone is pressed whenever no formation was selected, also when the one picked earlier
  // can't leave any more.
  options.push(
    option(null, !chosen, '<span>Soldats seuls</span>', '<p>Les héros restent disponibles dans la ville.</p>'),
  );
  const summary = chosen ? `<span>${squadName(chosen)}</span>${faces(chosen.heroes)}` : '<span>Soldats seuls</span>';
  return [
    `<details class="sq-picker"${attributes({ 'data-disclosure': `squad-${key}`, 'data-sq-key': key })}>`,
    `<summary><span data-sq-summary>${summary}</span></summary>`,
    ...options,
    note(
      'Modifie tes formations dans Ville → Héros. Les héros envoyés restent mobilisés jusqu’au retour de leur armée.',
    ),
    '</details>',
  ].join('');
}

function lineup(squad: WorldSquad): string {
  const { heroes } = squad;
  const line = (title: string, members: SquadHero[]): string =>
    members.length ? `<h4>${title}</h4>${members.map(member).join('')}` : '';
  // The first hero leads. An empty formation has no captain, and then the line about the power is
  // left out.
  const captain = heroes[0];
  const power = captain && Object.hasOwn(powers, captain.skill) ? powers[captain.skill] : undefined;
  const order = power
    ? `<p><b>${esc(captain!.name)} · ${power.name}</b> · ${POWER_SECONDS} s, une fois par assaut piloté. ${power.effect}</p>`
    : '';
  // A set, so two heroes with the same skill are mentioned once.
  const casts = new Set(
    heroes
      .filter(({ skill }) => Object.hasOwn(skills, skill))
      .map(({ skill }) => `${skills[skill]!.name} avec ${skills[skill]!.hint}`),
  );
  const synergies = [
    ...(squad.front ? ['Garde en avant'] : []),
    ...(squad.attack ? ['Assaut en soutien'] : []),
    ...(squad.gather ? ['Exploration en soutien'] : []),
    ...squad.branches.map(({ branch }) => `Groupe ${ROLES[branch]}`),
    ...squad.bonds.map(() => 'Lien de héros'),
  ];
  // An empty row disappears together with its heading. The factor is capped for display: 2.35
  // reads as 2,00.
  return [
    line('Avant', heroes.slice(0, FRONT)),
    line('Soutien', heroes.slice(FRONT)),
    order,
    text(
      '',
      `<b>Siège · ${[...casts].join(' · ')}</b><br>Un pouvoir par manche donne ${CAST.always} %, plus ${CAST.matched} % pour un ordre assorti et ${CAST.placed} % pour une bonne place (Garde devant, autres en soutien). Les participants verront les héros déployés dans le rapport.`,
    ),
    synergies.length ? text('', `Synergies · ${synergies.join(' · ')}`) : '',
    text(
      '',
      `Bonus de formation × ${decimal.format(Math.min(MOST_BONUS, squad.factor))} · Avec les régiments, le total est limité à × 2 avant les ordres.`,
    ),
  ].join('');
}

/**
 * Equipment is one figure, the sum of three: 2, 1 and 3 read as 6.
 */
const member = (hero: SquadHero): string =>
  `<div class="sq-hero">${face(hero)}<span><b>${esc(hero.name)}</b> ${ROLES[hero.skill]} · ${esc(hero.stars)} ★<small>Talent ${esc(hero.ability)} · Équipement ${hero.gear + hero.armor + hero.scanner}</small></span></div>`;

export const squadBadge = ({ team }: Pick<WorldArmy, 'team'>): string =>
  team
    ? `<div class="sq-badge">${faces(team.heroes)}<span>${squadName(team)}<small>${team.heroes.map(({ name }) => esc(name)).join(' · ')}</small></span></div>`
    : '';

/** The field of an order; no field at all when no formation was offered. */
export function squadOrder(form: HTMLElement): { squad?: SquadChoice } {
  const pressed = form.querySelector<HTMLElement>('[data-sq][aria-pressed=true]');
  // Soldiers alone gives a squad of null, while a form without a picker gives an object without
  // that field.
  return pressed ? { squad: JSON.parse(pressed.dataset.sq!) } : {};
}

/** Takes the pressed formation, or none, along with an order. */
export function pickSquad(c: MapChoices, choice: string, option: HTMLElement): void {
  const picker = option.closest<HTMLElement>('[data-sq-key]')!;
  const value: SquadChoice = JSON.parse(choice);
  // Null is stored and not deleted, so that the next drawing respects the choice of soldiers alone
  // and doesn't fall back to the active formation.
  c.squads.set(picker.dataset.sqKey!, value ? value.army : null);
  // Exactly one option stays pressed and open, as after a full drawing.
  for (const other of picker.querySelectorAll<HTMLElement>('[data-sq]')) {
    other.setAttribute('aria-pressed', String(other === option));
    (other.nextElementSibling as HTMLElement).hidden = other !== option;
  }
  // The summary takes over the content of the pressed button, so it names the new choice without a
  // redraw.
  picker.querySelector('[data-sq-summary]')!.innerHTML = option.innerHTML;
}
