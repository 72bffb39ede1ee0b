/*
 * Builds the expedition dialogs as markup strings and turns taps on them into orders. The taps and
 * the pages meet in phone.chosen.expedition: taps store the selected stage and army there, and the
 * pages read them on the next render. The main page works out the next stage, the shown stage and
 * the reason for a refusal once, then hands them to its panels so that they agree. Rewards, star
 * counts and refusals come from the rule modules, so the pages mostly choose what to show.
 */
import { capitalized, inEnglish, spelled } from '../../../../shared/typography.ts';
import { MIN_TROOPS, TOO_FEW } from '../../progression/sorties/tables.ts';
import './panel.css';
import { armyName, firstFreeArmy } from '../../phone/kit/armies.ts';
import { art, heroName } from '../../phone/kit/heroes.ts';
import { icon } from '../../phone/kit/icons.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { closeDialog, openDialog, scrollTop, track } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { banner, picture, rows } from '../../phone/kit/pieces.ts';
import { prize } from '../../phone/kit/stocks.ts';
import { clock, label, n, t } from '../../phone/kit/text.ts';
import { MAX_EXPERIENCE } from '../../progression/hero-mastery/tables.ts';
import * as sorties from '../../progression/sorties/screens.ts';
import { earned, total } from '../elite/rules.ts';
import { NAMES, TROPHY_MEDALS } from '../elite/tables.ts';
import { headings } from './panel.ts';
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
import { chests, DAILY_SWEEPS, FRONTS, LONGEST_RUN, SEASON_SECONDS_NEEDED, SPECIALTY, STAGES } from './tables.ts';

const MOST_STARS = 3;
const REGION_STAGES = 10;
/**
 * Ten stages of three stars give 30, which is also what the last chest of a region asks for. The
 * same maximum serves for elite medals.
 */
const REGION_STARS = REGION_STAGES * MOST_STARS;
/** Stage from which gates charge. */
const CHARGED_GATES = 3;

const BRANCHES: Record<string, readonly [fr: string, en: string]> = {
  infantry: ['Infanterie', 'Infantry'],
  armor: ['Blindés', 'Armor'],
  air: ['Aviation', 'Air'],
};

/**
 * The count must stay within 0 to 3, because repeat throws on a negative number. A count of 2
 * gives two full stars and one hollow one.
 */
const stars = (count: number): string => '★'.repeat(count) + '☆'.repeat(MOST_STARS - count);
const frontPicture = (region: number): string => picture('fronts', region);
const trophyPicture = (region: number): string => picture('trophies', region);

/**
 * Stages count from 1 and the list from 0, so stage 1 reads entry 0. A stage past the end of the
 * list gives 0, which the panels take to mean not yet won.
 */
const best = (phone: Phone, stage: number): number => phone.m.front.stars[stage - 1] ?? 0;
/** The run on the road, of any kind. */
const activeRun = (phone: Phone) => phone.v.battles.find((battle) => battle.id === phone.m.id && battle.expedition);

const stageLink = (stage: number, text: string, about = ''): string => go('exSelect', text, stage, about);

/**
 * The ticket part is built only for a nonzero amount; otherwise prize gets an empty extra.
 */
const loot = (reward: Loot): string =>
  prize(reward, reward.tickets ? `<span class="vr-num">${icon('ticket')}${n(reward.tickets)}</span>` : '');

/** Why no run of this stage can start, whatever the size of the sortie. */
function obstacle(phone: Phone, stage: StageRecord, next: number): string {
  // The army index must point at a real army, as its entry is read below without a check. That is
  // why book replaces a negative index before it calls this.
  const { army } = phone.chosen.expedition;
  // The tests run in order and the first that fails supplies the text. With next at 7, looking at
  // stage 9 asks for stage 8.
  if (stage.stage > next) return `${t('Termine le niveau ', 'Complete stage ')}${stage.stage - 1}`;
  if (phone.m.buildings.hq < stage.minimum) return `${t('QG requis · ', 'Requires HQ ')}${stage.minimum}`;
  // The limit is 31 seconds, one more than the longest run, so 30 seconds left refuses and 31
  // still allows a start.
  if (phone.v.left < SEASON_SECONDS_NEEDED) return t('Fin de saison imminente', 'Season ending');
  if (phone.m.armies[army]!.blocked) return t('Armée occupée', 'Army busy');
  if (phone.m.available < MIN_TROOPS) return t(...TOO_FEW);
  // The empty string means nothing stands in the way. Callers test for it both to enable their
  // buttons and to pick the button text.
  return '';
}

