import type { PhoneSnapshot } from './frames.ts';
import type { mount } from './frontier/phone/shell/shell.ts';
import type { Send } from './socket-link.ts';
import { keep, recall } from '../shared/drawing/tab-storage.ts';

/** Set while the one automatic reload of an outage is spent. */
const RETRIED = 'classic.varrow.loadRetry';
/** A page that failed to load waits this long before it loads itself again, ms. */
const PATIENCE = 1200;
/** What browsers say when a module did not arrive; anything else is a fault in the module. */
const NETWORK = /dynamically imported module|module script failed|failed to fetch|load failed|network/i;

type Phone = ReturnType<typeof mount>;

export interface Loader {
  /** Without a snapshot: the link is down. */
  update(snapshot?: PhoneSnapshot): void;
  /** The page is about to load itself again. */
  keepDrafts(): void;
  destroy(): void;
}

const beside = (name: string) => new URL(`frontier/${name}`, document.baseURI).href;

/** Puts the phone into the page once its code, its styles and a seat are there; until then it says what is awaited. */
export function frontier(root: HTMLElement, send: Send): Loader {
  const english = document.documentElement.lang.startsWith('en');
  const t = (fr: string, en: string) => (english ? en : fr);
  let phone: Phone | undefined;
  let factory: typeof mount | undefined;
  let styled = false;
  let last: PhoneSnapshot | undefined;
  let closed = false;
  let failed = false;
  /** The phone has shown something; a late failure no longer matters. */
  let loaded = false;
  /** From when on the page may reload itself; 0 when it may not. */
  let retryAt = 0;
  /** Seat and campaign of the phone in the page. */
  let identity = ['', ''];
  let waitingText = '';

  function wait(): void {
    const text = failed
      ? t('Chargement interrompu.', 'Loading interrupted.')
      : last?.waiting
        ? t('Demande à l’hôte de choisir ta base dans le salon.', 'Ask the host to assign your base in the lobby.')
        : t('Connexion à Tarrowen…', 'Joining Tarrowen…');
    if (text === waitingText && root.hasChildNodes()) return;
    waitingText = text;

    const box = document.createElement('div');
    const line = document.createElement('p');
    line.textContent = text;
    box.append(line);
    if (failed) box.append(button(t('Réessayer', 'Try again'), () => location.reload()));
    box.append(button(t('Quitter', 'Leave'), () => send({ type: 'leavePhone' })));
    root.classList.add('classic-waiting');
    root.replaceChildren(box);
  }

  function drop(): void {
    phone?.destroy();
    phone = undefined;
  }

  function fail(transient: boolean): void {
    if (closed || loaded) return;
    drop();
    failed = true;
    if (transient && !recall(RETRIED)) retryAt = performance.now() + PATIENCE;
    wait();
  }

  function update(snapshot?: PhoneSnapshot): void {
    if (closed) return;
    if (!snapshot && last?.me) snapshot = { ...last, offline: true };
    if (snapshot?.me && !snapshot.tiles && last) snapshot = { ...snapshot, tiles: last.tiles };
    last = snapshot;

    if (failed) {
      // A live snapshot proves that the line is back.
      if (retryAt && performance.now() >= retryAt && !document.hidden && snapshot && !snapshot.offline) {
        retryAt = 0;
        keep(RETRIED, '1');
        location.reload();
      }
      return;
    }
    if (!factory || !styled || !snapshot?.me) {
      drop();
      wait();
      return;
    }

    const { me, campaign } = snapshot;
    if (!phone || me.id !== identity[0] || campaign !== identity[1]) {
      drop();
      root.replaceChildren();
      root.classList.remove('classic-waiting');
      identity = [me.id, campaign];
      waitingText = '';
      phone = factory(root, send, english ? 'en' : 'fr');
    }
    // A hidden page catches up with the next snapshot that finds it visible.
    if (document.hidden) return;
    phone.update(snapshot);
    if (loaded) return;
    loaded = true;
    keep(RETRIED, null);
  }

  // Both come from where the page has fetched them ahead.
  const { build, phone: address } = document.documentElement.dataset;
  const styles = document.createElement('link');
  styles.rel = 'stylesheet';
  styles.href = beside(build ? `phone.css?v=${build}` : 'phone.css');
  styles.onload = () => {
    styled = true;
    update(last);
  };
  styles.onerror = () => fail(true);
  document.head.append(styles);
  wait();

  import(/* @vite-ignore */ address ?? beside('phone.js')).then(
    (module: { mount: typeof mount }) => {
      factory = module.mount;
      update(last);
    },
    (error: unknown) => {
      console.error(error);
      fail(NETWORK.test(String(error)));
    },
  );

  return {
    update,
    keepDrafts: () => phone?.keepDrafts(),
    destroy() {
      closed = true;
      drop();
      styles.remove();
      root.classList.remove('classic-waiting');
    },
  };
}

function button(text: string, press: () => void): HTMLButtonElement {
  const made = document.createElement('button');
  made.type = 'button';
  made.textContent = text;
  made.onclick = press;
  return made;
}
