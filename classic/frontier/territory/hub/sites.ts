/** The cities and the capital: who holds them, how to get there, and what the crown takes. */
import { tileOf } from '../../ground/lookups.ts';
import * as cityWar from '../../alliance/city-war/screens.ts';
import * as commandPost from '../../alliance/command-post/screens.ts';
import * as embassy from '../../alliance/embassy/screens.ts';
import * as room from '../../alliance/room/screens.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { coords, until } from '../../phone/kit/board.ts';
import { button, meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { caption, picture, rows } from '../../phone/kit/pieces.ts';
import { label, n, t } from '../../phone/kit/text.ts';
import { EXPANSION } from '../expansion/tables.ts';
import { holder, holds, routeTo } from '../network/rules.ts';
import * as passages from '../passages/screens.ts';
import { matchesPriority, priorityOf } from '../season/rules.ts';
import {
  CAPITAL_REGION,
  CITY_CORES,
  CORONATION,
  CROWN_POINTS,
  HOLD,
  INCOME_EVERY,
  REGIONAL_MIN,
} from '../season/tables.ts';
import { convoyCard } from './convoy.ts';
import { ownWar } from './panel.ts';
import { landmark, scene, sceneCard, sectorButton } from './pieces.ts';
import {
  bannerSite,
  comes,
  crownLine,
  isOurs,
  mayLead,
  net,
  ownerName,
  plan,
  regionAt,
  side,
  siteName,
  team,
} from './state.ts';

/** By region, the capital last. */
const sites = (phone: Phone): number[] => [...net(phone).sites].sort((a, b) => regionAt(phone, a) - regionAt(phone, b));

/** The site whose road shows: the player's choice, else what matters most to the side. */
function shownSite(phone: Phone, list: number[]): number | undefined {
  // Everything here works on tile ids, and 0 is a valid one. That is why the search tests for null
  // and undefined instead of truthiness.
  const { site } = phone.chosen.hub;
  const move = plan(phone);
  // The capital is a wish only while the side has it linked or otherwise counted in its team
  // entry. The assertion relies on the hub having turned away players without a team.
  const capital = team(phone)!.capital ? list.find((id) => tileOf(phone.v, id).kind === 'core') : undefined;
  // The order of this array is the order of preference. A wish that is not in the list of sites,
  // such as a banner on an ordinary sector, is passed over for the next one, and the first site is
  // the last resort.
  const wishes = [site, move?.kind === 'road' ? move.goal : null, bannerSite(phone), capital];
  return wishes.find((id): id is number => id !== null && id !== undefined && list.includes(id)) ?? list[0];
}

function siteButton(phone: Phone, id: number, shown: boolean): string {
  // Both marks can appear together, when the war front and the banner are on the same site.
  const mark = `${ownWar(phone)?.front === id ? '⚔ ' : ''}${bannerSite(phone) === id ? '⚑ ' : ''}`;
  const cut = net(phone).isolated.includes(id) ? ' ⊘' : '';
  const text = `<b>${mark}${siteName(phone, id)}</b><small>${coords(phone, id)} · ${ownerName(phone, id)}${cut}</small>`;
  // The leading space matters, as this is joined directly to the tw-site class name.
  const held = isOurs(phone, id) ? ' ours' : '';
  return button('twSite', `${picture('regions', regionAt(phone, id))}<span>${text}</span>`, {
    id,
    look: `tw-site${held}`,
    pressed: shown,
  });
}

function overview(phone: Phone, list: number[], shown: number | undefined): string {
  const { land, cut } = team(phone)!;
  // The isolated list can hold sites of other sides too, so it is filtered to ours before a cut
  // link is offered for inspection.
  const gap = net(phone).isolated.find((id) => isOurs(phone, id));
  // An expansion setting with no entry in the table is shown as the standard one instead of
  // breaking the panel.
  const pace = EXPANSION[phone.v.tarrowen.expansion] ?? EXPANSION.standard;
  return panel(`
    ${rows(
      row(
        t('Réseau allié', 'Allied network'),
        `<b>${land}${t(' reliés', ' linked')} · ${cut}${t(' isolés', ' isolated')}</b>`,
      ),
      row(t('Expansion IA · réglage du salon', 'AI expansion · host setting'), `<b>${label(pace)}</b>`),
    )}
    ${gap === undefined ? '' : sectorButton(phone, gap, `${t('Voir une coupure', 'Inspect a cut link')} · `)}
    <div class="tw-sites">${list.map((id) => siteButton(phone, id, id === shown)).join('')}</div>
    ${tiny(
      t(
        'Relie les secteurs par leurs côtés à un QG de ton camp. Une poche isolée conserve sa production locale, mais ne rapporte plus de points et ne permet plus de progresser.',
        'Connect sectors edge to edge to any friendly HQ. Cut-off land keeps its local production but earns no points and cannot extend your frontier.',
      ),
    )}
  `);
}

// The road to one of them.

/** The bonus of a region whose city is linked. */
function regionalBonus(phone: Phone, id: number, linked: boolean): string {
  const region = regionAt(phone, id);
  // The capital's region has no regional payment, so it gets no bonus block.
  if (region === CAPITAL_REGION) return '';
  // The team's counts are indexed by region number, and the figure includes the city itself, as
  // the text below explains.
  const count = team(phone)!.regions[region]!;
  const { nextIncome } = phone.v.tarrowen;
  const text = () => {
    // The season's end is tested first: once no payment is to come, neither a promise nor a
    // countdown would be true.
    if (!comes(phone, nextIncome))
      return t('Dernière prime régionale déjà versée.', 'The last regional payment has passed.');
    // Both conditions are needed. Enough linked sectors without the city, or the city without
    // enough sectors, leads to the text that explains what is missing.
    if (linked && count >= REGIONAL_MIN) {
      const secured = t(
        `Région contrôlée. Chaque membre gagne ${CITY_CORES} cristaux dans `,
        `Region secured. Each member gets ${CITY_CORES} crystals in `,
      );
      return secured + until(phone, nextIncome);
    }
    return t(
      `Relie cette ville et au moins ${REGIONAL_MIN} secteurs de la région, ville comprise. Chaque membre gagnera ${CITY_CORES} cristaux toutes les ${INCOME_EVERY / 60} min.`,
      `Connect this city and at least ${REGIONAL_MIN} regional sectors, including the city. Each member will earn ${CITY_CORES} crystals every ${INCOME_EVERY / 60} min.`,
    );
  };
  return `
    ${row(t('Secteurs reliés dans la région', 'Linked sectors in region'), `<b>${count} / ${REGIONAL_MIN}</b>`)}
    <div class="good">${meter(count / REGIONAL_MIN)}</div>
    <p>${text()}</p>
  `;
}

/** The way there: legal captures first, else the way as it would be. */
function way(phone: Phone, id: number): string {
  const { v, m } = phone;
  const known = net(phone);
  // Passing the targets limits the route to sectors the player may capture now. An empty result
  // means that no such route exists at this moment.
  const legal = routeTo(v, known, side(phone), id, new Set(m.targets));
  // The second search drops that limit, so the player still sees where the road would run when a
  // sector on it cannot be taken yet.
  const path = legal.length ? legal : routeTo(v, known, side(phone), id);
  // The starting tile is skipped, and the first tile that is not ours is the next one to take. If
  // there is none, because the path is empty or all ours, there is nothing to suggest.
  const first = path.slice(1).find((tile) => !isOurs(phone, tile));
  if (first === undefined) return '';
  const step = (tile: number) => {
    // The next capture is marked first, then land that is ours and linked. The rest of the path
    // gets no mark, including isolated land of ours.
    const look = tile === first ? 'next' : holds(v, known, side(phone), tile) ? 'held' : '';
    return button('twTile', `${landmark(phone, tile)}<span>${coords(phone, tile)}</span>`, { id: tile, look });
  };
  // Even the fallback route may begin with a sector open to capture, so this is tested by itself
  // instead of being inferred from which search succeeded.
  const open = m.targets.includes(first);
  return `
    ${tiny(t('Itinéraire proposé', 'Suggested route'))}
    <div class="tw-way">${path.map(step).join('')}</div>
    ${sectorButton(
      phone,
      first,
      `${open ? t('Prochaine tarrowen', 'Next capture') : t('Secteur occupé', 'Sector busy')} · `,
      open ? 'vr-go vr-wide' : 'vr-wide vr-open',
    )}
  `;
}

function advice(phone: Phone, id: number, linked: boolean, locked: boolean): string {
  const { need } = net(phone);
  // An embassy reason about the site's holder overrides the rest, since directions for an attack
  // would be of no use while it applies.
  if (embassy.why(phone, holder(net(phone), phone.v.tiles[id]))) return embassy.sector(phone, id);
  // A locked capital shows the city count in place of a route, because the cities have to come
  // first.
  if (locked) {
    const text = t('Villes reliées pour ouvrir la capitale', 'Connected cities needed for the capital');
    return `<p class="vr-note">${text} · <b>${team(phone)!.cities} / ${need}</b></p>`;
  }
  const steps = way(phone, id);
  // An empty way is normal for a site already linked, so nothing is said then. For an unlinked
  // site it means no route was found, and the player gets a hint on what to check.
  if (steps || linked) return steps;
  const closed = t(
    'Aucune route ouverte. Vérifie les QG et tes liaisons.',
    'No open route. Check nearby HQs and links.',
  );
  return `<p class="vr-note">${closed}</p>`;
}

function road(phone: Phone, id: number): string {
  const ours = isOurs(phone, id);
  // Owning a site and having it linked are different things: ours goes by the owner, linked by the
  // network. A city cut off from every HQ is ours but not linked.
  const linked = holds(phone.v, net(phone), side(phone), id);
  // The lock applies to a core tile that is not ours while the side has too few linked cities.
  // With 2 cities and a need of 3 it is locked, and with 3 it opens. A need of 0 cannot lock it.
  const locked = tileOf(phone.v, id).kind === 'core' && !ours && team(phone)!.cities < net(phone).need;
  // The order matters: linked is tested before ours, so reaching the second line means the site is
  // owned but cut off.
  const state = () => {
    if (linked) return t('Relié à un QG', 'Connected to HQ');
    if (ours) return t('Territoire isolé', 'Isolated territory');
    return locked ? t('Accès verrouillé', 'Access locked') : t('Objectif à conquérir', 'Tarrowen objective');
  };
  const place = `${coords(phone, id)} · ${ownerName(phone, id)}`;
  // The banner control is built only for players who may lead. The same press sets or removes the
  // banner, so the label depends on whether it is already here.
  const pin = () =>
    control(
      phone,
      'twPin',
      bannerSite(phone) === id ? t('Retirer la bannière', 'Remove banner') : t('⚑ Fixer le cap', '⚑ Set objective'),
      { id, look: '' },
    );
  return `<section class="vr-panel tw-road">
    ${caption(picture('regions', regionAt(phone, id)), place, siteName(phone, id), state())}
    ${regionalBonus(phone, id, linked)}
    ${advice(phone, id, linked, locked)}
    <div class="tw-actions">
      ${button('twTile', t('Voir sur la carte', 'Show on map'), { id })}
      ${mayLead(phone) ? pin() : ''}
    </div>
  </section>`;
}

// The crown.

function capital(phone: Phone): string {
  const { need } = net(phone);
  const { hold } = phone.v.tarrowen;
  // The count stops at the need so that extra cities do not read as 5 / 3 or push the meter past
  // full.
  const count = Math.min(need, team(phone)!.cities);
  const access =
    count < need
      ? `${count} / ${need}${t(' villes reliées', ' connected cities')}`
      : t('La capitale est accessible par le front.', 'The capital can be reached from the frontier.');
  // A running hold, whichever side it belongs to, replaces city progress with elapsed time. With a
  // HOLD of 600 and 150 gone, the meter stands at 0.25.
  const progress = () => {
    if (hold) return `<div class="time">${meter((phone.v.time - hold.start) / HOLD)}</div>`;
    // A need of 0 gives no meter, which also avoids dividing by zero. The sentence about
    // connecting cities is left out in the same case.
    return need ? meter(count / need) : '';
  };
  const cities = t(
    `Relie ${need} villes à un QG allié pour attaquer la capitale. `,
    `Connect ${need} cities to an allied HQ to attack the capital. `,
  );
  // The amounts are read from the rules tables so that the text stays in step with them. The
  // points are shared out, while crystals and tickets go to each member.
  const { points, cores, tickets } = CORONATION;
  const held = t(
    `Tiens la capitale et les liaisons pendant ${HOLD / 60} min. Une coupure remet le compte à zéro.`,
    `Hold the capital and keep the links for ${HOLD / 60} min. A broken link resets the timer.`,
  );
  return sceneCard(
    scene('regions', CAPITAL_REGION, t('Saison ', 'Season ') + phone.v.season, crownLine(phone), access),
    progress(),
    `<p>${need ? cities : ''}${held}</p>`,
    tiny(
      t(
        `Premier couronnement de la saison par commandant et par camp. Partagez ${n(points)} points et recevez chacun ${cores} cristaux et ${tickets} billets. Le règne rapporte ensuite ${CROWN_POINTS} points à partager toutes les ${INCOME_EVERY / 60} min.`,
        `First coronation per commander and side each season. Share ${n(points)} points and get ${cores} crystals and ${tickets} tickets each. A reigning side then shares ${CROWN_POINTS} points every ${INCOME_EVERY / 60} min.`,
      ),
    ),
  );
}

/** The lower half of the map tab. */
export function territories(phone: Phone): string {
  const list = sites(phone);
  const shown = shownSite(phone, list);
  // With no sites on the map, shown is undefined and the road is left out, but the overview and
  // the capital panel remain. The test is against undefined because 0 is a valid tile id.
  return overview(phone, list, shown) + (shown === undefined ? '' : road(phone, shown)) + capital(phone);
}

// On the card of a sector.

function priorityHint(phone: Phone, id: number): string {
  const rule = priorityOf(phone.v);
  const tile = tileOf(phone.v, id);
  const mine = tile.owner === phone.m.id;
  // A rule without a kind rewards fortifying, which concerns the player's own sectors, so other
  // sectors get no hint. A rule with a kind may match land that is still to be taken, so its owner
  // does not matter.
  if (!rule.kind && !mine) return '';
  if (matchesPriority(rule, tile)) return tiny(`${t('Priorité de saison · ', 'Season priority · ')}${label(rule)}`);
  // Getting here means the sector does not match. Advice to fortify makes sense only when the rule
  // has no kind and the sector is not a base.
  return rule.kind || tile.kind === 'base'
    ? ''
    : tiny(t('Fortifie ce secteur pour la prime de saison.', 'Fortify this sector for the season bonus.'));
}

/** What the season means for a sector. */
export function sector(phone: Phone, id: number): string {
  const tile = phone.v.tiles[id];
  // The id may have no tile, and the viewer may have no team. Both are settled here because the
  // parts below depend on them.
  if (!tile || !team(phone)) return '';
  const name = siteName(phone, id);
  // A city or capital goes by its own name. For an ordinary sector siteName is used as the name of
  // its region, so the words in front make clear that the button leads to the region's site.
  const region = objectiveTile(tile) ? name : t('Région de ', 'Region of ') + name;
  const cut = net(phone).isolated.includes(id) ? t(' · Isolé', ' · Isolated') : '';
  // Each part returns an empty string when it has nothing to say, so they can simply be joined.
  // The convoy card is added only on the tile where the convoy stands.
  return [
    commandPost.sector(phone, id),
    embassy.sector(phone, id),
    cityWar.sector(phone, id),
    passages.hint(phone, id),
    phone.v.tarrowen.convoy?.tile === id ? convoyCard(phone) : '',
    priorityHint(phone, id),
    button('twRegion', `<span class="vr-flex">${region}${cut}</span> ›`, { id, look: 'vr-wide vr-open' }),
    room.share(phone, id),
  ].join('');
}
