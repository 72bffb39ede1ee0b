/** The map of the world: its markup, with all panels. `binding.ts` brings it to life. */
import { MINUTE } from '../../../shared/milliseconds.ts';
import { spelled } from '../../../shared/typography.ts';
import './panel.css';
import '../campaign/panel.css';
import '../events/panel.css';
import '../dispatch/panel.css';
import '../dispatch/squads.css';
import { esc, grouped, longDate } from '../../kit/markup.ts';
import { attributes, box, fold, link, note, options, order, submit, text } from '../../kit/pieces.ts';
import { shield } from '../../kit/shield.ts';
import type { PlayerSnapshot } from '../../snapshot.ts';
import { OFFICER } from '../../social/rules.ts';
import { objectives } from '../campaign/panel.ts';
import { conquest } from '../campaign/objective.ts';
import { pursuit, underway } from '../campaign/pursuit.ts';
import { button, cityButton, go, icon, panel, timer } from '../markup.ts';
import type { MapChoices, MapLayer } from '../choices.ts';
import { map } from './state.ts';
import { phases } from '../../ground/siege-orders.ts';
import { defenseCard, defenseRow, shortcut } from '../defense/panel.ts';
import { detachment, rallyCard, resourceIcon } from '../dispatch/panel.ts';
import { quarry, ramparts } from '../events/gates.ts';
import { encounterIcon, hunts, nearby, quarryCard, rampartCard, siegeBanner } from '../events/panel.ts';
import { SECONDS } from '../games/tables.ts';
import { siteList } from '../../outbreak/sites.ts';
import { city, PLACES, SECTORS } from '../../ground/geometry.ts';
import { CAPITAL_DAYS, LANDS_FOR_CAPITAL, PAUSE_MINUTES, REST_MINUTES, SAFE_HOURS } from '../../ground/tarrowen.ts';
import { MARCHES, type TrailOption, trailOptions } from '../../ground/travel.ts';

/** How long the last siege is offered, ms. */
const RECENT = 30 * MINUTE;

/** `settle` has brought the choices up to date. */
export function render(s: PlayerSnapshot): string {
  // The trails are worked out once here, so that the count on the hunting button and the list in
  // its panel agree. Before there are choices the map is an empty string.
  const c = map.choices;
  if (!c) return '';
  const trails = trailOptions(s);
  return `<section class="wm-stage" aria-label="Carte mondiale" data-wm-clock="${s.now}"${c.lens ? ' data-lens' : ''}>${controls(c, s, trails.length)}${panels(c, s, trails)}</section>`;
}

// What lies over the map ---------------------------------------------------------------------------------------------

const CROSSHAIR = 'M12 3v4M12 17v4M3 12h4M17 12h4M12 7a5 5 0 100 10 5 5 0 000-10z';
const FOLDED_MAP = 'M3 6l6-2 6 2 6-2v14l-6 2-6-2-6 2zM9 4v14M15 6v14';

/**
 * The path goes into the markup unescaped: pass only constants such as the two above.
 */
const drawn = (path: string): string => `<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${path}"/></svg>`;

/** In the order in which Tab and the eye go through them. */
function controls(c: MapChoices, s: PlayerSnapshot, trails: number): string {
  // Parts may be missing or empty, as the shortcut without a frontier; the filter at the end drops
  // them. `tracking` is asked only when `pursuit` has nothing to show.
  const { frontier } = s.world;
  return [
    `<canvas class="wm-canvas" aria-label="Carte des ${SECTORS} secteurs. Glisse pour te déplacer, touche une terre pour l’inspecter ou saisis son numéro."></canvas>`,
    box('rp-banner', siegeBanner(s, s.now)),
    overview(c),
    tools(c, s),
    box('wm-actions', conquering(c, s), hunting(s, trails)),
    frontier && shortcut(frontier, encounterIcon),
    box('wm-follow', pursuit(c, s) || tracking(s)),
    '<aside class="wm-destination" aria-live="polite" hidden></aside>',
    box(
      'wm-scale',
      box(
        'wm-zoom',
        button({ wmZoom: 1.42 }, '', '+', { 'aria-label': 'Rapprocher' }),
        button({ wmZoom: 0.7 }, '', '−', { 'aria-label': 'Éloigner' }),
      ),
      button({ wmHome: true }, 'wm-home', `${icon(0)}<span>Ma cité</span>`, { 'aria-label': 'Ma cité' }),
    ),
    box('wm-selection', button({ wmPanel: 'focus' }, 'btn wm-selected', ''), jump(c)),
  ]
    .filter(Boolean)
    .join('');
}

