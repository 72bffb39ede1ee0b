/** The alliance's screen: the directory for those without one, four sections for members. */
import { dateTime, esc, grouped } from '../kit/markup.ts';
import type { AllianceDetail, AllianceListing, AllianceMember, Charter, SocialState } from '../snapshot.ts';
import {
  act,
  card,
  choice,
  commanderField,
  cover,
  field,
  fold,
  form,
  hidden,
  jump,
  numberField,
  quantities,
  resourceChoice,
  sign,
  stats,
} from './markup.ts';
import { memory } from './memory.ts';
import {
  admissions,
  fortPrice,
  HELP_PRICE,
  hqPrice,
  landCapacity,
  MOST_MEMBERS,
  relayPrice,
  relayTeams,
  researchPrice,
  STABILIZE_PRICE,
  TOP_FORT,
  TOP_HQ,
  TOP_LOGISTICS,
  TOP_RELAY,
} from './rules.ts';
import { relations, type Section, sections } from './tables.ts';

/** Of a sale or a gift at once. */
const MOST_UNITS = 100_000;
/**
 * Upper bound, in hours, of the start delay in the planning form of `operations`: 168 hours are
 * seven days of 24.
 */
const LONGEST_DELAY = 168;
/**
 * Highest sector number that the planning form takes; the count starts at 1, not at 0.
 */
const SECTORS = 500;

/**
 * Chooses the whole screen by one fact, whether the snapshot holds an alliance. The result is
 * markup only. `now` matters just for members, whose relay compares it with the time of the next
 * team.
 */
export function alliance(social: SocialState, player: number, now: number): string {
  if (social.alliance) return headquarters(social, social.alliance, player, now);
  // The open tab outlives a render in `memory`, so it is put back here while there is no alliance.
  // Without this, somebody who left from the members' tab and later joined another alliance would
  // land on that tab again instead of on the home page.
  memory.section = 'home';
  return directory(social);
}

// Without an alliance ------------------------------------------------------------------------------------------------

function directory(social: SocialState): string {
  const { alliances } = social;
  // One entry gets the saffron button: an invitation, or else the first open door.
  const first =
    alliances.find(({ request }) => request === 'invite') ??
    alliances.find(({ request, count, closed }) => !request && !closed && count < MOST_MEMBERS);
  // `first` is compared by identity, so at most one line is highlighted. If nothing qualifies it
  // is undefined, and no entry equals it.
  const lines = alliances.map((entry) => listing(entry, entrance(entry, entry === first)));
  const name = field('Nom de l’alliance', 'name', 30, '', 'required placeholder="Nom de ta bannière"');
  // The founding button wears the `go` look only when no alliance in the list got it. With one
  // invitation or one open alliance below, founding steps back to the plain `btn`, so the
  // directory never shows two main buttons.
  return `<div class="fit sg-shell">${cover('embassy', 'Conseil des alliances', 'Trouve tes alliés', true)}<div class="pad sg-seek">${card(
    'alliance',
    'Fonder une alliance',
    `<p>Rassemble jusqu’à 100 commandants. Conquérez des terres et partagez leurs revenus chaque heure, même hors ligne.</p>${form('create', name, 'Créer mon alliance', 'fields', first ? 'btn' : 'go')}`,
  )}${card('world', 'Alliances du monde', lines.length ? `<ul class="sg-lines">${lines.join('')}</ul>` : NOBODY)}${own(social)}</div></div>`;
}

/**
 * Shared by the directory and the treaties page, each of which uses it when its own list has no
 * lines. For a member that also covers a world whose only alliance is their own.
 */
const NOBODY = '<p>Aucune autre alliance pour le moment.</p>';

/**
 * One line of an alliance list, used by the directory and by the treaties page. The texts of the
 * alliance are escaped here, but `end` goes in as finished markup, so its maker must escape what
 * it contains. The colour lands inside a style attribute and therefore has to be exactly a hash
 * and six hex digits: `#7dbbac` passes, while `#7db` or an empty value falls back to the neutral
 * line colour.
 */
