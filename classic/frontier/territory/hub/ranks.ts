/** The race for the title, what the season pays for, and past seasons. */
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import { until } from '../../phone/kit/board.ts';
import { meter, panel, row, tiny } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { rows } from '../../phone/kit/pieces.ts';
import { desc, esc, label, n, t } from '../../phone/kit/text.ts';
import { theme } from '../../ground/lookups.ts';
import { matchesPriority, seasonalSites } from '../season/rules.ts';
import {
  ARCHIVE_LIMIT,
  CAPITAL_REGION,
  CROWN_EPS,
  HOLD,
  INCOME_EVERY,
  PRIORITIES,
  type Priority,
  SEASON_RULES,
} from '../season/tables.ts';
import { reviewCard } from './panel.ts';
import { scene, sceneCard, sectorButton, THEMES } from './pieces.ts';
import { shortStanding, standing } from './standing.ts';
import { comes, contenders, crownLine, net, side, sideId } from './state.ts';

/**
 * A hold counts as a reign once it belongs to this side and has run for HOLD. CROWN_EPS is added
 * to the current time so that a hold short of the mark by a rounding error still passes. With no
 * hold, hold?.id is undefined and cannot equal a string id, so hold.start is not read.
 */
function reigning({ v }: Phone, id: string): boolean {
  const { hold } = v.tarrowen;
  return hold?.id === id && v.time + CROWN_EPS >= hold.start + HOLD;
}

/** The ranks tab. */
export function ranks(phone: Phone): string {
  const { teams } = net(phone);
  // The shown rank is the index in the contenders list plus one, so this list must already be in
  // standing order. A contender without a team entry yields an empty string but still uses up its
  // number: if the second of three has none, the rows read 1 and 3.
  const list = contenders(phone.v).map((who, place) => {
    const id = sideId(who);
    const team = teams.get(id);
    if (!team) return '';
    const name = `<b class="vr-level">${place + 1}</b> <b>${esc(who.name)}</b>${reigning(phone, id) ? ' ♛' : ''}`;
    const land = `${team.land}${t(' reliés', ' linked')} · ${team.cities}${t(' villes', ' cities')} · ${team.cut}${t(' isolés', ' isolated')}`;
    return `<div class="${id === side(phone) ? 'own' : ''}">${row(name + tiny(land), `<b>${n(who.score)}</b>`)}</div>`;
  });
  // Naming past in the type before its declaration is fine, since typeof there is erased. The
  // function itself runs further down, once past has its value.
  const war = ({ season, sides }: (typeof past)[number]) => `<div class="tw-part">
    ${tiny(t('Saison ', 'Season ') + season)}
    ${rows(...sides.map(({ name, total }) => row(esc(name), `<b>${n(total)}</b>`)))}
  </div>`;
  const past = phone.v.tarrowen.history;
  return (
    sceneCard(
      scene(
        'regions',
        CAPITAL_REGION,
        t('Points de saison', 'Season points'),
        crownLine(phone),
        t('Alliances et indépendants', 'Alliances and independents'),
      ),
      standing(phone),
      `<div class="tw-ranking">${list.join('')}</div>`,
    ) +
    panel(`
      <h3>${t('Dernières guerres', 'Recent wars')}</h3>
      ${past.map(war).join('') || `<p>${t('Aucune guerre terminée.', 'No completed wars yet.')}</p>`}
    `)
  );
}

// What the season pays for.

function pay({ points, cores = 0 }: Priority, count: number): string {
  // A rule with a non-zero points value is paid in points, and any other rule in crystals, where a
  // missing cores counts as 0. The count scales the amount: 3 sectors at 20 points give 60 pts. A
  // count of 1 gives the rate per sector used in the promise text.
  return points ? `${n(points * count)} pts` : `${n(cores * count)} × ${t('cristal', 'crystal')}`;
}

