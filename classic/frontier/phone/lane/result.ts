/*
 * Builds the HTML of the dialog that closes a lane battle, working from one stored report.
 * laneResult picks the report by phone.resultKey and joins the sections in reading order: verdict,
 * costs and gains, then links onward. The section builders only read the report and phone and
 * return strings, and a section with nothing to show returns an empty string, so laneResult can
 * join them without checks. The order of tests matters wherever a report could match several kinds
 * of battle, as in target and next.
 */
import type { LaneReport } from '../../battles/lane/report.ts';
import { advice } from '../../battles/road/panel.ts';
import * as trail from '../../battles/trail/screens.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import * as journeys from '../../missions/journeys/screens.ts';
import { clinicCard } from '../../progression/clinic/screens.ts';
import { honorsReport } from '../../progression/prestige/screens.ts';
import { armyName } from '../kit/armies.ts';
import { coords } from '../kit/board.ts';
import { art, unspoken } from '../kit/heroes.ts';
import { icon } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { button, go, panel, row } from '../kit/markup.ts';
import type { Phone } from '../kit/phone.ts';
import { strip } from '../kit/pieces.ts';
import { prize, tickets } from '../kit/stocks.ts';
import { esc, label, lang, n, t } from '../kit/text.ts';
import { verdict } from '../kit/verdict.ts';
import { outcome } from '../news/reports.ts';
import { resultId } from './result-id.ts';
import { laneStars } from './words.ts';

/**
 * Denominator of the charged gates shown by elite: two charged gates read 2/3.
 */
const GOALS = 3;

/** The text in the phone's language, or the French one. */
const say = (text: { fr: string; en: string }) => esc((lang() === 'en' && text.en) || text.fr);

// Who against whom, and how it went.

function target({ expedition: run, titan }: LaneReport): string {
  // A trail run is tested first and a site second, so a run that carries either is not titled by
  // its stage number.
  if (run?.trail) return t('Percée', 'Breakthrough');
  if (run?.site !== undefined) return t('Libération', 'Rescue');
  if (run) return `${t('Expédition', 'Expedition')} ${run.stage}`;
  return titan ? t('Chasse au titan', 'Titan hunt') : t('Secteur', 'Sector');
}

/**
 * An expedition names the place with its own text, other battles with the coordinates of the tile.
 * Without heroes the flag icon stands in for the face.
 */
function duel(phone: Phone, report: LaneReport): string {
  const { heroes, army, expedition: run, tile } = report;
  const face = heroes[0] ? art(heroes[0], 'vr-face') : icon('flag');
  const place = run ? say(run) : coords(phone, tile);
  return `<header class="ln-duel">
    <div>${face}<span><small>${t('Ton escouade', 'Your squad')}</small><b>${armyName(phone, army)}</b></span></div>
    <i>VS</i>
    <div>${icon('flag')}<span><small>${target(report)}</small><b>${place}</b></span></div>
  </header>`;
}

/**
 * won has three values: null for a hunt that simply ended, true, and false. Test it against null
 * before using it as a truth value, or a finished hunt reads as a withdrawal.
 */
function ending(phone: Phone, report: LaneReport): string {
  const { won, expedition } = report;
  const word =
    won === null ? t('Chasse terminée', 'Hunt complete') : won ? t('Victoire', 'Victory') : t('Repli', 'Withdrawal');
  const story = say(report);
  // Whoever lost wants to know what would have helped.
  const tip = won === false ? advice(report) : '';
  // The story is dropped when it merely equals the headline, and an empty tip leaves no empty note
  // behind.
  const after = `${story === word ? '' : `<p>${story}</p>`}${tip && `<p class="vr-note"><b>${tip}</b></p>`}`;
  return verdict({ won, word, before: duel(phone, report), rating: laneStars({ expedition }), after });
}

// What it cost and brought.

function damage({ roadLog: log }: LaneReport): string {
  if (!log) return '';
  return strip(
    [log.damage, t('Dégâts infligés', 'Damage dealt')],
    [log.blocked, t('Dégâts absorbés', 'Damage absorbed')],
  );
}

function heroes({ heroes: ids, roadLog }: LaneReport): string {
  const card = (id: string) => {
    // casts stays empty without a road log or without an entry for this hero, and the card then
    // has no skill line.
    const casts = roadLog && own(roadLog.heroes, id);
    const power = casts ? `<small>${t('Pouvoir', 'Skill')} × ${n(casts.uses)}</small>` : '';
    return `<div>${unspoken(art(id, 'vr-face'))}<b>${label(own(HEROES, id))}</b>${power}</div>`;
  };
  return ids.length ? `<div class="ln-fighters">${ids.map(card).join('')}</div>` : '';
}

