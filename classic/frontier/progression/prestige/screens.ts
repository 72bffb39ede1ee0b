/*
 * Draws the prestige page for a branch and the two pages for combined manoeuvres, and handles the
 * taps made on them. `dialogs` holds the page builders, which turn the phone's state into markup;
 * `taps` holds the handlers, which receive the id string that a button was drawn with. Both sides
 * meet in `phone.chosen.prestige`, where the viewed branch, army and preview size are kept.
 * Promotions and plan changes leave as commands through `phone.send`, and nothing here writes to
 * `phone.m`. `honorsReport` and `forecast` are fragments for use elsewhere and do not depend on
 * that selection.
 */
import './panel.css';
import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { armyName, isAway } from '../../phone/kit/armies.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, crop, howTo, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { canPay, costLine } from '../../phone/kit/stocks.ts';
import { clock, decimal, label, n, t } from '../../phone/kit/text.ts';
import { previewRoster, tierFor } from '../specialists/rules.ts';
import { CORPS, TIERS as SCHOOLS } from '../specialists/tables.ts';
import { counts, rank } from '../veterans/rules.ts';
import { BRANCHES, ROLES, type RoleStat } from '../veterans/tables.ts';
import { ALL, headings } from './panel.ts';
import { type MarkGain, type PairCast, type PairPlan, setup } from './rules.ts';
import {
  artBounds,
  AUTOMATIC,
  buffs,
  ELITE_TROOPS,
  type PairId,
  PAIRS,
  type PrestigeTier,
  ROAD_GAINS,
  SIEGE_GAINS,
  TIERS,
} from './tables.ts';

/**
 * The order matches the arguments of `t`, so a pair can be spread straight into it.
 */
type Texts = readonly [fr: string, en: string];

/**
 * Names for the stat keys that `buffs` returns. The `Record` type makes a new stat fail to compile
 * until it has a name here.
 */
const STATS: Record<RoleStat, Texts> = {
  power: ['Puissance', 'Power'],
  protection: ['Protection', 'Protection'],
  speed: ['Marche', 'March'],
  yield: ['Collecte', 'Gathering'],
};

/** "4,5" or "4.5" of 0.045 */
const part = (share: number): string => decimal(100 * share);

/**
 * These are functions rather than strings so that `t` runs when a card is drawn, not once at load.
 * The figures come from the tables, so the text follows a change of balance.
 */
const DESCRIPTIONS: Record<PairId, () => string> = {
  // `shieldMost` is a number of troops and is printed as it is, while the other values are shares
  // and go through `part`. By these figures 16% of the starting troops reaches the cap of 60 at
  // 375 troops.
  cover() {
    const { shield, shieldMost } = ROAD_GAINS;
    const { from, gain } = SIEGE_GAINS.cover;
    return t(
      `Route · Un ennemi à mi-chemin ou un gardien déclenche un bouclier de ${part(shield)} % de l’effectif initial, limité à ${shieldMost}. Siège · À ${part(from)} % des PV ou moins, ajoute ${part(gain)} % de la force initiale du contingent en bouclier.`,
      `Road · An enemy halfway down the road or a guardian grants a shield worth ${part(shield)}% of starting troops, capped at ${shieldMost}. Siege · At ${part(from)}% HP or less, adds a shield worth ${part(gain)}% of contingent strength.`,
    );
  },
  // In a siege this manoeuvre alone has a `most`, a ceiling taken from the enemy's maximum hit
  // points rather than from the contingent.
  focus() {
    const { strike } = ROAD_GAINS;
    const { from, gain, most } = SIEGE_GAINS.focus;
    return t(
      `Route · Frappe une cible robuste ou un gardien vulnérable pour ${part(strike)} % de la puissance de colonne avant résistances. Siège · Sous ${part(from)} % des PV ennemis, frappe pour ${part(gain)} % de ta force, au plus ${part(most)} % de leurs PV maximaux.`,
      `Road · Strikes a tough target or vulnerable guardian for ${part(strike)}% of column power before resistance. Siege · At ${part(from)}% enemy HP or less, hits for ${part(gain)}% of contingent strength, capped at ${part(most)}% of enemy max HP.`,
    );
  },
  // `rescueFrom` is the trigger and `rescue` the ceiling. Out of 100 starting troops, 12 losses
  // set it off and at most 18 could come back.
  rescue() {
    const { rescue, rescueFrom } = ROAD_GAINS;
    const { from, gain } = SIEGE_GAINS.rescue;
    return t(
      `Route · Dès ${part(rescueFrom)} % de pertes ou face au gardien, récupère les pertes à hauteur de ${part(rescue)} % de l’effectif initial. Siège · À ${part(from)} % des PV ou moins, restaure jusqu’à ${part(gain)} % de la force du contingent.`,
      `Road · At ${part(rescueFrom)}% losses or against a guardian, recovers losses up to ${part(rescue)}% of starting troops. Siege · At ${part(from)}% HP or less, restores up to ${part(gain)}% of contingent strength.`,
    );
  },
};

