/** Committing a formation to an offensive, or opening one with it. */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { tileOf } from '../../ground/lookups.ts';
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { armyName } from '../../phone/kit/armies.ts';
import { player, until, withdrawn } from '../../phone/kit/board.ts';
import { art } from '../../phone/kit/heroes.ts';
import { button, go, panel, row, tiny } from '../../phone/kit/markup.ts';
import { control } from '../../phone/kit/orders.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { rows } from '../../phone/kit/pieces.ts';
import { clock, n, t } from '../../phone/kit/text.ts';
import { sentOut } from '../../phone/war/departure.ts';
import { sideOf } from '../../ground/sides.ts';
import { side } from '../../territory/hub/state.ts';
import { protectedPair, treaty } from '../embassy/pacts.ts';
import { CALL_MARGIN, CALL_REST, MUSTER } from './tables.ts';
import type { CityChoice, CityOrders, CityWarRow } from './view.ts';

/** Minutes and seconds between two calls. */
const REST = `${Math.floor(CALL_REST / 60)} min ${CALL_REST % 60}`;

const note = (text: string): string => `<p class="vr-note">${text}</p>`;

/** Why the commander cannot open an offensive on a city. */
function refusal(phone: Phone, city: number): string {
  // Only the first reason that applies is shown, so the order of the checks decides what the
  // player reads. The advice at the end is for when none of them does.
  const { v, m } = phone;
  const own = side(phone);
  if (protectedPair(v, own, sideOf(player(phone, tileOf(v, city).owner)))) {
    // The treaty is looked up by the player's side alone; the assertion relies on protectedPair
    // having just found a pact for it.
    const left = until(phone, treaty(v, own)!.end);
    return panel(`
      <p>${t('Ville protégée par un pacte', 'City protected by pact')} · <b class="vr-gold">${left}</b></p>
      ${go('twDiplomacy', t('Voir le pacte', 'View pact'))}
    `);
  }
  const closed = withdrawn(phone, city);
  if (closed) return note(closed);
  const { cooldown } = m.cities;
  // The cooldown is a moment in world time, not a duration; once the clock reaches it, this reason
  // no longer applies.
  if (cooldown > v.time) {
    return note(`${t('Prochaine mobilisation dans', 'Next muster in')} <b>${until(phone, cooldown)}</b>`);
  }
  // Only the attacking side is compared, so defending a city does not stop a side from opening its
  // own offensive.
  if (v.cities.wars.some(({ attack }) => attack === own)) {
    return note(t('Ton camp mène déjà une offensive.', 'Your side is already leading an offensive.'));
  }
  if (v.left < CALL_MARGIN) return note(t('La saison touche à sa fin.', 'The season is about to end.'));
  return note(
    t(
      'Pour lancer une offensive, atteins une ville ennemie ou neutre par une frontière reliée. Pour la capitale, conserve aussi les villes requises.',
      'Reach a hostile or neutral city from a connected frontier. The capital also requires control of the regional cities.',
    ),
  );
}

/** What the panel proposes: everybody, but half of them to a lone commander, whose second army must come too. */
function proposal(phone: Phone, options: CityChoice[], calls: boolean): CityChoice {
  // The player's last picks, which may no longer be on offer: an army that is gone gives way to
  // the first one listed, and a count that is gone to the default below.
  const { army, count } = phone.chosen.cityWar;
  const armies = options.map((option) => option.army);
  const chosen = army !== null && armies.includes(army) ? army : armies[0];
  // Largest first, since the default below goes by position. filter has already made a new array,
  // so the caller's options keep their order.
  const own = options.filter((option) => option.army === chosen).sort((a, b) => b.count - a.count);
  const wished = own.find((option) => option.count === count);
  if (wished) return wished;
  // Without an alliance nobody else can bring the second formation an offensive needs, so the
  // soldiers must suffice for two minimum armies.
  const alone = calls && !phone.m.alliance && phone.m.available >= 2 * MIN_TROOPS;
  // With 12 soldiers and the sizes 12, 6 and 5, a lone caller gets own[1], 6, and keeps 6 for the
  // second army. Where there is no second size, or he is not alone, the largest is taken. own[0]
  // exists because form returns early when there are no options.
  return (alone && own[1]) || own[0]!;
}

