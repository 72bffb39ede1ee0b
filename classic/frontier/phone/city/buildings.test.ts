/*
 * Checks the city dialogs through their visible text and the catalogue through its order of ids.
 * Each test takes a new phone from `testPhone`, changes its model and then renders, because the
 * markup is built from the state at the moment of the call. The last test also reads the mocked
 * `send` to see which orders went out.
 */
import { expect, test } from 'vitest';
import type { Phone } from '../kit/phone.ts';
import { testPhone } from '../shell/fixture.ts';
import { construction, structure } from './buildings.ts';
import { catalogOrder } from './catalogue.ts';
import { collect } from './harvest.ts';

/**
 * Tags become spaces rather than nothing, so the words of neighbouring elements don't run
 * together; runs of white space then shrink to one space.
 */
const text = (markup: string) =>
  markup
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

test('the catalogue lists new buildings first, of these the ones that can start', () => {
  const { phone } = testPhone();
  const free = { food: 0, metal: 0, cores: 0, seconds: 9 };
  Object.assign(phone.m.buildCosts, {
    depot: { ...free, hq: 1, food: 1e9 },
    radar: { ...free, hq: 1 },
    garage: { ...free, hq: 9 },
    quarry: { ...free, hq: 1, requires: [{ id: 'foundry', level: 2, have: 1 }] },
  });
  // The price of 1e9 food keeps the depot waiting although its `hq` is as low as the radar's.
  // Quarry and garage are told apart by `hq`, 1 before 9.
  const order = catalogOrder(phone, 'all', 'all');
  expect(order[0]).toBe('radar');
  expect(order.indexOf('quarry')).toBeLessThan(order.indexOf('garage'));
  expect(order.slice(-6)).toEqual(['hq', 'barracks', 'mill', 'foundry', 'lab', 'hospital']);
  expect(catalogOrder(phone, 'owned', 'heroes')).toEqual([]);

  phone.chosen.city.catalog = 'owned';
  phone.chosen.city.district = 'heroes';
  expect(text(construction(phone))).toContain('No buildings in this category.');
});

/** The building's own card, without the cards and links under it. */
function card(id: string, change: (phone: Phone) => void): string {
  const { phone } = testPhone();
  change(phone);
  phone.building = id;
  return structure(phone);
}

test.each<[string, string, Parameters<typeof card>[1], string[], string[]]>([
  [
    'a missing amount is rounded up, a met one ticked',
    'mill',
    ({ m }) => {
      // The gap is 150 − 120.6 = 29.4, shown as 30, while the stock is cut to 120. The 65 seconds
      // read 1:05, and a price of 0 cores gets no row.
      m.buildCosts.mill = { food: 40, metal: 150, cores: 0, seconds: 65, hq: 1 };
      Object.assign(m, { food: 40, metal: 120.6 });
    },
    ['40 / 40 ✓', '120 / 150 Need 30', 'Find resources', 'Upgrade · 1:05', 'before bonuses / min 6 → 12'],
    ['Required buildings', 'Cores'],
  ],
  [
    'conditions lead to the building that is missing',
    'mill',
    ({ m }) => {
      const requires = [
        { id: 'lab', level: 1, have: 1 },
        { id: 'depot', level: 3, have: 0 },
      ];
      m.buildCosts.mill = { food: 0, metal: 0, cores: 0, seconds: 5, hq: 4, requires };
    },
    ['Headquarters Lv. 4 · 1/4', 'Laboratory Lv. 1 ✓', 'Depot Lv. 3 · 0/3'],
    [],
  ],
  [
    'nothing can be ordered at the top level',
    'lab',
    ({ m }) => {
      m.buildCosts.lab = null;
      m.buildings.lab = 25;
    },
    ['Maximum level', 'Hero level cap 40'],
    ['→', 'Upgrade'],
  ],
  [
    'a building at work names the gain that is coming',
    'hospital',
    ({ m }) => {
      // This job also takes the place of the price, so neither stock nor order may appear.
      m.jobs = [{ kind: 'build', id: 'hospital', start: 0, end: 60 }];
    },
    ['Under construction', 'Beds 12 → 18'],
    ['In stock', 'Upgrade'],
  ],
  [
    'an unbuilt one looks for its plot, once a crew is free',
    'depot',
    ({ m }) => {
      m.jobs = [{ kind: 'build', id: 'hospital', start: 0, end: 60 }];
    },
    ['All builders are busy.', 'Choose plot'],
    ['Find in city'],
  ],
])('%s', (_, id, change, shown, hidden) => {
  const content = text(card(id, change));
  for (const part of shown) expect(content).toContain(part);
  for (const part of hidden) expect(content).not.toContain(part);
});

test('the main front’s city collects a surplus only when one waits', () => {
  const { phone, send } = testPhone({ embedded: true });

  phone.building = 'mill';
  collect(phone, 'mill');
  phone.m.harvest = { mill: { resource: 'food', amount: 180 } };
  expect(text(structure(phone))).toContain('Collect · 180 food');
  collect(phone, 'mill');
  // The harvest entry is still set here, so this also shows that a wait hides the button.
  phone.m.harvestWait = { mill: 75 };
  expect(text(structure(phone))).toContain('Next surplus 1:15');
  expect(send.mock.calls).toEqual([[{ type: 'cityHarvest', id: 'mill' }]]);
});
