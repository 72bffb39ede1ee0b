/** What the player is told in passing. */

/** A notice stands this long, ms; an error longer, since it must be read. */
const SHORT = 2600;
const LONG = 8000;

let clearing: ReturnType<typeof setTimeout> | undefined;
/** News that nobody has had the time to read. */
let news: string | undefined;

/** Shows a message on the notice line; a new one takes the place of the last. */
export function flash(message: string, error = false): void {
  const line = document.getElementById('notice');
  if (!line) return;
  line.textContent = message;
  line.className = error ? 'error' : '';
  // Shown anew, the line stands above whatever dialog was opened since.
  line.togglePopover?.(false);
  line.togglePopover?.(true);
  clearTimeout(clearing);
  clearing = setTimeout(
    () => {
      line.textContent = '';
      if (news && news !== message) flash(news);
      else news = undefined;
    },
    error ? LONG : SHORT,
  );
}

/** Shows what nobody asked about. A receipt that comes with it goes first, then it is told again. */
export function announce(message: string): void {
  news = message;
  flash(message);
}

/** What was not read yet is nothing for the next player, nor is what was said. */
export function forgetNews(): void {
  news = undefined;
  document.getElementById('heard')?.replaceChildren();
}

/** Lines that are kept for those who listen. */
const HEARD = 20;

/** Says to those who listen what the others see. */
export function say(message: string): void {
  const log = document.getElementById('heard');
  const line = document.createElement('p');
  line.textContent = message;
  log?.append(line);
  while (log && log.childElementCount > HEARD) log.firstElementChild!.remove();
}

/** A refusal is over once something has worked. */
export function forgive(): void {
  const line = document.getElementById('notice');
  if (line?.className === 'error') line.textContent = '';
}

/** Tells the update screen, if it is open, when the server was last reached. */
export function updateStatus(message: string): void {
  const line = document.querySelector('[data-update-status]');
  if (line) line.textContent = message;
}
