import './panel.css';
import { cityPan } from '../../art/town/grid.ts';
import { drawBase } from '../../art/town/renderer.ts';
import type { PublicCommander } from '../../engine/snapshots.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import type { LandmarksContext, PanelExtension } from '../../phone/kit/context.ts';
import { own } from '../../phone/kit/display.ts';
import { picture, plaque, rows } from '../../phone/kit/pieces.ts';
import type { PaintOptions } from '../../phone/kit/state.ts';
import { bonus, price, type Skyline, values } from './rules.ts';
import {
  type FairGoal,
  goals,
  ids,
  MAX_LEVEL,
  type MonumentGate,
  monuments,
  type MonumentStat,
  STAT_STEP,
} from './tables.ts';

export interface PlazaPanel extends PanelExtension {
  /** Opens a landmark’s dialog. */
  select(landmark: string): void;
  visitButton(player: PublicCommander): string;
  /** Draws the town being visited. */
  paint(canvas: HTMLCanvasElement, options: PaintOptions): void;
}

type Texts = readonly [fr: string, en: string];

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

const STATS: MonumentStat[] = ['food', 'metal', 'speed', 'capacity'];

/** The astrolabe stands outside the walls; this shows it in the middle. */
const ASTROLABE: Plot = { x: 30, y: 30 };
const ASTROLABE_STAGES = 6;
const CLOSE = 1.25;
const WHOLE_TOWN = 0.32;

const image = (id: string): string => picture('landmarks', 4, 3, ids.indexOf(id));

