/*
 * Builds the two town-layout dialogs as HTML strings and turns the taps on them into orders. The
 * home dialog lists the saved layouts and one card per link; picking a layout stores its slot in
 * phone.chosen.urban and opens the plan dialog, whose text and canvas share one cached preview.
 * Funding, loading and saving all pass through submit, which drops a tap whose id no longer
 * matches the record's revision and the town's stamp. Building and moving hand over to the
 * building screen and to placement, without an order sent from here.
 */
import './panel.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { drawBase } from '../../art/town/renderer.ts';
import type { Order } from '../../engine/commands.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import { beginPlace } from '../../phone/city/placement.ts';
import { facilityArt } from '../../phone/kit/building.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, panel, row, tiny } from '../../phone/kit/markup.ts';
import { openDialog, showBuilding } from '../../phone/kit/navigation.ts';
import { armed, ask, confirmed, control, unanswered } from '../../phone/kit/orders.ts';
import type { PaintOptions, Phone, Screens } from '../../phone/kit/phone.ts';
import { howTo, rows } from '../../phone/kit/pieces.ts';
import { canPay, costLine } from '../../phone/kit/stocks.ts';
import { t } from '../../phone/kit/text.ts';
import { placed, headings, plotName } from './panel.ts';
import {
  fresh as blank,
  type LayoutPreview,
  LINK_IDS,
  nearest,
  other,
  preview,
  ready,
  stamp,
  type TownLayout,
  value,
} from './rules.ts';
import { type LinkId, links, PLANS, price } from './tables.ts';

/** Milliseconds for which a sent order blocks the next one, unless the host answers earlier. */
const ANSWER = 1200;

/** Zoom that shows the whole town. */
const WHOLE_TOWN = 0.32;

/**
 * With PLANS at 3 this is 0 to 3: slots 0 to 2 are saved plans, and slot 3 stands for the undo
 * layout.
 */
const SLOTS = Array.from({ length: PLANS + 1 }, (_, slot) => slot);

/**
 * The blank record stands in until the town has one. It is not stored in phone.m here, so a change
 * written to the result could be lost.
 */
const record = (phone: Phone) => phone.m.urban ?? blank();
const waiting = (phone: Phone): boolean => unanswered(phone, 'urban', record(phone).revision);
const linkName = (link: LinkId): string => t(links[link][2], links[link][3]);
/**
 * Slots count from 0 but are shown from 1: slot 0 reads "Plan 1".
 */
const slotName = (slot: number): string =>
  slot === PLANS ? t('Disposition précédente', 'Previous layout') : `Plan ${slot + 1}`;
/**
 * Null means an empty plan or nothing to go back to. Slots must stay within 0 to PLANS, since the
 * assertion hides an undefined plan from the compiler.
 */
const savedLayout = (phone: Phone, slot: number): TownLayout | null =>
  slot === PLANS ? record(phone).undo : record(phone).plans[slot]!;

/** An order's id names what the player saw, so that a tap on an older screen is ignored. */
const orderKey = (phone: Phone, key: string | number): string => `${record(phone).revision}-${stamp(phone.m)}-${key}`;

// Plans and links.

function slots(phone: Phone): string {
  const entry = (slot: number) => {
    const saved = savedLayout(phone, slot);
    const state = saved ? `${Object.keys(saved).length}${t(' emplacements', ' plots')}` : t('Libre', 'Empty');
    return go('ubPick', `${slotName(slot)} · ${state}`, slot);
  };
  // Empty plans stay listed, because the plan dialog is where they get saved. The undo slot
  // appears only while the record holds an undo layout.
  return panel(`
    <h3>${t('Mes dispositions', 'My layouts')}</h3>
    <p>${t(
      `Garde ${spelled(PLANS)} plans de cette ville. Tu peux revoir les changements avant de les appliquer.`,
      `Keep ${inEnglish(PLANS)} layouts for this city. Review the changes before applying them.`,
    )}</p>
    ${SLOTS.filter((slot) => slot < PLANS || record(phone).undo)
      .map(entry)
      .join('')}
  `);
}

