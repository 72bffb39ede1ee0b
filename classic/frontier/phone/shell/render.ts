import { own } from '../kit/display.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { button, esc, icon, line, meter } from '../kit/markup.ts';
import { outOfStep, syncBack } from './back-gesture.ts';
import { ALWAYS, SECTIONS } from '../guide/tables.ts';
import { set } from '../kit/patch.ts';
import type { Resource, Shell, Tab } from '../kit/state.ts';
import { tabs } from '../kit/tables.ts';

const STOCKS: Resource[] = ['food', 'metal', 'cores', 'troops'];

/** Builds the phone's four regions from snapshot and state, and applies what has changed. */
export function renderer(shell: Shell): () => void {
  const { state, regions, screens, embedded, t, n } = shell;
  const compact = new Intl.NumberFormat(shell.lang === 'en' ? 'en-US' : 'fr-CA', {
    notation: 'compact',
    maximumFractionDigits: 1,
  });
  /** The markup that each region shows. */
  const shown = { top: '', scroll: '', nav: '', modal: '' };
  let lastAlert = '';
  /** The dialog whose scroll position was last set. */
  let opened = '';
  /** What had the focus when the first dialog opened. */
  let opener: Element | null = null;

  // Head.

  function avatar(): string {
    const { battle } = state;
    const hero = (battle ? battle.heroes[0] : shell.m.squad[0]) ?? 'nova';
    const face = shell.art(hero) + `<span class="vr-level">${shell.m.buildings.hq}</span>`;
    return button('profileHero', face, 'vr-avatar', !!battle, '', `aria-label="${t('Mes héros', 'My heroes')}"`);
  }

  function identity(): string {
    const { battle, journalReturn } = state;
    const name = (title: string, note: string) => `<span class="vr-name"><b>${title}</b><small>${note}</small></span>`;
    if (battle) {
      const heroes = battle.heroes.map((hero) => shell.label(own(HEROES, hero))).join(' · ');
      return name(`${shell.armyName(battle.army)} · ${n(battle.count)}`, heroes);
    }
    if (journalReturn) {
      const target = journalReturn.dialog === 'msBook' ? 'Journal' : t('Retour', 'Back');
      return button('returnJournal', `‹ ${target}`, 'vr-return');
    }
    const { world, day = 1 } = shell.mainFront();
    const when = embedded
      ? `${esc(world || t('Monde', 'World'))} · J${day}`
      : `S${shell.v.season} · ${shell.clock(shell.v.left)}`;
    return name(
      screens.bases.badge(shell.m as { badge: number | null }) + esc(shell.m.name),
      `⚡ ${n(shell.m.power)} · ${when}`,
    );
  }

  function stocks(): string {
    const held = (key: Resource) => (key === 'troops' ? shell.m.available : shell.m[key]);
    const chip = (key: Resource) => {
      const amount = held(key);
      const capacity = key === 'troops' ? `<small>/${compact.format(shell.m.capacity)}</small>` : '';
      const shownAmount = compact.format(Math.floor(amount));
      return `<span class="vr-num ${key}" title="${shell.resource(key)} · ${n(amount)}">${icon(key)}${shownAmount}${capacity}</span>`;
    };
    const spoken = STOCKS.map((key) => `${shell.resource(key)} ${n(held(key))}`).join(', ');
    return button('treasury', STOCKS.map(chip).join(''), 'vr-stocks', false, '', `aria-label="${spoken}"`);
  }

  function tools(): string {
    const { battle, placement, laneSound } = state;
    const help = t('Guide et sortie', 'Guide and exit');
    const menu = button(
      'help',
      battle || placement ? line('help') : `${line('menu')}<span>Menu</span>`,
      'vr-plate vr-tool',
      false,
      '',
      battle || placement ? `aria-label="${help}"` : '',
    );
    if (placement) return menu;
    if (battle) {
      const name = t('Effets sonores', 'Sound effects');
      const attributes = `aria-label="${name}" aria-pressed="${laneSound}"`;
      return button('laneSound', line(laneSound ? 'sound' : 'muted'), 'vr-plate vr-tool', false, '', attributes) + menu;
    }
    const tasks = `${icon('journal')}<span>${t('À faire', 'Tasks')}</span>${shell.countBadge(shell.mailboxCount())}`;
    return button('mailbox', tasks, 'vr-plate vr-tool') + menu;
  }

  function titanBar(): string {
    const { titan } = shell.v;
    if (!titan || state.battle?.titan?.id !== titan.id) return '';
    return `<div class="vr-titanbar danger"><b>${shell.label(titan)}</b><span>${n(titan.hp)} / ${n(titan.max)}</span>${meter(titan.hp / Math.max(1, titan.max))}</div>`;
  }

  function ribbon(): string {
    const { battle, placement, tab, clearMap } = state;
    const inCity = tab === 'base' && !battle && !placement && !clearMap;
    const content = screens.alerts.alerts() + shell.strip() + (inCity ? shell.panels.guide.favoriteBar() : '');
    const review = !embedded && tab === 'base' && !placement && !clearMap ? shell.panels.tarrowen.endCard() : '';
    return (content && `<div class="vr-ribbon">${content}</div>`) + review;
  }

  const head = (): string =>
    `<div class="vr-bar"><div class="vr-plate vr-who">${avatar()}${identity()}</div>${state.battle ? '' : stocks()}${tools()}</div>${titanBar()}${ribbon()}`;

  // Bottom bar.

  const tabIcons: Record<Tab, string> = {
    base: 'base',
    world: 'world',
    heroes: 'heroes',
    alliance: 'alliance',
    season: 'season',
  };

  /** The tab holds something that wants attention. */
  function noticed(tab: Tab): boolean {
    const counts = shell.counts();
    if (tab === 'heroes') return counts.heroes > 0 || counts.jrBook > 0;
    if (tab === 'season') {
      const chests = !embedded && counts.pzVisits > 0;
      return counts.season > 0 || counts.dailies > 0 || chests || !!shell.m.operationsBook?.ready;
    }
    return tab === 'alliance' && (counts.twRoom > 0 || shell.v.rallies.some((rally) => screens.bases.relevant(rally)));
  }

  const tabButton = (tab: Tab): string =>
    button(
      tab,
      `${icon(tabIcons[tab])}<span>${t(...tabs[tab])}</span>${shell.noticeDot(noticed(tab))}`,
      '',
      false,
      '',
      state.tab === tab ? 'aria-current="page"' : '',
    );

  function dispatchButton(): string {
    const inner = (key: string, title: string, note: string, dot: boolean) =>
      `${icon(key)}<span>${title}</span><small>${note}</small>${shell.noticeDot(dot)}`;
    const unread = shell.unread();
    if (embedded && state.tab === 'base') {
      const { pending = false, next } = shell.mainFront();
      const title = pending ? t('Ton retour', 'Welcome back') : t('Mon bilan', 'My summary');
      const note = esc(next) || t('Cité et monde', 'City and world');
      return button('dominion', inner('journal', title, note, pending || unread > 0), 'vr-dispatch', false, 'brief');
    }
    const [newest] = shell.messages();
    const none = embedded ? t('Aucun rapport', 'No reports yet') : t('Aucun rapport pour le moment', 'No reports yet');
    const note = shell.newAway() ? t('Bilan du retour', 'While away') : shell.label(newest) || none;
    const title = t('Rapports', 'Reports') + (unread ? ` · ${unread}` : '');
    return button('reports', inner('mail', title, note, unread > 0), 'vr-dispatch');
  }

  function inventoryButton(): string {
    const count = Math.max(0, Math.floor(shell.mainFront().inventoryCount ?? 0));
    const badge = count ? `<span class="vr-count vr-item-count">${count > 99 ? '99+' : count}</span>` : '';
    return button(
      'dominion',
      `${icon('chest')}<span>${t('Inventaire', 'Inventory')}</span>${badge}`,
      '',
      false,
      'inventory',
    );
  }

  function bar(): string {
    if (state.battle || state.placement) return '';
    const inScene = state.tab === 'base' || state.tab === 'world';
    const opposite = tabButton(state.tab === 'base' ? 'world' : 'base');
    if (!embedded) {
      return inScene
        ? tabButton('heroes') + tabButton('season') + dispatchButton() + tabButton('alliance') + opposite
        : (Object.keys(tabs) as Tab[]).map(tabButton).join('');
    }
    const varrows = shell.strategic('war', 'tarrowen', 'Varrows');
    const alliance = shell.strategic('alliance', 'alliance', 'Alliance');
    const world = shell.strategic('map', 'world', t('Monde', 'World'));
    if (!inScene) {
      const back = button('base', `${icon('base')}<span>← ${t('Retour', 'Back')}</span>`);
      return back + tabButton('heroes') + varrows + alliance + world;
    }
    const inCity = state.tab === 'base';
    const inventory = inCity ? inventoryButton() : '';
    return (
      tabButton('heroes') + varrows + dispatchButton() + inventory + alliance + (inCity ? world : tabButton('base'))
    );
  }

  const bodies: Record<Tab, () => string> = {
    base: () => screens.city.base(),
    world: () => screens.world.world(),
    heroes: () => screens.heroes.heroes(),
    alliance: () => screens.alliance.groups(),
    season: () => screens.season.season(),
  };

  // Applying.

  /** The buttons that lead to activities whose screen is still to come; they are not shown. */
  function deadEnds(): string {
    const headings = shell.headings();
    return SECTIONS.flatMap(({ places }) => places)
      .filter(({ id }) => !ALWAYS.has(id) && !Object.hasOwn(headings, id))
      .map(({ id }) => `[data-act="${id}"],[data-act="msGo"][data-id="${id}"]`)
      .join();
  }

  let unfinished: string | undefined;

  /** True when the region's markup has changed. */
  function apply(region: keyof typeof shown, markup: string): boolean {
    if (shown[region] === markup) return false;
    shown[region] = markup;
    // Panels write percentages as French does, with a space.
    const text = shell.lang === 'en' ? markup.replace(/(\d)\s%/g, '$1%') : markup;
    set(regions[region], text, (unfinished ??= embedded ? '' : deadEnds()));
    return true;
  }

  function toast(now: number): void {
    const { offline, paused } = shell.v;
    const hidden = state.dialog === 'laneResult' && !shell.unavailable();
    const noted = now < state.until && !hidden ? state.message : '';
    const text = offline
      ? t('Reconnexion…', 'Reconnecting…')
      : paused
        ? t('En pause sur le mur', 'Paused on the wall')
        : noted;
    const { toast: element } = shell;
    if (element.textContent !== text) element.textContent = text;
    element.hidden = !text;
    element.classList.toggle('offline', !!offline);
    element.classList.toggle('paused', !offline && !!paused);
  }

  /** Brings the head back to its start when another alert has come first. */
  function showFirstAlert(): void {
    const first = regions.top.querySelector<HTMLElement>('.vr-ribbon button');
    const alert = first?.classList.contains('vr-alert') ? `${first.dataset.act}/${first.dataset.id}` : '';
    if (alert === lastAlert) return;
    lastAlert = alert;
    regions.top.querySelector('.vr-ribbon')?.scrollTo({ left: 0 });
    regions.top.scrollTop = 0;
  }

  /** Places the open dialog's content, and moves the keyboard into a dialog and out again. */
  function settleDialog(): void {
    const { dialog } = state;
    const content = regions.modal.querySelector<HTMLElement>('.vr-content');
    if (content && (dialog !== opened || state.returnScroll !== null)) content.scrollTop = state.returnScroll ?? 0;
    state.returnScroll = null;
    if (dialog === opened) return;
    for (const region of [regions.top, regions.scroll, regions.nav]) region.inert = !!dialog;
    if (!opened) opener = document.activeElement;
    opened = dialog;
    if (dialog) content?.focus({ preventScroll: true });
    else if (opener?.isConnected) (opener as HTMLElement).focus({ preventScroll: true });
  }

  /** Keys only reach the phone while the focus is inside. */
  function holdFocus(): void {
    if (document.hasFocus() && document.activeElement === document.body) shell.root.focus({ preventScroll: true });
  }

  return () => {
    if (!state.v) return;
    const now = performance.now();
    if (!state.dialog) state.trail = [];
    shell.markReportsRead();
    state.renders++;
    state.lastRender = now;

    const { root } = shell;
    const { battle, placement, tab } = state;
    root.dataset.scene = battle ? 'battle' : tab;
    root.classList.toggle('vr-outpost', tab === 'base' && !battle && !placement);
    root.classList.toggle('vr-clear', state.clearMap && !placement);
    regions.nav.hidden = !!(battle || placement);

    const headChanged = apply('top', head());
    if (apply('scroll', battle ? screens.lane.fight() : bodies[tab]())) shell.forgetCover();
    apply('nav', bar());
    regions.modal.hidden = !state.dialog;
    apply('modal', screens.popup.popup());
    if (headChanged) showFirstAlert();
    toast(now);
    screens.film.renderFilm();

    const layered = !!(state.dialog || state.film || placement || (state.journalReturn && !battle));
    const handler = layered ? shell.dismissOverlay : null;
    if (outOfStep(handler)) syncBack(handler);

    const slider = root.querySelector<HTMLInputElement>('input[data-count]');
    if (slider) slider.value = String(state.amount);
    settleDialog();
    holdFocus();
  };
}
