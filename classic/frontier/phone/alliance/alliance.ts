/*
 * Draws the alliance tab and the `cohesion` dialog as HTML strings from the snapshot held by the
 * phone. `groups` is the way in: it finds the own alliance, decides once whether the seat is held
 * to its side, and hands that answer to the founding, leaving and joining controls so that they
 * close together. Without an alliance the page offers founding one; with one it shows sections
 * that the buttons at its head jump to. The code assigns nothing on the phone: buttons carry
 * action names, and `screens.ts` handles those for founding, joining, leaving, gifts and jumps.
 */
import { milestones, POINTS, RANK_BONUS, REST, REWARD } from '../../numbers/cohesion.ts';
import * as closing from '../../alliance/closing.ts';
import { link, locked, warning } from '../../alliance/embassy/screens.ts';
import { isTaken, LONGEST_NAME, nameOf } from '../../alliance/names.ts';
import { PICTURES } from '../../../../shared/drawing/sheets.ts';
import type { PublicAlliance, PublicCommander } from '../../engine/snapshots.ts';
import * as dig from '../../missions/dig/panel.ts';
import { aidCard } from '../../progression/aid/screens.ts';
import * as commandPost from '../../alliance/command-post/screens.ts';
import * as room from '../../alliance/room/screens.ts';
import * as isles from '../../events/isles/screens.ts';
import { GIFT } from '../../progression/aid/tables.ts';
import * as hub from '../../territory/hub/screens.ts';
import * as enlist from '../enlist/screens.ts';
import { busy } from '../kit/armies.ts';
import { alliance, player, relevant, until } from '../kit/board.ts';
import { art, unspoken } from '../kit/heroes.ts';
import { countdown } from '../kit/jobs.ts';
import { button, go, launch, meter, pair, panel, row, shortcuts, tiny, title } from '../kit/markup.ts';
import { control } from '../kit/orders.ts';
import type { Phone } from '../kit/phone.ts';
import { plaque, rows } from '../kit/pieces.ts';
import { esc, n, t } from '../kit/text.ts';
import { rallyCard, requestPanel } from '../war/rallies.ts';

/** Alliances with a banner of their own. */
const BANNERS = ['ash', 'frost'];
/**
 * Shown as the highest rank, so adding a milestone changes both “Rank x / y” texts.
 */
const COHESION_RANKS = milestones.length;

/**
 * A seat without an alliance still needs a side to look warnings up by: seat `p1` becomes
 * `solo:p1`.
 */
const sideOf = (phone: Phone) => phone.m.alliance ?? `solo:${phone.m.id}`;
/**
 * Membership is read from the players’ side, so the result keeps the order of the snapshot’s
 * players and is empty when nobody names this alliance.
 */
const membersOf = (phone: Phone, alliance: PublicAlliance) =>
  phone.v.players.filter((player) => player.alliance === alliance.id);

/**
 * Nobody changes sides from the field, in a war of his alliance, or when the season closes. Whoever is only attacked may ask:
 * after that no new attack holds him.
 */
const engaged = (phone: Phone, own: PublicAlliance | undefined): boolean =>
  busy(phone) || !!own?.war || closing.closed(phone.v);

/**
 * An id reaches the path only when it is listed in `BANNERS`; any other alliance shares
 * `guild.webp`. A new entry there needs a picture of the same name.
 */
const banner = ({ id }: PublicAlliance): string =>
  `<img class="al-pennant" src="${PICTURES}${BANNERS.includes(id) ? id : 'guild'}.webp" alt="">`;

// The own alliance, or founding one.

const untilNextSeason = ({ v }: Phone) =>
  closing.closed(v) ? `<p class="vr-note">${t(...closing.reason(v))}</p>` : '';

/**
 * The season’s reason goes first: `untilNextSeason` gives an empty string while the season is
 * open, and only then does `||` fall through to the advice to wait. Advice to wait for a battle
 * would mislead once the season has closed.
 */
