import type { ArmySummary, PublicMarch } from '../../engine/snapshots.ts';
import { recruitSpace } from '../../progression/specialists/rules.ts';
import { isMarch } from '../shell/chrome.ts';
import { picture } from '../kit/pieces.ts';
import type { Operation, Shell } from '../kit/state.ts';

/** Garrison, training and the three armies. */
export interface ArmyScreen {
  /** The `army` dialog. */
  army(): string;
  /** The `operations` dialog. */
  operationsPanel(): string;
  /** The barracks’ picture. */
  musterScene(): string;
  /** What an army is doing, in a few words. */
  teamStatus(army: ArmySummary): string;
}

const ARMIES = 3;
/** The soldiers on the barracks’ picture by its grade, cells of the sheet `units`. */
const SOLDIERS = { steel: [0, 1, 3, 2, 0], gold: [6, 0, 3, 2, 6], crystal: [11, 6, 3, 6, 11] };

export function armyScreen(shell: Shell): ArmyScreen {
  const { t, n } = shell;

  function musterScene(): string {
    const level = Math.max(1, shell.m.buildings.barracks);
    const grade = level >= 18 ? 'crystal' : level >= 8 ? 'gold' : 'steel';
    const figures = SOLDIERS[grade].slice(0, shell.m.available);
    return `<div class="vr-muster ${grade}">
      <div>${figures.map((cell) => picture('units', 4, 3, cell)).join('')}</div>
      <b>${t('Caserne', 'Barracks')} · ${shell.level(level)}</b>
    </div>`;
  }

  /** What the barracks are doing, or the next group that they could train. */
  function training(): string {
    const { training: running, trainCost, troops, capacity } = shell.m;
    if (running) return shell.jobLine(running, `+${n(running.count)} ${t('en formation', 'in training')}`);
    if (!trainCost) {
      return `<p>${t(
        'Garnison pleine. Améliore la caserne ou agrandis ta ville.',
        'Garrison full. Upgrade the barracks or expand your city.',
      )}</p>`;
    }
    const full = troops + recruitSpace(shell.m) >= capacity;
    const label = `${t('Former', 'Train')} +${n(trainCost.count)}`;
    return shell.req(trainCost) + shell.control('train', label, !shell.afford(trainCost) || full);
  }

  function garrison(): string {
    const { troops, capacity, available, power, support } = shell.m;
    const strength = `${t('Puissance', 'Power')} ${n(power)}\u3000${t('Renforts', 'Support')} +${n(support)}`;
    return shell.panel(`
      ${musterScene()}
      ${shell.row(t('Garnison', 'Garrison'), `<b>${n(troops)} / ${n(capacity)}</b>`)}
      ${shell.meter(troops / capacity)}
      <p><b>${n(available)} ${t('soldats disponibles', 'available troops')}</b></p>
      ${shell.tiny(strength)}
      ${training()}
    `);
  }

  function teamStatus(army: ArmySummary): string {
    const team = shell.worldTeam(army.army);
    if (team) {
      const phases: Record<string, string> = { guard: t('Garnison', 'Guard'), return: t('Retour', 'Returning') };
      const phase = phases[team.phase ?? ''] ?? t('En mission', 'Deployed');
      return `${phase} · ${t('secteur ', 'sector ')}${shell.esc(team.sector)}`;
    }
    const order = shell.operation(army.army);
    if (order) return shell.orderLabel(order);
    if (!army.squad.length) return t('Aucun héros', 'No heroes');
    return army.blocked ? t('Héros déjà en mission', 'Hero already deployed') : t('Disponible', 'Ready');
  }

  function cargo(order: PublicMarch): string {
    const load = (['food', 'metal'] as const).filter((key) => (order.cargo?.[key] ?? 0) > 0);
    return load.length
      ? `<div class="vr-cost">${load.map((key) => shell.numeric(key, order.cargo![key])).join('')}</div>`
      : '';
  }

  function operationCard(order: Operation): string {
    const solo = !isMarch(order) && !!order.expedition;
    const place = solo ? '' : `${shell.coords(order.tile)} · `;
    const details = `${place}${shell.orderTime(order)} · ${n(order.count)} ${t('soldats', 'troops')}`;
    return shell.panel(`
      <h3>${shell.armyName(order.army)} · ${shell.orderLabel(order)}</h3>
      <p>${details}</p>
      ${isMarch(order) ? cargo(order) : ''}
      <div class="vr-two">
        ${shell.button('operation', isMarch(order) ? t('Suivre', 'Track') : t('Combattre', 'Fight'), 'vr-blue', false, order.army)}
        ${shell.panels.tarrowen.cityOrder(order)}
        ${shell.screens.rallies.recallButton(order)}
      </div>
    `);
  }

  function armyRow(army: ArmySummary): string {
    const order = shell.operation(army.army);
    if (order) return operationCard(order);
    return shell.panel(
      shell.row(
        `<b>${shell.armyName(army.army)}</b><br>${shell.tiny(teamStatus(army))}`,
        shell.button('roster', t('Héros', 'Heroes')),
      ),
    );
  }

  const operationsPanel = () => `
    ${shell.title(t('Commandement', 'Command'), `${t('Mes armées', 'My armies')} · ${shell.operations().length}/${ARMIES}`)}
    ${shell.m.armies.map(armyRow).join('')}
    ${shell.tiny(
      t(
        'Ouvre une opération pour la suivre. En quittant un combat, tu confies la conduite à ton escouade.',
        'Open an operation to follow it. Leaving a battle hands control to your squad.',
      ),
    )}
    ${shell.panels.freight.link()}
    ${shell.button('world', t('Envoyer une autre armée', 'Send another army'), 'vr-wide')}
  `;

  return {
    army: () => `
      ${garrison()}
      ${shell.jumpTo('armies', t('Voir mes trois armées', 'View my three armies'))}
      ${shell.panels.muster.link()}
      ${shell.panels.progression.clinicCard()}
      ${shell.panels.garrison.link()}
      ${shell.shortcuts(
        shell.go('prPairs', t('Manœuvres combinées', 'Combined maneuvers')) +
          shell.go('prRanks', t('Prestige des régiments', 'Regiment prestige')),
      )}
      ${shell.launch('drHome', 'scanner', t('Drone compagnon', 'Companion drone'), `${t('N°', 'No.')} ${n(shell.m.drone?.level)}`)}
      ${shell.launch('pgArmy', 'rank', t('Spécialiser mes troupes', 'Specialize troops'))}
      <section class="vr-stack" data-gd-anchor="armies">${operationsPanel()}</section>
      ${shell.screens.squads.squads()}
      ${shell.go('heroes', t('Composer mes escouades', 'Edit squads'))}
    `,
    operationsPanel,
    musterScene,
    teamStatus,
  };
}
