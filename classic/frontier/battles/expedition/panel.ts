import './panel.css';
import { HEROES } from '../../ground/vocabulary.ts';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { firstFreeArmy, own } from '../../phone/kit/display.ts';
import { banner, picture, prize, rows } from '../../phone/kit/pieces.ts';
import { MAX_EXPERIENCE } from '../../progression/hero-mastery/tables.ts';
import { earned, total } from '../elite/rules.ts';
import { NAMES } from '../elite/tables.ts';
import {
  chestLoot,
  firstLoot,
  type Loot,
  nextStage,
  practiceStage,
  practiceXP,
  regionStars,
  sweepLoot,
  unfamiliar,
} from './progress.ts';
import { level, type StageRecord } from './rules.ts';
import { chests, DAILY_SWEEPS, FRONTS, SEASON_SECONDS_NEEDED, STAGES } from './tables.ts';

const MOST_STARS = 3;
const REGION_STAGES = 10;
const REGION_STARS = REGION_STAGES * MOST_STARS;
/** Fewest troops of a run. */
const SORTIE = 5;
/** Stage from which gates charge. */
const CHARGED_GATES = 3;

const BRANCHES: Record<string, readonly [fr: string, en: string]> = {
  infantry: ['Infanterie', 'Infantry'],
  armor: ['Blindés', 'Armor'],
  air: ['Aviation', 'Air'],
};

const stars = (count: number): string => '★'.repeat(count) + '☆'.repeat(MOST_STARS - count);
const frontPicture = (region: number): string => picture('fronts', 3, 2, region);
const trophyPicture = (region: number): string => picture('trophies', 3, 2, region);

