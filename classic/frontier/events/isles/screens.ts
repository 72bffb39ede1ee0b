/*
 * Builds the Storm Isles pages of the phone as markup, paints the map and turns taps into orders.
 * The home page draws the tabs and the chosen body; its play tab shows the match while one is in
 * play and the harbour otherwise. The round is read from phone.v.storm, the player's own part in
 * it from phone.m.storm, and what is picked on screen from phone.chosen.isles. Pages and taps both
 * run sync before they read those picks.
 */
import '../live.css';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import './panel.css';
import { armyName } from '../../phone/kit/armies.ts';
import { button, panel, row, tiny } from '../../phone/kit/markup.ts';
import { scrollTop } from '../../phone/kit/navigation.ts';
import { control, unavailable } from '../../phone/kit/orders.ts';
import type { Painter, Phone, Screens, Tap } from '../../phone/kit/phone.ts';
import { howTo } from '../../phone/kit/pieces.ts';
import { clock, t } from '../../phone/kit/text.ts';
import { captain, cover, entryCode, kitOf, prizes, seats, sideTag, sync } from './lobby-screens.ts';
import { match } from './match-screens.ts';
import { type IslesTab, name } from './panel.ts';
import type { StormAbility, StormCommand, StormPace, StormSide } from './records.ts';
import { drawStorm, pictures } from './renderer.ts';
import { ranks, reports, rules } from './reports-screens.ts';
import { LENGTH, LOBBY, MAX_SEATS, MOST_TROOPS, teams } from './tables.ts';
import type { StormPublic } from './view.ts';

/** The way to the isles; empty without a record of them. */
export function link({ v, m }: Phone): string {
  if (!m.storm) return '';
  const r = v.storm;
  const left = r ? clock(r.end - v.time) : '';
  // No round, lobby, play and result each get their own line; the last one holds for as long as
  // the finished round stays in the view.
  const state = () => {
    if (!r) return t('Jouer en solo ou en équipe', 'Play solo or with a team');
    if (r.phase === 'lobby') return `${t('Inscription · ', 'Join · ')}${left}`;
    return r.phase === 'play' ? `${r.scores.join(' / ')} · ${left}` : t('Bilan disponible', 'Report available');
  };
  return button(
    'twStorm',
    `<i class="si-ship" aria-hidden="true"></i><span class="vr-flex"><b>${name()}</b><small>${state()}</small></span>`,
    { look: 'vr-launch' },
  );
}

// Before a match.

const TOO_LATE = LOBBY + LENGTH + 2;

/** A seat that waits in the lobby. */
function waiting(phone: Phone): string {
  // The non-null assertions rest on enter, which comes here only with an open lobby in which the
  // player has a seat.
  const { v, m } = phone;
  const { kit, index } = m.storm.me!;
  const { side } = v.storm!.seats[index]!;
  return panel(`
    ${tiny(`${t('Ton camp', 'Your side')} · ${sideTag(side)} · ${armyName(phone, kit.army ?? 0)}`)}
    ${captain(phone, kit, kit.captain ?? 0, false)}
    ${tiny(
      t(
        'La partie commence dès que tous les sièges sont prêts, même si tu es seul. Fais d’abord entrer tes amis.',
        'The match starts as soon as every seat is ready, even if you are alone. Let your friends join first.',
      ),
    )}
    ${control(phone, 'siLeave', t('Se retirer', 'Withdraw'), { look: 'vr-wide' })}
  `);
}

function enter(phone: Phone): string {
  const { v, m } = phone;
  const choice = phone.chosen.isles;
  // A round that shows its result counts as no lobby, so the form below can open the next one.
  const lobby = v.storm?.phase === 'lobby' ? v.storm : null;
  // The limit is for opening only: with 211 s left no new lobby is offered, but one already open
  // can still be joined.
  if (!lobby && v.left < TOO_LATE)
    return panel(
      t(
        'La saison touche à sa fin. La prochaine inscription ouvre au changement de carte.',
        'The season is ending. Registration reopens on the new map.',
      ),
    );
  if (lobby && m.storm.me) return waiting(phone);
  const kit = kitOf(phone);
  if (!kit) return '';
  // A side in forced is the one the player's alliance has already joined, and the other side's
  // button is disabled; null leaves both open.
  const { forced, choices } = m.storm;
  const pace = (id: StormPace, text: string) => button('siPace', text, { id, pressed: choice.pace === id });
  const sides = teams.map((_, side) =>
    button('siSide', sideTag(side as StormSide), {
      id: side,
      pressed: choice.team === side,
      disabled: forced !== null && forced !== side,
    }),
  );
  const armies = choices.map(({ army }) =>
    button('siArmy', armyName(phone, army), { id: army, pressed: army === choice.army }),
  );
  // The pace belongs to the lobby: it is offered while none is open, and later players only see
  // what was chosen.
  const paces = lobby
    ? row(t('Rythme contre l’IA', 'AI pace'), `<b>${entryCode(lobby.pace)}</b>`)
    : `${tiny(t('Adversaires IA en solo et en coopération', 'AI opponents in solo and co-op'))}
       <div class="vr-two">${pace('calm', entryCode('calm'))}${pace('normal', entryCode('normal'))}</div>`;
  return panel(`
    ${tiny(t('Choisis ton camp', 'Choose your side'))}
    <div class="vr-two si-sides">${sides.join('')}</div>
    ${tiny(
      forced === null
        ? t(
            'Les alliés jouent ensemble. Des capitaines IA complètent les deux camps à égalité, même pour un joueur seul.',
            'Allies play together. AI captains fill both sides equally, even for a lone player.',
          )
        : t('Ton alliance est déjà engagée dans ce camp.', 'Your alliance has already joined this side.'),
    )}
    ${tiny(t('Formation engagée', 'Chosen formation'))}
    <div class="vr-three">${armies.join('')}</div>
    ${captain(phone, kit, choice.captain, true)}
    ${paces}
  `);
}