const listing = ({ badge, tag, name, count, lands, description, color }: AllianceListing, end: string): string =>
  `<li class="sg-line" style="--banner:${/^#[0-9a-f]{6}$/i.test(color) ? color : 'var(--line)'}"><div><p><b>${esc(badge)} ${esc(tag)} ${esc(name)}</b> · <span>${grouped(count)}/100 · ${grouped(lands)} terres</span></p>${
    description ? `<p class="muted">${esc(description)}</p>` : ''
  }</div>${end}</li>`;

/** What somebody without an alliance can do with this one. */
function entrance({ id, request, count, closed }: AllianceListing, isFirst: boolean): string {
  // Only accepting an invitation and joining directly use this look. Applying, withdrawing and the
  // two muted notes stay the same whether or not the entry is the first.
  const main = isFirst ? 'go' : 'btn';
  // The order of the cases matters. A pending request is looked at before the number of members,
  // so an invitation to an alliance of 100 still offers accepting and withdrawing instead of the
  // note that it is full. After that fullness beats `closed`: 100 members give the note, 99 with
  // `closed` give the application, and 99 without it give direct entry.
  const inside = request
    ? `${request === 'invite' ? act('join', id, 'Accepter l’invitation', main) : '<span class="muted">Candidature envoyée</span>'}${act('withdraw', id, 'Retirer')}`
    : count === MOST_MEMBERS
      ? '<span class="muted">Complet</span>'
      : closed
        ? act('apply', id, 'Postuler')
        : act('join', id, 'Rejoindre', main);
  return `<div class="sg-ways">${inside}</div>`;
}

/** The commander's own resources. */
function own({ inventory, alliance: mine }: SocialState): string {
  // With nothing in stock there is nothing to sell or give, so the fold is left out. The empty
  // string lets both callers insert the result without a check of their own.
  if (!inventory.length) return '';
  // The same field markup serves both forms below. Each form sends its own copy, so a quantity
  // typed for a sale has no effect on the gift.
  const fields = resourceChoice(inventory) + numberField('Quantité', 'amount', 1, MOST_UNITS, 1);
  // Selling is open to everybody, but the gift form appears only with an alliance, since its goods
  // go to the alliance's reserve. That is why the function takes the whole social state and can
  // serve the directory as well as the home page.
  return fold(
    'stock',
    `${sign('metal')}<span>Mes ressources · ${quantities(inventory)}</span>`,
    `<div class="fields"><p>Une unité vaut un or. Un accord commercial ajoute un or par tranche de dix. Utilise ensuite ton or pour ravitailler ta cité.</p>${form('sell', fields, 'Vendre', 'sg-trade')}${
      mine ? form('gift', fields, 'Donner à la réserve', 'sg-trade') : ''
    }</div>`,
    'card flat',
  );
}

// For members --------------------------------------------------------------------------------------------------------

function headquarters(social: SocialState, a: AllianceDetail, player: number, now: number): string {
  const { badge, tag, welcome } = a.settings;
  // All four pages are built on each call, the closed ones too. The type demands a page for each
  // section, so a new key in `sections` will not compile until it has an entry here.
  const pages: Record<Section, string> = {
    home: home(social, a, player),
    ops: missions(a, player, now),
    people: people(social, a, player),
    treaties: treaties(social, a),
  };
  // `Object.keys` is typed as plain strings, hence the cast. Tabs and pages are both made from
  // this one list, which keeps their order and their keys in step.
  const keys = Object.keys(sections) as Section[];
  const asked = admissions(social);
  // The pressed state follows `memory.section`, the same value that decides below which page is
  // shown. The count stands only on the members' tab, and a count of zero leaves no badge.
  const tabs = keys.map(
    (key) =>
      `<button type="button" data-sg-tab="${key}" aria-pressed="${key === memory.section}">${sections[key]}${key === 'people' && asked ? ` <span class="count">${asked}</span>` : ''}</button>`,
  );
  // Pages that are not open stay in the document with `hidden`. `data-sg-page` carries the same
  // key as `data-sg-tab` on the button, which is what ties the two together.
  const bodies = keys.map(
    (key) =>
      `<section class="sg-page sg-${key}" data-sg-page="${key}" aria-label="${sections[key]}"${key === memory.section ? '' : ' hidden'}>${pages[key]}</section>`,
  );
  // The values are markup, not text: the spans in them are inserted as they are. Anything added to
  // this list that comes from a player would have to be escaped first.
  const figures = [
    ['Membres', `${grouped(a.members.length)} <span>/ 100</span>`],
    ['Terres', `${grouped(a.lands.length)} <span>/ ${grouped(landCapacity(a.level))}</span>`],
    ['Or par heure', grouped(a.rate)],
  ];
  return `<div class="fit sg-shell">${cover('joint-front', `Alliance · R${a.rank} ${badge} ${tag}`, a.name, true)}<dl class="sg-three">${figures
    .map(([name, value]) => `<div><dt>${name}</dt><dd>${value}</dd></div>`)
    .join(
      '',
    )}</dl><div class="pad">${welcome ? `<p class="welcome">${esc(welcome)}</p>` : ''}<nav class="sg-jump">${jump('map', 'world', 'Monde')}${jump('chat', 'mail', 'Discussion')}${jump('war', 'cores', 'Varrows')}</nav><div class="tabs" role="group" aria-label="Sections de l’alliance">${tabs.join('')}</div>${bodies.join('')}</div></div>`;
}