/** Landmarks of the town, its fairs, and visits between allies. */
export function plazaPhone(ui: LandmarksContext): PlazaPanel {
  const { t } = ui;
  let selected = 'fountain';
  /** What the visited town shows: `all`, `hq`, `astrolabe` or a landmark. */
  let focus = 'hq';
  /** The fair that would replace the running one at the next tap. */
  let confirm = '';
  /** The visited town's last framing, and the pan that belongs to it. */
  let frame = { key: '', pan: {} as { panX?: number; panY?: number } };

  const decimal = new Intl.NumberFormat(ui.lang === 'en' ? 'en-US' : 'fr-CA');

  const plaza = () => ui.m.plaza;
  const levelOf = (id: string): number => own(plaza().levels, id) ?? 0;
  const isPlaced = (id: string): boolean => !!own(ui.m.layout, id);

  const headings = () => ({
    pzHome: t('Monuments', 'Landmarks'),
    pzItem: ui.label(monuments[selected]),
    pzFair: t('Fêtes de la ville', 'Town fairs'),
    pzVisits: t('Visites et cadeaux', 'Visits and gifts'),
    pzTown: t('Visite alliée', 'Ally visit'),
  });

  const name = (key: keyof typeof NAMES): string => t(...NAMES[key]);
  const seals = (amount: number): string => `◆ ${ui.n(amount)} ${t('sceaux', 'seals')}`;
  const balance = (): string => `<b class="vr-gold">${seals(plaza().seals)}</b>`;
  const gateValue = (id: string): number => values(ui.m)[monuments[id].gate];
  const isLocked = (id: string): boolean => gateValue(id) < monuments[id].need;
  const gateScore = (id: string): string => `${name(monuments[id].gate)} · ${gateValue(id)}/${monuments[id].need}`;
  const unit = (stat: MonumentStat): string => (stat === 'speed' ? ' %' : '');
  const gain = (stat: MonumentStat, level: number): string =>
    `${name(stat)} +${decimal.format(level * STAT_STEP[stat])}${unit(stat)}`;

  const homeLink = (): string => ui.go('pzHome', headings().pzHome);

  // The collection.

  function card(id: string): string {
    const level = levelOf(id);
    const locked = !level && isLocked(id);
    const state = () => {
      if (level) return `★ ${level} / ${MAX_LEVEL}`;
      if (locked) return gateScore(id);
      return id === 'fountain' ? t('Gratuit', 'Free') : t('Disponible', 'Available');
    };
    const text = `${image(id)}<b>${ui.label(monuments[id])}</b><small>${state()}</small>`;
    return ui.button('pzPick', text, locked ? 'locked' : '', false, id);
  }

  function home(): string {
    const { goal, count, boxes, levels } = plaza();
    const { pzFair, pzVisits } = headings();
    const fair = goal ? ` · ${Math.floor(count)}/${goals[goal]}` : '';
    return `
      ${ui.panel(`
        ${ui.row(balance(), `<b>${Object.keys(levels).length} / ${ids.length}</b>`)}
        ${ui.tiny(t('Les bonus restent actifs même en réserve.', 'Bonuses remain active in storage.'))}
      `)}
      ${ui.go('pzFair', pzFair + fair)}
      ${ui.go('pzVisits', `${pzVisits} · ${boxes.length}`)}
      <div class="pz-cards">${ids.map(card).join('')}</div>
      ${ui.panel(rows(...STATS.map((stat) => ui.row(name(stat), `<b>+${decimal.format(bonus(ui.m, stat))}${unit(stat)}</b>`))))}
    `;
  }

  // One landmark.

  function ownedControls(): string {
    const placed = isPlaced(selected);
    const place = placed ? t('Déplacer dans la ville', 'Move in town') : t('Placer dans la ville', 'Place in town');
    return `
      ${ui.control('pzPlace', place, false, selected, 'vr-blue vr-wide')}
      ${placed ? ui.button('pzFind', t('Voir en ville', 'Show in town'), 'vr-wide', false, selected) : ''}
      ${placed ? ui.control('pzStore', t('Ranger sans perdre le bonus', 'Store and keep bonus'), false, selected, 'vr-wide') : ''}
    `;
  }

  function raising(level: number): string {
    if (isLocked(selected)) {
      return `<p>${gateScore(selected)}</p>${ui.meter(gateValue(selected) / monuments[selected].need)}`;
    }
    const cost = price(ui.m, selected);
    if (!cost) return '';
    const { metal, cores } = ui.m;
    const short = plaza().seals < cost.seals || metal < cost.metal || cores < cost.cores;
    const amount = `${seals(cost.seals)} · ${ui.n(cost.metal)} ${t('métal', 'metal')} · ${ui.n(cost.cores)} ${t('cristaux', 'crystals')}`;
    const text = level ? t('Améliorer', 'Upgrade') : t('Ajouter à ma collection', 'Add to collection');
    return `<p>${amount}</p>${ui.control('pzUp', text, short, selected)}`;
  }

  function item(): string {
    const level = levelOf(selected);
    const { stat } = monuments[selected];
    const next = level === MAX_LEVEL ? t('Maximum', 'Maximum') : gain(stat, level + 1);
    return `
      ${plaque(image(selected), `<b>${ui.label(monuments[selected])} · ${level}/${MAX_LEVEL}</b><span>${gain(stat, level)}</span>`)}
      ${level ? ownedControls() : ''}
      ${ui.panel(`${ui.row(balance(), `<b>${next}</b>`)}${raising(level)}`)}
      ${ui.go('pzFair', t('Gagner des sceaux', 'Earn seals'))}
      ${homeLink()}
    `;
  }

  // Fairs.

  function fair(): string {
    const { goal, count, fairs, ready } = plaza();
    const pause = ready - ui.v.time;
    const running = () =>
      ui.row(name(goal!), `<b>${Math.floor(count)} / ${goals[goal!]}</b>`) + ui.meter(count / goals[goal!]);
    const choice = (kind: FairGoal) => {
      const armed = confirm === kind;
      const text = armed
        ? t('Remplacer et perdre la progression ?', 'Replace and lose progress?')
        : `${name(kind)} · ${ui.n(goals[kind])}`;
      return ui.control('pzGoal', text, pause > 0, kind, armed ? 'vr-danger vr-wide' : 'vr-wide');
    };
    return `
      ${ui.panel(`
        ${ui.row(balance(), `<b>${name('fairs')} · ${fairs}</b>`)}
        <p>${t(
          'Choisis une activité. À la réussite, gagne six sceaux et offre un coffre à chaque allié humain. Tu peux relancer une fête quatre minutes plus tard.',
          'Choose an activity. Earn six seals and send a chest to each human ally on completion. Start another fair four minutes later.',
        )}</p>
        ${goal ? running() : pause > 0 ? `<b class="vr-gold">${ui.clock(pause)}</b>` : ''}
      `)}
      ${(Object.keys(goals) as FairGoal[])
        .filter((kind) => kind !== goal)
        .map(choice)
        .join('')}
      ${homeLink()}
    `;
  }

  // Chests and visits.

  const visitButton = (player: PublicCommander): string =>
    ui.go('pzVisit', `${t('Visiter', 'Visit')} · ${ui.esc(player.name)}`, player.home);

  function visits(): string {
    const { boxes, thanks, open } = plaza();
    const towns = ui.m.visits.towns.flatMap((home) => ui.v.players.find((player) => player.home === home) ?? []);
    const shareText = open
      ? t('Fermer ma ville aux visites', 'Close my town to visitors')
      : t('Autoriser les visites alliées', 'Allow allied visits');
    const nobody = t(
      'Rejoins une alliance ou demande à tes alliés d’ouvrir leur ville.',
      'Join an alliance or ask allies to open their towns.',
    );
    return `
      ${ui.panel(`
        ${ui.row(balance(), `<b>♥ ${ui.n(thanks)}</b>`)}
        <p>${t(
          'Chaque coffre contient un sceau et un cristal. Tu conserves les vingt derniers.',
          'Each chest holds a seal and a crystal. The newest twenty are kept.',
        )}</p>
        ${boxes.length ? `<p>${boxes.map(ui.esc).join(' · ')}</p>` : ''}
        ${ui.control('pzCollect', `${t('Ouvrir les coffres', 'Open chests')} · ${boxes.length}`, !boxes.length)}
      `)}
      ${ui.panel(`
        <p>${t(
          'Les visites montrent ton aménagement aux alliés. Tes réserves, tes travaux et tes formations restent privés.',
          'Visits show your layout to allies. Supplies, queues and formations stay private.',
        )}</p>
        ${ui.control('pzShare', shareText, false, open ? 'no' : 'yes', 'vr-wide')}
      `)}
      ${ui.panel(`
        <h3>${t('Villes ouvertes', 'Open towns')}</h3>
        <p>${t(
          'Félicite une ville toutes les dix minutes pour gagner un sceau et envoyer un coffre à son propriétaire.',
          'Praise a town every ten minutes to earn a seal and send its owner a chest.',
        )}</p>
        ${towns.length ? towns.map(visitButton).join('') : `<p class="vr-note">${nobody}</p>`}
      `)}
      ${homeLink()}
    `;
  }

  const homeOf = (town: Skyline): number => ui.v.players.find((player) => player.id === town.id)?.home ?? -1;

  function townPage(): string {
    const { town } = ui.m.visits;
    if (!town) return ui.go('pzVisits', headings().pzVisits);
    const wait = plaza().nextVisit - ui.v.time;
    const view = (id: string, text: string) =>
      ui.button('pzFocus', text, '', false, id, `aria-pressed="${id === focus}"`);
    const views = [view('all', t('Vue générale', 'Overview')), view('hq', t('Centre', 'Centre'))];
    const stage = town.astrolabe?.level;
    if (stage) views.push(view('astrolabe', `Astrolabe · ${stage}/${ASTROLABE_STAGES}`));
    for (const id of ids) if (own(town.layout, id)) views.push(view(id, ui.label(monuments[id])));
    const praise = `♥ ${t('Féliciter', 'Praise')}${wait > 0 ? ` · ${ui.clock(wait)}` : ''}`;
    return `
      ${ui.panel(`
        ${ui.row(`<b>${ui.esc(town.name)}</b>`, `${t('QG', 'HQ')} <b class="vr-level">${town.buildings.hq}</b>`)}
        <canvas class="pz-town" data-art="visit" role="img" aria-label="${ui.esc(town.name)}"></canvas>
        <div class="vr-filters">${views.join('')}</div>
        ${ui.control('pzPraise', praise, wait > 0, homeOf(town))}
      `)}
      ${ui.button('pzLeave', t('Terminer la visite', 'End visit'), 'vr-wide')}
    `;
  }

  /** The plot in the middle of the picture; none for the whole town. */
  function focusSite(town: Skyline): Plot | undefined {
    return focus === 'astrolabe' && town.astrolabe?.level ? ASTROLABE : own(town.layout, focus);
  }

  function paint(canvas: HTMLCanvasElement, options: PaintOptions): void {
    const { town } = ui.m.visits;
    if (!town) return;
    const site = focusSite(town);
    const key = [town.id, focus, site?.x, site?.y, canvas.clientWidth, canvas.clientHeight].join('/');
    const draw = () =>
      drawBase(canvas, town, { ...options, ...frame.pan, clear: true, bottom: 0, zoom: site ? CLOSE : WHOLE_TOWN });
    if (key !== frame.key || !canvas.width) {
      frame = { key, pan: {} };
      // The pan needs the scale that a paint works out.
      draw();
      if (site) frame.pan = cityPan(canvas, site.x, site.y);
    }
    draw();
  }

  function select(id: string): void {
    if (!own(monuments, id)) return;
    selected = id;
    ui.open('pzItem');
  }

  function startFair(id: string): void {
    if (plaza().goal && confirm !== id) {
      confirm = id;
      return;
    }
    confirm = '';
    ui.send({ type: 'plazaFair', id });
  }

  const taps: Record<string, (id: string) => void> = {
    pzPick: select,
    pzUp: (id) => ui.send({ type: 'plazaLevel', id, level: levelOf(id) }),
    pzPlace: (id) => ui.beginPlace(id),
    pzStore: (id) => ui.send({ type: 'plazaStore', id }),
    pzFind(id) {
      const site = own(ui.m.layout, id);
      if (site) ui.locateSite(site);
    },
    pzCollect: () => ui.send({ type: 'plazaBoxes' }),
    pzShare: (id) => ui.send({ type: 'plazaShare', enabled: id === 'yes' }),
    pzGoal: startFair,
    pzVisit(id) {
      focus = 'hq';
      ui.send({ type: 'plazaVisit', tile: Number(id) });
      ui.open('pzTown');
      ui.scrollTop();
    },
    pzFocus(id) {
      focus = id;
      ui.scrollTop();
    },
    pzPraise: (id) => ui.send({ type: 'plazaPraise', tile: Number(id) }),
    pzLeave() {
      ui.send({ type: 'plazaVisit', tile: -1 });
      ui.open('pzVisits');
    },
  };

  return {
    headings,
    select,
    visitButton,
    paint,
    panels: () => ({ pzHome: home, pzItem: item, pzFair: fair, pzVisits: visits, pzTown: townPage }),
    click(action, id) {
      const tap = own(taps, action);
      tap?.(id);
      return !!tap;
    },
    reset() {
      selected = 'fountain';
      focus = 'hq';
      confirm = '';
      frame = { key: '', pan: {} };
    },
  };
}
