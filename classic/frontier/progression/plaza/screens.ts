/*
 * Builds the plaza dialogs as markup, turns their taps into orders and paints the town being
 * visited. Pages read the commander's own state in `phone.m`, the shared state in `phone.v` and
 * the local choice in `phone.chosen.plaza`. A tap sends an order, moves to another dialog or
 * changes that choice; supplies and levels are never changed here, so a page shows a result once
 * the state it reads has changed. Prices, gates and bonuses come from the same functions that the
 * rules use to accept an order, which keeps buttons and answers in step.
 */
import './panel.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { cityPan } from '../../art/town/grid.ts';
import { drawBase } from '../../art/town/renderer.ts';
import type { PublicCommander } from '../../engine/snapshots.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import { beginPlace } from '../../phone/city/placement.ts';
import { icon } from '../../phone/kit/icons.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { locateSite, openDialog, scrollTop } from '../../phone/kit/navigation.ts';
import { armed, confirmed, control } from '../../phone/kit/orders.ts';
import type { PaintOptions, Phone, Screens } from '../../phone/kit/phone.ts';
import { banner, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { clock, decimal, esc, label, n, t } from '../../phone/kit/text.ts';
import { headings, select } from './panel.ts';
import { bonus, price, type Skyline, values } from './rules.ts';
import {
  FAIR_PAUSE,
  FAIR_SEALS,
  type FairGoal,
  GIFT_PAUSE,
  goals,
  ids,
  MAX_LEVEL,
  type MonumentGate,
  type MonumentId,
  monuments,
  type MonumentStat,
  STAT_STEP,
} from './tables.ts';

type Texts = readonly [fr: string, en: string];

/**
 * Stats, gates and goals share this one table, so a key can have only one wording whichever role
 * it plays. The record type makes a new stat, gate or goal without a text a type error.
 */
const NAMES: Record<MonumentStat | MonumentGate | FairGoal, Texts> = {
  food: ['Vivres/min', 'Food/min'],
  metal: ['Métal/min', 'Metal/min'],
  capacity: ['Capacité militaire', 'Troop capacity'],
  speed: ['Vitesse de marche', 'March speed'],
  hq: ['Niveau du QG', 'HQ level'],
  sites: ['Quartiers libérés', 'Districts freed'],
  science: ['Niveaux de recherche', 'Research levels'],
  stars: ['Étoiles en expédition', 'Expedition stars'],
  heroes: ['Héros recrutés', 'Heroes recruited'],
  league: ['Adversaires de ligue vaincus', 'League stages won'],
  cargo: ['Livraisons réussies', 'Successful deliveries'],
  fairs: ['Fêtes réussies', 'Fairs completed'],
  medals: ['Médailles élite', 'Elite medals'],
  works: ['Terminer des chantiers', 'Finish construction projects'],
  trained: ['Former des soldats', 'Train troops'],
  gathered: ['Rapporter des ressources de collecte', 'Bring back gathered resources'],
  capture: ['Conquérir des secteurs', 'Capture sectors'],
  battleDamage: ['Infliger des dégâts sur la route', 'Deal damage in lane battles'],
  studied: ['Terminer une recherche', 'Finish research'],
};

const FAIR_ICONS: Record<FairGoal, string> = {
  works: 'buildings',
  trained: 'troops',
  gathered: 'food',
  capture: 'tarrowen',
  battleDamage: 'bolt',
  studied: 'science',
};
/** The feast among the pictures of `journal`. */
const FEAST = 5;

/**
 * Order of the bonus rows on the home page.
 */
const STATS: MonumentStat[] = ['food', 'metal', 'speed', 'capacity'];

/** The astrolabe stands outside the walls; this shows it in the middle. */
const ASTROLABE: Plot = { x: 30, y: 30 };
const ASTROLABE_STAGES = 6;
const CLOSE = 1.25;
const WHOLE_TOWN = 0.32;

/**
 * The picture is found by the landmark's position in `ids`, so reordering that list changes which
 * picture each landmark gets.
 */
const image = (id: MonumentId): string => picture('landmarks', ids.indexOf(id));

const plaza = (phone: Phone) => phone.m.plaza;
/**
 * Level 0 means not owned; the record itself holds only levels from 1 up.
 */
const levelOf = (phone: Phone, id: string): number => own(plaza(phone).levels, id) ?? 0;
const isPlaced = (phone: Phone, id: string): boolean => !!own(phone.m.layout, id);

const name = (key: keyof typeof NAMES): string => t(...NAMES[key]);
const seals = (amount: number): string => `◆ ${n(amount)} ${t('sceaux', 'seals')}`;
const balance = (phone: Phone): string => `<b class="vr-gold">${seals(plaza(phone).seals)}</b>`;
/**
 * Works out the gate from the commander's state as `raise` does, so the page and the order agree
 * on when a landmark opens.
 */
const gateValue = (phone: Phone, id: MonumentId): number => values(phone.m)[monuments[id].gate];
const isLocked = (phone: Phone, id: MonumentId): boolean => gateValue(phone, id) < monuments[id].need;
const gateScore = (phone: Phone, id: MonumentId): string =>
  `${name(monuments[id].gate)} · ${gateValue(phone, id)}/${monuments[id].need}`;
/**
 * Only speed is a percentage; the other stats are plain amounts.
 */
const unit = (stat: MonumentStat): string => (stat === 'speed' ? ' %' : '');
/**
 * Gives the whole bonus at a level, not the step from the level before.
 */
const gain = (stat: MonumentStat, level: number): string =>
  `${name(stat)} +${decimal(level * STAT_STEP[stat])}${unit(stat)}`;

const homeLink = (phone: Phone): string => go('pzHome', headings(phone).pzHome);

// The collection.

function card(phone: Phone, id: MonumentId): string {
  const level = levelOf(phone, id);
  // The gate marks a card as locked only before the first purchase. An owned landmark shows its
  // stars instead.
  const locked = !level && isLocked(phone, id);
  const state = () => {
    if (level) return `★ ${level} / ${MAX_LEVEL}`;
    if (locked) return gateScore(phone, id);
    // Available means that the gate is met, not that the price can be paid. The fountain alone is
    // free, as in `price`.
    return id === 'fountain' ? t('Gratuit', 'Free') : t('Disponible', 'Available');
  };
  const text = `${image(id)}<b>${label(monuments[id])}</b><small>${state()}</small>`;
  // A locked card gets another look but is not disabled, because its dialog is where the progress
  // towards the gate is shown.
  return button('pzPick', text, { id, look: locked ? 'locked' : '' });
}

function home(phone: Phone): string {
  const { goal, count, boxes, levels } = plaza(phone);
  const { pzFair, pzVisits } = headings(phone);
  // Progress may hold fractions. Rounding down shows 199.5 as 199, so the goal never appears
  // reached while the fair is still running.
  const fair = goal ? ` · ${Math.floor(count)}/${goals[goal]}` : '';
  return `
    ${plaque(
      picture('landmarks', 4),
      `${title(balance(phone), `${Object.keys(levels).length} / ${ids.length}`)}
      ${tiny(t('Les bonus restent actifs même en réserve.', 'Bonuses remain active in storage.'))}`,
    )}
    ${go('pzFair', pzFair + fair)}
    ${go('pzVisits', `${pzVisits} · ${boxes.length}`)}
    <div class="pz-cards">${ids.map((id) => card(phone, id)).join('')}</div>
    ${panel(rows(...STATS.map((stat) => row(name(stat), `<b>+${decimal(bonus(phone.m, stat))}${unit(stat)}</b>`))))}
  `;
}

// One landmark.

function ownedControls(phone: Phone): string {
  // Used only for an owned landmark, which may be in storage. Finding and storing need a plot, and
  // the store order refuses a landmark that is not in the layout, so both buttons appear only once
  // it is placed.
  const { selected } = phone.chosen.plaza;
  const placed = isPlaced(phone, selected);
  const place = placed ? t('Déplacer dans la ville', 'Move in town') : t('Placer dans la ville', 'Place in town');
  return `
    ${control(phone, 'pzPlace', place, { id: selected, look: 'vr-blue vr-wide' })}
    ${placed ? button('pzFind', t('Voir en ville', 'Show in town'), { id: selected, look: 'vr-wide' }) : ''}
    ${placed ? control(phone, 'pzStore', t('Ranger sans perdre le bonus', 'Store and keep bonus'), { id: selected, look: 'vr-wide' }) : ''}
  `;
}

/**
 * The gate comes before the price, in the same order of importance as in `raise`: while it is
 * unmet, only the progress is shown and no button that would be refused.
 */
function raising(phone: Phone, level: number): string {
  const { selected } = phone.chosen.plaza;
  if (isLocked(phone, selected)) {
    return `<p>${gateScore(phone, selected)}</p>${meter(gateValue(phone, selected) / monuments[selected].need)}`;
  }
  // From level 2, for example, the next one costs `SEALS[2]`, 50 × 3² = 450 metal and 2 × 2 = 4
  // cores. At the top level the price is null and the section stays empty.
  const cost = price(phone.m, selected);
  if (!cost) return '';
  const { metal, cores } = phone.m;
  // Having exactly the price is enough, as in `raise`.
  const short = plaza(phone).seals < cost.seals || metal < cost.metal || cores < cost.cores;
  // A price of zero seals is read as wholly free, which fits the first fountain, whose metal and
  // cores are zero too. A paid price must therefore include seals.
  const amount = cost.seals
    ? `${seals(cost.seals)} · ${n(cost.metal)} ${t('métal', 'metal')} · ${n(cost.cores)} ${t('cristaux', 'crystals')}`
    : t('Gratuit', 'Free');
  const text = level ? t('Améliorer', 'Upgrade') : t('Ajouter à ma collection', 'Add to collection');
  return `<p>${amount}</p>${control(phone, 'pzUp', text, { id: selected, disabled: short })}`;
}

function item(phone: Phone): string {
  const { selected } = phone.chosen.plaza;
  const level = levelOf(phone, selected);
  const { stat } = monuments[selected];
  // The row shows the total that the next level would give. For a landmark not yet owned, that is
  // the gain of level 1, beside a current gain of zero.
  const next = level === MAX_LEVEL ? t('Maximum', 'Maximum') : gain(stat, level + 1);
  return `
    ${plaque(image(selected), `<b>${label(monuments[selected])} · ${level}/${MAX_LEVEL}</b><span>${gain(stat, level)}</span>`)}
    ${level ? ownedControls(phone) : ''}
    ${panel(`${row(balance(phone), `<b>${next}</b>`)}${inWorld(phone, `landmark.${selected}`)}${raising(phone, level)}`)}
    ${go('pzFair', t('Gagner des sceaux', 'Earn seals'))}
    ${homeLink(phone)}
  `;
}

// Fairs.

function fair(phone: Phone): string {
  const { goal, count, fairs, ready } = plaza(phone);
  // Zero or negative once the pause is over. A fair that ends at 1000 sets `ready` to 1240, so the
  // pause starts at 240 and counts down.
  const pause = ready - phone.v.time;
  // A function, because the assertions on `goal` hold only while a fair runs; it is called only in
  // that case.
  const running = () => row(name(goal!), `<b>${Math.floor(count)} / ${goals[goal!]}</b>`) + meter(count / goals[goal!]);
  const choice = (kind: FairGoal) => {
    // After a first tap on a replacement, its own button turns into the question, and `startFair`
    // waits for the second tap.
    const asked = armed(phone, kind);
    const text = asked
      ? t('Remplacer et perdre la progression ?', 'Replace and lose progress?')
      : `${icon(FAIR_ICONS[kind])}<span>${name(kind)} · ${n(goals[kind])}</span>`;
    // The pause never blocks a replacement: it begins when a fair completes, which also clears the
    // goal, and no new fair can start before it ends.
    return control(phone, 'pzGoal', text, {
      id: kind,
      look: asked ? 'vr-danger' : '',
      disabled: pause > 0,
    });
  };
  // The running fair is left out of the choices because ordering it again is refused. Amounts and
  // minutes in the text come from the constants, so they follow a change of the rules.
  return `
    ${banner(picture('journal', FEAST), goal ? `<small>${t('En cours', 'Live')}</small><b>${name(goal)}</b>` : `<b>${headings(phone).pzFair}</b>`)}
    ${panel(`
      ${row(balance(phone), `<b>${name('fairs')} · ${fairs}</b>`)}
      <p>${t(
        `Choisis une activité. À la réussite, gagne ${spelled(FAIR_SEALS)} sceaux et offre un coffre à chaque allié humain. Tu peux relancer une fête ${spelled(FAIR_PAUSE / 60)} minutes plus tard.`,
        `Choose an activity. Earn ${inEnglish(FAIR_SEALS)} seals and send a chest to each human ally on completion. Start another fair ${inEnglish(FAIR_PAUSE / 60)} minutes later.`,
      )}</p>
      ${
        phone.embedded
          ? tiny(
              t(
                `Dans le monde, une fête rapporte ses ${spelled(FAIR_SEALS)} sceaux, mais n’envoie pas de coffres.`,
                `In the world a fair earns its ${inEnglish(FAIR_SEALS)} seals, but sends no chests.`,
              ),
            )
          : ''
      }
      ${goal ? running() : pause > 0 ? `<b class="vr-gold">${clock(pause)}</b>` : ''}
    `)}
    <div class="pz-goals">${(Object.keys(goals) as FairGoal[])
      .filter((kind) => kind !== goal)
      .map(choice)
      .join('')}</div>
    ${homeLink(phone)}
  `;
}

// Chests and visits.

export const visitButton = (player: PublicCommander): string =>
  go('pzVisit', `${t('Visiter', 'Visit')} · ${esc(player.name)}`, player.home);

function visits(phone: Phone): string {
  const { boxes, thanks, open } = plaza(phone);
  // The snapshot gives home sectors only, so names come from the shared player list. A sector
  // without a matching player is dropped, and the order of the sectors is kept.
  const towns = phone.m.visits.towns.flatMap((home) => phone.v.players.find((player) => player.home === home) ?? []);
  // The text names what the tap will do, not the present state.
  const shareText = open
    ? t('Fermer ma ville aux visites', 'Close my town to visitors')
    : t('Autoriser les visites alliées', 'Allow allied visits');
  const nobody = t(
    'Rejoins une alliance ou demande à tes alliés d’ouvrir leur ville.',
    'Join an alliance or ask allies to open their towns.',
  );
  // Givers' names are typed by others and go through `esc` before they enter the markup. The
  // sharing button carries the wanted state as its id: `no` while the town is open, `yes` while it
  // is closed. The twenty in the chest text is written out and must follow `MAX_BOXES` by hand.
  return `
    ${plaque(picture('supplies', 7), title(balance(phone), `♥ ${n(thanks)}`))}
    ${panel(`
      <p>${t(
        'Chaque coffre contient un sceau et un cristal. Tu conserves les vingt derniers.',
        'Each chest holds a seal and a crystal. The newest twenty are kept.',
      )}</p>
      ${boxes.length ? `<p>${boxes.map(esc).join(' · ')}</p>` : ''}
      ${control(phone, 'pzCollect', `${t('Ouvrir les coffres', 'Open chests')} · ${boxes.length}`, { disabled: !boxes.length })}
    `)}
    ${panel(`
      <p>${t(
        'Les visites montrent ton aménagement aux alliés. Tes réserves, tes travaux et tes formations restent privés.',
        'Visits show your layout to allies. Supplies, queues and formations stay private.',
      )}</p>
      ${control(phone, 'pzShare', shareText, { id: open ? 'no' : 'yes', look: 'vr-wide' })}
    `)}
    ${panel(`
      <h3>${t('Villes ouvertes', 'Open towns')}</h3>
      <p>${t(
        `Félicite une ville toutes les ${spelled(GIFT_PAUSE / 60)} minutes pour gagner un sceau et envoyer un coffre à son propriétaire.`,
        `Praise a town every ${inEnglish(GIFT_PAUSE / 60)} minutes to earn a seal and send its owner a chest.`,
      )}</p>
      ${towns.length ? towns.map(visitButton).join('') : `<p class="vr-note">${nobody}</p>`}
    `)}
    ${homeLink(phone)}
  `;
}

/**
 * What a visitor receives of a town holds no sector, so it is looked up by the owner's id. The
 * fallback -1 is also the tile that stands for no town in a visit order.
 */
const homeOf = (phone: Phone, town: Skyline): number =>
  phone.v.players.find((player) => player.id === town.id)?.home ?? -1;

function townPage(phone: Phone): string {
  const { focus } = phone.chosen.plaza;
  const { town } = phone.m.visits;
  // There may be no town although the dialog is open, for example when the host closes it during
  // the visit. The link then leads back to the list.
  if (!town) return go('pzVisits', headings(phone).pzVisits);
  // The wait belongs to the visitor, not to the town: praising one town blocks praise for the
  // others too.
  const wait = plaza(phone).nextVisit - phone.v.time;
  const view = (id: string, text: string) => button('pzFocus', text, { id, pressed: id === focus });
  const views = [view('all', t('Vue générale', 'Overview')), view('hq', t('Centre', 'Centre'))];
  // The astrolabe is present only above stage 0, so a town without one gets no such button.
  const stage = town.astrolabe?.level;
  if (stage) views.push(view('astrolabe', `Astrolabe · ${stage}/${ASTROLABE_STAGES}`));
  // Only landmarks standing in the town get a view. One that is owned but stored has no plot to
  // centre on.
  for (const id of ids) if (own(town.layout, id)) views.push(view(id, label(monuments[id])));
  const praise = `♥ ${t('Féliciter', 'Praise')}${wait > 0 ? ` · ${clock(wait)}` : ''}`;
  return `
    ${panel(`
      ${row(`<b>${esc(town.name)}</b>`, `${t('QG', 'HQ')} <b class="vr-level">${town.buildings.hq}</b>`)}
      <canvas class="pz-town" data-art="visit" role="img" aria-label="${esc(town.name)}"></canvas>
      <div class="vr-filters">${views.join('')}</div>
      ${control(phone, 'pzPraise', praise, { id: homeOf(phone, town), disabled: wait > 0 })}
    `)}
    ${button('pzLeave', t('Terminer la visite', 'End visit'), { look: 'vr-wide' })}
  `;
}

/** The plot in the middle of the picture; none for the whole town. */
function focusSite(phone: Phone, town: Skyline): Plot | undefined {
  const { focus } = phone.chosen.plaza;
  // `all` is no key of the layout, so it gives no plot and the whole town is shown. The same
  // happens if the host stores the landmark that the visitor is looking at.
  return focus === 'astrolabe' && town.astrolabe?.level ? ASTROLABE : own(town.layout, focus);
}

/** Draws the town being visited. */
function paint(phone: Phone, canvas: HTMLCanvasElement, options: PaintOptions): void {
  const choice = phone.chosen.plaza;
  const { town } = phone.m.visits;
  if (!town) return;
  const site = focusSite(phone, town);
  // Covers what decides the framing: town, view, plot and canvas size. Moving the headquarters
  // from 10/10 to 12/10 gives a new key and so a new centre, while a building that only rises
  // keeps the old one. Without a plot the two middle parts are empty, as in `bob/all///300/200`.
  const key = [town.id, choice.focus, site?.x, site?.y, canvas.clientWidth, canvas.clientHeight].join('/');
  // Reads the pan at the moment it is called, so the second call below uses the one just worked
  // out by the first.
  const draw = () => {
    // Spread last, so that these values win over the options passed in.
    const view = { clear: true, bottom: 0, zoom: site ? CLOSE : WHOLE_TOWN };
    drawBase(canvas, town, { ...options, ...choice.frame.pan, ...view });
  };
  // An unchanged key keeps the stored pan, and the town is drawn just once. A canvas of zero width
  // is framed again even if its key is the same.
  if (key !== choice.frame.key || !canvas.width) {
    // The pan is emptied before drawing, so that the last framing cannot shift this one.
    choice.frame = { key, pan: {} };
    // The pan needs the scale that a paint works out.
    draw();
    if (site) choice.frame.pan = cityPan(canvas, site.x, site.y);
  }
  draw();
}

export const canvases: Screens['canvases'] = { visit: paint };

function startFair(phone: Phone, id: string): void {
  // Without a running fair one tap is enough. Otherwise the first tap only arms this id and sends
  // nothing, since replacing sets the progress back to zero.
  if (plaza(phone).goal && !confirmed(phone, id)) return;
  phone.send({ type: 'plazaFair', id });
}

/**
 * Ids arrive as text from the buttons, so sectors are turned into numbers here.
 */
export const taps: Screens['taps'] = {
  pzPick: select,
  // Sends the level on display. If two quick taps both say level 1, the first raises the landmark
  // to 2 and the second is refused, so the player does not pay for a level by accident.
  pzUp: (phone, id) => phone.send({ type: 'plazaLevel', id, level: levelOf(phone, id) }),
  // Sends nothing itself; it hands over to the placement in the city.
  pzPlace: (phone, id) => beginPlace(phone, id),
  pzStore: (phone, id) => phone.send({ type: 'plazaStore', id }),
  pzFind(phone, id) {
    // The landmark may have been stored since the button was drawn; the tap then does nothing.
    const site = own(phone.m.layout, id);
    if (site) locateSite(phone, site);
  },
  pzCollect: (phone) => phone.send({ type: 'plazaBoxes' }),
  // Sends the wanted state instead of a switch, so a repeated tap does not undo the first.
  pzShare: (phone, id) => phone.send({ type: 'plazaShare', enabled: id === 'yes' }),
  pzGoal: startFair,
  pzVisit(phone, id) {
    // The last view may be a landmark that this town lacks, so each visit starts at the
    // headquarters.
    phone.chosen.plaza.focus = 'hq';
    // The dialog opens without waiting for an answer. As long as the snapshot has no town,
    // `townPage` shows the link back to the list.
    phone.send({ type: 'plazaVisit', tile: Number(id) });
    openDialog(phone, 'pzTown');
    scrollTop(phone);
  },
  pzFocus(phone, id) {
    // A local change only: the view is part of the key in `paint`, so the next paint centres anew.
    phone.chosen.plaza.focus = id;
    scrollTop(phone);
  },
  pzPraise: (phone, id) => phone.send({ type: 'plazaPraise', tile: Number(id) }),
  pzLeave(phone) {
    // Tile -1 is accepted without a town and clears the guest, which ends the visit in the rules
    // as well as on screen.
    phone.send({ type: 'plazaVisit', tile: -1 });
    openDialog(phone, 'pzVisits');
  },
};

/**
 * These keys are the dialog names used by `openDialog` and `go`, and match those in `headings`.
 */
export const dialogs: Screens['dialogs'] = {
  pzHome: home,
  pzItem: item,
  pzFair: fair,
  pzVisits: visits,
  pzTown: townPage,
};
