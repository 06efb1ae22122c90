import { initI18n } from '@/i18n/i18n';
import { eventLines, eventNote, stepsOf } from './car/history';
import { carTitle } from './cars';
import { isBadRate, rateOf } from './cost/paidFrom';
import { isBadKm, isBadPrice, km, readKm } from './numbers';
import { type AvtoTabKey, avtoRoles, avtoTabs } from './roles';
import { stagesAfter } from './stages';
import type { AvtoVehicleEvent } from './vehicles';

beforeAll(() => initI18n());

test.each([
  ['125.000', 125_000],
  ['1,125,000', 1_125_000],
  ['98400', 98_400],
  ['', null],
  ['125 000', null],
  ['yüz', null],
])('%p is read as %p kilometres', (text, read) => {
  expect(readKm(text)).toBe(read);
  expect(isBadKm(text)).toBe(text !== '' && read === null);
});

test.each([
  ['23500', false],
  ['23500,50', false],
  ['', false],
  ['23.500', true],
  ['23,500', true],
  ['23 500', true],
  ['1.234,50', true],
])('the price %p is marked: %p', (text, isBad) => expect(isBadPrice(text)).toBe(isBad));

test('a rate that shows must be one, and manats need none', () => {
  expect(['', '1.7', '0', 'x'].map((rate) => isBadRate('USD', rate))).toEqual([false, false, true, true]);
  expect([rateOf('USD', '1,7'), rateOf('USD', ' '), rateOf('AZN', '0')]).toEqual(['1.7', null, null]);
  expect(isBadRate('AZN', '0')).toBe(false);
});

const claims = (...perms: string[]) => ({ perms }) as never;
test.each<[AvtoTabKey, string[], string[], string[], string?]>([
  ['s_leads', ['avto.sales'], ['sales'], ['s_leads', 's_drives', 's_deals']],
  ['approvals', ['avto.approve'], [], ['approvals']],
  ['cars', ['avto.view', 'avto.sales'], ['owner', 'sales'], ['panel', 'cars', 'import', 'approvals']],
  ['plan', ['avto.service', 'avto.parts'], ['parts'], [], '/avto/service'],
  ['my_jobs', ['*'], ['owner', 'sales', 'service', 'parts', 'mechanic'], []],
])('on %p with %p the roles are %p and the tabs %p', (active, perms, roles, tabs, off = '-') => {
  const found = avtoTabs(active, claims(...perms), (path) => !path.startsWith(off));
  expect(found.roles.map((one) => one.role)).toEqual(roles);
  expect(found.tabs.map((one) => one.key)).toEqual(tabs);
});
test('nobody signed in has no role', () => expect(avtoRoles(null)).toEqual([]));

test('a car is moved by hand only where no document does it', () => {
  expect(stagesAfter('for_sale')).toEqual(['purchased', 'to_port', 'at_sea', 'at_port', 'customs', 'prep']);
  expect(stagesAfter('trade_in')).toEqual(['prep', 'for_sale']);
  for (const stage of ['reserved', 'sold', 'customer', 'scrapped'] as const) expect(stagesAfter(stage)).toEqual([]);
});

test('what is missing is left out of names and distances', () => {
  expect(carTitle({ make: 'Tufan', model: null, year: 2021 })).toBe('Tufan 2021');
  expect(carTitle(null)).toBe('');
  expect([km(125_000), km(0), km(null)]).toEqual(['125.000 km', '0 km', '']);
});

test('the way of a car has the stages that it skipped, and those after the board by their day', () => {
  const timeline = {
    purchased: '2026-01-05T08:00:00Z',
    sold: '2026-05-02T08:00:00Z',
    reserved: '2026-04-30T08:00:00Z',
  };
  const steps = stepsOf({ stage: 'sold', timeline });
  expect(steps.map((step) => step.end)).toEqual(['05.01.2026', ...Array(6).fill(null), '30.04.2026', '02.05.2026']);
  expect(steps.filter((step) => step.strong).map((step) => step.text)).toEqual(['Satılıb']);
});

test('events are told by what they are about', () => {
  const event = {
    id: '1',
    from_stage: null,
    to_stage: null,
    message: null,
    at: '2026-05-02T08:00:00Z',
    actor: 'Leyla',
  };
  const told = (more: Partial<AvtoVehicleEvent>) => eventLines({ kind: 'stage', ...event, ...more });
  expect(told({ from_stage: 'prep', to_stage: 'for_sale' })[0]).toBe('Mərhələ: Hazırlıqda → Satışda');
  expect(told({ kind: 'document', message: 'title' })).toEqual(['Sənəd: Mülkiyyət sənədi', '02.05.2026 12:00 · Leyla']);
  expect(told({ kind: 'cost', message: 'freight 200' })[1]).toBe('02.05.2026 12:00 · Leyla · Daşıma 200');
  expect(eventNote({ kind: 'cost', message: 'removed freight 200 USD' })).toBe('− Daşıma 200 USD');
  expect(eventNote({ kind: 'cost', message: 'customs' })).toBe('Gömrük');
  expect(eventNote({ kind: 'edited', message: 'removed x' })).toBe('removed x');
});
