/*
 * Draws the astrolabe's three pages, for its stages, the constellation journal and the alignment,
 * and handles their taps. The builders read the commander's record from `phone.m`, the clock and
 * season from `phone.v`, and the stage being looked at from `phone.chosen`. The page repeats the
 * conditions of the rules to enable or disable its controls, while `order` in the rules applies
 * its own checks to a command. Choosing an alignment takes two taps: the first arms a key that
 * includes the season, the second sends the order if that key is still armed.
 */
import './panel.css';
import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import { capitalized, inEnglish, spelled } from '../../../../shared/typography.ts';
import { bounds, SHEET } from '../../art/astrolabe.ts';
import { numeral } from '../../phone/development/display.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { showSite } from '../../phone/kit/navigation.ts';
import { arm, armed, control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, crop, howTo, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { canPay, costLine } from '../../phone/kit/stocks.ts';
import { clock, label, n, t } from '../../phone/kit/text.ts';
import { type CharterId, CHARTERS, ERAS } from '../eras/tables.ts';
import { LAST, stageTitle, headings } from './panel.ts';
import { achieve, required, totals } from './rules.ts';
import {
  CONSTELLATION,
  FOCUS,
  type FocusId,
  HISTORY,
  type ObjectiveId,
  type Stage,
  STAGES,
  type TrackId,
  TRACKS,
} from './tables.ts';

/**
 * The order of the keys also selects each alignment's emblem in `choice`, so reordering the table
 * moves the pictures.
 */
const FOCUS_IDS = Object.keys(FOCUS) as FocusId[];

/**
 * Typed by `ObjectiveId`, so an objective added to the tables without a name here does not
 * compile.
 */
const OBJECTIVES: Record<ObjectiveId, readonly [fr: string, en: string]> = {
  buildings: ['Bâtiments construits', 'Buildings'],
  heroes: ['Héros recrutés', 'Recruits'],
  roads: ['Routes gagnées', 'Roads cleared'],
  stars: ['Étoiles de route', 'Road stars'],
  tech: ['Niveaux de recherche', 'Research levels'],
  districts: ['Quartiers libérés', 'Districts freed'],
  elite: ['Médailles élite', 'Elite medals'],
};

/**
 * Stages count from 0 here but from 1 in `bounds`, hence the added 1.
 */
const stagePicture = (stage: number): string => crop('observatory', bounds(stage + 1), [SHEET.width, SHEET.height]);

/** The site outside the walls, and the zoom that shows it. */
const SITE = { x: 30, y: 30 };
const SITE_ZOOM = 1.22;

/**
 * The record can be absent: `link` tests for it, whereas the pages read its fields directly.
 */
const wonder = (phone: Phone) => phone.m.astrolabe;

/**
 * Meaningful only while a job runs, which both callers make sure of; without one the end would
 * count as 0 and the result would be minus the current time.
 */
const timeLeft = (phone: Phone): string => clock((wonder(phone).job?.end ?? 0) - phone.v.time);

/** A value against its target. */
function figure(value: number, target: number): string {
  // Reaching the target is enough: 3 of 3 gets the tick, 2 of 3 does not.
  const met = value >= target;
  return `<b${met ? ' class="vr-good"' : ''}>${met ? '✓ ' : ''}${n(value)} / ${n(target)}</b>`;
}

/**
 * A running job comes first because `level` does not include the stage being built. At level 2
 * this reads stage 3 during work and 2/6 between jobs. Past the last stage it names the alignment,
 * or asks for one.
 */
function status(phone: Phone): string {
  const { job, level, focus } = wonder(phone);
  if (job) return `${t('Étape ', 'Stage ')}${level + 1} · ${timeLeft(phone)}`;
  if (level <= LAST) return `${t('Étapes terminées', 'Stages complete')} · ${level}/${STAGES.length}`;
  return focus ? label(FOCUS[focus]) : t('Choisir une orientation', 'Choose alignment');
}

/** A wide link to the feature; `make` builds a small one instead. */
export function link(phone: Phone, make?: typeof go): string {
  // Without a record there is no entry point at all, so callers can insert the result as it is.
  if (!wonder(phone)) return '';
  const { level, count } = wonder(phone);
  if (make) return make('obHome', `${stageTitle()} · ✦ ${count}`);
  // A finished astrolabe has level 6, one past the last index, so the picture stays at index 5.
  const text = caption(stagePicture(Math.min(LAST, level)), '', stageTitle(), `${status(phone)} · ✦ ${count}`);
  return button('obHome', text, { look: 'vr-launch' });
}

const journalLink = (phone: Phone): string => go('obSky', `${headings().obSky} · ${wonder(phone).count}`);

// A stage.

function stageTabs(phone: Phone, stage: number): string {
  // The tab's id is the index from 0 while its numeral counts from 1. A tab can be marked both as
  // built and as pressed.
  const tab = (_: Stage, i: number) =>
    button('obStage', numeral(i + 1), { id: i, look: i < wonder(phone).level ? 'built' : '', pressed: i === stage });
  return `<div class="vr-tabs ob-tabs">${STAGES.map(tab).join('')}</div>`;
}

function scene(phone: Phone, stage: number): string {
  const { level, job } = wonder(phone);
  // Only the stage at index `level` can be under construction; those below it are finished and
  // those above it are previews.
  const state = () => {
    if (stage < level) return t('Achevée', 'Complete');
    if (stage > level) return t('Aperçu', 'Preview');
    return job ? t('En construction', 'Building') : t('Prochaine étape', 'Next stage');
  };
  return plaque(
    stagePicture(stage),
    `<small>${state()} · ${numeral(stage + 1)}</small><b>${label(STAGES[stage])}</b><small>${label(ERAS[stage])}</small>`,
  );
}

/**
 * Shown once all stages are built. The description appears only after an alignment has been
 * chosen, since an empty `focus` has no table entry.
 */
function alignment(phone: Phone): string {
  const { focus } = wonder(phone);
  const text = focus ? `<p>${t(FOCUS[focus].frText, FOCUS[focus].enText)}</p>` : '';
  return panel(title(stageTitle(), status(phone)) + text + go('obFocus', headings().obFocus));
}

/**
 * Requires a running job, which `home` checks first; the assertion on `job` relies on it.
 */
function construction(phone: Phone, stage: number): string {
  const { job } = wonder(phone);
  const seconds = phone.m.fastTimers ? FAST_WAIT : STAGES[stage]!.seconds;
  // The bar shows the elapsed share: with 30 of 90 seconds left it stands at two thirds.
  const left = job!.end - phone.v.time;
  return panel(`
    ${row(`<b>${t('Équipe de l’astrolabe', 'Astrolabe crew')}</b>`, `<span class="vr-gold">${timeLeft(phone)}</span>`)}
    <div class="time">${meter(1 - left / seconds)}</div>
  `);
}

/**
 * Stage and era share one index, so stage 2 depends on the charter chosen for era 2. While none is
 * chosen, a link to the page of eras follows the row.
 */
function charter(phone: Phone, stage: number): string {
  const chosen = own(CHARTERS, phone.m.charters[stage] as CharterId | null);
  const line = row(
    t('Charte de l’époque', 'Era charter'),
    chosen ? `<b class="vr-good">✓ ${label(chosen)}</b>` : `<b>${t('À choisir', 'Choose one')}</b>`,
  );
  return line + (chosen ? '' : go('pgEras', t('Voir les époques et les chartes', 'View eras and charters')));
}

/**
 * Lists what a stage asks for and offers its start. The tests mirror those of `build` in the rules
 * and must change along with them, or the control would promise an order that is refused.
 */
function requirements(phone: Phone, stage: number): string {
  const { level, count } = wonder(phone);
  const { hq, records, goals, food, metal, cores, seconds } = STAGES[stage]!;
  const sums = totals(phone.m);
  const list = Object.entries(goals) as [ObjectiveId, number][];
  // Goals are counted, not required one by one: two are enough for the first four stages and three
  // for the last two.
  const met = list.filter(([id, least]) => sums[id] >= least).length;
  const least = required(stage);
  // The price shown and tested contains the shortened wait when fast timers are on.
  const cost = { food, metal, cores, hq, seconds: phone.m.fastTimers ? FAST_WAIT : seconds };
  const next = stage === level;
  // `next` keeps a later stage disabled even when its charter, goals, records and price are all
  // met.
  const able = next && !!phone.m.charters[stage] && met >= least && count >= records && canPay(phone, cost);
  // The wording depends on the order of stages alone, so the next stage keeps its start label when
  // something else is lacking.
  const text = next
    ? t('Lancer cette étape', 'Start this stage')
    : t('Termine les étapes précédentes', 'Finish earlier stages first');
  return panel(`
    ${row(t('Niveau du QG', 'HQ level'), figure(phone.m.buildings.hq, hq))}
    ${charter(phone, stage)}
    ${records ? row(t('Constellations consignées', 'Recorded constellations'), figure(count, records)) : ''}
    <h3>${t('Objectifs au choix', 'Choose your goals')} · ${met}/${least}</h3>
    ${rows(...list.map(([id, target]) => row(t(...OBJECTIVES[id]), figure(sums[id], target))))}
    ${tiny(
      t(
        `Il suffit de remplir ${least} de ces objectifs. Tes progrès antérieurs comptent.`,
        `Complete any ${least} of these goals. Previous progress counts.`,
      ),
    )}
    ${costLine(phone, cost)}
    ${control(phone, 'obBuild', text, { id: stage, disabled: !able })}
  `);
}

function home(phone: Phone): string {
  const { shown } = phone.chosen.astrolabe;
  const { level, job } = wonder(phone);
  // A negative choice follows progress: level 2 shows index 2, and level 6 is held at index 5. Any
  // other value is the tab that was tapped.
  const stage = shown < 0 ? Math.min(LAST, level) : shown;
  const underway = stage === level && !!job;
  // At level 2 with a job running, tab 2 shows the crew's progress, tab 3 its requirements with a
  // disabled control, and tab 1 neither. With all stages built, no index reaches `level`, so
  // requirements disappear and the alignment panel takes over.
  return `
    ${stageTabs(phone, stage)}
    ${scene(phone, stage)}
    ${level > LAST ? alignment(phone) : ''}
    ${underway ? construction(phone, stage) : ''}
    ${level || job ? go('obLocate', t('Voir sur la terrasse', 'View terrace')) : ''}
    ${journalLink(phone)}
    ${stage >= level && !underway ? requirements(phone, stage) : ''}
    ${panel(`
      <p>${t(
        'Cette merveille occupe sa propre terrasse, au sud de la ville. Son équipe travaille aussi hors ligne, sans prendre de parcelle ni de place dans tes files. Les six étapes se conservent entre les saisons.',
        'This wonder has its own terrace south of town. Its crew works offline without taking a plot or occupying another queue. All six stages carry over between seasons.',
      )}</p>
      <p>${t(
        'L’étape finale demande trois constellations de saisons différentes. Tu peux commencer le carnet dès maintenant. Une fois l’astrolabe achevé, choisis un bonus durable.',
        'The last stage requires constellations from three different seasons. Start the journal now. Completing the astrolabe unlocks a lasting bonus of your choice.',
      )}</p>
      ${level > LAST ? '' : go('obFocus', t('Comparer les trois bonus', 'Compare the three bonuses'))}
    `)}
  `;
}

// The journal.

function sky(phone: Phone): string {
  const { current, history, count } = wonder(phone);
  // This may exceed the number of stars drawn; five completed challenges still light just the
  // three.
  const done = achieve(wonder(phone)).length;
  // The history is kept newest first, so its first entry alone tells whether this season has its
  // constellation.
  const recorded = history[0]?.season === phone.v.season;
  const star = (_: unknown, i: number) => `<i${i < done ? ' class="on"' : ''}>✦</i>`;
  // `record` caps a value at its goal, which keeps the bar's share between 0 and 1.
  const challenge = (id: TrackId) => {
    const value = current.values[id];
    return row(label(TRACKS[id]), figure(value, TRACKS[id].goal)) + meter(value / TRACKS[id].goal);
  };
  const record = ({ season, tracks }: (typeof history)[number]) =>
    `<p><b>✦ ${t('Saison ', 'Season ')}${season}</b><br>${tracks.map((id) => label(TRACKS[id])).join(' · ')}</p>`;
  // Built only when the history has entries, so the heading never stands above an empty list.
  const archive = () =>
    panel(
      title(
        t(`${capitalized(spelled(HISTORY))} dernières inscriptions`, `Last ${inEnglish(HISTORY)} records`),
        t('Archives célestes', 'Star archive'),
      ) + history.map(record).join(''),
    );
  return `
    <section class="ob-sky">
      <small>${t('Saison ', 'Season ')}${phone.v.season} · ${clock(phone.v.left)}</small>
      <div aria-hidden="true">${Array.from({ length: CONSTELLATION }, star).join('')}</div>
      <b>${recorded ? t('Constellation consignée', 'Constellation recorded') : t('Trois défis au choix', 'Complete any three challenges')}</b>
      <small>${t('Total permanent', 'Lifetime total')} · ${count}</small>
    </section>
    ${panel(`
      ${(Object.keys(TRACKS) as TrackId[]).map(challenge).join('')}
    `)}
    ${howTo(
      t(
        'Dès trois défis réussis, la constellation est inscrite automatiquement, même sans fondations. Une seule inscription par saison. Les compteurs de défis repartent à zéro à la prochaine saison.',
        'The third completed challenge automatically records a constellation, even before construction starts. Earn one record per season. Challenge counters reset next season.',
      ),
      t(
        'Une même route normale ou élite compte une seule fois. Seules les victoires jouées comptent. Le carnet débute avec cette version.',
        'Normal and elite victories on the same road count once. Play the battle to qualify. Tracking starts with this version.',
      ),
    )}
    ${go('obHome', stageTitle())}
    ${history.length ? archive() : ''}
  `;
}

// The alignment.

function choice(phone: Phone, id: FocusId, locked: boolean): string {
  const active = wonder(phone).focus === id;
  const ready = armed(phone, focusKey(phone, id));
  const { frText, enText } = FOCUS[id];
  // The active alignment is tested before the lock, so it keeps its mark after the season's choice
  // is spent. An unlocked one offers the choice first, and the confirmation with its cancel button
  // only once armed.
  const action = () => {
    if (active) return `<b class="vr-good">✓ ${t('Orientation active', 'Active alignment')}</b>`;
    if (locked) return '';
    if (!ready) return button('obChoose', t('Choisir ', 'Choose ') + label(FOCUS[id]), { id, look: 'vr-wide' });
    return (
      control(phone, 'obConfirm', t('Confirmer pour cette saison', 'Confirm for this season'), { id }) +
      button('obCancel', t('Annuler', 'Cancel'), { look: 'vr-wide' })
    );
  };
  const emblem = picture('constellations', FOCUS_IDS.indexOf(id));
  return panel(caption(emblem, '', label(FOCUS[id]), t(frText, enText)) + inWorld(phone, `focus.${id}`) + action());
}

function focusPage(phone: Phone): string {
  const { level, tuned } = wonder(phone);
  // `tuned` is 0 before the first choice and so matches no season; a choice made in season 4 locks
  // the page until season 5.
  const chosen = tuned === phone.v.season;
  const finished = level > LAST;
  // Returns an empty string when a choice is open, and the `&&` in the template then leaves out
  // the whole note.
  const hint = () => {
    if (!finished) return t('Termine les six étapes pour choisir.', 'Complete all six stages to choose.');
    return chosen ? `${t('Prochain choix à la saison ', 'Next choice in season ')}${phone.v.season + 1}` : '';
  };
  return `
    ${hint() && `<p class="vr-note"><b>${hint()}</b></p>`}
    ${FOCUS_IDS.map((id) => choice(phone, id, !finished || chosen)).join('')}
    ${go('obHome', stageTitle())}
    ${howTo(
      t(
        'Un seul bonus reste actif, même à la saison suivante. Après un choix, attends le début d’une nouvelle saison pour changer gratuitement. Ton orientation reste privée.',
        'One bonus stays active across seasons. After choosing, wait for the next season to change it for free. Your alignment stays private.',
      ),
    )}
  `;
}

/** A choice that was begun in another season counts no more. */
const focusKey = ({ v }: Phone, id: string): string => `focus:${id}:${v.season}`;

export const dialogs: Screens['dialogs'] = {
  obHome: home,
  obSky: sky,
  obFocus: focusPage,
};

export const taps: Screens['taps'] = {
  obStage(phone, id) {
    // Ids arrive as text, while `home` compares the stage with numbers.
    phone.chosen.astrolabe.shown = Number(id);
  },
  obLocate: (phone) => showSite(phone, SITE, 'astrolabe', SITE_ZOOM),
  obBuild(phone, id) {
    // The order names the stage that was on the page. If `level` has moved on in the meantime,
    // `build` refuses it instead of starting the following stage.
    phone.send({ type: 'wonderBuild', level: Number(id) });
    // Returns the page to following progress, so a tab picked earlier does not keep it on one
    // stage.
    phone.chosen.astrolabe.shown = -1;
  },
  obChoose: (phone, id) => arm(phone, focusKey(phone, id)),
  obCancel() {},
  obConfirm(phone, id) {
    // Tested again at the tap, because the season may have turned since the page was drawn:
    // `focus:flight:4` is armed, but in season 5 the key is `focus:flight:5`. The season also
    // travels with the order, so `align` can refuse one that arrives after the change.
    if (armed(phone, focusKey(phone, id)))
      phone.send({ type: 'wonderFocus', id: id as FocusId, season: phone.v.season });
  },
};
