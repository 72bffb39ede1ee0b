/*
 * Keeps the prices and the season texts that administrators write as numbered versions. A save
 * names the revision that it started from; season texts are then parsed and checked here before
 * they are written, while prices go to the economy's own function. The question answers with the
 * current content or with what counted before a given version, and the view lists the latest
 * changes of both kinds. When the game restarts, the versions are copied into the new realm.
 */
import { weekAt } from '../clock.ts';
import { balance, balances, contentOf, contentRevision, VERSIONS_SHOWN } from '../economy/content.ts';
import { among, exact, optional, whole } from '../fields.ts';
import { insert, list, type Realm } from '../record.ts';
import { must, refuse } from '../refusal.ts';
import type { DeskOrders, Setting, Subject, View } from '../subject.ts';
import {
  faultOf,
  scenarios,
  type SeasonContent,
  seasonContent,
  STANDARD as STANDARD_SEASON,
  writeSeason,
} from '../war/content.ts';
import { seasonOf } from '../war/records.ts';
import { realTime, record } from './operations.ts';

/** A whole season's texts, or all prices, as the editor shows them. */
const LONGEST = 200_000;
/**
 * Number of the very first version, the only one that may have none before it.
 */
const FIRST = 1;

const kind = among('war', 'economy');

/** Grows with every version; 0 as long as there is none. */
const seasonRevision = (realm: Realm): number => scenarios(realm).at(-1)?.id ?? 0;

function parse(written: string): unknown {
  try {
    return JSON.parse(written);
  } catch {
    return refuse('Ce texte n’est pas du JSON.');
  }
}

export const deskOrders: DeskOrders = {
  adminConfig: {
    admin: true,
    fields: { kind, revision: whole(), content: exact(LONGEST) },
    apply(desk, { kind: subject, revision, content: written }) {
      const { realm, time } = desk;
      if (subject === 'economy') {
        balance(realm, realTime(desk), revision, written);
        return record(desk, 'Économie modifiée');
      }
      // Two editors who both loaded revision 0 can't both save: the first save makes it 1, and the
      // second is refused instead of covering the first.
      must(revision === seasonRevision(realm), 'Quelqu’un a enregistré une autre version. Recharge l’éditeur.');
      const content = parse(written);
      const found = faultOf(content);
      must(!found, found);
      // The text is meant for the season after the running one, so during the first season the
      // journal names season 2.
      const season = seasonOf(weekAt(realm, time));
      writeSeason(realm, realTime(desk), season, content as SeasonContent);
      record(desk, `Saison ${season + 1} modifiée`);
    },
  },
};

/** What counted before a version: the one before it, and before the very first the standard, which is nothing here. */
function before<V extends { id: number }>(versions: readonly V[], id: number): V | undefined {
  // In a list from 3 to 23, version 4 leads to row 3, but 3 itself is refused because row 2 is
  // gone. Version 1 at the head gives undefined, and the caller falls back on the standard.
  const i = versions.findIndex((row) => row.id === id);
  must(i > 0 || (i === 0 && id === FIRST), 'Cette version n’est plus conservée.');
  return versions[i - 1];
}

export const questions: Subject['questions'] = {
  config: {
    admin: true,
    answer({ realm, time }, query) {
      const history = optional(whole(1))(query.history);
      const show = (content: unknown): string => JSON.stringify(content, null, 2);
      if (kind(query.kind) === 'economy') {
        const version = history ? (before(balances(realm), history)?.id ?? 0) : contentRevision(realm);
        return { content: show(contentOf(realm, version)), revision: contentRevision(realm) };
      }
      const season = seasonOf(weekAt(realm, time)) + 1;
      const content = history
        ? (before(scenarios(realm), history)?.content ?? STANDARD_SEASON)
        : seasonContent(realm, season);
      // The revision is the newest one even when older content is shown, so an old text can be
      // saved again as a further version.
      return { content: show(content), season, revision: seasonRevision(realm) };
    },
  },
};

/** What administrators have written stays when the game begins anew; the last season counts from the first one on. */
export function outlive({ realm }: Setting, old: Realm): void {
  // Rows go in without their old id, so the new realm numbers them itself; `at` is kept.
  for (const { at, changes } of list(old.common, 'balances')) insert(realm.common, 'balances', { at, changes });
  for (const { at, content } of list(old.common, 'scenarios')) {
    insert(realm.common, 'scenarios', { at, season: 1, content });
  }
}

/**
 * Prices and seasons are numbered separately, so an id means something only together with its
 * kind. The limit applies to both kinds together, newest first.
 */
const changes = (realm: Realm) =>
  [
    ...balances(realm).map(({ at, id }) => ({ at, kind: 'economy' as const, id })),
    ...scenarios(realm).map(({ at, id }) => ({ at, kind: 'war' as const, id })),
  ]
    .sort((a, b) => b.at - a.at || b.id - a.id)
    .slice(0, VERSIONS_SHOWN);

export const view: View = { desk: ({ realm, actor }) => (actor.admin ? { ops: { changes: changes(realm) } } : {}) };
