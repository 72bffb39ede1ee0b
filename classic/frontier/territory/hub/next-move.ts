/** The one thing that helps the seat's side most now. */
import { coords } from '../../phone/kit/board.ts';
import { button } from '../../phone/kit/markup.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { n, t } from '../../phone/kit/text.ts';
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import type { MoveAdvice, RoadAdvice } from '../network/advice.ts';
import { tooLate } from '../season/rules.ts';
import { HOLD, PULSE } from '../season/tables.ts';
import { scene, sceneCard } from './pieces.ts';
import { shortStanding } from './standing.ts';
import { comes, crownLine, net, plan, regionAt, side, siteName, team } from './state.ts';

interface Words {
  name: string;
  note: string;
}

/** How far the side is from the crown. */
function status(phone: Phone): string {
  const own = side(phone);
  const { need } = net(phone);
  const { cities } = team(phone)!;
  if (tooLate(phone.v, own)) return t('Temps insuffisant pour un couronnement', 'Too late for a coronation');
  if (phone.v.tarrowen.hold?.id === own) return crownLine(phone);
  if (cities >= need)
    return t(`Relie la capitale et tiens ${HOLD / 60} min`, `Link the capital and hold for ${HOLD / 60} min`);
  const text = t('Villes reliées avant la capitale', 'Connected cities required for the capital');
  return `${text} · ${cities}/${need}`;
}

function road(phone: Phone, { tile, goal, steps, reconnect, pinned }: RoadAdvice): Words {
  const toward = reconnect ? t('Reconnecter ', 'Reconnect ') : t('Vers ', 'Towards ');
  const order = pinned ? t('Objectif du camp. ', 'Side objective. ') : '';
  const way = () => {
    if (steps === 1) return t('Une seule prise ouvre la liaison.', 'One capture completes the link.');
    const start = t(' prises sur cet itinéraire. Commence par ', ' captures on this route. Start with ');
    return `${steps}${start}${coords(phone, tile)}.`;
  };
  return { name: `${toward}${siteName(phone, goal)} · ${coords(phone, goal)}`, note: order + way() };
}

function words(phone: Phone, move: MoveAdvice): Words {
  const at = coords(phone, move.tile);
  switch (move.kind) {
    case 'road':
      return road(phone, move);
    case 'defend':
      return {
        name: `${t('Ville attaquée', 'City under attack')} · ${siteName(phone, move.tile)}`,
        note: t(
          'Vérifie le délai pour soutenir la défense et conserver la liaison.',
          'Check the deadline for supporting the defense and keeping the link.',
        ),
      };
    case 'bypass': {
      const cut = coords(phone, move.cut);
      return {
        name: t('Doubler la liaison', 'Build a second route'),
        note: t(
          `Si ${cut} tombe, le contrôle est interrompu. Prendre ${at} protège contre cette coupure.`,
          `Losing ${cut} breaks your hold. Taking ${at} keeps the route open if that happens.`,
        ),
      };
    }
    case 'protect':
      return {
        name: t('Protéger la liaison', 'Protect the link'),
        note: t(
          `La perte de ${at} interromprait le contrôle de la capitale. Fortifie le passage ou crée une autre route.`,
          `Losing ${at} would break your hold. Fortify the crossing or open another route.`,
        ),
      };
    case 'income': {
      const { gain, recovered } = move;
      const links = recovered ? n(recovered) + t(' secteurs à reconnecter. ', ' sectors to reconnect. ') : '';
      const pay = comes(phone, phone.v.nextProvince)
        ? `${t('Gain potentiel du réseau après la prise de ', 'Potential network gain after taking ')}${at} · +${n(gain)} pts / ${PULSE} s.`
        : t(
            'Le dernier versement est passé. Une première capture peut encore rapporter des points.',
            'Network payments have ended. A first capture can still earn points.',
          );
      return {
        name: recovered
          ? t('Rétablir le réseau', 'Reconnect your network')
          : t('Étendre le réseau', 'Grow your network'),
        note: links + pay,
      };
    }
    case 'watch':
      return {
        name: t('Surveiller le front', 'Watch the frontier'),
        note: t(
          'Aucune prise disponible. Vérifie les opérations en cours et les trêves.',
          'No capture available. Check active operations and truces.',
        ),
      };
  }
}

/** What keeps the seat from marching at once. */
function obstacle({ m }: Phone, { tile }: MoveAdvice): string {
  if (!m.targets.includes(tile)) return '';
  if (m.available < MIN_TROOPS)
    return t(`Il faut ${MIN_TROOPS} troupes libres pour partir.`, `Free up ${MIN_TROOPS} troops to march.`);
  return m.armies.every(({ blocked }) => blocked)
    ? t('Libère une formation avant de partir.', 'Free up a formation before marching.')
    : '';
}

export function nextMoveCard(phone: Phone): string {
  const move = plan(phone);
  if (!move) return '';
  const { name, note } = words(phone, move);
  const goal = move.kind === 'road' ? move.goal : move.tile;
  const warning = obstacle(phone, move);
  const look = button('twTile', `${t('Voir ', 'View ')}${coords(phone, move.tile)} ›`, {
    id: move.tile,
    look: 'vr-go',
  });
  const route = move.kind === 'road' ? button('twRoute', t('Itinéraire', 'Route'), { id: goal }) : '';
  return (
    sceneCard(
      scene('regions', regionAt(phone, goal), status(phone), name, note),
      warning && `<p class="vr-low">${warning}</p>`,
      `<div class="tw-actions">${look}${route}</div>`,
    ) + shortStanding(phone)
  );
}
