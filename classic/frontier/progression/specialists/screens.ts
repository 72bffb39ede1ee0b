/*
 * Draws the army branches dialog and turns its taps into choices or orders. The choices live in
 * `phone.chosen.specialists`, and the sections read them together with the commander's state in
 * `phone.m` each time they are drawn, so a tap handler changes a choice without touching the
 * markup. School orders are priced by `drillOffer`, through `offer`, for the display, the stepper
 * and the order sent alike, which keeps the three in agreement. Training and deployment priorities
 * leave through `phone.send`; branch, mode, source, size and army stay on the phone.
 */
import { BUILDING_GAINS } from '../../ground/gains.ts';
import { FACILITIES, UNLOCK } from '../../ground/facilities.ts';
import {
  bar,
  branchPicture,
  facilityPicture,
  funds,
  hq,
  level,
  notice,
  numeral,
  price,
  siteLink,
  siteState,
  tabs,
  timeLeft,
} from '../../phone/development/display.ts';
import { armyName } from '../../phone/kit/armies.ts';
import { button, go, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import { buildingName } from '../../phone/kit/building.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, howTo, rows } from '../../phone/kit/pieces.ts';
import { desc, label, lang, n, t } from '../../phone/kit/text.ts';
import { clinicCard } from '../clinic/screens.ts';
import {
  type Drill,
  type DrillOffer,
  drillOffer,
  type DrillType,
  isBranch,
  previewRoster,
  recruitSpace,
  type SpecialistRoster,
  tierFor,
  trainees,
  unitStats,
  unitSummary,
} from './rules.ts';
import { type Branch, CORPS, TIERS } from './tables.ts';

/**
 * French comes first, as in the parameters of `t`, so that a pair can be spread straight into it.
 */
type Texts = readonly [fr: string, en: string];

interface Mode {
  verb: Texts;
  meaning: Texts;
  /** Why nothing can be offered. */
  obstacle: Texts;
}

/**
 * The same gains feed the priority bonus in `unitStats`. They are percentages: the panel shows
 * base plus level times the command building's level, and `unitStats` divides both by 100.
 */
const FOCUS = BUILDING_GAINS.command;
/**
 * The order of the keys is the order of the mode buttons in `school`. The record type demands an
 * entry for every drill type, so a new type does not compile without its texts.
 */
const MODES: Record<DrillType, Mode> = {
  drill: {
    verb: ['Former', 'Train'],
    meaning: [
      'Recrute de nouveaux spécialistes au meilleur palier disponible.',
      'Recruit new specialists at the highest available tier.',
    ],
    obstacle: [
      'Garnison pleine. Améliore la caserne ou le dépôt, ou convertis des recrues.',
      'Garrison full. Upgrade the barracks or depot, or convert recruits.',
    ],
  },
  convert: {
    verb: ['Convertir', 'Convert'],
    meaning: [
      'Transforme des recrues ordinaires disponibles en spécialistes. Ton effectif total reste le même.',
      'Turn available basic recruits into specialists. Total headcount stays the same.',
    ],
    obstacle: [
      'Aucune recrue ordinaire disponible. Forme des recrues à la caserne ou attends leur retour.',
      'No basic recruits available. Train more in the barracks or wait for their return.',
    ],
  },
  promote: {
    verb: ['Promouvoir', 'Promote'],
    meaning: [
      'Fais passer les spécialistes disponibles au meilleur palier, en commençant par les moins expérimentés.',
      'Move available specialists to the highest tier, starting with the lowest grades.',
    ],
    obstacle: [
      'Aucun spécialiste disponible de palier inférieur dans cette filière.',
      'No lower-tier specialists available in this branch.',
    ],
  },
  retrain: {
    verb: ['Transférer', 'Transfer'],
    meaning: [
      'Transfère des spécialistes disponibles vers la filière choisie sans perdre de palier. La moitié de la formation antérieure réduit le coût. Aucun gain d’expérience de régiment.',
      'Transfer idle specialists to the selected branch without losing tiers. Half their prior training reduces the cost. No regiment XP is earned.',
    ],
    obstacle: [
      'Aucun spécialiste disponible de palier égal ou inférieur au palier de destination.',
      'No idle specialists at or below the destination tier.',
    ],
  },
};

/**
 * The order of CORPS decides the order of the branch tabs, source tabs and priority options.
 */
const BRANCHES = Object.keys(CORPS) as Branch[];

/** Specialists of one branch in a roster. */
function strength(roster: SpecialistRoster, branch: Branch): number {
  let sum = 0;
  // A prefix is enough because none of the branch names `infantry`, `armor` and `air` begins with
  // another. A new branch that started with `air` would be counted in both.
  for (const key in roster) if (key.startsWith(branch)) sum += roster[key]!;
  return sum;
}

const branchName = (branch: Branch): string => label(CORPS[branch]);
const tier = (value: number): string => `${t('Palier ', 'Tier ')}${numeral(value)}`;
/**
 * The first match is the whole answer, since `drillOffer` refuses a second order for a branch that
 * already has one.
 */
const drillOf = (phone: Phone, branch: Branch): Drill | undefined =>
  phone.m.drills.find((drill) => drill.id === branch);

/** The branch that a transfer takes from; empty while none is chosen. */
const source = (phone: Phone): string =>
  isBranch(phone.chosen.specialists.source) && phone.chosen.specialists.source !== phone.chosen.specialists.branch
    ? phone.chosen.specialists.source
    : '';

/**
 * Without a count the offer is the largest possible, and its `max` is the ceiling for the stepper.
 * Null means that the order cannot be placed as chosen, which includes a transfer without a
 * source.
 */
function offer(phone: Phone, count?: number): DrillOffer | null {
  const { branch, mode } = phone.chosen.specialists;
  const { idleRoster, available, capacity } = phone.m;
  return drillOffer(phone.m, branch, mode, idleRoster, available, capacity, count, source(phone));
}

/** The offer at the chosen size, or at the largest one left. */
function chosenOffer(phone: Phone): DrillOffer | null {
  const { amount } = phone.chosen.specialists;
  const largest = offer(phone);
  // A chosen size can outlive the circumstances it was chosen in. If 12 was picked and only 10 are
  // now possible, the offer falls back to 10 instead of being refused for asking too much.
  if (!largest || amount === null || amount >= largest.max) return largest;
  return offer(phone, amount);
}

/**
 * The selected state goes both into the look and into `pressed`, so the two cannot disagree.
 */
const choice = (action: string, id: string | number, text: string, on: boolean): string =>
  button(action, text, { id, look: on ? 'on' : '', pressed: on });

// Schools.

function schoolCard(phone: Phone): string {
  const { branch } = phone.chosen.specialists;
  const { troops, capacity, idleRoster } = phone.m;
  // The count here is of idle specialists, those that an order could draw on; the branch tabs
  // count the whole regiment.
  return caption(
    facilityPicture(CORPS[branch].site),
    `${t('Garnison', 'Garrison')} · ${troops} / ${capacity}`,
    branchName(branch),
    `${strength(idleRoster, branch)} ${t('disponibles dans cette filière', 'available in this branch')}`,
  );
}

function branchTab(phone: Phone, branch: Branch): string {
  const drill = drillOf(phone, branch);
  // A busy branch shows its remaining time. Otherwise the tab shows the specialists, including
  // those deployed or in a drill, and the highest grade that can be trained, which is 0 without a
  // usable school.
  const state = drill
    ? timeLeft(phone, drill)
    : `${strength(phone.m.regiments, branch)} · ${numeral(tierFor(phone.m, branch))}`;
  return choice(
    'pgBranch',
    branch,
    `${branchPicture(branch)}<b>${branchName(branch)}</b><small>${state}</small>`,
    branch === phone.chosen.specialists.branch,
  );
}

function stepper({ count, max }: DrillOffer): string {
  // The ids are read by `changeAmount`: `half` and `max` are matched as words, while other ids are
  // converted to a number and added, so a new step needs a numeric id or a case of its own.
  const step = (id: string, text: string, disabled: boolean, name = '') =>
    button('pgQuantity', text, { id, disabled, spoken: name });
  return `
    <div class="vr-steps">
      ${step('-1', '−', count <= 1, t('Réduire', 'Decrease'))}
      <b>${count} / ${max}</b>
      ${step('1', '+', count >= max, t('Augmenter', 'Increase'))}
    </div>
    <div class="vr-two">
      ${step('half', '½', max < 2)}
      ${step('max', 'Max', count === max)}
    </div>
  `;
}

function transfer(phone: Phone, { roster, tier: grade }: DrillOffer): string {
  const { branch } = phone.chosen.specialists;
  // The grade is the last character of the key, which works while grades have one digit. A roster
  // of 2 `infantry1` and 3 `infantry3` gives two entries, one for each grade.
  const moved = Object.entries(roster).map(([key, count]) => `${count} × ${numeral(Number(key.at(-1)))}`);
  // The source can be treated as a branch here because a transfer gets no offer without one.
  return row(
    `${branchName(source(phone) as Branch)} ${moved.join(', ')}`,
    `<b>→ ${branchName(branch)} ${numeral(grade)}</b>`,
  );
}

function order(phone: Phone, batch: DrillOffer): string {
  const { mode } = phone.chosen.specialists;
  // An offer says that the school can take the soldiers, not that the commander can pay. An
  // unaffordable batch therefore keeps its stepper and price, with the order disabled and a hint
  // below.
  const payable = funds(phone, batch);
  // Within this function the name hides the imported `caption` helper.
  const caption = `${t(...MODES[mode].verb)} · ${batch.count} · ${tier(batch.tier)}`;
  const hint = t(
    'Réduis le nombre ou rassemble les ressources manquantes.',
    'Reduce the batch or collect the missing resources.',
  );
  return `
    ${stepper(batch)}
    ${mode === 'retrain' ? transfer(phone, batch) : ''}
    ${price(phone, batch)}
    ${control(phone, 'pgTrain', caption, { disabled: !payable })}
    ${payable ? '' : notice(hint)}
  `;
}

function obstacle(phone: Phone): string {
  const { mode } = phone.chosen.specialists;
  // A missing source has to be named first. It alone makes `drillOffer` return null, so the usual
  // text about unsuitable specialists could give the wrong reason.
  const reason =
    mode === 'retrain' && !source(phone) ? t('Choisis la filière de départ.', 'Choose the source branch.') : '';
  // These two orders depend on garrison room or basic recruits, so their notice comes with a link
  // to the barracks.
  const recruits = mode === 'drill' || mode === 'convert';
  return (
    notice(reason || t(...MODES[mode].obstacle)) + (recruits ? siteLink('barracks', buildingName('barracks')) : '')
  );
}

function sources(phone: Phone): string {
  const { idleRoster } = phone.m;
  const others = BRANCHES.filter((branch) => branch !== phone.chosen.specialists.branch);
  // The figures include idle specialists of all grades, whereas a transfer takes those up to the
  // destination tier; the offer can be smaller than the tab suggests. The local name hides the
  // imported `tabs`.
  const tabs = others.map((branch) =>
    choice('pgSource', branch, `${branchName(branch)} · ${strength(idleRoster, branch)}`, branch === source(phone)),
  );
  return `<h3>${t('Filière de départ', 'Source branch')}</h3><div class="vr-tabs">${tabs.join('')}</div>`;
}

const runningDrill = (phone: Phone, drill: Drill): string => `
  ${row(
    `<b>${t(...MODES[drill.type].verb)} · ${drill.count} · ${numeral(drill.tier)}</b>`,
    `<span class="vr-gold">${timeLeft(phone, drill)}</span>`,
  )}
  ${bar(phone, drill)}
`;

function school(phone: Phone): string {
  const { branch } = phone.chosen.specialists;
  const drill = drillOf(phone, branch);
  // A running drill and a missing grade are handled before any offer is requested. `drillOffer`
  // answers null to both, and `obstacle` would then explain them with a text meant for a lack of
  // soldiers.
  if (drill) return runningDrill(phone, drill);
  if (!tierFor(phone.m, branch)) {
    return notice(
      t(
        'Construis ce bâtiment pour ouvrir une file de formation indépendante.',
        'Build this facility to open an independent training queue.',
      ),
    );
  }
  const modes = (Object.keys(MODES) as DrillType[]).map((mode) =>
    choice('pgMode', mode, t(...MODES[mode].verb), mode === phone.chosen.specialists.mode),
  );
  const batch = chosenOffer(phone);
  return `
    <div class="vr-tabs pg-modes">${modes.join('')}</div>
    ${phone.chosen.specialists.mode === 'retrain' ? sources(phone) : ''}
    <p>${t(...MODES[phone.chosen.specialists.mode].meaning)}</p>
    ${batch ? order(phone, batch) : obstacle(phone)}
  `;
}

function gradeRoad(phone: Phone): string {
  const { branch } = phone.chosen.specialists;
  const { site } = CORPS[branch];
  const reached = tierFor(phone.m, branch);
  // The index starts at 0 and grades at 1, hence `i + 1` in the label and key. Soldiers in a drill
  // stay under their old grade until it finishes, because `regiments` changes only then.
  const cells = TIERS.map((_, i) => {
    const classes = i < reached ? ' class="done"' : '';
    return `<span${classes}><b>${numeral(i + 1)}</b><small>${phone.m.regiments[branch + (i + 1)] ?? 0}</small></span>`;
  });
  const next = () => {
    // This has to come first: with all grades reached, `TIERS[reached]` lies past the end of the
    // list.
    if (reached === TIERS.length) return t('Dernier palier atteint.', 'Final tier unlocked.');
    const level = TIERS[reached]!;
    // Follows `tierFor`: from the second grade on, the headquarters must stand one level above the
    // school. With two grades reached, the next needs school level 8 and so headquarters 9. For
    // the first grade, the level that unlocks the building can be the higher demand.
    const hqText = Math.max(UNLOCK[site], level + (reached ? 1 : 0));
    return `${t('Prochain palier', 'Next tier')} ${numeral(reached + 1)} · ${hq(hqText)} · ${buildingName(site)} ${level}`;
  };
  return `
    <div class="pg-road">${cells.join('')}</div>
    ${tiny(t('Effectif total par palier. ', 'Total troops by tier. ') + next())}
    ${siteLink(site, `${buildingName(site)} · ${phone.m.buildings[site] ? level(phone.m.buildings[site]) : siteState(phone, site)}`)}
  `;
}

// Garrison, priorities and sieges.

function garrison(phone: Phone): string {
  const { available, idleRoster, healing } = phone.m;
  // Idle specialists are part of `available`, so taking them off leaves the basic recruits, the
  // same figure that limits a conversion.
  const specialists = BRANCHES.reduce((sum, branch) => sum + strength(idleRoster, branch), 0);
  // `recruitSpace` includes patients. They are subtracted there and given their own line: 4 in
  // treatment, 6 in training and a drill of 5 show as 11 incoming and 4 treated.
  const treated = healing?.count ?? 0;
  const line = (fr: string, en: string, count: number) => row(t(fr, en), `<b>${n(count)}</b>`);
  return panel(`
    ${rows(
      line('Recrues ordinaires libres', 'Free basic recruits', available - specialists),
      line('En conversion ou promotion', 'Retraining or promoting', trainees(phone.m)),
      line('Places réservées aux recrues', 'Incoming recruits', recruitSpace(phone.m) - treated),
      line('Places réservées aux soins', 'Reserved for treatment', treated),
    )}
    ${clinicCard(phone, true)}
    ${siteLink('barracks', t('Former des recrues ordinaires', 'Train basic recruits'))}
  `);
}

/** What would leave if the whole reserve left now. */
function forecast(phone: Phone, army: number): string {
  const { available } = phone.m;
  // The roster is chosen for the same number of soldiers that the stats divide by, so recruits
  // dilute the bonuses. With nobody available each factor is 1, the boxes read +0 % and the
  // summary becomes a dash.
  const stats = unitStats(phone.m, army, previewRoster(phone.m, army, available), available);
  // Factors are shown as gains over 1, so 1.21 reads +21 %.
  const box = (fr: string, en: string, factor: number) =>
    `<span><small>${t(fr, en)}</small><b>+${Math.round((factor - 1) * 100)} %</b></span>`;
  return `
    ${tiny(t('Si toute la réserve part maintenant', 'If the entire reserve leaves now'))}
    <b>${unitSummary(phone.m, army, available, lang()) || '—'}</b>
    <div class="pg-stats">
      ${box('Puissance', 'Power', stats.power)}
      ${box('Protection', 'Protection', stats.protection)}
      ${box('Marche', 'Travel', stats.speed)}
      ${box('Collecte', 'Gathering', stats.yield)}
    </div>
  `;
}

function priorities(phone: Phone): string {
  const { army } = phone.chosen.specialists;
  const { doctrines, armies, buildings } = phone.m;
  // The chosen army number serves as the index into both `armies` and `doctrines`, so the two
  // lists must keep the same order.
  const { blocked } = armies[army]!;
  const option = (id: string, text: string) => {
    const on = doctrines[army] === id;
    // A priority can be sent when the command building stands, the army is not blocked and the
    // option is not already set.
    return control(phone, 'pgDoctrine', text, {
      id,
      look: on ? 'on' : '',
      disabled: !buildings.command || blocked || on,
    });
  };
  return panel(`
    ${title(buildingName('command'), t('Priorité de déploiement', 'Deployment priority'))}
    <div class="vr-tabs">${armies.map((entry) => choice('pgArmyIndex', entry.army, armyName(phone, entry.army), entry.army === army)).join('')}</div>
    <p>${t(
      'En mode équilibré, les meilleurs paliers partent en premier. Une priorité envoie cette filière avant les autres et lui donne un bonus de puissance.',
      'Balanced sends the highest tiers first. A priority sends that branch first and increases its power.',
    )}</p>
    ${
      buildings.command
        ? tiny(`${t('Bonus de priorité', 'Priority bonus')} +${FOCUS.base + FOCUS.level * buildings.command} %`)
        : siteLink('command', `${buildingName('command')} · ${siteState(phone, 'command')}`)
    }
    <div class="vr-two pg-options">
      ${option('balanced', t('Équilibré', 'Balanced'))}
      ${BRANCHES.map((branch) => option(branch, branchName(branch))).join('')}
    </div>
    ${
      blocked
        ? notice(
            t(
              'Formation occupée. Attends son retour pour changer sa priorité.',
              'Formation busy. Wait for it to return before changing priority.',
            ),
          )
        : forecast(phone, army)
    }
  `);
}

function sieges(phone: Phone): string {
  const { branch } = phone.chosen.specialists;
  // The counter comes from `beats` in CORPS, so the large caption and the small cycle below it
  // follow the same table. The 15 % beside them is fixed text and does not follow any value here.
  const beats = (id: Branch, arrow: string) => `${branchName(id)} ${arrow} ${branchName(CORPS[id].beats)}`;
  return panel(`
    ${title(t('Sièges', 'Sieges'), t('Avantage de filière', 'Branch advantage'))}
    ${caption(
      branchPicture(branch),
      beats(branch, '→'),
      '+15 %',
      t(
        'Aux échanges ordinaires, ce bonus s’applique si ta filière dominante contre celle du contingent adverse le plus puissant.',
        'In regular exchanges, this bonus applies if your main branch counters that of the strongest enemy contingent.',
      ),
    )}
    <div class="pg-cycle">${BRANCHES.map((id) => `<small>${beats(id, '›')}</small>`).join('')}</div>
  `);
}

/**
 * Steps start from the current size, or from the largest when none is chosen, and end between 1
 * and the maximum. An outdated size is lowered before the step: with 12 chosen and 10 possible,
 * one step down gives 9, where stepping first would appear to do nothing.
 */
function changeAmount(phone: Phone, id: string): void {
  // Without an offer the maximum counts as 1, which keeps the stored amount a valid number.
  const max = offer(phone)?.max ?? 1;
  // Half is taken of the maximum, not of the current size, and rounded up: 7 gives 4, and 1 stays
  // 1.
  if (id === 'half') phone.chosen.specialists.amount = Math.ceil(max / 2);
  else if (id === 'max') phone.chosen.specialists.amount = max;
  else
    phone.chosen.specialists.amount = Math.min(
      max,
      Math.max(1, Math.min(phone.chosen.specialists.amount ?? max, max) + Number(id)),
    );
}

function train(phone: Phone): void {
  // The offer is worked out again at the tap, since soldiers or room may have changed since the
  // dialog was drawn. If nothing is possible any more, no order is sent.
  const largest = offer(phone);
  if (!largest) return;
  const { mode: type, branch: id, amount } = phone.chosen.specialists;
  // The same ceiling as in `chosenOffer`, so the number sent matches the one displayed for the
  // same state.
  const count = Math.min(amount ?? largest.max, largest.max);
  // `from` goes along with transfers alone; the existing offer guarantees that it names a branch
  // other than the destination.
  if (type === 'retrain') phone.send({ type, id, count, from: source(phone) });
  else phone.send({ type, id, count });
}

export const dialogs: Screens['dialogs'] = {
  // The choice of branch governs the school, the grades, the siege advantage and the closing help,
  // while the priorities follow the chosen army. The garrison figures depend on neither.
  pgArmy: (phone) => `
    ${tabs('pgArmy')}
    ${panel(schoolCard(phone))}
    <div class="pg-branches">${BRANCHES.map((branch) => branchTab(phone, branch)).join('')}</div>
    ${panel(school(phone) + gradeRoad(phone))}
    ${garrison(phone)}
    ${priorities(phone)}
    ${sieges(phone)}
    ${go('vtHome', t('Régiments vétérans et répartition', 'Veterans and troop mix'))}
    ${howTo(desc(FACILITIES[CORPS[phone.chosen.specialists.branch].site]))}
  `,
};

export const taps: Screens['taps'] = {
  // Coming from a school building selects its branch and starts again with plain training at the
  // largest size.
  pgSchool(phone, id) {
    openDialog(phone, 'pgArmy');
    Object.assign(phone.chosen.specialists, { branch: id, amount: null, mode: 'drill' });
  },
  // The mode survives a change of branch, but the size is dropped because each school has its own
  // maximum. A source equal to the new branch may remain stored; `source` then treats it as not
  // chosen.
  pgBranch: (phone, id) => void Object.assign(phone.chosen.specialists, { branch: id, amount: null }),
  // Clearing the source makes the player choose it anew on each switch to a transfer.
  pgMode: (phone, id) => void Object.assign(phone.chosen.specialists, { mode: id, source: '', amount: null }),
  pgSource: (phone, id) => void Object.assign(phone.chosen.specialists, { source: id, amount: null }),
  pgQuantity: changeAmount,
  pgTrain: train,
  // The id arrives as text and must become a number before it is used as an index or sent with a
  // doctrine.
  pgArmyIndex(phone, id) {
    phone.chosen.specialists.army = Number(id);
  },
  // Unlike the choices above, a priority is sent at once, and the highlighted option follows
  // `phone.m.doctrines`, not the tap itself.
  pgDoctrine: (phone, id) => phone.send({ type: 'doctrine', id, army: phone.chosen.specialists.army }),
};
