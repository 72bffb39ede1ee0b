/*
 * Draws the hero journeys as markup strings and turns taps on them into dialogs or orders.
 * Banners, links and hints are handed to other screens, while `dialogs` holds the book of all
 * heroes and the page of a single one. Progress is read from `m` through the rules at each
 * drawing, so the functions here keep no state of their own. The selected hero lives in
 * `phone.hero`: a tap on a link sets it, the page reads it, and the orders for claiming a chapter
 * or choosing a style are sent for it.
 */
import './panel.css';
import { owns } from '../../ground/lookups.ts';
import { powerOf, POWERS } from '../../battles/powers/tables.ts';
import type { SiegeCombat, SiegeSide } from '../../battles/siege/rules.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { art, heroName } from '../../phone/kit/heroes.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { openDialog, scrollTop } from '../../phone/kit/navigation.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, howTo, picture, plaque } from '../../phone/kit/pieces.ts';
import { esc, label, n, t } from '../../phone/kit/text.ts';
import { headings, NUMERALS, pending, STYLE_CHAPTER } from './panel.ts';
import {
  complete,
  gift,
  grade,
  type JourneyTask,
  milestones,
  path,
  rankValue,
  ready,
  RELAY_SECONDS,
  relayBonus,
  relayPercent,
  route,
  soloSiege,
  type Style,
  trialOf,
} from './rules.ts';
import { stories } from './stories.ts';
import { stageCell, tint } from './tints.ts';

type Texts = readonly [fr: string, en: string];

/**
 * The order of the keys in HEROES carries meaning: `figure` turns a position in this list into a
 * picture cell, so a hero inserted in the middle shifts the pictures of those after it.
 */
const IDS = Object.keys(HEROES);
/**
 * A journey whose `chapter` equals this count is finished. CHAPTERS needs a title for each lower
 * value, because `status` indexes it with the chapter as it stands.
 */
const LAST = NUMERALS.length;
/** The sheet `legends` shows the heroes of the first days, `paragon-side` those who came later. */
const LEGENDS = 18;

/**
 * Indexed by the number of chapters already completed: a journey at 0 is working on the first
 * title.
 */
const CHAPTERS: readonly Texts[] = [
  ['Premier retour', 'Homecoming'],
  ['Voie personnelle', 'Personal path'],
  ['Vocation', 'Calling'],
  ['Éveil', 'Awakening'],
];

const STYLES: Record<Style, Texts> = { solo: ['Signature', 'Signature'], relay: ['Relais', 'Relay'] };

/**
 * Keyed by the first element of a JourneyTask. The key `feat` has no entry, as its words come from
 * the hero's own trial.
 */
const TASKS: Record<string, Texts> = {
  wins: ['Gagner des batailles avec ce héros', 'Win battles with this hero'],
  lead: ['Gagner avec ce héros en première position', 'Win with this hero in the first slot'],
  team: ['Coéquipiers différents en victoire, toutes sorties confondues', 'Different teammates across winning battles'],
  hand: ['Déclencher son pouvoir à la main avec succès', 'Use their power successfully by hand'],
  casts: ['Utilisations efficaces de son pouvoir, auto ou manuelles', 'Effective casts, manual or automatic'],
  xp: ['Expérience de maîtrise', 'Mastery XP'],
  star: ['Étoiles du héros', 'Hero stars'],
  style: ['Choisir une voie', 'Choose a path'],
};
const BEACON: Texts = [
  'Rallume le phare. Gagne avec Nova en première position.',
  'Relight the beacon. Win with Nova in the first slot.',
];

/**
 * A locked hero cannot change style or claim the last chapter. The earlier chapters can still be
 * claimed.
 */
const locked = ({ m }: Phone, hero: string): boolean => m.journeyLocks.includes(hero);
const storyTitle = (hero: string): string => label(stories[hero]);
const quote = (fr: string, en: string): string => `<q class="jr-words">${esc(t(fr, en))}</q>`;
const styleName = (style: Style): string => t(...STYLES[style]);

/**
 * The first state that fits wins: a chapter ready to claim hides a missing style, and a missing
 * style hides the final rank.
 */