const restriction = (phone: Phone, under: boolean) =>
  under
    ? untilNextSeason(phone) ||
      `<p class="vr-muted">${t(
        'Attends la fin des opérations ou de la guerre pour changer d’alliance.',
        'Wait until operations or war end before changing alliances.',
      )}</p>`
    : '';

/**
 * The button here only opens the `leaveGroup` dialog; the order to leave is sent from there, after
 * a confirmation.
 */
const identity = (phone: Phone, own: PublicAlliance, under: boolean) =>
  panel(`
    <div class="al-flag">${banner(own)}${title(
      `${n(own.score)} pts · +${n(phone.m.support)} ${t('renforts', 'support')}`,
      esc(own.name),
    )}</div>
    <p>${t(
      'Les alliés partagent une frontière et gagnent des points ensemble. Envoie des troupes aux autres joueurs de cette partie.',
      'Allies share a frontier and earn points together. Send troops to other players in this campaign.',
    )}</p>
    ${restriction(phone, under)}
    ${control(phone, 'leaveGroup', t('Quitter l’alliance', 'Leave alliance'), { look: 'vr-danger', disabled: under })}
  `);

function founding(phone: Phone, under: boolean): string {
  const name = t('Nom de l’alliance', 'Alliance name');
  // The cleaned name serves only to judge the draft. The field below gets the raw text back, so
  // drawing the page again does not rewrite what the player is typing.
  const chosen = nameOf(phone.chosen.alliance.name);
  const taken = isTaken(phone.v.alliances, chosen);
  // Any one of four reasons closes the button: the seat is held, the cleaned name is empty, the
  // name is taken, or the seat is locked. Of these, this panel explains the first and the third.
  const closed = under || !chosen || taken || locked(phone);
  const flag = `<img class="al-pennant" src="${PICTURES}guild.webp" alt="">`;
  const head = title(t('Nouvelle alliance', 'New alliance'), t('Choisis ton nom', 'Choose a name'));
  return `${plaque(flag, head)}${panel(`
    <p>${t(
      'Invite jusqu’à trois joueurs IA indépendants et joue avec tes amis. Tu peux aussi rejoindre un groupe existant plus bas.',
      'Invite up to three independent AI players and play with friends. You can also join an existing group below.',
    )}</p>
    ${restriction(phone, under)}
    <input data-draft maxlength="${LONGEST_NAME}" autocomplete="off" placeholder="${name}" aria-label="${name}" value="${esc(phone.chosen.alliance.name)}">
    ${taken ? `<p class="vr-note danger" role="status">${t('Ce nom est déjà pris.', 'This name is already taken.')}</p>` : ''}
    ${control(phone, 'create', t('Fonder une alliance', 'Create alliance'), { disabled: closed })}
  `)}`;
}

/**
 * Draws one member with his face, or `nova` for an empty squad, and a star if he leads. Other
 * members get the orders to defend them and to send them troops.
 */
function memberRow(phone: Phone, player: PublicCommander, own: PublicAlliance): string {
  const name = `<span class="vr-member">${unspoken(art(player.squad[0] ?? 'nova', 'vr-face'))}
    <span><b>${esc(player.name)}${player.id === own.leader ? ' ★' : ''}</b>${tiny(`${n(player.score)} pts`)}</span></span>`;
  // The player’s own row ends here, so nobody is offered a gift to himself.
  if (player.id === phone.m.id) return row(name, `<b class="vr-gold">${t('Toi', 'You')}</b>`);
  const about = esc(player.name);
  const gift = t(`Donner ${GIFT} soldats`, `Gift ${GIFT} troops`);
  // `GIFT` is both the amount on the label and the least that must be free: with exactly that many
  // troops the button still works, with one fewer it is disabled.
  return row(
    name,
    `<div class="vr-orders">
      ${button('stronghold', t('Défendre', 'Defend'), { id: player.home, about })}
      ${control(phone, 'aid', gift, { id: player.id, look: '', disabled: phone.m.available < GIFT, about })}
    </div>`,
  );
}

const members = (phone: Phone, own: PublicAlliance) =>
  panel(
    `<h3>${t('Membres', 'Members')}</h3>${rows(...membersOf(phone, own).map((player) => memberRow(phone, player, own)))}`,
  );