/** What a manoeuvre's amount measures. */
const MEASURES: Record<PairId, Texts> = {
  cover: ['bouclier', 'shield'],
  focus: ['dégâts', 'damage'],
  rescue: ['soldats sauvés', 'troops rescued'],
};

/** Service marks by deed. */
const DEEDS: readonly (readonly [fr: string, en: string, marks: number])[] = [
  ['Victoire route 30 à 60', 'Win on road 30–60', 1],
  ['Version élite de ces routes', 'Elite version of these roads', 3],
  ['Nouveau secteur sur la route', 'First sector capture on the road', 2],
  ['100 dégâts sur le colosse', '100 damage to the titan', 2],
  ['Victoire en siège équilibré', 'Win a matched siege', 3],
];

/**
 * The key order of `PAIRS` is also the order of the cards, and the automatic card's text refers to
 * it as the order below. Moving an entry in the table therefore changes what the page promises.
 */
const PAIR_IDS = Object.keys(PAIRS) as PairId[];

/** The plan of the headquarters' garrison, behind those of the armies. */
const GARRISON = 3;
/**
 * Serves both as the value that `tierFor` must return and as the suffix of a key in `regiments`,
 * such as `infantry6`.
 */
const TOP_GRADE = 6;
/** Level of the branch's school that this grade asks for; the headquarters stands one higher. */
const SCHOOL = SCHOOLS.at(-1)!;
/**
 * Buttons send the position in this list, not the size, so `preview` and `prCount` must use the
 * same list. `ALL` has to be at least as large as any available count, because `contingent` takes
 * the smaller of the two.
 */
const SIZES = [10, 25, ALL];

/**
 * Keeps a percent sign on the same line as its number.
 */
const NBSP = '\u00a0';

/**
 * `tier` counts from 0 here, one less than the prestige level. The sheet runs through three medals
 * per branch, so branch 1 with tier 2 is picture 5.
 */
const medal = (branch: number, tier: number): string => picture('distinctions', 3 * branch + tier);
/**
 * A role index is three times the branch plus the variant. Role 4 gives column 1 and row 1 in
 * `artBounds`, hence the crop [204, 188, 192, 189].
 */
const veteran = (role: number): string => crop('prestige', artBounds(role), [600, 600]);

/**
 * State and tables refer to a branch by its index; `BRANCHES` turns that into the key under which
 * `CORPS` holds the name.
 */
const branchName = (i: number): string => label(CORPS[BRANCHES[i]!]);