/** A free place beside the partner. */
function closer(phone: Phone, id: string): Plot | null {
  // The partner's assertion relies on the id belonging to a link, as the ids from linkCard do.
  // Both buildings must already have a place, otherwise there is nothing to bring together and the
  // result is null.
  const at = placed(phone, id);
  const mate = placed(phone, other(id)!);
  return at && mate ? nearest(phone.m.layout, id, at, mate) : null;
}

/**
 * Picks one of three taps: build when the building has no place, the arrow when the pair is apart
 * and a closer plot exists, a plain move otherwise. A joined pair skips the plot search
 * altogether.
 */
function plotButton(phone: Phone, id: string, joined: boolean): string {
  const level = own(phone.m.buildings, id) ?? 0;
  const face = (sign = '') => `${facilityArt(id, level)}<span>${sign}${plotName(id)}</span>`;
  if (!placed(phone, id)) return button('ubBuild', face(), { id });
  return !joined && closer(phone, id) ? button('ubNear', face('↔ '), { id }) : button('ubMove', face(), { id });
}

/**
 * The same key serves as the button's id and as the armed token, because submit adds no prefix for
 * funding. At revision 4 and stamp 7, the food link gives "4-7-food".
 */
function funding(phone: Phone, link: LinkId): string {
  const key = orderKey(phone, link);
  const asked = armed(phone, key);
  const text = asked ? t('Confirmer le financement', 'Confirm funding') : t('Financer une fois', 'Fund once');
  const cls = asked ? 'vr-go vr-wide' : 'vr-blue vr-wide';
  return (
    costLine(phone, price) +
    control(phone, 'ubFund', text, {
      id: key,
      look: cls,
      disabled: waiting(phone) || !canPay(phone, price),
      about: linkName(link),
    })
  );
}

function linkCard(phone: Phone, link: LinkId): string {
  // The two gaps skip the French and English names, which linkName reads by position.
  const [a, b, , , effectFr, effectEn] = links[link];
  const joined = ready(phone.m, link);
  const funded = record(phone).funded.includes(link);
  // Only tested for truth: a missing building and one at level 0 both count as not built.
  const built = phone.m.buildings[a] && phone.m.buildings[b];
  const status = () => {
    if (joined) return funded ? t('Actif', 'Active') : t('À financer', 'Ready');
    return built ? t('Éloignés', 'Too far') : t('À construire', 'Build first');
  };
  // The value is shown even before the link is funded. Walls add points and the other links a
  // percentage: a value of 10 reads "+10 Wall defence points" or "+10 % Food production".
  const gain = `+${value(phone.m, link)}${link === 'walls' ? ' ' : ' % '}${t(effectFr, effectEn)}`;
  return panel(`
    ${row(`<b>${linkName(link)}</b>`, `<b class="${joined ? 'vr-good' : 'vr-muted'}">${status()}</b>`)}
    <div class="vr-two ub-pair">${plotButton(phone, a, joined)}${plotButton(phone, b, joined)}</div>
    <p>${gain}</p>
    ${inWorld(phone, `link.${link}`)}
    ${joined && !funded ? funding(phone, link) : ''}
  `);
}

/**
 * Joined links come first; within both groups the order of LINK_IDS is kept.
 */
function home(phone: Phone): string {
  const joined = LINK_IDS.filter((link) => ready(phone.m, link));
  const apart = LINK_IDS.filter((link) => !joined.includes(link));
  return `
    ${slots(phone)}
    <h3>${t('Huit voisinages', 'Eight neighbourhoods')}</h3>
    ${[...joined, ...apart].map((link) => linkCard(phone, link)).join('')}
    ${howTo(
      t(
        'Rapproche les deux bâtiments terminés à six cases ou moins entre leurs centres. La double flèche propose une place. Finance le lien une fois. Le bonus se suspend si tu les sépares et revient dès qu’ils sont voisins.',
        'Bring two completed buildings within six squares of each other, centre to centre. The double arrow suggests a plot. Fund the link once. Separating the buildings pauses the bonus until they are neighbours again.',
      ),
      t(
        'Le bonus augmente tous les cinq niveaux du bâtiment le moins avancé. Les travaux en cours gardent leur durée.',
        'The bonus grows every five levels of the lower building. Active jobs keep their deadlines.',
      ),
    )}
  `;
}

