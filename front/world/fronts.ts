/** The outbreak on the map: the panel of its sites, and what a commander can do in one of them. */
import { esc, longDate } from '../kit/markup.ts';
import { localPct, reliefName, stageName } from '../outbreak/names.ts';
import { mine, reduction, village } from '../outbreak/rules.ts';
import type { Outbreak, OutbreakSite, WarAction, WarState } from '../snapshot.ts';
import { go, icon } from './map/markup.ts';
import { COLUMNS } from '../ground/geometry.ts';

/**
 * Compared with `war.day`, in which 1 stands for Monday: `priority` shows the relief text under 1
 * and opens the vote under 3.
 */
const WEDNESDAY = 3;
/**
 * The order matters: a job's position is the `kind` that `listed` takes from an operation's slot
 * and hands to `reduction` and `site.links`. Moving an entry would put the wrong name and effect
 * on a button.
 */
const JOBS = [
  { name: 'Baliser', cell: 10, effect: 'Bloque la sortie pendant une vague' },
  { name: 'Traiter', cell: 6, effect: 'Réduit fortement ce foyer' },
  { name: 'Ravitailler', cell: 7, effect: 'Bloque les arrivées pendant deux vagues' },
];

/**
 * The hidden key in `fronts` and the buttons in `listed` both draw on this filter, so a change in
 * the day's operations reaches both.
 */
const operations = ({ actions }: WarState): WarAction[] => actions.filter(({ data }) => data.kind === 'event');

function receipt({ last }: Outbreak): string {
  if (!last) return '';
  const linked = last.linked ? ' · Coopération +10 % sur la réduction mondiale' : '';
  return `<p class="wm-receipt">Dernière intervention · ${reliefName(last.sector)}<br>${localPct(last.before)} → ${localPct(last.after)}${linked}</p>`;
}

/** The vote on who is relieved, as far as the week has come. */
function priority({ day, outbreak }: WarState): string {
  // The assertion holds because `fronts` returns before calling this when there is no outbreak.
  // `mine` and `village` are renamed here since the imported constants of the same names are the
  // sectors' ids, while these two are the votes for them.
  const { previous, vote, choice, mine: convoy, village: refuge } = outbreak!;
  // On a Monday without a sector from last week this falls through to the next test and shows the
  // plain announcement.
  if (day === 1 && previous)
    return `<p>Les rescapés de la semaine passée renforcent chaque intervention locale ici lundi.</p>${go(previous, reliefName(previous))}`;
  if (day < WEDNESDAY) return '<p>Mercredi, les commandants choisiront entre le convoi minier et le refuge.</p>';
  // The tally opens each of the remaining texts: the open vote on Wednesday, then the outcome with
  // or without a chosen sector.
  const votes = `<p>Secours du mercredi · Convoi ${convoy} / Refuge ${refuge}</p>`;
  if (day === WEDNESDAY) {
    const own = vote
      ? `Ton choix · <b>${reliefName(vote)}</b>`
      : 'Interviens au convoi ou au refuge pour voter une fois. Les autres secteurs restent neutres.';
    return `${votes}<p>${own}</p><div class="wm-pair">${go(mine, 'Convoi · or')}${go(village, 'Refuge · mérite')}</div><p class="muted">La majorité protège un secteur dès jeudi. Réparer dimanche rapporte alors 2 or ou 2 mérite de plus. Égalité sans prime.</p>`;
  }
  return choice
    ? `${votes}${go(choice, `${reliefName(choice)} · protégé`)}<p class="muted">−8 points par vague dès jeudi. Répare dimanche pour gagner aussi ${choice === mine ? '2 or' : '2 mérite'}. Lundi prochain, les rescapés renforceront ce secteur.</p>`
    : `${votes}<p>Aucune majorité mercredi. Aucun secteur prioritaire cette semaine.</p>`;
}

/** With the forecast board only its hidden key: any change of it renders the map again. */
export function fronts(war: WarState): string {
  const { outbreak, self } = war;
  if (!outbreak) return '';
  // A revision means that the board shows the outbreak, so the panel shrinks to its hidden key and
  // `intervention` offers a button to the board.
  if (outbreak.revision) {
    // The key joins the revision, the time of the last intervention, the slots on offer and the
    // world's infection as text. An infection that moves too little to alter its displayed
    // percentage leaves the key as it was.
    const slots = operations(war).map(({ data }) => data.slot);
    return `<span hidden>${esc([outbreak.revision, outbreak.last?.at ?? 0, slots.join(','), localPct(self.infection)].join(' '))}</span>`;
  }
  const wave = outbreak.nextAt ? `Prochaine vague · ${longDate(outbreak.nextAt)}` : 'Bilan du vendredi';
  // Sorting works in place, so it is done on a copy and the snapshot keeps its own order. The
  // worst site comes first.
  const sites = [...outbreak.sites]
    .sort((a, b) => b.level - a.level)
    .map(({ id, level, next }) =>
      go(id, `${reliefName(id)} · ${localPct(level)}${outbreak.nextAt ? ` → ${localPct(next)}` : ''}`),
    );
  return `<h3>Infection mondiale · ${localPct(self.infection)}</h3><p>La Varrow avance toutes les six heures. Choisis un secteur pour agir sur son foyer et le score mondial avec la même opération.</p>${receipt(outbreak)}${priority(war)}<h3>${wave}</h3>${sites.join('')}<a class="btn wide" href="#war">Comparer les deux mondes</a>`;
}

