/*
 * Turns the road log of a battle report into text for the player: one sentence of advice, and a
 * panel with gates, powers and losses. `debrief` puts the sentence from `advice` on top, then
 * makes one row for each gate step and each hero through its inner functions. Both exports return
 * an empty string without a road log, and neither changes the report.
 */
import { HEROES } from '../../ground/vocabulary.ts';
import { art, unspoken } from '../../phone/kit/heroes.ts';
import { own } from '../../phone/kit/lookups.ts';
import { panel, row, tiny } from '../../phone/kit/markup.ts';
import { esc, label, n, t } from '../../phone/kit/text.ts';
import type { LaneReport } from '../lane/report.ts';
import type { PowerKind } from '../powers/tables.ts';
import type { GateStep, HeroCasts, RoadLog } from './rules.ts';

/**
 * The order is fixed because pairs are spread straight into `t`, which takes French first.
 */
type Text = [fr: string, en: string];

/** What the amount of a power's casts counts. */
const UNITS: Record<PowerKind, Text> = {
  strike: ['dégâts', 'damage'],
  wave: ['dégâts', 'damage'],
  shield: ['bouclier créé', 'shield granted'],
  heal: ['renforts', 'reinforcements'],
  fury: ['% de puissance max', '% peak power'],
  haste: ['% de cadence max', '% peak speed'],
};

/** Advice in the order in which it is worth hearing: the first that fits is given. */
const TIPS: { fits(report: LaneReport, log: RoadLog): boolean; text: Text }[] = [
  {
    // A missing expedition gives undefined here and does not fit, while a site numbered 0 does.
    // The site test also guards the read of `run.beacons`.
    fits: ({ expedition: run, won }) => run?.site !== undefined && !won && run.beacons < 2,
    text: [
      'Cherche les portes à balise pour ramener les équipes du quartier.',
      'Take beacon gates to bring the district crews home.',
    ],
  },
  {
    // A single troop lost to the boss is enough, even beside nine lost to columns: the order of
    // the list decides, not the size of the loss.
    fits: (_, { loss }) => loss.boss > 0,
    text: [
      'Dès que la bande orange apparaît, quitte-la avant que le gardien frappe.',
      'Leave the orange strip before the guardian strikes.',
    ],
  },
  {
    fits: (_, { loss }) => loss.hazard > 0,
    text: [
      'Le rectangle pointillé montre où tombera l’obstacle. Sors de cette zone.',
      'The dotted box shows where the obstacle will land. Move outside it.',
    ],
  },
  {
    fits: (_, { loss }) => loss.column > 0,
    text: [
      'Aligne-toi avec la colonne qui approche pour concentrer les dégâts.',
      'Line up with an approaching column to focus damage.',
    ],
  },
  {
    // The strict 0 matters: without an expedition or a trail the chain gives undefined, and a
    // looser test would talk of crates there.
    fits: ({ expedition: run }) => run?.trail?.boxes === 0,
    text: [
      'Les portes au coffre ajoutent du butin si tu termines l’étape.',
      'Crate gates add cargo if you finish the leg.',
    ],
  },
  {
    // Fits with no charged gate or one; from the second on it stays silent.
    fits: ({ expedition: run }) => !!run?.road && run.road.charged < 2,
    text: [
      'Reste dans l’axe d’une porte pour remplir sa jauge et améliorer sa valeur.',
      'Stay lined up with a gate to charge it and improve its value.',
    ],
  },
  {
    // A hero enters the record with the first cast, manual or automatic, so an empty record means
    // that no power was booked at all.
    fits: (_, { heroes }) => Object.keys(heroes).length === 0,
    text: [
      'Touche les portraits pendant le combat ou active les pouvoirs automatiques.',
      'Tap the portraits during battle or turn on automatic skills.',
    ],
  },
];

/** What would have helped, in one sentence; empty when there is nothing to say. */
export function advice(report: LaneReport): string {
  const log = report.roadLog;
  // Without a log this stays undefined, and no `fits` is called with a missing log.
  const tip = log && TIPS.find(({ fits }) => fits(report, log));
  return tip ? t(...tip.text) : '';
}

