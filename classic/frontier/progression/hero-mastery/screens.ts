/*
 * Draws the two hero mastery dialogs and turns their taps into orders. The album dialog lists the
 * owned heroes; tapping one stores that hero in the phone's selection and opens the second dialog,
 * which reads the selection back and stacks profile, lessons, forge summary, talent rows and
 * reset. The drawing functions return markup strings and take ranks, lesson quotes and talent
 * availability from the rules module, so the screen applies the same conditions as those rules.
 * Orders leave through the phone, and nothing here changes the commander's record.
 */
import { BUILDING_GAINS, comma } from '../../ground/gains.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import {
  DEVELOPMENT,
  illustration,
  level,
  MASTERY,
  notice,
  numeral,
  OFFICE,
  ownedHeroes,
  rank,
  siteLink,
  siteState,
  tabs,
  talentReady,
} from '../../phone/development/display.ts';
import { art, heroName, unspoken } from '../../phone/kit/heroes.ts';
import { inWorld } from '../../phone/kit/in-world.ts';
import { own } from '../../phone/kit/lookups.ts';
import { button, go, meter, panel, row, title } from '../../phone/kit/markup.ts';
import { openDialog, showHero } from '../../phone/kit/navigation.ts';
import { control, sendConfirmed } from '../../phone/kit/orders.ts';
import { buildingName } from '../../phone/kit/building.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { caption, howTo, plaque } from '../../phone/kit/pieces.ts';
import { desc, label, n, t } from '../../phone/kit/text.ts';
import { forgeSummary } from '../relic-forge/screens.ts';
import { learned, mastery, mentorQuote, talentAvailable } from './rules.ts';
import {
  EXPERIENCE,
  RANK_POWER,
  RESPEC_CORES,
  SHARD_EXPERIENCE,
  TALENT_GATES,
  type TalentId,
  TALENTS,
} from './tables.ts';

/** The three talents of each row, with their pictures. */
const ROWS = TALENT_GATES.map((gate, row) => ({
  gate,
  talents: (Object.keys(TALENTS) as TalentId[]).filter((id) => TALENTS[id].row === row),
}));
/**
 * Indexed by a talent's position within its row, not by its id, so the four rows share the same
 * three pictures.
 */
const TALENT_PICTURES = [DEVELOPMENT, OFFICE + 1, MASTERY];

/** Most shards of the two lessons. */
const LESSONS = [5, 25] as const;

/**
 * Zero while the institute is not built, which the lessons panel relies on to offer a building
 * link instead of buttons.
 */
const school = (phone: Phone): number => phone.m.buildings.academyhall;
/**
 * A hero without an entry in the talents record counts as having none. As talents are taken in row
 * order, this count is also the index of the next row to choose from.
 */
const talentCount = (phone: Phone, hero: string): number => phone.m.talents[hero]?.length ?? 0;

/** Mastery rank, and the way to the next one. */
function experience(phone: Phone, hero: string): string {
  const xp = phone.m.experience[hero] ?? 0;
  const rankText = mastery(phone.m, hero);
  // The meter covers only the stretch between two ranks. With 130 XP a hero is at rank 3, which
  // starts at 100, and the next rank asks for 170, so the meter stands at 30 / 70, about 0.43.
  const base = EXPERIENCE[rankText]!;
  // Undefined at rank 12, the last entry of the table. The goal is then left out and the meter is
  // full, which also avoids a division by an undefined span.
  const next = EXPERIENCE[rankText + 1];
  const goal = next === undefined ? '' : ` / ${n(next)}`;
  return `
    ${row(`<b>${rank(rankText)}</b>`, `<span>${n(xp)}${goal} XP</span>`)}
    ${meter(next === undefined ? 1 : (xp - base) / (next - base))}
  `;
}

// The album.

const cover = (phone: Phone): string =>
  plaque(
    illustration(MASTERY),
    `
      <div>${title(`${buildingName('academyhall')} · ${siteState(phone, 'academyhall')}`, t('Maîtrise des héros', 'Hero mastery'))}</div>
    `,
  );

/**
 * The closing link shows the institute's present bonus, its gain per level times its level, the
 * same product that awardExperience adds to a hero's gain.
 */
