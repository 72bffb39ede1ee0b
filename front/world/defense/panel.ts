/** The frontier defence: a shared event that commanders call each other to, and the depots that it opens. */
import { DEPOT, SHARED } from '../../ground/encounters.ts';
import { esc } from '../../kit/markup.ts';
import { box, fold, note, section, text } from '../../kit/pieces.ts';
import type { Depot, FrontierDefense, PlayerSnapshot, Territory } from '../../snapshot.ts';
import { defended } from '../dispatch/panel.ts';
import { button, row, timer, words } from '../markup.ts';
import { appeal } from './call.ts';
import { SECTOR_HEIGHT, SECTOR_WIDTH } from '../../ground/geometry.ts';
import { TRAILS } from '../../ground/travel.ts';
import { LEAST_GOLD, MOST_GOLD } from '../games/hunt/tables.ts';
import { SECONDS } from '../games/tables.ts';
import { titanCard } from '../games/titan/card.ts';

/**
 * Draws a frontier event as HTML strings in three sizes: a shortcut button, a list row and a full
 * card. The snapshot and the icon callbacks go in and markup comes out, with no state kept between
 * calls. The card reads the event's flags and progress, chooses its parts from them and joins them
 * in order. Helpers with nothing to show return an empty string, so their results can be joined
 * without further tests.
 */
type Icon = (cell: number) => string;
type EventIcon = (e: FrontierDefense) => string;
type LandIcon = (t: Territory) => string;

const wins = (n: number): string => `${n} victoire${n === 1 ? '' : 's'}`;

/**
 * Victories may go past the goal, but the fraction and the bar stop there: 5 victories for a goal
 * of 2 read as 2/2.
 */
const capped = ({ progress, goal }: FrontierDefense): number => Math.min(progress, goal);

export function shortcut(e: FrontierDefense, icon: EventIcon): string {
  const count = `${capped(e)}/${e.goal}`;
  // The spoken label keeps the count even when a finished event shows a check mark in its place.
  const said = `Défendre le secteur ${e.sector}, ${count} commandants victorieux`;
  return button(
    { wmDefense: true },
    `wm-defense${e.done ? ' secured' : ''}`,
    `${icon(e)}<span>Défendre</span><b class="count">${e.done ? '✓' : count}</b>`,
    { 'aria-controls': 'wm-defense-panel', 'aria-label': said },
  );
}

export const defenseRow = (e: FrontierDefense, icon: EventIcon): string =>
  row(
    { wmDefense: true },
    icon(e),
    `${e.done ? 'Frontière défendue' : 'Défendre la frontière'} · ${e.sector}`,
    `${wins(e.progress)} · Fin dans ${timer(e.end)}`,
  );

export function depotCard(depot: Depot | null | undefined, icon: Icon): string {
  if (!depot) return '';
  const { id, sector, until, mine, can, reason } = depot;
  // The last part has three states, tested in this order: a share already received, a share that
  // can be taken, and the reason for a refusal.
  return section(
    'wm-depot',
    box('wm-identity', icon(5), words(`Dépôt · secteur ${sector}`, `Disponible encore ${timer(until)}`)),
    text('row', `${icon(12)}+${DEPOT.food} vivres ${icon(13)}+${DEPOT.metal} métal`),
    mine
      ? '<b class="gain">✓ Tu as reçu ta part.</b>'
      : can
        ? button({ wmDepot: id }, 'btn blue wide', 'Récupérer ma part')
        : note(esc(reason)),
  );
}

/** Lands around the defended one, where marches are fast now. */
function routes(s: PlayerSnapshot, e: FrontierDefense, icon: LandIcon): string {
  const { territories = [], alliance } = s.social;
  // Sectors count from 1 and the array from 0, so sector 12 is read at index 11. This holds as
  // long as the territories stay in sector order.
  const middle = territories[e.sector - 1];
  if (!middle) return '';
  // Distances are measured in sectors. The land itself scores 0 and one a full width away scores
  // 1, so both stay; one a width and a height away scores 2 and drops out.
  const rows = territories
    .filter((t) => Math.abs(t.x - middle.x) / SECTOR_WIDTH + Math.abs(t.y - middle.y) / SECTOR_HEIGHT <= 1)
    .map((t) => {
      // Allied land is tested first, so it is not offered as a target. An empty text from defended
      // means no garrison to announce, and the land is then shown as open.
      const status =
        alliance && t.owner === alliance.id
          ? 'Terre alliée'
          : t.available
            ? defended(s, t) || 'Tarrowen ouverte'
            : t.owner
              ? 'Terre occupée'
              : 'Terre neutre';
      return row({ wmConquer: t.id }, icon(t), `${esc(t.name.split(' · ')[0])} · ${t.id}`, status);
    });
  return fold(
    `routes-${e.id}`,
    'Choisir une terre sur la piste',
    '',
    note(
      'Les nouvelles marches vers ces terres prennent deux fois moins de temps. Pour conquérir, ouvre une terre accessible à ton alliance et envoie des soldats.',
    ),
    ...rows,
  );
}

function play(e: FrontierDefense): string {
  // A refusal is shown only to a player who has not won yet; after a victory the replay button
  // stays, whatever can says.
  if (!e.can && !e.mine) return note(esc(e.reason));
  // The order matters: a player's own victory comes before a fight in progress, and that one
  // before the state of the shared event.
  const label = e.mine
    ? 'Rejouer sans gain'
    : e.hunt?.status === 'active'
      ? 'Reprendre la défense'
      : e.done
        ? 'Combattre pour ma prime'
        : `Repousser le loup · ${SECONDS.hunt} s`;
  return button({ wmEncounter: e.id }, e.mine ? 'btn wide' : 'go wide', label);
}

