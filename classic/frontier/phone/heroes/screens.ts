/*
 * Connects the heroes' markup to behaviour: which function draws each tab and dialog, and what a
 * tap on each `data-act` name does. Some taps only change the chosen state or navigate, others
 * send an order through the phone. Squad editing works on the `lineup` copy, which is sent as a
 * whole by `saveTeam`.
 */
import './panel.css';
import { owns } from '../../ground/lookups.ts';
import { BONDS } from '../../ground/vocabulary.ts';
import { deployed, squadSize } from '../kit/armies.ts';
import { own } from '../kit/lookups.ts';
import { openDialog, remember, scrollTop, showBuilding, showHero, showTab } from '../kit/navigation.ts';
import { sends, sendsId, unavailable } from '../kit/orders.ts';
import type { Phone, Screens } from '../kit/phone.ts';
import { odds, reveal } from './draws.ts';
import { heroDetail, heroes } from './heroes.ts';
import { bonds, editTeam, previewTeam, teamEditor } from './squads.ts';
import { tradeTaps } from './trade.ts';

export const tabs: Screens['tabs'] = { heroes };

export const dialogs: Screens['dialogs'] = { selectHero: heroDetail, teamEditor, bonds, odds, reveal };

function showFilter(phone: Phone, filter: string): void {
  phone.chosen.heroes.filter = filter;
  showTab(phone, 'heroes');
}

/** Moves on to another place of the squad being edited. */
function settle({ chosen }: Phone, slot: number): void {
  // The callers check that a lineup is open. A swap in progress and an open tip refer to the old
  // place, so both are dropped.
  Object.assign(chosen.heroes.lineup!, { slot, swap: false, tip: '' });
}

export const taps: Screens['taps'] = {
  ...tradeTaps,
  relatedHero(phone, id) {
    // Only a step from one hero's dialog to another is remembered here; from elsewhere there is no
    // hero to return to.
    if (phone.dialog === 'selectHero') remember(phone);
    showHero(phone, id);
    scrollTop(phone);
  },
  filter(phone, id) {
    phone.chosen.heroes.filter = id;
  },
  earnedList(phone) {
    // Heroes to claim come first in the whole collection, which hides nobody; open goals are found among their own kind.
    showFilter(phone, phone.counts.heroes ? 'all' : 'earned');
    // The new markup must be in place before the filter buttons are looked up and scrolled to.
    phone.render();
    phone.regions.scroll.querySelector('[data-act="filter"]')?.scrollIntoView({ block: 'center' });
  },
  goalGo(phone, id) {
    // A task's `go` is either one of three fixed places or the name of a dialog, which must have a
    // heading to be opened.
    const goal = own(phone.m.paragons, id)?.go ?? '';
    if (goal === 'hq') showBuilding(phone, 'hq');
    else if (goal === 'heroes') showFilter(phone, 'owned');
    else if (goal === 'world') showTab(phone, 'world');
    else if (Object.hasOwn(phone.headings, goal)) openDialog(phone, goal);
  },

  editTeam: (phone, army) => editTeam(phone, Number(army)),
  teamArmy: (phone, army) => editTeam(phone, Number(army)),
  bondTeam(phone, id) {
    const members = BONDS[Number(id)]?.heroes ?? [];
    // Proposes only members who are owned and at home; an unknown bond gives an empty proposal.
    const ready = members.filter((hero) => owns(phone.m, hero) && !deployed(phone, hero));
    editTeam(phone, phone.m.formation, ready);
  },
  teamRemove(phone) {
    const { lineup } = phone.chosen.heroes;
    if (!lineup) return;
    lineup.ids.splice(lineup.slot, 1);
    // The editor moves to the first free place: removing one of three heroes leaves two and
    // selects place 2.
    settle(phone, lineup.ids.length);
  },
  teamPick(phone, id) {
    const { lineup } = phone.chosen.heroes;
    if (!lineup) return;
    lineup.ids = previewTeam(phone, id);
    // Selects the first free place, or wraps round to the first when full: in a squad of five,
    // three heroes lead to place 3 and five to place 0.
    settle(phone, lineup.ids.length % squadSize(phone));
    scrollTop(phone);
  },
  saveTeam(phone) {
    const { lineup } = phone.chosen.heroes;
    // `pending` holds the time of sending and keeps a second tap from sending the same lineup
    // again.
    if (!lineup || lineup.pending || unavailable(phone)) return;
    lineup.pending = performance.now();
    phone.send({ type: 'lineup', army: lineup.army, heroes: [...lineup.ids], plan: lineup.plan });
  },

  hero(phone, id) {
    if (unavailable(phone)) return;
    // Only a first recruitment is greeted, not a level gained. The id is noted before the order
    // goes out, so it is there when the hero arrives.
    if (!phone.m.heroes[id]) {
      phone.chosen.heroes.welcomeId = id;
      scrollTop(phone);
    }
    phone.send({ type: 'hero', id });
  },
  recruit: sends('recruit'),
  recruitTen: sends('recruitTen'),
  separate: sends('separate'),
  focusShards: sendsId('focusShards'),
  squad: sendsId('squad'),
  formation: sendsId('formation'),
  gear: sendsId('gear'),
  armor: sendsId('armor'),
  scanner: sendsId('scanner'),
  skill: sendsId('skill'),
  star: sendsId('star'),
};

export const fields: Screens['fields'] = {
  'data-army-name': ({ chosen }, text) => {
    // The typed name goes into the copy's plan and leaves the phone only with `saveTeam`.
    if (chosen.heroes.lineup) chosen.heroes.lineup.plan.name = text;
  },
};
