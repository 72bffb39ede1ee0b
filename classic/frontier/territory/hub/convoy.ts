/** The supply convoy: a race for influence on the road to a city. */
import { MAX_FORTIFICATION } from '../../numbers/economy/tables.ts';
import { armyName } from '../../phone/kit/armies.ts';
import { until } from '../../phone/kit/board.ts';
import { art, heroName } from '../../phone/kit/heroes.ts';
import { button, meter, panel, row, tiny, title } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { caption, picture, plaque, rows } from '../../phone/kit/pieces.ts';
import { prize } from '../../phone/kit/stocks.ts';
import { clock, esc, label, n, t } from '../../phone/kit/text.ts';
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { LOADS, OWNER_LEAD, PRIZE_POINTS, relief, SEASON_MARGIN } from '../convoy/tables.ts';
import { NEUTRAL } from '../season/tables.ts';
import type { ConvoyOption, TarrowenPublicView } from '../season/view.ts';
import { sectorButton } from './pieces.ts';
import { side, siteName } from './state.ts';

type Convoy = NonNullable<TarrowenPublicView['convoy']>;

/** Cells of the lorries: the convoy, an escort, a raider. */
const LORRY = 0;
const ESCORT = 1;
const RAIDER = 2;

const escorting = (phone: Phone, { owner }: Convoy): boolean => owner === side(phone);
const task = (phone: Phone, convoy: Convoy): string =>
  escorting(phone, convoy) ? t('Escorter', 'Escort') : t('Intercepter', 'Intercept');
const ownMarch = ({ v, m }: Phone, { id }: Convoy) =>
  v.marches.find((march) => march.convoyId === id && march.id === m.id);

const road = (phone: Phone, { owner, name, tile }: Convoy): string =>
  `${owner === NEUTRAL ? t('Sans escorte', 'Unescorted') : esc(name)} → ${siteName(phone, tile)}`;

/** The way to the convoy; empty when none is on the road. */
export function convoyCard(phone: Phone): string {
  const { convoy } = phone.v.tarrowen;
  if (!convoy) return '';
  const duty = ownMarch(phone, convoy) ? t('En mission', 'On duty') : task(phone, convoy);
  const tag = `${duty} · <span class="vr-gold">${until(phone, convoy.end)}</span>`;
  return button('twConvoy', caption(picture('caravans', LORRY), tag, label(LOADS[convoy.load]), road(phone, convoy)), {
    look: 'vr-launch',
  });
}

// The race.

function race(phone: Phone, convoy: Convoy): string {
  const { owner, start, end, standings, tile, load } = convoy;
  const march = ownMarch(phone, convoy);
  const lorry = march ? (escorting(phone, convoy) ? ESCORT : RAIDER) : LORRY;
  const [first] = standings;
  const most = Math.max(1, first?.points ?? 1);
  const line = ({ id, name, points }: (typeof standings)[number]) => `<div class="${id === side(phone) ? 'own' : ''}">
    ${row(`${id === owner ? '◆ ' : ''}${esc(name)}`, `<b>${n(points)}</b>`)}
    ${meter(points / most)}
  </div>`;
  const rules =
    owner === NEUTRAL
      ? t(
          `Le camp d’origine a disparu. Ses ${OWNER_LEAD} points d’escorte sont retirés. Les armées en route conservent leur influence. Le premier camp engagé gagne en cas d’égalité.`,
          `The original side dissolved and lost its ${OWNER_LEAD} escort points. Traveling armies keep their influence. The first side to commit wins a tie.`,
        )
      : t(
          `Le camp le plus influent à l’arrivée gagne. L’escorte ◆ part avec ${OWNER_LEAD} points et remporte les égalités. Plus ton armée est forte et arrive tôt, plus elle pèse.`,
          `The leading side on arrival wins. The escort ◆ starts with ${OWNER_LEAD} points and wins ties. Stronger armies and earlier arrivals earn more influence.`,
        );
  return `
    ${plaque(
      picture('caravans', lorry),
      `${title(task(phone, convoy), label(LOADS[load]))}<span>${road(phone, convoy)}</span>
      ${row(meter((phone.v.time - start) / (end - start)), `<b>${until(phone, end)}</b>`)}`,
    )}
    ${panel(`
      ${tiny(t('Influence prévue à l’arrivée', 'Projected influence on arrival'))}
      ${first && first.id !== NEUTRAL ? `<b>${t('En tête · ', 'Leading · ')}${esc(first.name)}</b>` : ''}
      <div class="tw-race">${standings
        .filter(({ id }) => id !== NEUTRAL)
        .map(line)
        .join('')}</div>
      ${tiny(rules)}
      ${sectorButton(phone, tile, `${t('Voir la destination', 'View destination')} · `)}
    `)}
  `;
}

// The seat's part in it.

