/** The editor of prices and seasons. It speaks with the server on its own; the next poll shows what it changed. */
import { openDialog } from '../kit/dialog.ts';
import type { ContentKind } from '../snapshot.ts';

/**
 * What the server answers for one content file. The season is read only for the kind war, so
 * economy versions can do without it.
 */
interface Version {
  content: string;
  season?: number;
  revision: number;
}

/**
 * The order of the two buttons matters: editor takes the first as close and the second as save.
 * Save starts disabled until a version has been loaded.
 */
const FORM = [
  '<div class="heading"><h2 id="editor-title">Éditeur de contenu</h2>',
  '<button type="button" class="btn">Fermer</button></div>',
  '<p role="status">Chargement…</p>',
  '<label>Configuration JSON<textarea spellcheck="false" autocapitalize="off" rows="18"></textarea></label>',
  '<button type="button" class="go" disabled>Valider et enregistrer</button>',
].join('');

/** `history` is an old version to look at again; `generation` the game that the administrator sees. */
export async function editor(kind: ContentKind, history: string | undefined, generation: number): Promise<void> {
  const dialog = document.createElement('dialog');
  dialog.className = 'ad-editor';
  dialog.setAttribute('aria-labelledby', 'editor-title');
  dialog.innerHTML = FORM;
  const [close, save] = dialog.querySelectorAll('button');
  const status = dialog.querySelector('p')!;
  const field = dialog.querySelector('textarea')!;
  // Stays 0 until the version has loaded, and then goes back to the server with each save as the
  // revision that the edit started from.
  let revision = 0;

  close!.onclick = () => dialog.close();
  save!.onclick = async () => {
    // Disabled while the request runs, so a second click sends nothing. Only a failure enables it
    // again; after a success the text is read-only as well.
    save!.disabled = true;
    try {
      // Parsed only for its error: malformed JSON throws before anything is sent, and the message
      // lands in the status line. The raw text is what gets sent.
      JSON.parse(field.value);
      await ask('/api/action', {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ action: 'adminConfig', kind, generation, revision, content: field.value }),
      });
      status.textContent = 'Version validée et enregistrée.';
      field.readOnly = true;
    } catch (error) {
      status.textContent = (error as Error).message;
      save!.disabled = false;
    }
  };
  // Opened before the request, so the loading line is visible meanwhile.
  openDialog(dialog);

  try {
    const version = await ask<Version>(`/api/config?${new URLSearchParams({ kind, ...(history && { history }) })}`);
    revision = version.revision;
    field.value = version.content;
    save!.disabled = false;
    const subject = kind === 'war' ? `Saison ${version.season}` : 'Économie du jeu';
    status.textContent = `${history ? 'Ancienne version à réutiliser. ' : ''}${subject} · Modifie le JSON puis valide.`;
  } catch (error) {
    status.textContent = (error as Error).message;
  }
}

async function ask<T>(address: string, request?: RequestInit): Promise<T> {
  // One message for two failures: the request did not get through, or the answer was not JSON.
  const unreachable = (): never => {
    throw new Error('Serveur inaccessible');
  };
  const response = await fetch(address, request).catch(unreachable);
  const reply: T & { error?: string } = await response.json().catch(unreachable);
  // An HTTP error does not make fetch reject, so it is checked here, after the body that may
  // explain it has been read.
  if (!response.ok) throw new Error(reply.error ?? 'Requête refusée');
  return reply;
}