/**
 * The small canvas goes out blank. The lens button states its state as the word true or false,
 * because `aria-expanded` needs a value when closed too.
 */
function overview({ lens }: MapChoices): string {
  const capital = 'Recentrer sur la capitale';
  return box(
    'wm-overview',
    '<canvas class="wm-mini" aria-label="Vue d’ensemble, touche un endroit pour le rejoindre"></canvas>',
    button({ wmCapital: true }, '', 'Capitale', { 'aria-label': capital, title: capital }),
    button({ wmLens: true }, 'wm-lens', drawn(FOLDED_MAP), {
      'aria-label': 'Vue d’ensemble et numéro de secteur',
      'aria-expanded': String(!!lens),
    }),
  );
}

/**
 * The field starts with the chosen sector. Its limits let the browser refuse an empty field, a
 * fraction or a number outside 1 to `SECTORS` before the form is submitted.
 */
function jump({ id }: MapChoices): string {
  const field = attributes({
    class: 'wm-sector',
    'aria-label': 'Numéro de secteur',
    type: 'number',
    inputmode: 'numeric',
    min: 1,
    max: SECTORS,
    required: true,
    value: id,
  });
  const find = 'Localiser le secteur';
  return `<form class="wm-jump"><input${field}><button${attributes({ 'aria-label': find, title: find })}>${drawn(CROSSHAIR)}</button></form>`;
}

/**
 * The button always carries a sector: that of the conquest, or the city's own when there is none.
 */
const conquering = (c: MapChoices, s: PlayerSnapshot): string =>
  button({ wmConquer: conquest(c, s)?.id ?? s.world.home.sector }, 'go wm-conquer', `${icon(7)}Conquérir`);

function hunting(s: PlayerSnapshot, trails: number): string {
  const quarries = s.world.encounters.filter(quarry);
  // An encounter that is not yet the player's own comes first; if all are, the first one still
  // gives the button its icon. Without any quarry there is no button, whatever the number of
  // trails.
  const prey = quarries.find(({ mine }) => !mine) ?? quarries[0];
  if (!prey) return '';
  // No trail shows no number, one reads “1 piste”, three read “3 pistes”.
  const paths = trails ? `<b class="wm-route-count">${trails} ${trails === 1 ? 'piste' : 'pistes'}</b>` : '';
  return button({ wmPanel: 'hunts' }, 'btn wm-hunts', `${encounterIcon(prey)}Chasser${paths}`);
}

function tools(c: MapChoices, s: PlayerSnapshot): string {
  const { armies, rallies } = s.world;
  const own = armies.filter(({ player }) => player === s.player.id).length;
  // One rally that the player has not joined is enough to turn the army button into a call, whose
  // flag then takes the place of the number of armies.
  const calls = rallies.some(({ joined }) => !joined);
  // `key` names the panel to open and must match a key in `panels`. `cell` counts the icons row by
  // row from 0: cell 7 is column 3 of row 1, so its background stands at 100 % and 33.3 %. Name
  // and badge are inserted as markup, unescaped.
  const tool = (key: string, cell: number, name: string, badge = '', look = ''): string =>
    button({ wmPanel: key }, look, `${icon(cell)}<span>${name}</span>${badge}`);
  const count = (n: number): string => (n ? `<b class="count">${n}</b>` : '');
  // The allies' number comes from the same list as their panel. The button for outbreaks has the
  // same condition as its panel: change both together, or it would lead to a panel that is not
  // there.
  return box(
    'wm-tools',
    tool('near', 5, 'À proximité'),
    calls ? tool('army', 7, 'Rallier', '<b class="count wm-call">⚑</b>') : tool('army', 7, 'Armées', count(own)),
    tool('allies', 10, 'Alliés', count(allies(s).length)),
    tool('atlas', 9, atlasName(c)),
    s.war?.outbreak && tool('fronts', 14, 'Foyers', '', 'wm-front-button'),
  );
}

export const atlasName = ({ objective }: MapChoices): string => (objective ? '⚑ Atlas' : 'Atlas');

/** Without an army to follow: the one that is under way, or the last siege. */
function tracking(s: PlayerSnapshot): string {
  const own = s.world.armies.filter(({ player }) => player === s.player.id);
  // One army at most gets the button: the first that is under way, and one that returns only if
  // there is none.
  const active = own.find(underway) ?? own.find(({ phase }) => phase === 'return');
  if (active)
    return button(
      { wmTrack: active.id },
      'btn wm-tracking',
      `${icon(7)}<span>${phases[active.phase]} · ${timer(active.due)}</span>`,
    );
  // The first battle in the list is taken as the last siege. It is offered for less than 30
  // minutes: at 1,799,999 ms it still shows, at 1,800,000 it is gone.
  const last = s.world.battles?.[0];
  if (!last || s.now - last.at >= RECENT) return '';
  return link('battles', 'btn wm-tracking wm-last-battle', `${icon(7)}<span>Dernier siège · ${last.sector}</span>`);
}

