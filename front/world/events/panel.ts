/** What happens on the map, in words: sieges of one's ramparts, encounters, trails, harvests. */
import { GRIDS } from '../../../shared/drawing/sheets.ts';
import { HARVEST } from '../../ground/encounters.ts';
import { esc, grouped } from '../../kit/markup.ts';
import { box, fold, note, section, text } from '../../kit/pieces.ts';
import type { Encounter, PlayerSnapshot, WorldState } from '../../snapshot.ts';
import { quest } from '../../war/week-quests.ts';
import { button, icon, row, timer, words } from '../markup.ts';
import { baseYield, defended, resourceIcon } from '../dispatch/panel.ts';
import { harvestGold, type Point } from '../../ground/geometry.ts';
import { remaining } from '../../ground/position.ts';
import type { TrailOption } from '../../ground/travel.ts';
import { MIN_CRATES } from '../games/escort/tables.ts';
import { FULL_BONUS, PERFECT, SECONDS } from '../games/tables.ts';
import { encounterSprite } from '../landscape/encounter-sprite.ts';
import { gateKey, isFinished, playable, quarry, type RampartGate, ramparts } from './gates.ts';

/**
 * Caps the closing list of `nearby`; the cut comes after sorting, so the nearest unharvested lands
 * are the ones that stay.
 */
const NEAR_LANDS = 5;

/**
 * Straight-line distance in map units. Encounters and territories both carry x and y, so one
 * helper sorts both, and `nearby` prints the rounded result as "cases".
 */
const fromHome = (s: PlayerSnapshot, { x, y }: Point): number => Math.hypot(x - s.world.home.x, y - s.world.home.y);

/**
 * A CSS background-position percentage lines up the same point of image and box, so the last of n
 * cells sits at 100 %, not at (n - 1) / n. In a row of 4, cell 2 gives 100 * 2 / 3, about 66.7 %.
 * The lower bound of 1 keeps a single row or column from dividing by zero.
 */
const share = (step: number, steps: number): number => (100 * step) / Math.max(1, steps - 1);

/**
 * Cells are counted row by row from 0, so the remainder gives the column and the quotient the row.
 * On a sheet of 4 columns and 2 rows, cell 5 is column 1, row 1, placed at 33.3 % and 100 %. The
 * background size blows the sheet up until one cell fills the icon.
 */
export function encounterIcon(e: Encounter): string {
  const [sheet, cell, tint] = encounterSprite(e);
  const [columns, rows] = GRIDS[sheet];
  const place = `${share(cell % columns, columns)}% ${share(Math.floor(cell / columns), rows)}%`;
  return `<i class="wm-event-icon" aria-hidden="true" style="--tint:${tint};background-image:url(/classic/frontier/${sheet}.webp);background-size:${columns * 100}% ${rows * 100}%;background-position:${place}"></i>`;
}

// Ramparts -----------------------------------------------------------------------------------------------------------

export function siegeBanner(s: PlayerSnapshot, clock: number): string {
  // `ramparts` sorts by the end of the siege, so the first playable gate is the most urgent one.
  // Gates with a full score, or with too little time left for a game, are passed over.
  const gate = ramparts(s).find((one) => playable(one, clock));
  const council = 'Conseil mondial';
  // Beside the alert the council button shrinks to an icon, so its name has to move into `title`
  // and `aria-label`.
  if (gate)
    return [
      button(
        { wmGate: gateKey(gate) },
        'wm-banner rp-alert',
        icon(3) + words(`Rempart · ${gate.army.sector}`, `Jouer ${SECONDS.rampart} s · ${timer(gate.threat.until)}`),
      ),
      button({ wmPanel: 'council' }, 'rp-council', icon(1), { title: council, 'aria-label': council }),
    ].join('');
  // The list of worlds may be missing or lack the player's world; a generic word then stands in
  // for the name.
  const world = s.worlds?.find(({ id }) => id === s.player.world)?.name ?? 'Monde';
  return button(
    { wmPanel: 'council' },
    'wm-banner',
    icon(1) + words(esc(world), `Saison ${s.war?.season ?? 1} · ${council}`),
  );
}

export function rampartCard(gate: RampartGate): string {
  const { army, threat, enemyName } = gate;
  const { score, bonus, points, until } = threat;
  // Tested against undefined because a score of 0 is also an attempt: it must show the record and
  // the offer to improve it, not the text for a first try.
  const played = score !== undefined;
  return box(
    'rp-card',
    `<b>Rempart · secteur ${army.sector} · ${timer(until)}</b>`,
    text(
      '',
      `${esc(enemyName)} assiège ta garnison de ${grouped(army.count)} soldats. Arrête les cristaux pour renforcer tes soldats jusqu’au résultat du siège.`,
    ),
    note(
      played
        ? `Record · ${score}/${PERFECT.rampart} · +${bonus} % · +${points} pts si tu restes sur place.`
        : `Jusqu’à +${FULL_BONUS} % de force. Seul ton meilleur score compte.`,
    ),
    isFinished(gate)
      ? text('ok', 'Rempart au maximum.')
      : button(
          { wmGate: gateKey(gate) },
          'go wide',
          `${played ? 'Améliorer mon score' : 'Tenir le rempart'} · ${SECONDS.rampart} s`,
          {
            'data-gate-until': until,
          },
        ),
  );
}