function call(s: PlayerSnapshot, e: FrontierDefense): string {
  // Only the world and alliance rooms count, and only where the player may write. With neither,
  // the whole fold is left out.
  const rooms = s.social.rooms.filter(({ key, write }) => write && (key === 'world' || key === 'alliance'));
  if (e.done || !rooms.length) return '';
  const buttons = rooms.map(({ key }) =>
    button({ wmCall: key }, 'btn', `Envoyer · ${key === 'world' ? 'Monde' : 'Alliance'}`),
  );
  return fold(
    `appel-${e.id}`,
    'Appeler un autre commandant',
    'wm-appeal',
    text('', appeal(e)),
    box('wm-pair', ...buttons),
  );
}

function cooperation(e: FrontierDefense): string {
  const { progress, goal, defenders, done } = e;
  // The list of names can be shorter than the count: 5 victories with 3 names add " et 2 de plus".
  const more = progress > defenders.length ? ` et ${progress - defenders.length} de plus` : '';
  const promise = done
    ? `Pistes et dépôt prolongés à ${TRAILS.together} h. Chaque vainqueur reçoit ${SHARED.frontier.gold} or en plus.`
    : `Une deuxième victoire par un autre commandant prolonge les pistes et le dépôt à ${TRAILS.together} h. Chacun gagne ${SHARED.frontier.gold} or de plus.`;
  return box(
    'wm-together',
    `<b>${capped(e)} / ${goal} commandants</b>`,
    `<progress class="good" aria-label="Défense commune" max="${goal}" value="${capped(e)}"></progress>`,
    defenders.length > 0 && text('', defenders.map(esc).join(' · '), more),
    note(promise),
  );
}

function previous(s: PlayerSnapshot, { previous: last }: FrontierDefense): string {
  if (!last) return '';
  // The old result stays visible after its trail has closed; only the countdown goes.
  const open = last.until > s.now ? ` · Piste ouverte encore ${timer(last.until)}` : '';
  return note(`Défense précédente · secteur ${last.sector} ${wins(last.progress)}${open}`);
}

export function defenseCard(s: PlayerSnapshot, eventIcon: EventIcon, icon: Icon, landIcon: LandIcon): string {
  const { frontier: e, depots, titan } = s.world;
  if (!e) return '';
  // A missing list or land gives an empty name, and the card is still drawn.
  const name = s.social.territories?.[e.sector - 1]?.name.split(' · ')[0] ?? '';
  const open = depots.filter(({ until }) => until > s.now);
  // The depot of this event gets the full card, and the other open ones become rows that lead to
  // their sectors. When none matches, depot is undefined and all the open ones are listed.
  const depot = open.find(({ id }) => id === e.id);
  const others = open.filter((other) => other !== depot);
  const rows = others.map((other) =>
    row(
      { wmDepotMap: other.sector },
      icon(5),
      `Secteur ${other.sector} · ${other.mine ? 'Part reçue' : 'Dépôt'}`,
      timer(other.until),
    ),
  );
  // Two parts change place. The fight button stands near the top until the player has won, then
  // near the end as a replay. The call for help stands below the cooperation box at 0 victories,
  // above it at 1, and is gone from 2 on.
  return [
    `<section class="wm-defense-card${e.done ? ' secured' : ''}">`,
    box('wm-identity wm-wolf', eventIcon(e), wolf(e, name)),
    e.mine ? '<b class="ok">✓ Ta victoire compte pour cette défense.</b>' : play(e),
    titanCard(titan),
    !e.mine && e.echo
      ? text('', 'Rejoins l’écho bleu du premier défenseur pour gagner un bouclier à chaque vague.')
      : '',
    e.progress
      ? ''
      : text(
          '',
          `Glisse pour viser et esquiver la glace. Gagne ${LEAST_GOLD.giant} à ${MOST_GOLD.giant} or et ouvre un dépôt pour tous. Les marches alentour prennent moitié moins de temps pendant ${TRAILS.defence} h.`,
        ),
    depotCard(depot, icon),
    e.progress === 1 ? call(s, e) : '',
    cooperation(e),
    e.progress ? '' : call(s, e),
    e.until > s.now ? `<b>Trajets réduits de moitié · ${timer(e.until)}</b>${routes(s, e, landIcon)}` : '',
    box(
      'wm-pair',
      button({ wmClose: true }, 'btn', 'Voir la carte'),
      button({ wmConquer: e.sector }, 'btn', `Territoire · ${e.sector}`),
    ),
    e.mine ? play(e) : '',
    rows.length ? `<h3>Autres dépôts ouverts</h3>${rows.join('')}` : '',
    previous(s, e),
    '</section>',
  ].join('');
}

function wolf({ done, progress, name, sector, end }: FrontierDefense, land: string): string {
  // Done is tested before progress, because a finished event has victories too and would otherwise
  // still ask for help.
  const status = done ? 'Frontière défendue' : progress ? 'Un autre commandant peut aider' : 'Le loup approche';
  return box(
    '',
    `<small>${status}</small><h3>${esc(name)}</h3>`,
    `<b>${esc(land)} · ${sector}</b><small>Fin dans ${timer(end)}</small>`,
  );
}