function home(social: SocialState, a: AllianceDetail, player: number): string {
  return `<div class="sg-column">${quarters(a)}${own(social)}</div>${treasury(a, player)}${reserves(a)}`;
}

function quarters({ level, lands, rank, settings, gold }: AllianceDetail): string {
  // At the top level there is no next step, so neither the capacity of `level + 1` nor the price
  // of a further upgrade is worked out below.
  const grows = level < TOP_HQ;
  const rows: [string, string][] = [
    ['Terres contrôlées', `${grouped(lands.length)} / ${grouped(landCapacity(level))}`],
  ];
  if (grows) {
    rows.push(['Capacité suivante', `${grouped(landCapacity(level + 1))} terres`]);
    rows.push(['Rendement de base', '<span class="gain">+ 5 points</span>']);
  }
  // Three endings, checked in this order: the top level gives a note to everybody, a rank below
  // the `spend` threshold gives the note about officers, and the rest get the button. With a
  // threshold of 4, an R3 reads the note and an R4 sees the price. Too little gold does not take
  // the button away; it only changes it from `go` to `btn`.
  const end = !grows
    ? '<p class="sg-note">Niveau maximal</p>'
    : rank >= settings.spend
      ? act('upgrade', '', `Améliorer · ${grouped(hqPrice(level))} or`, gold >= hqPrice(level) ? 'go' : 'btn')
      : '<p class="sg-note">Les officiers administrent le QG.</p>';
  return `<section class="card sg-hq"><div class="yard"><img alt="" src="/city/hq.png"></div><div class="facts"><h2>Quartier général</h2><p class="level">Niveau <b>${grouped(level)}</b>${
    grows ? ` → <b class="gain">${grouped(level + 1)}</b>` : ''
  }</p>${stats(rows)}</div>${end}</section>`;
}

function treasury(a: AllianceDetail, player: number): string {
  // Whoever cannot build yet can help to pay for it.
  const saves = a.level < TOP_HQ && a.gold < hqPrice(a.level);
  // The amount must lie between 1 and 100,000. Since points are counted by tens, as the label
  // says, a gift of 25 is worth two.
  const gift = numberField('Don en or · 1 point par tranche de 10', 'amount', 1, MOST_UNITS, 10);
  // The coloured bar is hidden from screen readers because the paragraph after it gives the same
  // division in words. The flex values 50, 30 and 20 are the percentages themselves, so a change
  // to the split must touch the bar, its labels and the text together.
  return `<section class="card sg-gold"><h2>Trésorerie</h2><p class="purse"><i class="coin"></i><b>${grouped(a.gold)} or</b><span class="gain">+ ${grouped(a.rate)} or/h</span></p><div class="share" aria-hidden="true"><i style="flex:50">50 %</i><i style="flex:30">30 %</i><i style="flex:20">20 %</i></div><p>Chaque heure, les membres admissibles se partagent la moitié des revenus. Les contributions déterminent 30 % de la distribution. Les 20 % restants vont au trésor.</p>${income(a, player)}${form('donate', gift, 'Faire un don', 'form', saves ? 'go' : 'btn')}</section>`;
}