// Encounters ---------------------------------------------------------------------------------------------------------

export function encounterCard(e: Encounter): string {
  // Optional parts are switched with `&&`; the double negation turns a missing time or sector into
  // a plain false. `can` and `mine` are tested independently: a creature or boss already beaten
  // shows its reason and, below it, a training button with the same encounter id.
  const { id, name, sector, goal, moveAt, nextSector } = e;
  return section(
    'wm-event-card',
    box(
      'wm-identity',
      encounterIcon(e),
      box('', `<h3>${esc(name)}</h3><small>Secteur ${sector} · Fin dans ${timer(e.end)}</small>`),
    ),
    text('', esc(e.description)),
    goal > 1 && together(e),
    `<b>${esc(e.reward)}</b>`,
    !!moveAt && !!nextSector && note(`Départ vers le secteur ${nextSector} dans ${timer(moveAt)}`),
    e.can
      ? button({ wmEncounter: id }, 'go wide', esc(e.label), { 'data-wm-sector': sector })
      : text('ok', esc(e.reason || 'Participation enregistrée')),
    e.mine && quarry(e) && button({ wmEncounter: id }, 'btn wide', 'Entraînement · sans récompense'),
    button({ wmClose: true }, 'btn wide', 'Voir sur la carte'),
  );
}

/**
 * The bar is capped at the goal while the text keeps the real count: 5 participants for a goal of
 * 4 fill the bar and read "5 / 4". `encounterCard` asks for this only when the goal is above 1.
 */
const together = ({ goal, progress, done }: Encounter): string =>
  box(
    '',
    `<progress aria-label="Objectif commun" max="${goal}" value="${Math.min(progress, goal)}"></progress>`,
    `<small>${progress} / ${goal} participants · ${done ? 'Objectif atteint' : 'Objectif commun'}</small>`,
  );

/** A beaten creature was driven into another land, which is the one to see. */
export function quarryCard(e: Encounter): string {
  // A hunt that is missing or still running falls back to the encounter's own sector.
  const sector = e.hunt?.status === 'won' ? e.hunt.sector : e.sector;
  return encounterCard(e) + button({ wmConquer: sector }, 'btn wide', `Voir le territoire · ${sector}`);
}

/**
 * Keeps what stands before the first " · "; a name without that separator stays whole. The cut is
 * made before escaping, on the raw name.
 */
const shortName = (name: string): string => esc(name.split(' · ')[0]);

/**
 * The status looks at ownership first and mentions a garrison only on land without an owner. The
 * action is decided the other way round: a reason, a detachment already sent or a garrison reduces
 * it to viewing, even on allied land.
 */
function trailCard(s: PlayerSnapshot, { t, until, sent, ally, reason, normal, travel }: TrailOption): string {
  const garrison = defended(s, t);
  const status = ally ? 'Ton alliance' : t.owner ? 'Terre occupée' : garrison || 'Terre neutre';
  // `sent` yields false and `reason` may be empty; filtering drops both, so no blank line is
  // drawn.
  const notes = [sent && 'Un de tes détachements est déjà engagé ici.', reason].filter(Boolean);
  const action = reason || sent || garrison ? 'Voir le secteur' : ally ? 'Renforcer' : 'Préparer la tarrowen';
  // `remaining` expects an end time and a clock. With the clock at 0 a duration passes as its own
  // end: 90 seconds become 90000 ms counted from 0.
  const time = (seconds: number): string => remaining(seconds * 1000, 0);
  return button(
    { wmConquer: t.id },
    'wm-route',
    [
      `<span class="wm-identity">${resourceIcon(t)}<span>${shortName(t.name)} · <b>${t.id}</b><small>${status}</small></span></span>`,
      `<small>Revenu de base de l’alliance par heure<br>${baseYield(s, t)}</small>`,
      `<b>Trajet ${time(travel)} au lieu de ${time(normal)}</b>`,
      `<small>La piste ferme dans ${timer(until)}</small>`,
      ...notes.map((said) => `<small>${esc(said)}</small>`),
      `<b class="wm-more">${action} ›</b>`,
    ].join(''),
  );
}

