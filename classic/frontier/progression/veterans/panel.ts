import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { isAway } from '../../phone/kit/display.ts';
import { caption, picture, rows } from '../../phone/kit/pieces.ts';
import { previewRoster, unitStats } from '../specialists/rules.ts';
import { CORPS } from '../specialists/tables.ts';
import { counts, quotas, rank, threshold } from './rules.ts';
import { BRANCHES, GATES, MAX, type RoleAction, ROLES, type RoleStat, type VeteranRole } from './tables.ts';

type Texts = readonly [fr: string, en: string];

const STATS: Record<RoleStat, Texts> = {
  power: ['Puissance', 'Power'],
  protection: ['Protection', 'Protection'],
  speed: ['Vitesse de marche', 'March speed'],
  yield: ['Récolte', 'Gathering'],
};

const ACTIONS: Record<RoleAction, Texts> = {
  shield: ['Protège la colonne avec un bouclier.', 'Shields the column.'],
  aid: ['Apporte des renforts temporaires.', 'Adds temporary reinforcements.'],
  strike: ['Frappe la menace la plus proche.', 'Hits the closest threat.'],
  haste: ['Accélère les attaques du groupe.', 'Speeds up group attacks.'],
};

/** Sizes of the previewed contingent; the last one stands for all free troops. */
const ALL = 100_000;
const SIZES = [10, 25, ALL];

const MOST_WEIGHT = 4;

