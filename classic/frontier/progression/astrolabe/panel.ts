import './panel.css';
import type { AstrolabeContext, PanelExtension } from '../../phone/kit/context.ts';
import { own } from '../../phone/kit/display.ts';
import { caption, crop, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { numeral } from '../../phone/development/display.ts';
import { CHARTERS, type CharterId, ERAS } from '../eras/tables.ts';
import { bounds, SHEET } from '../../art/astrolabe.ts';
import { achieve, required, totals } from './rules.ts';
import {
  CONSTELLATION,
  FOCUS,
  type FocusId,
  type ObjectiveId,
  type Stage,
  STAGES,
  TRACKS,
  type TrackId,
} from './tables.ts';

export interface ObservatoryPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
}

const LAST = STAGES.length - 1;
const FOCUS_IDS = Object.keys(FOCUS) as FocusId[];

const OBJECTIVES: Record<ObjectiveId, readonly [fr: string, en: string]> = {
  buildings: ['Bâtiments construits', 'Buildings'],
  heroes: ['Héros recrutés', 'Recruits'],
  roads: ['Routes gagnées', 'Roads cleared'],
  stars: ['Étoiles de route', 'Road stars'],
  tech: ['Niveaux de recherche', 'Research levels'],
  districts: ['Quartiers libérés', 'Districts freed'],
  elite: ['Médailles élite', 'Elite medals'],
};

const stagePicture = (stage: number): string => crop('observatory', bounds(stage + 1), [SHEET.width, SHEET.height]);

