/** The sheet of the selected land, and the button that opens it. */
import { esc, longDate } from '../../kit/markup.ts';
import { attributes, box, fold, link, submit, text } from '../../kit/pieces.ts';
import { shield } from '../../kit/shield.ts';
import type { AllianceListing, Attack, PlayerSnapshot, Territory } from '../../snapshot.ts';
import { OFFICER } from '../../social/rules.ts';
import { planLink } from '../campaign/panel.ts';
import { button, cityButton, icon, timer, words } from '../markup.ts';
import type { MapChoices } from '../choices.ts';
import { EDITABLE } from '../../ground/siege-orders.ts';
import { defenseRow, depotCard } from '../defense/panel.ts';
import { deployment, detachment, rallyCard, relocation, resourceIcon } from '../dispatch/panel.ts';
import type { RampartGate } from '../events/gates.ts';
import { encounterCard, encounterIcon, fieldAction, rampartCard } from '../events/panel.ts';
import { siteCard } from '../../outbreak/sites.ts';
import type { CityPlace } from '../../ground/geometry.ts';
import { terrainName } from '../landscape/terrain.ts';

/**
 * Places of the two parts in a split name: "Mine · Valbrume" gives "Mine" at KIND and "Valbrume"
 * at OWN.
 */
const [KIND, OWN] = [0, 1];
/**
 * A name without the separator gives a single part, so OWN then reads undefined and the caller
 * needs a fallback.
 */
const nameParts = ({ name }: Territory): string[] => name.split(' · ');

/**
 * Only the first part of the name fits here. It is escaped before the call because `words` puts
 * its arguments into the markup as they are.
 */
export const selection = (t: Territory): string =>
  resourceIcon(t) + words(esc(nameParts(t)[KIND]), `Région ${t.region} · ${t.x}, ${t.y}`);

interface SheetContext {
  c: MapChoices;
  s: PlayerSnapshot;
  /**
   * Keyed by alliance id; an owner that has no entry is shown as neutral land.
   */
  groups: Map<number, AllianceListing>;
  /**
   * Gates of any sector: the sheet picks those whose army stands in this land, whereas `cities`
   * comes already narrowed down.
   */
  gates: RampartGate[];
  /** Placed in this land. */
  cities: CityPlace[];
  now: number;
}

/** What can be done here comes first; what else there is to know stands below, folded. */
export function sheet(t: Territory, { c, s, groups, gates, cities, now }: SheetContext): string {
  const world = s.world;
  const { alliance } = s.social;
  const { frontier, armies } = world;
  // Without an alliance this is false, whatever the owner's number.
  const ally = !!alliance && t.owner === alliance.id;
  // While an army is being redirected, the rallies and the player's own detachments are left out
  // of the sheet.
  const free = !c.redirect;
  const here = armies.filter(({ sector }) => sector === t.id);
  // Counts armies of every player, but only those on guard: guards of 300 and 200 beside 400 in
  // another phase make 500; none make 0.
  const forces = here.filter(({ phase }) => phase === 'guard').reduce((sum, { count }) => sum + count, 0);
  // Either an editable phase or the army's own `canRedirect` is enough, but the army must be the
  // player's.
  const own = here.filter((army) => army.player === s.player.id && (EDITABLE.includes(army.phase) || army.canRedirect));
  // The territory's id alone doesn't settle it: the occupation must also belong to the player's
  // world.
  const occupation = s.war?.occupation.find(({ territory, world: id }) => territory === t.id && id === s.player.world);
  // The order here is the order on the page. A piece that doesn't apply yields false, undefined or
  // an empty string; the filter drops these, since `join` would write false out as a word.
  return [
    header(t, groups),
    ...gates.filter(({ army }) => army.sector === t.id).map(rampartCard),
    ...(alliance?.attacks ?? []).filter(({ sector }) => sector === t.id).map(threat),
    ...(free ? world.rallies.filter(({ sector }) => sector === t.id).map((rally) => rallyCard(c, rally, s)) : []),
    deployment(c, s, t, forces),
    planLink(c, s, t),
    frontier && [frontier.sector, frontier.source].includes(t.id) ? defenseRow(frontier, encounterIcon) : '',
    depotCard(
      world.depots.find(({ sector, until }) => sector === t.id && until > s.now),
      icon,
    ),
    ...world.encounters.filter(({ sector }) => sector === t.id).map(encounterCard),
    ...(free ? own.map((army) => detachment(c, army, now)) : []),
    world.battles?.some(({ sector }) => sector === t.id) && link('battles', 'btn wide', 'Voir les bilans de bataille'),
    occupation && text('', `Occupation temporaire · ${esc(occupation.name)} jusqu’au ${longDate(occupation.until)}`),
    s.war?.landmark?.territory === t.id && text('', esc(s.war.landmark.name)),
    ...cities.map(cityButton),
    fieldAction(world, t.id),
    relocation(world, t, ally, cities.length, now),
    siteCard(s.war, t.id),
    share(t, alliance?.rank),
  ]
    .filter(Boolean)
    .join('');
}

/** Why to reinforce a land of ours, and for how long that helps. */
const threat = ({ enemy, count, until }: Attack): string =>
  text('wm-obstacle', `<b>Attaque · ${esc(enemy)}</b> · ${count} soldats · décision dans `, timer(until));

function header(t: Territory, groups: Map<number, AllianceListing>): string {
  const owner = groups.get(t.owner);
  const [kind, own] = [nameParts(t)[KIND], nameParts(t)[OWN]];
  // The label reads the whole name, as the heading itself splits it and puts the sector's number
  // between. A name of one part stands in both places.
  const name = `<h3${attributes({ 'aria-label': t.name })}><small>${esc(kind)} · ${t.id}</small>${esc(own ?? kind)}</h3>`;
  const where = `<small>Région ${t.region} · ${terrainName(t)} · ${t.x}, ${t.y}</small>`;
  // Empty parts go before the join, so an owner without a tag leaves no double space.
  const holder = owner
    ? `${shield(owner.badge, owner.color)}<span>${[owner.badge, owner.tag, owner.name].filter(Boolean).map(esc).join(' ')}</span>`
    : '<span>Terre neutre</span>';
  return `<header class="wm-place">${resourceIcon(t)}${box('', name, where)}<b class="wm-owner">${holder}</b></header>`;
}

/**
 * Outside an alliance the rank arrives undefined and becomes 0, which removes the button for the
 * alliance's chat.
 */
function share(t: Territory, rank = 0): string {
  // The land's name is only a placeholder: a field left untouched submits an empty label.
  const label = attributes({
    name: 'wm-label',
    'aria-label': 'Nom du repère',
    maxlength: 40,
    placeholder: t.name,
  });
  // A button without a type submits its form, so this one sends the same label with `shared` set
  // to "yes".
  const forAll = rank >= OFFICER && '<button class="btn" name="shared" value="yes">Repère d’alliance</button>';
  return fold(
    `pin-${t.id}`,
    `${icon(9)}Repère et partage`,
    '',
    `<form class="wm-pin" data-id="${t.id}"><input${label}>${box('wm-pair', submit('Favori privé'), forAll)}</form>`,
    text('', 'Envoyer les coordonnées dans le chat'),
    box(
      'wm-pair',
      button({ wmShare: 'world' }, 'btn', 'Monde', { 'aria-label': 'Monde · envoyer les coordonnées' }),
      rank > 0 &&
        button({ wmShare: 'alliance' }, 'btn', 'Alliance', { 'aria-label': 'Alliance · envoyer les coordonnées' }),
    ),
  );
}
