/*
 * Renders the mutual help page and its two entry points as HTML strings, and turns taps on its
 * controls into orders. Data flows one way: the builders read the player's state from `phone.m`
 * and the tap handlers send an order without touching that state, so a button changes its look
 * only when new state is drawn. `board` picks between the invitation to join an alliance and the
 * full page, which stacks the summary, the player's own tasks and the allies' requests. The card
 * and the button lead to that same page from elsewhere.
 */
import { BUILDINGS, TECH } from '../../ground/vocabulary.ts';
import { facilityPicture, link, notice, timeLeft } from '../../phone/development/display.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption } from '../../phone/kit/pieces.ts';
import { clock, esc, label, t } from '../../phone/kit/text.ts';
import { taskTitle } from './panel.ts';
import type { AllyAid, OwnAid } from './rules.ts';
import { HELP } from './tables.ts';

/**
 * Rounds up before formatting, so a remainder of 0.2 seconds counts as 1 and not as 0.
 */
const duration = (seconds: number): string => clock(Math.ceil(seconds));

function topicName({ key, topic }: { key: string; topic: string }): string {
  // Treatment has to be answered before the lookup, since any key other than `study` is looked up
  // among the buildings.
  if (key === 'heal') return t('Soins', 'Treatment');
  return label(own(key === 'study' ? TECH : BUILDINGS, topic));
}

/**
 * The order carries the task's key, not its topic. The control is disabled once the help received
 * reaches the limit, for example at 5 of 5.
 */
const askControl = (phone: Phone, task: OwnAid): string =>
  control(phone, 'pgAsk', t('Demander de l’aide', 'Request help'), {
    id: task.key,
    look: 'vr-wide',
    disabled: task.received >= task.limit,
    about: topicName(task),
  });

/** Asks for help with one of the seat's own tasks, or leads to the help already asked for. */
export const aidButton = (phone: Phone, row: OwnAid): string =>
  row.asked ? go('pgAid', `${taskTitle()} · ${row.received}/${row.limit}`) : askControl(phone, row);

/** A card that leads to the alliance's help; only within an alliance. */
export function aidCard(phone: Phone): string {
  const { alliance, aid } = phone.m;
  // An empty string lets the caller put the result into a template without a check of its own.
  if (!alliance || !aid) return '';
  // With 3 tasks to help, the card shows the count; at 0 the number is falsy and the card offers a
  // look at the requests instead.
  const name = aid.available ? `${t('Aider', 'Help')} · ${aid.available}` : t('Voir les demandes', 'View requests');
  const active = aid.own.filter((row) => row.asked).length;
  const sub = `${t('Mes demandes en cours · ', 'My active requests · ')}${active}`;
  return link('pgAid', caption(facilityPicture('bureau'), taskTitle(), name, sub));
}

const received = (line: OwnAid | AllyAid): string =>
  row(t('Aides reçues', 'Help received'), `<b>${line.received} / ${line.limit}</b>`);

/**
 * Reads `aid` without a check, so it must run only for a member of an alliance; `board` returns
 * early otherwise. The button to help everyone is left out when `available` is 0.
 */
function summary(phone: Phone): string {
  const { reliefGiven, reliefSaved, aid } = phone.m;
  const everyone = `${t('Aider tout le monde', 'Help everyone')} · ${aid.available}`;
  return panel(`
    ${caption(
      facilityPicture('bureau'),
      taskTitle(),
      `${reliefGiven} ${t('aides données', 'contributions')}`,
      `${t('Temps gagné · ', 'Time saved · ')}${duration(reliefSaved)}`,
    )}
    <p>${t(
      `Chaque allié peut retirer une fois ${HELP} % du temps initial, gratuitement. Les alliés IA répondent aussi. L’ambassade augmente la limite de contributions.`,
      `Each ally can remove ${HELP}% of the original time once, for free. AI allies also respond. The embassy raises the contribution limit.`,
    )}</p>
    ${aid.available ? control(phone, 'pgGiveAll', everyone) : ''}
  `);
}

/**
 * Helpers' names are escaped because they go straight into the markup, and their line is dropped
 * while nobody has helped. Once the task is marked as asked, a note takes the place of the
 * control, so the page offers no second request for it.
 */
const ownTask = (phone: Phone, row: OwnAid): string =>
  panel(`
    ${title(`${t('Chez moi', 'At home')} · ${timeLeft(phone, row)}`, topicName(row))}
    ${received(row)}
    ${row.names.length ? `<p>${row.names.map(esc).join(', ')} · −${duration(row.saved)}</p>` : ''}
    ${row.asked ? tiny(t('Demande envoyée', 'Request sent')) : askControl(phone, row)}
  `);

function request(phone: Phone, row: AllyAid): string {
  // The spread adds the AI mark for bots and nothing for people, so `join` leaves no empty part
  // between two dots.
  const name = [esc(row.name), ...(row.bot ? [t('IA', 'AI')] : []), timeLeft(phone, row)].join(' · ');
  const help = `${t('Aider', 'Help')} · −${duration(row.seconds)}`;
  return panel(`
    ${title(name, topicName(row))}
    ${received(row)}
    ${
      row.can
        ? control(phone, 'pgGive', help, { id: row.id, look: 'vr-blue vr-wide' })
        : tiny(t('Aide envoyée ou limite atteinte', 'Help sent or limit reached'))
    }
  `);
}

/**
 * `entry` must return finished markup, as the strings are joined unchanged.
 */
const list = <Row>(rows: Row[], entry: (row: Row) => string, none: string): string =>
  rows.length ? rows.map(entry).join('') : notice(none);

function board(phone: Phone): string {
  const { alliance, aid } = phone.m;
  if (!alliance) {
    return panel(`
      <p>${t('Rejoins une alliance pour échanger des coups de main.', 'Join an alliance to exchange help.')}</p>
      ${button('alliance', 'Alliances', { look: 'vr-go vr-wide' })}
    `);
  }
  const nothing = t('Lance un chantier, une recherche ou des soins.', 'Start building, research or treatment.');
  return `
    ${summary(phone)}
    <header>${title(t('Mes travaux', 'My projects'), t('Demander de l’aide', 'Request help'))}</header>
    ${list(aid.own, (row) => ownTask(phone, row), nothing)}
    <header>${title(t('Mon alliance', 'My alliance'), t('Demandes des alliés', 'Allied requests'))}</header>
    ${list(aid.requests, (row) => request(phone, row), t('Aucune demande en cours.', 'No active requests.'))}
  `;
}

export const dialogs: Screens['dialogs'] = {
  pgAid: board,
};

/**
 * The two orders with an id pass it on exactly as the control carried it. Helping everyone names
 * no task, so the choice of tasks is not made here.
 */
export const taps: Screens['taps'] = {
  pgAsk: (phone, id) => phone.send({ type: 'askAid', id }),
  pgGive: (phone, id) => phone.send({ type: 'giveAid', id }),
  pgGiveAll: (phone) => phone.send({ type: 'aidAll' }),
};
