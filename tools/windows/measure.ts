/** Runs in a page, so it stands alone: what a window takes from a screen. A thumb needs more than a mouse. */
export function measure(thumb: boolean): string[] {
  const CONTROLS = 'button, a[href], input:not([type=hidden]), select, textarea, summary, [role=slider]';
  const [width, height] = [innerWidth, innerHeight];
  const found = new Set<string>();
  // The last open dialog or sheet in document order, else the body. What lies beneath an open
  // layer is not measured.
  const layer = [...document.querySelectorAll('dialog[open], .vr-sheet')].at(-1) ?? document.body;
  // Numbers become '#', so 'Level 12' and 'Level 13' give one fault; the caller groups windows by
  // this text. The first label that is not empty wins.
  const nameOf = (el: Element): string =>
    `“${(el.getAttribute('aria-label') || el.textContent || el.getAttribute('name') || el.className)
      .trim()
      .replace(/\s+/g, ' ')
      .replace(/\d[\d:,]*/g, '#')
      .slice(0, 30)}”`;
  const seen = (el: Element): boolean =>
    el.checkVisibility({ opacityProperty: true, visibilityProperty: true }) && el.getClientRects().length > 0;

  const page = document.scrollingElement!;
  if (page.scrollWidth > page.clientWidth + 1) found.add('SIDEWAYS: the page scrolls');
  // A column needs 280 pixels, or the window's width less 8 where the window is narrower than 288.
  for (const column of layer.querySelectorAll('main, .wm-panel, .plate, .vr-content'))
    if (seen(column) && column.clientWidth < Math.min(280, width - 8))
      found.add(`COLUMN: ${column.className || 'main'}`);
  for (const field of layer.querySelectorAll('.field canvas')) {
    const box = field.getBoundingClientRect();
    const room = layer.getBoundingClientRect();
    // A fault only when both fail: a field may be narrow if it is high enough, or low if it is
    // wide enough.
    if (seen(field) && box.width < 0.6 * room.width && box.height < 0.45 * height)
      found.add('FIELD: neither wide nor high');
  }

  for (const control of layer.querySelectorAll(CONTROLS)) {
    if (!seen(control) || control.closest('[inert]')) continue;
    // Hit tests see only what is inside the window, so each control is brought to the middle
    // first. Without 'instant' the box could be read in mid-scroll.
    control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
    const box = control.getBoundingClientRect();
    if (box.width < 2 || box.height < 2) continue;
    const [x, y] = [box.left + box.width / 2, box.top + box.height / 2];
    // The centre must lie in the window, and so must the sides, give or take 3 pixels, unless the
    // control is as wide as the window itself.
    if (x < 0 || y < 0 || x > width || y > height || (box.width < width && (box.left < -3 || box.right > width + 3))) {
      found.add(`OUTSIDE: ${nameOf(control)}`);
      continue;
    }
    // A hit on the control's label counts as a hit on the control, since pressing the label works
    // it.
    const mine = (hit: Element | null): boolean =>
      !!hit &&
      (control.contains(hit) || [...((control as HTMLInputElement).labels ?? [])].some((one) => one.contains(hit)));
    // Held inside the window, because elementFromPoint gives null beyond its edges.
    const at = (dx: number, dy: number): Element | null =>
      document.elementFromPoint(Math.min(width - 1, Math.max(0, x + dx)), Math.min(height - 1, Math.max(0, y + dy)));
    // Only another control counts as a cover; plain decoration on top yields nothing here.
    const over = at(0, 0)?.closest(CONTROLS);
    // What a panel of the map lies on is meant to be covered.
    const panel = over?.closest('.wm-panel');
    if (panel && !panel.contains(control)) continue;
    if (over && over !== control && !mine(over)) found.add(`COVERED: ${nameOf(control)} by ${nameOf(over)}`);
    // Inline controls, such as links in running text, are exempt, and so is a control whose centre
    // is not its own.
    if (!thumb || !mine(at(0, 0)) || getComputedStyle(control).display === 'inline') continue;
    // A small box passes if points 19 pixels to both sides still hit it: a 24 pixel icon with a
    // larger touch area is no fault.
    const reaches = (dx: number, dy: number): boolean => mine(at(dx, dy)) && mine(at(-dx, -dy));
    if ((box.width < 39.5 && !reaches(19, 0)) || (box.height < 39.5 && !reaches(0, 19)))
      found.add(`SMALL: ${nameOf(control)}`);
  }

  const range = document.createRange();
  const texts = document.createTreeWalker(layer, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    if (!seen(text.parentElement!) || text.parentElement!.closest('.unseen, .vr-unseen, script, style')) continue;
    for (const { 0: word, index } of text.data.matchAll(/\p{L}{3,}/gu)) {
      range.setStart(text, index);
      range.setEnd(text, index + word.length);
      // Tops are compared in steps of 6 pixels, so tiny shifts stay one row: 100 and 118 give 17
      // and 20, a word broken over two rows.
      const rows = new Set([...range.getClientRects()].map(({ top }) => Math.round(top / 6)));
      if (rows.size > 1) found.add(`BROKEN WORD: ${word}`);
    }
  }
  // Undoes the vertical scrolling that the controls caused, writing only where something had
  // moved.
  for (const scrolled of document.querySelectorAll('*')) scrolled.scrollTop &&= 0;
  return [...found];
}
