import { caption, rows } from '../../phone/kit/pieces.ts';
import { FACILITIES, UNLOCK } from '../../ground/facilities.ts';
import {
  branchPicture,
  type Development,
  facilityPicture,
  numeral,
  type Section,
} from '../../phone/development/display.ts';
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

type Texts = readonly [fr: string, en: string];

interface Mode {
  verb: Texts;
  meaning: Texts;
  /** Why nothing can be offered. */
  obstacle: Texts;
}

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

const BRANCHES = Object.keys(CORPS) as Branch[];

/** Specialists of one branch in a roster. */
function strength(roster: SpecialistRoster, branch: Branch): number {
  let sum = 0;
  for (const key in roster) if (key.startsWith(branch)) sum += roster[key];
  return sum;
}

/** Troops by branch: schools, garrison, priorities and what a branch is good against. */
export function corpsPanel(dev: Development, clinicCard: (force?: boolean) => string): Section {
  const { ui, selection } = dev;
  const { t } = ui;

  const branchName = (branch: Branch): string => ui.label(CORPS[branch]);
  const tier = (value: number): string => `${t('Palier ', 'Tier ')}${numeral(value)}`;
  const drillOf = (branch: Branch): Drill | undefined => ui.m.drills.find((drill) => drill.id === branch);

  /** The branch that a transfer takes from; empty while none is chosen. */
  const source = (): string =>
    isBranch(selection.source) && selection.source !== selection.branch ? selection.source : '';

  function offer(count?: number): DrillOffer | null {
    const { idleRoster, available, capacity } = ui.m;
    return drillOffer(ui.m, selection.branch, selection.mode, idleRoster, available, capacity, count, source());
  }

  /** The offer at the chosen size, or at the largest one left. */
  function chosenOffer(): DrillOffer | null {
    const largest = offer();
    if (!largest || selection.amount === null || selection.amount >= largest.max) return largest;
    return offer(selection.amount);
  }

  const choice = (action: string, id: string | number, text: string, on: boolean): string =>
    ui.button(action, text, on ? 'on' : '', false, id, `aria-pressed="${on}"`);

  // Schools.

  function schoolCard(): string {
    const { branch } = selection;
    const { troops, capacity, idleRoster } = ui.m;
    return caption(
      facilityPicture(CORPS[branch].site),
      `${t('Garnison', 'Garrison')} · ${troops} / ${capacity}`,
      branchName(branch),
      `${strength(idleRoster, branch)} ${t('disponibles dans cette filière', 'available in this branch')}`,
    );
  }

  function branchTab(branch: Branch): string {
    const drill = drillOf(branch);
    const state = drill
      ? dev.timeLeft(drill)
      : `${strength(ui.m.regiments, branch)} · ${numeral(tierFor(ui.m, branch))}`;
    return choice(
      'pgBranch',
      branch,
      `${branchPicture(branch)}<b>${branchName(branch)}</b><small>${state}</small>`,
      branch === selection.branch,
    );
  }

  function stepper({ count, max }: DrillOffer): string {
    const step = (id: string, text: string, disabled: boolean, name = '') =>
      ui.button('pgQuantity', text, '', disabled, id, name && `aria-label="${name}"`);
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

  function transfer({ roster, tier: grade }: DrillOffer): string {
    const moved = Object.entries(roster).map(([key, count]) => `${count} × ${numeral(Number(key.at(-1)))}`);
    return ui.row(
      `${branchName(source() as Branch)} ${moved.join(', ')}`,
      `<b>→ ${branchName(selection.branch)} ${numeral(grade)}</b>`,
    );
  }

  function order(batch: DrillOffer): string {
    const payable = dev.funds(batch);
    const caption = `${t(...MODES[selection.mode].verb)} · ${batch.count} · ${tier(batch.tier)}`;
    const hint = t(
      'Réduis le nombre ou rassemble les ressources manquantes.',
      'Reduce the batch or collect the missing resources.',
    );
    return `
      ${stepper(batch)}
      ${selection.mode === 'retrain' ? transfer(batch) : ''}
      ${dev.price(batch)}
      ${ui.control('pgTrain', caption, !payable)}
      ${payable ? '' : dev.notice(hint)}
    `;
  }

  function obstacle(): string {
    const { mode } = selection;
    const reason =
      mode === 'retrain' && !source() ? t('Choisis la filière de départ.', 'Choose the source branch.') : '';
    const recruits = mode === 'drill' || mode === 'convert';
    return (
      dev.notice(reason || t(...MODES[mode].obstacle)) +
      (recruits ? dev.siteLink('barracks', dev.siteName('barracks')) : '')
    );
  }

  function sources(): string {
    const { idleRoster } = ui.m;
    const others = BRANCHES.filter((branch) => branch !== selection.branch);
    const tabs = others.map((branch) =>
      choice('pgSource', branch, `${branchName(branch)} · ${strength(idleRoster, branch)}`, branch === source()),
    );
    return `<h3>${t('Filière de départ', 'Source branch')}</h3><div class="vr-tabs">${tabs.join('')}</div>`;
  }

  const runningDrill = (drill: Drill): string => `
    ${ui.row(
      `<b>${t(...MODES[drill.type].verb)} · ${drill.count} · ${numeral(drill.tier)}</b>`,
      `<span class="vr-gold">${dev.timeLeft(drill)}</span>`,
    )}
    ${dev.bar(drill)}
  `;

  function school(): string {
    const drill = drillOf(selection.branch);
    if (drill) return runningDrill(drill);
    if (!tierFor(ui.m, selection.branch)) {
      return dev.notice(
        t(
          'Construis ce bâtiment pour ouvrir une file de formation indépendante.',
          'Build this facility to open an independent training queue.',
        ),
      );
    }
    const modes = (Object.keys(MODES) as DrillType[]).map((mode) =>
      choice('pgMode', mode, t(...MODES[mode].verb), mode === selection.mode),
    );
    const batch = chosenOffer();
    return `
      <div class="vr-tabs">${modes.join('')}</div>
      ${selection.mode === 'retrain' ? sources() : ''}
      <p>${t(...MODES[selection.mode].meaning)}</p>
      ${batch ? order(batch) : obstacle()}
    `;
  }

  function gradeRoad(): string {
    const { branch } = selection;
    const { site } = CORPS[branch];
    const reached = tierFor(ui.m, branch);
    const cells = TIERS.map((_, i) => {
      const classes = i < reached ? ' class="done"' : '';
      return `<span${classes}><b>${numeral(i + 1)}</b><small>${ui.m.regiments[branch + (i + 1)] ?? 0}</small></span>`;
    });
    const next = () => {
      if (reached === TIERS.length) return t('Dernier palier atteint.', 'Final tier unlocked.');
      const level = TIERS[reached];
      const hq = Math.max(UNLOCK[site], level + (reached ? 1 : 0));
      return `${t('Prochain palier', 'Next tier')} ${numeral(reached + 1)} · ${dev.hq(hq)} · ${dev.siteName(site)} ${level}`;
    };
    return `
      <div class="pg-road">${cells.join('')}</div>
      ${ui.tiny(t('Effectif total par palier. ', 'Total troops by tier. ') + next())}
      ${dev.siteLink(site, `${dev.siteName(site)} · ${ui.m.buildings[site] ? dev.level(ui.m.buildings[site]) : dev.siteState(site)}`)}
    `;
  }

  // Garrison, priorities and sieges.

  function garrison(): string {
    const { available, idleRoster, healing } = ui.m;
    const specialists = BRANCHES.reduce((sum, branch) => sum + strength(idleRoster, branch), 0);
    const treated = healing?.count ?? 0;
    const line = (fr: string, en: string, count: number) => ui.row(t(fr, en), `<b>${ui.n(count)}</b>`);
    return ui.panel(`
      ${rows(
        line('Recrues ordinaires libres', 'Free basic recruits', available - specialists),
        line('En conversion ou promotion', 'Retraining or promoting', trainees(ui.m)),
        line('Places réservées aux recrues', 'Incoming recruits', recruitSpace(ui.m) - treated),
        line('Places réservées aux soins', 'Reserved for treatment', treated),
      )}
      ${clinicCard(true)}
      ${dev.siteLink('barracks', t('Former des recrues ordinaires', 'Train basic recruits'))}
    `);
  }

  /** What would leave if the whole reserve left now. */
  function forecast(army: number): string {
    const { available } = ui.m;
    const stats = unitStats(ui.m, army, previewRoster(ui.m, army, available), available);
    const box = (fr: string, en: string, factor: number) =>
      `<span><small>${t(fr, en)}</small><b>+${Math.round((factor - 1) * 100)} %</b></span>`;
    return `
      ${ui.tiny(t('Si toute la réserve part maintenant', 'If the entire reserve leaves now'))}
      <b>${unitSummary(ui.m, army, available, ui.lang) || '—'}</b>
      <div class="pg-stats">
        ${box('Puissance', 'Power', stats.power)}
        ${box('Protection', 'Protection', stats.protection)}
        ${box('Marche', 'Travel', stats.speed)}
        ${box('Collecte', 'Gathering', stats.yield)}
      </div>
    `;
  }

  function priorities(): string {
    const { army } = selection;
    const { doctrines, armies, buildings } = ui.m;
    const { blocked } = armies[army];
    const option = (id: string, text: string) => {
      const on = doctrines[army] === id;
      return ui.control('pgDoctrine', text, !buildings.command || blocked || on, id, on ? 'on' : '');
    };
    return ui.panel(`
      ${ui.title(dev.siteName('command'), t('Priorité de déploiement', 'Deployment priority'))}
      <div class="vr-tabs">${armies.map((entry) => choice('pgArmyIndex', entry.army, ui.armyName(entry.army), entry.army === army)).join('')}</div>
      <p>${t(
        'En mode équilibré, les meilleurs paliers partent en premier. Une priorité envoie cette filière avant les autres et lui donne un bonus de puissance.',
        'Balanced sends the highest tiers first. A priority sends that branch first and increases its power.',
      )}</p>
      ${
        buildings.command
          ? ui.tiny(`${t('Bonus de priorité', 'Priority bonus')} +${5 + buildings.command} %`)
          : dev.siteLink('command', `${dev.siteName('command')} · ${dev.siteState('command')}`)
      }
      <div class="vr-two pg-options">
        ${option('balanced', t('Équilibré', 'Balanced'))}
        ${BRANCHES.map((branch) => option(branch, branchName(branch))).join('')}
      </div>
      ${
        blocked
          ? dev.notice(
              t(
                'Formation occupée. Attends son retour pour changer sa priorité.',
                'Formation busy. Wait for it to return before changing priority.',
              ),
            )
          : forecast(army)
      }
    `);
  }

  function sieges(): string {
    const { branch } = selection;
    const beats = (id: Branch, arrow: string) => `${branchName(id)} ${arrow} ${branchName(CORPS[id].beats)}`;
    return ui.panel(`
      ${ui.title(t('Sièges', 'Sieges'), t('Avantage de filière', 'Branch advantage'))}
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

  function changeAmount(id: string): void {
    const max = offer()?.max ?? 1;
    if (id === 'half') selection.amount = Math.ceil(max / 2);
    else if (id === 'max') selection.amount = max;
    else selection.amount = Math.min(max, Math.max(1, Math.min(selection.amount ?? max, max) + Number(id)));
  }

  function train(): void {
    const largest = offer();
    if (!largest) return;
    const { mode: type, branch: id, amount } = selection;
    const count = Math.min(amount ?? largest.max, largest.max);
    if (type === 'retrain') ui.send({ type, id, count, from: source() });
    else ui.send({ type, id, count });
  }

  return {
    panels: {
      pgArmy: () => `
        ${dev.tabs('pgArmy')}
        ${ui.panel(schoolCard())}
        <div class="pg-branches">${BRANCHES.map(branchTab).join('')}</div>
        ${ui.go('vtHome', t('Régiments vétérans et répartition', 'Veterans and troop mix'))}
        ${ui.panel(`<p>${ui.desc(FACILITIES[CORPS[selection.branch].site])}</p>${school()}${gradeRoad()}`)}
        ${garrison()}
        ${priorities()}
        ${sieges()}
      `,
    },
    taps: {
      pgSchool(id) {
        ui.open('pgArmy');
        Object.assign(selection, { branch: id, amount: null, mode: 'drill' });
      },
      pgBranch: (id) => void Object.assign(selection, { branch: id, amount: null }),
      pgMode: (id) => void Object.assign(selection, { mode: id, source: '', amount: null }),
      pgSource: (id) => void Object.assign(selection, { source: id, amount: null }),
      pgQuantity: changeAmount,
      pgTrain: train,
      pgArmyIndex(id) {
        selection.army = Number(id);
      },
      pgDoctrine: (id) => ui.send({ type: 'doctrine', id, army: selection.army }),
    },
  };
}
