/** The server at work: its load, its worlds, what can be tried in them, and who may come in. */
import { amount, dateTime, esc } from '../kit/markup.ts';
import type { ActionRecord, ContentKind, Operations, StateSnapshot, WorldReport } from '../snapshot.ts';
import type { Send } from '../shell/sync.ts';
import { editor } from './editor.ts';
import { behaviours, decisions, phases } from './tables.ts';

const MEBIBYTE = 2 ** 20;
const shown = (n: number | undefined): string => amount(n ?? 0);

/** Only where the server tells its load. */
export function render(s: StateSnapshot): string {
  const { ops } = s;
  return ops?.traffic ? state(ops) + content(s, ops) + trials(s) + access(ops) : '';
}

function state({ traffic, sessions, worlds = [] }: Operations): string {
  const { active, connections, cpu, bytes, requests, errors, p95 } = traffic!;
  return `<section class="card"><h2>État des mondes</h2><p>${shown(sessions)} sessions valides · ${shown(active)} requêtes en cours · ${shown(connections)} connexions TCP ouvertes</p><p>Processeur ${shown(cpu)} % d’un cœur · ${shown(bytes / MEBIBYTE)} Mio envoyés · ${shown(requests)} requêtes · ${shown(errors)} erreurs HTTP · 95 % des 500 dernières réponses en ${shown(p95)} ms ou moins</p>${worlds.map(world).join('')}<a class="link next" href="/performance.html" target="_blank" rel="noopener">Mesures de charge</a><a class="link next" href="/balance.html" target="_blank" rel="noopener">Équilibrage</a></section>`;
}

function world({ name, active, bots, alliances, lands, opponent, infection, score }: WorldReport): string {
  const war = opponent
    ? `Adversaire ${esc(opponent)} · infection ${shown(infection)} % · confinement ${shown(score)}`
    : 'Jumelage à venir';
  return `<h3>${esc(name)}</h3><p>${shown(active)} cités actives depuis une minute · ${shown(bots)} simulations · ${shown(alliances)} alliances · ${shown(lands)} territoires occupés</p><p class="muted">${war}</p>`;
}

const editButton = (kind: ContentKind, label: string, history?: number): string =>
  `<button type="button" class="btn" data-editor="${kind}"${history ? ` data-history="${history}"` : ''}>${label}</button>`;

function content({ heldSeason, announcement }: StateSnapshot, { changes = [] }: Operations): string {
  const season = heldSeason
    ? `<p>Saison ${esc(heldSeason)} prolongée. Les six chapitres se répètent et les territoires restent acquis.</p>`
    : editButton('war', 'Modifier la prochaine saison');
  const versions = changes
    .filter(({ kind }) => !heldSeason || kind !== 'war')
    .map(
      ({ at, kind, id }) =>
        `<li><span>${dateTime(at)} · ${kind === 'war' ? 'Saison' : 'Économie'}</span>${editButton(kind, 'Revoir la version précédente', id)}</li>`,
    );
  return `<section class="card"><h2>Événements et équilibrage</h2><p>La saison en cours conserve son scénario. Les changements sont contrôlés par le serveur avant enregistrement.</p>${season}${editButton('economy', 'Modifier l’économie')}${versions.length ? `<ul class="ad-versions">${versions.join('')}</ul>` : ''}<form class="fields" data-op="adminAnnounce"><label>Annonce commune (vider pour retirer)<textarea name="body" maxlength="400" rows="3">${esc(announcement)}</textarea></label><button class="btn">Afficher dans le jeu</button></form></section>`;
}

const select = (name: string, label: string, options: Readonly<Record<string, string>>): string =>
  `<label>${label}<select name="${name}">${Object.entries(options)
    .map(([value, text]) => `<option value="${esc(value)}">${esc(text)}</option>`)
    .join('')}</select></label>`;

const form = (op: string, title: string, fields: string, button: string): string =>
  `<form class="card fields" data-op="${op}"><h2>${title}</h2>${fields}<button class="btn">${button}</button></form>`;

function trials({ worlds = [], natural, heldSeason }: StateSnapshot): string {
  const places = select('world', 'Monde', Object.fromEntries(worlds.map(({ id, name }) => [id, name])));
  const jump = `<p>Avance tous les mondes. Sauvegarde d’abord le scénario.</p>${select(
    'phase',
    'Prochaine occurrence (semaine suivante si le jour est déjà atteint)',
    { ...phases, ...(!heldSeason && { season: 'Nouvelle saison' }) },
  )}`;
  return [
    form(
      'adminBots',
      'Scénarios de population',
      `${places}${select('profile', 'Comportement', behaviours)}<label>Nombre<input name="count" type="number" min="1" max="2000" value="12" required></label>`,
      'Générer',
    ),
    form(
      'adminInfection',
      'Confinement',
      `${places}<label>Infection de 0 à 100 %<input name="value" type="number" min="0" max="100" required></label>`,
      'Régler pendant le confinement',
    ),
    natural ? '' : form('adminJump', 'Essayer une phase', jump, 'Avancer'),
  ].join('');
}

function access({ security = [] }: Operations): string {
  const lines = security.map(
    ({ at, kind, account }) =>
      `<li>${dateTime(at)} · ${esc(kind)} · ${account ? `compte ${esc(account)}` : 'sans compte'}</li>`,
  );
  return `${form(
    'adminAccess',
    'Accès d’un joueur',
    `<label>Pseudonyme exact<input name="name" maxlength="24" autocomplete="off" required></label>${select('mode', 'Décision', decisions)}`,
    'Appliquer',
  )}<section class="card"><h2>Contrôles d’accès</h2>${lines.length ? `<ul class="ad-lines">${lines.join('')}</ul>` : '<p class="muted">Aucun signalement technique.</p>'}</section>`;
}

const NUMBERS = ['world', 'count', 'value'];
const CONFIRMED = ['adminJump', 'adminAccess', 'adminInfection'];

/** These forms send themselves; the page's own listener must not send them once more. */
export function bind(root: HTMLElement, { generation }: StateSnapshot, send: Send): void {
  for (const element of root.querySelectorAll<HTMLFormElement>('form[data-op]')) {
    element.onsubmit = (event) => {
      event.preventDefault();
      event.stopPropagation();
      const record: Record<string, unknown> = {
        action: element.dataset.op,
        ...Object.fromEntries(new FormData(element)),
      };
      for (const name of NUMBERS) if (name in record) record[name] = Number(record[name]);
      if (CONFIRMED.includes(element.dataset.op!) && !confirm('Appliquer cette modification au serveur de jeu ?'))
        return;
      void send(record as unknown as ActionRecord);
    };
  }
  for (const button of root.querySelectorAll<HTMLButtonElement>('[data-editor]')) {
    const { editor: kind, history } = button.dataset;
    button.onclick = () => void editor(kind as ContentKind, history, generation);
  }
}
