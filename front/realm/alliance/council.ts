/*
 * Lets the leader of the alliance that holds the capital appoint a cabinet, boost production and
 * put an objective to the world, on which commanders vote. The orders check their conditions first
 * and write through editGovernment only afterwards, since that call needs somebody in office and
 * clears what an earlier government left. The view turns the same row into what one commander
 * sees. The habits let simulated commanders vote or govern by returning these same orders.
 */
import type { WorldCouncil } from '../../snapshot.ts';
import { SECTORS } from '../../ground/geometry.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { authorOf, linesOf, post } from '../chat/rooms.ts';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { among, line, whole } from '../fields.ts';
import { find } from '../people/commanders.ts';
import { list } from '../record.ts';
import { must, refuse } from '../refusal.ts';
import type { Habit, Look, Orders, Turn, View } from '../subject.ts';
import { editGovernment, government, governor, isBoosted, motionLine, ruling } from './government.ts';

const MOST_OFFICES = 6;
/** Between two objectives, and between two boosts. */
const OBJECTIVE_PAUSE = HOUR;
const BOOST_PAUSE = DAY;
/** A role of these words ends an office. */
const DISMISSAL = /^(retirer|aucune?|-)$/i;

/**
 * With nobody in office the governor is undefined, so this refuses too. Whatever follows it may
 * therefore call editGovernment.
 */
function mustGovern({ world, me }: Turn): void {
  must(governor(world)?.id === me.id, 'Réservé au gouverneur du monde.');
}

/**
 * Rounds up, so that nobody is told a time that is too short: 90 minutes left give "2 h", exactly
 * one hour gives "60 min".
 */
const wait = (until: number, time: number): string =>
  until - time > HOUR ? `${Math.ceil((until - time) / HOUR)} h` : `${Math.ceil((until - time) / MINUTE)} min`;

export const orders: Orders = {
  'social.vote': {
    fields: { time: whole(), vote: among('yes', 'no') },
    apply({ world, me }, { time: motion, vote }) {
      // The time of publication identifies a motion. A vote sent for an older one, or after the
      // capital changed hands, stops here, which also guarantees the motion that the next line
      // writes to.
      must(government(world)?.motion?.time === motion, 'Cette proposition a été remplacée.');
      // Stored under the commander's number, so a second vote replaces the first.
      editGovernment(world).motion!.votes[me.id] = vote === 'yes';
    },
  },
  'social.appoint': {
    fields: { target: line(60, 1), role: line(32, 1) },
    speaks: (_turn, { role }) => !DISMISSAL.test(role),
    apply(turn, { target, role }) {
      const { world, me } = turn;
      const player = find(world, target);
      const office = government(world)?.cabinet.find((one) => one.player === player?.id);
      // Its words are read by everybody, so whoever got one can leave it, and gets no other from this government.
      if (player?.id === me.id && office?.role && DISMISSAL.test(role)) {
        // The entry stays with an empty role instead of going, because a missing entry would allow
        // a new appointment.
        editGovernment(world).cabinet.find((one) => one.player === me.id)!.role = '';
        return;
      }
      mustGovern(turn);
      must(player, 'Aucun commandant de ce monde ne porte ce nom ou ce numéro.');
      must(player.id !== me.id, 'Tu gouvernes déjà.');
      // Without an entry the role is undefined and passes; only the empty string left by a
      // resignation refuses.
      must(office?.role !== '', 'Ce commandant ne veut pas de fonction.');
      const row = editGovernment(world);
      const others = row.cabinet.filter((one) => one.player !== player.id);
      if (DISMISSAL.test(role)) {
        // The list is shorter only if the commander had an entry.
        must(others.length < row.cabinet.length, 'Ce commandant n’a aucune fonction.');
        row.cabinet = others;
        return;
      }
      // Neither empty roles nor the commander's own entry count. With six offices filled, one of
      // them can still get a new role, as five others remain, but a seventh holder is refused.
      must(
        others.filter((one) => one.role).length < MOST_OFFICES,
        `${MOST_OFFICES} fonctions au plus. Retires-en une d’abord.`,
      );
      row.cabinet = [...others, { player: player.id, role }];
    },
  },
  'social.boost': {
    fields: {},
    apply(turn) {
      const { world, time } = turn;
      mustGovern(turn);
      // Reads the row directly, not through government(), so the pause outlasts a change of
      // government. A boost time of 0 gives -DAY + DAY = 0, and the first boost is free at once.
      const next = (world.governments[1]?.boosted || -BOOST_PAUSE) + BOOST_PAUSE;
      must(next <= time, `Prochain soutien dans ${wait(next, time)}.`);
      editGovernment(world).boosted = time;
    },
  },
  'social.objective': {
    fields: { sector: whole(1, SECTORS), notice: line(200, 1) },
    speaks: () => true,
    apply(turn, { sector, notice }) {
      const { realm, world, me, time } = turn;
      mustGovern(turn);
      // Here government() is right: a new government has published nothing and need not wait for
      // the pause of the former one.
      const next = (government(world)?.published || -OBJECTIVE_PAUSE) + OBJECTIVE_PAUSE;
      must(next <= time, `Prochaine proposition dans ${wait(next, time)}.`);
      // The whole motion is replaced, so votes for the former objective don't carry over.
      Object.assign(editGovernment(world), { published: time, motion: { sector, notice, time, votes: {} } });
      post(realm, `world/${world.id}`, time, authorOf(world, me), motionLine({ sector, notice }));
    },
  },
  'social.claim': {
    fields: { id: whole(1, SECTORS) },
    apply: () => refuse('Une terre se prend par un siège, depuis la carte du monde.'),
  },
};

