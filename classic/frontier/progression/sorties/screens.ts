/*
 * Draws the box in which a player sets how many troops an army takes on a sortie, and turns its
 * taps into orders. Every figure comes from `size`, fed with the seat's stored preference and its
 * free troops, so the badge, the obstacle and the editor agree. A button carries its change in its
 * id, which `ssSet` splits and passes through `command` before sending. Which box is open is kept
 * in `phone.chosen.sorties`, apart from the preferences, and a tap here never edits those
 * directly.
 */
import './panel.css';
import { teamStatus } from '../../phone/kit/armies.ts';
import { button, go, panel, tiny } from '../../phone/kit/markup.ts';
import { unavailable } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { n, t } from '../../phone/kit/text.ts';
import { DEFAULT, MAX_RESERVE, MIN_TROOPS } from './tables.ts';
import { size, command } from './rules.ts';

/**
 * Offered as buttons for an exact share, so each must lie within the 1 to 100 that `command`
 * accepts.
 */
const SHARES = [25, 50, 75, 100];
/**
 * Must stay within the steps that `command` allows for `addReserve`; a button with another step
 * would send nothing.
 */
const RESERVE_STEPS = [-50, -10, -1, 1, 10, 50];

/** A step with its sign, as the buttons show it. */
const signed = (step: number) => (step < 0 ? `−${-step}` : `+${step}`);

/** What a screen reader says for a step. */
const spoken = (name: string, step: number) => `aria-label="${name} ${signed(step)}"`;

/**
 * Identifies one army of one player in one campaign. `box` and `ssToggle` must both build the key
 * here, or an opened box would not be recognised.
 */
const keyOf = (phone: Phone, army: number) => `${phone.v.campaign}/${phone.m.id}/${army}`;
const armyOf = (phone: Phone, army: number) => phone.m.armies[army]!;
/**
 * Ignores whether the army is blocked. `count` adds that rule, so use `count` for the troops that
 * really leave.
 */
const sizing = (phone: Phone, army: number) => size(phone.m, army, phone.m.available);

/** Troops that would leave; 0 for a blocked army. */
const count = (phone: Phone, army: number): number => (armyOf(phone, army).blocked ? 0 : sizing(phone, army).count);

/** The troops, or the army's state while it is blocked. */
export const badge = (phone: Phone, army: number): string =>
  armyOf(phone, army).blocked
    ? teamStatus(phone, armyOf(phone, army))
    : `${n(count(phone, army))} ${t('soldats', 'troops')}`;

/** The badge and the strength of those troops. */
export const formation = (phone: Phone, army: number): string =>
  badge(phone, army) + (count(phone, army) ? `<br>⚡ ${n(armyOf(phone, army).sortiePower)}` : '');

/** Why the army cannot leave on a sortie; empty when it can. */
export function reason(phone: Phone, army: number): string {
  const { squad, blocked } = armyOf(phone, army);
  if (!squad.length) return t('Affecte au moins un héros', 'Assign at least one hero');
  if (blocked)
    return `${t('Formation indisponible', 'Formation unavailable')} · ${teamStatus(phone, armyOf(phone, army))}`;
  // No setting can help below the minimum, so this comes before any advice on share or reserve.
  const free = phone.m.available;
  if (free < MIN_TROOPS) return t(`Il faut ${MIN_TROOPS} soldats libres`, `Need ${MIN_TROOPS} free troops`);
  const { desired, reserve, count: leaving } = sizing(phone, army);
  if (leaving) return '';
  // The reserve alone would let enough troops go, so the share is what holds them back. With 9
  // free, share 50 and reserve 0, the reserve leaves 9 but the share gives only 4.
  if (free - reserve >= MIN_TROOPS) {
    return t(
      `Augmente la part pour envoyer au moins ${MIN_TROOPS} soldats`,
      `Increase the share to send at least ${MIN_TROOPS} troops`,
    );
  }
  // Here the reserve is too high in any case, and `desired` decides whether the share must rise as
  // well. With 20 free, share 100 and reserve 18, the share gives 20, so lowering the reserve is
  // enough.
  return desired < MIN_TROOPS
    ? t(
        `Augmente la part et réduis la réserve pour envoyer ${MIN_TROOPS} soldats`,
        `Raise the share and lower the reserve to send ${MIN_TROOPS} troops`,
      )
    : t(`Réduis la réserve pour libérer ${MIN_TROOPS} soldats`, `Lower the reserve to free up ${MIN_TROOPS} troops`);
}

/** A button that changes one preference; its id is the command's army, field and value. */
const setter = (
  phone: Phone,
  army: number,
  field: string,
  value: number,
  text: string,
  disabled: boolean,
  attributes = '',
) => button('ssSet', text, { id: `${army}/${field}/${value}`, disabled: disabled || unavailable(phone), attributes });