function income({ income: statement, members }: AllianceDetail, player: number): string {
  // An alliance without a statement still has its treasury card and the donation form; only the
  // part about payments drops out.
  if (!statement) return '';
  const { eligible, days, total, recent } = statement;
  const me = members.find(({ id }) => id === player);
  // Somebody missing from the member list counts as having no weight. So a weight other than zero
  // proves that `me` was found, and the `me!` in the headline relies on exactly that.
  const weight = me?.weight ?? 0;
  const headline = weight
    ? `Admissible jusqu’au ${dateTime(me!.eligibleUntil)}`
    : 'Fais une première action utile pour toucher ta part';
  // A payment with a player is shown as the viewer's share, one without as the treasury's. For a
  // share with `equalPay` 12 and `bonus` 5 the line reads +17, with base 12 and contribution 5
  // beneath. The treasury's line gives the sum alone.
  const rows = recent.map(({ time, player: whose, equalPay, bonus, kind }) =>
    whose
      ? `<li><span>${dateTime(time)}</span> Ma part · +${grouped(equalPay + bonus)} ${esc(kind)}<small>Base ${grouped(equalPay)} · contribution ${grouped(bonus)}</small></li>`
      : `<li><span>${dateTime(time)}</span> Trésor · +${grouped(equalPay + bonus)} ${esc(kind)}</li>`,
  );
  return `<p class="ok"><b>${headline}</b><span>${grouped(eligible)} / ${grouped(members.length)} admissibles · ton poids sur ${grouped(days)} jours de jeu, ${grouped(weight)} / ${grouped(total)} points.</span></p><p class="muted">Tarrowen +10, travaux et entraide +5, confinement +1. Les dons comptent par tranches de 10. Les retours de fonds entre joueurs ne rapportent aucun point. Poids plafonné à 100 000. Sans membre admissible, tout va au trésor.</p>${fold(
    'payments',
    'Mes versements et le trésor',
    rows.length ? `<ul class="sg-log">${rows.join('')}</ul>` : '<p>Aucun versement enregistré.</p>',
  )}`;
}

function reserves(a: AllianceDetail): string {
  const { inventory, stock, infection, tech, lands, rank, settings } = a;
  // Each kind of stock becomes one piece of text. With no kinds the joined string is empty, which
  // is falsy, so the line below says "aucune".
  const hourly = Object.entries(stock).map(([kind, amount]) => `${esc(kind)} +${grouped(amount)}`);
  const facts = `<p><b>Réserve · ${quantities(inventory)}</b></p><p>Production horaire · ${hourly.join(' · ') || 'aucune'}</p><p>Rendement après infection · ${grouped(infection)} %. Logistique ${grouped(tech)} / 10. Chaque niveau ajoute deux points de rendement.</p>`;
  // The figures are there for each member, while the forms and buttons of `works` need the `spend`
  // threshold, the same one that guards the upgrade in `quarters`.
  return fold(
    'reserves',
    `${sign('science')}<span>Réserves, recherche et fortifications</span>`,
    `<div class="fields">${facts}${rank >= settings.spend ? works(inventory, tech, lands) : ''}</div>`,
    'card flat sg-wide',
  );
}

function works(inventory: AllianceDetail['inventory'], tech: number, lands: AllianceDetail['lands']): string {
  // Research is paid in units of one resource, so the form needs something in the alliance's
  // inventory to choose from as well as a level below the top. If either is lacking, the form is
  // left out without a note.
  const research =
    inventory.length && tech < TOP_LOGISTICS
      ? form('research', resourceChoice(inventory), `Rechercher · ${grouped(researchPrice(tech))} unités`)
      : '';
  // Each sector carries its own level and hence its own price. The button sends the sector's
  // number, and a sector at `TOP_FORT` shows a muted word in its place.
  const rows = lands.map(
    ({ id, level }) =>
      `<li><span>Secteur ${grouped(id)} · niv. ${grouped(level)}</span>${
        level < TOP_FORT
          ? act('fortify', id, `Améliorer · ${grouped(fortPrice(level))} or`)
          : '<span class="muted">Maximum</span>'
      }</li>`,
  );
  return `${research}<div class="sg-calm"><p>Une stabilisation par monde et par jour pendant le confinement.</p>${act('stabilize', '', `Stabiliser · ${grouped(STABILIZE_PRICE)} or`)}</div><p>Les fortifications augmentent la défense et la production de base de chaque secteur aménagé.</p><ul class="sg-walls">${rows.join('')}</ul>`;
}