// All alliances.

function membership(phone: Phone, alliance: PublicAlliance, own: PublicAlliance | undefined, under: boolean): string {
  // Compares objects, not ids: `own` must be the very object found in the snapshot’s list. With a
  // copy, the own card would lose its label. Members of an alliance get no join button on other
  // cards, since they have to leave first.
  if (own) return alliance === own ? `<b class="vr-gold">${t('Ton alliance', 'Your alliance')}</b>` : '';
  const { war } = alliance;
  // In one line it would break the alliance’s name on a small phone.
  const label = war ? `${t('En guerre', 'At war')}<br>${until(phone, war.end)}` : t('Rejoindre', 'Join');
  // A war of the other alliance closes its button even when this seat is free, and the label then
  // tells when the war ends. The lock is asked for each alliance, so one card can be closed while
  // the next stays open.
  const disabled = under || !!war || locked(phone, alliance.id);
  return control(phone, 'join', label, { id: alliance.id, look: 'vr-blue', disabled, about: esc(alliance.name) });
}

function allianceCard(phone: Phone, alliance: PublicAlliance, own: PublicAlliance | undefined, under: boolean): string {
  const people = membersOf(phone, alliance);
  // One computer player is enough to change the card: with 3 members of whom 1 is a bot, the size
  // reads “3 members · 1 AI” and the note describes AI allies instead of naming the leader.
  const bots = people.filter(({ bot }) => bot).length;
  const size = `${people.length} ${people.length === 1 ? t('membre', 'member') : t('membres', 'members')}${bots ? ` · ${bots} ${t('IA', 'AI')}` : ''}`;
  const note = bots
    ? t(
        'Ces alliés IA peuvent proposer une offensive coordonnée dans Monde. Tu peux aussi demander des renforts et les inviter à tes attaques.',
        'These AI allies can propose a joint offensive in World. You can also request guards and invite them to your rallies.',
      )
    : `${t('Chef', 'Leader')} · ${esc(player(phone, alliance.leader)?.name)}`;
  const face = ({ home, squad, name }: PublicCommander) =>
    button('stronghold', `${unspoken(art(squad[0] ?? 'nova'))}<small>${esc(name)}</small>`, {
      id: home,
      look: 'vr-bare',
    });
  return panel(`
    <div class="vr-row">
      <div class="vr-flex al-flag">${banner(alliance)}${title(`${n(alliance.score)} pts · ${size}`, esc(alliance.name))}</div>
      ${membership(phone, alliance, own, under)}
    </div>
    ${warning(phone, alliance.id)}
    <p>${note}</p>
    <div class="al-people">${people.map(face).join('')}</div>
  `);
}

/** `under`: the seat cannot change sides now. */
export function allianceList(phone: Phone, own: PublicAlliance | undefined, under: boolean): string {
  // Sorts a copy, because `sort` works in place and would reorder the snapshot. `Number` turns the
  // bot flag into 0 or 1, so a bot alliance with 900 points still comes after a players’ one with
  // 5. Equal scores keep the snapshot’s order.
  const ranked = [...phone.v.alliances].sort((a, b) => Number(!!a.bot) - Number(!!b.bot) || b.score - a.score);
  // Only seats without an alliance get the reason here; members read it beside the button for
  // leaving.
  const note =
    !own && under
      ? untilNextSeason(phone) ||
        `<p class="vr-muted">${t(
          'L’adhésion se débloque à la fin des marches et des combats de tes armées.',
          'You can join once marches and battles of your armies are over.',
        )}</p>`
      : '';
  return panel(
    `<h3>${t('Alliances de ce monde', 'World alliances')}</h3>${note}${ranked.map((alliance) => allianceCard(phone, alliance, own, under)).join('')}`,
  );
}

// Cohesion.

