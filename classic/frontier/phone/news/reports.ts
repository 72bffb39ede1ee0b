import { cityLabel } from '../../art/town/tables.ts';
import { siegeDebrief } from '../siege-film/report.ts';
import { BUILDINGS, TECH } from '../../ground/vocabulary.ts';
import type { CasualtyOutcome } from '../../progression/clinic/rules.ts';
import { own } from '../kit/display.ts';
import { resultId } from '../kit/markup.ts';
import type { AwaySummary, Message, Resource, Shell } from '../kit/state.ts';

/** What happened: reports, absence and recordings. */
export interface ReportsScreen {
  reports(): string;
  awayReport(): string;
  archive(): string;
  /** Survivors, wounded and dead as one strip. */
  outcome(losses: CasualtyOutcome | undefined): string;
}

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

export function reportsScreen(shell: Shell): ReportsScreen {
  const { t, n, esc } = shell;
  const moment = new Intl.DateTimeFormat(shell.lang === 'en' ? 'en-US' : 'fr-CA', {
    month: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

  function outcome(losses: CasualtyOutcome | undefined): string {
    if (!losses) return '';
    const cell = (count: number, name: string) => `<span><b>${n(count)}</b>${name}</span>`;
    return `<div class="vr-outcome">
      ${cell(losses.survived, t('Indemnes', 'Safe'))}
      ${cell(losses.wounded, t('Blessés', 'Wounded'))}
      ${cell(losses.dead, t('Morts', 'Lost'))}
    </div>`;
  }

  // The absence.

  function gains(away: AwaySummary): string {
    const shown = (['food', 'metal', 'cores'] as const).filter((key) => key !== 'cores' || away.cores);
    const gain = (key: Resource & keyof AwaySummary) =>
      `${away[key] > 0 ? '+' : ''}${n(away[key])} ${shell.resource(key)}`;
    return shown.map(gain).join(' · ');
  }

  /** Buildings that rose. Summaries come from saves, so an entry may be anything. */
  function raisedBuildings({ buildings }: AwaySummary): string[] {
    return buildings.slice(0, Object.keys(BUILDINGS).length).flatMap((entry: unknown) => {
      const [id, level] = Array.isArray(entry) ? (entry as unknown[]) : [];
      if (typeof id !== 'string' || !Object.hasOwn(BUILDINGS, id)) return [];
      return shell.go('building', `${cityLabel(id, shell.lang)} · ${shell.level(Number(level) || 0)}`, id);
    });
  }

  function finishedWork(away: AwaySummary): string {
    const study = own(TECH, away.study);
    const links = raisedBuildings(away);
    if (study) links.push(shell.go('science', `${t('Recherche', 'Research')} · ${shell.label(study)}`));
    for (const [task, dialog, fr, en] of TASKS) {
      const done: unknown = away.tasks?.[task];
      if (done === true) links.push(shell.go(dialog, t(fr, en)));
      else if (Number.isFinite(done) && Number(done) > 0)
        links.push(shell.go(dialog, `${t(fr, en)} · ${n(Number(done))}`));
    }
    return links.length ? `<h3>${t('Travaux terminés', 'Completed work')}</h3>${shell.shortcuts(links.join(''))}` : '';
  }

  function awayReport(): string {
    const away = shell.away();
    if (!away) return '';
    const open = shell.state.awayExpanded;
    const when = [
      moment.format(away.at),
      `${t('Durée ', 'Duration ')}${shell.clock(away.seconds)}`,
      ...(away.capped ? [t('Limite de 7 jours', '7-day cap')] : []),
    ].join(' · ');
    const details = () =>
      shell.tiny(
        t(
          'Variation nette après les dépenses automatiques. Les combats ont attendu ton retour.',
          'Net change after automatic spending. Battles paused while you were away.',
        ),
      ) + finishedWork(away);
    return shell.panel(`
      ${shell.button(
        'awayToggle',
        shell.row(`<b>${t('Pendant ton absence', 'While away')}</b>`, `<b>${open ? '−' : '+'}</b>`),
        'vr-wide vr-fold',
        false,
        '',
        `aria-expanded="${open}"`,
      )}
      ${shell.tiny(when)}
      <p><b>${gains(away)}</b></p>
      ${open ? details() : ''}
    `);
  }

  // Reports and recordings.

  function reportCard(message: Message): string {
    const lane = 'key' in message ? message : null;
    const replayId = 'replayId' in message ? message.replayId : undefined;
    const recorded = !!replayId && shell.m.replays.some(({ id }) => id === replayId);
    return shell.panel(`
      ${shell.tiny(`${t('Il y a ', 'Elapsed ')}${shell.clock(shell.v.time - message.at)}`)}
      <p>${esc((shell.lang === 'en' && message.en) || message.fr)}</p>
      ${outcome(message.outcome)}
      ${lane ? shell.button('laneResult', t('Voir le bilan', 'View results'), 'vr-wide', false, resultId(lane)) : ''}
      ${recorded ? shell.button('replay', `▶ ${t('Revoir le combat', 'Watch replay')}`, 'vr-blue vr-wide', false, replayId) : ''}
    `);
  }

  function reports(): string {
    const list = awayReport() + shell.messages().map(reportCard).join('');
    return list || shell.panel(`<p>${t('Aucun rapport pour le moment.', 'No reports yet.')}</p>`);
  }

  function replayCard(record: Shell['m']['replays'][number]): string {
    const { id, at, duration, attacker, defender, won } = record;
    return shell.panel(`
      ${shell.title(`${shell.clock(shell.v.time - at)} · ${shell.clock(duration)}`, `${esc(attacker)} → ${esc(defender)}`)}
      <p>${esc(won ? attacker : defender)} · ${t('Victoire', 'Victory')}</p>
      ${outcome(record.outcome)}
      ${siegeDebrief(record, shell, true)}
      ${shell.button('replay', `▶ ${t('Revoir', 'Replay')}`, 'vr-blue vr-wide', false, id)}
    `);
  }

  function archive(): string {
    const none = t(
      'Tes derniers sièges apparaîtront ici après le combat.',
      'Your latest sieges will appear here after battle.',
    );
    return shell.m.replays.map(replayCard).join('') || shell.panel(`<p>${none}</p>`);
  }

  return { reports, awayReport, archive, outcome };
}
