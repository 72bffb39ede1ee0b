import { BUILDINGS, TECH } from '../../ground/vocabulary.ts';
import { own } from '../../phone/kit/display.ts';
import { caption } from '../../phone/kit/pieces.ts';
import { type Development, facilityPicture, type Section } from '../../phone/development/display.ts';
import type { AllyAid, OwnAid } from './rules.ts';

export interface AidPanel extends Section {
  /** A card that leads to the alliance's help; only within an alliance. */
  aidCard(): string;
  /** Asks for help with one of the seat's own tasks, or leads to the help already asked for. */
  aidButton(row: OwnAid): string;
}

/** Help between allies: asked for and given. */
export function aidPanel(dev: Development): AidPanel {
  const { ui } = dev;
  const { t } = ui;

  const title = (): string => t('Entraide de l’alliance', 'Alliance help');
  const duration = (seconds: number): string => ui.clock(Math.ceil(seconds));

  function topicName({ key, topic }: { key: string; topic: string }): string {
    if (key === 'heal') return t('Soins', 'Treatment');
    return ui.label(own(key === 'study' ? TECH : BUILDINGS, topic));
  }

  const askControl = ({ key, received, limit }: OwnAid): string =>
    ui.control('pgAsk', t('Demander de l’aide', 'Request help'), received >= limit, key, 'vr-wide');

  const aidButton = (row: OwnAid): string =>
    row.asked ? ui.go('pgAid', `${title()} · ${row.received}/${row.limit}`) : askControl(row);

  function aidCard(): string {
    const { alliance, aid } = ui.m;
    if (!alliance || !aid) return '';
    const name = aid.available ? `${t('Aider', 'Help')} · ${aid.available}` : t('Voir les demandes', 'View requests');
    const active = aid.own.filter((row) => row.asked).length;
    const sub = `${t('Mes demandes en cours · ', 'My active requests · ')}${active}`;
    return dev.link('pgAid', caption(facilityPicture('bureau'), title(), name, sub));
  }

  const received = (row: OwnAid | AllyAid): string =>
    ui.row(t('Aides reçues', 'Help received'), `<b>${row.received} / ${row.limit}</b>`);

  function summary(): string {
    const { reliefGiven, reliefSaved, aid } = ui.m;
    const everyone = `${t('Aider tout le monde', 'Help everyone')} · ${aid.available}`;
    return ui.panel(`
      ${caption(
        facilityPicture('bureau'),
        title(),
        `${reliefGiven} ${t('aides données', 'contributions')}`,
        `${t('Temps gagné · ', 'Time saved · ')}${duration(reliefSaved)}`,
      )}
      <p>${t(
        'Chaque allié peut retirer une fois 6 % du temps initial, gratuitement. Les alliés IA répondent aussi. L’ambassade augmente la limite de contributions.',
        'Each ally can remove 6% of the original time once, for free. AI allies also respond. The embassy raises the contribution limit.',
      )}</p>
      ${aid.available ? ui.control('pgGiveAll', everyone) : ''}
    `);
  }

  const ownTask = (row: OwnAid): string =>
    ui.panel(`
      ${ui.title(`${t('Chez moi', 'At home')} · ${dev.timeLeft(row)}`, topicName(row))}
      ${received(row)}
      ${row.names.length ? `<p>${row.names.map(ui.esc).join(', ')} · −${duration(row.saved)}</p>` : ''}
      ${row.asked ? ui.tiny(t('Demande envoyée', 'Request sent')) : askControl(row)}
    `);

  function request(row: AllyAid): string {
    const name = [ui.esc(row.name), ...(row.bot ? [t('IA', 'AI')] : []), dev.timeLeft(row)].join(' · ');
    const help = `${t('Aider', 'Help')} · −${duration(row.seconds)}`;
    return ui.panel(`
      ${ui.title(name, topicName(row))}
      ${received(row)}
      ${
        row.can
          ? ui.control('pgGive', help, false, row.id, 'vr-blue vr-wide')
          : ui.tiny(t('Aide envoyée ou limite atteinte', 'Help sent or limit reached'))
      }
    `);
  }

  const list = <Row>(rows: Row[], entry: (row: Row) => string, none: string): string =>
    rows.length ? rows.map(entry).join('') : dev.notice(none);

  function board(): string {
    const { alliance, aid } = ui.m;
    if (!alliance) {
      return ui.panel(
        `<p>${t('Rejoins une alliance pour échanger des coups de main.', 'Join an alliance to exchange help.')}</p>`,
      );
    }
    const nothing = t('Lance un chantier, une recherche ou des soins.', 'Start building, research or treatment.');
    return `
      ${summary()}
      <header>${ui.title(t('Mes travaux', 'My projects'), t('Demander de l’aide', 'Request help'))}</header>
      ${list(aid.own, ownTask, nothing)}
      <header>${ui.title(t('Mon alliance', 'My alliance'), t('Demandes des alliés', 'Allied requests'))}</header>
      ${list(aid.requests, request, t('Aucune demande en cours.', 'No active requests.'))}
    `;
  }

  return {
    aidCard,
    aidButton,
    panels: { pgAid: board },
    taps: {
      pgAsk: (id) => ui.send({ type: 'askAid', id }),
      pgGive: (id) => ui.send({ type: 'giveAid', id }),
      pgGiveAll: () => ui.send({ type: 'aidAll' }),
    },
  };
}