// One plan.

function currentPreview(phone: Phone): LayoutPreview | null {
  const { chosen } = phone.chosen.urban;
  const saved = savedLayout(phone, chosen);
  // Holds the slot, the revision, the current layout and the saved plan, so a change in one of
  // them forces a new search. The dialog and the canvas both ask for the preview, and the second
  // gets the stored result.
  const key = JSON.stringify([chosen, record(phone).revision, phone.m.layout, saved]);
  // A plan that cannot be fitted is remembered too: the search is the long part.
  if (phone.chosen.urban.cache?.key !== key) phone.chosen.urban.cache = { key, result: preview(phone.m, saved) };
  return phone.chosen.urban.cache.result;
}

/** What applying the plan would change. */
function changes(phone: Phone, { layout, moved, shifted }: LayoutPreview): string {
  const { chosen } = phone.chosen.urban;
  const key = orderKey(phone, chosen);
  // The "load" prefix must match the token in submit. Loading and saving the same slot share one
  // id, so without prefixes the first tap on one would also arm the other.
  const asked = armed(phone, `load${key}`);
  // Keeps only funded links whose pair is joined now but not in the new layout, or the reverse.
  // Unfunded links are left out, as they have no bonus to gain or pause.
  const affected = record(phone).funded.filter((link) => ready(phone.m, link) !== ready(phone.m, link, layout));
  const newer = t('Bâtiments ajoutés depuis et replacés automatiquement · ', 'Newer plots moved to make room · ');
  const text = asked ? t('Confirmer cette disposition', 'Confirm this layout') : t('Appliquer', 'Apply');
  // A plan that moves nothing leaves the apply button disabled.
  return `
    ${rows(
      row(t('Emplacements déplacés', 'Moved plots'), `<b>${moved.length}</b>`),
      ...affected.map((link) =>
        row(
          linkName(link),
          `<b>${ready(phone.m, link, layout) ? t('Activé', 'Enabled') : t('Suspendu', 'Paused')}</b>`,
        ),
      ),
    )}
    ${shifted.length ? `<p>${newer}${shifted.map(plotName).join(', ')}</p>` : ''}
    ${control(phone, 'ubLoad', text, { id: key, disabled: !moved.length || waiting(phone) })}
  `;
}

/**
 * An empty slot is saved at the first tap and a filled one only after a second. The label follows
 * the same distinction that submit makes with its harmless test.
 */
function saveControl(phone: Phone, saved: TownLayout | null): string {
  const { chosen } = phone.chosen.urban;
  const key = orderKey(phone, chosen);
  const text = () => {
    if (!saved) return t('Enregistrer ma disposition', 'Save current layout');
    return armed(phone, `save${key}`)
      ? t('Confirmer le remplacement', 'Confirm overwrite')
      : t('Remplacer par ma ville actuelle', 'Overwrite with current city');
  };
  return control(phone, 'ubSave', text(), { id: key, look: 'vr-wide', disabled: waiting(phone) });
}

function planPage(phone: Phone): string {
  const { chosen } = phone.chosen.urban;
  const saved = savedLayout(phone, chosen);
  const result = currentPreview(phone);
  const misfit = t(
    'Aucune disposition automatique trouvée. Essaie de déplacer un bâtiment récent.',
    'No automatic layout found. Try moving a newer building.',
  );
  // Without a preview the canvas falls back to the current town, so the heading and the canvas
  // label have to say so too.
  const state = result ? t('Après application', 'After applying') : t('Ville actuelle', 'Current city');
  // The misfit note needs a saved plan without a result; an empty slot shows neither note nor
  // changes. The undo slot can be applied but offers no save button.
  return panel(`
    <h3>${slotName(chosen)} · ${state}</h3>
    <canvas class="ub-town" data-art="urban" role="img" aria-label="${state}"></canvas>
    ${result ? changes(phone, result) : saved ? `<p class="vr-note">${misfit}</p>` : ''}
    ${chosen < PLANS ? saveControl(phone, saved) : ''}
    ${tiny(
      t(
        'Les niveaux, chantiers et ressources restent intacts. Après application, tu peux revenir à la disposition précédente.',
        'Levels, jobs and resources stay intact. You can return to the previous layout after applying.',
      ),
    )}
  `);
}