export function hunts(s: PlayerSnapshot, trails: TrailOption[]): string {
  // The first trail stays visible and the others go into a fold. Without trails `first` is
  // undefined, and the heading above the hunts disappears together with the trail section.
  const [first, ...others] = trails.map((trail) => trailCard(s, trail));
  const more = others.length > 0 && fold('other-trails', `Autres pistes (${others.length})`, '', ...others);
  const fast = first ? `${section('wm-trails', '<h3>Marche rapide</h3>', first, more)}<h3>Chasses</h3>` : '';
  // `filter` returns a new array, so sorting leaves the snapshot's order alone. False counts as 0
  // and true as 1, which puts hunts still to be done before finished ones, the nearest first
  // within both groups.
  const list = (s.world.encounters ?? [])
    .filter(quarry)
    .sort((a, b) => Number(a.mine) - Number(b.mine) || fromHome(s, a) - fromHome(s, b));
  return fast + list.map(huntRow).join('');
}

/**
 * The order of the tests matters: a finished hunt reads as training whatever its hunt status says,
 * and a fight in progress comes before the labels for boss and solo.
 */
function huntRow(e: Encounter): string {
  const status = e.mine
    ? '✓ Entraînement libre · sans gain'
    : e.hunt?.status === 'active'
      ? 'Reprendre le combat'
      : e.kind === 'boss'
        ? `Défi collectif · ${e.progress}/${e.goal}`
        : 'Chasse en solo';
  // A departure replaces the end time, but only when both its moment and its destination are
  // known.
  const place = e.moveAt && e.nextSector ? ` → ${e.nextSector} dans ${timer(e.moveAt)}` : ` · Fin dans ${timer(e.end)}`;
  return row({ wmEvent: e.id }, encounterIcon(e), esc(e.name), `${status}<br>Secteur ${e.sector}${place}`);
}

export function nearby(s: PlayerSnapshot): string {
  const { encounters = [], chapter, field } = s.world;
  // Copied before sorting, since `sort` would reorder the snapshot's own array.
  const events = [...encounters].sort((a, b) => fromHome(s, a) - fromHome(s, b));
  const convoys = events.filter(({ kind, can }) => kind === 'convoy' && can);
  // An escort already under way wins over a nearer convoy. Otherwise the first one is the nearest,
  // because `events` is sorted.
  const convoy = convoys.find(({ escort }) => escort?.status === 'active') ?? convoys[0];
  const drive = convoy
    ? row(
        { wmDrive: convoy.id },
        encounterIcon(convoy),
        `${esc(convoy.label)} · ${SECONDS.escort} s`,
        `${esc(convoy.name)} · Glisse pour éviter les obstacles et ramasser ${MIN_CRATES} coffres.`,
        'wm-city-link',
        '▶',
      )
    : '';
  const featured = events.find((e) => e.featured && e.can);
  const rows = events.map((e) =>
    row(
      { wmEvent: e.id },
      encounterIcon(e),
      `${e.featured ? '★ ' : ''}${esc(e.name)}${e.mine ? ' ✓' : ''}`,
      `${Math.round(fromHome(s, e))} cases · Secteur ${e.sector} · ${timer(e.end)}`,
    ),
  );
  // A set built from undefined is empty, so a world without `field` lists its lands as unharvested
  // and still to be explored.
  const harvested = new Set(field?.harvested);
  const explored = new Set(field?.explored);
  const lands = (s.social.territories ?? [])
    .filter(({ id }) => !harvested.has(id))
    .sort((a, b) => fromHome(s, a) - fromHome(s, b))
    .slice(0, NEAR_LANDS)
    .map((t) =>
      row(
        { wmGo: t.id },
        resourceIcon(t),
        esc(t.name),
        `Secteur ${t.id} · ${explored.has(t.id) ? 'Récolte' : 'Exploration'} · ${Math.round(fromHome(s, t))} cases`,
      ),
    );
  return `${drive}${quest(chapter, featured, true)}<h3>Événements par distance</h3>${rows.join('') || note('Aucun événement en cours.')}<h3>Terres proches</h3>${lands.join('')}`;
}

/**
 * Exploring is tested first, so it stays on offer when no harvest is left today. A harvested
 * sector then reports itself as done even if harvests remain, and only an explored, unharvested
 * sector depends on `remaining`. The buttons carry no sector number.
 */
export function fieldAction({ field }: WorldState, sector: number): string {
  if (!field) return '';
  const explored = field.explored.includes(sector);
  const action = !explored
    ? button({ wmExplore: true }, 'btn blue wide', 'Explorer gratuitement')
    : field.harvested.includes(sector)
      ? '<b>Récolte terminée pour aujourd’hui</b>'
      : field.remaining
        ? button({ wmHarvest: true }, 'btn blue wide', 'Récolter')
        : note('Reviens demain pour récolter.');
  return section(
    'wm-field',
    `<h3>${explored ? 'Secteur exploré' : 'Reconnaissance'}</h3>`,
    text(
      '',
      `Récolte · ${HARVEST.food} vivres, ${HARVEST.metal} métal et ${harvestGold(sector)} or. Il te reste ${field.remaining} récolte(s) aujourd’hui.`,
    ),
    action,
  );
}