/** The honours of a battle's debrief; empty when there is nothing to tell. */
export function honorsReport(
  marks: readonly MarkGain[] | undefined,
  pairs: readonly PairId[] | undefined,
  cast: Pick<PairCast, 'id' | 'amount'> | null | undefined,
): string {
  // Here `i` is a branch index and `n` the marks gained, which hides the imported formatter `n`
  // inside this callback.
  const awards = (marks ?? []).map(({ i, n }) => `${branchName(i)} +${n}`).join(' · ');
  // A manoeuvre that took place comes first. Without one, the sentence about unmet conditions
  // appears if some pair had been possible, and otherwise the result is empty.
  const result = () => {
    const pair = own(PAIRS, cast?.id);
    if (cast && pair) return `${label(pair)} · ${t(...MEASURES[cast.id])} ${cast.amount}`;
    return pairs?.length
      ? t('Conditions de manœuvre non réunies pendant cette sortie.', 'Maneuver conditions did not occur on this run.')
      : '';
  };
  // Computed before the early return, because a report may consist of marks alone, of a manoeuvre
  // alone, or of both.
  const text = result();
  if (!text && !awards) return '';
  // Marks decide the link even when a manoeuvre is reported too; the manoeuvre page is offered
  // when no marks were gained.
  const link = awards
    ? go('prRanks', t('Prestige des régiments', 'Regiment prestige'))
    : go('prPairs', t('Manœuvres combinées', 'Combined maneuvers'));
  // `text` and `awards` are strings, so an empty one prints nothing where a boolean would print
  // "false".
  return `
    <div class="pr-report">
      ${text && `<b>${text}</b>`}
      ${awards && `<p>${t('Distinctions', 'Service marks')} · ${awards}</p>`}
      ${link}
    </div>
  `;
}

/**
 * One decimal is enough for the steps in the bonus table, such as 7.5 for 0.075, and rounds away
 * binary noise from the multiplication.
 */
const tenths = (value: number): string => decimal(value, { maximumFractionDigits: 1 });
const percent = (value: number): string => `${Math.round(value * 100)}${NBSP}%`;

const prestige = (phone: Phone) => phone.m.prestige;
/**
 * The rank is derived from the branch's experience at each call, so there is no stored rank to
 * keep in step.
 */
const rankOf = (phone: Phone, i: number): number => rank(phone.m.veterans.xp[i]!);
/**
 * Takes the button's text from the panel's headings, and the key type refuses an id that has no
 * heading there.
 */
const link = (id: keyof ReturnType<typeof headings>): string => go(id, headings()[id]);

const choice = (action: string, id: number, text: string, on: boolean): string =>
  button(action, text, { id, pressed: on });

/**
 * Level 0 has an empty set of bonuses and gives an empty string. For infantry at level 1 the lines
 * read protection +6% and power +1.5%. The cast restores the key type that `Object.entries` widens
 * to string.
 */
const bonusLines = (i: number, level: number): string =>
  Object.entries(buffs(BRANCHES[i]!, level))
    .map(([stat, value]) => `${t(...STATS[stat as RoleStat])} +${tenths(value * 100)}${NBSP}%`)
    .join('<br>');

// Prestige.

function portrait(phone: Phone): string {
  const { branch } = phone.chosen.prestige;
  // The variant chosen for the current formation selects one of the branch's three roles: branch 1
  // with choice 2 is role 5.
  const role = 3 * branch + phone.m.veterans.choices[phone.m.formation]![branch]!;
  const level = prestige(phone).levels[branch];
  // Level 0 means no prestige yet, so a preview text stands in for the name and bonuses. From
  // level 1 on, the tier held is at `level - 1`, since index `level` is the next one.
  const state = level
    ? `<b>${label(TIERS[level - 1])}</b><p>${bonusLines(branch, level)}</p>`
    : `<p>${t('Aperçu du grade VI décoré', 'Decorated grade VI preview')}</p>`;
  return plaque(veteran(role), `<div>${title(branchName(branch), label(ROLES[role]))}</div>${state}`);
}

