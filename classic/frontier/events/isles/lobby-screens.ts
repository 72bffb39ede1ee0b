/** What the isles' screens share: sides, seats, captains and prizes. */
import type { BranchId } from '../../ground/vocabulary.ts';
import { art, heroName } from '../../phone/kit/heroes.ts';
import { button, panel, row, tiny } from '../../phone/kit/markup.ts';
import { scrollTop } from '../../phone/kit/navigation.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { banner, crop } from '../../phone/kit/pieces.ts';
import { esc, n, t } from '../../phone/kit/text.ts';
import { name } from './panel.ts';
import type { StormChoice, StormKit, StormPace, StormPrize, StormSide } from './records.ts';
import { APART, EFFECTS, ELIGIBLE, LENGTH, LIMIT, PRIZES, SPIRE, teams } from './tables.ts';
import type { StormPublic } from './view.ts';

/** Brings what the player has chosen in line with a new season, match or phase. */
export function sync(phone: Phone): void {
  const { v, m } = phone;
  const choice = phone.chosen.isles;
  const context = [v.campaign, v.season, m.id].join();
  // A new campaign, season or player resets the lasting choices as well. Emptying `match` here
  // makes the test further down succeed too, since its key contains slashes and can't equal an
  // empty string.
  if (choice.context !== context)
    Object.assign(choice, { context, match: '', tab: 'play', report: 0, army: m.formation ?? 0, team: 0, captain: 0 });
  const { serial, me, forced } = m.storm;
  const phase = v.storm?.phase;
  // For a spectator `me?.index` is undefined and joins as nothing, so the key is "7/play/" without
  // a seat and "7/play/2" in seat 2. Taking or leaving a seat therefore counts as a change.
  const match = [serial, phase, me?.index].join('/');
  if (choice.match !== match) {
    Object.assign(choice, { match, selected: SPIRE, k: 0, stamp: -1, received: 0 });
    if (me && phase === 'play') choice.tab = 'play';
    // The assertion on `v.storm` holds because `phase` was read from it and equals 'result'.
    if (me && phase === 'result') Object.assign(choice, { tab: 'reports', report: v.storm!.id });
    if (me && phase !== 'lobby') scrollTop(phone);
  }
  // This stands outside the tests above, so a forced side wins at every call. Side 0 is falsy,
  // hence the comparison with null.
  if (forced !== null) choice.team = forced;
}

/**
 * Returns markup, so callers insert it without escaping. The shape tells the sides apart even
 * without colour.
 */
export const sideTag = (side: StormSide): string =>
  `<span class="si-side s${side}">${side ? '◆' : '●'} ${t(teams[side].fr, teams[side].en)}</span>`;

/** A pace's name. */
export const entryCode = (pace: StormPace): string =>
  pace === 'calm' ? t('Découverte', 'Beginner') : t('Stratégique', 'Strategic');

export const cover = (text = ''): string =>
  banner(
    crop('storm-banner', [0, 0, 64, 27], [64, 27], 'si-cover'),
    `<small>${t(`Guerre d’alliance · ${LENGTH / 60} min`, `Alliance battle · ${LENGTH / 60} min`)}</small><b>${name()}</b>${text && `<p>${text}</p>`}`,
  );

export const seats = ({ seats: list, phase }: StormPublic): string =>
  list
    .map(({ side, name: who, bot, ready }) => {
      // Readiness matters only before play, so the tick disappears once the phase is no longer
      // 'lobby', even if `ready` stays set.
      const mark = phase === 'lobby' && ready ? ' ✓' : '';
      return row(sideTag(side), `<b>${esc(who)}${bot ? t(' · IA', ' · AI') : ''}${mark}</b>`);
    })
    .join('');

/** The kit that the player would bring: that of his formation, else the first. */
export function kitOf(phone: Phone): StormChoice | undefined {
  const { choices } = phone.m.storm;
  const choice = phone.chosen.isles;
  const kit = choices.find(({ army }) => army === choice.army) ?? choices[0];
  // Written back so that the stored army is the one on display after a fallback to the first kit.
  // With no kits at all the choice stays as it was and the caller gets undefined.
  if (kit) choice.army = kit.army;
  return kit;
}