function cohesionPanel(own: PublicAlliance | undefined): string {
  const cohesion = own?.cohesion;
  // Covers both no alliance and an alliance without cohesion data; the caller joins the empty
  // string in without a check.
  if (!cohesion) return '';
  const { rank, xp, next, bonus } = cohesion;
  // `next` is the experience that the next rank asks for: 30 of 120 fills a quarter of the meter.
  // Without a next rank the meter is full and the total stands alone, which also avoids a division
  // by nothing.
  return panel(`
    ${row(
      title(t('Cohésion de l’alliance', 'Alliance cohesion'), `${t('Rang ', 'Rank ')}${rank} / ${COHESION_RANKS}`),
      `<b class="vr-gold">+${bonus} %</b>`,
    )}
    <div class="good">${meter(next ? xp / next : 1)}</div>
    ${row(`${n(xp)}${next ? ` / ${n(next)}` : ''} XP`, button('cohesion', t('Règles et gains', 'Rules and rewards')))}
    <p>${t(
      'Ce bonus renforce les garnisons alliées et les attaques à plusieurs commandants. Il persiste entre les saisons.',
      'This bonus strengthens allied guards and attacks led by multiple commanders. It lasts across seasons.',
    )}</p>
  `);
}

/** The rank of an alliance, behind its banner. */
function reached(own: PublicAlliance | undefined): string {
  // The dialog can be opened without an alliance; it then shows the rules with no rank above them.
  if (!own?.cohesion) return '';
  const { rank, bonus } = own.cohesion;
  const state = `${t('Rang ', 'Rank ')}${rank} / ${COHESION_RANKS} · +${bonus} %`;
  return plaque(banner(own), title(state, esc(own.name)));
}

/** The `cohesion` dialog. */
export const cohesion = (phone: Phone): string => `
  ${reached(alliance(phone, phone.m.alliance))}
  ${panel(`
    ${title(t('Victoire en équipe', 'Team victories'), t('Au moins deux commandants', 'At least two commanders'))}
    <p>${t(
      'Un joueur humain doit participer à la victoire. Les commandants IA peuvent compléter le groupe.',
      'At least one human must take part in the victory. AI commanders can complete the group.',
    )}</p>
    ${row(t('Attaque de groupe gagnée', 'Win a group attack'), `<b>+${POINTS.attack} XP</b>`)}
    ${row(t('Défense gagnée avec renforts', 'Hold with reinforcements'), `<b>+${POINTS.defense} XP</b>`)}
    <p>${t(
      `En défense, la puissance adverse doit atteindre le quart de la tienne. Chaque QG peut rapporter de l’expérience à ton alliance une fois par tranche de ${REST / 60} minutes.`,
      `On defense, enemy power must reach a quarter of yours. Each HQ can earn your alliance experience once every ${REST / 60} minutes.`,
    )}</p>
  `)}
  ${panel(`
    ${title(t('Chaque rang', 'Each rank'), t(`+${RANK_BONUS} % de puissance`, `+${RANK_BONUS}% power`))}
    <p>${t(
      `Les joueurs qui font monter le rang gagnent ${REWARD.cores} cristaux et ${REWARD.tickets} billet. Chaque récompense est versée une seule fois par joueur, toutes alliances confondues.`,
      `Players who raise the rank earn ${REWARD.cores} crystals and ${REWARD.tickets} ticket. Each reward is paid once per player across all alliances.`,
    )}</p>
    <p>${t('Rangs déjà récompensés', 'Ranks already rewarded')} · <b>${phone.m.cohesionClaims.join(', ') || '—'}</b></p>
  `)}
`;

// Links to what the alliance does.

function warPanel(phone: Phone, own: PublicAlliance | undefined): string {
  if (!own) return '';
  const { war } = own;
  // The row with the opponent and the countdown appears only during a war, while the button to the
  // wars stays in peace too. `war.id` is the other alliance’s id, hence the lookup for its name.
  return panel(`
    ${title(t('Diplomatie', 'Diplomacy'), t('Guerres d’alliance', 'Alliance wars'))}
    <p>${t(
      'Consulte Tarrowen pour connaître les objectifs et les récompenses de guerre.',
      'Open Tarrowen to see war objectives and rewards.',
    )}</p>
    ${war ? row(`<b>${esc(alliance(phone, war.id)?.name)}</b>`, `<span class="vr-gold">${countdown(phone, war)}</span>`) : ''}
    ${button('twOpen', t('Voir les guerres', 'View wars'), { id: 'war', look: 'vr-wide' })}
  `);
}