const rules = (phone: Phone): string =>
  howTo(
    t(
      'Gagne de l’expérience en tarrowen, en collecte, en siège ou en expédition. Chaque héros peut apprendre une fois sur une route déjà terminée par une autre équipe.',
      'Earn experience through tarrowens, gathering, sieges and expeditions. Each hero can learn once on a route another squad already cleared.',
    ),
    t(
      `Chaque rang ajoute ${comma(RANK_POWER)} % de puissance à la formation. L’institut ouvre quatre choix de talents et augmente les gains d’expérience.`,
      `Each rank adds ${RANK_POWER}% power to the formation. The institute unlocks four talent choices and increases experience gains.`,
    ),
    t(
      'Au-delà des fragments nécessaires aux cinq étoiles, ouvre la fiche du héros à entraîner pour utiliser le surplus de toute la collection.',
      'When you have shards beyond the five-star requirement, open the hero you want to train to use your collection’s surplus.',
    ),
  ) + siteLink('academyhall', `${buildingName('academyhall')} · +${BUILDING_GAINS.academyhall * school(phone)} % XP`);

function album(phone: Phone): string {
  // Heroes with a talent to take come first, since subtracting the flags puts true before false;
  // within each group the more experienced hero leads.
  const heroes = ownedHeroes(phone)
    .map((id) => ({ id, ready: talentReady(phone, id), xp: phone.m.experience[id] ?? 0 }))
    .sort((a, b) => Number(b.ready) - Number(a.ready) || b.xp - a.xp);
  const entry = ({ id, ready }: (typeof heroes)[number]) => {
    const state = ready
      ? t('Talent disponible', 'Talent ready')
      : `${talentCount(phone, id)} / 4 ${t('talents', 'talents')}`;
    return button(
      'pgHero',
      `${unspoken(art(id))}<span class="vr-flex"><b>${heroName(id)}</b>${experience(phone, id)}<small>${state}</small></span>`,
      { id, look: ready ? 'pg-hero ready' : 'pg-hero' },
    );
  };
  return `<div class="pg-album">${heroes.map(entry).join('')}</div>`;
}

// One hero.

function profile(phone: Phone, hero: string, locked: boolean): string {
  const info = own(HEROES, hero);
  return panel(`
    ${caption(art(hero), level(phone.m.heroes[hero] ?? 0), label(info), desc(info))}
    ${experience(phone, hero)}
    ${go('pgEquipment', t('Niveaux, étoiles et équipement', 'Levels, stars and equipment'), hero)}
    ${
      locked
        ? notice(
            t(
              'Ce héros est en mission. Attends son retour pour modifier ses talents.',
              'This hero is deployed. Wait for their return to change talents.',
            ),
          )
        : ''
    }
  `);
}

function lessons(phone: Phone, hero: string, locked: boolean): string {
  // The larger limit serves as the test for the whole panel. The quote is null when the hero is
  // not owned, is already at maximum experience, or no hero has a spare shard.
  const offer = mentorQuote(phone.m, hero, LESSONS[1]);
  if (!offer) return '';
  const lesson = (limit: number) => {
    const quote = mentorQuote(phone.m, hero, limit);
    // Hides the larger lesson when it would spend no more than the small one. With 4 spare shards
    // both limits cost 4, so one button remains; with 12, the buttons cost 5 and 12.
    if (!quote || (limit > LESSONS[0] && quote.cost <= LESSONS[0])) return '';
    const text = `${quote.cost} ${t('fragments', 'shards')} → +${quote.xp} XP`;
    // The button carries the limit and not the cost, because mentorQuote accepts no limits other
    // than 5 and 25.
    return control(phone, 'pgLesson', text, { id: limit, look: 'vr-blue vr-wide', disabled: locked });
  };
  return panel(`
    ${title(t('Mentorat', 'Mentoring'), `${n(offer.available)} ${t('fragments en surplus', 'spare shards')}`)}
    <p>${t(
      `L’institut utilise les plus gros surplus de toute la collection. Les fragments nécessaires aux cinq étoiles de chaque héros restent réservés. Chaque fragment donne ${SHARD_EXPERIENCE} XP à ce héros, jusqu’à la maîtrise maximale.`,
      `The institute uses the largest surpluses in your collection. Shards needed for every hero’s five stars stay reserved. Each spare shard gives this hero ${SHARD_EXPERIENCE} XP, up to maximum mastery.`,
    )}</p>
    ${school(phone) ? LESSONS.map(lesson).join('') : siteLink('academyhall', t('Construire l’institut', 'Build the institute'))}
  `);
}

