/*
 * Renders two dialogs: the reports, which open with the away summary and go on with one card per
 * message, and the archive of recorded sieges. A message is either a lane result, recognised by
 * its `key` field, or a plain letter, and that difference decides its picture, its place and its
 * buttons. The away summary comes from a save, so its entries are checked one at a time and bad
 * ones dropped. Text that may hold player names is escaped before it enters the markup.
 */
import { icons as mapIcons } from '../../art/world-map/cells.ts';
import { cityLabel } from '../../art/town/tables.ts';
import { DAY, MAX_ABSENCE } from '../../ground/lookups.ts';
import { BUILDINGS, TECH } from '../../ground/vocabulary.ts';
import type { CasualtyOutcome } from '../../progression/clinic/rules.ts';
import { coords } from '../kit/board.ts';
import { art } from '../kit/heroes.ts';
import { icon } from '../kit/icons.ts';
import { own } from '../kit/lookups.ts';
import { button, go, panel, row, shortcuts, tiny, title } from '../kit/markup.ts';
import type { Phone, Resource } from '../kit/phone.ts';
import { picture, strip } from '../kit/pieces.ts';
import { resourceName } from '../kit/stocks.ts';
import { clock, esc, label, lang, levelName, moment, n, t, told } from '../kit/text.ts';
import { resultId } from '../lane/result-id.ts';
import { siegeDebrief } from '../siege-film/report.ts';
import { away, messages } from './activity.ts';
import type { AwaySummary, Message } from './activity.ts';

type Task = keyof AwaySummary['tasks'];

