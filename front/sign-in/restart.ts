/** The dialog in which an administrator restarts the game for everybody. */
import { openDialog } from '../kit/dialog.ts';
import { box, text } from '../kit/pieces.ts';
import type { Held, Send } from '../shell/sync.ts';

const TEXTS = [
  'Tous les mondes repartent en saison 1, jour 1. Chaque joueur retrouve un QG de niveau 1 et les ressources de départ.',
  'Les bâtiments, recherches, achats, armées, alliances, territoires, messages et classements seront effacés. Seule la restauration de la sauvegarde serveur permettra de revenir en arrière.',
  'Les comptes, les accès, les invitations et le mode rapide sont conservés. Tous les joueurs doivent mettre leur application à jour.',
];

/**
 * The label shows this word, the input is held against it, and the order carries it as its
 * confirmation.
 */
const WORD = 'RESET';

export function confirmRestart(held: Held, send: Send): void {
  if (!held.state?.admin || held.busy) return;
  // The game that the administrator sees now, not one that somebody else has started meanwhile.
  const { generation } = held.state;
  const dialog = document.createElement('dialog');
  dialog.setAttribute('aria-labelledby', 'restart-title');
  dialog.innerHTML = [
    '<h2 id="restart-title">Recommencer pour tout le monde ?</h2>',
    ...TEXTS.map((told) => text('', told)),
    '<form>',
    `<label>Écris ${WORD} pour confirmer<input autocomplete="off" autocapitalize="characters" spellcheck="false"></label>`,
    box(
      'two',
      '<button type="button" class="btn">Retour</button>',
      '<button class="btn red" disabled>Tout réinitialiser</button>',
    ),
    '</form>',
  ].join('');
  const field = dialog.querySelector('input')!;
  // Taken by their place in the markup: the first closes, the second submits, so their order there
  // counts.
  const [back, submit] = dialog.querySelectorAll('button');
  back!.onclick = () => dialog.close();
  // Blanks at the ends and small letters are forgiven: "reset " opens the button, "rese" shuts it
  // again.
  field.oninput = () => (submit!.disabled = field.value.trim().toUpperCase() !== WORD);
  dialog.querySelector('form')!.onsubmit = (event) => {
    event.preventDefault();
    // An order may have set out since the dialog opened. send would drop this one without a word,
    // so the dialog stays open for another try.
    if (submit!.disabled || held.busy) return;
    dialog.close();
    // ask spreads the order over its own fields, so this generation replaces that of the held
    // snapshot. An answer of another generation makes the page reload.
    void send({ action: 'adminReset', generation, confirmation: WORD, confirmed: true });
  };
  openDialog(dialog);
}
