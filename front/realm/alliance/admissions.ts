import { expelled } from '../../ground/siege-orders.ts';
import { spelled } from '../../../shared/typography.ts';
import type { Charter, Rank } from '../../snapshot.ts';
import { hasLetter, posesAs } from '../../sign-in/rules.ts';
import { ABSENCE_DAYS, MOST_MEMBERS } from '../../social/rules.ts';
import { rollWhole } from '../chance.ts';
import { announceTo, closeAllianceRooms, isBlocked, keepCopies, linesOf, type Message } from '../chat/rooms.ts';
import { welcome } from '../chat/small-talk.ts';
import { among, type Checks, whole } from '../checks.ts';
import { sendHome } from '../city/city.ts';
import { DAY, dayAt, HOUR, MINUTE, WEEK } from '../clock.ts';
import { among as amongFields, flag, line, title, whole as wholeField } from '../fields.ts';
import { armiesOf } from '../map/armies.ts';
import { sendStrangersHome } from '../map/marches.ts';
import { tell } from '../map/news.ts';
import { hand, landsOf } from '../map/territories.ts';
import { schedule } from '../moments.ts';
import { type Commander, find, GAME, speaksForGame } from '../people/commanders.ts';
import { edit, insert, list, listBy, read, remove, type Row, type World } from '../record.ts';
import { must, refuse } from '../refusal.ts';
import type { Orders, Scene, Turn } from '../subject.ts';
import { type Alliance, enter, found, heirOf, isAway, leader, members, rollOf } from './alliances.ts';
import { note } from './chronicle.ts';
import { editStanding, standingOf, weightOf } from './contributions.ts';
import { withdraw } from './teamwork.ts';
import { authorized, close, ownAlliance } from './treasury.ts';

/**
 * A commander wants in, or is wanted; whoever was invited in vain is left in peace for a day, and whoever was excluded or
 * refused stays outside as long.
 */
export interface Admission extends Row {
  alliance: number;
  player: number;
  kind: 'apply' | 'invite' | 'declined' | 'barred';
  at: number;
}

export interface Tables {
  admissions: Admission;
}

export const tables: Checks<Tables> = {
  admissions: {
    alliance: whole,
    player: whole,
    kind: among<Admission['kind']>('apply', 'invite', 'declined', 'barred'),
    at: whole,
  },
};

/** After walking out of an alliance. */
const PAUSE = HOUR;
const MOST_APPLICATIONS = 5;
const MOST_INVITATIONS = 30;
/** Simulated commanders that a leader can recruit in a day. */
const RECRUITS = 5;
/** A "no" of either side. */
const REFUSAL_LASTS = DAY;
/** Members that somebody who doesn't lead can exclude in a day, newcomers and simulated ones apart. */
const MOST_EXCLUDED = 3;

export const admissionOf = (world: World, player: number, alliance: number): Readonly<Admission> | undefined =>
  listBy(world, 'admissions', 'player', player).find((entry) => entry.alliance === alliance);

/** Whether it still waits for an answer; the rest is nobody's to read. */
export const isOpen = (entry: Readonly<Admission>): entry is Admission & { kind: 'apply' | 'invite' } =>
  entry.kind === 'apply' || entry.kind === 'invite';

export const isSimulated = (world: World, player: number): boolean => !world.commanders[player]?.account;

/** A simulated commander will think about it for some minutes. */
export const consider = ({ world, time }: Scene, kind: 'applied' | 'invited' | 'proposed', target: number): number =>
  schedule(world, time + MINUTE / 2 + rollWhole(world, 3 * MINUTE), kind, target);

// Coming and going ---------------------------------------------------------------------------------------------------

/** Minutes before somebody who walked out of an alliance may join one. */
const pauseOf = ({ world, time }: Scene, player: number): number =>
  Math.max(0, Math.ceil((standingOf(world, player).left + PAUSE - time) / MINUTE));

/** Whether somebody may join an alliance now; refuses with the reason. */
function mustBeFree(scene: Scene, player: number): void {
  must(!read(scene.world, 'commanders', player).alliance, 'Quitte d’abord l’alliance actuelle.');
  const left = pauseOf(scene, player);
  must(!left, `Encore ${left} min avant de rejoindre une alliance.`);
}