function status({ m }: Phone, hero: string): string {
  const { chapter, style } = path(m, hero);
  if (ready(m, hero)) return t('Chapitre terminé', 'Chapter complete');
  if (chapter >= STYLE_CHAPTER && !style) return t('Choisir une voie', 'Choose a path');
  // The cast relies on the test above, which has already returned for a journey this far along
  // with an empty style.
  if (chapter === LAST) return `${styleName(style as Style)} II`;
  // In English, a journey at chapter 0 reads "Homecoming · 1/" followed by LAST.
  return `${t(...CHAPTERS[chapter]!)} · ${chapter + 1}/${LAST}`;
}

// A hero in the light of their power.

function figure(hero: string): string {
  // Positions 0 to 17 are cells of the first sheet; position 18 becomes cell 0 of the second and
  // position 20 its cell 2. The hero must be a key of HEROES, or `indexOf` gives -1.
  const cell = IDS.indexOf(hero);
  return cell < LEGENDS ? picture('legends', cell, 'hero') : picture('paragon-side', cell - LEGENDS, 'hero');
}

/**
 * The ground, the crest and the tint all follow the kind of the hero's power, so they agree with
 * each other. `heading` is inserted as markup, just as it is given. `enters` only adds a class.
 */
const stage = (hero: string, heading: string, chapter: number, enters = false): string => `
  <span class="jr-stage chapter${chapter}${enters ? ' enter' : ''}" style="--tint:${tint(hero)}">
    ${picture('power-stages', stageCell(hero), 'ground')}
    ${figure(hero)}
    <span><small>${heading}</small><b>${heroName(hero)}</b><span>${storyTitle(hero)}</span></span>
    ${picture('crests', stageCell(hero), 'crest')}
  </span>
`;

/** A new hero's banner under a heading, with their first words. */
export function welcome(phone: Phone, hero: string, heading: string): string {
  // A hero without a story yields an empty string, so the result can be placed in a page without a
  // test.
  const story = own(stories, hero);
  if (!story) return '';
  return stage(hero, heading, path(phone.m, hero).chapter, true) + quote(story.introFr, story.introEn);
}

// Pieces of other screens.

/** A button to the hero's story. */
export const shortcut = (phone: Phone, hero: string): string =>
  button('jrRead', `<span class="vr-flex"><b>${storyTitle(hero)}</b><small>${status(phone, hero)}</small></span>`, {
    id: hero,
    look: `vr-launch jr-link${pending(phone, hero) ? ' ready' : ''}`,
    attributes: `style="--tint:${tint(hero)}"`,
  });

/** A wide link to all journeys. */
export function galleryLink(phone: Phone): string {
  // With nobody waiting, the count is left out altogether instead of showing 0.
  const waiting = IDS.filter((hero) => pending(phone, hero)).length;
  const count = waiting ? ` · ${waiting} ${t('à voir', 'ready')}` : '';
  return button('jrBook', `<span class="vr-flex">${headings().jrBook}${count}</span> ›`, { look: 'vr-wide vr-open' });
}

/** Links for the heroes of a battle whose journey waits. */
export const afterBattle = (phone: Phone, heroes: string[]): string =>
  heroes
    .filter((hero) => pending(phone, hero))
    .map((hero) => shortcut(phone, hero))
    .join('');

/** What the hero's style does to their power, or nothing. */
export function powerHint({ m }: Phone, hero: string): string {
  const style = route(m, hero);
  // Without a style, `&&` hands back the empty route itself, so nothing is drawn.
  return style && `<p class="jr-hint">${effect(hero, style, grade(m, hero))}</p>`;
}