function casualties({ outcome: counted, losses }: LaneReport): string {
  // A counted outcome takes precedence over the plain number. Losses of 0 still get a row; only
  // undefined hides it.
  if (!counted) return losses === undefined ? '' : row(t('Pertes', 'Losses'), `<b>${n(losses)}</b>`);
  return outcome(counted);
}

function rewards({ loot }: LaneReport): string {
  const practice = Object.entries(loot.practice ?? {}).map(
    ([id, xp]) => `<span>${label(own(HEROES, id))} <b>+${n(xp)} XP</b></span>`,
  );
  // Practice XP goes in as extra pieces, one per hero, so prize decides the whole list and an
  // empty result also hides the heading.
  const gains = prize(loot, loot.tickets ? tickets(loot.tickets) : '', ...practice);
  return gains && `<div class="ln-spoils"><b>${t('Récompenses', 'Rewards')}</b>${gains}</div>`;
}

function elite({ expedition: run }: LaneReport): string {
  // Trail runs are left out even when their road is marked elite.
  if (!run?.road?.elite || run.trail) return '';
  const { charged, hits } = run.road;
  const trophy = run.trophy === undefined ? '' : go('exTrophies', t('Nouveau trophée de ville', 'New city trophy'));
  return `${row(t('Portes chargées', 'Charged gates'), `<b>${charged}/${GOALS}</b>`)}
    ${row(t('Obstacles heurtés', 'Obstacles hit'), `<b>${hits}</b>`)}
    ${trophy}${go('exSelect', t('Revoir la route élite', 'Review elite route'), run.stage)}`;
}

function training({ training: gains }: LaneReport): string {
  // Gains of 40 and 25 XP give one link with +65 XP; a sum of 0 gives no link.
  const xp = gains.reduce((sum, gain) => sum + gain.xp, 0);
  return xp ? go('vtHome', `${t('Expérience des régiments', 'Regiment experience')} +${n(xp)} XP`) : '';
}

// Where to go from here.

function next(phone: Phone, report: LaneReport): string {
  const { expedition: run, won, titan, tile } = report;
  if (run?.trail) return trail.after(report);
  // The id falls back with ?? so that a site or tile numbered 0 keeps its id.
  const link = (action: string, text: string, id?: number) =>
    button(action, text, { id: id ?? '', look: 'vr-go vr-wide' });
  // Comparing with undefined lets site 0 count as a rescue. This must precede the general
  // expedition case, which would otherwise take every run.
  if (run?.site !== undefined) {
    const text = won ? t('Rénover le quartier', 'Restore district') : t('Revoir la mission', 'Review mission');
    return link('ouSelect', text, run.site);
  }
  if (run) {
    const onwards = t('Continuer les expéditions', 'Continue expeditions');
    return link('exBook', won ? onwards : t('Retour aux expéditions', 'Back to expeditions'));
  }
  if (titan) return link('msTitan', t('Suivre la chasse', 'Follow hunt'));
  return link('showBase', t('Retour au secteur', 'Return to sector'), tile);
}

function road({ roadLog: log }: LaneReport): string {
  if (!log) return '';
  const name = t('Mes portes et mes pouvoirs', 'My gates and powers');
  // The roadDetail tap opens the rrDetail dialog, which finds its report through the same
  // resultKey.
  return go('roadDetail', `${name} · ${n(log.damage)} ${t('dégâts', 'damage')}`);
}

/** The `laneResult` dialog, for the report that `resultKey` names. */
export function laneResult(phone: Phone): string {
  const report = phone.m.laneReports.find((entry) => resultId(entry) === phone.resultKey);
  // When no report matches the key, the dialog offers the list of reports instead.
  if (!report) return go('reports', t('Rapports de combat', 'Battle reports'));
  return `${ending(phone, report)}
    ${panel(damage(report) + heroes(report) + casualties(report) + rewards(report) + elite(report))}
    ${honorsReport(report.marks, report.pairs, report.cooperation)}
    ${training(report)}
    ${next(phone, report)}
    ${road(report)}
    ${journeys.afterBattle(phone, report.heroes)}
    ${clinicCard(phone)}
    ${go('pgArmy', t('Renforcer mes troupes', 'Improve troops'))}
    ${go('heroes', t('Préparer mes héros', 'Prepare heroes'))}`;
}