// The stage page.

function overview(phone: Phone, next: number, shown: number): string {
  const run = phone.m.trail?.run;
  const leg = run ? t(` · Étape ${run.legs + 1}`, ` · Leg ${run.legs + 1}`) : '';
  // The list holds one entry for each cleared stage, so its length is the progress: 15 entries
  // fill a quarter of the meter.
  const cleared = phone.m.front.stars.length;
  const progress = `${t('Progression', 'Progress')} · ${cleared}/${STAGES}`;
  // On the next stage itself the progress is plain text with a meter. On any other stage it
  // becomes a link back to the next one.
  return `
    ${go('trHome', t('Percée infinie', 'Endless breakthrough') + leg)}
    <div class="vr-two">
      ${go('exAtlas', t('Les six fronts', 'Six fronts'))}
      ${shown === next ? `<div class="ex-progress">${progress}${meter(cleared / STAGES)}</div>` : stageLink(next, progress)}
    </div>
  `;
}

const cover = (phone: Phone, stage: StageRecord): string =>
  `<div class="ex-cover">${banner(
    frontPicture(stage.region),
    row(
      title(`Front ${stage.region + 1} · ${label(FRONTS[stage.region])}`, `${stage.stage} · ${label(stage)}`),
      `<span class="ex-stars">${stars(best(phone, stage.stage))}</span>`,
    ),
  )}</div>`;

function practice(phone: Phone, stage: number, learners: string[]): string {
  // Names heroes only on a stage that already has stars, and only those that unfamiliar picks out.
  // The caller has already dropped heroes at full experience.
  const fresh = best(phone, stage) ? learners.filter((hero) => unfamiliar(phone.m, hero, stage)) : [];
  const gain = t(
    `Première victoire personnelle sur cette route · +${practiceXP(stage)} XP de base pour `,
    `First personal clear on this route · +${practiceXP(stage)} base XP for `,
  );
  return fresh.length ? `<p class="vr-note good">${gain}${fresh.map(heroName).join(', ')}</p>` : '';
}

function launch(phone: Phone, stage: number, reason: string): string {
  // A run under way takes precedence over any refusal: the button then leads to that battle,
  // whatever stage the page shows.
  const active = activeRun(phone);
  if (active) {
    const run = active.expedition!;
    // Trail and site runs are shown by their label, ordinary ones by their stage number.
    const name = run.trail || run.site !== undefined ? label(run) : run.stage;
    return control(phone, 'exWatch', `${t('Rejoindre le combat', 'Watch battle')} · ${name}`, { id: active.army });
  }
  const offer = best(phone, stage) ? t('Rejouer', 'Replay') : t('Partir', 'Deploy');
  // A refusal replaces the button text and with it the stage number, so the number is passed
  // separately as about. Without a refusal this is the empty string.
  const about = reason && `${t('Étape', 'Stage')} ${stage}`;
  return control(phone, 'exLaunch', reason || `${offer} · ${stage}`, { id: stage, disabled: reason !== '', about });
}