/** What the hero's style, and a relay that waits on their side, add to a power in a siege. */
export function siegeHint({ m }: Phone, combat: SiegeCombat, side: SiegeSide, hero: string): string {
  const style = route(m, hero);
  const rank = grade(m, hero);
  // The relay figure is also computed for a hero without a style, but the last line then drops it.
  // The solo figure is the one for a power used by hand.
  const gain = style === 'solo' ? soloSiege(rank, true) : relayPercent(rank);
  // This bonus comes from a relay waiting on the side, not from the hero's own style, so it can
  // appear for a hero who has none.
  const bonus = relayBonus(combat.signals?.[side], combat.t, m.id, hero);
  // Each part brings its own leading separator, because the hint continues a text. A solo gain of
  // 25 with a bonus of 10 would read " · Signature +25% · ⚡ +10%".
  return (style && ` · ${styleName(style)} +${gain}%`) + (bonus ? ` · ⚡ +${bonus}%` : '');
}

/**
 * Style and rank are arguments and not read from the journey, so that `styleBlock` can also
 * describe the path the hero has not chosen. The kind of power matters to the signature only; a
 * relay reads the same for all heroes.
 */
function effect(hero: string, style: Style, rank: number): string {
  if (style === 'relay') {
    const gain = relayPercent(rank);
    return t(
      `Après ce pouvoir, le prochain pouvoir efficace d’un autre héros gagne +${gain} % pendant une fenêtre de ${RELAY_SECONDS} s. En siège, un allié peut aussi en profiter. Un seul relais en attente par camp.`,
      `After casting, the next effective power from a different hero gains +${gain}% within ${RELAY_SECONDS} s. An ally can also use it in a siege. One pending relay per side.`,
    );
  }
  const gain = rankValue(rank, 25, 40);
  const extension = rankValue(rank, 1, 2);
  const longer: Texts = [`Effet prolongé de ${extension} s.`, `Effect lasts an extra ${extension} s.`];
  // Needs an entry for each kind of power, since the lookup below asserts that one is found and
  // spreads it into `t`. With a gain of 25, the strike text promises 50% to a second target, or
  // +25% on a single one.
  const signature: Record<string, Texts> = {
    wave: [`La première cible subit +${gain} %.`, `First target takes +${gain} %.`],
    strike: [
      `Une deuxième cible subit ${2 * gain} % des dégâts. Cible seule, +${gain} %.`,
      `A second target takes ${2 * gain}% damage. Single target, +${gain} %.`,
    ],
    shield: [
      `Renforts temporaires en plus, à hauteur de ${gain} % du bouclier.`,
      `Also adds temporary troops equal to ${gain}% of the shield.`,
    ],
    heal: [
      `Bouclier supplémentaire de ${gain} % des renforts.`,
      `Also grants a shield equal to ${gain}% of reinforcements.`,
    ],
    fury: longer,
    haste: longer,
  };
  // The second argument tells a power used by hand from an automatic one.
  const byHand = soloSiege(rank, true);
  const alone = soloSiege(rank, false);
  return `${t(...signature[powerOf(hero).kind]!)} ${t(
    `En siège, pouvoir manuel +${byHand} %, auto +${alone} %.`,
    `In sieges, manual power +${byHand}%, auto +${alone} %.`,
  )}`;
}

// The book.

function entry(phone: Phone, hero: string): string {
  const face = caption(art(hero), storyTitle(hero), heroName(hero), status(phone, hero));
  const look = `vr-launch jr-link${pending(phone, hero) ? ' ready' : ''}`;
  return button('jrRead', face, { id: hero, look, attributes: `style="--tint:${tint(hero)}"` });
}

/**
 * A hero with an entry in `paragons` is won through a task and shows its progress. The others show
 * the headquarters level, 1 when no cost gives one, and the price in cores.
 */
function stranger({ m }: Phone, hero: string): string {
  const task = own(m.paragons, hero);
  const cost = m.heroCosts[hero];
  const way = task
    ? `${label(task)} · ${n(task.progress)}/${n(task.goal)}`
    : `${t('QG ', 'HQ ')}${cost?.hq ?? 1} · ${n(cost?.cores)} ${t('noyaux', 'cores')}`;
  return button('selectHero', caption(art(hero), '', heroName(hero), way), { id: hero, look: 'vr-launch' });
}

