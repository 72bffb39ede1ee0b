import { HEROES } from '../../ground/vocabulary.ts';
import { own } from '../../phone/kit/display.ts';
import { caption, plaque } from '../../phone/kit/pieces.ts';
import {
  DEVELOPMENT,
  type Development,
  illustration,
  MASTERY,
  numeral,
  OFFICE,
  type Section,
} from '../../phone/development/display.ts';
import { learned, mastery, mentorQuote, talentAvailable } from './rules.ts';
import { EXPERIENCE, RESPEC_CORES, TALENT_GATES, TALENTS, type TalentId } from './tables.ts';

/** The three talents of each row, with their pictures. */
const ROWS = TALENT_GATES.map((gate, row) => ({
  gate,
  talents: (Object.keys(TALENTS) as TalentId[]).filter((id) => TALENTS[id].row === row),
}));
const TALENT_PICTURES = [DEVELOPMENT, OFFICE + 1, MASTERY];

/** Most shards of the two lessons. */
const LESSONS = [5, 25];

/** The album of heroes, and one hero's lessons and talents. */
export function masteryPanel(dev: Development, forgeSummary: () => string): Section {
  const { ui, selection } = dev;
  const { t } = ui;

  const heroName = (id: string): string => ui.label(own(HEROES, id));
  const school = (): number => ui.m.buildings.academyhall;
  const chosen = (hero: string): number => ui.m.talents[hero]?.length ?? 0;

  /** Mastery rank, and the way to the next one. */
  function experience(hero: string): string {
    const xp = ui.m.experience[hero] ?? 0;
    const rank = mastery(ui.m, hero);
    const base = EXPERIENCE[rank];
    const next = EXPERIENCE[rank + 1];
    const goal = next === undefined ? '' : ` / ${ui.n(next)}`;
    return `
      ${ui.row(`<b>${dev.rank(rank)}</b>`, `<span>${ui.n(xp)}${goal} XP</span>`)}
      ${ui.meter(next === undefined ? 1 : (xp - base) / (next - base))}
    `;
  }

  // The album.

  const cover = (): string =>
    plaque(
      illustration(MASTERY),
      `
        <div>${ui.title(`${dev.siteName('academyhall')} · ${dev.siteState('academyhall')}`, t('Maîtrise des héros', 'Hero mastery'))}</div>
        <p>${t(
          'Gagne de l’expérience en tarrowen, en collecte, en siège ou en expédition. Chaque héros peut apprendre une fois sur une route déjà terminée par une autre équipe.',
          'Earn experience through tarrowens, gathering, sieges and expeditions. Each hero can learn once on a route another squad already cleared.',
        )}</p>
      `,
    );

  const rules = (): string =>
    ui.panel(`
      <p>${t(
        'Chaque rang ajoute 0,4 % de puissance à la formation. L’institut ouvre quatre choix de talents et augmente les gains d’expérience.',
        'Each rank adds 0.4% power to the formation. The institute unlocks four talent choices and increases experience gains.',
      )}</p>
      <p>${t(
        'Au-delà des fragments nécessaires aux cinq étoiles, ouvre la fiche du héros à entraîner pour utiliser le surplus de toute la collection.',
        'When you have shards beyond the five-star requirement, open the hero you want to train to use your collection’s surplus.',
      )}</p>
      ${dev.siteLink('academyhall', `${dev.siteName('academyhall')} · +${5 * school()} % XP`)}
    `);

  function album(): string {
    const heroes = dev
      .ownedHeroes()
      .map((id) => ({ id, ready: dev.talentReady(id), xp: ui.m.experience[id] ?? 0 }))
      .sort((a, b) => Number(b.ready) - Number(a.ready) || b.xp - a.xp);
    const entry = ({ id, ready }: (typeof heroes)[number]) => {
      const state = ready ? t('Talent disponible', 'Talent ready') : `${chosen(id)} / 4 ${t('talents', 'talents')}`;
      return ui.button(
        'pgHero',
        `${ui.art(id)}<span class="vr-flex"><b>${heroName(id)}</b>${experience(id)}<small>${state}</small></span>`,
        ready ? 'pg-hero ready' : 'pg-hero',
        false,
        id,
      );
    };
    return `<div class="pg-album">${heroes.map(entry).join('')}</div>`;
  }

  // One hero.

  function profile(hero: string, locked: boolean): string {
    const info = own(HEROES, hero);
    return ui.panel(`
      ${caption(ui.art(hero), dev.level(ui.m.heroes[hero] ?? 0), ui.label(info), ui.desc(info))}
      ${experience(hero)}
      ${ui.go('pgEquipment', t('Niveaux, étoiles et équipement', 'Levels, stars and equipment'), hero)}
      ${
        locked
          ? dev.notice(
              t(
                'Ce héros est en mission. Attends son retour pour modifier ses talents.',
                'This hero is deployed. Wait for their return to change talents.',
              ),
            )
          : ''
      }
    `);
  }

  function lessons(hero: string, locked: boolean): string {
    const offer = mentorQuote(ui.m, hero, LESSONS[1]);
    if (!offer) return '';
    const lesson = (limit: number) => {
      const quote = mentorQuote(ui.m, hero, limit);
      if (!quote || (limit > LESSONS[0] && quote.cost <= LESSONS[0])) return '';
      const text = `${quote.cost} ${t('fragments', 'shards')} → +${quote.xp} XP`;
      return ui.control('pgLesson', text, locked, limit, 'vr-blue vr-wide');
    };
    return ui.panel(`
      ${ui.title(t('Mentorat', 'Mentoring'), `${ui.n(offer.available)} ${t('fragments en surplus', 'spare shards')}`)}
      <p>${t(
        'L’institut utilise les plus gros surplus de toute la collection. Les fragments nécessaires aux cinq étoiles de chaque héros restent réservés. Chaque fragment donne 4 XP à ce héros, jusqu’à la maîtrise maximale.',
        'The institute uses the largest surpluses in your collection. Shards needed for every hero’s five stars stay reserved. Each spare shard gives this hero 4 XP, up to maximum mastery.',
      )}</p>
      ${school() ? LESSONS.map(lesson).join('') : dev.siteLink('academyhall', t('Construire l’institut', 'Build the institute'))}
    `);
  }

  function talentRow(hero: string, locked: boolean, row: number): string {
    const { gate, talents } = ROWS[row];
    const taken = chosen(hero);
    const reached = mastery(ui.m, hero) >= gate.rank && school() >= gate.school;
    const status = () => {
      if (taken > row) return t('Acquis', 'Learned');
      if (!reached) return t('À débloquer', 'Locked');
      return taken < row
        ? t('Choisis le talent précédent', 'Choose the previous talent')
        : t('Choisis un talent', 'Choose one talent');
    };
    const talent = (id: TalentId, position: number) => {
      const known = learned(ui.m, hero, id);
      const tag = known ? `✓ ${t('Acquis', 'Learned')}` : '';
      return ui.control(
        'pgTalent',
        caption(illustration(TALENT_PICTURES[position]), tag, ui.label(TALENTS[id]), ui.desc(TALENTS[id])),
        locked || !talentAvailable(ui.m, hero, id),
        id,
        known ? 'pg-choice wide learned' : 'pg-choice wide',
      );
    };
    return ui.panel(`
      ${ui.row(
        `<small>${numeral(row + 1)} · ${status()}</small>`,
        `<small>${dev.rank(gate.rank)} · ${dev.siteName('academyhall')} ${gate.school}</small>`,
      )}
      ${talents.map(talent).join('')}
      ${school() < gate.school && taken === row ? dev.siteLink('academyhall', t('Développer l’institut', 'Upgrade the institute')) : ''}
    `);
  }

  function respec(hero: string, locked: boolean): string {
    if (!chosen(hero)) return '';
    const armed = selection.confirm === `respec:${hero}`;
    const price = t(`${RESPEC_CORES} noyaux`, `${RESPEC_CORES} cores`);
    return ui.panel(`
      <p>${t(
        'Une réinitialisation conserve toute l’expérience et permet de refaire tes choix.',
        'Resetting keeps all experience and lets you choose again.',
      )}</p>
      ${ui.control(
        'pgRespec',
        `${armed ? t('Confirmer', 'Confirm') : t('Réinitialiser', 'Reset')} · ${price}`,
        locked || ui.m.cores < RESPEC_CORES,
        hero,
        armed ? 'vr-danger vr-wide' : 'vr-wide pg-danger',
      )}
    `);
  }

  function mentor(): string {
    const { hero } = selection;
    const locked = ui.m.deployedHeroes.includes(hero);
    return `
      ${profile(hero, locked)}
      ${lessons(hero, locked)}
      ${forgeSummary()}
      ${ROWS.map((_, row) => talentRow(hero, locked, row)).join('')}
      ${respec(hero, locked)}
    `;
  }

  return {
    panels: {
      pgHeroes: () => `
        ${dev.tabs('pgHeroes')}
        ${cover()}
        ${ui.go('exBook', t('Trouver une route d’entraînement', 'Find a training route'))}
        ${rules()}
        ${forgeSummary()}
        ${album()}
      `,
      pgMentor: mentor,
    },
    taps: {
      pgHero(id) {
        selection.hero = id;
        selection.recipient = id;
        ui.open('pgMentor');
      },
      pgEquipment: (id) => ui.hero(id),
      pgTalent: (id) => ui.send({ type: 'talent', hero: selection.hero, id }),
      pgRespec: (_, armed) =>
        dev.confirmed(`respec:${selection.hero}`, armed, { type: 'respec', hero: selection.hero }),
      pgLesson: (id) => ui.send({ type: 'mentor', id: selection.hero, count: Number(id) }),
    },
  };
}