/** A seat in the lobby says that it is ready. */
function ready(phone: Phone, seat: StormPublic['seats'][number]): string {
  const [text, look] = seat.ready ? [t('Attendre', 'Wait'), 'vr-wide'] : [t('Je suis prêt', 'Ready'), 'vr-go vr-wide'];
  // The id is the state to set, not the present one: a seat that is ready sends 0 to take it back.
  return control(phone, 'siReady', text, { id: seat.ready ? 0 : 1, look });
}

/** Registers the player, or opens a lobby for him: the next round may begin while the last one's result still shows. */
function join(phone: Phone, lobby: StormPublic | null): string {
  const text = lobby
    ? t('Rejoindre les îles', 'Join the islands')
    : t(`Ouvrir les inscriptions · ${LOBBY} s`, `Open registration · ${LOBBY} s`);
  // Eight seats fill a lobby. Without a lobby nothing can be full, and the button stays enabled to
  // open one.
  return control(phone, 'siJoin', text, { disabled: Boolean(lobby && lobby.seats.length >= MAX_SEATS) });
}

/** The one thing to do next, always in view. */
function next(phone: Phone, lobby: StormPublic | null): string {
  const { me } = phone.m.storm;
  // Same condition as in enter, which explains the end of the season while this button is left
  // out.
  if (!lobby && phone.v.left < TOO_LATE) return '';
  return `<div class="vr-sticky">${lobby && me ? ready(phone, lobby.seats[me.index]!) : join(phone, lobby)}</div>`;
}

function harbour(phone: Phone): string {
  const { v } = phone;
  const lobby = v.storm?.phase === 'lobby' ? v.storm : null;
  const intro = t(
    `Deux groupes, cinq îles, ${spelled(LENGTH / 60)} minutes. Choisis un groupe, touche une île et confirme.`,
    `Two groups, five islands, ${inEnglish(LENGTH / 60)} minutes. Select a group, tap an island and confirm.`,
  );
  // A function, because its assertions hold only with a lobby; the list below calls it in that
  // case alone.
  const open = () =>
    panel(`
      ${row(t('Départ automatique', 'Auto start'), `<b class="vr-gold">${clock(lobby!.end - v.time)}</b>`)}
      ${seats(lobby!)}
    `);
  // Hides the imported rules inside this function; the rules tab uses the import.
  const rules = howTo(
    t(
      'Les adversaires débutants patrouillent avant de répondre aux prises. Avec des humains dans les deux camps, le rythme est toujours stratégique.',
      'Beginner opponents patrol before answering captures. With humans on both sides, the pace is always strategic.',
    ),
    t(
      `La partie utilise une copie des héros et au plus ${MOST_TROOPS} soldats. Tes armées restent disponibles dans le monde. La puissance est resserrée pour que les nouvelles bases aient leur chance.`,
      `The match uses a copy of your heroes and at most ${MOST_TROOPS} troops. Your armies stay available in the world. Power is compressed so that new bases can compete.`,
    ),
  );
  // The introduction gives way to the countdown and the seats once a lobby is open.
  return [cover(lobby ? '' : intro), lobby ? open() : '', enter(phone), prizes(phone), rules, next(phone, lobby)].join(
    '',
  );
}

/**
 * In the order shown. Each text is French first, then English, because the pair is spread into t.
 */
const TABS: [id: IslesTab, text: readonly [string, string]][] = [
  ['play', ['Partie', 'Match']],
  ['reports', ['Bilans', 'Reports']],
  ['rank', ['Rangs', 'Ranks']],
  ['rules', ['Règles', 'Rules']],
];

/**
 * Typed as a record over IslesTab, so a tab added to that type does not compile until it has a
 * body.
 */
const bodies: Record<IslesTab, (phone: Phone) => string> = {
  // Lobby, result and no round at all lead to the harbour, where the next match is entered.
  play: (phone) => (phone.v.storm?.phase === 'play' ? match(phone) : harbour(phone)),
  reports,
  rank: ranks,
  rules: (phone) => rules() + prizes(phone),
};

function home(phone: Phone): string {
  if (!phone.m.storm) return '';
  // Must come before the tab is read, so that whatever it changes in the choices already shows in
  // this drawing.
  sync(phone);
  const { tab } = phone.chosen.isles;
  const tabs = TABS.map(([id, text]) => button('siTab', t(...text), { id, pressed: id === tab }));
  return `<nav class="vr-tabs">${tabs.join('')}</nav>${bodies[tab](phone)}`;
}

