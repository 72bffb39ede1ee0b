/** The server at work: its load, its worlds, what can be tried in them, and who may come in. */
import { amount, dateTime, esc } from '../kit/markup.ts';
import { attributes, choice, field, type Inside, item, list, note, section, submit, text } from '../kit/pieces.ts';
import type { ActionName, ActionRecord, ContentKind, Operations, StateSnapshot, WorldReport } from '../snapshot.ts';
import type { Send } from '../shell/sync.ts';
import { editor } from './editor.ts';
import { ANSWERS, behaviours, decisions, phases } from './tables.ts';

/**
 * Turns a count of bytes into Mio: 5 242 880 bytes give 5.
 */
const MEBIBYTE = 2 ** 20;
/**
 * A figure that the server left out reads as 0.
 */
const shown = (n: number | undefined): string => amount(n ?? 0);

/** Only where the server tells its load. */
export function render(s: StateSnapshot): string {
  // The load decides for the whole part: without traffic not even the trials or the access form
  // appear, though they don't use it.
  const { ops } = s;
  return ops?.traffic ? state(ops) + content(s, ops) + trials(s) + access(ops) : '';
}

/**
 * The title goes into the heading as it is, so a caller with foreign text must escape it first.
 */
const card = (title: string, ...inside: Inside[]): string => section('card', `<h2>${title}</h2>`, ...inside);

/** A page of its own beside the game. */
const report = (address: string, label: string): string =>
  `<a class="link next" href="${address}" target="_blank" rel="noopener">${label}</a>`;

/**
 * Relies on render having checked traffic, hence the assertion on the next line. Worlds may be
 * missing and then add no lines.
 */
function state({ traffic, sessions, worlds = [] }: Operations): string {
  const { active, connections, cpu, bytes, requests, errors, p95 } = traffic!;
  const doors = [
    `${shown(sessions)} sessions valides`,
    `${shown(active)} requêtes en cours`,
    `${shown(connections)} connexions TCP ouvertes`,
  ];
  const load = [
    `Processeur ${shown(cpu)} % d’un cœur`,
    `${shown(bytes / MEBIBYTE)} Mio envoyés`,
    `${shown(requests)} requêtes`,
    `${shown(errors)} erreurs HTTP`,
    `95 % des ${ANSWERS} dernières réponses en ${shown(p95)} ms ou moins`,
  ];
  return card(
    'État des mondes',
    text('', doors.join(' · ')),
    text('', load.join(' · ')),
    ...worlds.map(world),
    report('/performance.html', 'Mesures de charge'),
    report('/balance.html', 'Équilibrage'),
  );
}

/**
 * One world's heading, its people and its war. Infection and score are told only with an opponent;
 * before the pairing a fixed note stands in their place.
 */
function world({ name, active, bots, alliances, lands, opponent, infection, score }: WorldReport): string {
  const people = [
    `${shown(active)} cités actives depuis une minute`,
    `${shown(bots)} simulations`,
    `${shown(alliances)} alliances`,
    `${shown(lands)} territoires occupés`,
  ];
  const war = opponent
    ? `Adversaire ${esc(opponent)} · infection ${shown(infection)} % · confinement ${shown(score)}`
    : 'Jumelage à venir';
  return `<h3>${esc(name)}</h3>${text('', people.join(' · '))}${note(war)}`;
}

/**
 * The button only carries its data, and bind gives it the click. The history goes in as a number
 * and comes back from the dataset as a string; the buttons for current content pass none.
 */
const editButton = (kind: ContentKind, label: string, history?: number): string =>
  `<button type="button" class="btn"${attributes({ 'data-editor': kind, 'data-history': history })}>${label}</button>`;

/**
 * While a season is held, both ways to edit a war scenario go: its old versions are filtered out
 * here, and the button for the next season gives way to an explanation. Economy versions stay.
 */
function content({ heldSeason, announcement }: StateSnapshot, { changes = [] }: Operations): string {
  const versions = changes
    .filter(({ kind }) => !heldSeason || kind !== 'war')
    .map(({ at, kind, id }) =>
      item(
        '',
        `<span>${dateTime(at)} · ${kind === 'war' ? 'Saison' : 'Économie'}</span>`,
        editButton(kind, 'Revoir la version précédente', id),
      ),
    );
  return card(
    'Événements et équilibrage',
    text(
      '',
      'La saison en cours conserve son scénario. Les changements sont contrôlés par le serveur avant enregistrement.',
    ),
    heldSeason
      ? text(
          '',
          `Saison ${esc(heldSeason)} prolongée. `,
          'Les six chapitres se répètent et les territoires restent acquis.',
        )
      : editButton('war', 'Modifier la prochaine saison'),
    editButton('economy', 'Modifier l’économie'),
    list('ad-versions', versions),
    tool(
      'adminAnnounce',
      'fields',
      '<label>Annonce commune (vider pour retirer)',
      `<textarea name="body" maxlength="400" rows="3">${esc(announcement)}</textarea></label>`,
      submit('Afficher dans le jeu'),
    ),
  );
}