/** A sector that would count too. */
function candidate({ v, m }: Phone, rule: Priority, linked: ReadonlySet<number>): number | undefined {
  // A rule with a kind is met by taking land, so the search runs over sectors the player may
  // capture now. The first match in tile order wins, and undefined means there is nothing to
  // suggest.
  if (rule.kind) return v.tiles.find((tile) => m.targets.includes(tile.id) && matchesPriority(rule, tile))?.id;
  // A rule without a kind is met by fortifying, so this looks for the player's own linked sector
  // still at level 1. Bases are left out.
  return v.tiles.find(
    ({ id, owner, kind, level }) => owner === m.id && kind !== 'base' && level === 1 && linked.has(id),
  )?.id;
}

function eligible(phone: Phone, rule: Priority): string {
  const { v, m } = phone;
  // The count is capped because sectors beyond the cap earn nothing more. With a cap of 4 and 6
  // matching sites it is 4, so the payment, the fraction and the meter all stop at the full mark.
  const count = Math.min(rule.cap, seasonalSites(v, m, net(phone)));
  const { nextIncome } = v.tarrowen;
  // A further sector is suggested only below the cap, since one more would add nothing to the
  // payment once it is reached.
  const site = count < rule.cap ? candidate(phone, rule, net(phone).linked) : undefined;
  const payment = comes(phone, nextIncome)
    ? row(t('Prochain versement dans ', 'Next payment in ') + until(phone, nextIncome), `<b>${pay(rule, count)}</b>`)
    : `<p>${t('Plus de versement avant la clôture.', 'No more payments before the season closes.')}</p>`;
  return `
    ${payment}
    ${row(t('Tes secteurs admissibles', 'Your eligible sectors'), `<b>${count} / ${rule.cap}</b>`)}
    <div class="good">${meter(count / rule.cap)}</div>
    ${site === undefined ? '' : sectorButton(phone, site, t('Voir le secteur ', 'View sector '))}
  `;
}

function priority(phone: Phone, season: number): string {
  const current = season === phone.v.season;
  // One theme index picks the priority, the season rule and the picture, so PRIORITIES,
  // SEASON_RULES and the cells from THEMES onward must keep the same order.
  const i = theme({ season });
  const rule = PRIORITIES[i];
  const tag = current ? t('Priorité', 'Priority') : t('À venir', 'Up next');
  const promise = t(
    `Toutes les ${spelled(INCOME_EVERY / 60)} minutes, chacun de tes secteurs de ce type relié à un QG allié rapporte `,
    `Every ${inEnglish(INCOME_EVERY / 60)} minutes each such sector you own and connect to a friendly HQ earns `,
  );
  const most = `${t('. Maximum de ', '. Up to ')}${rule.cap}${t(' secteurs.', ' sectors.')}`;
  return sceneCard(
    scene('seasons', i + THEMES, `${tag} · ${t('Saison ', 'Season ')}${season}`, label(SEASON_RULES[i])),
    current ? '' : `<p>${desc(SEASON_RULES[i])}</p>`,
    `<div><b>${label(rule)}</b>${tiny(promise + pay(rule, 1) + most)}</div>`,
    current ? eligible(phone, rule) : '',
  );
}

/** The season as the phone's season tab shows it. */
export function season(phone: Phone): string {
  const { season: now, history, tarrowen } = phone.v;
  // An archived season gets a card that can open its full report. The others have just the name
  // and score from the history, so they become plain rows.
  const past = history.map((entry) =>
    tarrowen.archived.includes(entry.season)
      ? reviewCard(entry)
      : row(`${t('Saison ', 'Season ')}${entry.season} · ${esc(entry.name)}`, `<b>${n(entry.score)} pts</b>`),
  );
  return [
    shortStanding(phone),
    priority(phone, now),
    priority(phone, now + 1),
    panel(`
      <h3>${t('Palmarès', 'Hall of fame')}</h3>
      ${tiny(
        t(
          `Les ${spelled(ARCHIVE_LIMIT)} derniers bilans restent consultables. Les anciennes sauvegardes peuvent contenir uniquement le classement final.`,
          `The last ${inEnglish(ARCHIVE_LIMIT)} reports remain available. Older saves may only include the winner.`,
        ),
      )}
      ${past.join('')}
    `),
  ].join('');
}