export function duelLink(phone: Phone): string {
  const { duel } = phone.m;
  // No duel in the seat’s data means no link, since there is no wallet to read the tokens from.
  if (!duel) return '';
  return launch('duHome', 'duel', t('Duel des alliances', 'Alliance duel'), `◆ ${n(duel.wallet.tokens)}`);
}

/**
 * Depends on no state, so the activities hold this link even when there is no duel.
 */
export const breachLink = (): string => launch('bdHome', 'breach', t('Défense de la brèche', 'Breach defense'));

const command = () =>
  panel(`
    ${title(t('Commandement', 'Command'), t('Guerre des bases', 'Base warfare'))}
    ${shortcuts(
      go('front', t('Attaquer ou défendre une base', 'Attack or defend a base')) +
        go('reports', t('Rapports de combat', 'Battle reports')) +
        go('archive', t('Combats à revoir', 'Battle replays')),
    )}
  `);

/**
 * Gathers what is going on now, for seats with and without an alliance. Parts with nothing to show
 * give an empty string and vanish in the join.
 */
function live(phone: Phone): string {
  return [
    commandPost.link(phone),
    link(phone),
    warning(phone, sideOf(phone)),
    ...phone.v.rallies.filter((rally) => relevant(phone, rally)).map((rally) => rallyCard(phone, rally)),
    phone.m.alliance ? aidCard(phone) : '',
    isles.link(phone),
    hub.home(phone),
  ].join('');
}

/**
 * `name` is the target of a jump: `guildJump` looks for this `data-guild` value and scrolls to it.
 */
const section = (name: string, content: string) => `<div class="vr-stack" data-guild="${name}">${content}</div>`;

/** The alliance's name and the ways to its sections. */
function contents(phone: Phone, own: PublicAlliance, events: string): string {
  // The id must match the name given to a `section` in `groups`. If only one of the two is
  // renamed, the tap finds nothing and the page stays where it is.
  const jump = (name: string, text: string) => button('guildJump', text, { id: name });
  const people = membersOf(phone, own).map(({ squad }) => unspoken(art(squad[0] ?? 'nova')));
  const head = `<small>${n(own.score)} pts</small><b>${esc(own.name)}</b><span class="vr-faces">${people.join('')}</span>`;
  return `${plaque(banner(own), head)}${panel(`
    <div class="vr-two">
      ${jump('orders', t('Commandement', 'Command'))}
      ${events && jump('events', t('Activités', 'Activities'))}
      ${jump('support', t('Renforts', 'Support'))}
      ${jump('members', t('Membres', 'Members'))}
    </div>
    ${enlist.link(phone)}
  `)}`;
}

/** The tab’s body. */
export function groups(phone: Phone): string {
  const own = alliance(phone, phone.m.alliance);
  // Worked out before anything is drawn and passed down, so the list cannot offer a change of side
  // that the founding or leaving panel refuses.
  const under = engaged(phone, own);
  // Built once for two uses: as the content of the activities, and to decide whether the head gets
  // a button that jumps there.
  const events = duelLink(phone) + breachLink() + dig.link(phone);
  const list = allianceList(phone, own, under);
  // Without an alliance there are no sections and no jumps: founding, recruits and the list make
  // up the first half, current operations and links the second.
  if (!own) {
    // Leads to the `aiRecruit` page, which `enlistPhone` draws.
    const recruits = go('aiRecruit', t('Voir les joueurs IA disponibles', 'Browse available AI players'));
    return pair(founding(phone, under) + recruits + list, live(phone) + events + command());
  }
  // The four names given to `section` here are those that `contents` jumps to.
  return pair(
    contents(phone, own, events) +
      room.card(phone) +
      section('orders', live(phone) + command() + warPanel(phone, own)) +
      section('events', events),
    section('support', requestPanel(phone) + cohesionPanel(own)) +
      section('members', members(phone, own) + identity(phone, own, under)) +
      list,
  );
}
