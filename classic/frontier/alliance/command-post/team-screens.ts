/** Who leads, who may act, and what the leader hands out. */
import type { PublicCommander } from '../../engine/snapshots.ts';
import { playerName, until } from '../../phone/kit/board.ts';
import { art } from '../../phone/kit/heroes.ts';
import { button, panel, row, tiny } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { caption, more } from '../../phone/kit/pieces.ts';
import { clock, esc, t } from '../../phone/kit/text.ts';
import { WAR_LENGTH } from '../../territory/season/tables.ts';
import { resolve } from './order-screens.ts';
import type { CouncilRole } from './rules.ts';
import { GRACE, TRANSFER } from './tables.ts';

/** An offer of the leadership needs this much of the season, in seconds. */
const HANDOVER_MARGIN = 3;

/**
 * The assertion makes membership of an alliance with a command record a precondition: without
 * m.command, each of the screens below would throw as soon as it reads a field.
 */
const council = ({ m }: Phone) => m.command!;
/**
 * Undefined for whoever has no entry in roles, so callers read the result with optional chaining.
 */
const roleOf = (phone: Phone, id: string): CouncilRole | undefined =>
  council(phone).roles.find((holder) => holder.id === id);

export const leaderTitle = (): string => t('Chef', 'Leader');

/**
 * The leader is tested first, so an entry in roles under the same id would not show. Without an
 * entry the person is a plain member, and a role other than deputy reads as officer.
 */
export function rank(phone: Phone, id: string): string {
  if (id === council(phone).leader) return leaderTitle();
  const role = roleOf(phone, id)?.role;
  if (!role) return t('Membre', 'Member');
  return role === 'deputy' ? t('Second', 'Deputy') : t('Officier', 'Officer');
}

/**
 * Shared by the open offer and by the form that makes one, so both parties read the consequences
 * before they press.
 */
const transfer = (): string =>
  tiny(
    t(
      'Une passation acceptée est définitive. Les rôles et mandats sont annulés. Les offres de l’ambassade aussi, et leurs dépôts sont rendus. Guerres, pactes, projets et opérations continuent.',
      'Once accepted, the handover is permanent. Roles and mandates are cleared. Embassy offers are cancelled and their deposits returned. Wars, pacts, projects and operations continue.',
    ),
  );

/** An open offer of the leadership, for the leader and whoever is to take over. */
export function handoverCard(phone: Phone): string {
  const { handover: offer, leader } = council(phone);
  // An offer is over at the very second it ends: with end 500 and time 500 the card is empty. The
  // test in appointments is the exact counterpart, so there the form comes back at that same
  // moment.
  if (!offer || offer.end <= phone.v.time) return '';
  const { id } = offer;
  // Whoever is not the recipient is taken for the leader, and gets the one button to withdraw
  // instead of the two answers.
  const answers = () =>
    offer.to === phone.m.id
      ? resolve(phone, { op: 'accept', id }, t('Prendre le commandement', 'Take command'), { look: 'vr-go vr-wide' }) +
        resolve(phone, { op: 'decline', id }, t('Refuser', 'Decline'))
      : resolve(phone, { op: 'withdraw', id }, t('Retirer la proposition', 'Withdraw proposal'));
  return panel(`
    ${row(`<b>${t('Passation', 'Handover')}</b>`, `<b class="vr-gold">${until(phone, offer.end)}</b>`)}
    <h2>${playerName(phone, leader)} → ${playerName(phone, offer.to)}</h2>
    ${transfer()}
    ${answers()}
  `);
}

// One member's duties.

function appointments(phone: Phone, id: string): string {
  const { roles, handover } = council(phone);
  const role = roleOf(phone, id);
  // There is one deputy at a time. While somebody holds the title, a hint replaces the button. The
  // caller leaves this block out for the deputy, so the hint is read on another member's row.
  const deputy = () =>
    roles.some((holder) => holder.role === 'deputy')
      ? tiny(
          t(
            'Retire d’abord le titre de second à son titulaire pour le réattribuer.',
            'Remove the current deputy before appointing a new one.',
          ),
        )
      : tiny(
          t(
            'Le second succède au chef qui part. Pendant l’intérim, il modère aussi la salle et choisit la voie de saison.',
            'The deputy succeeds a departing leader. While acting, the deputy also moderates the room and chooses the season path.',
          ),
        ) + resolve(phone, { op: 'deputy', id }, t('Nommer second', 'Appoint deputy'));
  // Needs an existing role, because the mandate is the war flag of that entry. The button sends
  // the opposite of the current flag, so one control both grants and revokes.
  const mandate = ({ war }: CouncilRole) => `
    ${tiny(
      t(
        `Un mandat de guerre permet de déclarer une guerre de ${WAR_LENGTH / 60} min qui engage tous les membres. Il reste valable entre second et officier.`,
        `A war mandate allows declaring a ${WAR_LENGTH / 60}-minute war that binds every member. It survives a change between deputy and officer.`,
      ),
    )}
    ${resolve(
      phone,
      { op: 'permit', id, enabled: !war },
      war
        ? t('Retirer le mandat de guerre', 'Revoke war mandate')
        : t('Autoriser les déclarations de guerre', 'Allow war declarations'),
    )}
    ${resolve(phone, { op: 'remove', id }, t('Retirer rôle et mandat', 'Remove role and mandate'))}
  `;
  // The label turns the offer's life into minutes, 120 / 60 = 2. The button stays visible but
  // disabled once fewer than 3 seconds of the season are left.
  const succession = () => `
    ${transfer()}
    ${resolve(
      phone,
      { op: 'handover', id },
      `${t('Proposer la passation', 'Offer leadership')} · ${TRANSFER / 60} min`,
      {
        look: 'vr-danger vr-wide',
        disabled: phone.v.left < HANDOVER_MARGIN,
      },
    )}
  `;
  // A member without a role sees both appointments, an officer only the one to deputy, and a
  // deputy only the one to officer. The handover form is hidden while an offer runs, whoever it
  // went to, but an expired offer that is still in the snapshot does not hide it.
  return `
    ${role?.role === 'deputy' ? '' : deputy()}
    ${role?.role === 'officer' ? '' : resolve(phone, { op: 'officer', id }, t('Nommer officier', 'Appoint officer'))}
    ${role ? mandate(role) : ''}
    ${handover && handover.end > phone.v.time ? '' : succession()}
  `;
}