// Missions -----------------------------------------------------------------------------------------------------------

function missions(a: AllianceDetail, player: number, now: number): string {
  const reports = a.reports.map(({ time, text }) => `<li><span>${dateTime(time)}</span> ${esc(text)}</li>`);
  // Only the relay needs the time, to tell whether the next team may leave. The journal keeps the
  // order in which the snapshot lists its reports.
  return `<div class="sg-column">${operations(a, player)}${relay(a, now)}</div>${card(
    'journal',
    'Journal et revenus',
    reports.length ? `<ul class="sg-log">${reports.join('')}</ul>` : '<p>Aucun rapport.</p>',
  )}`;
}

function operations({ events, aid, rank, settings }: AllianceDetail, player: number): string {
  // One threshold governs both the planning form and the cancel button on each operation, so
  // whoever may plan may also cancel the plans of others. Signing up stays open to each rank.
  const plans = rank >= settings.plan;
  const plan = plans
    ? form(
        'event',
        field('Nom de l’opération', 'title', 100) +
          numberField('Secteur', 'sector', 1, SECTORS, '') +
          numberField('Début dans combien d’heures ?', 'hours', 1, LONGEST_DELAY, ''),
        'Planifier',
        'sg-plan',
      )
    : '';
  // Signing up and signing off are the same action, `rsvp`. Only the label and the colour follow
  // `joined`, so the button works as a switch.
  const rows = events.map(
    ({ id, title, sector, start, count, joined }) =>
      `<li class="sg-line"><p><b>${esc(title)}</b> · secteur ${grouped(sector)} · <span class="sg-when">${dateTime(start)}</span> · ${grouped(count)} inscrits</p><div class="sg-ways">${act('rsvp', id, joined ? 'Me désinscrire' : 'Participer', joined ? 'btn' : 'btn blue')}${
        plans ? act('cancel', id, 'Annuler l’opération') : ''
      }</div></li>`,
  );
  // The viewer's own call is left out, as nobody can answer it for themselves. A call is addressed
  // by the number of the player who made it, not by a number of its own.
  const calls = aid
    .filter((plea) => plea.player !== player)
    .map((plea) => act('help', plea.player, `Aider ${plea.name} · ${HELP_PRICE} or`, 'btn blue'));
  return card(
    'heroes',
    'Opérations et entraide',
    `${plan}${rows.length ? `<ul class="sg-lines">${rows.join('')}</ul>` : ''}<h3>Entraide</h3><p>Demande une aide de 25 or une fois par jour. Le volontaire paie avec son or personnel et gagne cinq points de contribution.</p><div class="sg-ways">${act('ask', '', 'Demander de l’aide')}${calls.join('')}</div>`,
  );
}

function relay({ relay: { level, required, work, ready }, rank, settings }: AllianceDetail, now: number): string {
  const teams = relayTeams(level);
  // A `required` other than zero means that work is under way, and then the progress replaces the
  // offer to build. While `ready` lies after `now` the time of the next team is shown; once
  // `ready` is equal or earlier the button takes its place, never both. Without work, building
  // needs the `spend` threshold and a level below the top; otherwise nothing is added.
  const state = required
    ? `<progress class="good" max="${required}" value="${work}" aria-label="Avancement du relais"></progress><p class="row"><b class="grow">${grouped(work)} / ${grouped(required)} équipes</b>${
        ready > now ? `<span>Prochaine équipe · ${dateTime(ready)}</span>` : ''
      }</p>${ready > now ? '' : act('work', '', 'Envoyer une équipe', 'go')}`
    : rank >= settings.spend && level < TOP_RELAY
      ? act('build', '', `Ouvrir le chantier · ${grouped(relayPrice(level))} or · ${grouped(teams)} équipes`)
      : '';
  return card(
    'buildings',
    `Relais saisonnier · ${grouped(level)} / 3`,
    `<p>Chaque niveau terminé ajoute deux points de rendement jusqu’à la fin de la saison. Chaque membre peut fournir une équipe toutes les six heures et gagner cinq points de contribution.</p>${state}`,
  );
}

