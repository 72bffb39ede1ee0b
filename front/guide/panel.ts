/** The commander's journal: five first orders that lead through the game. */
import { TRAILS } from '../ground/travel.ts';
import { esc, icon, scene } from '../kit/markup.ts';
import { box, cover, kick, link, note, section, text } from '../kit/pieces.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { WEEKS } from '../war/tables.ts';
import { defenseLink } from '../world/defense/call.ts';

/**
 * `screen` serves twice, as the link's target and as the icon's name. `done` is asked afresh from
 * the snapshot on each drawing and nothing is remembered, so an order can open again, for instance
 * when the player leaves the alliance.
 */
interface Step {
  title: string;
  screen: string;
  link: string;
  text: string;
  done(s: StateSnapshot): boolean;
}

/**
 * The order of this list is the order on the page; it gives the numbers and decides which open
 * step comes next.
 */
const STEPS: Step[] = [
  {
    title: 'Renforcer les remparts',
    screen: 'city',
    link: 'Revenir à la cité',
    text: 'Touche ton quartier général sur la carte de la cité et améliore-le. Les serres produisent les vivres, la fonderie le métal.',
    // A missing economy reads as level 1, the level that doesn't count yet, so the step stays open
    // until level 2.
    done: ({ economy }) => (economy?.levels.hq ?? 1) > 1,
  },
  {
    title: 'Lire les traces',
    screen: 'expeditions',
    link: 'Préparer une expédition',
    text: 'Développe le laboratoire de ta cité. Étudie ensuite la cartographie dans les expéditions : chaque sortie rapportera plus d’or.',
    done: ({ economy }) => (economy?.levels.tech ?? 0) > 0,
  },
  {
    title: 'Trouver des renforts',
    screen: 'alliance',
    link: 'Trouver une alliance',
    text: 'Rejoins une alliance ou fonde la tienne. Choisissez ensemble la prochaine terre à prendre dans sa discussion.',
    done: ({ social }) => !!social?.alliance,
  },
  {
    title: 'Sécuriser une terre',
    screen: 'map',
    link: 'Explorer le monde',
    text: 'Choisis sur la carte du monde une terre que ton alliance peut atteindre. Ses revenus sont partagés chaque heure.',
    // The alliance is tested first because the search compares owners with its id; so this step
    // can't be done while the one before it is open.
    done: ({ social }) =>
      !!social?.alliance && !!social.territories?.some(({ owner }) => owner === social.alliance!.id),
  },
  {
    title: 'Stabiliser la varrow',
    screen: 'war',
    link: 'Ouvrir le chapitre',
    text: 'Participe au chapitre en cours. Cinq jours servent à contenir l’infection. Le sixième, le monde qui l’a le mieux contenue gagne le droit d’invasion. Le septième, chacun reconstruit.',
    done: ({ war }) => (war?.count ?? 0) > 0,
  },
];

/**
 * Draws the page from the snapshot alone. Steps may be done out of turn: with the first and third
 * done, the report says 2 of 5 and the second is next.
 */
export function tutorial(s: StateSnapshot): string {
  // Undefined once all are done; then no card equals it, and each link keeps the plain 'btn' look.
  const next = STEPS.find((step) => !step.done(s));
  const { war } = s;
  return box(
    'fit',
    cover(
      '',
      scene('signals', 5, 20),
      kick(`Carnet de la cartographe · Semaine ${war?.week} / ${WEEKS}`),
      '<h1>Les ordres d’Ise</h1>',
      text('', esc(war?.story)),
    ),
    box(
      'pad vd-guide',
      report(STEPS.filter((step) => step.done(s)).length),
      frontier(s.world),
      `<ol class="vd-steps">${STEPS.map((step, i) => card(step, i, step.done(s), step === next)).join('')}</ol>`,
      section(
        'card',
        `<h2>${icon('map')}Explorer le monde</h2>`,
        text(
          '',
          'Touche un secteur pour l’explorer et le récolter. Dans Alliés, choisis une base pour la visiter, la ravitailler ou lui écrire.',
        ),
        link('map', 'btn next', 'Ouvrir la carte'),
      ),
      note(
        'Si tu oublies ton mot de passe, seul un code privé rouvre ton compte. ',
        '<a href="#profile">Crée-le dans ton profil</a>.',
      ),
    ),
  );
}

/**
 * This and `card` are constants set after `tutorial` is declared, which works because they are
 * needed only when it is called; calling it while the module still loads would fail.
 */
const report = (done: number): string =>
  section(
    'card vd-report',
    '<h2>Ton premier rapport</h2>',
    text('', '« Aide-moi à retrouver les routes de la capitale, commandant. »'),
    `<progress class="good" max="${STEPS.length}" value="${done}" aria-label="Objectifs atteints"></progress>`,
    note(
      `${done} objectifs sur ${STEPS.length} selon ta progression actuelle. `,
      'La participation au chapitre est vérifiée chaque semaine.',
    ),
  );

/** The first order that isn't done yet is the one that counts now. */
const card = ({ title, screen, link: label, text: words }: Step, i: number, done: boolean, next: boolean): string =>
  `<li class="card">${icon(screen)}${box(
    '',
    `<h3>${i + 1}. ${title}${done ? ' <span class="tag good">Accompli</span>' : ''}</h3>`,
    text('', words),
    link(screen, next ? 'go' : 'btn', `${label} →`),
  )}</li>`;

/**
 * Gives an empty string without a world or a frontier, so the page simply lacks this card. The
 * titan's lines depend on the frontier too: a titan alone shows nothing.
 */
function frontier(world: StateSnapshot['world']): string {
  if (!world?.frontier) return '';
  const { titan } = world;
  // The hours are read from TRAILS, now 6 and 24, so the promise changes along with the numbers
  // there.
  return section(
    'card',
    `<h2>${icon('war')}Défendre la frontière</h2>`,
    text(
      '',
      `Ouvre Monde, touche Défendre, dirige l’escouade et évite la glace. Une victoire ouvre à tous un dépôt et des pistes rapides pendant ${TRAILS.defence} h, ${TRAILS.together} h si un autre commandant gagne aussi. La terre garde son propriétaire.`,
    ),
    defenseLink(world.frontier, 'Voir la défense en cours', 'btn'),
    titan && text('', 'Défi du jour · Affronte la Tisseuse à plusieurs, même à des heures différentes.'),
    titan && `<button type="button" class="btn" data-titan>La Tisseuse · ${esc(titan.hp)} PV</button>`,
  );
}
