/**
 * Plays a season of the war between two worlds and prints what players would have seen:
 *
 *     node --import tsx tools/war-weeks.ts [commanders a world] [weeks] [active players in the first world] [seed]
 *
 * `--newcomers 40:10` lets so many people join either world on the first Tuesday, `--deeds 1` lets each of them leave after
 * so many orders.
 */
import { parseArgs } from 'node:util';
import { DAY, HOUR, WEEK, weekday } from '../front/realm/clock.ts';
import { setting } from '../front/realm/env.ts';
import { BEGINNING, openSecrets, person, playOn, testEnv } from '../front/realm/fixture.ts';
import { populate } from '../front/realm/people/population.ts';
import { freshRealm } from '../front/realm/realm.ts';
import { list } from '../front/realm/record.ts';
import type { ActionRequest } from '../front/snapshot.ts';

const { positionals, values } = parseArgs({
  allowPositionals: true,
  options: { newcomers: { type: 'string', default: '0:0' }, deeds: { type: 'string', default: 'Infinity' } },
});
/**
 * In the order of the usage line; whatever is left out at the end takes its default.
 */
const [people = 60, weeks = 6, players = 1, seed = 1] = positionals.map(Number);
/**
 * '40:10' becomes [40, 10]: the first number is for world 1, the second for world 2.
 */
const newcomers = values.newcomers.split(':').map(Number);
const deeds = Number(values.deeds);
const env = { ...testEnv(), secret: openSecrets(seed) };
const realm = freshRealm(env);
// Populate is given the difference from 60, so the default of 60 commanders passes 0.
for (const world of Object.values(realm.worlds)) populate({ ...setting(realm, env, env.now), world }, people - 60);
const maud = person(1, 'Maud');
const play = playOn(realm, env, maud);
/**
 * Accounts count up from 1. They must not pass 1000, because visit takes higher numbers for
 * newcomers and limits their orders.
 */
const active = Array.from({ length: players }, (_, i) => person(i + 1, i ? `Maud ${i + 1}` : 'Maud'));
for (const actor of [maud, ...active]) play.send({ action: 'join', world: 1 }, actor);

/** On Tuesday. */
function welcome(): void {
  // World 1 gets accounts from 1001, world 2 from 2001. Being added to the active list is what
  // makes visit play for them from then on.
  newcomers.forEach((count, i) => {
    for (let n = 1; n <= count; n++) {
      const actor = person(1000 * (i + 1) + n, `Newcomer ${i + 1}-${n}`);
      play.send({ action: 'join', world: i + 1 }, actor);
      active.push(actor);
    }
  });
}

/** Does all that the screen offers, as somebody would who looks in twice a day. */
function visit(): void {
  for (const actor of active) {
    // Newcomers have only what is left of their allowance: with --deeds 1 and one order counted, 0
    // remain and the loop below does not run. The others have no such limit.
    const most = actor.account > 1000 ? deeds - play.see(actor).war!.count : Infinity;
    // At most 8 orders a visit, which over the four visits of a day makes 32.
    for (let n = 0; n < Math.min(8, most); n++) {
      // Read again before each order, because the one before may have changed the troops and the
      // actions on offer.
      const { war } = play.see(actor);
      const { actions, powers, troops, objectives } = war!;
      // Any offer that is not a battle goes first; battles follow only while troops remain.
      const own = actions.find(({ data }) => data.kind !== 'battle');
      // A crowd spreads over the objectives.
      const choice = objectives.length - 1 - ((actor.account - 1 + n) % objectives.length);
      const battle = actions.find(({ data }) => data.kind === 'battle' && data.choice === choice);
      const action = own ?? (troops ? battle : undefined);
      if (!action) break;
      // Troops are named only when powers are on offer, 40 at most. Otherwise the spread of 0 adds
      // no field.
      const order = { action: 'war.play', ...action.data, ...(powers.length && { troops: Math.min(40, troops) }) };
      const answer = play.send(order as ActionRequest, actor);
      // A refusal is printed and the loop goes on, so the same order may be tried again within
      // this visit.
      if ('refused' in answer) console.log('refused:', answer.refused);
    }
  }
}

const percent = (n: number): string => `${n.toFixed(1).padStart(5)} %`;
const started = performance.now();
// Moves to one hour before the next day begins: from a beginning 10 hours into a day, 13 hours
// pass.
play.pass(DAY - (BEGINNING % DAY) - HOUR);
for (let day = 0; day < 7 * weeks; day++) {
  const { war } = play.see();
  const { self, enemy, outbreak } = war!;
  // Before the first visit of the second simulated day, so newcomers already play on the day they
  // join.
  if (day === 1) welcome();
  if (weekday(realm, env.now) === 1)
    console.log(`\nSeason ${war!.season}, week ${war!.week} · ${war!.chapter} · base ${self.base} and ${enemy.base}`);
  const sites = outbreak!.sites.map(({ level }) => String(Math.round(level)).padStart(3)).join(' ');
  const ops = Object.values(realm.worlds).map((world) => world.infections[1]!.operations);
  console.log(
    `day ${war!.day}: infection ${percent(self.infection)} ${percent(enemy.infection)} · score ${self.score} ${enemy.score} · ` +
      `rounds ${self.battle}:${enemy.battle} · operations ${ops.join(' ')} · boss ${war!.boss?.hits ?? '-'}/${war!.boss?.target ?? '-'} · sites ${sites}`,
  );
  // The late days of a week print more: the effort of both sides, then the role, or on day 7 the
  // newest outcome from the history.
  if (war!.day >= 6) {
    for (const side of [self, enemy]) console.log(`   ${side.name.padEnd(12)} effort ${side.effort.join(' ')}`);
    console.log(
      `   ${war!.status} ${war!.day === 7 ? war!.history[0]!.summary : war!.role} gold ${war!.loot ? JSON.stringify(war!.loot) : ''}`,
    );
  }
  // Four steps of 6 hours make a day, so each daily report falls at the same hour.
  for (let part = 0; part < 4; part++) {
    visit();
    play.pass(6 * HOUR);
  }
}
const { war } = play.see();
console.log('\nHistory');
for (const { season, week, hero, summary } of war!.history) console.log(`S${season} W${week} ${hero}: ${summary}`);
console.log('Leaders', war!.leaders.map(({ name, n }) => `${name} ${n}`).join(', '));
console.log('Relics', war!.relics, '·', war!.previous);
// Real seconds spent for each simulated week, to show what the simulation costs.
console.log(
  `${((performance.now() - started) / 1000 / weeks).toFixed(1)} s a week, ${list(realm.common, 'wars').length} wars kept, ${WEEK / DAY} days`,
);