/** What the absence finished, and the dialog that shows it. */
const TASKS: [task: Task, dialog: string, fr: string, en: string][] = [
  ['trained', 'army', 'Nouvelles recrues', 'New recruits'],
  ['healed', 'pgClinic', 'Soldats rétablis', 'Recovered troops'],
  ['drills', 'pgArmy', 'Exercices spécialisés', 'Specialist drills'],
  ['made', 'fxHome', 'Objets fabriqués', 'Items crafted'],
  ['forge', 'pgForge', 'Forge', 'Forge'],
  ['site', 'ouHome', 'Quartier restauré', 'District restored'],
  ['prestige', 'prRanks', 'Prestige', 'Prestige'],
  ['landmark', 'obHome', 'Astrolabe', 'Astrolabe'],
];
/** When the seat came back. */
const returned = (time: number): string =>
  moment(time, {
    month: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

/** Survivors, wounded and dead as one strip. */
export function outcome(losses: CasualtyOutcome | undefined): string {
  // Letters without casualties pass `undefined` and get no strip.
  if (!losses) return '';
  const { survived, wounded, dead } = losses;
  return strip([survived, t('Indemnes', 'Safe')], [wounded, t('Blessés', 'Wounded')], [dead, t('Morts', 'Lost')]);
}

// The absence.

function gains(away: AwaySummary): string {
  // Food and metal are shown even at zero, cores only when they changed: 120, -8 and 0 read "+120
  // Food · -8 Metal".
  const shown = (['food', 'metal', 'cores'] as const).filter((key) => key !== 'cores' || away.cores);
  // Only the plus is added by hand; a negative number brings its own sign.
  const gain = (key: Resource & keyof AwaySummary) => `${away[key] > 0 ? '+' : ''}${n(away[key])} ${resourceName(key)}`;
  return shown.map(gain).join(' · ');
}

/** Buildings that rose. Summaries come from saves, so an entry may be anything. */
function raisedBuildings({ buildings }: AwaySummary): string[] {
  // `slice` caps the list at the number of known buildings, so an overlong save cannot flood the
  // panel. Returning an empty array from `flatMap` drops the entry.
  return buildings.slice(0, Object.keys(BUILDINGS).length).flatMap((entry: unknown) => {
    // Anything but an array leaves `id` undefined, which the next check rejects.
    const [id, level] = Array.isArray(entry) ? (entry as unknown[]) : [];
    // `Object.hasOwn` keeps out inherited names such as `constructor`, which a plain lookup would
    // find.
    if (typeof id !== 'string' || !Object.hasOwn(BUILDINGS, id)) return [];
    // A level that is not a number becomes 0 instead of `NaN`.
    return go('building', `${cityLabel(id, lang())} · ${levelName(Number(level) || 0)}`, id);
  });
}

function finishedWork(away: AwaySummary): string {
  const study = own(TECH, away.study);
  const links = raisedBuildings(away);
  if (study) links.push(go('science', `${t('Recherche', 'Research')} · ${label(study)}`));
  for (const [task, dialog, fr, en] of TASKS) {
    // Typed as unknown because the save may hold anything. `true` gives a link without a number, a
    // positive finite number gives one with it, and the rest is skipped: 12 recruits read "New
    // recruits · 12", while the string '3' shows nothing.
    const done: unknown = away.tasks?.[task];
    if (done === true) links.push(go(dialog, t(fr, en)));
    else if (Number.isFinite(done) && Number(done) > 0) links.push(go(dialog, `${t(fr, en)} · ${n(Number(done))}`));
  }
  return links.length ? `<h3>${t('Travaux terminés', 'Completed work')}</h3>${shortcuts(links.join(''))}` : '';
}

export function awayReport(phone: Phone): string {
  const { awayExpanded } = phone.chosen.news;
  // No usable summary means no panel at all, which lets `reports` fall back to its empty notice.
  const awayText = away(phone);
  if (!awayText) return '';
  const open = awayExpanded;
  const when = [
    returned(awayText.at),
    `${t('Durée ', 'Duration ')}${clock(awayText.seconds)}`,
    ...(awayText.capped ? [t(`Limite de ${MAX_ABSENCE / DAY} jours`, `${MAX_ABSENCE / DAY}-day cap`)] : []),
  ].join(' · ');
  // A function, so the list of finished work is only built when the panel is unfolded.
  const details = () =>
    tiny(
      t(
        'Variation nette après les dépenses automatiques. Les combats ont attendu ton retour.',
        'Net change after automatic spending. Battles paused while you were away.',
      ),
    ) + finishedWork(awayText);
  // The button only names the action `awayToggle`; its handler flips `awayExpanded`, which is read
  // again on the next render.
  return panel(`
    ${button('awayToggle', row(`<b>${t('Pendant ton absence', 'While away')}</b>`, `<b>${open ? '−' : '+'}</b>`), { look: 'vr-wide nw-fold', expanded: open })}
    ${tiny(when)}
    <p><b>${gains(awayText)}</b></p>
    ${open ? details() : ''}
  `);
}

// Reports and recordings.

/** Cell of the war's works that shows a siege. */
const SIEGE = 4;

/** What a letter is about, by its French text; the first that fits gives it its picture. */
const SUBJECTS: [words: RegExp, icon: string][] = [
  [/^(brèche|défense)/i, 'alliance'],
  [/titan/i, 'tarrowen'],
  [/^fouilles/i, 'cores'],
  [/^coupe/i, 'rank'],
  [/^passages/i, 'season'],
  [/renfort|garnison|soldat|recrue/i, 'troops'],
  [/offre|ambassade|trêve|alli/i, 'alliance'],
  [/colosse|varrow|tarrowen/i, 'tarrowen'],
  [/guerre|siège|attaque|assaut|défaite|secteur/i, 'flag'],
  [/victoire|rang|palier/i, 'rank'],
  [/convoi|transport|camion|récolte|vivres|métal/i, 'food'],
  [/héros|billet/i, 'heroes'],
  [/chantier|bâtiment|niveau/i, 'buildings'],
];
/**
 * The first match wins, so the order of `SUBJECTS` matters: a French text that starts with
 * "Défense" and mentions a titan gets the alliance icon. The patterns have no `g` flag, so `test`
 * keeps no position between calls.
 */
const subject = (text: string): string => SUBJECTS.find(([words]) => words.test(text))?.[1] ?? 'mail';

/** Where it happened: the front, the hunter's face, the sector; a siege, or a letter. */
function scene(phone: Phone, message: Message): string {
  // Null for a letter, which makes the three lane cases below fall through to the last line.
  const lane = 'key' in message ? message : null;
  if (lane?.expedition) return picture('fronts', lane.expedition.region);
  // A titan fight without heroes still needs a face, hence the fixed fallback.
  if (lane?.titan) return art(lane.heroes[0] ?? 'nova');
  // The tile may be absent from the current view; then the picture depends on the outcome or the
  // text.
  const kind = lane && phone.v.tiles[lane.tile]?.kind;
  if (kind) return picture('world', mapIcons[kind]);
  return message.outcome ? picture('war-works', SIEGE) : icon(subject(message.fr));
}

function reportCard(phone: Phone, message: Message): string {
  const lane = 'key' in message ? message : null;
  const replayId = 'replayId' in message ? message.replayId : undefined;
  // A message can name a replay that is no longer in the list, so the button appears only when the
  // recording is found.
  const recorded = !!replayId && phone.m.replays.some(({ id }) => id === replayId);
  const text = esc(told(message));
  // Times are in seconds and part minutes are cut off: 150 seconds read "2 min".
  const minutes = Math.floor((phone.v.time - message.at) / 60);
  const place = lane && phone.v.tiles[lane.tile] ? `${coords(phone, lane.tile)} · ` : '';
  // Given to both buttons as `about`, because their visible labels are the same on every card.
  const about = `${text} · ${place}${minutes} min`;
  // Compared strictly, so a result with `won` undefined gets neither class, just like a letter.
  const end = lane?.won === true ? ' won' : lane?.won === false ? ' lost' : '';
  return `<section class="vr-panel nw-report${end}">
    <div class="vr-caption">
      ${scene(phone, message)}
      <div>
        ${tiny(`${t('Il y a ', 'Elapsed ')}${clock(phone.v.time - message.at)}`)}
        <p>${text}</p>
      </div>
    </div>
    ${outcome(message.outcome)}
    ${lane ? button('laneResult', t('Voir le bilan', 'View results'), { id: resultId(lane), look: 'vr-wide', about }) : ''}
    ${recorded ? button('replay', `▶ ${t('Revoir le combat', 'Watch replay')}`, { id: replayId, look: 'vr-blue vr-wide', about }) : ''}
  </section>`;
}

export function reports(phone: Phone): string {
  const list =
    awayReport(phone) +
    messages(phone)
      .map((message) => reportCard(phone, message))
      .join('');
  const none = () =>
    `<div class="vr-empty">${icon('mail')}${t('Aucun rapport pour le moment.', 'No reports yet.')}</div>`;
  // Relies on the empty string being falsy: with no summary and no messages the list is '' and the
  // notice takes its place.
  return list || none();
}

function replayCard(phone: Phone, record: Phone['m']['replays'][number]): string {
  const { id, at, duration, attacker, defender, won } = record;
  const names = `${esc(attacker)} → ${esc(defender)}`;
  // Unlike a report, the card names the winner, taken from whichever side `won` points to: the
  // attacker when true, otherwise the defender.
  return panel(`
    ${title(`${clock(phone.v.time - at)} · ${clock(duration)}`, names)}
    <p>${esc(won ? attacker : defender)} · ${t('Victoire', 'Victory')}</p>
    ${outcome(record.outcome)}
    ${siegeDebrief(record, true)}
    ${button('replay', `▶ ${t('Revoir', 'Replay')}`, { id, look: 'vr-blue vr-wide', about: `${names} · ${clock(duration)}` })}
  `);
}

const worldSieges = (): string =>
  panel(`
    <p>${t('Les sièges de tes terres se revoient dans le monde.', 'Sieges of your lands are replayed in the world.')}</p>
    ${button('dominion', t('Batailles', 'Battles'), { id: 'battles', look: 'vr-wide' })}
  `);

export function archive(phone: Phone): string {
  const none = t(
    'Tes derniers sièges apparaîtront ici après le combat.',
    'Your latest sieges will appear here after battle.',
  );
  // Joining no cards gives '', so the notice shows only when there are no replays. The button to
  // the world's battles belongs to that case and needs `phone.embedded` too.
  return (
    phone.m.replays.map((record) => replayCard(phone, record)).join('') ||
    `<div class="vr-empty">${icon('troops')}${none}</div>${phone.embedded ? worldSieges() : ''}`
  );
}