const isDefault = (phone: Phone, army: number) => {
  const { share, reserve } = sizing(phone, army);
  return share === DEFAULT.share && reserve === DEFAULT.reserve;
};

const resetButton = (phone: Phone, army: number) =>
  setter(
    phone,
    army,
    'reset',
    0,
    t('Réinitialiser · 100 % et réserve 0', 'Reset · 100% and reserve 0'),
    isDefault(phone, army),
  );

function editor(phone: Phone, army: number): string {
  const { share, reserve } = sizing(phone, army);
  // The current share is marked as pressed but not disabled.
  const preset = (value: number) =>
    setter(phone, army, 'share', value, `${value} %`, false, `aria-pressed="${value === share}"`);
  const shareStep = (step: number, disabled: boolean) =>
    setter(phone, army, 'addShare', step, signed(step), disabled, spoken(t('Part', 'Share'), step));
  // Disabled only when the reserve already sits at the bound in the step's direction. At a reserve
  // of 10 the −50 button still works, and `order` clamps the result to 0.
  const reserveStep = (step: number) =>
    setter(
      phone,
      army,
      'addReserve',
      step,
      signed(step),
      reserve === (step < 0 ? 0 : MAX_RESERVE),
      spoken(t('Réserve', 'Reserve'), step),
    );
  const help = t(
    'Réglage enregistré pour cette armée en expédition normale ou élite, en sauvetage et à chaque étape de la Percée. Au départ, le nombre est arrondi vers le bas puis limité par la réserve. ⚡ indique la force de base avant les bonus du parcours. Les autres marches gardent leur choix manuel et peuvent utiliser la réserve. Les patrouilles instantanées restent inchangées.',
    'Saved for this army on normal and elite expeditions, rescues and every Breakthrough leg. At launch, troop count rounds down and is capped by the reserve. ⚡ shows base strength before route bonuses. Other marches keep manual selection and can use the reserve. Instant patrols are unchanged.',
  );
  return `
    <p>${t('Part des soldats libres', 'Share of free troops')} · ${share} %</p>
    <div class="ss-steps">
      ${shareStep(-1, share === 1)}
      ${SHARES.map(preset).join('')}
      ${shareStep(1, share === 100)}
    </div>
    <p>${t('Minimum à garder au QG', 'Minimum to keep at HQ')} · ${n(reserve)}</p>
    <div class="ss-steps">${RESERVE_STEPS.map(reserveStep).join('')}</div>
    ${resetButton(phone, army)}
    ${tiny(help)}
  `;
}

/**
 * The header of the box, shown open or closed. A blocked army counts as 0 leaving, so all free
 * troops then appear as staying at HQ.
 */
function toggle(phone: Phone, army: number, isOpen: boolean): string {
  const { share, reserve } = sizing(phone, army);
  const leaving = count(phone, army);
  const free = phone.m.available;
  const text = `
    <b>${t('Effectif de sortie', 'Deployment size')} · ${share} % ${isOpen ? '−' : '+'}</b>
    <span>${t('Départ', 'Deploy')} ${n(leaving)} / ${n(free)} · ${t('Au QG', 'At HQ')} ${n(free - leaving)}</span>
    <span>${t('Réserve minimale', 'Minimum reserve')} ${n(reserve)}</span>
  `;
  return button('ssToggle', text, { id: army, look: 'ss-toggle', expanded: isOpen });
}

/** The box that shows and changes the army's share and reserve. */
export function box(phone: Phone, army: number): string {
  const { opened } = phone.chosen.sorties;
  const isOpen = opened === keyOf(phone, army);
  const obstacle = reason(phone, army);
  // Offers the reset in a closed box when nobody can leave and the settings differ from the
  // default. An open box has that button in its editor already.
  const needsReset = obstacle && !count(phone, army) && !isDefault(phone, army);
  return panel(`
    ${toggle(phone, army, isOpen)}
    ${obstacle && `<p>${obstacle}</p>`}
    ${armyOf(phone, army).blocked ? go('army', t('Voir mes armées', 'View my armies')) : ''}
    ${isOpen ? editor(phone, army) : needsReset ? resetButton(phone, army) : ''}
  `);
}

export const taps: Screens['taps'] = {
  ssToggle(phone, id) {
    const key = keyOf(phone, Number(id));
    // One string holds the open box, so opening another army's box closes the previous one.
    phone.chosen.sorties.opened = phone.chosen.sorties.opened === key ? '' : key;
  },
  ssSet(phone, id) {
    const [army, field, value] = id.split('/');
    // Ids are text, hence the conversions. A part that is no number becomes `NaN`, which `command`
    // refuses; for `reset` it drops the 0 that the id carries.
    const order = command({ type: 'sortieSize', army: Number(army), field, value: Number(value) });
    if (order) phone.send(order);
  },
};
