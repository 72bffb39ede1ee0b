/*
 * Turns the shell's state into HTML strings; a press is described only by the action name and id
 * given to each button. Running operations pass through one pair of functions for label and time,
 * which tell marches from battles by their fields. The embedded menu joins the player's snapshot
 * with a context that is read as JSON from an attribute of the document element. Snapshot, panels
 * and operations are looked up on the shell at each call, since they change or join after this
 * factory has run.
 */
import type { PublicMarch } from '../../engine/snapshots.ts';
import { keep } from '../kit/display.ts';
import { button, clock, esc, icon, meter } from '../kit/markup.ts';
import type { Chrome, MainFrontContext, Operation, Shell } from '../kit/state.ts';
import { orders } from '../kit/tables.ts';

/** A garrison shows its countdown only while its end is this near, in seconds. */
const GUARD_COUNTDOWN = 181;

/** Dock captions that a phone has no room for. */
const shortCaptions: Record<string, [fr: string, en: string]> = {
  command: ['Mon QG', 'My HQ'],
  exBook: ['Expéd.', 'Stages'],
  pgArmy: ['Grades', 'Ranks'],
};

/** Pages of the main front that its menu lists, with their icons. */
const pages: [page: string, icon: string, fr: string, en: string][] = [
  ['brief', 'season', 'Mon bilan', 'My summary'],
  ['map', 'world', 'Monde', 'World'],
  ['alliance', 'alliance', 'Alliance', 'Alliance'],
  ['chat', 'mail', 'Chat', 'Chat'],
  ['expeditions', 'tarrowen', 'Expéditions', 'Expeditions'],
  ['guide', 'journal', 'Guide d’Ise', 'Ise’s guide'],
  ['rank', 'rank', 'Palmarès', 'Rankings'],
  ['shop', 'gift', 'Boutique', 'Shop'],
  ['profile', 'heroes', 'Profil', 'Profile'],
];

/**
 * Goes by the presence of the field, not its value. Giving battles a kind field would send them
 * down the march branches, which read end instead of duration and t.
 */
export const isMarch = (order: Operation): order is PublicMarch => 'kind' in order;