function ceremony(phone: Phone): string {
  const { job } = prestige(phone);
  if (!job) return '';
  // Time left is measured on the same clock as `job.start` and `job.end`. A ceremony of 600
  // seconds with 150 left fills the meter to 0.75. `job.level` is the level being reached, hence
  // the `- 1` in its name lookup.
  const left = job.end - phone.v.time;
  return panel(`
    ${title(t('Cérémonie en cours', 'Ceremony in progress'), `${branchName(job.branch)} · ${label(TIERS[job.level - 1])}`)}
    <div class="time">${meter(1 - left / (job.end - job.start))}</div>
    <b class="vr-gold">${clock(left)}</b>
  `);
}

function promotion(phone: Phone, tier: PrestigeTier): string {
  const { branch } = phone.chosen.prestige;
  const { job, marks, levels } = prestige(phone);
  const id = BRANCHES[branch]!;
  // Regiments are keyed by branch and grade together; a missing key means that there are no such
  // troops.
  const elite = phone.m.regiments[id + TOP_GRADE] ?? 0;
  const trained = tierFor(phone.m, id) === TOP_GRADE;
  // One list feeds both the visible rows and the test in `able`, so a requirement added here is
  // shown and enforced on the button at once.
  const needs: [text: string, have: number, need: number][] = [
    [t('Rang vétéran', 'Veteran rank'), rankOf(phone, branch), tier.rank],
    [t('Soldats de grade VI', 'Grade VI troops'), elite, ELITE_TROOPS],
    [t('Distinctions', 'Service marks'), marks[branch]!, tier.marks],
  ];
  const { food, metal, cores } = tier;
  // With fast timers the shown duration is the short wait, while food, metal and cores stay at the
  // tier's price.
  const cost = { food, metal, cores, seconds: phone.m.fastTimers ? FAST_WAIT : tier.seconds };
  // Troops already at grade VI do not suffice: the branch must also be able to train that grade
  // now, no other ceremony may be running, and the stocks must cover the cost.
  const able = !job && trained && needs.every(([, have, need]) => have >= need) && canPay(phone, cost);
  const text = job
    ? t('Une cérémonie à la fois', 'One ceremony at a time')
    : t('Dépenser et lancer la cérémonie', 'Spend and start ceremony');
  // The destructured `label` is the row's text and hides the imported function within this
  // callback.
  const line = ([label, have, need]: (typeof needs)[number]) =>
    row(label, `<b${have >= need ? ' class="vr-good"' : ''}>${have} / ${need}</b>`);
  const school = t(
    `Le grade VI demande QG ${SCHOOL + 1} et bâtiment de la filière ${SCHOOL}.`,
    `Grade VI requires HQ ${SCHOOL + 1} and branch facility ${SCHOOL}.`,
  );
  return panel(`
    ${title(t('Prochaine promotion', 'Next promotion'), label(tier))}
    ${rows(...needs.map(line))}
    ${meter(marks[branch]! / tier.marks)}
    ${trained ? '' : `<p class="vr-note">${school}</p>`}
    ${costLine(phone, cost)}
    ${control(phone, 'prPromote', text, { id: `${branch}|${levels[branch]}`, disabled: !able })}
  `);
}

function tiers(phone: Phone): string {
  const { branch } = phone.chosen.prestige;
  const level = prestige(phone).levels[branch]!;
  // `i` counts from 0 and levels from 1, so at level 2 the entries 0 and 1 light up, Bronze and
  // Silver. The bonuses need `i + 1` because entry 0 of the table is the empty set.
  const entry = (tier: PrestigeTier, i: number) =>
    `<span${i < level ? ' class="on"' : ''}>${medal(branch, i)}<b>${label(tier)}</b><small>${bonusLines(branch, i + 1)}</small></span>`;
  return panel(`
    <div class="pr-tiers">${TIERS.map(entry).join('')}</div>
    ${tiny(
      t(
        'Chaque rang remplace le bonus précédent. Il suit tous les soldats de grade VI de cette filière, y compris après leur guérison. Le gain dépend de leur proportion dans l’armée. La cérémonie dispose de sa propre file.',
        'Each rank replaces the previous bonus. It applies to all grade VI troops in this branch, even after recovery. Gains scale with their share of the army. Ceremonies have a separate queue.',
      ),
    )}
  `);
}

