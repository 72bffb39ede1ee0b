import type { ArmySummary, PublicCommander } from '../../engine/snapshots.ts';
import { TILES } from '../../ground/vocabulary.ts';
import { journalRules } from '../../missions/journal/goals.ts';
import { unitSummary } from '../../progression/specialists/rules.ts';
import { own } from '../kit/display.ts';
import type { Shell } from '../kit/state.ts';
import { missionNames } from '../kit/tables.ts';

/** Sending an army to a sector. */
export interface DeployScreen {
  /** The `deploy` dialog. */
  dispatch(): string;
  /** What the chapter still wants brought home, the troops that would do it, and what the chosen ones would bring. */
  chapterHaul(): { remaining: number; need: number; expected: number } | null;
}

/** Smallest detachment that may leave. */
const SORTIE = 5;

export function deployScreen(shell: Shell): DeployScreen {
  const { t, n, state } = shell;

  const army = () => shell.m.armies[state.selection];
  const sector = () => shell.v.tiles[state.tile];
  const rally = () => shell.v.rallies.find(({ id }) => id === state.rallyId);
  /** A march on a headquarters; the others are for the sector itself. */
  const special = () => own(missionNames, state.mission);

  /** Cargo per soldier of the chosen army on the chosen sector. */
  const rate = () => (sector()?.kind === 'mine' ? army()?.mineYield : army()?.yield) ?? 0;

  const chapterHaul: DeployScreen['chapterHaul'] = () => {
    const { operationsBook: book } = shell.m;
    if (!book) return null;
    const goals = journalRules(book).CHAPTERS[book.chapter]?.goals ?? [];
    const goal = goals.find(([kind]) => kind === 'gathered')?.[1] ?? 0;
    const remaining = Math.max(0, goal - (book.life.gathered ?? 0));
    if (!remaining || !rate()) return null;
    return {
      remaining,
      need: Math.max(SORTIE, Math.ceil(remaining / rate())),
      expected: Math.floor(rate() * state.amount),
    };
  };

  /** The mission may go to the sector at all. */
  function allowed(): boolean {
    const { targets, gatherTargets, siegeTargets, reinforceTargets, alliance } = shell.m;
    if (state.mission === 'joinRally') return shell.screens.bases.canJoin(rally());
    if (state.mission === 'rally' && !alliance) return false;
    const places = {
      attack: targets,
      gather: gatherTargets,
      siege: siegeTargets,
      rally: siegeTargets,
      reinforce: reinforceTargets,
    };
    return places[state.mission].includes(state.tile);
  }

  function heading(target: PublicCommander | undefined): string {
    const names = special();
    const kind = shell.label(own(TILES, sector()?.kind));
    const text = names ? `${t(...names)} · ${shell.esc(target?.name)}` : kind;
    return `<div class="vr-target"><b class="vr-level big">${shell.coords(state.tile)}</b><h2>${text}</h2></div>`;
  }

  function armyChoice(entry: ArmySummary): string {
    const chosen = entry.army === state.selection;
    const label = `<span class="vr-faces">${entry.squad.map((hero) => shell.art(hero)).join('')}</span>
      <span class="vr-flex"><b>${shell.armyName(entry.army)}</b><small>${shell.teamStatus(entry)}</small></span>`;
    const off = entry.blocked || !entry.squad.length;
    return shell.button('pickArmy', label, 'vr-armychoice', off, entry.army, `aria-pressed="${chosen}"`);
  }

  const shares = (): [share: string, text: string][] => [
    ['0.33', t('Tiers', 'Third')],
    ['0.5', t('Moitié', 'Half')],
    ['1', t('Tous', 'All')],
  ];

  function chapterLine(max: number): string {
    const haul = state.mission === 'gather' ? chapterHaul() : null;
    if (!haul) return '';
    const goal = `${t('Objectif du chapitre', 'Chapter goal')} · ${n(haul.remaining)} ${t('à rapporter', 'still needed')}`;
    const button = `${t('Envoyer', 'Select')} ${n(haul.need)} ${t('soldats pour cet objectif', 'troops for this goal')}`;
    return `<p>${goal} · ≈ ${n(haul.expected)} ${t('prévus', 'expected')}</p>${
      state.amount < haul.need && haul.need <= max ? shell.button('chapterCount', button, 'vr-wide') : ''
    }`;
  }

  function troops(max: number): string {
    const top = Math.max(SORTIE, max);
    const filled = ((state.amount - SORTIE) / Math.max(1, top - SORTIE)) * 100;
    const buttons = shares().map(([share, text]) => {
      const on = state.amount === Math.max(SORTIE, Math.floor(max * Number(share)));
      return shell.button('share', text, '', false, share, `aria-pressed="${on}"`);
    });
    return shell.panel(`
      ${shell.row(
        `<b>${t('Soldats à envoyer', 'Troops to send')}</b>`,
        `<span class="vr-amount"><b>${n(state.amount)}</b> / ${n(max)}</span>`,
      )}
      <input type="range" data-count min="${SORTIE}" max="${top}" value="${state.amount}" style="--filled:${filled}%"
        aria-label="${t('Nombre de soldats', 'Troop count')}">
      <div class="vr-tabs">${buttons.join('')}</div>
      ${chapterLine(max)}
      ${shell.panels.prestige.forecast(state.selection, state.amount)}
      ${shell.panels.garrison.forecast(state.selection)}
      ${shell.tiny(`${n(Math.max(0, max - state.amount))} ${t('soldats resteront disponibles.', 'troops will remain available.')}`)}
    `);
  }

  function gathering(): string {
    const food = sector()?.kind === 'farm';
    return `
      <p>${t('Récolte de 30 s puis retour à la base.', 'Gather for 30 s, then return to base.')}</p>
      ${shell.numeric(food ? 'food' : 'metal', Math.floor(rate() * state.amount))}
    `;
  }

  function assault(max: number): string {
    const { support } = shell.m;
    const force = Math.round(((army()?.power ?? 0) * (state.amount + support)) / Math.max(1, max + support));
    const defense = sector()?.power ?? 0;
    const most = Math.max(1, force, defense);
    const enough = force >= defense;
    return `
      ${shell.row(
        t('Force envoyée estimée', 'Estimated deployed power'),
        `<b class="${enough ? 'vr-good' : 'vr-low'}">${n(force)}</b>`,
      )}
      <div class="${enough ? 'good' : 'time'}">${shell.meter(force / most)}</div>
      ${shell.row(t('Défense du secteur', 'Sector defense'), `<b>${n(defense)}</b>`)}
      <div class="danger">${shell.meter(defense / most)}</div>
      ${shell.tiny(
        t(
          'Tu peux commander cet assaut ou laisser l’escouade combattre pendant tes autres opérations.',
          'Lead the assault or let this squad fight while you manage other operations.',
        ),
      )}
    `;
  }

  function outlook(target: PublicCommander | undefined, max: number): string {
    if (special()) return shell.screens.rallies.deploymentInfo(target, army(), rally());
    return state.mission === 'gather' ? gathering() : assault(max);
  }

  function orderName(): string {
    const names = special();
    if (names) return t(...names);
    return state.mission === 'gather'
      ? t('Partir récolter', 'Start gathering')
      : t('Conquérir le secteur', 'Capture sector');
  }

  function dispatch(): string {
    const max = shell.m.available;
    const team = army();
    const target = shell.screens.bases.baseAt(state.tile);
    const valid = allowed() && !!team && !team.blocked && team.squad.length > 0 && max >= SORTIE;
    return `
      ${heading(target)}
      ${shell.panels.tarrowen.pathHint(state.tile)}
      <div class="vr-stack">${shell.m.armies.map(armyChoice).join('')}</div>
      ${troops(max)}
      ${shell.panel(outlook(target, max))}
      ${
        valid
          ? ''
          : `<p class="vr-note danger">${t(
              'Il faut une armée libre, cinq soldats et une cible accessible.',
              'You need a free squad, five troops and an available target.',
            )}</p>`
      }
      <div class="vr-sticky">${shell.control('dispatch', orderName(), !valid || state.amount > max)}</div>
      ${shell.button('editTeam', t('Modifier les formations', 'Edit formations'), 'vr-wide', false, state.selection)}
      ${team ? shell.screens.squads.synergy(team.squad) : ''}
      ${shell.tiny(unitSummary(shell.m, state.selection, state.amount, shell.lang))}
      ${shell.go('pgArmy', t('Doctrine et spécialités', 'Doctrine and specialties'))}
    `;
  }

  return { dispatch, chapterHaul };
}
