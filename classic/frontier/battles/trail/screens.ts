/*
 * Builds the run page and the garage as markup from the phone's state, and turns taps on them into
 * orders. The ids of the buttons that send orders carry the record's revision, and the handlers
 * compare it with the current one, so a button drawn for an older state does nothing. While an
 * order is unanswered, those buttons are disabled and their taps dropped. Banking and buying take
 * a second tap to confirm; leaving on a leg does not.
 */
import './panel.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { armyName, firstFreeArmy } from '../../phone/kit/armies.ts';
import { playerName } from '../../phone/kit/board.ts';
import { button, go, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { closeDialog, track } from '../../phone/kit/navigation.ts';
import { armed, ask, confirmed, control, unanswered } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { banner, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { label, n, t } from '../../phone/kit/text.ts';
import * as sorties from '../../progression/sorties/screens.ts';
import { FRONTS, SEASON_SECONDS_NEEDED } from '../expedition/tables.ts';
import type { LaneReport } from '../lane/report.ts';
import { HEAL_SECONDS, MOST_TROOPS } from '../lane/tables.ts';
import { headings } from './panel.ts';
import { type CargoValue, choices, cost, fresh, preview, route, type TrailRecord } from './rules.ts';
import {
  CRATES_FOR,
  ESCORT,
  GARAGE_LEVELS,
  GUARDIAN_CRATES,
  INDUCTION,
  INFIRMARY,
  KIT_GAINS,
  kits,
  PLATING,
  REACTOR,
  TURBO,
} from './tables.ts';

/** Milliseconds for which an order without an answer keeps the next one waiting. */
const PATIENCE = 1400;

/**
 * Before the first accepted order there is no record. The empty one has revision 0, which is also
 * what `order` expects from a first command.
 */
const record = ({ m }: Phone): TrailRecord => m.trail ?? fresh();
/**
 * An accepted order raises the revision, which ends the wait early: the panel test sends again as
 * soon as 4 becomes 5.
 */
const waiting = (phone: Phone): boolean => unanswered(phone, 'trail', record(phone).revision);
/**
 * `??` falls back only on null or undefined, so a tapped army 0 counts as a choice.
 */
const chosenArmy = (phone: Phone): number => phone.chosen.trail.army ?? firstFreeArmy(phone);

/** The leg on the road, if one is being fought. */
const live = ({ v, m }: Phone) => v.battles.find((battle) => battle.id === m.id && battle.expedition?.trail);

/**
 * The same sum that `depart` stores as the leg's ranks: garage level 2 and one choice in this run
 * make 3. Without an open run only the garage counts.
 */
const rankOf = (d: TrailRecord, kit: number): number => (d.garage[kit] ?? 0) + (d.run?.boost[kit] ?? 0);
const kitPicture = (kit: number): string => picture('trail-kit', kit);

/** What a kit gives at a level. */
function effect(kit: number, level: number): string {
  // The cap here cuts the displayed gain alone. In `equip` the limit for recruits applies to the
  // whole army, gain included.
  const capped = (gain: number) => n(Math.min(MOST_TROOPS, gain * level));
  const plain = (gain: number) => n(gain * level);
  // Every kit needs an entry under its place in `kits`; one without would read `+undefined`.
  const gains: Record<number, string> = {
    [ESCORT]: capped(KIT_GAINS.escort) + t(' recrues au départ', ' starting recruits'),
    [PLATING]: capped(KIT_GAINS.plating) + t(' de bouclier au départ', ' opening shield'),
    [TURBO]: plain(KIT_GAINS.turbo) + t(' % de cadence', '% attack speed'),
    [REACTOR]: plain(KIT_GAINS.reactor) + t(' % de dégâts', '% damage'),
    [INFIRMARY]:
      capped(KIT_GAINS.infirmary) + t(` recrues toutes les ${HEAL_SECONDS} s`, ` recruits every ${HEAL_SECONDS} s`),
    [INDUCTION]: plain(KIT_GAINS.induction) + t(' % de vitesse de charge des portes', '% gate charging speed'),
  };
  return `+${gains[kit]}`;
}

const loot = ({ scrap, cores, tickets }: Pick<CargoValue, 'scrap' | 'cores' | 'tickets'>): string =>
  n(scrap) +
  t(' pièces · ', ' parts · ') +
  n(cores) +
  t(' cristaux · ', ' crystals · ') +
  n(tickets) +
  t(' billets', ' tickets');

// The run.

/** Why no leg can start; the sortie's own reason stands in its box already. */
function obstacle(phone: Phone): string {
  // These tests mirror refusals in `depart`, so the player reads the reason before tapping. The
  // first match wins, and an empty string means that nothing here stands in the way.
  const { m, v } = phone;
  if (!m.front.stars.length) return t('Termine la première expédition', 'Clear expedition one');
  if (v.left < SEASON_SECONDS_NEEDED) return t('Fin de saison imminente', 'Season ending');
  // Any expedition of this player counts, not just a trail leg, as in `depart`.
  if (v.battles.some((battle) => battle.id === m.id && battle.expedition)) {
    return t('Termine ton expédition', 'Finish your expedition');
  }
  return '';
}

function bank(phone: Phone): string {
  const { run, revision } = record(phone);
  // `trailBank` is refused until a leg is cleared, so the panel stays away for a missing run and
  // for one with 0 legs.
  if (!run?.legs) return '';
  // Must equal the key that the `trBank` tap hands to `confirmed`, the name followed by the
  // button's id. If they differed, the button would not show that it is waiting for the second
  // tap.
  const key = `trBank${revision}`;
  // With 15 crates on board this names 7 parts, 2 crystals and 0 tickets, while the full return
  // gives 15, 5 and 1.
  const loss = loot(preview(run.cargo, true));
  const text = armed(phone, key)
    ? t('Confirmer et repartir à zéro', 'Confirm and start over')
    : t('Rentrer avec le butin', 'Return with cargo');
  return panel(`
    ${rows(
      row(t('À bord', 'On board'), `<b>${n(run.cargo)}</b>`),
      row(t('Étapes franchies', 'Legs cleared'), `<b>${n(run.legs)}</b>`),
    )}
    <b class="vr-good">${loot(preview(run.cargo))}</b>
    ${tiny(
      t(
        `En cas de défaite ou de repli à la prochaine étape, il restera ${loss}.`,
        `If you lose or retreat on the next leg, you keep ${loss}.`,
      ),
    )}
    ${control(phone, 'trBank', text, { id: revision, look: armed(phone, key) ? 'vr-go vr-wide' : 'vr-wide vr-blue', disabled: waiting(phone) })}
  `);
}

function offer(phone: Phone, kit: number, blocked: boolean): string {
  const d = record(phone);
  // Shows the rank the kit will have on the leg, since `depart` adds the choice before it works
  // out the ranks. Garage level 2 and one earlier choice give 4.
  const rank = 1 + rankOf(d, kit);
  const { challenge } = kits[kit]!;
  return control(
    phone,
    'trGo',
    `
      ${kitPicture(kit)}
      <span><b>${label(kits[kit])} · ${rank}</b>
      <span class="gain">${effect(kit, rank)}</span>
      <span class="challenge">${t('Défi · ', 'Challenge · ')}${label(challenge)}</span></span>
    `,
    { id: `${d.revision}-${kit}`, look: 'tr-offer', disabled: blocked || waiting(phone) },
  );
}

function deploy(phone: Phone): string {
  const army = chosenArmy(phone);
  const reason = obstacle(phone);
  // Either reason disables all the offers, but the army buttons stay live so that the player can
  // try another army.
  const blocked = !!(reason || sorties.reason(phone, army));
  const choice = (entry: { army: number }) =>
    button('trArmy', `<b>${armyName(phone, entry.army)}</b><small>${sorties.formation(phone, entry.army)}</small>`, {
      id: entry.army,
      pressed: entry.army === army,
    });
  // `choices` depends only on the season and the legs cleared, so reopening the page cannot draw
  // other kits.
  return panel(`
    <h3>${t('Choisis un bonus pour partir', 'Pick a bonus to deploy')}</h3>
    ${tiny(
      t(
        'Le bonus bleu reste jusqu’au retour. Le défi orange dure une étape. Tes soldats reviennent au complet.',
        'Blue bonuses last until you return. Orange challenges last one leg. Your soldiers all come home.',
      ),
    )}
    ${reason && `<p class="vr-note">${reason}</p>`}
    ${phone.m.front.stars.length ? '' : go('exBook', t('Ouvrir les expéditions', 'Open expeditions'))}
    ${choices(phone.v, record(phone))
      .map((kit) => offer(phone, kit, blocked))
      .join('')}
    <div class="vr-three">${phone.m.armies.map(choice).join('')}</div>
    ${sorties.box(phone, army)}
  `);
}

function bonuses(phone: Phone): string {
  const d = record(phone);
  // Keeps places rather than kits, because ranks, pictures and effects are looked up by place.
  // Rank 0 counts as false and drops out.
  const ranked = kits.map((_, kit) => kit).filter((kit) => rankOf(d, kit));
  if (!ranked.length) return '';
  // During a leg the ranks below already include the kit chosen for it, so nothing is added as in
  // `offer`.
  const leg = live(phone)?.expedition?.trail;
  const line = (kit: number) =>
    row(
      `<span class="tr-kit">${kitPicture(kit)}<span><b>${label(kits[kit])} · ${rankOf(d, kit)}</b><br>${effect(kit, rankOf(d, kit))}</span></span>`,
      `<small>Garage ${d.garage[kit]} · ${t('Sortie', 'Run')} ${d.run?.boost[kit] ?? 0}</small>`,
    );
  return panel(`
    <h3>${t('Bonus cumulés', 'Combined bonuses')}</h3>
    ${leg ? `<p class="vr-note">${t('Défi en cours · ', 'Current challenge · ')}${label(kits[leg.index]!.challenge)}</p>` : ''}
    ${rows(...ranked.map(line))}
    ${tiny(
      t(
        `Les niveaux du garage restent acquis au retour. Les effectifs et le bouclier plafonnent à ${MOST_TROOPS}. La cadence et la charge des portes ont une vitesse maximale.`,
        `Garage levels stay after a run. Troops and shields cap at ${MOST_TROOPS}. Attack and gate charging speeds have upper limits.`,
      ),
    )}
  `);
}

/**
 * Only some numbers come from the tables. The crate per win, the fifth fight, the halving and the
 * part per crate are written into the text, so changes to `settle`, `preview` or `GUARDIAN_EVERY`
 * must be repeated here in both languages.
 */
const rules = (): string =>
  panel(`
    <h3>${t('Les portes aux coffres', 'Cargo gates')}</h3>
    ${tiny(
      t(
        `Prends les coffres ou privilégie les renforts. Chaque victoire ajoute un coffre, plus ${spelled(GUARDIAN_CRATES)} tous les cinq combats. Rentre entre deux étapes pour échanger toute la cargaison. Une défaite en laisse la moitié, arrondie vers le bas.`,
        `Collect crates or favour reinforcements. Each win adds a crate, plus ${inEnglish(GUARDIAN_CRATES)} every fifth fight. Return between legs to exchange everything. A loss leaves half, rounded down.`,
      ),
    )}
    ${tiny(
      t(
        `Chaque coffre donne une pièce. Tous les ${spelled(CRATES_FOR.core)} coffres, gagne aussi un cristal. Tous les ${spelled(CRATES_FOR.ticket)}, gagne un billet.`,
        `Every crate gives a part. Every ${inEnglish(CRATES_FOR.core)} also give a crystal. Every ${inEnglish(CRATES_FOR.ticket)} add a ticket.`,
      ),
    )}
  `);

function ranking(phone: Phone): string {
  // Renamed to `legs` because `record` is already the function that reads the phone's record. Rows
  // keep the order of `trailRank`.
  const line = ({ id, record: legs }: { id: string; record: number }) =>
    row(playerName(phone, id), `<b>${n(legs)}</b>`);
  return panel(`
    <h3>${t('Meilleure étape cette saison', 'Best leg this season')}</h3>
    ${rows(...phone.m.trailRank.map(line))}
  `);
}

function runPage(phone: Phone): string {
  const d = record(phone);
  // The cleared legs rise only when a leg is won, so during a fight this is the leg being fought,
  // not the one after it.
  const next = route(phone.v, d);
  const fight = live(phone);
  const caption = next.boss ? t('Grand gardien', 'Guardian boss') : `${t('Record', 'Best')} · ${n(d.best)}`;
  const { trGarage } = headings(phone);
  // A function, so that `fight!.army` is read only once a live leg is known to exist.
  const resume = () =>
    button('trWatch', t('Reprendre le combat', 'Resume battle'), { id: fight!.army, look: 'vr-go vr-wide' });
  // A live leg replaces both banking and the offers with the resume button, since `order` refuses
  // every trail command until the leg ends.
  return `
    ${banner(picture('fronts', next.region), title(caption, `${t('Étape ', 'Leg ')}${n(next.leg)} · ${label(FRONTS[next.region])}`))}
    ${fight ? resume() : bank(phone) + deploy(phone)}
    ${bonuses(phone)}
    ${go('trGarage', `${trGarage} · ${n(d.scrap)}${t(' pièces', ' parts')}`)}
    ${d.last ? panel(row(`<b>${t('Dernier retour', 'Last return')} · ${n(d.last.legs)}</b>`) + tiny(loot(d.last))) : ''}
    ${ranking(phone)}
    ${rules()}
  `;
}

// The garage.

function upgrade(phone: Phone, kit: number): string {
  const d = record(phone);
  const level = d.garage[kit] ?? 0;
  const price = cost(level);
  // Revision and kit are both in the key, so a first tap on one kit does not confirm another, and
  // a new revision starts afresh.
  const key = `trBuy${d.revision}-${kit}`;
  // Called only when there is a price; at the top level `cost` gives null and the button reads Max
  // instead.
  const call = () =>
    `${armed(phone, key) ? t('Confirmer', 'Confirm') : t('Améliorer', 'Upgrade')} · ${n(price)}${t(' pièces', ' parts')}`;
  // The button is off wherever `buy` or `order` would refuse: at the top level, with too few
  // parts, or during a leg.
  return panel(`
    <div class="tr-kit">
      ${kitPicture(kit)}
      <span><b>${label(kits[kit])} · ${level}/${GARAGE_LEVELS}</b><br>${label(kits[kit]!.bonus)}</span>
    </div>
    ${control(phone, 'trBuy', price === null ? t('Maximum', 'Max') : call(), {
      id: `${d.revision}-${kit}`,
      look: armed(phone, key) ? 'vr-go vr-wide' : 'vr-wide',
      disabled: price === null || price > d.scrap || !!live(phone) || waiting(phone),
      about: label(kits[kit]),
    })}
  `);
}

const garage = (phone: Phone): string => `
  ${plaque(
    picture('trail-kit', 0),
    `${title(t('Pièces disponibles', 'Parts available'), n(record(phone).scrap))}
    ${tiny(
      t(
        'Ces améliorations sont permanentes et réservées à la Percée. Chaque niveau ajoute l’effet indiqué.',
        'These permanent upgrades only apply in Breakthrough. Each level adds the listed effect.',
      ),
    )}`,
  )}
  <div class="tr-garage">${kits.map((_, kit) => upgrade(phone, kit)).join('')}</div>
`;

/** What follows a leg, for the result dialog. */
export function after(report: LaneReport): string {
  // A win leaves the run open, so the player may go on or bank; a loss has closed it. The button
  // leads to the run page in both cases.
  const next = report.won
    ? t('Continuer ou rentrer avec le butin', 'Continue or return with cargo')
    : t('Repartir en Percée', 'Try another run');
  // `settle` returns an empty loot for a win and the halved cargo for a loss, so only a loss has
  // something to list.
  const rest =
    report.won || !report.loot ? '' : `<p>${t('Récupéré · ', 'Recovered · ')}${loot(report.loot as CargoValue)}</p>`;
  return rest + button('trHome', next, { look: 'vr-go vr-wide' });
}

export const dialogs: Screens['dialogs'] = { trHome: runPage, trGarage: garage };

/** The kit of a button that was drawn for the record as it is now; null while an order is on its way. */
function current(phone: Phone, id: string): { revision: number; index: number } | null {
  // `4-2` becomes revision 4 and kit 2. The bank button's id is just `4`, so its index falls back
  // to 0. An id that is no number gives NaN, which equals no revision.
  const [revision, index = 0] = id.split('-').map(Number);
  return revision === record(phone).revision && !waiting(phone) ? { revision, index } : null;
}

export const taps: Screens['taps'] = {
  trArmy(phone, id) {
    // Stays on the phone until `trGo` puts the army into its order.
    phone.chosen.trail.army = Number(id);
  },
  trWatch(phone, id) {
    closeDialog(phone);
    track(phone, Number(id));
  },
  trGo(phone, id) {
    const choice = current(phone, id);
    if (!choice) return;
    const army = chosenArmy(phone) as 0 | 1 | 2;
    // Goes out at the first tap. The dialog then closes and the view follows the army without
    // waiting for the answer.
    ask(phone, 'trail', choice.revision, { type: 'trailGo', ...choice, army }, PATIENCE);
    closeDialog(phone);
    track(phone, army);
  },
  trBuy(phone, id) {
    const choice = current(phone, id);
    // `current` must come first: an outdated button, or one tapped while an order is pending, then
    // cannot arm the confirmation.
    if (!choice || !confirmed(phone, `trBuy${id}`)) return;
    ask(phone, 'trail', choice.revision, { type: 'trailBuy', ...choice }, PATIENCE);
  },
  trBank(phone, id) {
    const choice = current(phone, id);
    if (!choice || !confirmed(phone, `trBank${id}`)) return;
    // Names the revision alone, because spreading `choice` would also send the meaningless index
    // 0.
    ask(phone, 'trail', choice.revision, { type: 'trailBank', revision: choice.revision }, PATIENCE);
  },
};
