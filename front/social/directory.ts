/** The alliances of the world: for somebody who looks for one, and as the own one stands to them. */
import { esc, grouped } from '../kit/markup.ts';
import { box, choice, field, form, hidden, list, note, order, section, submit, text } from '../kit/pieces.ts';
import { shield } from '../kit/shield.ts';
import type { AllianceDetail, AllianceListing, SocialState } from '../snapshot.ts';
import { card, cover, GUILD, muted, named, sign, ways } from './markup.ts';
import { ABSENCE_DAYS, MOST_MEMBERS } from './rules.ts';
import { relations } from './tables.ts';

/**
 * `own` is finished markup from the caller and goes in unchanged after the list.
 */
export function directory(social: SocialState, own: string): string {
  const { alliances } = social;
  // One entry gets the saffron button: an invitation, or else the first open door.
  const first =
    alliances.find(({ request }) => request === 'invite') ??
    alliances.find(({ request, count, closed, quiet }) => !request && !closed && !quiet && count < MOST_MEMBERS);
  // The row to highlight is found by comparing objects, so `first` has to come from the same array
  // that is mapped here; copied entries would never match. Founding an alliance gets the strong
  // `go` button only when there is no such row, which keeps a single one among the buttons built
  // here.
  return box(
    'fit sg-shell',
    cover('embassy', 'Conseil des alliances', 'Trouve tes alliés', GUILD),
    box(
      'pad sg-seek',
      card(
        'alliance',
        'Fonder une alliance',
        text(
          '',
          `Rassemble jusqu’à ${MOST_MEMBERS} commandants. Conquérez des terres et partagez leurs revenus chaque heure, même hors ligne.`,
        ),
        form(
          'social.create',
          'fields',
          field('Nom de l’alliance', 'name', { ...named(30), placeholder: 'Nom de ta bannière' }),
          submit('Créer mon alliance', first ? 'btn' : 'go'),
        ),
      ),
      card(
        'world',
        'Alliances du monde',
        list(
          'sg-lines',
          alliances.map((entry) => listing(entry, entrance(entry, entry === first))),
          NOBODY,
        ),
      ),
      own,
    ),
  );
}

/**
 * Built once and passed by both lists. In `treaties` the own alliance is filtered out beforehand,
 * so a world that has only this one gives an empty list too.
 */
const NOBODY = text('', 'Aucune autre alliance pour le moment.');

/**
 * `end` is ready markup from `entrance` or `position` and is inserted as it is, whereas the words
 * of the alliance are escaped in here.
 */
function listing({ badge, tag, name, count, lands, description, color, quiet }: AllianceListing, end: string): string {
  // A long absence takes the place of the description instead of standing beside it.
  const about = quiet ? `Personne depuis ${ABSENCE_DAYS} jours` : esc(description);
  // `join` writes every piece out, so an empty description has to stay an empty string: it then
  // leaves neither a note nor a stray word.
  return [
    `<li class="sg-line with-art">${shield(badge, color)}<div>`,
    `<p><b>${esc(badge)} ${esc(tag)} ${esc(name)}</b> · <span>${grouped(count)}/${MOST_MEMBERS} · ${grouped(lands)} terres</span></p>`,
    about && note(about),
    `</div>${end}</li>`,
  ].join('');
}

/** What somebody without an alliance can do with this one. */
function entrance({ id, name, request, count, closed }: AllianceListing, isFirst: boolean): string {
  // This matters for the two join buttons alone. The choice in `directory` skips closed alliances
  // unless they sent an invitation, so the highlighted entry is one that can be joined at once.
  const main = isFirst ? 'go' : 'btn';
  // The same order turns down an invitation and takes back an application.
  const withdraw = order('social.withdraw', { id }, 'Retirer', 'btn', { about: name });
  // Requests are looked at before the number of members and before `closed`. An invited player
  // thus sees the button to accept even where the alliance is full or admits on demand, and an
  // applicant can still withdraw from a full one.
  if (request === 'invite')
    return ways(order('social.join', { id }, 'Accepter l’invitation', main, { about: name }), withdraw);
  if (request) return ways(muted('Candidature envoyée'), withdraw);
  if (count === MOST_MEMBERS) return ways(muted('Complet'));
  // `quiet` is not asked here: an abandoned alliance can be joined like another, it just isn't
  // picked for the highlight.
  return ways(
    closed
      ? order('social.apply', { id }, 'Postuler', 'btn', { about: name })
      : order('social.join', { id }, 'Rejoindre', main, { about: name }),
  );
}

/** How the own alliance stands to the others. */
export function treaties({ alliances }: SocialState, a: AllianceDetail): string {
  // The own alliance is in the list as well and has to go, or its managers could declare a
  // position towards themselves.
  const others = alliances.filter(({ id }) => id !== a.id);
  // `manage` is the lowest rank that may act. With a threshold of 4, ranks 4 and 5 get the form
  // and rank 3 only reads the position.
  return section(
    'card sg-wide',
    `<h2>${sign('world')}Alliances du monde</h2>`,
    text('', 'Un pacte accepté par les deux alliances empêche les tarrowens mutuelles.'),
    list(
      'sg-lines',
      others.map((entry) => listing(entry, position(entry, a.rank >= a.settings.manage))),
      NOBODY,
    ),
  );
}

/**
 * Three values play together: `relation` is how things stand, `incoming` what the others declared,
 * `outgoing` what this side declared.
 */
function position({ id, name, relation, incoming, outgoing }: AllianceListing, manages: boolean): string {
  // `relation` is used both as a class and as a key of `relations`, so a new kind of relation
  // needs an entry there to have a label.
  const stand = text(
    `sg-stand ${relation}`,
    relations[relation],
    incoming && ` · Leur position · ${relations[incoming]}`,
  );
  // The own declaration is preselected, so sending the form untouched repeats it. The fields are
  // built for every viewer but only used for those who manage.
  const declare = [
    hidden('id', id),
    choice('Notre position', 'kind', relations, outgoing),
    submit('Déclarer', 'btn', { about: name }),
  ];
  return manages ? stand + form('social.treaty', 'form', ...declare) : stand;
}