// Members ------------------------------------------------------------------------------------------------------------

function people(social: SocialState, a: AllianceDetail, player: number): string {
  const { rank, settings, requests } = a;
  const manages = rank >= settings.manage;
  // Applications and invitations share one list. An application can be accepted or refused; an
  // invitation waits for the other side, so it only shows its state. Both are removed through the
  // same `reject` action.
  const waiting = requests.map(
    ({ player: id, name, kind }) =>
      `<li class="sg-line"><p><b>${esc(name)}</b></p><div class="sg-ways">${
        kind === 'apply' ? act('accept', id, 'Admettre', 'btn blue') : '<span class="muted">Invitation envoyée</span>'
      }${act('reject', id, 'Retirer')}</div></li>`,
  );
  // Rank 5 edits the charter, and the ranks below may claim the succession instead, so no member
  // sees both. Inviting depends on the `manage` threshold and not on the rank itself.
  const admission = `${rank === 5 ? charter(settings) : ''}${manages ? form('invite', commanderField(), 'Inviter') : ''}${
    waiting.length ? `<ul class="sg-lines">${waiting.join('')}</ul>` : ''
  }${rank < 5 ? act('succeed', '', 'Revendiquer la succession après 14 jours d’absence') : ''}`;
  // Leaving is wrapped in a fold, so the red button cannot be pressed before the warning has been
  // opened.
  const leaving = fold(
    'leave',
    'Quitter l’alliance',
    `<div class="fields"><p>Attente d’une heure avant de rejoindre une alliance. Le commandement passe au prochain membre. Sans membre restant, l’alliance perd ses terres et son trésor.</p>${act('leave', '', 'Confirmer mon départ', 'btn red')}</div>`,
    'card flat',
  );
  return `<div class="sg-column">${card('alliance', 'Charte et recrutement', admission)}${leaving}</div>${roll(social, a, player)}`;
}

/**
 * Whole-number keys are enumerated in ascending order, so the choices made from this run from R1
 * to R5 whatever the order written here.
 */
const RANKS = { 1: 'R1', 2: 'R2', 3: 'R3', 4: 'R4', 5: 'R5' };

function charter({ tag, badge, description, welcome, closed, manage, spend, plan }: Charter): string {
  // The three choices at the end set the lowest rank for each task; the rest of the screen tests
  // them with `rank >= threshold`. The colour pattern allows the same six-digit form that
  // `listing` accepts. An unticked checkbox is not sent by a form at all, so the absence of
  // `closed` means open admission.
  const fields = `<div class="two">${field('Sigle', 'tag', 6, tag, '')}${field('Emblème ou émoji', 'badge', 6, badge, '')}</div>${field('Présentation publique', 'description', 180, description, '')}${field('Bienvenue et annonce interne', 'welcome', 240, welcome, '')}${field('Couleur territoriale (facultative)', 'color', 7, '', 'placeholder="#7dbbac" pattern="#[0-9a-fA-F]{6}"')}<label class="check"><input type="checkbox" name="closed"${closed ? ' checked' : ''}>Admission sur demande</label><div class="sg-thresholds">${choice('Recrutement et diplomatie', 'manage', RANKS, manage)}${choice('Trésorerie', 'spend', RANKS, spend)}${choice('Opérations', 'plan', RANKS, plan)}</div>`;
  return form('profile', fields, 'Enregistrer la charte', 'fields');
}

function roll(social: SocialState, a: AllianceDetail, player: number): string {
  const { members, rank } = a;
  // Simulated players are offered to rank 5 alone, and only while a place is free. At 100 members
  // the offer disappears.
  const recruits = rank === 5 && members.length < MOST_MEMBERS ? recruiting(social, members) : '';
  const rows = members.map((member) => {
    const { id, name, points, seen } = member;
    return `<li class="sg-member${id === player ? ' me' : ''}"><p><b>R${member.rank} · ${esc(name)}</b> · ${grouped(points)} points<small>nº ${id} · ${dateTime(seen)}</small></p>${command(a, member, player)}</li>`;
  });
  return card(
    'troops',
    `Effectif · ${grouped(members.length)} / 100`,
    `${recruits}<ul class="sg-roll">${rows.join('')}</ul>`,
  );
}

