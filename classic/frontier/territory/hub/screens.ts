/*
 * Assembles the hub dialog from its four tabs and handles the presses made in it. The screens read
 * the player's current choices from phone.chosen.hub, and the taps write to that same object or
 * send orders through phone.send. Launching a plan or declaring war takes two presses: the first
 * stores the choice, and the second sends the order if its id still matches. Most taps just change
 * state, while those that lead to a site also set the tab, since a site's road is drawn on the map
 * tab.
 */
import * as cityWar from '../../alliance/city-war/screens.ts';
import * as commandPost from '../../alliance/command-post/screens.ts';
import * as embassy from '../../alliance/embassy/screens.ts';
import * as jointFront from '../../alliance/joint-front/screens.ts';
import { current } from '../../alliance/joint-front/panel.ts';
import type { Order } from '../../engine/commands.ts';
import * as isles from '../../events/isles/screens.ts';
import { button, launch, shortcuts } from '../../phone/kit/markup.ts';
import { openDialog, scrollTop, showSector, showTab } from '../../phone/kit/navigation.ts';
import type { Phone, Screens, Tap } from '../../phone/kit/phone.ts';
import { caption, picture } from '../../phone/kit/pieces.ts';
import { t } from '../../phone/kit/text.ts';
import type { PlanId, ProjectId } from '../season/tables.ts';
import { caravan, convoyCard } from './convoy.ts';
import { nextMoveCard } from './next-move.ts';
import { type HubTab, openReview, ownWar } from './panel.ts';
import { projects } from './projects.ts';
import { ranks } from './ranks.ts';
import { results } from './results.ts';
import { territories } from './sites.ts';
import { shortStanding } from './standing.ts';
import { bannerSite, crownLine, net, phaseLine, plan, regionAt, siteName, team } from './state.ts';
import { wars } from './wars.ts';

export { season } from './ranks.ts';
export { sector } from './sites.ts';

/** The way to the hub on other screens: the war, the side's banner or the crown. */
export function home(phone: Phone): string {
  const own = team(phone);
  if (!own) return '';
  const war = ownWar(phone);
  const site = bannerSite(phone);
  // A war comes before the banner and the banner before the crown, so the most pressing news wins.
  // The site is compared with null because a tile id of 0 is a real site.
  const news = () => {
    if (war) return phaseLine(phone, war);
    return site === null ? crownLine(phone) : `⚑ ${siteName(phone, site)}`;
  };
  const land = `${own.land}${t(' reliés', ' linked')} · ${own.cities}${t(' villes', ' cities')}`;
  return button('twOpen', caption(picture('regions', war ? 5 : 4), 'Tarrowen', news(), land), {
    id: war ? 'war' : 'map',
    look: 'vr-launch',
  });
}

// The hub.

const links = (phone: Phone): string =>
  shortcuts(
    launch('pvHome', 'province', t('Provinces et décrets', 'Provinces and edicts')) +
      isles.link(phone) +
      commandPost.link(phone) +
      embassy.link(phone) +
      cityWar.link(phone),
  );

function map(phone: Phone): string {
  // With a joint front under way, the next move card gives way to a short standing so that two
  // calls to action do not compete. A plan to defend is the exception and keeps its card.
  const busy = current(phone) && plan(phone)?.kind !== 'defend';
  // An empty convoy card is falsy, so the button to the convoy dialog takes its place when there
  // is nothing to show.
  return [
    jointFront.card(phone),
    busy ? shortStanding(phone) : nextMoveCard(phone),
    links(phone),
    convoyCard(phone) || launch('twConvoy', 'convoy', t('Convois de ravitaillement', 'Supply convoys')),
    territories(phone),
  ].join('');
}

/**
 * The keys are the tab ids carried by the buttons and stored in the hub's choices, and their order
 * here is the order on screen. The Record type demands an entry for each HubTab.
 */
const TABS: Record<HubTab, { fr: string; en: string; body: (phone: Phone) => string }> = {
  map: { fr: 'Carte', en: 'Map', body: map },
  war: { fr: 'Guerres', en: 'Wars', body: (phone) => wars(phone) + links(phone) },
  projects: { fr: 'Projets', en: 'Projects', body: (phone) => projects(phone) + links(phone) },
  rank: { fr: 'Rangs', en: 'Ranks', body: (phone) => ranks(phone) + links(phone) },
};

function world(phone: Phone): string {
  // The tab bodies assert that the player has a team, so this check must come before they run.
  if (!team(phone)) return '';
  const { tab } = phone.chosen.hub;
  const choice = ([id, { fr, en }]: [string, { fr: string; en: string }]) =>
    button('twTab', t(fr, en), { id, pressed: id === tab });
  return `<div class="tw-tabs"><div class="vr-tabs">${Object.entries(TABS).map(choice).join('')}</div></div>
    ${TABS[tab].body(phone)}`;
}