/** The astrolabe: its six stages, the season's constellation, and the bonus of the finished wonder. */
export function observatoryPhone(ui: AstrolabeContext): ObservatoryPanel {
  const { t } = ui;
  /** The stage on the page; −1 follows the next one. */
  let shown = -1;
  /** The alignment that waits for a second tap, and the season of the first one. */
  let pending: { id: string; season: number } = { id: '', season: 0 };

  const wonder = () => ui.m.astrolabe;
  const title = (): string => ui.label(STAGES[LAST]);
  const headings = () => ({
    obHome: title(),
    obSky: t('Carnet des constellations', 'Constellation journal'),
    obFocus: t('Orientation de l’astrolabe', 'Astrolabe alignment'),
  });

  const timeLeft = (): string => ui.clock((wonder().job?.end ?? 0) - ui.v.time);

  /** A value against its target. */
  function figure(value: number, target: number): string {
    const met = value >= target;
    return `<b${met ? ' class="vr-good"' : ''}>${met ? '✓ ' : ''}${ui.n(value)} / ${ui.n(target)}</b>`;
  }

  function status(): string {
    const { job, level, focus } = wonder();
    if (job) return `${t('Étape ', 'Stage ')}${level + 1} · ${timeLeft()}`;
    if (level <= LAST) return `${t('Étapes terminées', 'Stages complete')} · ${level}/${STAGES.length}`;
    return focus ? ui.label(FOCUS[focus]) : t('Choisir une orientation', 'Choose alignment');
  }

  function link(): string {
    if (!wonder()) return '';
    const { level, count } = wonder();
    const text = caption(stagePicture(Math.min(LAST, level)), '', title(), `${status()} · ✦ ${count}`);
    return ui.button('obHome', text, 'vr-launch');
  }

  const journalLink = (): string => ui.go('obSky', `${headings().obSky} · ${wonder().count}`);

  // A stage.

  function stageTabs(stage: number): string {
    const tab = (_: Stage, i: number) =>
      ui.button(
        'obStage',
        numeral(i + 1),
        i < wonder().level ? 'built' : '',
        false,
        i,
        `aria-pressed="${i === stage}"`,
      );
    return `<div class="vr-tabs ob-tabs">${STAGES.map(tab).join('')}</div>`;
  }

  function scene(stage: number): string {
    const { level, job } = wonder();
    const state = () => {
      if (stage < level) return t('Achevée', 'Complete');
      if (stage > level) return t('Aperçu', 'Preview');
      return job ? t('En construction', 'Building') : t('Prochaine étape', 'Next stage');
    };
    return plaque(
      stagePicture(stage),
      `<small>${state()} · ${numeral(stage + 1)}</small><b>${ui.label(STAGES[stage])}</b><small>${ui.label(ERAS[stage])}</small>`,
    );
  }

  function alignment(): string {
    const { focus } = wonder();
    const text = focus ? `<p>${t(FOCUS[focus].frText, FOCUS[focus].enText)}</p>` : '';
    return ui.panel(ui.title(title(), status()) + text + ui.go('obFocus', headings().obFocus));
  }

  function construction(stage: number): string {
    const { job } = wonder();
    const seconds = ui.m.fastTimers ? 2 : STAGES[stage].seconds;
    const left = job!.end - ui.v.time;
    return ui.panel(`
      ${ui.row(`<b>${t('Équipe de l’astrolabe', 'Astrolabe crew')}</b>`, `<span class="vr-gold">${timeLeft()}</span>`)}
      <div class="time">${ui.meter(1 - left / seconds)}</div>
    `);
  }

  function charter(stage: number): string {
    const chosen = own(CHARTERS, ui.m.charters[stage] as CharterId | null);
    const line = ui.row(
      t('Charte de l’époque', 'Era charter'),
      chosen ? `<b class="vr-good">✓ ${ui.label(chosen)}</b>` : `<b>${t('À choisir', 'Choose one')}</b>`,
    );
    return line + (chosen ? '' : ui.go('pgEras', t('Voir les époques et les chartes', 'View eras and charters')));
  }

  function requirements(stage: number): string {
    const { level, count } = wonder();
    const { hq, records, goals, food, metal, cores, seconds } = STAGES[stage];
    const sums = totals(ui.m);
    const list = Object.entries(goals) as [ObjectiveId, number][];
    const met = list.filter(([id, least]) => sums[id] >= least).length;
    const least = required(stage);
    const cost = { food, metal, cores, hq, seconds: ui.m.fastTimers ? 2 : seconds };
    const next = stage === level;
    const able = next && !!ui.m.charters[stage] && met >= least && count >= records && ui.can(cost);
    const text = next
      ? t('Lancer cette étape', 'Start this stage')
      : t('Termine les étapes précédentes', 'Finish earlier stages first');
    return ui.panel(`
      ${ui.row(t('Niveau du QG', 'HQ level'), figure(ui.m.buildings.hq, hq))}
      ${charter(stage)}
      ${records ? ui.row(t('Constellations consignées', 'Recorded constellations'), figure(count, records)) : ''}
      <h3>${t('Objectifs au choix', 'Choose your goals')} · ${met}/${least}</h3>
      ${rows(...list.map(([id, target]) => ui.row(t(...OBJECTIVES[id]), figure(sums[id], target))))}
      ${ui.tiny(
        t(
          `Il suffit de remplir ${least} de ces objectifs. Tes progrès antérieurs comptent.`,
          `Complete any ${least} of these goals. Previous progress counts.`,
        ),
      )}
      ${ui.cost(cost)}
      ${ui.control('obBuild', text, !able, stage)}
    `);
  }

  function home(): string {
    const { level, job } = wonder();
    const stage = shown < 0 ? Math.min(LAST, level) : shown;
    const underway = stage === level && !!job;
    return `
      ${stageTabs(stage)}
      ${scene(stage)}
      ${level > LAST ? alignment() : ''}
      ${underway ? construction(stage) : ''}
      ${level || job ? ui.go('obLocate', t('Voir sur la terrasse', 'View terrace')) : ''}
      ${journalLink()}
      ${stage >= level && !underway ? requirements(stage) : ''}
      ${ui.panel(`
        <p>${t(
          'Cette merveille occupe sa propre terrasse, au sud de la ville. Son équipe travaille aussi hors ligne, sans prendre de parcelle ni de place dans tes files. Les six étapes se conservent entre les saisons.',
          'This wonder has its own terrace south of town. Its crew works offline without taking a plot or occupying another queue. All six stages carry over between seasons.',
        )}</p>
        <p>${t(
          'L’étape finale demande trois constellations de saisons différentes. Tu peux commencer le carnet dès maintenant. Une fois l’astrolabe achevé, choisis un bonus durable.',
          'The last stage requires constellations from three different seasons. Start the journal now. Completing the astrolabe unlocks a lasting bonus of your choice.',
        )}</p>
        ${level > LAST ? '' : ui.go('obFocus', t('Comparer les trois bonus', 'Compare the three bonuses'))}
      `)}
    `;
  }

  // The journal.

  function sky(): string {
    const { current, history, count } = wonder();
    const done = achieve(wonder()).length;
    const recorded = history[0]?.season === ui.v.season;
    const star = (_: unknown, i: number) => `<i${i < done ? ' class="on"' : ''}>✦</i>`;
    const challenge = (id: TrackId) => {
      const value = current.values[id];
      return ui.row(ui.label(TRACKS[id]), figure(value, TRACKS[id].goal)) + ui.meter(value / TRACKS[id].goal);
    };
    const record = ({ season, tracks }: (typeof history)[number]) =>
      `<p><b>✦ ${t('Saison ', 'Season ')}${season}</b><br>${tracks.map((id) => ui.label(TRACKS[id])).join(' · ')}</p>`;
    const archive = () =>
      ui.panel(
        ui.title(t('Douze dernières inscriptions', 'Last twelve records'), t('Archives célestes', 'Star archive')) +
          history.map(record).join(''),
      );
    return `
      <section class="ob-sky">
        <small>${t('Saison ', 'Season ')}${ui.v.season} · ${ui.clock(ui.v.left)}</small>
        <div aria-hidden="true">${Array.from({ length: CONSTELLATION }, star).join('')}</div>
        <b>${recorded ? t('Constellation consignée', 'Constellation recorded') : t('Trois défis au choix', 'Complete any three challenges')}</b>
        <small>${t('Total permanent', 'Lifetime total')} · ${count}</small>
      </section>
      ${ui.panel(`
        <p>${t(
          'Dès trois défis réussis, la constellation est inscrite automatiquement, même sans fondations. Une seule inscription par saison. Les compteurs de défis repartent à zéro à la prochaine saison.',
          'The third completed challenge automatically records a constellation, even before construction starts. Earn one record per season. Challenge counters reset next season.',
        )}</p>
        ${(Object.keys(TRACKS) as TrackId[]).map(challenge).join('')}
        ${ui.tiny(
          t(
            'Une même route normale ou élite compte une seule fois. Seules les victoires jouées comptent. Le carnet débute avec cette version.',
            'Normal and elite victories on the same road count once. Play the battle to qualify. Tracking starts with this version.',
          ),
        )}
      `)}
      ${ui.go('obHome', title())}
      ${history.length ? archive() : ''}
    `;
  }

  // The alignment.

  function choice(id: FocusId, locked: boolean): string {
    const active = wonder().focus === id;
    const armed = pending.id === id && pending.season === ui.v.season;
    const { frText, enText } = FOCUS[id];
    const action = () => {
      if (active) return `<b class="vr-good">✓ ${t('Orientation active', 'Active alignment')}</b>`;
      if (locked) return '';
      if (!armed) return ui.button('obChoose', t('Choisir ', 'Choose ') + ui.label(FOCUS[id]), 'vr-wide', false, id);
      return (
        ui.control('obConfirm', t('Confirmer pour cette saison', 'Confirm for this season'), false, id) +
        ui.button('obCancel', t('Annuler', 'Cancel'), 'vr-wide')
      );
    };
    const emblem = picture('constellations', FOCUS_IDS.length, 1, FOCUS_IDS.indexOf(id));
    return ui.panel(caption(emblem, '', ui.label(FOCUS[id]), t(frText, enText)) + action());
  }

  function focusPage(): string {
    const { level, tuned } = wonder();
    const chosen = tuned === ui.v.season;
    const finished = level > LAST;
    const hint = () => {
      if (!finished) return t('Termine les six étapes pour choisir.', 'Complete all six stages to choose.');
      return chosen ? `${t('Prochain choix à la saison ', 'Next choice in season ')}${ui.v.season + 1}` : '';
    };
    return `
      ${ui.panel(`
        <p>${t(
          'Un seul bonus reste actif, même à la saison suivante. Après un choix, attends le début d’une nouvelle saison pour changer gratuitement. Ton orientation reste privée.',
          'One bonus stays active across seasons. After choosing, wait for the next season to change it for free. Your alignment stays private.',
        )}</p>
        ${hint() && `<b>${hint()}</b>`}
      `)}
      ${FOCUS_IDS.map((id) => choice(id, !finished || chosen)).join('')}
      ${ui.go('obHome', title())}
    `;
  }

  const forget = (): void => {
    pending = { id: '', season: 0 };
  };

  return {
    headings,
    link,
    panels: () => ({ obHome: home, obSky: sky, obFocus: focusPage }),
    click(action, id) {
      switch (action) {
        case 'obStage':
          shown = Number(id);
          return true;
        case 'obLocate':
          ui.locateWonder();
          return true;
        case 'obBuild':
          ui.send({ type: 'wonderBuild', level: Number(id) });
          shown = -1;
          return true;
        case 'obChoose':
          pending = { id, season: ui.v.season };
          return true;
        case 'obCancel':
          forget();
          return true;
        case 'obConfirm':
          // The host refuses a choice that was begun in another season.
          if (id === pending.id) ui.send({ type: 'wonderFocus', id: id as FocusId, season: pending.season });
          forget();
          return true;
        default:
          return false;
      }
    },
    reset() {
      shown = -1;
      forget();
    },
  };
}