function recruiting({ practice }: SocialState, members: AllianceMember[]): string {
  // Outside practice the leader can only ask for available simulated players. In practice the
  // answer depends on the member list: one bot is enough to replace the button by the hint on how
  // to visit it.
  if (!practice) return act('fill', '', 'Recruter des joueurs simulés disponibles');
  return members.some(({ bot }) => bot)
    ? '<p>Ouvre Monde puis Alliés pour visiter la base du partenaire simulé. Il ne lit pas les messages.</p>'
    : '<p>Tu testes seul ? Ajoute un partenaire simulé pour visiter sa cité. Tu peux l’exclure ensuite.</p><button type="button" class="btn" data-action="practiceAlly">Ajouter un allié simulé</button>';
}

/** What the viewer may do with another member. */
function command({ rank, settings }: AllianceDetail, member: AllianceMember, player: number): string {
  const { id, name, bot } = member;
  if (id === player) return '';
  // Takes rank 5 out of the choices for a simulated member, so that command can never be handed to
  // one from this list.
  const { 5: _, ...lower } = RANKS;
  // For a real player the label of rank 5 says that choosing it gives the command away.
  // Overwriting the key keeps its place at the end.
  const options: Record<string, string> = bot ? lower : { ...RANKS, 5: 'R5 · transférer le commandement' };
  // Keys come back from `Object.entries` as strings, while `member.rank` is a number. Without the
  // conversion no option would be preselected.
  const ranks = Object.entries(options).map(
    ([key, text]) => `<option value="${key}"${Number(key) === member.rank ? ' selected' : ''}>${text}</option>`,
  );
  const promote =
    rank === 5
      ? `<form data-action="social.rank">${hidden('id', id)}<select name="rank" aria-label="Nouveau rang de ${esc(name)}">${ranks.join('')}</select><button class="btn">Appliquer</button></form>`
      : '';
  // The threshold alone is not enough: the viewer must also outrank the member. With `manage` at
  // 4, an R4 can exclude an R3 but not another R4. The fold's key contains the member's number to
  // keep the folds of the roll apart.
  const exclude =
    rank >= settings.manage && rank > member.rank
      ? fold(`kick-${id}`, 'Exclusion', act('kick', id, `Exclure ${name}`, 'btn red'))
      : '';
  return promote || exclude ? `<div class="sg-command">${promote}${exclude}</div>` : '';
}

// Treaties -----------------------------------------------------------------------------------------------------------

function treaties({ alliances }: SocialState, a: AllianceDetail): string {
  // The list covers the whole world, the viewer's alliance included, and nobody makes a treaty
  // with themselves.
  const others = alliances.filter(({ id }) => id !== a.id);
  const lines = others.map((entry) => listing(entry, position(entry, a.rank >= a.settings.manage)));
  return card(
    'world',
    'Alliances du monde',
    `<p>Un pacte accepté par les deux alliances empêche les tarrowens mutuelles.</p>${lines.length ? `<ul class="sg-lines">${lines.join('')}</ul>` : NOBODY}`,
    'sg-wide',
  );
}

function position({ id, relation, incoming, outgoing }: AllianceListing, manages: boolean): string {
  // `relation` serves both as a CSS class and as a key into `relations`, so a new kind needs a
  // text there and, to be coloured, a style. The other side's position is added only if it has
  // declared one.
  const stand = `<p class="sg-stand ${relation}">${relations[relation]}${incoming ? ` · Leur position · ${relations[incoming]}` : ''}</p>`;
  if (!manages) return stand;
  // The choice starts from `outgoing`, this alliance's own declaration, and not from the relation
  // in force. The two can differ, since a pact needs the consent of both sides.
  return stand + form('treaty', hidden('id', id) + choice('Notre position', 'kind', relations, outgoing), 'Déclarer');
}
