import { PICTURES } from '../../art/sheets.ts';
import type { PublicAlliance, PublicCommander } from '../../engine/snapshots.ts';
import { isGuard } from '../war/bases.ts';
import { rows } from '../kit/pieces.ts';
import type { Operation, Shell } from '../kit/state.ts';

/** The alliance tab. */
export interface AllianceScreen {
  /** The tab’s body. */
  groups(): string;
  /** `under`: the seat cannot change sides now. */
  allianceList(own: PublicAlliance | undefined, under: boolean): string;
  cohesionPanel(own: PublicAlliance | undefined): string;
  /** The `cohesion` dialog. */
  cohesion(): string;
  warPanel(own: PublicAlliance | undefined): string;
  duelLink(): string;
  breachLink(): string;
  banner(alliance: PublicAlliance): string;
}

/** Alliances with a banner of their own. */
const BANNERS = ['ash', 'frost'];
const LONGEST_NAME = 20;
/** Soldiers in one gift. */
const GIFT = 5;
const COHESION_RANKS = 8;

export function allianceScreen(shell: Shell): AllianceScreen {
  const { t, n, esc, state } = shell;

  const sideOf = () => shell.m.alliance ?? `solo:${shell.m.id}`;
  const membersOf = (alliance: PublicAlliance) => shell.v.players.filter((player) => player.alliance === alliance.id);

  /** The operation means to take the sector from its owner. */
  function threatens(order: Operation): boolean {
    if (!('kind' in order)) return !order.expedition && !order.titan;
    return order.kind !== 'return' && !isGuard(order) && !shell.screens.world.independent(order);
  }

  /** Whoever fights or is fought for stays on the side that it is on. */
  function engaged(own: PublicAlliance | undefined): boolean {
    if (shell.busy() || own?.war) return true;
    return [...shell.v.battles, ...shell.v.marches].some(
      (order) => threatens(order) && shell.v.tiles[order.tile]?.owner === shell.m.id,
    );
  }

  const banner = ({ id }: PublicAlliance) =>
    `<img class="vr-pennant" src="${PICTURES}${BANNERS.includes(id) ? id : 'guild'}.webp" alt="">`;

  // The own alliance, or founding one.

  const restriction = (under: boolean) =>
    under
      ? `<p class="vr-muted">${t(
          'Attends la fin des opérations ou de la guerre pour changer d’alliance.',
          'Wait until operations or war end before changing alliances.',
        )}</p>`
      : '';

  const identity = (own: PublicAlliance, under: boolean) =>
    shell.panel(`
      <div class="vr-flag">${banner(own)}${shell.title(
        `${n(own.score)} pts · +${n(shell.m.support)} ${t('renforts', 'support')}`,
        esc(own.name),
      )}</div>
      <p>${t(
        'Les alliés partagent une frontière et gagnent des points ensemble. Envoie des troupes aux autres joueurs de cette partie.',
        'Allies share a frontier and earn points together. Send troops to other players in this campaign.',
      )}</p>
      ${restriction(under)}
      ${shell.control('leaveGroup', t('Quitter l’alliance', 'Leave alliance'), under, '', 'vr-danger')}
    `);

  function founding(under: boolean): string {
    const name = t('Nom de l’alliance', 'Alliance name');
    const closed = under || !state.draft.trim() || shell.panels.tarrowen.embassy.locked();
    return shell.panel(`
      ${shell.title(t('Nouvelle alliance', 'New alliance'), t('Choisis ton nom', 'Choose a name'))}
      <p>${t(
        'Invite jusqu’à trois joueurs IA indépendants et joue avec tes amis. Tu peux aussi rejoindre un groupe existant plus bas.',
        'Invite up to three independent AI players and play with friends. You can also join an existing group below.',
      )}</p>
      ${restriction(under)}
      <input data-draft maxlength="${LONGEST_NAME}" autocomplete="off" placeholder="${name}" aria-label="${name}" value="${esc(state.draft)}">
      ${shell.control('create', t('Fonder une alliance', 'Create alliance'), closed)}
    `);
  }

  function memberRow(player: PublicCommander, own: PublicAlliance): string {
    const name = `<b>${esc(player.name)}${player.id === own.leader ? ' ★' : ''}</b>${shell.tiny(`${n(player.score)} pts`)}`;
    if (player.id === shell.m.id) return shell.row(name, `<b class="vr-gold">${t('Toi', 'You')}</b>`);
    const gift = t('Donner 5 soldats', 'Gift 5 troops');
    return shell.row(
      name,
      `<div class="vr-orders">
        ${shell.button('stronghold', t('Défendre', 'Defend'), '', false, player.home)}
        ${shell.control('aid', gift, shell.m.available < GIFT, player.id, '')}
      </div>`,
    );
  }

  const members = (own: PublicAlliance) =>
    shell.panel(
      `<h3>${t('Membres', 'Members')}</h3>${rows(...membersOf(own).map((player) => memberRow(player, own)))}`,
    );

  // All alliances.

  function membership(alliance: PublicAlliance, own: PublicAlliance | undefined, under: boolean): string {
    if (own) return alliance === own ? `<b class="vr-gold">${t('Ton alliance', 'Your alliance')}</b>` : '';
    const label = alliance.war ? t('En guerre', 'At war') : t('Rejoindre', 'Join');
    const closed = under || !!alliance.war || shell.panels.tarrowen.embassy.locked(alliance.id);
    return shell.control('join', label, closed, alliance.id, 'vr-blue');
  }

  function allianceCard(alliance: PublicAlliance, own: PublicAlliance | undefined, under: boolean): string {
    const people = membersOf(alliance);
    const bots = people.filter(({ bot }) => bot).length;
    const size = `${people.length} ${people.length === 1 ? t('membre', 'member') : t('membres', 'members')}${bots ? ` · ${bots} ${t('IA', 'AI')}` : ''}`;
    const note = bots
      ? t(
          'Ces alliés IA peuvent proposer une offensive coordonnée dans Monde. Tu peux aussi demander des renforts et les inviter à tes attaques.',
          'These AI allies can propose a joint offensive in World. You can also request guards and invite them to your rallies.',
        )
      : `${t('Chef', 'Leader')} · ${esc(shell.player(alliance.leader)?.name)}`;
    const face = ({ home, squad, name }: PublicCommander) =>
      shell.button('stronghold', `${shell.art(squad[0] ?? 'nova')}<small>${esc(name)}</small>`, 'vr-bare', false, home);
    return shell.panel(`
      <div class="vr-row">
        <div class="vr-flex vr-flag">${banner(alliance)}${shell.title(`${n(alliance.score)} pts · ${size}`, esc(alliance.name))}</div>
        ${membership(alliance, own, under)}
      </div>
      ${shell.panels.tarrowen.embassy.warning(alliance.id)}
      <p>${note}</p>
      <div class="vr-people">${people.map(face).join('')}</div>
    `);
  }

  function allianceList(own: PublicAlliance | undefined, under: boolean): string {
    const ranked = [...shell.v.alliances].sort((a, b) => Number(!!a.bot) - Number(!!b.bot) || b.score - a.score);
    const note =
      !own && under
        ? `<p class="vr-muted">${t(
            'L’adhésion se débloque à la fin des marches et des combats qui concernent ta base ou tes armées.',
            'You can join once marches and battles involving your base or armies are over.',
          )}</p>`
        : '';
    return shell.panel(
      `<h3>${t('Alliances de ce monde', 'World alliances')}</h3>${note}${ranked
        .map((alliance) => allianceCard(alliance, own, under))
        .join('')}`,
    );
  }

  // Cohesion.

  function cohesionPanel(own: PublicAlliance | undefined): string {
    const cohesion = own?.cohesion;
    if (!cohesion) return '';
    const { rank, xp, next, bonus } = cohesion;
    return shell.panel(`
      ${shell.row(
        shell.title(
          t('Cohésion de l’alliance', 'Alliance cohesion'),
          `${t('Rang ', 'Rank ')}${rank} / ${COHESION_RANKS}`,
        ),
        `<b class="vr-gold">+${bonus} %</b>`,
      )}
      <div class="good">${shell.meter(next ? xp / next : 1)}</div>
      ${shell.row(
        `${n(xp)}${next ? ` / ${n(next)}` : ''} XP`,
        shell.button('cohesion', t('Règles et gains', 'Rules and rewards')),
      )}
      <p>${t(
        'Ce bonus renforce les garnisons alliées et les attaques à plusieurs commandants. Il persiste entre les saisons.',
        'This bonus strengthens allied guards and attacks led by multiple commanders. It lasts across seasons.',
      )}</p>
    `);
  }

  const cohesion = () => `
    ${shell.panel(`
      ${shell.title(t('Victoire en équipe', 'Team victories'), t('Au moins deux commandants', 'At least two commanders'))}
      <p>${t(
        'Un joueur humain doit participer à la victoire. Les commandants IA peuvent compléter le groupe.',
        'At least one human must take part in the victory. AI commanders can complete the group.',
      )}</p>
      ${shell.row(t('Attaque de groupe gagnée', 'Win a group attack'), '<b>+3 XP</b>')}
      ${shell.row(t('Défense gagnée avec renforts', 'Hold with reinforcements'), '<b>+2 XP</b>')}
      <p>${t(
        'En défense, la puissance adverse doit atteindre le quart de la tienne. Chaque QG peut rapporter de l’expérience à ton alliance une fois par tranche de 3 minutes.',
        'On defense, enemy power must reach a quarter of yours. Each HQ can earn your alliance experience once every 3 minutes.',
      )}</p>
    `)}
    ${shell.panel(`
      ${shell.title(t('Chaque rang', 'Each rank'), t('+2 % de puissance', '+2% power'))}
      <p>${t(
        'Les joueurs qui font monter le rang gagnent 8 cristaux et 1 billet. Chaque récompense est versée une seule fois par joueur, toutes alliances confondues.',
        'Players who raise the rank earn 8 crystals and 1 ticket. Each reward is paid once per player across all alliances.',
      )}</p>
      <p>${t('Rangs déjà récompensés', 'Ranks already rewarded')} · <b>${shell.m.cohesionClaims.join(', ') || '—'}</b></p>
    `)}
  `;

  // Links to what the alliance does.

  /** An activity whose screen is still to come is not offered. */
  const exists = (dialog: string) => Object.hasOwn(shell.headings(), dialog);

  function warPanel(own: PublicAlliance | undefined): string {
    if (!own || !exists('twWorld')) return '';
    const { war } = own;
    return shell.panel(`
      ${shell.title(t('Diplomatie', 'Diplomacy'), t('Guerres d’alliance', 'Alliance wars'))}
      <p>${t(
        'Consulte Tarrowen pour connaître les objectifs et les récompenses de guerre.',
        'Open Tarrowen to see war objectives and rewards.',
      )}</p>
      ${war ? shell.row(`<b>${esc(shell.alliance(war.id)?.name)}</b>`, `<span class="vr-gold">${shell.countdown(war)}</span>`) : ''}
      ${shell.button('twOpen', t('Voir les guerres', 'View wars'), 'vr-wide', false, 'war')}
    `);
  }

  function duelLink(): string {
    const { duel } = shell.m;
    if (!duel || !exists('duHome')) return '';
    return shell.launch('duHome', 'rank', t('Duel des alliances', 'Alliance duel'), `◆ ${n(duel.wallet.tokens)}`);
  }

  const breachLink = () =>
    exists('bdHome') ? shell.launch('bdHome', 'alliance', t('Défense de la brèche', 'Breach defense')) : '';

  const command = () =>
    shell.panel(`
      ${shell.title(t('Commandement', 'Command'), t('Guerre des bases', 'Base warfare'))}
      ${shell.shortcuts(
        shell.go('front', t('Attaquer ou défendre une base', 'Attack or defend a base')) +
          shell.go('reports', t('Rapports de combat', 'Battle reports')) +
          shell.go('archive', t('Combats à revoir', 'Battle replays')),
      )}
    `);

  function live(): string {
    const { tarrowen, progression } = shell.panels;
    const { bases, rallies } = shell.screens;
    return [
      tarrowen.command.link(),
      tarrowen.embassy.link(),
      tarrowen.embassy.warning(sideOf()),
      ...shell.v.rallies.filter(bases.relevant).map(rallies.rallyCard),
      shell.m.alliance ? progression.aidCard() : '',
      tarrowen.alliance(),
    ].join('');
  }

  const section = (name: string, content: string) => `<div class="vr-stack" data-guild="${name}">${content}</div>`;

  /** The alliance's name and the ways to its sections. */
  function contents(own: PublicAlliance, events: string): string {
    const jump = (name: string, text: string) => shell.button('guildJump', text, '', false, name);
    return shell.panel(`
      <p><b>${esc(own.name)}</b> · ${n(own.score)} pts</p>
      <div class="vr-two">
        ${jump('orders', t('Commandement', 'Command'))}
        ${events && jump('events', t('Activités', 'Activities'))}
        ${jump('support', t('Renforts', 'Support'))}
        ${jump('members', t('Membres', 'Members'))}
      </div>
      ${shell.panels.enlist.link()}
    `);
  }

  function groups(): string {
    const own = shell.alliance(shell.m.alliance);
    const under = engaged(own);
    const events = duelLink() + breachLink() + shell.panels.dig.link();
    const list = allianceList(own, under);
    if (!own) {
      const recruits = shell.go('aiRecruit', t('Voir les joueurs IA disponibles', 'Browse available AI players'));
      return shell.pair(founding(under) + recruits + list, live() + events + command());
    }
    return shell.pair(
      contents(own, events) +
        shell.panels.tarrowen.room() +
        section('orders', live() + command() + warPanel(own)) +
        section('events', events),
      section('support', shell.screens.rallies.requestPanel() + cohesionPanel(own)) +
        section('members', members(own) + identity(own, under)) +
        list,
    );
  }

  return { groups, allianceList, cohesionPanel, cohesion, warPanel, duelLink, breachLink, banner };
}
