import type { Order } from '../../engine/commands.ts';
import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import { own } from '../../phone/kit/display.ts';
import { caption, picture } from '../../phone/kit/pieces.ts';
import { type Development, type Section } from '../../phone/development/display.ts';
import { bestMastery } from '../hero-mastery/rules.ts';
import { forgeCost, type ForgeCost, isRelic, wearer } from './rules.ts';
import { MAX_RELIC_LEVEL, RELICS, type RelicId } from './tables.ts';

const RELIC_IDS = Object.keys(RELICS) as RelicId[];

/** The sheet's third row holds other relics. */
const relicPicture = (id: RelicId): string => picture('relics', 4, 3, RELIC_IDS.indexOf(id));

export interface ForgePanel extends Section {
  /** A card that leads to the forge. */
  forgeSummary(): string;
}

/** The relic forge: who wears what, and the next level of each relic. */
export function forgePanel(dev: Development): ForgePanel {
  const { ui, selection } = dev;
  const { t } = ui;

  const heroName = (id: string | undefined): string => ui.label(own(HEROES, id));
  const deployed = (hero: string | undefined): boolean => !!hero && ui.m.deployedHeroes.includes(hero);
  const worn = (): RelicId | undefined => {
    const id = own(ui.m.equippedRelics, selection.recipient);
    return id !== undefined && isRelic(id) ? id : undefined;
  };

  function forgeSummary(): string {
    const { forging, relics, buildings } = ui.m;
    const id = forging && isRelic(forging.id) ? forging.id : (worn() ?? RELIC_IDS[0]);
    const state = forging ? dev.timeLeft(forging) : t('Forge des reliques', 'Relic forge');
    return dev.link(
      'pgForge',
      caption(
        relicPicture(id),
        `${dev.siteName('workshop')} · ${dev.level(buildings.workshop)}`,
        `${ui.label(RELICS[id])} · ${state}`,
        `${t('Reliques forgées', 'Relics forged')} · ${Object.keys(relics).length} / ${RELIC_IDS.length}`,
      ),
    );
  }

  function workshop(): string {
    const { forging, buildings } = ui.m;
    const running = () => `
      ${ui.row(
        `<b>${ui.label(own(RELICS, forging!.id))} · ${dev.level(forging!.level)}</b>`,
        `<span class="vr-gold">${dev.timeLeft(forging!)}</span>`,
      )}
      ${dev.bar(forging!)}
    `;
    return ui.panel(`
      ${ui.title(
        `${t('Atelier', 'Workshop')} · ${dev.level(buildings.workshop)}`,
        `${t('Meilleure maîtrise', 'Highest mastery')} · ${bestMastery(ui.m)}`,
      )}
      <p>${t(
        'Forge un exemplaire de chaque relique, puis améliore-le cinq niveaux au maximum. Le rang requis peut être atteint par n’importe quel héros.',
        'Forge one copy of each relic and upgrade it to level five. Any hero can meet the mastery requirement.',
      )}</p>
      ${dev.siteLink('workshop', dev.siteName('workshop'))}
      ${forging ? running() : ''}
    `);
  }

  function wearerCard(): string {
    const { recipient } = selection;
    const busy = deployed(recipient);
    const relic = worn();
    const choice = (hero: string) =>
      ui.button(
        'pgWearer',
        `${ui.art(hero)}<span>${heroName(hero)}</span>`,
        hero === recipient ? 'on' : '',
        false,
        hero,
        `aria-pressed="${hero === recipient}"`,
      );
    const equipped = (id: RelicId) => `
      ${caption(
        relicPicture(id),
        heroName(recipient),
        `${ui.label(RELICS[id])} · ${dev.level(ui.m.relics[id])}`,
        ui.desc(RELICS[id]),
      )}
      ${ui.control('pgEquip', t('Retirer la relique', 'Unequip relic'), busy, 'none', 'vr-wide')}
    `;
    return ui.panel(`
      <h3>${t('Choisir le porteur', 'Choose wearer')}</h3>
      <div class="vr-filters pg-heroes">${dev.ownedHeroes().map(choice).join('')}</div>
      ${relic ? equipped(relic) : `<p>${heroName(recipient)}${t(' ne porte aucune relique.', ' has no relic equipped.')}</p>`}
      ${
        busy
          ? dev.notice(
              t('Ce héros doit rentrer avant de changer de relique.', 'This hero must return before changing relics.'),
            )
          : ''
      }
    `);
  }

  function missing({ hq, shop, rank }: ForgeCost): string[] {
    const { buildings } = ui.m;
    const list: string[] = [];
    if (buildings.hq < hq) list.push(dev.hq(hq));
    if (buildings.workshop < shop) list.push(`${ui.label(BUILDINGS.workshop)} ${shop}`);
    if (bestMastery(ui.m) < rank) list.push(`${t('Maîtrise ', 'Mastery ')}${rank}`);
    return list;
  }

  function forging(id: RelicId): string {
    const job = ui.m.forging;
    const cost = forgeCost(ui.m, id);
    if (!cost) return ui.tiny(t('Niveau maximal', 'Maximum level'));
    if (job?.id === id) return `${dev.bar(job)}<span class="vr-gold">${dev.timeLeft(job)}</span>`;
    const needs = missing(cost);
    const caption = () => {
      if (job) return t('Forge occupée', 'Forge busy');
      return ui.m.relics[id] ? `${t('Améliorer', 'Upgrade')} · ${dev.level(cost.level)}` : t('Forger', 'Forge');
    };
    return `
      ${dev.price(cost)}
      ${needs.length ? dev.notice([t('Prérequis', 'Requires'), ...needs].join(' · ')) : ''}
      ${ui.control('pgForgeItem', caption(), !!job || needs.length > 0 || !dev.funds(cost), id, 'vr-wide')}
    `;
  }

  function relicCard(id: RelicId): string {
    const level = ui.m.relics[id] ?? 0;
    const holder = wearer(ui.m, id);
    const armed = selection.confirm === `equip:${id}`;
    const tag = level
      ? `${dev.level(level)} / ${MAX_RELIC_LEVEL} · ${holder ? heroName(holder) : t('En réserve', 'In storage')}`
      : t('Plan de forge', 'Blueprint');
    const equip = () =>
      ui.control(
        'pgEquip',
        armed
          ? t('Confirmer le transfert', 'Confirm transfer')
          : `${t('Équiper ', 'Equip ')}${heroName(selection.recipient)}`,
        deployed(selection.recipient) || deployed(holder),
        id,
        armed ? 'vr-go vr-wide' : 'vr-wide',
      );
    return ui.panel(`
      ${caption(relicPicture(id), tag, ui.label(RELICS[id]), ui.desc(RELICS[id]))}
      ${level && worn() !== id ? equip() : ''}
      ${forging(id)}
    `);
  }

  /** A relic that changes hands, or pushes another out, takes a second tap. */
  function equip(id: string, armed: string): void {
    const command: Order = { type: 'equipRelic', hero: selection.recipient, id };
    const free = id === 'none' || !isRelic(id) || (!wearer(ui.m, id) && !worn());
    if (free) ui.send(command);
    else dev.confirmed(`equip:${id}`, armed, command);
  }

  return {
    forgeSummary,
    panels: { pgForge: () => workshop() + wearerCard() + RELIC_IDS.map(relicCard).join('') },
    taps: {
      pgWearer(id) {
        selection.recipient = id;
      },
      pgEquip: equip,
      pgForgeItem: (id) => ui.send({ type: 'forge', id }),
    },
  };
}