function council({ world, me }: Look): WorldCouncil | null {
  const alliance = ruling(world);
  const chief = governor(world);
  if (!alliance || !chief) return null;
  const { cabinet = [], motion } = government(world) ?? {};
  const votes = motion ? Object.values(motion.votes) : [];
  return {
    banner: `${alliance.settings.badge} ${alliance.name}`.trim(),
    name: chief.name,
    governor: chief.id,
    cabinet: cabinet.flatMap(({ player, role }) => {
      const name = world.commanders[player]?.name;
      // Leaves out commanders who are no longer in this world and those who resigned.
      return name && role ? [{ name, role }] : [];
    }),
    motion: motion
      ? {
          sector: motion.sector,
          notice: motion.notice,
          yes: votes.filter(Boolean).length,
          total: votes.length,
          mine: motion.votes[me.id] ?? null,
          time: motion.time,
        }
      : null,
  };
}

export const view: View = { social: (look) => ({ government: council(look) }) };

const NOTICES = [
  'Gardons cette terre allumée cette semaine.',
  'Une route sûre passe par ici. Aidez les alliances voisines.',
  'Qui tient ce secteur tient la vallée.',
  'Rendez-vous ici avant la nuit, avec des soldats reposés.',
  'Ce secteur a mauvaise mine. Passez le voir, avec du pain.',
  'Deux alliances suffisent pour tenir ce passage. Lesquelles ?',
  'Allumons les relais autour d’ici, tout le monde y gagne.',
  'Je propose de laisser cette terre en paix jusqu’à dimanche.',
  'Qui protège ce secteur aura mon vote et un fromage.',
  'Un bon endroit pour se disputer poliment.',
] as const;

/** How long a simulated governor leaves an objective standing, at least. */
const TERM = 16 * HOUR;
const SUPPORT = 0.7;

export const habits: readonly Habit[] = [
  {
    weight: {
      regular: 6,
      casual: 10,
      collaborative: 6,
      intensive: 6,
      conqueror: 6,
      explorer: 6,
      scientist: 6,
      industrial: 6,
    },
    choose({ realm, world, me, time }) {
      const motion = government(world)?.motion;
      if (governor(world)?.id !== me.id) {
        // Asks whether a vote exists, not what it says, since a no is stored as false.
        if (!motion || Object.hasOwn(motion.votes, me.id)) return null;
        return { action: 'social.vote', time: motion.time, vote: roll(world) < SUPPORT ? 'yes' : 'no' };
      }
      if (!isBoosted(world, time) && roll(world) < 0.5) return { action: 'social.boost' };
      // The boost comes before this test, so it can be chosen while an objective still stands.
      if (motion && motion.time > time - TERM) return null;
      const borders = list(world, 'lands').filter(({ owner }) => owner);
      const sector = borders.length ? pick(world, borders).id : 1 + rollWhole(world, SECTORS);
      const said = linesOf(realm, `world/${world.id}`);
      // A posted motion ends with its notice, whatever the sector before it, so the ending shows
      // what the room still holds. Once all are there, the governor proposes nothing.
      const notices = NOTICES.filter((notice) => !said.some(({ text }) => text.endsWith(notice)));
      return notices.length ? { action: 'social.objective', sector, notice: pick(world, notices) } : null;
    },
  },
];
