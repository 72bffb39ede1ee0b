/*
 * Checks each entry of IN_WORLD against the phone page that sells it. One shared test phone gets a
 * well-advanced seat; then an offer's key, split at the dot, picks its row in PAGES and the id to
 * tap. The page's markup is searched for the English text ahead of the order button.
 */
import { expect, test } from 'vitest';
import { IN_WORLD, type InWorld, type Offer } from '../../ground/in-world.ts';
import { BUILDINGS } from '../../ground/vocabulary.ts';
import * as drone from '../../progression/drone/rules.ts';
import { SITES } from '../../progression/outskirts/tables.ts';
import { testPhone } from '../shell/fixture.ts';

/** The tap that opens an offer's page, the page, and the tap that orders it. */
const PAGES: Record<string, [tap: string, page: string, order: string]> = {
  study: ['rsPick', 'rsDetail', 'research'],
  building: ['building', 'building', 'build'],
  post: ['rvSelectPost', 'rvPost', 'rvAssign'],
  charter: ['', 'pgEras', 'pgCharter'],
  landmark: ['pzPick', 'pzItem', 'pzUp'],
  focus: ['', 'obFocus', 'obChoose'],
  district: ['ouSelect', 'ouSite', 'ouRepair'],
  relic: ['', 'pgForge', 'pgForgeItem'],
  talent: ['', 'pgMentor', 'pgTalent'],
  link: ['', 'ubHome', 'ubFund'],
  module: ['', 'drHome', 'drUpgrade'],
};

test.each([true, false])(
  'inside the main front (%s) an offer tells before its price what it does there',
  (embedded) => {
    const { phone, me, refresh, press, body } = testPhone({ embedded });
    for (const id in BUILDINGS) {
      me.buildings[id] = 6;
      me.layout[id] = { x: 9, y: 9 };
    }
    me.residents = { ines: { site: null, xp: 0, shift: 0 } };
    me.astrolabe.level = 6;
    me.outskirts.levels.fill(1);
    drone.fresh(me);
    me.drone!.level = 1;
    me.front.stars = [3, 3, 3, 3, 3];
    me.shipping.delivered = 10;
    refresh();
    for (const [offer, { en }] of Object.entries(IN_WORLD as Record<Offer, InWorld>)) {
      // A key such as `study.x` gives kind `study` and id `x`; a kind without a row in PAGES
      // throws on the next line.
      const [kind = '', id = ''] = offer.split('.');
      const [tap, page, order] = PAGES[kind]!;
      // District offers are keyed by effect, but their tap takes the site's position in SITES.
      if (kind === 'building') phone.building = id;
      else if (tap) press(tap, kind === 'district' ? SITES.findIndex(({ effect }) => effect === id) : id);
      const markup = body(page);
      // A missing button gives -1, which `price > 0` catches; otherwise the slice would still hold
      // nearly the whole page.
      const price = markup.lastIndexOf(`data-act="${order}"`);
      expect([price > 0, markup.slice(0, price).includes(en)], offer).toEqual([true, embedded]);
    }
  },
);