/** An alliance closes its own door to somebody; all others stay open. */
function bar({ world, time }: Scene, player: number, alliance: number): void {
  const known = admissionOf(world, player, alliance);
  if (known) remove(world, 'admissions', known.id);
  insert(world, 'admissions', { alliance, player, kind: 'barred', at: time });
}

function mustBeWelcome({ world, time }: Scene, player: number, alliance: number): void {
  const known = admissionOf(world, player, alliance);
  const left = known?.kind === 'barred' ? Math.ceil((known.at + REFUSAL_LASTS - time) / HOUR) : 0;
  must(left <= 0, `Les officiers de cette alliance t’ont fermé la porte, encore ${left} h.`);
}

/** Somebody becomes a member, by an officer's word or alone. */
export function admit(scene: Scene, player: number, alliance: number, officer = ''): void {
  const { world } = scene;
  must(world.alliances[alliance], 'Cette alliance n’existe plus.');
  must(members(world, alliance).length < MOST_MEMBERS, 'Cette alliance est complète.');
  mustBeFree(scene, player);
  enter(world, player, alliance);
  const isBack = settleIn(scene, player, alliance);
  const { name } = read(world, 'commanders', player);
  note(scene, alliance, officer ? `${officer} admet ${name}` : `${name} rejoint l’alliance`);
  if (!isSimulated(world, player) && !isBack) welcome(scene, player);
}

/** Membership begins, or goes on for whoever was excluded and is wanted back within the day; answers whether it does. */
function settleIn({ world, time }: Scene, player: number, alliance: number): boolean {
  const standing = editStanding(world, player);
  const { lost } = standing;
  const isBack = lost?.alliance === alliance && lost.until > time;
  const { since, days } = isBack ? lost : { since: time, days: {} };
  Object.assign(standing, { since, days, lost: null });
  // An invitation that was taken back gives back no rank.
  if (isBack && admissionOf(world, player, alliance)?.kind === 'invite')
    edit(world, 'commanders', player).rank = lost.rank;
  for (const { id, kind } of listBy(world, 'admissions', 'player', player)) {
    // Another alliance is no way around a closed door.
    if (kind !== 'barred') remove(world, 'admissions', id);
  }
  if (!isSimulated(world, player)) sendHome(world, player, { journal: 'joinedWorld' });
  return isBack;
}

/** Whoever commands from now on should not learn it from new buttons. */
function proclaim(scene: Scene, alliance: number, line: string): void {
  note(scene, alliance, line);
  announceTo(scene, alliance, `${line}.`);
}

/** A member gets another rank and reads from whom. Only the latest such line stays, or they would bury all others. */
function giveRank(turn: Turn, member: Readonly<Commander>, newRank: Rank): void {
  const { world, me } = turn;
  keepCopies(turn, member, newRank);
  edit(world, 'commanders', member.id).rank = newRank;
  const isSame = / te donne le rang R\d dans l’alliance\.$/;
  const former = listBy(world, 'news', 'player', member.id).find(({ text }) => isSame.test(text));
  if (former) remove(world, 'news', former.id);
  tell(turn, member.id, `${me.name} te donne le rang R${newRank} dans l’alliance.`);
}

/** Somebody is no longer a member. The next one leads, and without anybody the alliance ends. */
function depart(scene: Scene, player: number): void {
  const { world } = scene;
  const { alliance, rank } = read(world, 'commanders', player);
  Object.assign(edit(world, 'commanders', player), { alliance: 0, rank: 0 });
  Object.assign(editStanding(world, player), { since: 0, days: {} });
  withdraw(world, player, alliance);
  sendStrangersHome(scene, armiesOf(world, player));
  const heir = heirOf(world, alliance, scene.time);
  if (!heir) dissolve(scene, alliance);
  else if (rank === 5) {
    edit(world, 'commanders', heir.id).rank = 5;
    proclaim(scene, alliance, `${heir.name} prend le commandement`);
  }
}