/**
 * The troop minimum comes from the tables and the marks from `DEEDS`, but the 20% share, the
 * 4-to-1 ratio and the three seconds are written into the sentences. A change to those rules has
 * to be repeated here in both languages.
 */
const deeds = (): string =>
  panel(`
    ${title(
      t('Gagner des distinctions', 'Earn service marks'),
      t(
        `Engage au moins ${spelled(ELITE_TROOPS)} soldats de grade VI`,
        `Deploy at least ${inEnglish(ELITE_TROOPS)} grade VI troops`,
      ),
    )}
    ${tiny(
      t(
        'Ils doivent former au moins 20 % du contingent pour cette filière. Chaque filière admissible reçoit sa part.',
        'They must form at least 20% of this contingent for their branch. Every qualifying branch earns marks.',
      ),
    )}
    ${rows(...DEEDS.map(([fr, en, marks]) => row(t(fr, en), `<b>+${marks}</b>`)))}
    <p>${t(
      'En siège, le rapport de force final doit rester entre 1 contre 4 et 4 contre 1. Reste engagé au moins trois secondes et jusqu’à la victoire, ou tout le siège s’il est plus court. Une même filière gagne une fois par commandant.',
      'Siege strength must finish within a 4-to-1 ratio. Stay for at least three seconds and through victory, or the entire siege if shorter. A branch earns once per commander.',
    )}</p>
  `);

function ranks(phone: Phone): string {
  const { branch } = phone.chosen.prestige;
  const { levels, job } = prestige(phone);
  // The current level is also the index of the next tier. At level 3 the lookup gives undefined,
  // and the page shows the maximum notice instead of a promotion.
  const tier = TIERS[levels[branch]!];
  const top = panel(`<b class="vr-good">${t('Prestige maximal atteint', 'Maximum prestige reached')}</b>`);
  // A ceremony for the viewed branch replaces its promotion panel. One for another branch leaves
  // the panel in place, where `promotion` disables the button.
  return `
    <div class="vr-tabs">${BRANCHES.map((_, i) => choice('prBranch', i, branchName(i), i === branch)).join('')}</div>
    ${portrait(phone)}
    ${ceremony(phone)}
    ${tier ? (job?.branch === branch ? '' : promotion(phone, tier)) : top}
    ${tiers(phone)}
    ${deeds()}
    ${go('pgSchool', t('Former ou promouvoir', 'Train or promote'), BRANCHES[branch])}
    ${go('vtHome', t('Régiments vétérans', 'Veteran regiments'))}
    ${link('prPairs')}
  `;
}

// Manoeuvres.

/** The contingent that a plan is shown for. */
function contingent(phone: Phone, home: boolean) {
  const { size, army } = phone.chosen.prestige;
  const { available, idleRoster } = phone.m;
  // The garrison counts everyone available, whereas an army preview is limited by the chosen size:
  // 25 chosen with 18 available gives 18.
  const troops = home ? available : Math.min(size, available);
  const roster = home ? idleRoster : previewRoster(phone.m, army, troops);
  const locked = home ? phone.m.garrison.locked : isAway(phone, army);
  // `setup` knows the headquarters as army -1, although its plan is stored in slot `GARRISON`. The
  // two numbers must not be swapped.
  return { troops, roster, locked, plan: setup(phone.m, home ? -1 : army, roster, troops) };
}

/**
 * An empty list gives an empty string, which lets `preview` fall back to its "no maneuver" text
 * with `||`.
 */
const pairNames = (pairs: readonly PairId[]): string => pairs.map((id) => label(PAIRS[id])).join(' / ');