function book(phone: Phone): string {
  const { m } = phone;
  const team = IDS.filter((hero) => owns(m, hero));
  const others = IDS.filter((hero) => !owns(m, hero));
  // Only owned heroes are counted, but the total shown is the whole roster: 3 awakened out of 30
  // fill a tenth of the meter.
  const awake = team.filter((hero) => path(m, hero).chapter === LAST).length;
  // Two filters put the waiting heroes first and keep the order of IDS within both groups.
  const sorted = [...team.filter((hero) => pending(phone, hero)), ...team.filter((hero) => !pending(phone, hero))];
  const intro = t(
    'Chaque héros se recrute avec des ressources ou un objectif. Ses quatre chapitres donnent les 50 fragments pour atteindre cinq étoiles. Prévois aussi des noyaux pour les promotions.',
    'Recruit every hero with resources or a goal. Four chapters award the 50 shards needed for five stars. Promotions also cost cores.',
  );
  return `
    ${plaque(
      picture('research', 6),
      title(`${awake} / ${IDS.length} ${t('éveillés', 'awakened')}`, t('Histoires personnelles', 'Personal stories')) +
        meter(awake / IDS.length),
    )}
    ${sorted.map((hero) => entry(phone, hero)).join('')}
    ${others.length ? `<h3 class="jr-next">${t('À recruter sans tirage', 'Recruit without draws')}</h3>` : ''}
    ${others.map((hero) => stranger(phone, hero)).join('')}
    ${howTo(intro)}
  `;
}

// One journey.

function taskName(hero: string, key: string): string {
  // Must come before the lookup in TASKS, which has no words for `feat`. A new task key needs an
  // entry there, or the spread below fails.
  if (key === 'feat') return label(trialOf(hero));
  return key === 'lead' && hero === 'nova' ? t(...BEACON) : t(...TASKS[key]!);
}

/**
 * The number shown stops at the target: a value of 12 for a target of 10 reads 10/10.
 */
function task({ m }: Phone, hero: string, [key, value, target]: JourneyTask): string {
  const companions = key === 'team' ? path(m, hero).team.map(heroName).join(' · ') : '';
  return `
    ${row(taskName(hero, key), `<b>${n(Math.min(value, target))}/${n(target)}</b>`)}
    ${meter(value / target)}
    ${companions && tiny(companions)}
  `;
}

/**
 * A passed chapter keeps its heading and drops its tasks, a later one lists its tasks without a
 * button, and only the current one can be claimed.
 */
function chapterCard(phone: Phone, hero: string, index: number): string {
  const { chapter } = path(phone.m, hero);
  const passed = index < chapter;
  const now = index === chapter;
  const tasks = milestones(phone.m, hero)[index]!;
  // Waiting for a mission or defense holds back the last chapter alone.
  const caught = index === LAST - 1 && locked(phone, hero);
  const head = `${passed ? '✓ ' : ''}${NUMERALS[index]} · +${gift(index)} ${t('fragments', 'shards')}`;
  // The button's id counts chapters from 1, as the order does: the card at index 0 sends chapter
  // 1.
  return `
    <section class="vr-panel${now ? ' jr-now' : ''}">
      ${tiny(head)}<h3>${t(...CHAPTERS[index]!)}</h3>
      ${passed ? '' : tasks.map((entry) => task(phone, hero, entry)).join('')}
      ${now ? control(phone, 'jrClaim', t('Terminer le chapitre', 'Complete chapter'), { id: index + 1, disabled: caught || !complete(tasks) }) : ''}
    </section>
  `;
}

function styleBlock(phone: Phone, hero: string, style: Style): string {
  const { chapter, style: chosen } = path(phone.m, hero);
  // Both paths are described at rank 2 once the journey is finished, whichever was chosen.
  const rank = chapter === LAST ? 2 : 1;
  const active = style === chosen;
  // A function, so that the button is built only from STYLE_CHAPTER on. Before that, the block
  // merely describes the path. The blue look is kept for a journey that has no style yet.
  const choice = () =>
    control(phone, 'jrStyle', active ? '✓ Active' : `${t('Choisir', 'Choose')} · ${styleName(style)}`, {
      id: style,
      look: active || chosen ? 'vr-wide' : 'vr-wide vr-blue',
      disabled: active || locked(phone, hero),
    });
  return `
    <div class="jr-style${active ? ' on' : ''}">
      <b>${styleName(style)} ${NUMERALS[rank - 1]}</b>
      <p>${effect(hero, style, rank)}</p>
      ${chapter >= STYLE_CHAPTER ? choice() : ''}
    </div>
  `;
}