/** The solo fronts: one stage with its orders, the atlas, and the trophies of the elite roads. */
export function expeditionPhone(ui: PanelContext): PanelExtension {
  const { t } = ui;
  /** The stage on the page; 0 for the next one. */
  let selected = 0;
  /** The chosen army; −1 until the page has shown. */
  let army = -1;

  const headings = () => ({
    exBook: t('Expéditions', 'Expeditions'),
    exAtlas: t('Atlas des six fronts', 'Six-front atlas'),
    exTrophies: t('Trophées de ville', 'City trophies'),
  });

  const best = (stage: number): number => ui.m.front.stars[stage - 1] ?? 0;
  const heroName = (id: string): string => ui.label(own(HEROES, id));
  /** The run on the road, of any kind. */
  const activeRun = () => ui.v.battles.find((battle) => battle.id === ui.m.id && battle.expedition);

  const stageLink = (stage: number, text: string): string => ui.go('exSelect', text, stage);

  const loot = (reward: Loot): string =>
    prize(ui, reward, reward.tickets ? `<span class="vr-num">${ui.icon('ticket')}${ui.n(reward.tickets)}</span>` : '');

  /** Why no run of this stage can start, whatever the size of the sortie. */
  function obstacle(stage: StageRecord, next: number): string {
    if (stage.stage > next) return `${t('Termine le niveau ', 'Complete stage ')}${stage.stage - 1}`;
    if (ui.m.buildings.hq < stage.minimum) return `${t('QG requis · ', 'Requires HQ ')}${stage.minimum}`;
    if (ui.v.left < SEASON_SECONDS_NEEDED) return t('Fin de saison imminente', 'Season ending');
    if (ui.m.armies[army].blocked) return t('Armée occupée', 'Army busy');
    if (ui.m.available < SORTIE) return t('Il faut cinq soldats', 'Five troops required');
    return '';
  }

  // The stage page.

  function overview(next: number): string {
    const run = ui.m.trail?.run;
    const leg = run ? t(` · Étape ${run.legs + 1}`, ` · Leg ${run.legs + 1}`) : '';
    const cleared = ui.m.front.stars.length;
    return `
      ${ui.go('trHome', t('Percée infinie', 'Endless breakthrough') + leg)}
      <div class="vr-two">
        ${ui.go('exAtlas', t('Les six fronts', 'Six fronts'))}
        ${stageLink(next, `${t('Progression', 'Progress')} · ${cleared}/${STAGES}`)}
      </div>
    `;
  }

  const cover = (stage: StageRecord): string =>
    banner(
      frontPicture(stage.region),
      ui.row(
        ui.title(
          `Front ${stage.region + 1} · ${ui.label(FRONTS[stage.region])}`,
          `${stage.stage} · ${ui.label(stage)}`,
        ),
        `<span class="ex-stars">${stars(best(stage.stage))}</span>`,
      ),
    );

  function practice(stage: number, learners: string[]): string {
    const fresh = best(stage) ? learners.filter((hero) => unfamiliar(ui.m, hero, stage)) : [];
    const gain = t(
      `Première victoire personnelle sur cette route · +${practiceXP(stage)} XP de base pour `,
      `First personal clear on this route · +${practiceXP(stage)} base XP for `,
    );
    return fresh.length ? `<p class="vr-note good">${gain}${fresh.map(heroName).join(', ')}</p>` : '';
  }

  function launch(stage: number, reason: string): string {
    const active = activeRun();
    if (active) {
      const run = active.expedition!;
      const name = run.trail || run.site !== undefined ? ui.label(run) : run.stage;
      return ui.control('exWatch', `${t('Rejoindre le combat', 'Watch battle')} · ${name}`, false, active.army);
    }
    const offer = best(stage) ? t('Rejouer', 'Replay') : t('Partir', 'Deploy');
    return ui.control('exLaunch', reason || `${offer} · ${stage}`, reason !== '', stage);
  }

  function formation(stage: number, reason: string): string {
    const { armies, experience } = ui.m;
    const active = activeRun();
    const { squad } = armies[army];
    const learners = squad.filter((hero) => (experience[hero] ?? 0) < MAX_EXPERIENCE);
    const recommended = Math.max(0, ...learners.map((hero) => practiceStage(ui.m, hero) ?? 0));
    const choice = (entry: { army: number }) =>
      ui.button(
        'exArmy',
        `<b>${ui.armyName(entry.army)}</b><small>${ui.sortie.formation(entry.army)}</small>`,
        '',
        false,
        entry.army,
        `aria-pressed="${entry.army === army}"`,
      );
    return ui.panel(`
      <h3>${t('Formation', 'Formation')}</h3>
      <div class="vr-three">${armies.map(choice).join('')}</div>
      <div class="vr-squad">${squad.map((hero) => ui.art(hero)).join('')}</div>
      ${active ? `<p><b>${ui.n(active.count)}</b>${t(' soldats engagés', ' troops deployed')}</p>` : ui.sortie.panel(army)}
      ${practice(stage, learners)}
      ${launch(stage, reason)}
      ${ui.tiny(
        t(
          'Les soldats envoyés reviennent sans pertes après 30 s au maximum.',
          'Deployed troops return without casualties after at most 30 s.',
        ),
      )}
      ${
        recommended && recommended !== stage
          ? stageLink(
              recommended,
              `${t('Route avec XP pour cette équipe', 'Replay with XP for this squad')} · ${recommended}`,
            )
          : ''
      }
    `);
  }

  function goals(stage: StageRecord): string {
    const goal = (text: string) => `<p>★ ${text}</p>`;
    const first = () => ui.row(`<b>${t('Première victoire', 'First clear')}</b>`) + loot(firstLoot(stage.stage));
    return ui.panel(`
      <h3>${t('Trois étoiles', 'Three stars')}</h3>
      ${goal(t('Vaincre le gardien', 'Defeat the guardian'))}
      ${goal(`${t('Finir avec au moins ', 'Finish with at least ')}${stage.keep}${t(' soldats', ' troops')}`)}
      ${goal(t(stage.goalFr, stage.goalEn))}
      <p>${t(
        'Attrape les caisses entre les portes. Rouge augmente les dégâts, bleu protège, vert renforce et violet accélère les attaques.',
        'Catch crates between gates. Red boosts damage, blue shields, green adds troops and purple speeds up attacks.',
      )}</p>
      ${
        stage.boss
          ? `<p>${t(
              'Le gardien se protège deux fois et appelle des renforts. Garde tes pouvoirs pour la chute du bouclier.',
              'The guardian shields twice and calls reinforcements. Save your powers until the shield drops.',
            )}</p>`
          : ''
      }
      <p><b>${t(...BRANCHES[stage.branch])}</b>${t(
        ' · +35 % de dégâts pour cette spécialité, au prorata de l’effectif.',
        ' · +35% damage for this specialty, proportional to its share of the army.',
      )}</p>
      ${best(stage.stage) ? '' : first()}
      ${ui.tiny(
        t(
          'Chaque nouvelle étoile de ton record rapporte deux cristaux.',
          'Each new personal best star earns two crystals.',
        ),
      )}
    `);
  }

  const gateHelp = (): string =>
    `<p>${t(
      'Reste devant une porte pour remplir sa jauge et améliorer sa valeur. Évite la bande rouge quand un obstacle approche.',
      'Stay in front of a gate to fill its bar and improve its value. Avoid the red strip as a hazard approaches.',
    )}</p>`;

  function elite({ stage, region }: StageRecord, reason: string): string {
    const { elite: medals } = ui.m;
    const text = () => {
      if (activeRun()) return t('Expédition en cours', 'Expedition in progress');
      return reason || `${t('Lancer en élite', 'Start elite run')} · ${ui.sortie.badge(army)}`;
    };
    return ui.panel(`
      <div class="ex-trophy">
        ${trophyPicture(region)}
        <div>
          <b>${t('Route élite', 'Elite route')} · ${stage}</b>
          <span>◆ ${medals.medals[stage - 1]}/${MOST_STARS}</span>
        </div>
      </div>
      <p>${t(
        'Ennemis renforcés et trois obstacles. Une médaille pour la victoire, une pour deux portes chargées franchies et une pour un parcours sans collision. Le pilote automatique ne contourne pas ces obstacles.',
        'Stronger foes and three hazards. Earn one medal for winning, one for crossing two charged gates and one for avoiding every hazard. Autopilot leaves dodging to you.',
      )}</p>
      ${ui.control('exElite', text(), !!activeRun() || reason !== '', stage, 'vr-blue vr-wide')}
      ${ui.go('exTrophies', `${headings().exTrophies} · ◆ ${total(medals, region)}/${REGION_STARS}`)}
    `);
  }

  function patrol(stage: number, reason: string): string {
    const { sweepsLeft } = ui.m;
    const text = reason || `${t('Patrouille + XP', 'Patrol + XP')} · ${sweepsLeft}/${DAILY_SWEEPS}`;
    const rule = t(
      'Trois patrouilles par jour pour tous les fronts. Recharge dans ',
      'Three patrols per day across all fronts. Resets in ',
    );
    return ui.panel(`
      <h3>${t('Patrouille instantanée', 'Instant patrol')}</h3>
      ${loot(sweepLoot(stage))}
      ${ui.control('exSweep', text, reason !== '' || !sweepsLeft, stage, 'vr-wide')}
      ${ui.tiny(rule + ui.clock(ui.v.dayLeft))}
    `);
  }

  function chest(region: number, index: number): string {
    const id = `${region}:${index}`;
    const need = chests[index];
    const open = regionStars(ui.m.front, region) >= need;
    const state = ui.m.front.chests.includes(id)
      ? `<b class="vr-good">✓ ${need} ★</b>`
      : ui.control('exChest', `${need} ★${open ? ' ↓' : ''}`, !open, id, open ? 'vr-blue' : '');
    return ui.row(loot(chestLoot(region, index)), state);
  }

  function front({ stage, region }: StageRecord, next: number): string {
    const { last } = ui.m.front;
    const won = regionStars(ui.m.front, region);
    const stages = Array.from({ length: REGION_STAGES }, (_, i) => {
      const id = REGION_STAGES * region + i + 1;
      const text = `<b>${id}</b><small>${stars(best(id))}</small>`;
      return ui.button('exSelect', text, id > next ? 'locked' : '', false, id, `aria-pressed="${id === stage}"`);
    });
    return ui.panel(`
      <h3>${ui.label(FRONTS[region])} · ${won} / ${REGION_STARS} ★</h3>
      <p>${ui.label(FRONTS[region].story)}</p>
      <div class="ex-stages">${stages.join('')}</div>
      ${last && last !== stage ? stageLink(last, `${t('Dernier combat', 'Last battle')} · ${last}`) : ''}
      ${ui.meter(won / REGION_STARS)}
      ${rows(...chests.map((_, index) => chest(region, index)))}
    `);
  }

  function book(): string {
    if (army < 0) army = firstFreeArmy(ui);
    const next = nextStage(ui.m.front);
    const stage = level(selected || next);
    const blocked = obstacle(stage, next);
    const reason = blocked || ui.sortie.reason(army);
    const record = best(stage.stage);
    return `
      ${overview(next)}
      ${cover(stage)}
      ${formation(stage.stage, reason)}
      ${goals(stage)}
      ${stage.stage >= CHARGED_GATES ? gateHelp() : ''}
      ${record ? elite(stage, reason) : ''}
      ${record === MOST_STARS ? patrol(stage.stage, blocked) : ''}
      ${front(stage, next)}
    `;
  }

  // Atlas and trophies.

  function atlas(): string {
    const next = nextStage(ui.m.front);
    const entry = (_: unknown, region: number) => {
      const first = REGION_STAGES * region + 1;
      const won = regionStars(ui.m.front, region);
      const text = `
        <small>${region + 1} / ${FRONTS.length} · ${won} / ${REGION_STARS} ★</small>
        <b>${ui.label(FRONTS[region])}</b>
        ${ui.meter(won / REGION_STARS)}
      `;
      const stage = Math.max(first, Math.min(first + REGION_STAGES - 1, next));
      return ui.button('exSelect', banner(frontPicture(region), text), 'ex-front', false, stage);
    };
    return FRONTS.map(entry).join('');
  }

  function trophy(_: unknown, region: number): string {
    const { elite: record } = ui.m;
    const guardian = record.medals[REGION_STAGES * (region + 1) - 1] ? '✓' : '–';
    const shown = record.display === region;
    const display = () =>
      ui.control(
        'exDisplay',
        shown ? t('Retirer du QG', 'Remove from HQ') : t('Exposer au QG', 'Display at HQ'),
        false,
        shown ? -1 : region,
        shown ? 'vr-wide' : 'vr-blue vr-wide',
      );
    return ui.panel(`
      <div class="ex-trophy">
        ${trophyPicture(region)}
        <div>
          <b>${ui.label(NAMES[region])}</b>
          <small>${ui.label(FRONTS[region])}</small>
          <span>◆ ${total(record, region)}/${REGION_STARS} · ${t('Gardien ', 'Guardian ')}${guardian}</span>
        </div>
      </div>
      ${earned(record, region) ? display() : stageLink(REGION_STAGES * region + 1, t('Voir ce front', 'View front'))}
    `);
  }

  const trophies = (): string =>
    `<p>${t(
      'Gagne au moins 18 médailles sur un front et bats son gardien final en élite. Choisis ensuite la statue qui apparaîtra près du QG.',
      'Earn at least 18 medals on a front and defeat its final elite guardian. Choose the statue to display beside HQ.',
    )}</p>${NAMES.map(trophy).join('')}`;

  /** Sends the chosen army on a run and goes along. */
  function depart(type: 'expedition' | 'eliteStage', stage: number): void {
    ui.send({ type, stage, army });
    ui.close();
    ui.track(army);
  }

  return {
    headings,
    panels: () => ({ exBook: book, exAtlas: atlas, exTrophies: trophies }),
    click(action, id) {
      const number = Number(id);
      switch (action) {
        case 'exSelect':
          selected = number;
          ui.open('exBook');
          return true;
        case 'exArmy':
          army = number;
          return true;
        case 'exLaunch':
          depart('expedition', number);
          selected = 0;
          return true;
        case 'exElite':
          depart('eliteStage', number);
          selected = number;
          return true;
        case 'exSweep':
          ui.send({ type: 'sweep', stage: number, army });
          return true;
        case 'exChest':
          ui.send({ type: 'routeChest', id });
          return true;
        case 'exDisplay':
          ui.send({ type: 'displayTrophy', region: number });
          return true;
        case 'exWatch':
          ui.close();
          ui.track(number);
          return true;
        default:
          return false;
      }
    },
    reset() {
      selected = 0;
      army = -1;
    },
  };
}