function preview(phone: Phone, home: boolean, { troops, roster, locked, plan }: ReturnType<typeof contingent>): string {
  const { size, army } = phone.chosen.prestige;
  const present = counts(roster);
  const sizes = SIZES.map((value, i) =>
    choice('prCount', i, value === ALL ? t('Tous', 'All') : String(value), value === size),
  );
  const line = (_: unknown, i: number) => {
    // Multiplying by five tests for a 20% share without a division: 20 of 100 troops pass, 19 do
    // not. The check for `troops > 0` is needed because an empty contingent would otherwise pass
    // with 0 >= 0.
    const eligible = troops > 0 && rankOf(phone, i) >= 1 && 5 * present[i]! >= troops;
    // An empty contingent shows 0% instead of the NaN that 0 / 0 would give. The figure is rounded
    // for display, so the tick follows the exact counts above and not this number.
    const share = percent(troops ? present[i]! / troops : 0);
    const state = `${eligible ? '✓ ' : ''}${share} · ${t('Rang ', 'Rank ')}${rankOf(phone, i)}`;
    return row(`${branchName(i)} · ${present[i]}`, `<b${eligible ? ' class="vr-good"' : ''}>${state}</b>`);
  };
  // `plan` may be absent, which reads the same as a plan without pairs. Size buttons and the link
  // to the troop mix are left out for the garrison, whose troops are not chosen here.
  return panel(`
    ${title(
      home ? t('Garnison actuelle', 'Current garrison') : t('Aperçu des troupes libres', 'Available troop preview'),
      `${n(troops)}${t(' soldats', ' troops')}`,
    )}
    ${home ? '' : `<div class="vr-tabs">${sizes.join('')}</div>`}
    ${rows(...BRANCHES.map(line))}
    <b>${t('Avec cet effectif', 'With these troops')} · ${pairNames(plan?.pairs ?? []) || t('Aucune manœuvre', 'No maneuver')}</b>
    ${locked ? `<p class="vr-note">${t('Réglage verrouillé pendant cette opération.', 'Locked during this operation.')}</p>` : ''}
    ${home ? '' : go('vtOpenMix', t('Ajuster les proportions', 'Adjust troop mix'), army)}
  `);
}

function planChoice(phone: Phone, slot: number, id: PairPlan, locked: boolean): string {
  const active = prestige(phone).plans[slot] === id;
  // The automatic plan has no entry in `PAIRS`; null leaves out its partners and pictures below.
  const pair = id === 'auto' ? null : PAIRS[id];
  const heading = pair ? `${pair.symbol} ${label(pair)}` : t('Automatique', 'Automatic');
  const partners = pair ? `<small>${pair.branches.map(branchName).join(' + ')}</small>` : '';
  // `3 * i` is the first role of each partner branch, so the pair [0, 1] shows roles 0 and 3
  // whatever variants the player has chosen.
  const pictures = pair ? `<span class="pr-pair">${pair.branches.map((i) => veteran(3 * i)).join('')}</span>` : '';
  // At a factor of 0.8, an effect of 60 becomes 48 when the plan is automatic.
  const text =
    id === 'auto'
      ? t(
          `Première condition disponible, dans l’ordre ci-dessous. Effet à ${part(AUTOMATIC)} % avant arrondi. Un choix précis attend son déclencheur à pleine puissance.`,
          `First available trigger in the order below. Effect at ${part(AUTOMATIC)}% before rounding. A specific choice waits for its own trigger at full power.`,
        )
      : DESCRIPTIONS[id]();
  const state = active ? t('✓ Choix actif', '✓ Selected') : t('Choisir', 'Select');
  // The whole card is the button. Its id joins slot and plan with a bar, the form that `prPlan`
  // splits again.
  return control(phone, 'prPlan', `<b>${heading}</b>${partners}${pictures}<span>${text}</span><b>${state}</b>`, {
    id: `${slot}|${id}`,
    look: active ? 'pr-plan active' : 'pr-plan',
    disabled: locked,
  });
}

