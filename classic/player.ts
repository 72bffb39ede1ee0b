import './page.css';
import type { PhoneSnapshot } from './frames.ts';
import { frontier } from './loader.ts';
import { listen, type Send } from './socket-link.ts';
import { recall } from '../shared/drawing/tab-storage.ts';
import { heedAim } from '../shared/drawing/aim.ts';
import { heedDoubleTaps } from '../shared/drawing/double-tap.ts';
import { heedEmptyStyles } from '../shared/drawing/empty-styles.ts';

const element = (id: string) => document.getElementById(id)!;

function start(): void {
  heedAim(({ dataset }) => JSON.stringify(dataset));
  heedDoubleTaps();
  heedEmptyStyles();
  document.documentElement.lang = recall('classicLang') || 'fr';
  if (document.documentElement.lang === 'en') element('back').textContent = 'Back';
  let last: PhoneSnapshot | undefined;
  let order: Send = () => {};
  const phone = frontier(element('city'), (command) => {
    if (command.type === 'leavePhone') location.href = './';
    else order(command);
  });

  order = listen(
    (snapshot) => {
      element('back').hidden = true;
      // Whoever is sent this address gets a seat here. The phone's way back compares addresses, so it comes before the phone.
      if (!last) history.replaceState(history.state, '', `#${snapshot.campaign}`);
      last = snapshot;
      phone.update({ ...snapshot, offline: snapshot.recovering });
    },
    (text, trying) => {
      element('linkStatus').textContent = text;
      // A phone that is on the screen says so itself.
      element('linkStatus').hidden = !!(trying && last);
      if (text && last) phone.update({ ...last, offline: true });
    },
    phone.keepDrafts,
  );
  // Also for whoever looks at another page in between.
  addEventListener('pagehide', phone.keepDrafts);
}

if (recall('classicProfile')) start();
else location.replace(`./${location.hash}`);