/** The lands are free again, and nothing remains of what the alliance had. */
function dissolve({ realm, world, time }: Scene, alliance: number): void {
  for (const { id } of landsOf(world, alliance)) hand(world, id, 0, time);
  for (const { id, from, to } of list(world, 'treaties')) {
    if (from === alliance || to === alliance) remove(world, 'treaties', id);
  }
  for (const table of ['admissions', 'gatherings', 'pleas', 'chronicles', 'pins'] as const) {
    for (const { id } of listBy(world, table, 'alliance', alliance)) remove(world, table, id);
  }
  close(world, alliance);
  closeAllianceRooms(realm, world, alliance);
  remove(world, 'alliances', alliance);
}

// Orders -------------------------------------------------------------------------------------------------------------

/** Another member of the own alliance. */
function fellow(turn: Turn, id: number): Readonly<Commander> {
  const member = turn.world.commanders[id];
  must(member && member.alliance === ownAlliance(turn).id && id !== turn.me.id, 'Ce commandant n’est pas avec toi.');
  return member;
}

function leads(turn: Turn): Readonly<Alliance> {
  const alliance = ownAlliance(turn);
  must(turn.me.rank === 5, 'Réservé au chef de l’alliance.');
  return alliance;
}

/** Nobody but the leader can empty an alliance; a crowd of newcomers can be shown the door. */
function mustSpare({ world, me, time }: Turn, { id: member, account }: Readonly<Commander>): void {
  if (!account || standingOf(world, member).since >= time - DAY) return;
  const lately = standingOf(world, me.id).excluded.filter((at) => at > time - DAY);
  const chief = leader(world, me.alliance)!.name;
  must(
    lately.length < MOST_EXCLUDED,
    `Au-delà de ${spelled(MOST_EXCLUDED)} membres par jour, la décision revient à ${chief}.`,
  );
  editStanding(world, me.id).excluded = [...lately, time];
}

/** The officers hear how many members somebody excludes: one line an hour. */
function tellOfficers(turn: Turn): void {
  const { realm, world, me, time } = turn;
  const opening = `${me.name} exclut `;
  const hour = Math.floor(time / HOUR);
  const isSame = ({ player, at, text }: Readonly<Message>): boolean =>
    !player && Math.floor(at / HOUR) === hour && text.startsWith(opening);
  const told = linesOf(realm, `officers/${world.id}/${me.alliance}`).find(isSame);
  const count = 1 + (told ? Number.parseInt(told.text.slice(opening.length), 10) : 0);
  announceTo(turn, me.alliance, `${opening}${count} membre${count > 1 ? 's' : ''}.`, 'officers', isSame);
}

/** What keeps a member from taking the place of a leader who is away; empty when nothing does. */
export function successionBlock({ realm, world, me, time }: Turn): string {
  if (me.rank === 5) return 'Tu commandes déjà cette alliance.';
  const chief = leader(world, me.alliance);
  // A simulated commander is never away. One who has joined an alliance keeps the place of people who left it; those who
  // lead a world's first alliances from the start have never joined, and stay.
  const isReplaceable =
    chief && (chief.account ? isAway(world, chief.id, time) : standingOf(world, chief.id).since > 0);
  if (!isReplaceable) return `Le chef a joué ces ${ABSENCE_DAYS} derniers jours.`;
  // Whoever has just come would take over what others have built.
  const isSettled = (player: number): boolean => standingOf(world, player).since <= time - ABSENCE_DAYS * DAY;
  if (!isSettled(me.id)) return `La succession demande ${ABSENCE_DAYS} jours dans l’alliance.`;
  const claims: [measure: (member: Readonly<Commander>) => number, words: string][] = [
    [(member) => member.rank, 'un rang plus élevé'],
    // Old merits hold up nobody who does something now.
    [(member) => weightOf(realm, world, member.id, time), 'fait plus ces derniers jours'],
    [(member) => standingOf(world, member.id).points, 'plus de points'],
  ];
  /** Why a member goes first, or nothing: the first difference decides. */
  const claimOf = (member: Readonly<Commander>): string => {
    for (const [measure, words] of claims) {
      const lead = measure(member) - measure(me);
      if (lead) return lead > 0 ? words : '';
    }
    return '';
  };
  const senior = rollOf(world, me.alliance).find(
    (member) => member.account && claimOf(member) && !isAway(world, member.id, time) && isSettled(member.id),
  );
  return senior ? `${senior.name} a ${claimOf(senior)} et passe d’abord.` : '';
}