/** Badges, shortcuts, the operations strip and the menu of the embedded mode. */
export function chrome(shell: Shell): Chrome {
  // Taken out while the shell is still being assembled, so these three must be on it before chrome
  // is called. What joins later has to be read through shell.
  const { t, n, state } = shell;

  // Zero gives an empty string, so callers can append the result without a test; 99 shows as 99
  // and 100 as 99+.
  const countBadge = (count: number) => (count ? `<span class="vr-count">${count > 99 ? '99+' : count}</span>` : '');
  const noticeDot = (on: boolean) => (on ? '<span class="vr-dot"></span>' : '');

  const contextText = () => document.documentElement.dataset.context ?? '';
  // An absent or empty attribute is parsed as an empty object, so any field may be undefined and
  // readers supply their own defaults.
  const mainFront = keep(contextText, (): MainFrontContext => JSON.parse(contextText() || '{}') as MainFrontContext);

  const strategic: Chrome['strategic'] = (page, key, title) =>
    button('dominion', `${icon(key)}<span>${title}</span>`, '', false, page);

  // An empty info yields an empty string rather than an empty small element, and an undefined
  // count falls back to 0, which shows no badge.
  const launch: Chrome['launch'] = (action, key, name, info = '', id = '', count = 0) =>
    button(
      action,
      `${icon(key)}<span class="vr-flex"><b>${name}</b>${info && `<small>${info}</small>`}</span>${countBadge(count)}`,
      'vr-launch',
      false,
      id,
    );

  // Both captions go into the markup under their own classes. The aria-label carries the full text
  // and replaces the content as the button's spoken name, so the two captions are not read out
  // together.
  const dock: Chrome['dock'] = (action, key, text, notice = false, id = '') => {
    // An own-property test, so an action named like something every object inherits is not
    // mistaken for a caption.
    const short = Object.hasOwn(shortCaptions, action) ? t(...shortCaptions[action]) : '';
    const caption = short
      ? `<span class="long">${text}</span><span class="short">${short}</span>`
      : `<span>${text}</span>`;
    // A number becomes a count and a boolean a dot: 3 shows 3, true shows the dot, 0 and false
    // show nothing.
    const mark = typeof notice === 'number' ? countBadge(notice) : noticeDot(notice);
    return button(action, icon(key) + caption + mark, 'vr-dock', false, id, `aria-label="${text}"`);
  };

  function orderLabel(order: Operation): string {
    if (isMarch(order)) {
      if (order.kind === 'convoy') return order.escort ? t('Escorte', 'Escort') : t('Interception', 'Intercept');
      // A kind without an entry in the table gets an empty label instead of failing on the spread.
      return Object.hasOwn(orders, order.kind) ? t(...orders[order.kind]) : '';
    }
    const { expedition: run } = order;
    if (run) {
      // Site is compared with undefined because 0 is a value too. Runs with neither trail nor site
      // are named by their stage number.
      return run.trail || run.site !== undefined ? shell.label(run) : `${t('Expédition', 'Expedition')} ${run.stage}`;
    }
    return order.titan ? t('Chasse', 'Hunt') : t('Assaut', 'Battle');
  }

  function orderTime(order: Operation): string {
    // Battles count elapsed time up to a duration, so 90 with t at 30 leaves 60. Marches carry an
    // end on the snapshot's clock, from which v.time is taken.
    if (!isMarch(order)) return clock(order.duration - order.t);
    const left = order.end - shell.v.time;
    // With 200 seconds left a guard reads Stationed; from 181 down it shows the clock. Other
    // marches show it throughout.
    return order.kind === 'guard' && left > GUARD_COUNTDOWN ? t('En poste', 'Stationed') : clock(left);
  }

  function operationButton(order: Operation): string {
    // An expedition battle shows no coordinates; marches and other battles name their tile.
    const solo = !isMarch(order) && !!order.expedition;
    const place = solo ? '' : ` · ${shell.coords(order.tile)}`;
    // Armies count from 0 here and in the button's id, while the label adds 1. A null watching
    // matches none of them.
    const followed = order.army === state.watching;
    return button(
      'operation',
      `<b>${order.army + 1}</b>${orderLabel(order)}${place} <time>${orderTime(order)}</time>`,
      followed ? 'on' : '',
      false,
      order.army,
    );
  }

  function strip(): string {
    const running = shell.operations();
    // During a battle the strip goes only if a single operation is running; with two or more it
    // stays, so the others remain in reach.
    if (!running.length || state.placement || (state.battle && running.length === 1)) return '';
    return `<div class="vr-strip">${running.map(operationButton).join('')}</div>`;
  }

  function warBanner(context: MainFrontContext): string {
    const { world, scenario, season = 1, week = 1, day = 1, enemy, infection } = context;
    const phase =
      day === 6
        ? t('Invasion', 'Invasion')
        : day === 7
          ? t('Bilan de guerre', 'War results')
          : t('Confinement', 'Containment');
    const place = esc(world || t('Monde', 'World')) + (scenario ? t(' · Essai', ' · Test') : '');
    const date = `${t('Saison', 'Season')} ${season} · ${t('Sem.', 'Wk')} ${week} · J${day}`;
    // Clamped before rounding: 120 becomes 100, and 47.6 becomes 48 with the meter at 0.48. A
    // missing value becomes 0 here, but the finite test below then leaves out both lines, while a
    // real 0 is shown.
    const spread = Math.round(Math.min(100, Math.max(0, infection ?? 0)));
    return button(
      'dominion',
      `<small>${place} · ${date}</small>
      <b>${t('Guerre des Varrow', 'Varrow War')}</b>
      <span>${phase}${enemy ? ` · ${esc(enemy)}` : ''}</span>
      ${Number.isFinite(infection) ? `<span>Infection ${spread} %</span><span class="varrow">${meter(spread / 100)}</span>` : ''}`,
      'vr-warbanner',
      false,
      'war',
    );
  }

  /** Food and metal from the main front, for its gold. */
  function supplies(): string {
    // The amount is granted of food and metal alike. The flag passed to control turns true only
    // when gold is below the cost, so 50 gold against a cost of 50 leaves it false.
    const { strategicGold = 0, supplyCost = 0, supplyAmount = 0 } = shell.v;
    const amount = `${n(supplyAmount)} ${shell.resource('food')} + ${n(supplyAmount)} ${shell.resource('metal')}`;
    return shell.panel(`
      <p><b>${n(strategicGold)}</b>${t(' or disponible', ' gold available')}</p>
      ${shell.tiny(`${t('Jusqu’à', 'Up to')} ${amount}`)}
      ${shell.control('vdSupply', `${t('Ravitaillement', 'Resupply')}<small>${n(supplyCost)}${t(' or', ' gold')}</small>`, strategicGold < supplyCost)}
    `);
  }

  function worldMenu(): string {
    // Read once, so the banner and the rest of the menu come from the same context.
    const context = mainFront();
    const { updateVersion, alliance, announcement, admin } = context;
    const objective = shell.panels.missions.objective();
    const merit = `<b>${n(shell.v.hqMerit)}</b>${t(' de mérite.', ' merit.')}`;
    // With an updateVersion the first entry is a link whose target is the topmost window, not the
    // frame; without one it is a button that asks for the update page.
    return `
      ${warBanner(context)}
      ${
        updateVersion
          ? `<a class="vr-note" href="/android.apk" target="_top">${t('Mettre à jour', 'Update')} · ${esc(updateVersion)}</a>`
          : button('dominion', t('Mise à jour Android', 'Android update'), 'vr-wide', false, 'update')
      }
      ${button('center', t('Recentrer ma ville', 'Recenter city'), 'vr-wide')}
      ${shell.panels.guide.foldButton()}
      ${launch('msBook', 'journal', t('Missions de cité', 'City missions'), objective.title, '', shell.m.operationsBook?.ready)}
      <p><b>Alliance · ${esc(alliance) || t('Aucune', 'None')}</b><br>${t(
        'Retrouve les bases de tes alliés sur la carte, visite leur cité et apporte du ravitaillement.',
        'Find allied bases on the map, visit their cities and send supplies.',
      )}</p>
      ${announcement ? shell.panel(`${shell.tiny(t('Annonce du monde', 'World news'))}<p>${esc(announcement)}</p>`) : ''}
      <div class="vr-grid vr-pages">${pages.map(([page, key, fr, en]) => strategic(page, key, t(fr, en))).join('')}</div>
      ${supplies()}
      <p>${t('Chaque nouveau niveau record du QG rapporte ', 'Each new HQ level record earns ')}${merit}</p>
      ${admin ? button('dominion', 'Administration', 'vr-wide', false, 'admin') : ''}
    `;
  }

  // mainFront is handed out as well, so other members can use the same kept context instead of
  // parsing the attribute themselves.
  return {
    countBadge,
    noticeDot,
    launch,
    dock,
    jumpTo: (anchor, text) => button('gdJump', `${text} ↓`, 'vr-wide vr-open', false, anchor),
    shortcuts: (markup) => `<div class="vr-links">${markup}</div>`,
    guideLinks: () =>
      `<div class="gd-links">${shell.go('firstSteps', t('Premiers pas', 'Getting started'))}${shell.go('gdDirectory', t('Activités ★', 'Activities ★'))}</div>`,
    strategic,
    orderLabel,
    orderTime,
    strip,
    worldMenu,
    mainFront,
  };
}
