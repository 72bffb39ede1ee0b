/*
 * Draws the dialog in which an army, a number of soldiers and a mission are confirmed before they
 * leave. The choices live in `phone.chosen.war` and the target in `phone.tile`; the functions here
 * only read them, together with the snapshot, and return markup. Missions fall into two kinds:
 * those with an entry in `missionNames` concern a headquarters and take their figures from
 * `deploymentInfo`, while gathering and attacking concern the sector and are estimated here. One
 * check at the end decides whether the order can be given.
 */
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import * as garrison from '../../battles/garrison/panel.ts';
import { HARVEST } from '../../battles/march/tables.ts';
import type { ArmySummary, PublicCommander } from '../../engine/snapshots.ts';
import { TILES } from '../../ground/vocabulary.ts';
import * as prestige from '../../progression/prestige/screens.ts';
import { unitSummary } from '../../progression/specialists/rules.ts';
import * as passages from '../../territory/passages/screens.ts';
import { synergy } from '../heroes/synergy.ts';
import { armyName, teamStatus } from '../kit/armies.ts';
import { baseAt, canJoin, coords, withdrawn } from '../kit/board.ts';
import { art } from '../kit/heroes.ts';
import { own } from '../kit/lookups.ts';
import { button, go, meter, panel, row, tiny } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { numeric } from '../kit/stocks.ts';
import { missionNames } from '../kit/tables.ts';
import { esc, label, lang, n, t } from '../kit/text.ts';
import { cargoRate, chapterHaul } from './mission.ts';
import { deploymentInfo } from './rallies.ts';

/**
 * The selection is used as an index here but compared with `entry.army` in the choice below, so an
 * army's number must equal its position in `phone.m.armies`.
 */
const army = (phone: Phone) => phone.m.armies[phone.chosen.war.selection]!;
const sector = (phone: Phone) => phone.v.tiles[phone.tile];
/**
 * Undefined when no rally in the snapshot has the chosen id, so a rally that is gone reaches
 * `canJoin` as undefined.
 */
const rally = (phone: Phone) => phone.v.rallies.find(({ id }) => id === phone.chosen.war.rallyId);
/** A march on a headquarters; the others are for the sector itself. */
const special = (phone: Phone) => own(missionNames, phone.chosen.war.mission);

/** The mission may go to the sector at all. */
function allowed(phone: Phone): boolean {
  // Joining depends on the rally and not on a list of tiles, so it is settled before the table.
  // Starting a rally shares its targets with the siege but also needs an alliance. Any further
  // mission needs its entry in `places`, or the lookup below finds no list.
  const { mission } = phone.chosen.war;
  const { targets, gatherTargets, siegeTargets, reinforceTargets, alliance } = phone.m;
  if (mission === 'joinRally') return canJoin(phone, rally(phone));
  if (mission === 'rally' && !alliance) return false;
  const places = {
    attack: targets,
    gather: gatherTargets,
    siege: siegeTargets,
    rally: siegeTargets,
    reinforce: reinforceTargets,
  };
  return places[mission].includes(phone.tile);
}

/**
 * Headquarters missions show the mission and the owner's name, the others the kind of the sector.
 */
function heading(phone: Phone, target: PublicCommander | undefined): string {
  const names = special(phone);
  const kind = label(own(TILES, sector(phone)?.kind));
  const text = names ? `${t(...names)} · ${esc(target?.name)}` : kind;
  return `<div class="wa-target"><b class="vr-level big">${coords(phone, phone.tile)}</b><h2>${text}</h2></div>`;
}

/**
 * Armies that cannot leave stay in the list, disabled, so their status can still be read.
 */