// Panels -------------------------------------------------------------------------------------------------------------

const collator = new Intl.Collator('fr');

/**
 * A city comes as a tuple: the player's id at 0, the name at 1, the alliance's id at 2. The
 * player's own city is left out, and without an alliance the list is empty rather than one of all
 * cities that have none.
 */
const allies = (s: PlayerSnapshot) => {
  const alliance = s.social.alliance?.id;
  return alliance ? (s.world.cities ?? []).filter((q) => q[2] === alliance && q[0] !== s.player.id) : [];
};

/**
 * All panels are in the markup at once, each hidden at first. The boxes for focus, visit and
 * council go out empty, as their content is not made here.
 */
function panels(c: MapChoices, s: PlayerSnapshot, trails: TrailOption[]): string {
  const { frontier, encounters } = s.world;
  // A hunt that has ended, or is no longer a quarry, is not found, and its panel then stays empty
  // instead of showing an old card.
  const chosen = encounters.find((e) => e.id === c.hunt && quarry(e));
  return [
    panel('focus', 'Territoire', 10, box('wm-focus')),
    panel('near', 'À proximité', 5, nearby(s) + (frontier ? defenseRow(frontier, encounterIcon) : '')),
    frontier ? panel('defense', 'Défense de la frontière', 3, defenseCard(s, encounterIcon, icon, resourceIcon)) : '',
    panel('hunts', trails.length ? 'Pistes et chasses' : 'Chasses et géant', 7, hunts(s, trails)),
    panel('quarry', 'Sur la piste', 7, chosen ? quarryCard(chosen) : ''),
    panel('allies', 'Cités alliées', 10, allyList(s)),
    panel('visit', 'Visite de cité', 0, box('wm-visit')),
    s.war?.outbreak ? panel('fronts', 'Foyers régionaux', 14, siteList(s.war)) : '',
    panel('atlas', 'Atlas du monde', 9, atlas(c, s)),
    panel('army', 'Mes armées', 7, armyList(c, s)),
    panel('council', 'Conseil mondial', 11, council(s)),
  ].join('');
}

function allyList(s: PlayerSnapshot): string {
  const { alliance, alliances } = s.social;
  if (!alliance)
    return [
      text('', 'Rejoins une alliance pour visiter ses cités et envoyer des provisions.'),
      link('alliance', 'go wide', 'Voir les alliances'),
    ].join('');
  // The badge and its colours are only in the list of all alliances. If the player's is not in it,
  // the name stands without a shield.
  const house = alliances.find(({ id }) => id === alliance.id);
  // Sorting in place is harmless to the snapshot, because `allies` filters into a new array. The
  // collator puts accented names where a French reader looks for them.
  const list = allies(s)
    .sort((a, b) => collator.compare(a[1], b[1]))
    .map((tuple) => cityButton(city(tuple)));
  return [
    `<h3 class="wm-house">${house ? shield(house.badge, house.color) : ''}${esc(alliance.name)}</h3>`,
    note('Choisis une cité pour la situer sur la carte et la visiter.'),
    list.join('') || text('', 'Aucune autre cité dans ton alliance pour le moment.'),
  ].join('');
}

/**
 * The record type demands a label for each `MapLayer`, so a new layer fails the type check until
 * it is named here.
 */
const LAYERS: Record<MapLayer, string> = { political: 'Alliances', terrain: 'Relief', infection: 'Infection' };

function atlas(c: MapChoices, s: PlayerSnapshot): string {
  const { alliance } = s.social;
  // The pin's alliance is renamed `shared`, since `alliance` is already the player's own here;
  // when set, it puts “Alliance” before the label.
  const pins = s.world.pins.map(({ id, sector, label, alliance: shared, player }) => {
    // Whoever set the pin may remove it, and so may a member from the rank of `OFFICER` up.
    // Without an alliance the rank counts as 0.
    const mayRemove = player === s.player.id || (alliance?.rank ?? 0) >= OFFICER;
    return box(
      'wm-pin-row',
      go(sector, `${shared ? 'Alliance · ' : ''}${label}`),
      mayRemove && order('world.unpin', { id }, 'Retirer', 'btn', { about: label }),
    );
  });
  return [
    finder(c),
    '<div class="wm-results" aria-live="polite"></div>',
    box('wm-objectives', objectives(c, s)),
    `<label>Affichage de la carte<select class="wm-layer" aria-label="Affichage">${options(LAYERS, c.layer)}</select></label>`,
    text('muted wm-layer-note'),
    note(
      'Glisse pour te déplacer. Pince ou utilise la molette pour zoomer. Touche un lieu pour l’explorer. La petite carte permet de voyager entre régions.',
    ),
    '<h3>Mes repères</h3>',
    pins.join('') || note('Choisis un territoire puis ouvre Repère et partage pour le retrouver ici.'),
  ].join('');
}

