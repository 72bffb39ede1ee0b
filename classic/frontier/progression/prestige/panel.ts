import './panel.css';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { isAway, own } from '../../phone/kit/display.ts';
import { caption, crop, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { previewRoster, tierFor } from '../specialists/rules.ts';
import { CORPS } from '../specialists/tables.ts';
import { counts, rank } from '../veterans/rules.ts';
import { BRANCHES, ROLES, type RoleStat } from '../veterans/tables.ts';
import { type MarkGain, type PairCast, type PairPlan, setup } from './rules.ts';
import { artBounds, buffs, PAIRS, type PairId, type PrestigeTier, TIERS } from './tables.ts';

export interface PrestigePanel extends PanelExtension {
  /** What a deployment would allow; may be empty. */
  forecast(army: number, count: number): string;
}

type Texts = readonly [fr: string, en: string];

const STATS: Record<RoleStat, Texts> = {
  power: ['Puissance', 'Power'],
  protection: ['Protection', 'Protection'],
  speed: ['Marche', 'March'],
  yield: ['Collecte', 'Gathering'],
};

const DESCRIPTIONS: Record<PairId, Texts> = {
  cover: [
    'Route · Un ennemi à mi-chemin ou un gardien déclenche un bouclier de 16 % de l’effectif initial, limité à 60. Siège · À 94 % des PV ou moins, ajoute 4,5 % de la force initiale du contingent en bouclier.',
    'Road · An enemy halfway down the road or a guardian grants a shield worth 16% of starting troops, capped at 60. Siege · At 94% HP or less, adds a shield worth 4.5% of contingent strength.',
  ],
  focus: [
    'Route · Frappe une cible robuste ou un gardien vulnérable pour 58 % de la puissance de colonne avant résistances. Siège · Sous 78 % des PV ennemis, frappe pour 6 % de ta force, au plus 7,5 % de leurs PV maximaux.',
    'Road · Strikes a tough target or vulnerable guardian for 58% of column power before resistance. Siege · At 78% enemy HP or less, hits for 6% of contingent strength, capped at 7.5% of enemy max HP.',
  ],
  rescue: [
    'Route · Dès 12 % de pertes ou face au gardien, récupère les pertes à hauteur de 18 % de l’effectif initial. Siège · À 55 % des PV ou moins, restaure jusqu’à 7,5 % de la force du contingent.',
    'Road · At 12% losses or against a guardian, recovers losses up to 18% of starting troops. Siege · At 55% HP or less, restores up to 7.5% of contingent strength.',
  ],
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

const PAIR_IDS = Object.keys(PAIRS) as PairId[];

/** The plan of the headquarters' garrison, behind those of the armies. */
const GARRISON = 3;
const TOP_GRADE = 6;
/** Grade VI troops that a ceremony needs. */
const ELITE_TROOPS = 5;

/** Sizes of the previewed contingent; the last one stands for all free troops. */
const ALL = 100_000;
const SIZES = [10, 25, ALL];

const NBSP = '\u00a0';

const medal = (branch: number, tier: number): string => picture('distinctions', 3, 3, 3 * branch + tier);
const veteran = (role: number): string => crop('prestige', artBounds(role), [600, 600]);

type Names = Pick<PanelContext, 't' | 'label'>;

const branchName = (ui: Names, i: number): string => ui.label(CORPS[BRANCHES[i]]);

/** The honours of a battle's debrief; empty when there is nothing to tell. Some debriefs stand where no link leads on. */
export function honorsReport(
  marks: readonly MarkGain[] | undefined,
  pairs: readonly PairId[] | undefined,
  cast: Pick<PairCast, 'id' | 'amount'> | null | undefined,
  ui: Names & Partial<Pick<PanelContext, 'go'>>,
): string {
  const { t } = ui;
  const awards = (marks ?? []).map(({ i, n }) => `${branchName(ui, i)} +${n}`).join(' · ');
  const result = () => {
    const pair = own(PAIRS, cast?.id);
    if (cast && pair) return `${ui.label(pair)} · ${t(...MEASURES[cast.id])} ${cast.amount}`;
    return pairs?.length
      ? t('Conditions de manœuvre non réunies pendant cette sortie.', 'Maneuver conditions did not occur on this run.')
      : '';
  };
  const text = result();
  if (!text && !awards) return '';
  const link = awards
    ? ui.go?.('prRanks', t('Prestige des régiments', 'Regiment prestige'))
    : ui.go?.('prPairs', t('Manœuvres combinées', 'Combined maneuvers'));
  return `
    <div class="pr-report">
      ${text && `<b>${text}</b>`}
      ${awards && `<p>${t('Distinctions', 'Service marks')} · ${awards}</p>`}
      ${link ?? ''}
    </div>
  `;
}

/** Prestige of the regiments, and the manoeuvres that two branches perform together. */
export function prestigePhone(ui: PanelContext): PrestigePanel {
  const { t } = ui;
  let branch = 0;
  let army = 0;
  let size = ALL;

  const decimal = new Intl.NumberFormat(ui.lang === 'en' ? 'en-US' : 'fr-CA', { maximumFractionDigits: 1 });
  const percent = (value: number): string => `${Math.round(value * 100)}${NBSP}%`;

  const headings = () => ({
    prRanks: t('Prestige des régiments', 'Regiment prestige'),
    prPairs: t('Manœuvres combinées', 'Combined maneuvers'),
    prHomeGuard: t('Coopération du QG', 'HQ cooperation'),
  });

  const prestige = () => ui.m.prestige;
  const name = (i: number): string => branchName(ui, i);
  const rankOf = (i: number): number => rank(ui.m.veterans.xp[i]);
  const link = (id: keyof ReturnType<typeof headings>): string => ui.go(id, headings()[id]);

  const choice = (action: string, id: number, text: string, on: boolean): string =>
    ui.button(action, text, '', false, id, `aria-pressed="${on}"`);

  const bonusLines = (i: number, level: number): string =>
    Object.entries(buffs(BRANCHES[i], level))
      .map(([stat, value]) => `${t(...STATS[stat as RoleStat])} +${decimal.format(value * 100)}${NBSP}%`)
      .join('<br>');

  // Prestige.

  function portrait(): string {
    const role = 3 * branch + ui.m.veterans.choices[ui.m.formation][branch];
    const level = prestige().levels[branch];
    const state = level
      ? `<b>${ui.label(TIERS[level - 1])}</b><p>${bonusLines(branch, level)}</p>`
      : `<p>${t('Aperçu du grade VI décoré', 'Decorated grade VI preview')}</p>`;
    return plaque(veteran(role), `<div>${ui.title(name(branch), ui.label(ROLES[role]))}</div>${state}`);
  }

  function ceremony(): string {
    const { job } = prestige();
    if (!job) return '';
    const left = job.end - ui.v.time;
    return ui.panel(`
      ${ui.title(t('Cérémonie en cours', 'Ceremony in progress'), `${name(job.branch)} · ${ui.label(TIERS[job.level - 1])}`)}
      <div class="time">${ui.meter(1 - left / (job.end - job.start))}</div>
      <b class="vr-gold">${ui.clock(left)}</b>
    `);
  }

  function promotion(tier: PrestigeTier): string {
    const { job, marks, levels } = prestige();
    const id = BRANCHES[branch];
    const elite = ui.m.regiments[id + TOP_GRADE] ?? 0;
    const trained = tierFor(ui.m, id) === TOP_GRADE;
    const needs: [text: string, have: number, need: number][] = [
      [t('Rang vétéran', 'Veteran rank'), rankOf(branch), tier.rank],
      [t('Soldats de grade VI', 'Grade VI troops'), elite, ELITE_TROOPS],
      [t('Distinctions', 'Service marks'), marks[branch], tier.marks],
    ];
    const { food, metal, cores } = tier;
    const cost = { food, metal, cores, seconds: ui.m.fastTimers ? 2 : tier.seconds };
    const able = !job && trained && needs.every(([, have, need]) => have >= need) && ui.can(cost);
    const text = job
      ? t('Une cérémonie à la fois', 'One ceremony at a time')
      : t('Dépenser et lancer la cérémonie', 'Spend and start ceremony');
    const line = ([label, have, need]: (typeof needs)[number]) =>
      ui.row(label, `<b${have >= need ? ' class="vr-good"' : ''}>${have} / ${need}</b>`);
    const school = t(
      'Le grade VI demande QG 23 et bâtiment de la filière 22.',
      'Grade VI requires HQ 23 and branch facility 22.',
    );
    return ui.panel(`
      ${ui.title(t('Prochaine promotion', 'Next promotion'), ui.label(tier))}
      ${rows(...needs.map(line))}
      ${ui.meter(marks[branch] / tier.marks)}
      ${trained ? '' : `<p class="vr-note">${school}</p>`}
      ${ui.cost(cost)}
      ${ui.control('prPromote', text, !able, `${branch}|${levels[branch]}`)}
    `);
  }

  function tiers(): string {
    const level = prestige().levels[branch];
    const entry = (tier: PrestigeTier, i: number) =>
      `<span${i < level ? ' class="on"' : ''}>${medal(branch, i)}<b>${ui.label(tier)}</b><small>${bonusLines(branch, i + 1)}</small></span>`;
    return ui.panel(`
      <div class="pr-tiers">${TIERS.map(entry).join('')}</div>
      ${ui.tiny(
        t(
          'Chaque rang remplace le bonus précédent. Il suit tous les soldats de grade VI de cette filière, y compris après leur guérison. Le gain dépend de leur proportion dans l’armée. La cérémonie dispose de sa propre file.',
          'Each rank replaces the previous bonus. It applies to all grade VI troops in this branch, even after recovery. Gains scale with their share of the army. Ceremonies have a separate queue.',
        ),
      )}
    `);
  }

  const deeds = (): string =>
    ui.panel(`
      ${ui.title(
        t('Gagner des distinctions', 'Earn service marks'),
        t('Engage au moins cinq soldats de grade VI', 'Deploy at least five grade VI troops'),
      )}
      ${ui.tiny(
        t(
          'Ils doivent former au moins 20 % du contingent pour cette filière. Chaque filière admissible reçoit sa part.',
          'They must form at least 20% of this contingent for their branch. Every qualifying branch earns marks.',
        ),
      )}
      ${rows(...DEEDS.map(([fr, en, marks]) => ui.row(t(fr, en), `<b>+${marks}</b>`)))}
      <p>${t(
        'En siège, le rapport de force final doit rester entre 1 contre 4 et 4 contre 1. Reste engagé au moins trois secondes et jusqu’à la victoire, ou tout le siège s’il est plus court. Une même filière gagne une fois par commandant.',
        'Siege strength must finish within a 4-to-1 ratio. Stay for at least three seconds and through victory, or the entire siege if shorter. A branch earns once per commander.',
      )}</p>
    `);

  function ranks(): string {
    const { levels, job } = prestige();
    const tier = TIERS[levels[branch]];
    const top = ui.panel(`<b class="vr-good">${t('Prestige maximal atteint', 'Maximum prestige reached')}</b>`);
    return `
      <div class="vr-tabs">${BRANCHES.map((_, i) => choice('prBranch', i, name(i), i === branch)).join('')}</div>
      ${portrait()}
      ${ceremony()}
      ${tier ? (job?.branch === branch ? '' : promotion(tier)) : top}
      ${tiers()}
      ${deeds()}
      ${ui.go('pgSchool', t('Former ou promouvoir', 'Train or promote'), BRANCHES[branch])}
      ${ui.go('vtHome', t('Régiments vétérans', 'Veteran regiments'))}
      ${link('prPairs')}
    `;
  }

  // Manoeuvres.

  /** The contingent that a plan is shown for. */
  function contingent(home: boolean) {
    const { available, idleRoster } = ui.m;
    const troops = home ? available : Math.min(size, available);
    const roster = home ? idleRoster : previewRoster(ui.m, army, troops);
    const locked = home ? ui.m.garrison.locked : isAway(ui, army);
    return { troops, roster, locked, plan: setup(ui.m, home ? -1 : army, roster, troops) };
  }

  const pairNames = (pairs: readonly PairId[]): string => pairs.map((id) => ui.label(PAIRS[id])).join(' / ');

  function preview(home: boolean, { troops, roster, locked, plan }: ReturnType<typeof contingent>): string {
    const present = counts(roster);
    const sizes = SIZES.map((value, i) =>
      choice('prCount', i, value === ALL ? t('Tous', 'All') : String(value), value === size),
    );
    const line = (_: unknown, i: number) => {
      const eligible = troops > 0 && rankOf(i) >= 1 && 5 * present[i] >= troops;
      const share = percent(troops ? present[i] / troops : 0);
      const state = `${eligible ? '✓ ' : ''}${share} · ${t('Rang ', 'Rank ')}${rankOf(i)}`;
      return ui.row(`${name(i)} · ${present[i]}`, `<b${eligible ? ' class="vr-good"' : ''}>${state}</b>`);
    };
    return ui.panel(`
      ${ui.title(
        home ? t('Garnison actuelle', 'Current garrison') : t('Aperçu des troupes libres', 'Available troop preview'),
        `${ui.n(troops)}${t(' soldats', ' troops')}`,
      )}
      ${home ? '' : `<div class="vr-tabs">${sizes.join('')}</div>`}
      ${rows(...BRANCHES.map(line))}
      <p>${t(
        'Il faut deux filières vétéranes de rang 1 ou plus, chacune à 20 % minimum des soldats engagés, recrues comprises.',
        'Two veteran branches must each reach rank 1 and represent at least 20% of all deployed troops, including recruits.',
      )}</p>
      <b>${t('Avec cet effectif', 'With these troops')} · ${pairNames(plan?.pairs ?? []) || t('Aucune manœuvre', 'No maneuver')}</b>
      ${locked ? `<p class="vr-note">${t('Réglage verrouillé pendant cette opération.', 'Locked during this operation.')}</p>` : ''}
      ${home ? '' : ui.go('vtOpenMix', t('Ajuster les proportions', 'Adjust troop mix'), army)}
    `);
  }

  function planChoice(slot: number, id: PairPlan, locked: boolean): string {
    const active = prestige().plans[slot] === id;
    const pair = id === 'auto' ? null : PAIRS[id];
    const heading = pair ? `${pair.symbol} ${ui.label(pair)}` : t('Automatique', 'Automatic');
    const partners = pair ? `<small>${pair.branches.map(name).join(' + ')}</small>` : '';
    const text =
      id === 'auto'
        ? t(
            'Première condition disponible, dans l’ordre ci-dessous. Effet à 80 % avant arrondi. Un choix précis attend son déclencheur à pleine puissance.',
            'First available trigger in the order below. Effect at 80% before rounding. A specific choice waits for its own trigger at full power.',
          )
        : t(...DESCRIPTIONS[id]);
    const state = active ? t('✓ Choix actif', '✓ Selected') : t('Choisir', 'Select');
    return ui.control(
      'prPlan',
      `<b>${heading}</b>${partners}<span>${text}</span><b>${state}</b>`,
      locked,
      `${slot}|${id}`,
      active ? 'pr-plan active' : 'pr-plan',
    );
  }

  function pairsPage(home: boolean): string {
    const slot = home ? GARRISON : army;
    const group = contingent(home);
    const armies = ui.m.armies.map((entry) =>
      choice('prArmy', entry.army, ui.armyName(entry.army), entry.army === army),
    );
    const plans: PairPlan[] = ['auto', ...PAIR_IDS];
    return `
      ${home ? '' : `<div class="vr-tabs">${armies.join('')}</div>`}
      ${preview(home, group)}
      ${ui.panel(`
        ${ui.title(
          t('Une fois par contingent et par combat', 'Once per contingent per battle'),
          t('Choisis le déclenchement', 'Choose the trigger'),
        )}
        <p>${t(
          'Sur route et en siège uniquement. Le choix du QG concerne la défense locale. Les renforts gardent leur propre réglage.',
          'Road and siege battles only. HQ settings apply to local defenders. Reinforcements keep their own plan.',
        )}</p>
      `)}
      ${plans.map((id) => planChoice(slot, id, group.locked)).join('')}
      ${link(home ? 'prPairs' : 'prHomeGuard')}
      ${link('prRanks')}
    `;
  }

  return {
    headings,
    panels: () => ({ prRanks: ranks, prPairs: () => pairsPage(false), prHomeGuard: () => pairsPage(true) }),
    forecast(index, count) {
      const plan = setup(ui.m, index, previewRoster(ui.m, index, count), count);
      if (!plan || (!plan.pairs.length && !plan.qualifying.length)) return '';
      const met = t('Seuil de grade VI atteint', 'Grade VI threshold met');
      const marks = plan.qualifying.length ? `<span>${met} · ${plan.qualifying.map(name).join(', ')}</span>` : '';
      return `<div class="vr-note">${caption('', '', pairNames(plan.pairs))}${marks}</div>`;
    },
    click(action, id) {
      switch (action) {
        case 'prForArmy':
          army = Number(id);
          ui.open('prPairs');
          return true;
        case 'prBranch':
          branch = Number(id);
          return true;
        case 'prArmy':
          army = Number(id);
          return true;
        case 'prCount':
          size = SIZES[Number(id)];
          return true;
        case 'prPromote': {
          const [chosen, level] = id.split('|').map(Number);
          ui.send({ type: 'honorBranch', branch: chosen, level });
          return true;
        }
        case 'prPlan': {
          const [slot, plan] = id.split('|') as [string, PairPlan];
          if (prestige().plans[Number(slot)] !== plan) ui.send({ type: 'pairPlan', slot: Number(slot), id: plan });
          return true;
        }
        default:
          return false;
      }
    },
    reset() {
      branch = 0;
      army = 0;
      size = ALL;
    },
  };
}