function armyChoice(phone: Phone, entry: ArmySummary): string {
  const { selection } = phone.chosen.war;
  const chosen = entry.army === selection;
  const label = `<span class="vr-faces">${entry.squad.map((hero) => art(hero)).join('')}</span>
    <span class="vr-flex"><b>${armyName(phone, entry.army)}</b><small>${teamStatus(phone, entry)}</small></span>`;
  const off = entry.blocked || !entry.squad.length;
  return button('pickArmy', label, { id: entry.army, look: 'vr-choice wa-army', disabled: off, pressed: chosen });
}

/**
 * The shares are strings because they serve as button ids; `troops` turns them into numbers. The
 * list is a function so that `t` is asked at each drawing.
 */
const shares = (): [share: string, text: string][] => [
  ['0.33', t('Tiers', 'Third')],
  ['0.5', t('Moitié', 'Half')],
  ['1', t('Tous', 'All')],
];

function chapterLine(phone: Phone, max: number): string {
  // The goal concerns gathering alone. Its button appears only when it would raise the amount and
  // enough soldiers are there: with a need of 13, at 10 chosen of 60, but neither at 13 chosen nor
  // with 12 available.
  const { mission, amount } = phone.chosen.war;
  const haul = mission === 'gather' ? chapterHaul(phone) : null;
  if (!haul) return '';
  const goal = `${t('Objectif du chapitre', 'Chapter goal')} · ${n(haul.remaining)} ${t('à rapporter', 'still needed')}`;
  const control = `${t('Envoyer', 'Select')} ${n(haul.need)} ${t('soldats pour cet objectif', 'troops for this goal')}`;
  return `<p>${goal} · ≈ ${n(haul.expected)} ${t('prévus', 'expected')}</p>${
    amount < haul.need && haul.need <= max ? button('chapterCount', control, { look: 'vr-wide' }) : ''
  }`;
}

function troops(phone: Phone, max: number): string {
  const { amount, selection } = phone.chosen.war;
  // Keeps the slider's upper end from falling below its lower end when fewer than `MIN_TROOPS` are
  // available.
  const top = Math.max(MIN_TROOPS, max);
  // The filled part is measured from the minimum, not from zero: with a minimum of 5, 15 of 25 is
  // 10 / 20, or 50 %. The divisor of at least 1 avoids 0 / 0 when both ends meet.
  const filled = ((amount - MIN_TROOPS) / Math.max(1, top - MIN_TROOPS)) * 100;
  const buttons = shares().map(([share, text]) => {
    // A share is rounded down but never below the minimum: a third of 60 is 19, from 19.8. With
    // few soldiers several shares can come to the same amount, and then all of them look pressed.
    const on = amount === Math.max(MIN_TROOPS, Math.floor(max * Number(share)));
    return button('share', text, { id: share, pressed: on });
  });
  // The amount can exceed what is available, for instance when soldiers have gone since it was
  // chosen; the remainder then reads 0 rather than a negative number.
  return panel(`
    ${row(
      `<b>${t('Soldats à envoyer', 'Troops to send')}</b>`,
      `<span class="wa-amount"><b>${n(amount)}</b> / ${n(max)}</span>`,
    )}
    <input type="range" data-count min="${MIN_TROOPS}" max="${top}" value="${amount}" style="--filled:${filled}%"
      aria-label="${t('Nombre de soldats', 'Troop count')}">
    <div class="vr-tabs">${buttons.join('')}</div>
    ${chapterLine(phone, max)}
    ${prestige.forecast(phone, selection, amount)}
    ${garrison.forecast(phone, selection)}
    ${tiny(`${n(Math.max(0, max - amount))} ${t('soldats resteront disponibles.', 'troops will remain available.')}`)}
  `);
}

function gathering(phone: Phone): string {
  const { amount } = phone.chosen.war;
  // Any sector that is not a farm is shown as yielding metal. The load is rounded down: 11
  // soldiers at 0.5 bring 5.
  const food = sector(phone)?.kind === 'farm';
  return `
    <p>${t(`Récolte de ${HARVEST} s puis retour à la base.`, `Gather for ${HARVEST} s, then return to base.`)}</p>
    ${numeric(food ? 'food' : 'metal', Math.floor(cargoRate(phone) * amount))}
  `;
}

