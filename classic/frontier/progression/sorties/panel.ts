import './panel.css';
import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import { DEFAULT, MAX_RESERVE, MIN_TROOPS, size, command } from './rules.ts';

/** How other panels show what an army would take along on a sortie. */
export interface SortiePanel extends PanelExtension {
  /** Troops that would leave; 0 for a blocked army. */
  count(army: number): number;
  /** The troops, or the army's state while it is blocked. */
  badge(army: number): string;
  /** The badge and the strength of those troops. */
  formation(army: number): string;
  /** Why the army cannot leave on a sortie; empty when it can. */
  reason(army: number): string;
  /** The box that shows and changes the army's share and reserve. */
  panel(army: number): string;
}

const SHARES = [25, 50, 75, 100];
const RESERVE_STEPS = [-50, -10, -1, 1, 10, 50];

/** A step with its sign, as the buttons show it. */
const signed = (step: number) => (step < 0 ? `−${-step}` : `+${step}`);

/** What a screen reader says for a step. */
const spoken = (name: string, step: number) => `aria-label="${name} ${signed(step)}"`;

export function makeSorties(ui: PanelContext): SortiePanel {
  /** The one open box; its key names campaign and seat, so that it does not open for another player. */
  let opened = '';

  const keyOf = (army: number) => `${ui.v.campaign}/${ui.m.id}/${army}`;
  const armyOf = (army: number) => ui.m.armies[army];
  const sizing = (army: number) => size(ui.m, army, ui.m.available);

  const count = (army: number) => (armyOf(army).blocked ? 0 : sizing(army).count);

  const badge = (army: number) =>
    armyOf(army).blocked ? ui.teamStatus(armyOf(army)) : `${ui.n(count(army))} ${ui.t('soldats', 'troops')}`;

  const formation = (army: number) => badge(army) + (count(army) ? `<br>⚡ ${ui.n(armyOf(army).sortiePower)}` : '');

  function reason(army: number): string {
    const { squad, blocked } = armyOf(army);
    if (!squad.length) return ui.t('Affecte au moins un héros', 'Assign at least one hero');
    if (blocked) return `${ui.t('Formation indisponible', 'Formation unavailable')} · ${ui.teamStatus(armyOf(army))}`;
    const free = ui.m.available;
    if (free < MIN_TROOPS) return ui.t('Il faut 5 soldats libres', 'Need 5 free troops');
    const { desired, reserve, count: leaving } = sizing(army);
    if (leaving) return '';
    if (free - reserve >= MIN_TROOPS) {
      return ui.t('Augmente la part pour envoyer au moins 5 soldats', 'Increase the share to send at least 5 troops');
    }
    return desired < MIN_TROOPS
      ? ui.t(
          'Augmente la part et réduis la réserve pour envoyer 5 soldats',
          'Raise the share and lower the reserve to send 5 troops',
        )
      : ui.t('Réduis la réserve pour libérer 5 soldats', 'Lower the reserve to free up 5 troops');
  }

  /** A button that changes one preference; its id is the command's army, field and value. */
  const setter = (army: number, field: string, value: number, text: string, disabled: boolean, attributes = '') =>
    ui.button('ssSet', text, '', disabled || ui.unavailable(), `${army}/${field}/${value}`, attributes);

  const isDefault = (army: number) => {
    const { share, reserve } = sizing(army);
    return share === DEFAULT.share && reserve === DEFAULT.reserve;
  };

  const resetButton = (army: number) =>
    setter(army, 'reset', 0, ui.t('Réinitialiser · 100 % et réserve 0', 'Reset · 100% and reserve 0'), isDefault(army));

  function editor(army: number): string {
    const { share, reserve } = sizing(army);
    const preset = (value: number) =>
      setter(army, 'share', value, `${value} %`, false, `aria-pressed="${value === share}"`);
    const shareStep = (step: number, disabled: boolean) =>
      setter(army, 'addShare', step, signed(step), disabled, spoken(ui.t('Part', 'Share'), step));
    const reserveStep = (step: number) =>
      setter(
        army,
        'addReserve',
        step,
        signed(step),
        reserve === (step < 0 ? 0 : MAX_RESERVE),
        spoken(ui.t('Réserve', 'Reserve'), step),
      );
    const help = ui.t(
      'Réglage enregistré pour cette armée en expédition normale ou élite, en sauvetage et à chaque étape de la Percée. Au départ, le nombre est arrondi vers le bas puis limité par la réserve. ⚡ indique la force de base avant les bonus du parcours. Les autres marches gardent leur choix manuel et peuvent utiliser la réserve. Les patrouilles instantanées restent inchangées.',
      'Saved for this army on normal and elite expeditions, rescues and every Breakthrough leg. At launch, troop count rounds down and is capped by the reserve. ⚡ shows base strength before route bonuses. Other marches keep manual selection and can use the reserve. Instant patrols are unchanged.',
    );
    return `
      <p>${ui.t('Part des soldats libres', 'Share of free troops')} · ${share} %</p>
      <div class="ss-steps">
        ${shareStep(-1, share === 1)}
        ${SHARES.map(preset).join('')}
        ${shareStep(1, share === 100)}
      </div>
      <p>${ui.t('Minimum à garder au QG', 'Minimum to keep at HQ')} · ${ui.n(reserve)}</p>
      <div class="ss-steps">${RESERVE_STEPS.map(reserveStep).join('')}</div>
      ${resetButton(army)}
      ${ui.tiny(help)}
    `;
  }

  function toggle(army: number, isOpen: boolean): string {
    const { share, reserve } = sizing(army);
    const leaving = count(army);
    const free = ui.m.available;
    const text = `
      <b>${ui.t('Effectif de sortie', 'Deployment size')} · ${share} % ${isOpen ? '−' : '+'}</b>
      <span>${ui.t('Départ', 'Deploy')} ${ui.n(leaving)} / ${ui.n(free)} · ${ui.t('Au QG', 'At HQ')} ${ui.n(free - leaving)}</span>
      <span>${ui.t('Réserve minimale', 'Minimum reserve')} ${ui.n(reserve)}</span>
    `;
    return ui.button('ssToggle', text, 'ss-toggle', false, army, `aria-expanded="${isOpen}"`);
  }

  function panel(army: number): string {
    const isOpen = opened === keyOf(army);
    const obstacle = reason(army);
    const needsReset = obstacle && !count(army) && !isDefault(army);
    return ui.panel(`
      ${toggle(army, isOpen)}
      ${obstacle && `<p>${obstacle}</p>`}
      ${armyOf(army).blocked ? ui.go('army', ui.t('Voir mes armées', 'View my armies')) : ''}
      ${isOpen ? editor(army) : needsReset ? resetButton(army) : ''}
    `);
  }

  return {
    count,
    badge,
    formation,
    reason,
    panel,
    click(action, id) {
      if (action === 'ssToggle') {
        const key = keyOf(Number(id));
        opened = opened === key ? '' : key;
        return true;
      }
      if (action !== 'ssSet') return false;
      const [army, field, value] = id.split('/');
      const order = command({ type: 'sortieSize', army: Number(army), field, value: Number(value) });
      if (order) ui.send(order);
      return true;
    },
    reset() {
      opened = '';
    },
  };
}
