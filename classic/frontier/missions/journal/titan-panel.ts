import { COLOSSUS, SCARAB, SPECIES, WOLF } from '../../battles/titan/tables.ts';
import { sectorName } from '../../ground/geography.ts';
import type { PanelContext } from '../../phone/kit/context.ts';
import { firstFreeArmy } from '../../phone/kit/display.ts';
import { picture, plaque, rows } from '../../phone/kit/pieces.ts';
import type { GoalPieces } from './goal-panel.ts';

const SHARES = [0.25, 0.5, 1];
/** Fewest soldiers of a hunt. */
const SORTIE = 5;
/** Seconds that a march and its fight need. */
const HUNT_SECONDS = 36;

/** How each species fights. */
const ADVICE: Record<number, readonly [fr: string, en: string]> = {
  [COLOSSUS]: [
    'Il frappe une voie à la fois. Quitte la bande orange avant l’impact.',
    'It slams one lane at a time. Leave the orange strip before impact.',
  ],
  [WOLF]: [
    'Il bondit de côté. Suis ses déplacements pour infliger le maximum de dégâts.',
    'It leaps sideways. Follow its movements to deal full damage.',
  ],
  [SCARAB]: [
    'Sa carapace se referme par moments. Garde ton pouvoir pour la phase lumineuse.',
    'Its shell closes periodically. Save your power for its glowing phase.',
  ],
};

/** The hunt for the world's titan. */
export function titanPanel(ui: PanelContext, pieces: GoalPieces) {
  const { t } = ui;
  let army = 0;
  /** Share of the free troops that leaves. */
  let share = 1;
  /** Campaign, seat and titan for which army and share were chosen. */
  let seen = '';

  /** A new titan gets the first army that is free, with everybody. */
  function follow(id: string): void {
    const key = `${ui.v.campaign}/${ui.m.id}/${id}`;
    if (key === seen) return;
    seen = key;
    army = firstFreeArmy(ui);
    share = 1;
  }

  const troops = (): number => Math.min(ui.m.available, Math.max(SORTIE, Math.floor(ui.m.available * share)));

  function state(): string {
    const { active, hp, left } = ui.v.titan;
    const text = () => {
      if (active) return t('Fuite dans ', 'Escapes in ');
      return hp
        ? t('Fuite · prochain dans ', 'Escaped · next in ')
        : t('Vaincu · prochain dans ', 'Defeated · next in ');
    };
    return text() + ui.clock(left);
  }

  function intro(): string {
    const { index, level } = ui.v.titan;
    const caption = `${t('Titan mondial', 'World titan')} · ${t('Niv. ', 'Lv. ')}${level}`;
    return plaque(
      picture('titans', SPECIES.length, 1, index),
      `<div>${ui.title(caption, ui.label(ui.v.titan))}</div><p>${state()}</p>`,
    );
  }

  function health(): string {
    const { hp, max, tile, index } = ui.v.titan;
    return ui.panel(`
      ${ui.row(
        `<b>${ui.n(hp)} / ${ui.n(max)}${t(' PV', ' HP')}</b>`,
        ui.button('msLocate', `${sectorName(tile, ui.v.w)} ›`),
      )}
      <div class="danger">${ui.meter(hp / max)}</div>
      <p>${t(...ADVICE[index])}</p>
    `);
  }

  function hunt(): string {
    const { id, left } = ui.v.titan;
    const { armies, available } = ui.m;
    const { blocked, squad } = armies[army];
    const count = troops();
    const late = left < HUNT_SECONDS;
    const choice = (entry: (typeof armies)[number]) =>
      ui.button(
        'msArmy',
        `<b>${ui.armyName(entry.army)}</b><small>${entry.blocked ? t('Occupée', 'Busy') : `⚡ ${ui.n(entry.power)}`}</small>`,
        '',
        false,
        entry.army,
        `aria-pressed="${entry.army === army}"`,
      );
    const portion = (value: number) =>
      ui.button('msShare', `${value * 100} %`, '', false, value, `aria-pressed="${value === share}"`);
    const text = () => {
      if (blocked) return t('Formation occupée', 'Formation busy');
      return count < SORTIE
        ? t('Il faut cinq soldats', 'Five troops required')
        : t('Partir à la chasse', 'Hunt the titan');
    };
    return ui.panel(`
      <h3>${t('Choisir une armée', 'Choose an army')}</h3>
      <div class="vr-three">${armies.map(choice).join('')}</div>
      <div class="vr-squad">${squad.map((hero) => ui.art(hero)).join('')}</div>
      ${ui.row(t('Effectif envoyé', 'Troops to send'), `<b>${ui.n(count)} / ${ui.n(available)}</b>`)}
      <div class="vr-three">${SHARES.map(portion).join('')}</div>
      ${ui.control('msHunt', text(), blocked || count < SORTIE || late, id)}
      ${late ? ui.tiny(t('Trop tard pour une nouvelle marche.', 'Too late for another march.')) : ''}
      ${ui.tiny(
        t(
          'Tous les joueurs partagent les mêmes PV. Tu peux repartir tant que le titan tient. La chasse ne change pas la propriété du secteur.',
          'All players share one health pool. Attack again while the titan stands. Hunting never transfers sector ownership.',
        ),
      )}
    `);
  }

  const prizes = (): string =>
    ui.panel(`
      <h3>${t('Butin si le titan tombe', 'Rewards on defeat')}</h3>
      ${pieces.loot(ui.v.titan.reward)}
      <p>${t(
        'Chaque joueur qui inflige des dégâts reçoit ce butin. Le meilleur contributeur gagne un billet supplémentaire.',
        'Every player dealing damage receives this loot. The top contributor earns an extra ticket.',
      )}</p>
    `);

  function standings(): string {
    const { scores } = ui.v.titan;
    const own = scores.find(({ id }) => id === ui.m.id)?.damage ?? 0;
    const entry = ({ id, damage }: (typeof scores)[number], i: number) => {
      const name = ui.esc(ui.v.players.find((player) => player.id === id)?.name);
      return ui.row(`${i + 1} · ${name}`, `<b>${ui.n(damage)}</b>`);
    };
    return ui.panel(`
      <h3>${t('Dégâts de la chasse', 'Hunt damage')}</h3>
      ${rows(...scores.map(entry), ui.row(t('Ta contribution', 'Your contribution'), `<b>${ui.n(own)}</b>`))}
    `);
  }

  return {
    page(): string {
      if (!ui.v.titan) return ui.panel(`<p>${t('En attente du monde', 'Waiting for world')}</p>`);
      follow(ui.v.titan.id);
      return `
        ${intro()}
        ${health()}
        ${ui.v.titan.active ? hunt() : ''}
        ${prizes()}
        ${standings()}
        ${pieces.nav('msBook')}
      `;
    },
    click(action: string, id: string): boolean {
      const { titan } = ui.v;
      switch (action) {
        case 'msArmy':
          army = Number(id);
          return true;
        case 'msShare':
          share = Number(id);
          return true;
        case 'msLocate':
          if (!titan) return false;
          ui.locateTile(titan.tile);
          return true;
        case 'msHunt':
          if (!titan) return false;
          ui.send({ type: 'hunt', id: titan.id, army, count: troops() });
          ui.close();
          ui.track(army);
          return true;
        default:
          return false;
      }
    },
    reset() {
      seen = '';
    },
  };
}