function pairsPage(phone: Phone, home: boolean): string {
  const { army } = phone.chosen.prestige;
  // Plans are stored by army index, with the garrison after them, so both pages can use the same
  // cards.
  const slot = home ? GARRISON : army;
  // Worked out once, so the lock on the cards and the notice in the preview agree.
  const group = contingent(phone, home);
  const armies = phone.m.armies.map((entry) =>
    choice('prArmy', entry.army, armyName(phone, entry.army), entry.army === army),
  );
  const plans: PairPlan[] = ['auto', ...PAIR_IDS];
  return `
    ${home ? '' : `<div class="vr-tabs">${armies.join('')}</div>`}
    ${title(
      t('Une fois par contingent et par combat', 'Once per contingent per battle'),
      t('Choisis le déclenchement', 'Choose the trigger'),
    )}
    ${plans.map((id) => planChoice(phone, slot, id, group.locked)).join('')}
    ${preview(phone, home, group)}
    ${howTo(
      t(
        'Il faut deux filières vétéranes de rang 1 ou plus, chacune à 20 % minimum des soldats engagés, recrues comprises.',
        'Two veteran branches must each reach rank 1 and represent at least 20% of all deployed troops, including recruits.',
      ),
      t(
        'Sur route et en siège uniquement. Le choix du QG concerne la défense locale. Les renforts gardent leur propre réglage.',
        'Road and siege battles only. HQ settings apply to local defenders. Reinforcements keep their own plan.',
      ),
    )}
    ${link(home ? 'prPairs' : 'prHomeGuard')}
    ${link('prRanks')}
  `;
}

export const dialogs: Screens['dialogs'] = {
  prRanks: ranks,
  // The same page serves both cases; the flag switches slot, troops and lock, and hides the army
  // tabs for the headquarters.
  prPairs: (phone) => pairsPage(phone, false),
  prHomeGuard: (phone) => pairsPage(phone, true),
};

/** What a deployment would allow; may be empty. */
export function forecast(phone: Phone, index: number, count: number): string {
  const plan = setup(phone.m, index, previewRoster(phone.m, index, count), count);
  // Either a possible pair or a branch that reaches the grade VI threshold is enough to show the
  // note.
  if (!plan || (!plan.pairs.length && !plan.qualifying.length)) return '';
  const met = t('Seuil de grade VI atteint', 'Grade VI threshold met');
  // `qualifying` holds branch indices and is independent of the pairs, so marks can be announced
  // with no manoeuvre at all, and the reverse.
  const marks = plan.qualifying.length ? `<span>${met} · ${plan.qualifying.map(branchName).join(', ')}</span>` : '';
  return `<div class="vr-note">${caption('', '', pairNames(plan.pairs))}${marks}</div>`;
}

export const taps: Screens['taps'] = {
  prForArmy(phone, id) {
    // The army is set before the dialog opens, so that the page is drawn for it.
    phone.chosen.prestige.army = Number(id);
    openDialog(phone, 'prPairs');
  },
  prBranch(phone, id) {
    phone.chosen.prestige.branch = Number(id);
  },
  prArmy(phone, id) {
    phone.chosen.prestige.army = Number(id);
  },
  prCount(phone, id) {
    // The id is a position in `SIZES`; the assertion relies on `preview` having drawn the button
    // from that list.
    phone.chosen.prestige.size = SIZES[Number(id)]!;
  },
  prPromote(phone, id) {
    // The id "1|2" means branch 1 seen at level 2, and a missing part becomes -1. The level is the
    // one the button was drawn with, not one read again at the tap.
    const [chosen = -1, level = -1] = id.split('|').map(Number);
    phone.send({ type: 'honorBranch', branch: chosen, level });
  },
  prPlan(phone, id) {
    const [slot, plan] = id.split('|') as [string, PairPlan];
    // Tapping the plan that is already active sends nothing.
    if (prestige(phone).plans[Number(slot)] !== plan) phone.send({ type: 'pairPlan', slot: Number(slot), id: plan });
  },
};
