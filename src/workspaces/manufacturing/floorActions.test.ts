import type { Row } from 'demo/kit';
import { startCompany } from 'demo/testing';
import * as i18n from '@/i18n/i18n';
import { endApp, newPhone } from '@/platform/twins/phone';

let company: ReturnType<typeof startCompany>;

/** A start of the app with nothing in memory. */
async function startApp() {
  jest.resetModules();
  jest.doMock('@/i18n/i18n', () => i18n);
  const testing = require('demo/testing') as typeof import('demo/testing');
  testing.routeTo(company);
  await testing.signInAs(company, 'kiosk');
  (require('@/core/syncStore') as typeof import('@/core/syncStore')).useSyncStore.getState().patch({ online: true });
  const { drainOutbox } = require('@/core/sync') as typeof import('@/core/sync');
  const { signInOperator } = require('./floorPasses') as typeof import('./floorPasses');
  return { drainOutbox, signInOperator, ...(require('./floorActions') as typeof import('./floorActions')) };
}

beforeAll(() => i18n.initI18n());

test.each([
  ['has not reached the server', { kind: 'hang' }],
  ['reaches the server', { kind: 'delay', ms: 150 }],
] as const)('pieces whose sending %s when the app ends arrive once', async (_, fault) => {
  newPhone();
  company = startCompany();
  const step = company.tables.productionSteps.find(({ status }) => status === 'in_progress') as Row;
  let app = await startApp();
  const shown = await app.loadOperation(step.id, null);
  company.faults.next({ ...fault, match: 'POST /manufacturing/shopfloor/work-orders' });
  const body = { qty_good: '7', qty_scrap: '0', scrap_reason: null };
  app.sendFloorAction(shown, { action: 'record', body }, { user_id: null, name: 'Vüqar' }).catch(() => {});
  await new Promise((over) => setTimeout(over, 100));

  endApp();
  app = await startApp();
  expect((await app.loadOperation(step.id, null)).wo.done_qty).toBe('7');
  await new Promise((over) => setTimeout(over, 150));
  await app.drainOutbox();
  expect(step.done_qty).toBe('7.000');
  expect(await app.floorJobs()).toEqual([]);
});

test('pieces whose sending the end of the app has cut off go out under the next pass of their operator', async () => {
  newPhone();
  company = startCompany();
  const step = company.tables.productionSteps.find(({ status }) => status === 'in_progress') as Row;
  let app = await startApp();
  const operator = await app.signInOperator('2222', null);
  const shown = await app.loadOperation(step.id, null);
  company.faults.next({ kind: 'hang', match: 'POST /manufacturing/shopfloor/work-orders' });
  const body = { qty_good: '7', qty_scrap: '0', scrap_reason: null };
  app.sendFloorAction(shown, { action: 'record', body }, operator).catch(() => {});
  await new Promise((over) => setTimeout(over, 100));

  endApp();
  company.tables.floorPasses[0].expires_at = new Date(0).toISOString();
  app = await startApp();
  await app.signInOperator('2222', null);
  await app.loadOperation(step.id, null);
  await app.drainOutbox();
  await new Promise((over) => setTimeout(over, 100));
  expect(step.done_qty).toBe('7.000');
});

test('pieces whose sending the end of the app has cut off arrive though nobody opens the shop floor again', async () => {
  newPhone();
  company = startCompany();
  const step = company.tables.productionSteps.find(({ status }) => status === 'in_progress') as Row;
  const app = await startApp();
  const shown = await app.loadOperation(step.id, null);
  company.faults.next({ kind: 'hang', match: 'POST /manufacturing/shopfloor/work-orders' });
  const body = { qty_good: '7', qty_scrap: '0', scrap_reason: null };
  app.sendFloorAction(shown, { action: 'record', body }, { user_id: null, name: 'Vüqar' }).catch(() => {});
  await new Promise((over) => setTimeout(over, 100));

  endApp();
  await startApp();
  require('@/workspaces/services');
  const { startSync, stopSync, drainAll } = require('@/core/sync') as typeof import('@/core/sync');
  await startSync();
  await drainAll();
  stopSync();
  expect(step.done_qty).toBe('7.000');
});