function onDuty(phone: Phone, march: NonNullable<ReturnType<typeof ownMarch>>): string {
  const { arrival = 0, influence, army } = march;
  const place =
    arrival > phone.v.time
      ? t('Jonction dans ', 'Joining in ') + until(phone, arrival)
      : t('Sur le trajet', 'On the route');
  return panel(`
    ${row(place, `<b>+${n(influence)}</b>`)}
    <p>${t('Un rappel annule ton influence et tes récompenses.', 'Recalling forfeits your influence and rewards.')}</p>
    ${control(phone, 'twRecall', `${t('Rappeler l’armée ', 'Recall army ')}${army + 1}`, { id: army, look: 'vr-wide' })}
  `);
}

function offers(phone: Phone, convoy: Convoy, options: ConvoyOption[]): string {
  const armies = [...new Set(options.map(({ army }) => army))];
  const { army: wish } = phone.chosen.hub;
  const army = wish !== null && armies.includes(wish) ? wish : armies[0]!;
  const heroes = phone.m.formations[army] ?? [];
  const own = options.filter((option) => option.army === army);
  const send = ({ count, influence, arrival }: ConvoyOption, i: number) =>
    control(phone, 'twSend', `${n(count)}${t(' troupes', ' troops')} · +${n(influence)} · ${until(phone, arrival)}`, {
      id: `${convoy.id}:${army}:${count}`,
      look: i === own.length - 1 ? 'vr-go vr-wide' : 'vr-wide',
    });
  return panel(`
    <h3>${task(phone, convoy)}</h3>
    <div class="vr-three">${armies
      .map((id) => button('twArmy', armyName(phone, id), { id, pressed: id === army }))
      .join('')}</div>
    <div class="vr-squad">${heroes.map((hero) => art(hero)).join('')}</div>
    ${tiny(heroes.map(heroName).join(' · '))}
    ${own.map(send).join('')}
    ${tiny(
      t(
        'Chaque bouton envoie immédiatement l’effectif indiqué. Le bonus estimé et le délai de jonction suivent le déplacement du convoi.',
        'Each button immediately sends the listed troops. Projected influence and travel time change as the convoy moves.',
      ),
    )}
  `);
}

function orders(phone: Phone, convoy: Convoy): string {
  const march = ownMarch(phone, convoy);
  if (march) return onDuty(phone, march);
  const { options } = phone.m.tarrowen;
  if (options.length) return offers(phone, convoy, options);
  return `<p class="vr-note">${t(
    `Il faut une armée libre, au moins ${MIN_TROOPS} troupes et le temps de rejoindre le convoi.`,
    `You need an available army, at least ${MIN_TROOPS} troops and enough time to reach the convoy.`,
  )}</p>`;
}

function cargo(phone: Phone, { load }: Convoy): string {
  const help = relief(phone.m.buildings.hq);
  return panel(`
    <h3>${t('Cargaison à partager', 'Shared cargo')}</h3>
    ${prize(LOADS[load]!)}
    <p>${t(
      `Les gagnants se partagent aussi ${PRIZE_POINTS} points et reçoivent chacun 1 billet. Si la ville leur appartient, elle gagne un niveau de fortification, jusqu’au niveau ${MAX_FORTIFICATION}.`,
      `Winners also share ${PRIZE_POINTS} points and each receive 1 ticket. If their side owns the city, it gains one fortification level, up to level ${MAX_FORTIFICATION}.`,
    )}</p>
    ${tiny(
      t(
        `Sans pertes. Reste jusqu’à la livraison pour recevoir au moins ${help} vivres et ${help} métal. Ce soutien est plus élevé pour les petits QG.`,
        `No casualties. Stay until delivery for at least ${help} food and ${help} metal. Smaller HQs receive more support.`,
      ),
    )}
  `);
}

const RECENT = 4;

function recent(phone: Phone): string {
  const list = phone.v.tarrowen.deliveries.slice(0, RECENT).map(({ name, tile, delivered, unclaimed }) => {
    const result = unclaimed
      ? t('Sans preneur', 'Unclaimed')
      : delivered
        ? t('Livré', 'Delivered')
        : t('Intercepté', 'Intercepted');
    return row(`${esc(name)} · ${siteName(phone, tile)}`, `<b>${result}</b>`);
  });
  return list.length ? panel(`<h3>${t('Derniers convois', 'Recent convoys')}</h3>${rows(...list)}`) : '';
}

/** The `twConvoy` dialog. */
export function caravan(phone: Phone): string {
  const { convoy, nextConvoy } = phone.v.tarrowen;
  if (convoy) return race(phone, convoy) + orders(phone, convoy) + cargo(phone, convoy) + recent(phone);
  const wait = nextConvoy - phone.v.time;
  const next =
    wait + SEASON_MARGIN < phone.v.left
      ? t('Prochain départ dans ', 'Next departure in ') + clock(wait)
      : t('Reprise la saison prochaine.', 'Routes resume next season.');
  return plaque(picture('caravans', LORRY), title(t('Routes commerciales', 'Trade routes'), next)) + recent(phone);
}
