/*
 * Builds the HTML of two phone dialogs, one for veteran ranks and roles and one for troop shares,
 * and handles the taps made in them. What is drawn comes from the model `phone.m` and from
 * `phone.chosen.veterans`, which keeps the selected army, branch and preview size for both
 * dialogs. Taps on tabs just write to that selection, while a role or a weight goes out through
 * `phone.send` and is not changed here. Branches travel as indexes into `BRANCHES`, so experience,
 * choices, weights and roles must keep that same order.
 */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { armyName, isAway } from '../../phone/kit/armies.ts';
import { button, go, meter, panel, row, shortcuts, tiny } from '../../phone/kit/markup.ts';
import { openDialog } from '../../phone/kit/navigation.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, howTo, picture, rows } from '../../phone/kit/pieces.ts';
import { label, t } from '../../phone/kit/text.ts';
import { previewRoster, unitStats } from '../specialists/rules.ts';
import { CORPS } from '../specialists/tables.ts';
import { headings } from './panel.ts';
import { counts, quotas, rank, threshold } from './rules.ts';
import { BRANCHES, GATES, MAX, PAUSE, type RoleAction, ROLES, type RoleStat, type VeteranRole } from './tables.ts';

/**
 * French comes first, because the pairs are spread straight into `t`.
 */
type Texts = readonly [fr: string, en: string];

/**
 * The key order is also the order of the rows in the preview of `mix`.
 */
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
/**
 * `ALL` works as a size because `mix` caps it at the free troops, and its button is recognised by
 * that same value.
 */
const SIZES = [10, 25, ALL];

/**
 * The plus button stops here and the minus button at 0, so a branch's weight is set between 0 and
 * 4.
 */
const MOST_WEIGHT = 4;

const veterans = (phone: Phone) => phone.m.veterans;

/**
 * Concerns the selected army. Role and weight buttons are disabled while it is true.
 */
const deployed = (phone: Phone): boolean => isAway(phone, phone.chosen.veterans.army);
const branchName = (i: number): string => label(CORPS[BRANCHES[i]!]);
const rankOf = (phone: Phone, i: number): number => rank(veterans(phone).xp[i]!);

/**
 * `action` names the handler in `taps`, which gets `id` back as text.
 */
const choice = (action: string, id: number, text: string, on: boolean): string =>
  button(action, text, { id, pressed: on });

/**
 * The tabs stay usable while the selected army is away, so that the player can still switch to
 * another one.
 */
function armyTabs(phone: Phone): string {
  const { army } = phone.chosen.veterans;
  const tabs = phone.m.armies.map((entry) =>
    choice('vtArmy', entry.army, armyName(phone, entry.army), entry.army === army),
  );
  const hint = t(
    'Cette armée est en mission. Attends son retour pour la modifier.',
    'This army is deployed. Wait for it to return before editing.',
  );
  return `<div class="vr-tabs">${tabs.join('')}</div>${deployed(phone) ? `<p class="vr-note">${hint}</p>` : ''}`;
}

// Ranks and roles.

function branchTabs(phone: Phone): string {
  const { branch } = phone.chosen.veterans;
  const tab = (_: unknown, i: number) =>
    choice(
      'vtBranch',
      i,
      `<b>${branchName(i)}</b><small>${t('Rang ', 'Rank ')}${rankOf(phone, i)}</small>`,
      i === branch,
    );
  return `<div class="vr-three">${BRANCHES.map(tab).join('')}</div>`;
}

function progress(phone: Phone): string {
  const { branch } = phone.chosen.veterans;
  const xp = veterans(phone).xp[branch]!;
  const reached = rankOf(phone, branch);
  // At the top rank `next` equals `base`, and the meter is given 1 outright because the fraction
  // would divide by zero. Below it, the meter fills from the reached rank's threshold to the next
  // one, not from zero experience.
  const base = threshold(reached);
  const next = threshold(Math.min(MAX, reached + 1));
  return panel(`
    ${row(`<b>${branchName(branch)} · ${reached} / ${MAX}</b>`, `<span>${xp} / ${next} XP</span>`)}
    ${meter(reached === MAX ? 1 : (xp - base) / (next - base))}
    ${go('pgSchool', t('Former des troupes', 'Train troops'), BRANCHES[branch])}
  `);
}

/**
 * `k` is the role's place within its branch, 0 to 2, and picks the gate, the picture and the value
 * sent. The bonus grows with rank from just over half of `rate` to all of it: a rate of 18 with
 * gate 1 shows 9.3 % at rank 1 and 18.0 % at rank 30.
 */
function roleCard(phone: Phone, role: VeteranRole, k: number): string {
  const { branch, army } = phone.chosen.veterans;
  const reached = rankOf(phone, branch);
  const gate = GATES[k]!;
  const locked = reached < gate;
  // A stored choice does not count as active while the rank is below its gate.
  const active = !locked && veterans(phone).choices[army]![branch] === k;
  // Before the gate the bonus is shown as it will be there.
  const percent = role.rate * (0.5 + Math.max(gate, reached) / 60);
  const text = () => {
    if (locked) return `${t('Rang requis · ', 'Requires rank ')}${gate}`;
    return active ? t('✓ Affectation active', '✓ Assigned') : t('Affecter à cette armée', 'Assign to this army');
  };
  return panel(`
    ${caption(
      picture('veterans', 3 * branch + k),
      `${t(...STATS[role.stat])} +${percent.toFixed(1)} %`,
      label(role),
      t(...ACTIONS[role.action]),
    )}
    ${control(phone, 'vtRole', text(), { id: k, look: active ? 'vr-wide on' : 'vr-wide', disabled: locked || active || deployed(phone), about: label(role) })}
  `);
}

