import type { RallyView } from '../../battles/rally/rules.ts';
import type { CityWarRow } from '../../alliance/city-war/view.ts';
import type { Shell } from '../kit/state.ts';

/** What cannot wait. */
export interface AlertsScreen {
  /** The chips at the head of the screen. */
  alerts(): string;
  warAlert(): string;
  /** The threat shown on top of every dialog. */
  sheetWarning(): string;
  /** Rallies against the seat or its allies, and groups that wait for it. */
  pendingOrders(): RallyView[];
  /** Battles for a city in which the seat has not voted, soonest end first. */
  pendingVotes(): CityWarRow[];
}

export function alertsScreen(shell: Shell): AlertsScreen {
  const { t, esc, state, button } = shell;
  const { clock, countdown } = shell;

  const chip = (action: string, text: string, look = '', id: string | number = '') =>
    button(action, text, `vr-alert ${look}`.trim(), false, id);

  const targetOf = (rally: RallyView) => shell.screens.bases.baseAt(rally.tile);
  const isOurs = (rally: RallyView) => shell.screens.bases.friendly(targetOf(rally));
  const waits = (rally: RallyView) =>
    shell.screens.bases.canJoin(rally) && !rally.members.some(({ id }) => id === shell.m.id);
  const impact = (rally: RallyView) => clock((rally.impact ?? rally.end) - shell.v.time);

  const pendingOrders = () => shell.v.rallies.filter((rally) => isOurs(rally) || waits(rally));

  function pendingVotes(): CityWarRow[] {
    const { orders } = shell.m.cities;
    const undecided = (war: CityWarRow) =>
      war.phase === 'fight' &&
      orders.some(({ id, joined, votes }) => id === war.id && joined && !votes.some((vote) => vote.id === shell.m.id));
    return shell.v.cities.wars.filter(undecided).sort((a, b) => a.end - b.end);
  }

  /** The attack on the own headquarters; a fight before one that is on its way. */
  function homeRally(): RallyView | undefined {
    const rallies = shell.v.rallies.filter(({ tile }) => tile === shell.m.home);
    return rallies.find(({ combat }) => combat) ?? rallies[0];
  }

  const absorbed = () => !!(state.battle || state.placement);

  function voteChip(): string {
    const [vote] = state.tab === 'base' ? pendingVotes() : [];
    if (!vote) return '';
    const text = `${t('Vote de bataille', 'Battle vote')} · ${shell.coords(vote.tile)} · <time>${countdown(vote)}</time> ›`;
    return chip('cwOpen', text, 'invite', vote.tile);
  }

  function warAlert(): string {
    const { rallies } = shell.v;
    if (absorbed()) return '';
    const home = homeRally();
    const rally = home ?? rallies.find(isOurs) ?? rallies.find(waits);
    const live = home
      ? home.combat && home
      : rallies.find((entry) => entry.combat && shell.screens.bases.relevant(entry));
    if (live) {
      const text = `▶ ${t('Combat en direct', 'Live battle')} · ${esc(targetOf(live)?.name)} · <time>${countdown(live)}</time>`;
      return chip('watchSiege', text, 'danger', live.id);
    }
    if (home) {
      const text = `${t('Défendre mon QG', 'Defend my HQ')} · Impact ≈ <time>${impact(home)}</time> ›`;
      return chip('stronghold', text, 'danger', shell.m.home);
    }
    if (!rally) return voteChip();
    const threatened = isOurs(rally);
    const title = threatened ? t('Base menacée', 'Base under threat') : t('Invitation de groupe', 'Rally invitation');
    const text = `${title} · ${esc(targetOf(rally)?.name)} · <time>${countdown(rally)}</time> ›`;
    return chip('front', text, threatened ? 'danger' : '');
  }

  function leagueChip(): string {
    const { live, invite } = shell.m.arena;
    if (live) return chip('lgWatch', `▶ ${t('Duel en direct', 'Live match')}`, '', live.id);
    if (invite?.to !== shell.m.id) return '';
    const text = `${t('Défi', 'Challenge')} · ${esc(shell.player(invite.from)?.name)} · <time>${countdown(invite)}</time> ›`;
    return chip('gdInvite', text, 'invite');
  }

  function alerts(): string {
    const main = warAlert();
    if (absorbed() || state.dialog === 'lgHome' || state.dialog === 'lgFight') return main;
    const chips = [main, leagueChip(), shell.panels.freight.alert()].filter(Boolean);
    return chips.length > 1 ? `<div class="vr-alerts">${chips.join('')}</div>` : (chips[0] ?? '');
  }

  function sheetWarning(): string {
    const atHome = state.dialog === 'stronghold' && state.tile === shell.m.home;
    const rally = absorbed() || atHome ? undefined : homeRally();
    if (!rally) return '';
    if (rally.combat) {
      const text = `▶ ${t('Défendre en direct', 'Defend live')} · <time>${countdown(rally)}</time>`;
      return chip('watchSiege', text, 'danger', rally.id);
    }
    const text = `${t('QG menacé', 'HQ under attack')} · ≈ <time>${impact(rally)}</time> ›`;
    return chip('stronghold', text, 'danger', shell.m.home);
  }

  return { alerts, warAlert, sheetWarning, pendingOrders, pendingVotes };
}