/** A request that still waits for an answer. */
function pending(world: World, player: number, alliance: number, ...kinds: Admission['kind'][]): Readonly<Admission> {
  const found = admissionOf(world, player, alliance);
  return found && kinds.includes(found.kind) ? found : refuse('Cette demande n’existe plus.');
}

/** An invitation that could be taken back and sent anew would ring at somebody's door all day. */
function end(world: World, { id: request, kind }: Readonly<Admission>, time: number): void {
  if (kind === 'apply') remove(world, 'admissions', request);
  else Object.assign(edit(world, 'admissions', request), { kind: 'declined', at: time });
}

const id = wholeField(1);
const rank = amongFields(1, 2, 3, 4, 5);

const looksLikeOne = (name: string, names: readonly string[]): boolean => names.some((known) => posesAs(name, known));

/** # and six digits, or nothing, which keeps the present colour. */
const color = (value: unknown): string => {
  const text = line(20)(value).toLowerCase();
  return !text || /^#[0-9a-f]{6}$/.test(text) ? text : refuse('Écris la couleur ainsi : #7dbbac.');
};

const LONGEST_TAG = 6;

/** What a charter says in words. */
const WORDS = ['tag', 'badge', 'description', 'welcome'] as const;

export const orders: Orders = {
  'social.create': {
    fields: { name: title(30, 2) },
    speaks: () => true,
    apply(turn, { name }) {
      const { world, me } = turn;
      mustBeFree(turn, me.id);
      must(hasLetter(name), 'Le nom doit contenir une lettre.');
      const names = list(world, 'alliances').map((alliance) => alliance.name);
      must(!speaksForGame(name) && !looksLikeOne(name, names), 'Une alliance porte déjà ce nom.');
      const alliance = found(turn, me.id, name);
      settleIn(turn, me.id, alliance.id);
      note(turn, alliance.id, `${me.name} fonde l’alliance`);
    },
  },
  'social.join': {
    fields: { id },
    apply(turn, order) {
      const { world, me } = turn;
      const alliance = world.alliances[order.id];
      must(alliance, 'Cette alliance n’existe plus.');
      mustBeWelcome(turn, me.id, order.id);
      const isInvited = admissionOf(world, me.id, order.id)?.kind === 'invite';
      must(isInvited || !alliance.settings.closed, 'Cette alliance admet sur demande. Postule d’abord.');
      admit(turn, me.id, order.id);
    },
  },
  'social.apply': {
    fields: { id },
    apply(turn, order) {
      const { world, me, time } = turn;
      const alliance = world.alliances[order.id];
      must(alliance, 'Cette alliance n’existe plus.');
      must(!me.alliance, 'Quitte d’abord l’alliance actuelle.');
      must(alliance.settings.closed, 'Cette alliance est ouverte. Rejoins-la directement.');
      must(members(world, alliance.id).length < MOST_MEMBERS, 'Cette alliance est complète.');
      mustBeWelcome(turn, me.id, alliance.id);
      const known = admissionOf(world, me.id, alliance.id);
      must(!known || !isOpen(known), 'Une demande est déjà en cours avec cette alliance.');
      const open = listBy(world, 'admissions', 'player', me.id).filter(({ kind }) => kind === 'apply');
      must(open.length < MOST_APPLICATIONS, `${MOST_APPLICATIONS} candidatures au plus. Retires-en une d’abord.`);
      if (known) remove(world, 'admissions', known.id);
      const request = insert(world, 'admissions', { alliance: alliance.id, player: me.id, kind: 'apply', at: time });
      if (isSimulated(world, leader(world, alliance.id)!.id)) consider(turn, 'applied', request.id);
    },
  },
  'social.withdraw': {
    fields: { id },
    apply({ world, me, time }, order) {
      end(world, pending(world, me.id, order.id, 'apply', 'invite'), time);
    },
  },
  'social.invite': {
    fields: { target: line(60, 1) },
    apply(turn, { target }) {
      const { realm, world, me, time } = turn;
      const alliance = authorized(turn, 'manage');
      const player = find(world, target);
      must(player, 'Aucun commandant de ce monde ne porte ce nom ou ce numéro.');
      must(!player.alliance, 'Ce commandant a déjà une alliance.');
      must(members(world, alliance.id).length < MOST_MEMBERS, 'Ton alliance est complète.');
      must(
        !isBlocked(realm, player.account, { world: world.id, player: me.id }),
        'Ce commandant ne reçoit pas tes messages.',
      );
      const known = admissionOf(world, player.id, alliance.id);
      must(known?.kind !== 'apply', 'Ce commandant a déjà postulé. Admets-le.');
      must(known?.kind !== 'invite', 'Ce commandant est déjà invité.');
      must(
        known?.kind !== 'declined',
        'Ton alliance a déjà envoyé une invitation à ce commandant aujourd’hui. Réessaie demain.',
      );
      const open = listBy(world, 'admissions', 'alliance', alliance.id).filter(({ kind }) => kind === 'invite');
      must(open.length < MOST_INVITATIONS, `${MOST_INVITATIONS} invitations au plus. Retires-en une d’abord.`);
      if (known) remove(world, 'admissions', known.id);
      const { lost } = standingOf(world, player.id);
      if (lost?.alliance === alliance.id && lost.until > time) {
        // Nobody gives back a rank that they could not have taken; whoever was invited in time need not hurry.
        const kept = lost.rank < me.rank ? lost.rank : 1;
        editStanding(world, player.id).lost = { ...lost, rank: kept, until: time + WEEK };
      }
      const row = { alliance: alliance.id, player: player.id, kind: 'invite' as const, at: time };
      const request = insert(world, 'admissions', row);
      if (isSimulated(world, player.id)) consider(turn, 'invited', request.id);
    },
  },
  'social.accept': {
    fields: { id },
    apply(turn, { id: player }) {
      const alliance = authorized(turn, 'manage');
      pending(turn.world, player, alliance.id, 'apply');
      const left = pauseOf(turn, player);
      must(!left, `${read(turn.world, 'commanders', player).name} pourra te rejoindre dans ${left} min.`);
      admit(turn, player, alliance.id, turn.me.name);
    },
  },
  'social.reject': {
    fields: { id },
    apply(turn, { id: player }) {
      const alliance = authorized(turn, 'manage');
      const request = pending(turn.world, player, alliance.id, 'apply', 'invite');
      if (request.kind === 'apply') bar(turn, player, alliance.id);
      else end(turn.world, request, turn.time);
    },
  },
  'social.leave': {
    fields: {},
    apply(turn) {
      const { world, me, time } = turn;
      const alliance = ownAlliance(turn);
      note(turn, alliance.id, `${me.name} quitte l’alliance`);
      keepCopies(turn, me);
      depart(turn, me.id);
      editStanding(world, me.id).left = time;
    },
  },
  'social.kick': {
    fields: { id },
    apply(turn, order) {
      const { world, me, time } = turn;
      const alliance = authorized(turn, 'manage');
      const member = fellow(turn, order.id);
      must(me.rank > member.rank, 'Ton rang doit dépasser celui de ce membre.');
      if (me.rank < 5) {
        mustSpare(turn, member);
        tellOfficers(turn);
      }
      note(turn, alliance.id, `${me.name} exclut ${member.name}`);
      tell(turn, member.id, expelled(alliance.name, me.name));
      keepCopies(turn, member);
      const { since, days } = standingOf(world, member.id);
      const lost = { alliance: alliance.id, rank: member.rank, since, days, until: time + REFUSAL_LASTS };
      depart(turn, member.id);
      editStanding(world, member.id).lost = lost;
      bar(turn, member.id, alliance.id);
    },
  },
  'social.rank': {
    fields: { id, rank },
    apply(turn, order) {
      const { world, me } = turn;
      const alliance = leads(turn);
      const member = fellow(turn, order.id);
      must(order.rank < 5 || member.account, 'Un joueur simulé ne peut pas recevoir le commandement.');
      if (order.rank === member.rank) return;
      giveRank(turn, member, order.rank);
      if (order.rank < 5) return;
      edit(world, 'commanders', me.id).rank = 4;
      proclaim(turn, alliance.id, `${me.name} remet le commandement à ${member.name}`);
    },
  },
  'social.succeed': {
    fields: {},
    apply(turn) {
      const { world, me } = turn;
      const alliance = ownAlliance(turn);
      const blocked = successionBlock(turn);
      must(!blocked, blocked);
      const chief = leader(world, alliance.id)!;
      giveRank(turn, chief, 4);
      edit(world, 'commanders', me.id).rank = 5;
      proclaim(turn, alliance.id, `${me.name} succède à ${chief.name}`);
    },
  },
  'social.profile': {
    fields: {
      tag: title(LONGEST_TAG),
      // An emoji may be made of several signs.
      badge: line(8),
      description: line(180),
      welcome: line(240),
      color,
      closed: flag,
      manage: rank,
      spend: rank,
      plan: rank,
    },
    speaks({ world, me }, charter) {
      const present = world.alliances[me.alliance]?.settings;
      return !!present && WORDS.some((field) => charter[field] !== present[field]);
    },
    apply(turn, { color: chosen, ...charter }) {
      const { id: own, settings } = leads(turn);
      if (charter.tag !== settings.tag) {
        must(hasLetter(charter.tag), 'Le sigle doit contenir une lettre.');
        const others = list(turn.world, 'alliances').filter((alliance) => alliance.id !== own);
        // No tag has room for more of the game's name.
        const tags = [GAME.slice(0, LONGEST_TAG), ...others.map((alliance) => alliance.settings.tag)];
        must(!speaksForGame(charter.tag) && !looksLikeOne(charter.tag, tags), 'Une alliance porte déjà ce sigle.');
      }
      const row = edit(turn.world, 'alliances', own);
      row.settings = { ...(charter as Charter) };
      if (chosen) row.banner = chosen;
      if (charter.welcome !== settings.welcome) {
        announceTo(turn, own, `${turn.me.name} change l’annonce interne de l’alliance.`);
      }
    },
  },
  'social.fill': {
    fields: {},
    apply(turn) {
      const { realm, world, time } = turn;
      const alliance = leads(turn);
      const room = MOST_MEMBERS - members(world, alliance.id).length;
      must(room > 0, 'Ton alliance est complète.');
      const today = dayAt(realm, time);
      const lately = members(world, alliance.id).filter(
        ({ id: member, account }) => !account && dayAt(realm, standingOf(world, member).since) === today,
      );
      const places = Math.min(room, RECRUITS - lately.length);
      must(places > 0, `Tes recruteurs amènent ${RECRUITS} joueurs simulés par jour au plus. Réessaie demain.`);
      const free = listBy(world, 'commanders', 'alliance', 0).filter(
        ({ id: recruit, behaviour }) =>
          behaviour && behaviour !== 'inactive' && admissionOf(world, recruit, alliance.id)?.kind !== 'barred',
      );
      must(free.length, 'Aucun joueur simulé n’est disponible.');
      for (const recruit of free.slice(0, places)) {
        if (standingOf(world, recruit.id).left) editStanding(world, recruit.id).left = 0;
        admit(turn, recruit.id, alliance.id);
      }
    },
  },
  practiceAlly: {
    fields: {},
    apply: () => refuse('Réservé aux mondes d’entraînement.'),
  },
};

export function hour({ world, time }: Scene): void {
  for (const entry of list(world, 'admissions')) {
    if (!isOpen(entry) && entry.at <= time - REFUSAL_LASTS) remove(world, 'admissions', entry.id);
  }
}

export function mend({ world }: Scene): void {
  for (const { id, alliance, player } of list(world, 'admissions')) {
    if (!world.alliances[alliance] || !world.commanders[player]) remove(world, 'admissions', id);
  }
}