/**
 * The slice takes the three roles of the selected branch, for example entries 3 to 5 for branch 1.
 * `k` then restarts at 0, as `roleCard` needs.
 */
const home = (phone: Phone): string => `
  ${armyTabs(phone)}
  ${branchTabs(phone)}
  ${progress(phone)}
  ${ROLES.slice(3 * phone.chosen.veterans.branch, 3 * phone.chosen.veterans.branch + 3)
    .map((role, k) => roleCard(phone, role, k))
    .join('')}
  ${shortcuts(`
    ${go('vtMix', headings().vtMix)}
    ${go('prForArmy', t('Manœuvres combinées', 'Combined maneuvers'), phone.chosen.veterans.army)}
    ${go('prRanks', t('Prestige des régiments', 'Regiment prestige'))}
  `)}
  ${howTo(
    t(
      `Le bonus dépend de la proportion de cette branche. En combat sur la route, chaque spécialité présente agit automatiquement toutes les ${spelled(PAUSE)} secondes.`,
      `The bonus scales with this branch’s share. During road battles, each deployed specialty acts automatically every ${inEnglish(PAUSE)} seconds.`,
    ),
    t(
      'Chaque spécialiste formé, converti ou promu donne 1 XP. Les combats rapportent aussi de l’expérience. Un transfert entre filières ne donne aucune XP. Les pertes ne réduisent pas le rang.',
      'Each trained, converted or promoted specialist gives 1 XP. Battles also award experience. Transfers between branches grant no XP. Losses never reduce rank.',
    ),
  )}
`;

// Shares.

function mix(phone: Phone): string {
  const { size, army } = phone.chosen.veterans;
  // With 12 free troops, a chosen size of 25 previews 12.
  const total = Math.min(phone.m.available, size);
  const roster = previewRoster(phone.m, army, total);
  const troops = counts(roster);
  // For a hundred troops, heads are percentages.
  const targets = quotas(phone.m, army, 100);
  const stats = unitStats(phone.m, army, roster, total);
  const locked = deployed(phone);
  const share = (_: unknown, i: number) => {
    const weight = veterans(phone).mix[army]![i]!;
    // The id carries the branch and the new weight itself, not the change. From weight 2, plus on
    // branch 0 sends `0|3`, so a second tap on the same view asks for 3 again and not for 4.
    const step = (value: number, sign: string, disabled: boolean) =>
      control(phone, 'vtWeight', sign, {
        id: `${i}|${value}`,
        look: '',
        disabled: disabled || locked,
        spoken: `${branchName(i)} ${sign}1`,
      });
    const target = targets ? `${targets[i]} % ${t('visés', 'target')}` : 'Auto';
    return `
      ${row(`<b>${branchName(i)}</b>`, `<span>${troops[i]} / ${total} · ${target}</span>`)}
      <div class="vr-steps">
        ${step(weight - 1, '−', weight === 0)}
        <b>${weight}</b>
        ${step(weight + 1, '+', weight === MOST_WEIGHT)}
      </div>
    `;
  };
  // Stats are multipliers with 1 as neutral, so 1.09 is shown as +9 %.
  const stat = (key: RoleStat) => row(t(...STATS[key]), `<b>+${Math.round((stats[key] - 1) * 100)} %</b>`);
  return `
    ${armyTabs(phone)}
    ${panel(`
      <h3>${t('Parts par branche', 'Shares by branch')}</h3>
      ${tiny(
        t(
          'Deux parts et une part donnent environ 67 % et 33 %. Les meilleurs soldats libres complètent les places manquantes. Mets toutes les parts à zéro pour reprendre la priorité habituelle.',
          'Two shares and one share give about 67% and 33%. The best available troops fill any gaps. Set all shares to zero for normal priority.',
        ),
      )}
      ${BRANCHES.map(share).join('')}
    `)}
    ${panel(`
      <h3>${t('Aperçu avec les troupes libres', 'Preview with available troops')}</h3>
      <div class="vr-tabs">${SIZES.map((value) => choice('vtCount', value, value === ALL ? t('Toutes', 'All') : String(value), value === size)).join('')}</div>
      ${rows(...(Object.keys(STATS) as RoleStat[]).map(stat))}
    `)}
  `;
}

export const dialogs: Screens['dialogs'] = {
  vtHome: home,
  vtMix: mix,
};

export const taps: Screens['taps'] = {
  // The army is selected before the dialog opens, since `mix` reads it from the selection.
  vtOpenMix(phone, id) {
    phone.chosen.veterans.army = Number(id);
    openDialog(phone, 'vtMix');
  },
  vtArmy(phone, id) {
    phone.chosen.veterans.army = Number(id);
  },
  vtBranch(phone, id) {
    phone.chosen.veterans.branch = Number(id);
  },
  vtCount(phone, id) {
    phone.chosen.veterans.size = Number(id);
  },
  // The id holds just the role's place in the branch, so army and branch are taken from the
  // selection.
  vtRole: (phone, id) =>
    phone.send({
      type: 'branchRole',
      army: phone.chosen.veterans.army,
      branch: phone.chosen.veterans.branch,
      value: Number(id),
    }),
  // Shares of all branches are on one page, so the branch comes from the id and not from the
  // selection: `1|3` sets branch 1 to weight 3. A part that is absent becomes −1.
  vtWeight(phone, id) {
    const [changed = -1, value = -1] = id.split('|').map(Number);
    phone.send({ type: 'branchMix', army: phone.chosen.veterans.army, branch: changed, value });
  },
};