function formation(phone: Phone, stage: number): string {
  const { armies, experience } = phone.m;
  const active = activeRun(phone);
  const { squad } = armies[phone.chosen.expedition.army]!;
  // A hero with no experience entry counts as 0 and so is still learning.
  const learners = squad.filter((hero) => (experience[hero] ?? 0) < MAX_EXPERIENCE);
  // The leading 0 keeps the result sound when no hero is learning, as Math.max of nothing is minus
  // infinity. Heroes without a practice stage also give 0. Suggestions of 4 and 12 yield 12, and a
  // final 0 hides the link.
  const recommended = Math.max(0, ...learners.map((hero) => practiceStage(phone.m, hero) ?? 0));
  const choice = (entry: { army: number }) =>
    button('exArmy', `<b>${armyName(phone, entry.army)}</b><small>${sorties.formation(phone, entry.army)}</small>`, {
      id: entry.army,
      pressed: entry.army === phone.chosen.expedition.army,
    });
  // During a run the sortie box gives way to the number of troops already deployed. The practice
  // link appears only if it leads to a stage other than the one shown.
  return panel(`
    <h3>${t('Formation', 'Formation')}</h3>
    <div class="vr-three">${armies.map(choice).join('')}</div>
    <div class="vr-squad">${squad.map((hero) => art(hero)).join('')}</div>
    ${active ? `<p><b>${n(active.count)}</b>${t(' soldats engagés', ' troops deployed')}</p>` : sorties.box(phone, phone.chosen.expedition.army)}
    ${practice(phone, stage, learners)}
    ${tiny(
      t(
        `Les soldats envoyés reviennent sans pertes après ${LONGEST_RUN} s au maximum.`,
        `Deployed troops return without casualties after at most ${LONGEST_RUN} s.`,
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

function goals(phone: Phone, stage: StageRecord): string {
  const goal = (text: string) => `<p>★ ${text}</p>`;
  // Kept as a function so that the first-clear reward is worked out only for a stage without a
  // record.
  const first = () => row(`<b>${t('Première victoire', 'First clear')}</b>`) + loot(firstLoot(stage.stage));
  return panel(`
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
    <p><b>${t(...BRANCHES[stage.branch]!)}</b>${t(
      ` · +${SPECIALTY} % de dégâts pour cette spécialité, au prorata de l’effectif.`,
      ` · +${SPECIALTY}% damage for this specialty, proportional to its share of the army.`,
    )}</p>
    ${best(phone, stage.stage) ? '' : first()}
    ${tiny(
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

function elite(phone: Phone, { stage, region }: StageRecord, reason: string): string {
  const { army } = phone.chosen.expedition;
  const { elite: medals } = phone.m;
  const text = () => {
    // The active run is tested before the refusal, so its text wins when both apply. The button
    // below is disabled in either case.
    if (activeRun(phone)) return t('Expédition en cours', 'Expedition in progress');
    return reason || `${t('Lancer en élite', 'Start elite run')} · ${sorties.badge(phone, army)}`;
  };
  // Medals are stored by stage from entry 0, like the stars, while the trophy link sums them over
  // the whole region.
  return panel(`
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
    ${control(phone, 'exElite', text(), { id: stage, look: 'vr-blue vr-wide', disabled: !!activeRun(phone) || reason !== '', about: reason && t('Route élite', 'Elite route') })}
    ${go('exTrophies', `${headings().exTrophies} · ◆ ${total(medals, region)}/${REGION_STARS}`)}
  `);
}

function patrol(phone: Phone, stage: number, reason: string): string {
  const { sweepsLeft } = phone.m;
  // The reason passed in leaves out the check on the sortie's size, so a patrol can be open while
  // a launch is refused. Running out of patrols gives no reason either: the text then shows 0 of 3
  // and the button is disabled by the count.
  const text = reason || `${t('Patrouille + XP', 'Patrol + XP')} · ${sweepsLeft}/${DAILY_SWEEPS}`;
  // Both sentences end just before the time, so the clock has to be appended directly after them.
  const rule = t(
    `${capitalized(spelled(DAILY_SWEEPS))} patrouilles par jour pour tous les fronts. Recharge dans `,
    `${capitalized(inEnglish(DAILY_SWEEPS))} patrols per day across all fronts. Resets in `,
  );
  return panel(`
    <h3>${t('Patrouille instantanée', 'Instant patrol')}</h3>
    ${loot(sweepLoot(stage))}
    ${control(phone, 'exSweep', text, { id: stage, look: 'vr-wide', disabled: reason !== '' || !sweepsLeft, about: reason && t('Patrouille instantanée', 'Instant patrol') })}
    ${tiny(rule + clock(phone.v.dayLeft))}
  `);
}

function chest(phone: Phone, region: number, index: number): string {
  // Region and index both count from 0, so "2:1" is the second chest of the third front, which
  // needs 21 stars. The save check reads the digits at these same two positions, so the format
  // must change in both places.
  const id = `${region}:${index}`;
  const need = chests[index]!;
  const open = regionStars(phone.m.front, region) >= need;
  // A chest has three states: already taken shows a tick, enough stars gives a live button, and
  // too few gives a disabled one.
  const state = phone.m.front.chests.includes(id)
    ? `<b class="vr-good">✓ ${need} ★</b>`
    : control(phone, 'exChest', `${need} ★${open ? ' ↓' : ''}`, { id, look: open ? 'vr-blue' : '', disabled: !open });
  return row(loot(chestLoot(region, index)), state);
}

function front(phone: Phone, { stage, region }: StageRecord, next: number): string {
  const { last } = phone.m.front;
  const won = regionStars(phone.m.front, region);
  const stages = Array.from({ length: REGION_STAGES }, (_, i) => {
    // Region 2 covers stages 21 to 30: 10 × 2 + 0 + 1 up to 10 × 2 + 9 + 1.
    const id = REGION_STAGES * region + i + 1;
    const text = `<b>${id}</b><small>${stars(best(phone, id))}</small>`;
    // The locked look is only a style chosen here. If such a stage is opened, obstacle supplies
    // the refusal.
    return button('exSelect', text, { id, look: id > next ? 'locked' : '', pressed: id === stage });
  });
  // The link to the last battle is left out when last is 0, meaning there is none, and when that
  // stage is already on show.
  return panel(`
    <h3>${label(FRONTS[region])} · ${won} / ${REGION_STARS} ★</h3>
    <p>${label(FRONTS[region]!.story)}</p>
    <div class="ex-stages">${stages.join('')}</div>
    ${last && last !== stage ? stageLink(last, `${t('Dernier combat', 'Last battle')} · ${last}`) : ''}
    ${meter(won / REGION_STARS)}
    ${rows(...chests.map((_, index) => chest(phone, region, index)))}
  `);
}

function book(phone: Phone): string {
  const { selected } = phone.chosen.expedition;
  // A negative index means no army is chosen yet. The choice is stored rather than kept local,
  // because the panels and the later taps read it from the same place. This has to happen before
  // obstacle looks the army up.
  if (phone.chosen.expedition.army < 0) phone.chosen.expedition.army = firstFreeArmy(phone);
  const next = nextStage(phone.m.front);
  // A selection of 0 stands for no choice and falls through to the next stage.
  const stage = level(selected || next);
  const blocked = obstacle(phone, stage, next);
  // The sortie's own reason is asked for only when nothing else blocks the stage. Launch and elite
  // use the combined reason, while patrol gets blocked alone.
  const reason = blocked || sorties.reason(phone, phone.chosen.expedition.army);
  const record = best(phone, stage.stage);
  // Elite runs appear once the stage has at least one star, patrols only at three.
  return `
    ${cover(phone, stage)}
    ${formation(phone, stage.stage)}
    ${front(phone, stage, next)}
    ${goals(phone, stage)}
    ${stage.stage >= CHARGED_GATES ? gateHelp() : ''}
    ${record ? elite(phone, stage, reason) : ''}
    ${record === MOST_STARS ? patrol(phone, stage.stage, blocked) : ''}
    ${overview(phone, next, stage.stage)}
    <div class="vr-sticky">${launch(phone, stage.stage, reason)}</div>
  `;
}

// Atlas and trophies.

function atlas(phone: Phone): string {
  const next = nextStage(phone.m.front);
  const entry = (_: unknown, region: number) => {
    const first = REGION_STAGES * region + 1;
    const won = regionStars(phone.m.front, region);
    const text = `
      <small>${region + 1} / ${FRONTS.length} · ${won} / ${REGION_STARS} ★</small>
      <b>${label(FRONTS[region])}</b>
      ${meter(won / REGION_STARS)}
    `;
    // Clamps the next stage into this region. For region 1, stages 11 to 20, a next stage of 14
    // opens 14, one of 35 opens 20, and one of 5 opens 11, which is still locked.
    const stage = Math.max(first, Math.min(first + REGION_STAGES - 1, next));
    return button('exSelect', banner(frontPicture(region), text), { id: stage, look: 'ex-front' });
  };
  return FRONTS.map(entry).join('');
}

function trophy(phone: Phone, _: unknown, region: number): string {
  const { elite: record } = phone.m;
  // Looks at the region's last stage: region 0 reads entry 9, which is stage 10. One medal there
  // is enough for the tick.
  const guardian = record.medals[REGION_STAGES * (region + 1) - 1] ? '✓' : '–';
  const shown = record.display === region;
  // Built only for an earned trophy; otherwise a link to the region's first stage takes its place.
  // The id -1 takes down the trophy now on display, so the same order serves both ways.
  const display = () =>
    control(phone, 'exDisplay', shown ? t('Retirer du QG', 'Remove from HQ') : t('Exposer au QG', 'Display at HQ'), {
      id: shown ? -1 : region,
      look: shown ? 'vr-wide' : 'vr-blue vr-wide',
      about: label(NAMES[region]),
    });
  return panel(`
    <div class="ex-trophy">
      ${trophyPicture(region)}
      <div>
        <b>${label(NAMES[region])}</b>
        <small>${label(FRONTS[region])}</small>
        <span>◆ ${total(record, region)}/${REGION_STARS} · ${t('Gardien ', 'Guardian ')}${guardian}</span>
      </div>
    </div>
    ${earned(record, region) ? display() : stageLink(REGION_STAGES * region + 1, t('Voir ce front', 'View front'), label(FRONTS[region]))}
  `);
}

const trophies = (phone: Phone): string =>
  `<p>${t(
    `Gagne au moins ${TROPHY_MEDALS} médailles sur un front et bats son gardien final en élite. Choisis ensuite la statue qui apparaîtra près du QG.`,
    `Earn at least ${TROPHY_MEDALS} medals on a front and defeat its final elite guardian. Choose the statue to display beside HQ.`,
  )}</p>${NAMES.map((_, region) => trophy(phone, _, region)).join('')}`;

/** Sends the chosen army on a run and goes along. */
function depart(phone: Phone, type: 'expedition' | 'eliteStage', stage: number): void {
  // Ordinary and elite runs differ only in the order's type. The army is the one chosen on the
  // page, not one carried by the tapped button.
  const { army } = phone.chosen.expedition;
  phone.send({ type, stage, army });
  closeDialog(phone);
  track(phone, army);
}

/**
 * These keys are the names used by openDialog and by the go links, so renaming one means changing
 * those strings too.
 */
export const dialogs: Screens['dialogs'] = {
  exBook: book,
  exAtlas: atlas,
  exTrophies: trophies,
};

export const taps: Screens['taps'] = {
  exSelect(phone, id) {
    // The stage is stored before the dialog opens, since book reads it to decide what to show.
    phone.chosen.expedition.selected = Number(id);
    openDialog(phone, 'exBook');
    scrollTop(phone);
  },
  exArmy(phone, id) {
    phone.chosen.expedition.army = Number(id);
  },
  exLaunch(phone, id) {
    depart(phone, 'expedition', Number(id));
    // Back to 0, so the page follows the next stage when it is opened again, even after a replay.
    phone.chosen.expedition.selected = 0;
  },
  exElite(phone, id) {
    depart(phone, 'eliteStage', Number(id));
    // Unlike an ordinary launch, this keeps the stage selected, so the page returns to the same
    // elite route.
    phone.chosen.expedition.selected = Number(id);
  },
  exSweep: (phone, id) => phone.send({ type: 'sweep', stage: Number(id), army: phone.chosen.expedition.army }),
  // The chest id goes out unchanged as text, because it names both a region and an index and would
  // not survive Number.
  exChest: (phone, id) => phone.send({ type: 'routeChest', id }),
  exDisplay: (phone, id) => phone.send({ type: 'displayTrophy', region: Number(id) }),
  exWatch(phone, id) {
    closeDialog(phone);
    // The id here is the army of the active run, set by launch, which may differ from the army now
    // chosen.
    track(phone, Number(id));
  },
};