function chooser(phone: Phone, hero: string): string {
  const open = path(phone.m, hero).chapter >= STYLE_CHAPTER;
  const rule = open
    ? t(
        'Change gratuitement entre les combats. Les deux voies évoluent au chapitre IV.',
        'Switch freely between battles. Both paths improve in chapter IV.',
      )
    : t('Choix disponible après le chapitre II.', 'Choose after chapter II.');
  return panel(`
    ${tiny(label(POWERS[hero]))}<h3>${t('Transformer son pouvoir', 'Shape their power')}</h3>
    ${tiny(rule)}
    ${styleBlock(phone, hero, 'solo')}${styleBlock(phone, hero, 'relay')}
  `);
}

function journey(phone: Phone): string {
  const { hero, m } = phone;
  // `phone.hero` may name a hero who is not owned; the book of all heroes is shown in place of the
  // page.
  if (!owns(m, hero)) return book(phone);
  const { chapter } = path(m, hero);
  const awake = chapter === LAST;
  // Each hero who can be owned needs a story here: unlike `welcome`, this page has no fallback.
  const story = stories[hero]!;
  const waits = t(
    'Attends la fin de sa mission ou de sa défense pour modifier sa voie ou terminer l’éveil.',
    'Wait for the mission or defense to end before changing paths or awakening.',
  );
  // The current chapter is drawn above the styles, so it is left out here: at chapter 1 this gives
  // 0, 2 and 3. In a finished journey no index matches, and the whole list follows as passed
  // cards.
  const others = CHAPTERS.map((_, index) => index).filter((index) => index !== chapter);
  return `
    ${stage(hero, awake ? t('Éveil', 'Awakened') : `${chapter + 1} / ${LAST}`, chapter, awake)}
    ${quote(story.introFr, story.introEn)}
    ${awake ? quote(story.endFr, story.endEn) : ''}
    ${locked(phone, hero) ? `<p class="vr-note">${waits}</p>` : ''}
    ${awake ? '' : chapterCard(phone, hero, chapter)}
    ${chooser(phone, hero)}
    ${others.map((index) => chapterCard(phone, hero, index)).join('')}
    ${panel(
      tiny(
        t(
          'Les compteurs commencent dès le recrutement. Les victoires en secteur, expédition, quartier et siège comptent. Les résolutions rapides sans combat sont exclues. La maîtrise et les étoiles déjà acquises sont conservées.',
          'Progress starts on recruitment. Sector, expedition, district and siege wins count. Instant clears without combat are excluded. Existing mastery and stars carry over.',
        ),
      ),
    )}
    ${button('selectHero', t('Fiche et promotions', 'Profile and promotions'), { id: hero, look: 'vr-wide' })}
  `;
}

export const dialogs: Screens['dialogs'] = { jrBook: book, jrStory: journey };

export const taps: Screens['taps'] = {
  jrRead(phone, id) {
    // A tap that names an unknown hero, or one not owned, changes nothing.
    if (!own(HEROES, id) || !owns(phone.m, id)) return;
    openDialog(phone, 'jrStory');
    phone.hero = id;
    scrollTop(phone);
  },
  jrClaim(phone, id) {
    // The hero comes from `phone.hero`, because the button's id is taken by the chapter. That id
    // arrives as text and the order wants a number.
    if (!unavailable(phone)) phone.send({ type: 'heroChapter', id: phone.hero, chapter: Number(id) as 1 | 2 | 3 | 4 });
  },
  jrStyle(phone, id) {
    // Here the id is the style, `solo` or `relay`, as set in `styleBlock`.
    if (!unavailable(phone)) phone.send({ type: 'heroStyle', id: phone.hero, style: id as Style });
  },
};