/** Ranks and roles of the three branches, and their shares in an army. */
export function veteransPhone(ui: PanelContext): PanelExtension {
  const { t } = ui;
  let army = 0;
  let branch = 0;
  let size = 25;

  const veterans = () => ui.m.veterans;
  const headings = () => ({
    vtHome: t('Régiments vétérans', 'Veteran regiments'),
    vtMix: t('Répartition des troupes', 'Troop mix'),
  });

  const deployed = (): boolean => isAway(ui, army);
  const branchName = (i: number): string => ui.label(CORPS[BRANCHES[i]]);
  const rankOf = (i: number): number => rank(veterans().xp[i]);

  const choice = (action: string, id: number, text: string, on: boolean): string =>
    ui.button(action, text, '', false, id, `aria-pressed="${on}"`);

  function armyTabs(): string {
    const tabs = ui.m.armies.map((entry) => choice('vtArmy', entry.army, ui.armyName(entry.army), entry.army === army));
    const hint = t(
      'Cette armée est en mission. Attends son retour pour la modifier.',
      'This army is deployed. Wait for it to return before editing.',
    );
    return `<div class="vr-tabs">${tabs.join('')}</div>${deployed() ? `<p class="vr-note">${hint}</p>` : ''}`;
  }

  // Ranks and roles.

  function branchTabs(): string {
    const tab = (_: unknown, i: number) =>
      choice('vtBranch', i, `<b>${branchName(i)}</b><small>${t('Rang ', 'Rank ')}${rankOf(i)}</small>`, i === branch);
    return `<div class="vr-three">${BRANCHES.map(tab).join('')}</div>`;
  }

  function progress(): string {
    const xp = veterans().xp[branch];
    const reached = rankOf(branch);
    const base = threshold(reached);
    const next = threshold(Math.min(MAX, reached + 1));
    return ui.panel(`
      ${ui.row(`<b>${branchName(branch)} · ${reached} / ${MAX}</b>`, `<span>${xp} / ${next} XP</span>`)}
      ${ui.meter(reached === MAX ? 1 : (xp - base) / (next - base))}
      ${ui.tiny(
        t(
          'Chaque spécialiste formé, converti ou promu donne 1 XP. Les combats rapportent aussi de l’expérience. Un transfert entre filières ne donne aucune XP. Les pertes ne réduisent pas le rang.',
          'Each trained, converted or promoted specialist gives 1 XP. Battles also award experience. Transfers between branches grant no XP. Losses never reduce rank.',
        ),
      )}
      ${ui.go('pgSchool', t('Former des troupes', 'Train troops'), BRANCHES[branch])}
    `);
  }

  function roleCard(role: VeteranRole, k: number): string {
    const reached = rankOf(branch);
    const gate = GATES[k];
    const locked = reached < gate;
    const active = !locked && veterans().choices[army][branch] === k;
    // Before the gate the bonus is shown as it will be there.
    const percent = role.rate * (0.5 + Math.max(gate, reached) / 60);
    const text = () => {
      if (locked) return `${t('Rang requis · ', 'Requires rank ')}${gate}`;
      return active ? t('✓ Affectation active', '✓ Assigned') : t('Affecter à cette armée', 'Assign to this army');
    };
    return ui.panel(`
      ${caption(
        picture('veterans', 3, 3, 3 * branch + k),
        `${t(...STATS[role.stat])} +${percent.toFixed(1)} %`,
        ui.label(role),
        t(...ACTIONS[role.action]),
      )}
      ${ui.control('vtRole', text(), locked || active || deployed(), k, active ? 'vr-wide on' : 'vr-wide')}
    `);
  }

  const home = (): string => `
    ${armyTabs()}
    ${ui.go('vtMix', headings().vtMix)}
    ${ui.go('prForArmy', t('Manœuvres combinées', 'Combined maneuvers'), army)}
    ${ui.go('prRanks', t('Prestige des régiments', 'Regiment prestige'))}
    ${branchTabs()}
    ${progress()}
    <p>${t(
      'Le bonus dépend de la proportion de cette branche. En combat sur la route, chaque spécialité présente agit automatiquement toutes les neuf secondes.',
      'The bonus scales with this branch’s share. During road battles, each deployed specialty acts automatically every nine seconds.',
    )}</p>
    ${ROLES.slice(3 * branch, 3 * branch + 3)
      .map(roleCard)
      .join('')}
  `;

  // Shares.

  function mix(): string {
    const total = Math.min(ui.m.available, size);
    const roster = previewRoster(ui.m, army, total);
    const troops = counts(roster);
    // For a hundred troops, heads are percentages.
    const targets = quotas(ui.m, army, 100);
    const stats = unitStats(ui.m, army, roster, total);
    const locked = deployed();
    const share = (_: unknown, i: number) => {
      const weight = veterans().mix[army][i];
      const step = (value: number, sign: string, disabled: boolean) =>
        ui.control('vtWeight', sign, disabled || locked, `${i}|${value}`, '');
      const target = targets ? `${targets[i]} % ${t('visés', 'target')}` : 'Auto';
      return `
        ${ui.row(`<b>${branchName(i)}</b>`, `<span>${troops[i]} / ${total} · ${target}</span>`)}
        <div class="vr-steps">
          ${step(weight - 1, '−', weight === 0)}
          <b>${weight}</b>
          ${step(weight + 1, '+', weight === MOST_WEIGHT)}
        </div>
      `;
    };
    const stat = (key: RoleStat) => ui.row(t(...STATS[key]), `<b>+${Math.round((stats[key] - 1) * 100)} %</b>`);
    return `
      ${armyTabs()}
      ${ui.panel(`
        <h3>${t('Parts par branche', 'Shares by branch')}</h3>
        ${ui.tiny(
          t(
            'Deux parts et une part donnent environ 67 % et 33 %. Les meilleurs soldats libres complètent les places manquantes. Mets toutes les parts à zéro pour reprendre la priorité habituelle.',
            'Two shares and one share give about 67% and 33%. The best available troops fill any gaps. Set all shares to zero for normal priority.',
          ),
        )}
        ${BRANCHES.map(share).join('')}
      `)}
      ${ui.panel(`
        <h3>${t('Aperçu avec les troupes libres', 'Preview with available troops')}</h3>
        <div class="vr-tabs">${SIZES.map((value) => choice('vtCount', value, value === ALL ? t('Toutes', 'All') : String(value), value === size)).join('')}</div>
        ${rows(...(Object.keys(STATS) as RoleStat[]).map(stat))}
      `)}
    `;
  }

  return {
    headings,
    panels: () => ({ vtHome: home, vtMix: mix }),
    click(action, id) {
      switch (action) {
        case 'vtOpenMix':
          army = Number(id);
          ui.open('vtMix');
          return true;
        case 'vtArmy':
          army = Number(id);
          return true;
        case 'vtBranch':
          branch = Number(id);
          return true;
        case 'vtCount':
          size = Number(id);
          return true;
        case 'vtRole':
          ui.send({ type: 'branchRole', army, branch, value: Number(id) });
          return true;
        case 'vtWeight': {
          const [changed, value] = id.split('|').map(Number);
          ui.send({ type: 'branchMix', army, branch: changed, value });
          return true;
        }
        default:
          return false;
      }
    },
    reset() {
      army = 0;
      branch = 0;
      size = 25;
    },
  };
}