/** The card of an outbreak's site in its land's sheet. */
export function intervention(war: WarState | undefined, sector: number): string {
  // The result is empty without a war, without an outbreak, or when the sector is none of its
  // sites, so a caller can insert it for any land.
  const outbreak = war?.outbreak;
  const site = outbreak?.sites.find(({ id }) => id === sector);
  if (!site) return '';
  // A site was found, so the outbreak and the war exist and the assertions here and below hold.
  const { nextAt, revision } = outbreak!;
  if (!revision) return listed(war!, outbreak!, site);
  const forecast = nextAt
    ? `${localPct(site.exact)} → ${localPct(site.next)} sans aide`
    : `${localPct(site.exact)} · bilan final`;
  return `<section class="wm-hazard"><h3>${icon(14)}${reliefName(sector)} · ${stageName(site.exact)}</h3><b>${forecast}</b><button type="button" class="btn blue wide" data-open-foyer="${sector}">${nextAt ? 'Prévoir et intervenir' : 'Voir le bilan des foyers'}</button></section>`;
}

/** Without the board, the day's operations stand in the card itself. */
function listed(war: WarState, outbreak: Outbreak, site: OutbreakSite): string {
  const { id: sector, level } = site;
  const { nextAt, dose, previous, choice, vote, sites } = outbreak;
  // An intervention doubles as the vote on Wednesday alone, while none has been cast, and in the
  // two candidate sectors alone. The flag adds both the notice and the `data-priority` attribute.
  const ballot = war.day === WEDNESDAY && !vote && (sector === mine || sector === village);
  const buttons = operations(war).map(({ data }) => {
    // Slots wrap around the three jobs: slot 5 gives 5 % 3 = 2, which is Ravitailler, and slot 3
    // gives Baliser again.
    const kind = Number(data.slot) % JOBS.length;
    const job = JOBS[kind]!;
    const linked = !!site.links[kind];
    // The forecast stops at zero: a level of 5 less a reduction of 8 shows 0, not −3. The last
    // argument is true on Monday in last week's chosen sector.
    const left = Math.max(0, level - reduction(kind, dose, linked, war.day === 1 && sector === previous));
    // All the operation's fields travel as data attributes beside the action's name. Both name and
    // value are escaped because they come from the snapshot.
    const fields = Object.entries(data).map(([name, value]) => ` data-${esc(name)}="${esc(value)}"`);
    return `<button type="button" class="wm-city-link" data-action="war.play" data-foyer="${sector}"${fields.join('')}${ballot ? ` data-priority="${sector}"` : ''}>${icon(job.cell)}<span><b>${job.name} · ${localPct(left)} après intervention</b><small>${job.effect}${linked ? ' · coopération active' : ''}</small></span></button>`;
  });
  // This text appears inside `coming` and so vanishes with it once no further wave is due.
  const state = `${site.sealed ? 'Sortie bloquée. ' : ''}${site.shield ? 'Arrivées bloquées. ' : ''}${sector === choice ? 'Secteur prioritaire.' : ''}`;
  const coming = nextAt ? `<p>Vague du ${longDate(nextAt)}. Dès 20 %, un foyer menace ses voisins. ${state}</p>` : '';
  const play = buttons.length
    ? `<p class="muted">Utilise une opération quotidienne des Varrows. Combine deux métiers le même jour avec un autre joueur pour renforcer le soin local et gagner 10 % de réduction mondiale supplémentaire.</p>${buttons.join('')}`
    : `<p>${nextAt ? 'Tes interventions reprendront demain si le confinement continue.' : 'Le confinement est terminé.'}</p>`;
  // Neighbours are the sites whose id differs by 1 or by `COLUMNS`. The site itself, with a
  // difference of 0, drops out.
  const near = sites
    .filter(({ id }) => [1, COLUMNS].includes(Math.abs(id - sector)))
    .map((other) => go(other.id, `${reliefName(other.id)} · ${localPct(other.level)}`));
  return `<section class="wm-hazard"><h3>${reliefName(sector)} · ${stageName(level)}</h3><b>${localPct(level)}${nextAt ? ` → ${localPct(site.next)} sans aide` : ' · bilan final'}</b>${coming}${receipt(outbreak)}${ballot ? `<p>Cette intervention vote pour ${reliefName(sector)}.</p>` : ''}${play}<details data-disclosure="foyer-${sector}"><summary>Secteurs voisins</summary>${near.join('')}</details></section>`;
}