function talentRow(phone: Phone, hero: string, locked: boolean, line: number): string {
  const { gate, talents } = ROWS[line]!;
  const taken = talentCount(phone, hero);
  // The same two gates that talentAvailable checks, repeated here so that the heading can tell a
  // locked row from one that only waits for the previous choice.
  const reached = mastery(phone.m, hero) >= gate.rank && school(phone) >= gate.school;
  const status = () => {
    // The order of the tests matters: a row already chosen reads as learned whatever the gates
    // say, and unmet gates outrank a missing earlier talent. With one talent taken, row 0 is
    // learned and row 1 is open once rank 4 and institute level 4 are reached.
    if (taken > line) return t('Acquis', 'Learned');
    if (!reached) return t('À débloquer', 'Locked');
    return taken < line
      ? t('Choisis le talent précédent', 'Choose the previous talent')
      : t('Choisis un talent', 'Choose one talent');
  };
  const talent = (id: TalentId, position: number) => {
    const known = learned(phone.m, hero, id);
    const tag = known ? `✓ ${t('Acquis', 'Learned')}` : '';
    // Once a row's talent is taken, talentAvailable refuses all three of its choices, so the
    // learned one and its two rivals are disabled together.
    return control(
      phone,
      'pgTalent',
      caption(illustration(TALENT_PICTURES[position]!), tag, label(TALENTS[id]), desc(TALENTS[id])),
      {
        id,
        look: known ? 'pg-choice wide learned' : 'pg-choice wide',
        disabled: locked || !talentAvailable(phone.m, hero, id),
      },
    );
  };
  return panel(`
    ${row(
      `<small>${numeral(line + 1)} · ${status()}</small>`,
      `<small>${rank(gate.rank)} · ${buildingName('academyhall')} ${gate.school}</small>`,
    )}
    ${talents.map((id) => inWorld(phone, `talent.${id}`, label(TALENTS[id]))).join('')}
    ${talents.map(talent).join('')}
    ${school(phone) < gate.school && taken === line ? siteLink('academyhall', t('Développer l’institut', 'Upgrade the institute')) : ''}
  `);
}

function respec(phone: Phone, hero: string, locked: boolean): string {
  if (!talentCount(phone, hero)) return '';
  // The key names the hero, so a reset armed for one hero does not show as armed for another. It
  // must stay equal to the key that pgRespec passes to sendConfirmed, or the button would not
  // switch to its confirming text.
  const armed = phone.armed === `respec:${hero}`;
  const price = t(`${RESPEC_CORES} noyaux`, `${RESPEC_CORES} cores`);
  return panel(`
    <p>${t(
      'Une réinitialisation conserve toute l’expérience et permet de refaire tes choix.',
      'Resetting keeps all experience and lets you choose again.',
    )}</p>
    ${control(phone, 'pgRespec', `${armed ? t('Confirmer', 'Confirm') : t('Réinitialiser', 'Reset')} · ${price}`, { id: hero, look: armed ? 'vr-danger vr-wide' : 'vr-wide pg-danger', disabled: locked || phone.m.cores < RESPEC_CORES })}
  `);
}

function mentor(phone: Phone): string {
  const { hero } = phone.chosen.heroMastery;
  // Worked out once and handed to each section: the profile explains the lock, while lessons,
  // talents and reset disable their buttons.
  const locked = phone.m.deployedHeroes.includes(hero);
  return `
    ${profile(phone, hero, locked)}
    ${lessons(phone, hero, locked)}
    ${forgeSummary(phone)}
    ${ROWS.map((_, row) => talentRow(phone, hero, locked, row)).join('')}
    ${respec(phone, hero, locked)}
  `;
}

export const dialogs: Screens['dialogs'] = {
  pgHeroes: (phone) => `
    ${tabs('pgHeroes')}
    ${cover(phone)}
    ${go('exBook', t('Trouver une route d’entraînement', 'Find a training route'))}
    ${album(phone)}
    ${forgeSummary(phone)}
    ${rules(phone)}
  `,
  pgMentor: mentor,
};

export const taps: Screens['taps'] = {
  // The selection is set before the dialog opens because mentor reads the hero from there while
  // drawing. The relic forge's recipient is set alongside, so both screens point at the same hero.
  pgHero(phone, id) {
    phone.chosen.heroMastery.hero = id;
    phone.chosen.relicForge.recipient = id;
    openDialog(phone, 'pgMentor');
  },
  pgEquipment: showHero,
  // The button's id is the talent; the hero comes from the selection.
  pgTalent: (phone, id) => phone.send({ type: 'talent', hero: phone.chosen.heroMastery.hero, id }),
  pgRespec: (phone) =>
    sendConfirmed(phone, `respec:${phone.chosen.heroMastery.hero}`, {
      type: 'respec',
      hero: phone.chosen.heroMastery.hero,
    }),
  // Here the id is the lesson's limit as text, turned into a number for count, while the order's
  // own id is the hero who learns.
  pgLesson: (phone, id) => phone.send({ type: 'mentor', id: phone.chosen.heroMastery.hero, count: Number(id) }),
};