/**
 * Computer members are labelled before presence is looked at. When the snapshot has no online list
 * the result is empty, since calling everybody away would be wrong.
 */
function presence(phone: Phone, { id, bot }: PublicCommander): string {
  if (bot) return t('IA', 'AI');
  const { online } = council(phone);
  if (!online) return '';
  return online.includes(id) ? t('En ligne', 'Online') : t('Absent', 'Away');
}

function member(phone: Phone, who: PublicCommander): string {
  const { bot, leader } = council(phone);
  const { id } = who;
  const role = roleOf(phone, id);
  // Empty parts are dropped before joining, so a member with neither presence nor mandate gets no
  // stray separator.
  const state = [presence(phone, who), role?.war ? t('mandat de guerre', 'war mandate') : ''].filter(Boolean);
  // The name is escaped here because it goes into the markup as it is.
  const name = `${esc(who.name)}${id === phone.m.id ? ` · ${t('toi', 'you')}` : ''}`;
  const face = caption(art(who.squad[0] ?? 'nova'), rank(phone, id), name, state.join(' · '));
  const leads = leader === phone.m.id;
  // Only people hold roles, and none where a computer leads.
  const fixed = bot || who.bot || id === leader;
  // The leader can unfold the row of every other human member, while a member can unfold only
  // their own, and only while holding a role. The other rows are plain, without a button.
  if (fixed || !(leads || (id === phone.m.id && role))) return `<div class="cp-member">${face}</div>`;
  // The phone remembers a single id, so opening one member's row closes the one opened before.
  const open = phone.chosen.commandPost.member === id;
  // Resigning is the same remove command that the leader uses, sent with the member's own id.
  // Being a function, it builds the duties only for the open row.
  const duties = () =>
    leads ? appointments(phone, id) : resolve(phone, { op: 'remove', id }, t('Quitter mon rôle', 'Resign role'));
  return `<div class="cp-member">
    ${button('cpMember', `${face}<b>${open ? '−' : '+'}</b>`, { id, look: 'cp-fold', expanded: open })}
    ${open ? duties() : ''}
  </div>`;
}

/**
 * An acting commander takes precedence over the countdown. A null or past moment gives an empty
 * string, so the panel then goes straight on to the members.
 */
function command(phone: Phone): string {
  const { acting, after } = council(phone);
  if (acting) {
    return row(t('Intérim', 'Acting'), `<b>${playerName(phone, acting)}</b>`);
  }
  return after !== null && after > phone.v.time
    ? row(t('Intérim possible dans', 'Acting command in'), `<b class="vr-gold">${until(phone, after)}</b>`)
    : '';
}

/**
 * Draws the whole team page for the viewer's alliance: command state, one row per member in the
 * snapshot's order, then the rules that apply.
 */
export function team(phone: Phone): string {
  const { bot } = council(phone);
  const members = phone.v.players.filter((who) => who.alliance === phone.m.alliance);
  const intro = bot
    ? t(
        'Cette alliance garde son chef IA. Ses membres peuvent organiser des avant-postes avec n’importe quel coéquipier.',
        'This alliance keeps its AI leader. Its members can organize outposts with any teammate.',
      )
    : t(
        'Le second et les officiers peuvent fixer un objectif, choisir une opération de guerre et coordonner les avant-postes. Déclarer la guerre exige un mandat séparé.',
        'Deputies and officers can set an objective, choose a war operation and coordinate outposts. Declaring war needs a separate mandate.',
      );
  // The delay is formatted from GRACE, so the text follows the constant. The paragraph is shown
  // only under a human leader, as the last lines of this function decide.
  const absence = t(
    `Après ${clock(GRACE)} de jeu sans lui, le second connecté prend l’intérim, sinon un officier, puis un membre connecté. Le retour du chef y met fin. L’intérim coordonne les prises. Seul un second nommé gère aussi la salle et la voie de saison. Le chef garde les nominations, la passation et la diplomatie. Chacun garde la main sur ses stocks et ses armées.`,
    `After ${clock(GRACE)} of play without them, the connected deputy acts, else a connected officer, then a connected member. The leader’s return ends it. Acting command coordinates captures. Only an appointed deputy also manages the room and the season path. The leader keeps appointments, handovers and diplomacy. Everyone keeps control of their own stock and armies.`,
  );
  return `
    ${panel(`
      <h3>${t('Commandement', 'Command')}</h3>
      ${command(phone)}
      ${members.map((who) => member(phone, who)).join('')}
      ${tiny(intro)}
    `)}
    ${bot ? '' : more(t('Si le chef se déconnecte', 'If the leader disconnects'), `<p>${absence}</p>`)}
  `;
}
