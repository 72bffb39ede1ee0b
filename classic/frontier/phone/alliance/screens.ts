/*
 * Connects the alliance drawings to the phone by name: the tab, two dialogs, the taps and the text
 * field. The typed name lives in `phone.chosen.alliance.name`: the field writes it, the founding
 * panel reads it, `create` sends it and `leave` empties it.
 */
import './panel.css';
import * as closing from '../../alliance/closing.ts';
import { panel } from '../kit/markup.ts';
import { closeDialog } from '../kit/navigation.ts';
import { control, sendsId, unavailable } from '../kit/orders.ts';
import type { Phone, Screens } from '../kit/phone.ts';
import { t } from '../kit/text.ts';
import { cohesion, groups } from './alliance.ts';

export const tabs: Screens['tabs'] = { alliance: groups };

const farewell = (phone: Phone): string =>
  panel(`
    <p>${t(
      'Tu perdras le soutien de tes alliés. Leurs renforts rentreront chez eux.',
      'You will lose allied support. Visiting reinforcements will return home.',
    )}</p>
    ${
      closing.soon(phone.v)
        ? `<p class="vr-note">${t(
            'Les alliances seront bientôt figées : tu risques de rester sans alliance jusqu’à la prochaine saison.',
            'Alliances will soon be fixed: you may stay without one until the next season.',
          )}</p>`
        : ''
    }
    ${control(phone, 'leave', t('Confirmer', 'Confirm'), { look: 'vr-danger vr-wide' })}
  `);

export const dialogs: Screens['dialogs'] = { cohesion, leaveGroup: farewell };

export const taps: Screens['taps'] = {
  guildJump(phone, id) {
    // The id is escaped for the selector, and a section that is not on the page is simply not
    // scrolled to.
    phone.regions.scroll.querySelector(`[data-guild="${CSS.escape(id)}"]`)?.scrollIntoView({ block: 'start' });
  },
  leave(phone) {
    // Stops before the name is emptied and the dialog closed, so an order that cannot go out
    // changes nothing.
    if (unavailable(phone)) return;
    phone.send({ type: 'leave' });
    // Its name is no name for the next one.
    phone.chosen.alliance.name = '';
    closeDialog(phone);
  },
  create(phone) {
    const name = phone.chosen.alliance.name.trim();
    // A draft of spaces alone sends nothing.
    if (name && !unavailable(phone)) phone.send({ type: 'create', name });
  },
  join: sendsId('join'),
  aid: sendsId('aid'),
};

export const fields: Screens['fields'] = {
  'data-draft': (phone, text) => {
    phone.chosen.alliance.name = text;
  },
};