function assault(phone: Phone, max: number): string {
  const { amount } = phone.chosen.war;
  const { support } = phone.m;
  // The army's power is scaled by the part of the force that goes, with support counted on both
  // sides. At power 900, sending 10 of 40 with a support of 5 gives 900 × 15 / 45 = 300.
  const force = Math.round((army(phone).power * (amount + support)) / Math.max(1, max + support));
  const defense = sector(phone)?.power ?? 0;
  // Both bars share one scale, so the stronger side fills its bar: 300 against 600 gives a half
  // and a whole. The 1 avoids dividing by zero when both are 0.
  const most = Math.max(1, force, defense);
  return `
    ${row(t('Force envoyée estimée', 'Estimated deployed power'), `<b>${n(force)}</b>`)}
    ${meter(force / most)}
    ${row(t('Défense du secteur', 'Sector defense'), `<b>${n(defense)}</b>`)}
    <div class="time">${meter(defense / most)}</div>
    ${tiny(
      t(
        'Tu peux commander cet assaut ou laisser l’escouade combattre pendant tes autres opérations.',
        'Lead the assault or let this squad fight while you manage other operations.',
      ),
    )}
  `;
}

function outlook(phone: Phone, target: PublicCommander | undefined, max: number): string {
  const { mission } = phone.chosen.war;
  const look = (figures: string) => `<section class="vr-panel wa-outlook">${figures}</section>`;
  // Sector missions are settled here. The rest need the target, the army and perhaps a rally, and
  // `deploymentInfo` returns their figures and their explanation separately, for two panels.
  if (!special(phone)) return look(mission === 'gather' ? gathering(phone) : assault(phone, max));
  const [figures, words] = deploymentInfo(phone, target, army(phone), rally(phone));
  return look(figures) + panel(words);
}

function orderName(phone: Phone): string {
  const { mission } = phone.chosen.war;
  const names = special(phone);
  if (names) return t(...names);
  return mission === 'gather' ? t('Partir récolter', 'Start gathering') : t('Conquérir le secteur', 'Capture sector');
}

/** The `deploy` dialog. */
export function deployment(phone: Phone): string {
  // The amount is not part of `valid`: too many soldiers disable the order without the red note,
  // which speaks of the army, the minimum and the target.
  const { amount, selection } = phone.chosen.war;
  const max = phone.m.available;
  const team = army(phone);
  const target = baseAt(phone, phone.tile);
  // `withdrawn` is asked only for sector missions. Its text does double duty, closing the order
  // and replacing the general note with the actual reason.
  const closed = special(phone) ? '' : withdrawn(phone, phone.tile);
  const valid = allowed(phone) && !closed && !team.blocked && team.squad.length > 0 && max >= MIN_TROOPS;
  return `
    ${heading(phone, target)}
    ${passages.hint(phone, phone.tile, true)}
    <div class="vr-stack">${phone.m.armies.map((entry) => armyChoice(phone, entry)).join('')}</div>
    ${troops(phone, max)}
    ${outlook(phone, target, max)}
    ${
      valid
        ? ''
        : `<p class="vr-note danger">${
            closed ||
            t(
              'Il faut une armée libre, cinq soldats et une cible accessible.',
              'You need a free squad, five troops and an available target.',
            )
          }</p>`
    }
    <div class="vr-sticky">${control(phone, 'dispatch', orderName(phone), { disabled: !valid || amount > max })}</div>
    ${button('editTeam', t('Modifier les formations', 'Edit formations'), { id: selection, look: 'vr-wide' })}
    ${team ? synergy(team.squad) : ''}
    ${tiny(unitSummary(phone.m, selection, amount, lang()))}
    ${go('pgArmy', t('Doctrine et spécialités', 'Doctrine and specialties'))}
  `;
}