/**
 * The last query is put back into the field, so that a new rendering does not empty it. The
 * field's id must stay the one that the label names.
 */
function finder({ query }: MapChoices): string {
  const field = attributes({
    id: 'wm-query',
    class: 'wm-query',
    name: 'wm-search',
    type: 'search',
    placeholder: 'Ex. Cristaux ou 250 262',
    value: query,
  });
  return `<form class="wm-search"><label for="wm-query">Cité, alliance, ressource ou coordonnées</label><input${field}>${submit('Chercher', 'btn blue')}</form>`;
}

function armyList(c: MapChoices, s: PlayerSnapshot): string {
  const { available, rallies, armies, reports } = s.world;
  const own = armies.filter(({ player }) => player === s.player.id);
  // Only these get a button that locates them; an army in any other phase appears among the
  // detachments alone.
  const moving = own.filter((army) => underway(army) || army.phase === 'return');
  // The report's own text is renamed because `text` is the function that wraps it, and it is
  // escaped because that function is given markup here.
  const news = reports.map(({ at, text: said }) =>
    text('', `<small class="muted">${longDate(at)}</small><br>${esc(said)}`),
  );
  // Calls to rally and sieges come before the player's own detachments. The joined list is an
  // empty string when there are none, which lets the note take its place.
  return [
    text('wm-free', `${icon(7)}<span><b>${grouped(available)}</b> soldats disponibles dans la cité.</span>`),
    ...rallies.map((rally) => rallyCard(c, rally, s)),
    ...ramparts(s).map(rampartCard),
    own.map((army) => detachment(c, army, s.now)).join('') || note('Aucun détachement en mission.'),
    link('battles', 'btn wide', 'Bilans de bataille'),
    button({ wmPractice: true }, 'btn wide', `Rempart · S’entraîner ${SECONDS.rampart} s`),
    note('Quand un adversaire assiège une terre où tu as une garnison, joue ici pour renforcer tes soldats.'),
    ...moving.map(({ id, phase, due }) =>
      button({ wmTrack: id }, 'btn wide', `Localiser · ${phases[phase]} · ${timer(due)}`),
    ),
    fold('march-reports', 'Rapports de marche', '', news.join('') || text('', 'Aucun rapport.')),
    fold('march-rules', 'Règles de tarrowen', '', ...RULES.map((rule) => text('', rule))),
  ].join('');
}

/**
 * Numbers come from the constants of the game's rules, so the text follows when they change.
 * `armyList` reads this list only while rendering; code that runs above it as the module loads
 * could not.
 */
const RULES = [
  `Choisis librement la première terre. Les suivantes doivent partager un côté avec tes terres. Une tarrowen protège le secteur ${SAFE_HOURS} h. Attends ${spelled(PAUSE_MINUTES)} minutes avant d’attaquer une terre occupée. Tu peux avancer tout de suite en terre neutre. La capitale mondiale ouvre les jours ${CAPITAL_DAYS.join(' et ')} si ton alliance possède ${spelled(LANDS_FOR_CAPITAL)} terres.`,
  `Mobilise des soldats de la cité. Jusqu’à ${spelled(MARCHES)} détachements peuvent partir. Pour changer de cible sans rentrer, touche Redéployer, puis une terre. Le trajet repart de la position actuelle du détachement. Les renforts arrivés dans la minute du siège combattent ensemble. La défense gagne les égalités. Le vainqueur tient la position. Le perdant récupère ses soldats après le trajet et ${spelled(REST_MINUTES)} minutes de repos.`,
];

/**
 * Each value has a substitute: “Monde” when the player's world is not listed, season 1 without a
 * war, 0 cities without a list. The 25 regions are written by hand, whereas places and sectors
 * come from constants.
 */
const council = (s: PlayerSnapshot): string => {
  const name = s.worlds?.find(({ id }) => id === s.player.world)?.name ?? 'Monde';
  return [
    text('', `<b>${esc(name)} · Saison ${s.war?.season ?? 1}</b>`),
    note(`${s.world.cities?.length ?? 0} / ${grouped(PLACES)} cités · 25 régions · ${SECTORS} secteurs`),
    box('wm-council'),
  ].join('');
};