/** Takes an order's tap: funding, loading and overwriting at the second one. */
function submit(phone: Phone, action: 'ubFund' | 'ubLoad' | 'ubSave', id: string): void {
  // Undoes orderKey: "4-7-food" gives revision 4, stamp 7 and key "food". The parts themselves
  // must not contain a hyphen.
  const [revision, seen, key = ''] = id.split('-');
  // Stands before the confirmation, so that an outdated tap can neither arm an order nor confirm
  // one.
  if (waiting(phone) || Number(revision) !== record(phone).revision || Number(seen) !== stamp(phone.m)) return;
  const token = { ubFund: '', ubLoad: 'load', ubSave: 'save' }[action] + id;
  // Saving into an empty slot overwrites nothing and therefore skips the second tap.
  const harmless = action === 'ubSave' && !savedLayout(phone, Number(key));
  if (!harmless && !confirmed(phone, token)) return;
  const state = { revision: Number(revision), stamp: Number(seen) };
  // Funding names its link by id, the other two orders name a slot by number. Each carries the
  // revision and stamp the player saw.
  const order: Order =
    action === 'ubFund'
      ? { type: 'urbanFund', id: key, ...state }
      : { type: action === 'ubLoad' ? 'urbanLoad' : 'urbanSave', index: Number(key), ...state };
  ask(phone, 'urban', state.revision, order, ANSWER);
}

export const dialogs: Screens['dialogs'] = {
  ubHome: home,
  ubPlan: planPage,
};

/** A wide link to the feature. */
export function link(phone: Phone, make = go): string {
  // Counts funded links whose buildings are neighbours now: three funded links with one pair apart
  // count as 2.
  const active = record(phone).funded.filter((link) => ready(phone.m, link)).length;
  return make('ubHome', `${headings().ubHome} · ${active}/${LINK_IDS.length}`);
}

/** Draws the plan’s preview. */
function paint(phone: Phone, canvas: HTMLCanvasElement, options: PaintOptions): void {
  // A whole town is too much for every frame.
  if (!options.backdrop) return;
  // Shows the town as it stands when the slot is empty or its plan cannot be fitted.
  const layout = currentPreview(phone)?.layout ?? phone.m.layout;
  // Draws from a shallow copy, so the previewed layout never replaces the real one in phone.m.
  drawBase(canvas, { ...phone.m, layout }, { ...options, zoom: WHOLE_TOWN, top: 10, bottom: 0 });
}

/**
 * The key matches the data-art attribute of the canvas in planPage.
 */
export const canvases: Screens['canvases'] = { urban: paint };

export const taps: Screens['taps'] = {
  ubPick(phone, id) {
    // Converted to a number because the slot is compared strictly with PLANS. It must be set
    // before the dialog opens, since planPage reads it.
    phone.chosen.urban.chosen = Number(id);
    openDialog(phone, 'ubPlan');
  },
  ubBuild: showBuilding,
  ubMove(phone, id) {
    const at = placed(phone, id);
    if (at) beginPlace(phone, id, at);
  },
  // Searches again at the tap instead of trusting the drawn screen; if no closer plot is left,
  // placement starts from the building's own place.
  ubNear(phone, id) {
    const at = placed(phone, id);
    if (at) beginPlace(phone, id, closer(phone, id) || at);
  },
  ubFund: (phone, id) => submit(phone, 'ubFund', id),
  ubLoad: (phone, id) => submit(phone, 'ubLoad', id),
  ubSave: (phone, id) => submit(phone, 'ubSave', id),
};