function form(phone: Phone, city: number, war: CityWarRow | undefined, defends: boolean): string {
  // Seconds this option needs to the city, or undefined if it has no way there. The filter
  // compares with undefined so that a travel time of 0 would still count.
  const travel = ({ travel: ways }: CityChoice) => ways.find(([tile]) => tile === city)?.[1];
  const options = phone.m.cities.choices.filter((option) => travel(option) !== undefined);
  if (!options.length) {
    return note(
      t(
        `Il faut au moins ${spelled(MIN_TROOPS)} soldats et une formation disponible avec des héros au repos.`,
        `You need at least ${inEnglish(MIN_TROOPS)} available troops and a free formation with idle heroes.`,
      ),
    );
  }
  // No offensive yet means that this form opens one, the only case in which a lone commander is
  // held to half.
  const choice = proposal(phone, options, !war);
  const { army, count, power } = choice;
  const armies = [...new Set(options.map((option) => option.army))];
  const counts = options.filter((option) => option.army === army).sort((a, b) => a.count - b.count);
  const time = travel(choice)!;
  // Only the march has a contact to miss. At time 100 with 30 to travel, an end at 120 is too
  // late, while an end at 130 is just in time.
  const late = war?.phase === 'march' && phone.v.time + time > war.end;
  const text = war
    ? t('Rejoindre l’opération', 'Join operation')
    : `${t('Ouvrir la mobilisation', 'Start muster')} · ${MUSTER} s`;
  // The send key is war/city/army/count, with the first part empty when opening. It is built from
  // the proposal, so a player who touched nothing still sends exactly what the card shows.
  return panel(`
    <h3>${defends ? t('Secourir la ville', 'Relieve the city') : t('Engager une formation', 'Commit a formation')}</h3>
    <div class="vr-three">${armies
      .map((id) => button('cwArmy', armyName(phone, id), { id, pressed: id === army }))
      .join('')}</div>
    <div class="vr-squad">${(phone.m.formations[army] ?? []).map((hero) => art(hero)).join('')}</div>
    <div class="vr-three">${counts
      .map((option) =>
        button('cwSize', `<b>${n(option.count)}</b><small>${t('soldats', 'troops')}</small>`, {
          id: option.count,
          pressed: option.count === count,
        }),
      )
      .join('')}</div>
    ${rows(
      row(t('Force engagée', 'Committed power'), `<b>${n(power)}</b>`),
      row(t('Trajet minimal', 'Minimum travel'), `<b>${clock(time)}</b>`),
    )}
    ${late ? `<p class="vr-low">${t('Cette armée arriverait trop tard.', 'This army would arrive too late.')}</p>` : ''}
    ${control(phone, 'cwSend', text, { id: `${war?.id ?? ''}/${city}/${army}/${count}`, disabled: late })}
    ${
      defends
        ? ''
        : tiny(
            t(
              `Le délai de ${REST} entre deux appels reste valable pour les attaquants qui changent de camp.`,
              `The ${REST} s delay between calls follows attackers who switch sides.`,
            ),
          )
    }
  `);
}

/** The commitment card; empty for whoever has no part in the offensive. */
export function deploy(phone: Phone, city: number, war: CityWarRow | undefined, camp: CityOrders | undefined): string {
  if (!war) return phone.m.cities.sites.includes(city) ? form(phone, city, war, false) : refusal(phone, city);
  const defends = camp?.camp === 'defense';
  // Attackers can join only while the offensive musters, defenders also during the march, and
  // nobody once the fight has begun.
  if (!camp || war.phase === 'fight' || (war.phase === 'march' && !defends)) return '';
  return form(phone, city, war, defends);
}

export function commit(phone: Phone, key: string): void {
  // Reads the key form builds. An empty id, as in /12/0/200, calls a new offensive on tile 12 with
  // 200 soldiers of army 0; otherwise the order joins the war, which already knows its tile.
  const [id, tile, ...force] = key.split('/');
  const [army = -1, count = 0] = force.map(Number);
  phone.send(id ? { type: 'cityJoin', id, army, count } : { type: 'cityCall', tile: Number(tile), army, count });
  // Whoever joins finds friends on their way there, whoever calls only rivals.
  sentOut(phone, army, id ? null : Number(tile));
}
