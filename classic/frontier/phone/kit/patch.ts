/**
 * Morphs a region into new markup node by node, so that focus, typed text, scroll positions, pointer capture and canvas
 * pictures outlive a snapshot. Nodes are matched by position alone.
 */

/** What a still picture shows, and when to try again while its sheet is on the way. */
interface Picture {
  signature: string;
  /** Animation-clock milliseconds. */
  retryAt: number;
}

/** The still pictures of the phone's canvases; the animation loop draws and keeps them. */
export const pictures = new WeakMap<Element, Picture>();

/** Line breaks between elements only lay out the source; as nodes they would shift the positions of what follows. */
const LAYOUT = />\s*\n\s*</g;

/** Neither a percentage nor a count, "3 / 10", breaks over two lines. */
const PERCENT = /(\d) %/g;
const COUNT = /(\d) \/ (?=\d)/g;
/** Nor does a time, "30 s"; a drawn path, "4 h -2", is none. */
const TIME = /(\d) (?=(?:s|min|h)(?:[.,;:)<]| [^\d.-]))/g;
/** A level stays beside what it counts: "Niv. 3", "QG 12". */
const LEVEL = /(Niv\.|Lv\.|QG|HQ) (?=\d)/g;
/** The dot between two facts ends a line, it never begins one. */
const DOT = /([^\s>]) · /g;

/** The canvas of town and map. It comes back with all that was drawn for it when the player does. */
const SCENE = 'canvas.vr-scene';
let scene: HTMLElement | null = null;

function restoreScene(region: HTMLElement, next: HTMLElement): void {
  const wanted = next.querySelector<HTMLElement>(SCENE);
  if (!wanted) return;
  const present = region.querySelector<HTMLElement>(SCENE);
  if (!present && scene && !scene.isConnected) {
    patchAttributes(scene, wanted);
    wanted.replaceWith(scene);
  } else scene = present ?? wanted;
}

/** Gives a region new content. */
export function set(region: HTMLElement, markup: string): void {
  const next = region.cloneNode(false) as HTMLElement;
  next.innerHTML = markup
    .trim()
    .replace(LAYOUT, '><')
    .replace(PERCENT, '$1\u00a0%')
    .replace(COUNT, '$1\u00a0/\u00a0')
    .replace(TIME, '$1\u00a0')
    .replace(LEVEL, '$1\u00a0')
    .replace(DOT, '$1\u00a0· ');
  restoreScene(region, next);
  patch(region, next);
}

function patch(old: Node, next: Node): void {
  // The browser compares much faster than the walk below.
  if (old.isEqualNode(next)) return;
  if (old.nodeType !== next.nodeType || old.nodeName !== next.nodeName) {
    (old as ChildNode).replaceWith(next);
    return;
  }
  if (!(old instanceof Element)) {
    if (old.nodeValue !== next.nodeValue) old.nodeValue = next.nodeValue;
    return;
  }
  patchAttributes(old, next as Element);
  patchChildren(old, next);
}

/** The canvas's size belongs to its painter, whether details are open to the player, and a place that holds the focus may. */
function keepsOwn(element: Element, name: string): boolean {
  if (name === 'width' || name === 'height') return element.nodeName === 'CANVAS';
  if (name === 'open') return element.nodeName === 'DETAILS';
  return name === 'tabindex' && element === document.activeElement;
}

function patchAttributes(old: Element, next: Element): void {
  if (old.nodeName === 'CANVAS' && old.getAttribute('data-art') !== next.getAttribute('data-art')) pictures.delete(old);
  for (const name of old.getAttributeNames()) {
    if (!next.hasAttribute(name) && !keepsOwn(old, name)) old.removeAttribute(name);
  }
  for (const { name, value } of next.attributes) {
    if (old.getAttribute(name) !== value && !keepsOwn(old, name)) old.setAttribute(name, value);
  }
}

function patchChildren(old: Node, next: Node): void {
  // Nodes that replace or join old ones leave `next`, so its list is copied first.
  const wanted = [...next.childNodes];
  wanted.forEach((child, i) => {
    const present = old.childNodes[i];
    if (present) patch(present, child);
    else old.appendChild(child);
  });
  while (old.childNodes.length > wanted.length) old.lastChild!.remove();
}
