import type { SeasonMission } from '../../ground/records.ts';
import { MISSIONS } from '../../ground/vocabulary.ts';
import { own } from '../kit/display.ts';
import type { Shell } from '../kit/state.ts';
import { tabs } from '../kit/tables.ts';

/** The season tab. */
export interface SeasonScreen {
  season(): string;
}

interface Contender {
  name: string;
  score: number;
  alliance?: boolean;
  mine?: boolean;
}

const EXPEDITIONS = 60;

const byScore = (a: { score: number }, b: { score: number }) => b.score - a.score;

/** "12 / 60": expeditions won. */
export const expeditionStars = (shell: Shell): string => `${shell.m.front.stars.length} / ${EXPEDITIONS}`;

export function seasonScreen(shell: Shell): SeasonScreen {
  const { t, n, esc, launch } = shell;
  const tabName = t(...tabs.season);

  function links(): string {
    const { alliance } = shell.screens;
    const { panels } = shell;
    const offered = (dialog: string) => Object.hasOwn(shell.headings(), dialog);
    return [
      launch(
        'caHome',
        'journal',
        t('Calendrier', 'Calendar'),
        t('Échéances et prochains défis', 'Deadlines and upcoming events'),
      ),
      offered('msSeason')
        ? launch(
            'msSeason',
            'season',
            t('Parcours de saison', 'Season rewards'),
            t('40 paliers et emblèmes', '40 tiers and badges'),
            '',
            shell.counts().msSeason,
          )
        : '',
      panels.tarrowen.paths(),
      alliance.duelLink(),
      alliance.breachLink(),
      launch('exBook', 'tarrowen', t('Expéditions', 'Expeditions'), expeditionStars(shell)),
      launch('msBook', 'journal', t('Journal de campagne', 'Campaign journal'), '', '', shell.m.operationsBook?.ready),
      launch('msEvent', 'gift', t('Événement en cours', 'Current event')),
      launch('twWorld', 'tarrowen', t('Tarrowen du monde', 'World tarrowen')),
      shell.go('dailies', t('Événements du jour', 'Daily events')),
    ].join('');
  }

  function banner(): string {
    const { season, left, duration, theme } = shell.v;
    return `<section class="vr-panel vr-season">
      ${shell.title(`${tabName} ${season} · <time>${shell.clock(left)}</time>`, shell.label(theme))}
      <div class="time">${shell.meter(1 - left / duration)}</div>
      <p>${shell.desc(theme)}</p>
      <p>${t(
        'À la prochaine saison, les territoires sont remis en jeu. Tu conserves ta base et tes héros.',
        'Territory resets next season. You keep your base and heroes.',
      )}</p>
    </section>`;
  }

  function history(): string {
    const book = shell.panels.tarrowen.season();
    const past = shell.v.history;
    if (book || !past.length) return book;
    const rows = past.map(({ season, name, score }) =>
      shell.row(`${tabName} ${season} · ${esc(name)}`, `<b>${n(score)} pts</b>`),
    );
    return shell.panel(`<h3>${t('Palmarès', 'Hall of fame')}</h3>${rows.join('')}`);
  }

  function standing({ name, score, alliance, mine }: Contender, index: number): string {
    const side = alliance ? ` · ${t('Alliance', 'Alliance')}` : '';
    const content = shell.row(`<b class="vr-level">${index + 1}.</b> ${esc(name)}${side}`, `<b>${n(score)} pts</b>`);
    return mine ? `<div class="own">${content}</div>` : content;
  }

  /** Alliances stay ahead of players with the same score. */
  function titleRace(): string {
    const { alliances, players } = shell.v;
    const { id, alliance: side } = shell.m;
    const contenders: Contender[] = [
      ...alliances.map(({ id: key, name, score }) => ({ name, score, alliance: true, mine: key === side })),
      ...players
        .filter(({ alliance }) => !alliance)
        .map(({ id: key, name, score }) => ({ name, score, mine: key === id })),
    ];
    return shell.panel(`
      <h3>${t('Course au titre', 'Season standings')}</h3>
      <p>${t(
        'Les alliances et les joueurs indépendants se disputent le titre.',
        'Alliances and independent players compete for the title.',
      )}</p>
      <div class="vr-ranking">${contenders.sort(byScore).map(standing).join('')}</div>
    `);
  }

  function playerRanking(): string {
    const players = shell.v.players.map(({ id, name, score }) => ({ name, score, mine: id === shell.m.id }));
    return shell.panel(`
      <h3>${t('Classement individuel', 'Player standings')}</h3>
      <div class="vr-ranking">${players.sort(byScore).map(standing).join('')}</div>
      ${shell.button('alliance', t('Classement des alliances →', 'Alliance standings →'), 'vr-wide')}
    `);
  }

  function missionCard({ id, goal, reward, progress, claimed }: SeasonMission): string {
    const entry = own(MISSIONS, id);
    const claim = () =>
      progress >= goal ? shell.control('claim', t('Récupérer', 'Claim'), false, id, 'vr-blue vr-wide') : '';
    return shell.panel(`
      ${shell.row(`<h3>${shell.label(entry)}</h3>`, shell.numeric('cores', reward))}
      <p>${shell.desc(entry)}\u3000<b>${n(progress)} / ${n(goal)}</b></p>
      <div class="good">${shell.meter(progress / goal)}</div>
      ${claimed ? `<p class="vr-good">✓ ${t('Récompense reçue', 'Reward claimed')}</p>` : claim()}
    `);
  }

  return {
    season: () =>
      shell.pair(
        links() + banner() + history() + titleRace() + playerRanking(),
        shell.tiny(t('Missions de saison', 'Season missions')) + shell.m.missions.map(missionCard).join(''),
      ),
  };
}