/** A form that sends itself, see `bind`. */
const tool = (action: ActionName, look: string, ...inside: Inside[]): string =>
  `<form class="${look}" data-op="${action}">${inside.filter(Boolean).join('')}</form>`;

/**
 * A tool in a card of its own, with its title above the fields and its button below them.
 */
const trial = (action: ActionName, title: string, button: string, ...inside: Inside[]): string =>
  tool(action, 'card', `<h2>${title}</h2>`, ...inside, submit(button));

/**
 * The limits are checked by the browser before the submit event fires. Without a value the field
 * starts empty and, being required, must be filled.
 */
const number = (label: string, name: string, min: number, max: number, value?: number): string =>
  field(label, name, { type: 'number', min, max, value, required: true });

function trials({ worlds = [], natural, heldSeason }: StateSnapshot): string {
  // One select, written once and put into two forms; each form reads its own copy.
  const places = choice('Monde', 'world', Object.fromEntries(worlds.map(({ id, name }) => [id, name])));
  // Spreading false adds nothing, so a held season leaves only the common phases. Otherwise the
  // new season comes last.
  const next = { ...phases, ...(!heldSeason && { season: 'Nouvelle saison' }) };
  // On a natural clock the phase trial is false, and the filter drops it before joining, or the
  // word false would show up on the page.
  return [
    trial(
      'adminBots',
      'Scénarios de population',
      'Générer',
      places,
      choice('Comportement', 'profile', behaviours),
      number('Nombre', 'count', 1, 2000, 12),
    ),
    trial(
      'adminInfection',
      'Confinement',
      'Régler pendant le confinement',
      places,
      number('Infection de 0 à 100 %', 'value', 0, 100),
    ),
    !natural &&
      trial(
        'adminJump',
        'Essayer une phase',
        'Avancer',
        text('', 'Avance tous les mondes. Sauvegarde d’abord le scénario.'),
        choice('Prochaine occurrence (semaine suivante si le jour est déjà atteint)', 'phase', next),
      ),
  ]
    .filter(Boolean)
    .join('');
}

/**
 * Joins the form that changes a player's access with the list of recorded events. An event without
 * an account says so instead of showing an empty name.
 */
function access({ security = [] }: Operations): string {
  const lines = security.map(({ at, kind, account }) =>
    item('', `${dateTime(at)} · ${esc(kind)} · ${account ? `compte ${esc(account)}` : 'sans compte'}`),
  );
  return (
    trial(
      'adminAccess',
      'Accès d’un joueur',
      'Appliquer',
      field('Pseudonyme exact', 'name', { maxlength: 24, autocomplete: 'off', required: true }),
      choice('Décision', 'mode', decisions),
    ) + card('Contrôles d’accès', list('ad-lines', lines, note('Aucun signalement technique.')))
  );
}

/**
 * Form fields arrive as strings; these must leave as numbers.
 */
const NUMBERS = ['world', 'count', 'value'];
/**
 * Orders that ask for confirmation before they are sent. An action added here needs no other
 * change, as bind looks it up by name.
 */
const CONFIRMED = ['adminJump', 'adminAccess', 'adminInfection'];

/** These forms send themselves; the page's own listener must not send them once more. */
export function bind(root: HTMLElement, { generation }: StateSnapshot, send: Send): void {
  // The handlers are set as properties, so binding the same element again replaces its handler
  // instead of adding a second one that would send twice.
  for (const element of root.querySelectorAll<HTMLFormElement>('form[data-op]')) {
    element.onsubmit = (event) => {
      event.preventDefault();
      event.stopPropagation();
      // The form's fields are spread after the action, so no field of such a form may be named
      // action: it would replace the order.
      const record: Record<string, unknown> = {
        action: element.dataset.op,
        ...Object.fromEntries(new FormData(element)),
      };
      // Converts only what the form contains: count '12' becomes 12, and a form without count does
      // not gain one. An empty text would become 0.
      for (const name of NUMBERS) if (name in record) record[name] = Number(record[name]);
      // A refusal leaves the form as it was filled in, since the browser's own submission has
      // already been prevented.
      if (CONFIRMED.includes(element.dataset.op!) && !confirm('Appliquer cette modification au serveur de jeu ?'))
        return;
      void send(record as unknown as ActionRecord);
    };
  }
  for (const button of root.querySelectorAll<HTMLButtonElement>('[data-editor]')) {
    const { editor: kind, history } = button.dataset;
    // The generation is the one of the snapshot given to bind, so the editor saves against the
    // game that was on screen.
    button.onclick = () => void editor(kind as ContentKind, history, generation);
  }
}
