import './panel.css';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import type { CityPlansContext, Named, PanelExtension } from '../../phone/kit/context.ts';
import { own } from '../../phone/kit/display.ts';
import { rows } from '../../phone/kit/pieces.ts';
import type { PaintOptions } from '../../phone/kit/state.ts';
import { monuments } from '../plaza/tables.ts';
import {
  fresh,
  type LayoutPreview,
  near,
  nearest,
  other,
  partner,
  preview,
  ready,
  stamp,
  type TownLayout,
  value,
} from './rules.ts';
import { type LinkId, links, PLANS, price } from './tables.ts';

export interface UrbanPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
  /** Whether a building would reach its partner from this plot; may be empty. */
  previewText(building: string, at: Plot): string;
  /** Draws the plan’s preview. */
  paint(canvas: HTMLCanvasElement, options: PaintOptions): void;
}

/** Milliseconds for which a sent order blocks the next one, unless the host answers earlier. */
const ANSWER = 1200;

/** Zoom that shows the whole town. */
const WHOLE_TOWN = 0.32;

const LINK_IDS = Object.keys(links) as LinkId[];
const SLOTS = Array.from({ length: PLANS + 1 }, (_, slot) => slot);

/** Saved layouts of the town, and the buildings that gain from standing close together. */
export function urbanPhone(ui: CityPlansContext): UrbanPanel {
  const { t } = ui;
  /** The plan on the preview page; behind the last one stands the layout before the last load. */
  let chosen = 0;
  /** The confirmation that waits for a second tap. */
  let ask = '';
  /** The record's revision when the last order left, and the monotonic time at which its block ends. */
  let sent = { revision: -1, until: 0 };
  let cache: { key: string; result: LayoutPreview | null } | null = null;

  const record = () => ui.m.urban ?? fresh();
  const waiting = (): boolean => record().revision === sent.revision && performance.now() < sent.until;
  const placed = (id: string): Plot | undefined => own(ui.m.layout, id);

  const headings = () => ({
    ubHome: t('Plans et voisinage', 'Plans and neighbours'),
    ubPlan: t('Aperçu du plan', 'Plan preview'),
  });

  /** A layout can also hold landmarks. */
  const plotName = (id: string): string => ui.label(own<Named>(BUILDINGS, id) ?? own<Named>(monuments, id));
  const linkName = (link: LinkId): string => t(links[link][2], links[link][3]);
  const slotName = (slot: number): string =>
    slot === PLANS ? t('Disposition précédente', 'Previous layout') : `Plan ${slot + 1}`;
  const savedLayout = (slot: number): TownLayout | null => (slot === PLANS ? record().undo : record().plans[slot]);

  /** An order's id names what the player saw, so that a tap on an older screen is ignored. */
  const orderKey = (key: string | number): string => `${record().revision}-${stamp(ui.m)}-${key}`;

  // Plans and links.

  function slots(): string {
    const entry = (slot: number) => {
      const saved = savedLayout(slot);
      const state = saved ? `${Object.keys(saved).length}${t(' emplacements', ' plots')}` : t('Libre', 'Empty');
      return ui.go('ubPick', `${slotName(slot)} · ${state}`, slot);
    };
    return ui.panel(`
      <h3>${t('Mes dispositions', 'My layouts')}</h3>
      <p>${t(
        'Garde trois plans de cette ville. Tu peux revoir les changements avant de les appliquer.',
        'Keep three layouts for this city. Review the changes before applying them.',
      )}</p>
      ${SLOTS.filter((slot) => slot < PLANS || record().undo)
        .map(entry)
        .join('')}
    `);
  }

  const rules = (): string =>
    ui.panel(`
      <h3>${t('Huit voisinages', 'Eight neighbourhoods')}</h3>
      <p>${t(
        'Rapproche les deux bâtiments terminés à six cases ou moins entre leurs centres. La double flèche propose une place. Finance le lien une fois. Le bonus se suspend si tu les sépares et revient dès qu’ils sont voisins.',
        'Bring two completed buildings within six squares of each other, centre to centre. The double arrow suggests a plot. Fund the link once. Separating the buildings pauses the bonus until they are neighbours again.',
      )}</p>
      ${ui.tiny(
        t(
          'Le bonus augmente tous les cinq niveaux du bâtiment le moins avancé. Les travaux en cours gardent leur durée.',
          'The bonus grows every five levels of the lower building. Active jobs keep their deadlines.',
        ),
      )}
    `);

  /** A free place beside the partner. */
  function closer(id: string): Plot | null {
    const at = placed(id);
    const mate = placed(other(id)!);
    return at && mate ? nearest(ui.m.layout, id, at, mate) : null;
  }

  function plotButton(id: string, joined: boolean): string {
    const name = plotName(id);
    if (!placed(id)) return ui.button('ubBuild', name, '', false, id);
    return !joined && closer(id)
      ? ui.button('ubNear', `↔ ${name}`, '', false, id)
      : ui.button('ubMove', name, '', false, id);
  }

  function funding(link: LinkId): string {
    const key = orderKey(link);
    const armed = ask === key;
    const text = armed ? t('Confirmer le financement', 'Confirm funding') : t('Financer une fois', 'Fund once');
    const cls = armed ? 'vr-go vr-wide' : 'vr-blue vr-wide';
    return ui.cost(price) + ui.control('ubFund', text, waiting() || !ui.can(price), key, cls);
  }

  function linkCard(link: LinkId): string {
    const [a, b, , , effectFr, effectEn] = links[link];
    const joined = ready(ui.m, link);
    const funded = record().funded.includes(link);
    const built = ui.m.buildings[a] && ui.m.buildings[b];
    const status = () => {
      if (joined) return funded ? t('Actif', 'Active') : t('À financer', 'Ready');
      return built ? t('Éloignés', 'Too far') : t('À construire', 'Build first');
    };
    const gain = `+${value(ui.m, link)}${link === 'walls' ? ' ' : ' % '}${t(effectFr, effectEn)}`;
    return ui.panel(`
      ${ui.row(`<b>${linkName(link)}</b>`, `<b class="${joined ? 'vr-good' : 'vr-muted'}">${status()}</b>`)}
      <div class="vr-two">${plotButton(a, joined)}${plotButton(b, joined)}</div>
      <p>${gain}</p>
      ${joined && !funded ? funding(link) : ''}
    `);
  }

  function home(): string {
    const joined = LINK_IDS.filter((link) => ready(ui.m, link));
    const apart = LINK_IDS.filter((link) => !joined.includes(link));
    return slots() + rules() + [...joined, ...apart].map(linkCard).join('');
  }

  // One plan.

  function currentPreview(): LayoutPreview | null {
    const saved = savedLayout(chosen);
    const key = JSON.stringify([chosen, record().revision, ui.m.layout, saved]);
    // A plan that cannot be fitted is remembered too: the search is the long part.
    if (cache?.key !== key) cache = { key, result: preview(ui.m, saved) };
    return cache.result;
  }

  /** What applying the plan would change. */
  function changes({ layout, moved, shifted }: LayoutPreview): string {
    const key = orderKey(chosen);
    const armed = ask === `load${key}`;
    const affected = record().funded.filter((link) => ready(ui.m, link) !== ready(ui.m, link, layout));
    const newer = t('Bâtiments ajoutés depuis et replacés automatiquement · ', 'Newer plots moved to make room · ');
    const text = armed ? t('Confirmer cette disposition', 'Confirm this layout') : t('Appliquer', 'Apply');
    return `
      ${rows(
        ui.row(t('Emplacements déplacés', 'Moved plots'), `<b>${moved.length}</b>`),
        ...affected.map((link) =>
          ui.row(
            linkName(link),
            `<b>${ready(ui.m, link, layout) ? t('Activé', 'Enabled') : t('Suspendu', 'Paused')}</b>`,
          ),
        ),
      )}
      ${shifted.length ? `<p>${newer}${shifted.map(plotName).join(', ')}</p>` : ''}
      ${ui.control('ubLoad', text, !moved.length || waiting(), key)}
    `;
  }

  function saveControl(saved: TownLayout | null): string {
    const key = orderKey(chosen);
    const text = () => {
      if (!saved) return t('Enregistrer ma disposition', 'Save current layout');
      return ask === `save${key}`
        ? t('Confirmer le remplacement', 'Confirm overwrite')
        : t('Remplacer par ma ville actuelle', 'Overwrite with current city');
    };
    return ui.control('ubSave', text(), waiting(), key, 'vr-wide');
  }

  function planPage(): string {
    const saved = savedLayout(chosen);
    const result = currentPreview();
    const misfit = t(
      'Aucune disposition automatique trouvée. Essaie de déplacer un bâtiment récent.',
      'No automatic layout found. Try moving a newer building.',
    );
    const state = result ? t('Après application', 'After applying') : t('Ville actuelle', 'Current city');
    return ui.panel(`
      <h3>${slotName(chosen)} · ${state}</h3>
      <canvas class="ub-town" data-art="urban" role="img" aria-label="${state}"></canvas>
      ${result ? changes(result) : saved ? `<p class="vr-note">${misfit}</p>` : ''}
      ${chosen < PLANS ? saveControl(saved) : ''}
      ${ui.tiny(
        t(
          'Les niveaux, chantiers et ressources restent intacts. Après application, tu peux revenir à la disposition précédente.',
          'Levels, jobs and resources stay intact. You can return to the previous layout after applying.',
        ),
      )}
    `);
  }

  /** Takes an order's tap: funding, loading and overwriting at the second one. */
  function submit(action: 'ubFund' | 'ubLoad' | 'ubSave', id: string): void {
    const [revision, seen, key] = id.split('-');
    if (waiting() || Number(revision) !== record().revision || Number(seen) !== stamp(ui.m)) return;
    const token = { ubFund: '', ubLoad: 'load', ubSave: 'save' }[action] + id;
    const harmless = action === 'ubSave' && !savedLayout(Number(key));
    if (ask !== token && !harmless) {
      ask = token;
      return;
    }
    ask = '';
    sent = { revision: Number(revision), until: performance.now() + ANSWER };
    const state = { revision: Number(revision), stamp: Number(seen) };
    if (action === 'ubFund') ui.send({ type: 'urbanFund', id: key, ...state });
    else ui.send({ type: action === 'ubLoad' ? 'urbanLoad' : 'urbanSave', index: Number(key), ...state });
  }

  return {
    headings,
    panels: () => ({ ubHome: home, ubPlan: planPage }),
    link() {
      const active = record().funded.filter((link) => ready(ui.m, link)).length;
      return ui.go('ubHome', `${headings().ubHome} · ${active}/${LINK_IDS.length}`);
    },
    previewText(building, at) {
      const mate = partner(building) && other(building);
      const home = mate ? placed(mate) : undefined;
      if (!mate || !home) return '';
      return near(at, home)
        ? `✓ ${plotName(mate)} · ${t('à portée', 'in range')}`
        : `↔ ${plotName(mate)} · ${t('trop loin', 'too far')}`;
    },
    paint(canvas, options) {
      const layout = currentPreview()?.layout ?? ui.m.layout;
      ui.draw(canvas, { ...ui.m, layout }, { ...options, zoom: WHOLE_TOWN, top: 10, bottom: 0 });
    },
    click(action, id) {
      switch (action) {
        case 'ubPick':
          chosen = Number(id);
          ask = '';
          ui.open('ubPlan');
          return true;
        case 'ubBuild':
          ui.building(id);
          return true;
        case 'ubMove':
        case 'ubNear': {
          const at = placed(id);
          if (at) ui.place(id, (action === 'ubNear' && closer(id)) || at);
          return true;
        }
        case 'ubFund':
        case 'ubLoad':
        case 'ubSave':
          submit(action, id);
          return true;
        default:
          return false;
      }
    },
    reset() {
      cache = null;
      ask = '';
      sent = { revision: -1, until: 0 };
      chosen = 0;
    },
  };
}
