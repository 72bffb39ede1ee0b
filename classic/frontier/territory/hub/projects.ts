/** What an alliance builds together. */
import { alliance, playerName } from '../../phone/kit/board.ts';
import { button, go, meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone, Resource } from '../../phone/kit/phone.ts';
import { rows } from '../../phone/kit/pieces.ts';
import { canPay, numeric } from '../../phone/kit/stocks.ts';
import { esc, label, n, t } from '../../phone/kit/text.ts';
import { projectCost } from '../season/rules.ts';
import {
  INCOME_EVERY,
  PROJECT_GAINS,
  PROJECT_GOALS,
  PROJECT_LOTS,
  type ProjectId,
  PROJECTS,
} from '../season/tables.ts';
import { scene, sceneCard } from './pieces.ts';

const PRICE: Resource[] = ['food', 'metal', 'cores'];

/** What a project gives at a level. */
function effect(id: ProjectId, level: number): string {
  if (id === 'roads')
    return `${t('Durée des nouvelles marches', 'New march duration')} −${Math.round(100 * PROJECT_GAINS.march * level)} %`;
  if (id === 'bastions') {
    return `${t('Défense des QG', 'HQ defense')} +${PROJECT_GAINS.home * level} · ${t('secteurs', 'sectors')} +${PROJECT_GAINS.land * level}`;
  }
  return `+${PROJECT_GAINS.trade * level}${t(
    ` vivres et métal par région contrôlée toutes les ${INCOME_EVERY / 60} min pour chacun`,
    ` food and metal per controlled region every ${INCOME_EVERY / 60} min for each member`,
  )}`;
}

/** The payment to the next level. */
function payment(phone: Phone, id: ProjectId, level: number, paid: number, goal: number): string {
  const rest = goal - paid;
  const wish = phone.chosen.hub.packs[id] ?? 1;
  const count = [...PROJECT_LOTS].reverse().find((size) => size <= Math.min(wish, rest)) ?? 1;
  const cost = projectCost(id, level, count);
  const enough = canPay(phone, cost);
  const price = PRICE.filter((key) => cost[key as 'food'] > 0).map((key) => numeric(key, cost[key as 'food']));
  const lots = PROJECT_LOTS.map((size) =>
    button('twPacks', `×${size}`, { id: `${id}-${size}`, disabled: size > rest, pressed: size === count }),
  );
  return `
    <div class="vr-tabs">${lots.join('')}</div>
    ${control(phone, 'twDonate', `${t('Verser ', 'Contribute ')}${price.join(' · ')}`, {
      id: `${id}-${level}-${count}`,
      look: 'vr-blue vr-wide',
      disabled: !enough,
    })}
    ${
      enough
        ? ''
        : `<p class="vr-low">${t('Ressources insuffisantes pour ce versement.', 'Insufficient resources for this contribution.')}</p>`
    }
  `;
}

function project(phone: Phone, id: ProjectId): string {
  const { level, paid } = alliance(phone, phone.m.alliance)?.projects?.[id] ?? { level: 0, paid: 0 };
  const goal = PROJECT_GOALS[level];
  const landscape = scene(
    'war-works',
    PROJECTS[id].art,
    `${t('Niveau ', 'Level ')}${level} / ${PROJECT_GOALS.length}`,
    label(PROJECTS[id]),
    level ? effect(id, level) : t('À financer', 'Awaiting funding'),
  );
  if (goal === undefined) return sceneCard(landscape, `<b>${t('Niveau maximal', 'Maximum level')}</b>`);
  return sceneCard(
    landscape,
    `<div>${tiny(t('Prochain niveau', 'Next level'))}<b>${effect(id, level + 1)}</b></div>`,
    row(t('Lots financés', 'Funded lots'), `<b>${paid} / ${goal}</b>`),
    meter(paid / goal),
    payment(phone, id, level, paid, goal),
  );
}

function donors(phone: Phone): string {
  const list = [...phone.m.tarrowen.donors].sort((a, b) => b.count - a.count);
  if (!list.length) return '';
  const line = ({ id, count }: (typeof list)[number]) =>
    row(playerName(phone, id), `<b>${n(count)}${t(' lots', ' lots')}</b>`);
  return panel(`<h3>${t('Contributions cumulées', 'Lifetime contributions')}</h3>${rows(...list.map(line))}`);
}

export function projects(phone: Phone): string {
  const own = alliance(phone, phone.m.alliance);
  if (!own) {
    return panel(`
      <p>${t(
        'Rejoins une alliance pour financer ses routes, ses défenses et ses échanges.',
        'Join an alliance to fund its roads, defenses and trade.',
      )}</p>
      ${go('twAlliance', t('Alliances', 'Alliances'))}
    `);
  }
  const terms = t(
    'Chaque versement est volontaire et définitif. Le niveau acquis bénéficie à toute l’alliance et persiste entre les saisons. Si tu pars, le projet reste dans cette alliance.',
    'Contributions are voluntary and permanent. Every member benefits from completed levels across seasons. If you leave, projects stay with this alliance.',
  );
  return [
    panel(`<b>${esc(own.name)}</b>${tiny(terms)}`),
    ...(Object.keys(PROJECTS) as ProjectId[]).map((id) => project(phone, id)),
    donors(phone),
  ].join('');
}