/** What gates and powers were worth in a battle; empty without a road log. */
export function debrief(report: LaneReport | undefined): string {
  const log = report?.roadLog;
  if (!log) return '';

  // A crate hides a beacon if a step has both. Undefined counts as false, since the flags of the
  // other gate are optional.
  const cargo = (crate: boolean | undefined, beacon: boolean | undefined) =>
    crate ? t(' · coffre', ' · crate') : beacon ? t(' · balise', ' · beacon') : '';

  function gate(step: GateStep): string {
    const { x, value, charged, before, after, other, alternative } = step;
    // A gate at 0.25 gets the left arrow, one at exactly 0.5 the right. The value is escaped
    // because it goes into markup.
    const name = `${x < 0.5 ? '←' : '→'} ${esc(value)}${charged ? ' ⚡' : ''}${cargo(step.crate, step.beacon)}`;
    // Built for every step but shown only when `other` is defined, as a gate without a partner has
    // nothing to compare.
    const rival = `${t('Autre porte', 'Other gate')} ${esc(other)}${cargo(step.otherCrate, step.otherBeacon)} → ${n(alternative)}`;
    // From 30 to 60 reads (+30), from 10 to 5 is styled as low. No change counts as good and gets
    // no plus sign.
    const change = after - before;
    return row(
      `<b>${name}</b>${other === undefined ? '' : tiny(rival)}`,
      `<b class="${change < 0 ? 'vr-low' : 'vr-good'}">${n(before)} → ${n(after)} (${change > 0 ? '+' : ''}${n(change)})</b>`,
    );
  }

  function hero([id, { kind, uses, manual, amount, extra }]: [string, HeroCasts]): string {
    // The side effect of a shield is troops, that of other kinds is barrier, so the label depends
    // on the kind.
    const added = kind === 'shield' ? t('renforts', 'reinforcements') : t('bouclier', 'shield');
    return row(
      `<div class="vr-member">${unspoken(art(id, 'vr-face'))}<div><b>${label(own(HEROES, id))} × ${n(uses)}</b>
        ${tiny(`${n(manual)} ${t('en manuel', 'manual')}`)}</div></div>`,
      `<div><b>${n(amount)} ${t(...UNITS[kind])}</b>${extra > 0 ? tiny(`+${n(extra)} ${added}`) : ''}</div>`,
    );
  }

  const tip = advice(report);
  const { column, hazard, boss } = log.loss;
  const losses = [
    `${t('Colonnes', 'Columns')} ${n(column)}`,
    `${t('Obstacles', 'Obstacles')} ${n(hazard)}`,
    `${t('Gardien', 'Guardian')} ${n(boss)}`,
  ].join(' · ');
  // The alternative is worked out from the count just before the crossing, which is all that the
  // note promises. It appears only when there are gates.
  const note = t(
    'La comparaison utilise l’effectif exact au passage. Elle ne prévoit pas la suite du combat.',
    'The comparison uses the exact troop count at the crossing. Later events may differ.',
  );
  // An empty tip yields an empty string here, so no blank paragraph appears. Gates keep the order
  // of the log, oldest first.
  return panel(`${tip && `<p class="vr-note"><b>${tip}</b></p>`}
    <h3>${t('Portes et pouvoirs', 'Gates and powers')} · ${n(log.damage)} ${t('dégâts', 'damage')}</h3>
    <div class="vr-rows">
      ${log.gates.map(gate).join('')}
      ${Object.entries(log.heroes).map(hero).join('')}
      ${row(t('Pouvoir de groupe', 'Group skill'), `<b>× ${n(log.bursts)}</b>`)}
      ${row(t('Dégâts absorbés', 'Damage absorbed'), `<b>${n(log.blocked)}</b>`)}
    </div>
    <p>${t('Pertes sur la route', 'Road losses')} · ${losses}</p>
    ${log.gates.length ? tiny(note) : ''}`);
}