/**
 * The key is the name that the button in link carries.
 */
export const dialogs: Screens['dialogs'] = { twStorm: home };

export const fights: Screens['fights'] = { twStorm: () => pictures };

// The map.

/** Seconds that the picture may run ahead of the newest snapshot. */
const LEAD = 0.25;

const paint: Painter = (phone, canvas, { lang, time }) => {
  const { v, m, chosen } = phone;
  const r = v.storm;
  if (!r) return;
  const choice = chosen.isles;
  // A changed v.time marks a new snapshot. Its arrival is noted in the painter's own milliseconds,
  // because the lead below is counted from there.
  if (choice.stamp !== v.time) Object.assign(choice, { stamp: v.time, received: time });
  // The picture glides on between snapshots: 100 ms after arrival it is 0.1 s ahead, after 2 s
  // still only 0.25. While orders are unavailable it does not run ahead at all.
  const ahead = unavailable(phone) ? 0 : Math.min(LEAD, (time - choice.received) / 1000);
  const me = m.storm.me;
  // A ping whose end has come is dropped here, even if the snapshot still carries it. As with the
  // seat and the goal below, -1 stands for none.
  const signal = me?.signal && me.signal.end > r.t ? me.signal.tile : -1;
  drawStorm(canvas, r, {
    lang,
    time: v.time - r.start + ahead,
    seat: me?.index ?? -1,
    k: choice.k,
    selected: choice.selected,
    goal: me?.goals[choice.k] ?? -1,
    ping: signal,
  });
};

export const canvases: Screens['canvases'] = { storm: paint };

// Taps.

type Call = StormCommand extends infer One
  ? One extends StormCommand
    ? Omit<One, 'type' | 'season' | 'id'>
    : never
  : never;

/**
 * Adds the type, season and serial that Call leaves out, so no tap has to repeat them. Call
 * applies Omit to each order of the union in turn; a plain Omit over the whole union would keep
 * just the fields that all orders share.
 */
function send(phone: Phone, call: Call): void {
  const { v, m } = phone;
  // While orders are unavailable the tap is dropped silently, not queued for later.
  if (!unavailable(phone)) phone.send({ type: 'isles', season: v.season, id: m.storm.serial, ...call } as StormCommand);
}

/** A tap on something that may have changed since it was drawn. */
const synced =
  (answer: (phone: Phone, id: string) => void): Tap =>
  (phone, id) => {
    // Runs before the answer, so an order is built from choices that already fit the current
    // state.
    sync(phone);
    answer(phone, id);
  };

/** Shows something else, from its top. */
const shows = (change: (choice: Phone['chosen']['isles'], id: string) => void): Tap =>
  synced((phone, id) => {
    change(phone.chosen.isles, id);
    scrollTop(phone);
  });

/**
 * Unlike shows, this keeps the scroll position, so the player stays at the button just tapped.
 */
const chooses = (change: (choice: Phone['chosen']['isles'], id: string) => void): Tap =>
  synced((phone, id) => change(phone.chosen.isles, id));

/**
 * Ids arrive as text, so handlers convert them where a number is needed, and '1' switches on. A
 * new army resets the captain to 0, because that number is a position among the army's heroes and
 * could point past the end of another list.
 */
export const taps: Screens['taps'] = {
  siTab: shows((choice, id) => (choice.tab = id as IslesTab)),
  siSeason: shows((choice, id) => (choice.season = Number(id))),
  siReport: shows((choice, id) => (choice.report = Number(id))),
  siNew: shows((choice) => (choice.tab = 'play')),
  siSide: chooses((choice, id) => (choice.team = Number(id) as StormSide)),
  siPace: chooses((choice, id) => (choice.pace = id as StormPace)),
  siArmy: chooses((choice, id) => Object.assign(choice, { army: Number(id), captain: 0 })),
  siCaptain: chooses((choice, id) => (choice.captain = Number(id))),
  siUnit: chooses((choice, id) => (choice.k = Number(id))),
  siSite: chooses((choice, id) => (choice.selected = Number(id))),
  siJoin: synced((phone) => {
    // The order names the team side. The captain is renamed on the way, since the imported
    // function already has that name.
    const { team: side, army, captain: first, pace } = phone.chosen.isles;
    send(phone, { op: 'join', side, army, captain: first, pace });
  }),
  siReady: synced((phone, id) => send(phone, { op: 'ready', enabled: id === '1' })),
  siLeave: synced((phone) => send(phone, { op: 'leave' })),
  siGo: synced((phone, id) => send(phone, { op: 'go', k: phone.chosen.isles.k, tile: Number(id) })),
  siCast: synced((phone, id) => send(phone, { op: 'cast', k: phone.chosen.isles.k, skill: id as StormAbility })),
  siPing: synced((phone, id) => send(phone, { op: 'ping', tile: Number(id) })),
  siAuto: synced((phone, id) => send(phone, { op: 'auto', enabled: id === '1' })),
};