/**
 * Assault and guard take their numbers from `EFFECTS`, but the scout's 1 s and 2 s are written out
 * in both languages and must be kept in step with the crossing rule by hand.
 */
const PERKS: Record<BranchId, readonly [fr: string, en: string]> = {
  assault: [
    `Élan actif ${EFFECTS.lasts.assault} s au lieu de ${EFFECTS.lasts.others}`,
    `Surge lasts ${EFFECTS.lasts.assault} s instead of ${EFFECTS.lasts.others}`,
  ],
  guard: [
    `Soins de ${EFFECTS.restore.guard} PV au lieu de ${EFFECTS.restore.others}`,
    `Heal restores ${EFFECTS.restore.guard} HP instead of ${EFFECTS.restore.others}`,
  ],
  scout: ['Traversées raccourcies de 1 s, minimum 2 s', 'Crossings take 1 s less, minimum 2 s'],
};

/** Strongest rating of a kit. */
const TOP_RATING = 122;

/** The heroes of a kit, and what the captain among them is good for. */
export function captain(phone: Phone, kit: StormKit | StormChoice, index: number, choosing: boolean): string {
  // The defaults serve computer captains, whose kits carry just a rating and a branch: no faces
  // are drawn, and the line with name and perk is dropped.
  const { heroes = [], branches = [], count = 0, cadets = 0, rating } = kit;
  // A position kept from a larger formation falls back to the first hero: index 2 with two heroes
  // gives 0.
  const chosen = index < heroes.length ? index : 0;
  // Stores the corrected position, but only while choosing. Showing a kit during a match must not
  // overwrite the choice made for the next one.
  if (choosing) phone.chosen.isles.captain = chosen;
  const faces = heroes.map((hero, i) =>
    choosing
      ? button('siCaptain', art(hero), { id: i, pressed: i === chosen, spoken: heroName(hero) })
      : art(hero, i === chosen ? 'chosen' : ''),
  );
  // `branches` runs parallel to `heroes`, so one position picks both the hero and the perk.
  const branch = branches[chosen];
  const troops = `${n(count)} ${t('soldats', 'troops')}${cadets ? ` · ${cadets} cadets` : ''}`;
  return `
    ${tiny(choosing ? t('Choisis un capitaine', 'Choose a captain') : t('Capitaine', 'Captain'))}
    <div class="si-captains">${faces.join('')}</div>
    ${heroes[chosen] ? `<p><b>${heroName(heroes[chosen]!)}</b>${branch ? ` · ${t(...PERKS[branch])}` : ''}</p>` : ''}
    ${row(troops, `${t('Force ', 'Power ')}<b>${rating}</b> / ${TOP_RATING}`)}
  `;
}

export function prizes({ m }: Phone): string {
  // The three values stand in the order that the caption below announces: crystals, tickets,
  // points.
  const line = (text: string, { cores, tickets, score }: StormPrize) =>
    row(text, `<b>${cores} · ${tickets} · ${score}</b>`);
  return panel(`
    ${row(t('Primes de saison', 'Season rewards'), `<b>${m.storm.paid} / ${LIMIT}</b>`)}
    ${tiny(t('Cristaux · billets · points', 'Crystals · tickets · points'))}
    <div class="vr-rows">
      ${line(t('Victoire', 'Win'), PRIZES.win)}
      ${line(t('Égalité', 'Draw'), PRIZES.draw)}
      ${line(t('Défaite', 'Loss'), PRIZES.loss)}
    </div>
    ${tiny(
      t(
        `Une prime demande ${ELIGIBLE.orders} ordres de déplacement ou d’aptitude espacés de ${APART} s et ${ELIGIBLE.held} s sur les îles pour tes deux groupes. Les ordres automatiques ne comptent pas. Les parties sont illimitées.`,
        `A prize needs ${ELIGIBLE.orders} movement or ability orders at least ${APART} s apart and ${ELIGIBLE.held} s on the islands across both groups. Automatic orders do not count. Matches are unlimited.`,
      ),
    )}
  `);
}