export const dialogs: Screens['dialogs'] = { twWorld: world, twConvoy: caravan, twResults: results };

// Presses.

const chosen = ({ chosen: { hub } }: Phone) => hub;

function openTab(phone: Phone, id: string): void {
  // The id comes from a button as plain text. Checking own keys makes the cast below true and also
  // turns down inherited names such as toString.
  if (!Object.hasOwn(TABS, id)) return;
  chosen(phone).tab = id as HubTab;
  // Changing tabs drops a half-made war challenge, so it has to be chosen again before it can be
  // sent.
  chosen(phone).rival = '';
  scrollTop(phone);
}

/** Shows the road to a site, and brings it into view. */
const road: Tap = (phone, id) => {
  // Both fields are set because the road is drawn on the map tab for the chosen site.
  Object.assign(chosen(phone), { site: Number(id), tab: 'map' });
  // The redraw has to come before the query, as the road section for the new site is not in the
  // dialog until then. The optional call covers a dialog with no road.
  phone.render();
  phone.regions.modal.querySelector('.tw-road')?.scrollIntoView({ block: 'start' });
  return false;
};

export const taps: Screens['taps'] = {
  twReview: (phone, id) => openReview(phone, Number(id)),
  twBreakdown(phone) {
    chosen(phone).expanded = !chosen(phone).expanded;
  },
  twTile: (phone, id) => showSector(phone, Number(id)),
  twAlliance: (phone) => showTab(phone, 'alliance'),
  twOpen(phone, id) {
    openTab(phone, id);
    // Opening the map this way forgets the last chosen site, so the screen falls back to what
    // matters most to the side.
    if (id === 'map') chosen(phone).site = null;
    openDialog(phone, 'twWorld');
  },
  twTab: openTab,
  twSite: road,
  twRoute: road,
  twJointRoute: road,
  twFront: road,
  twRegion(phone, id) {
    const region = regionAt(phone, Number(id));
    // Any sector can be pressed, so it is traced to its region and then to the site in that
    // region. If none is found, null leaves the choice to the map tab.
    chosen(phone).site = net(phone).sites.find((site) => regionAt(phone, site) === region) ?? null;
    chosen(phone).tab = 'map';
    openDialog(phone, 'twWorld');
  },
  twPin: (phone, id) => phone.send({ type: 'objective', tile: Number(id) }),

  twSelectPlan(phone, id) {
    const hub = chosen(phone);
    // Pressing the selected plan again clears it.
    hub.operation = hub.operation === id ? '' : (id as PlanId);
  },
  twPlan(phone, id) {
    const hub = chosen(phone);
    // The order goes out only for the plan now selected. The selection is cleared before sending,
    // so a second press does nothing until the plan is picked again.
    if (!hub.operation || hub.operation !== id) return;
    hub.operation = '';
    phone.send({ type: 'warPlan', id });
  },
  twJoin: (phone, id) => phone.send({ type: 'warJoin', id: id as PlanId }),
  twChallenge(phone, id) {
    chosen(phone).rival = id;
  },
  twCancel(phone) {
    chosen(phone).rival = '';
  },
  twWar(phone, id) {
    const hub = chosen(phone);
    // War needs the same two steps as a plan: twChallenge names the rival, and this press must
    // carry the same id.
    if (!hub.rival || hub.rival !== id) return;
    hub.rival = '';
    phone.send({ type: 'war', id });
  },

  twPacks(phone, key) {
    const [id, size] = key.split('-');
    chosen(phone).packs[id as ProjectId] = Number(size);
  },
  twDonate(phone, key) {
    // The key packs three values with hyphens, so a project id must not contain one. For a key of
    // the form id-2-5, the level is 2 and the count is 5.
    const [id, level, count] = key.split('-');
    phone.send({
      type: 'project',
      id: id as ProjectId,
      level: Number(level),
      count: Number(count) as Order<'project'>['count'],
    });
  },

  twArmy(phone, id) {
    chosen(phone).army = Number(id);
  },
  twSend(phone, key) {
    // This key is split on colons, so an id with hyphens stays whole. For id:3:40, army 3 carries
    // 40.
    const [id = '', army, count] = key.split(':');
    phone.send({ type: 'convoy', id, army: Number(army), count: Number(count) });
  },
  twRecall: (phone, id) => phone.send({ type: 'recall', army: Number(id) }),
};
