import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { startCompany } from 'demo/testing';
import * as i18n from '@/i18n/i18n';
import { endApp, newPhone } from '@/platform/twins/phone';

// The system may end the app while work waits for its answer. The server has it all the same after the next start, and once.

beforeAll(() => i18n.initI18n());

/** A start of the app with nothing in memory. */
async function startApp(company: Company, key: string) {
  jest.resetModules();
  jest.doMock('@/i18n/i18n', () => i18n);
  const testing = require('demo/testing') as typeof import('demo/testing');
  testing.routeTo(company);
  await testing.signInAs(company, key);
  require('@/workspaces/services');
}

const WORK = {
  'a delivery with its cash': {
    by: 'courier',
    path: 'POST /courier/orders',
    kind: 'courier_delivered',
    of: ({ tables, people }: Company): Row =>
      tables.deliveries.find(
        (one) => one.status === 'on_the_way' && one.courier_id === people.find(({ key }) => key === 'courier')?.id,
      ) as Row,
    press: ({ id }: Row) =>
      (require('./courier/actions') as typeof import('./courier/actions')).runCourierAction(id, 'delivered', {
        payment: 'cash',
      }),
    after: { status: 'delivered', paid_with: 'cash' },
  },
  'what a mechanic has pressed': {
    by: 'mechanic',
    path: 'POST /avto/mechanic',
    kind: 'avto_timer',
    of: ({ tables }: Company): Row =>
      tables.workOrders.flatMap(({ jobs }) => jobs as Row[]).find(({ name }) => name === 'Təkər açılışı') as Row,
    press: ({ id }: Row) => {
      const { runTimer } = require('./avto/mechanicActions') as typeof import('./avto/mechanicActions');
      return Promise.all([runTimer(id, 'start'), runTimer(id, 'finish')]);
    },
    after: { work_status: 'done' },
  },
};

test.each(
  Object.entries(WORK).flatMap(([name, work]) => [
    [name, 'has not reached the server', { kind: 'hang' }, work] as const,
    [name, 'reaches the server', { kind: 'delay', ms: 150 }, work] as const,
  ]),
)('%s that %s when the app ends', async (_name, _when, fault, { by, path, kind, of, press, after }) => {
  newPhone();
  const company = startCompany();
  await startApp(company, by);
  const record = of(company);
  company.faults.next({ ...fault, match: path });
  press(record).catch(() => {});
  await new Promise((over) => setTimeout(over, 100));
  expect(record).not.toMatchObject(after);

  endApp();
  await startApp(company, by);
  await new Promise((over) => setTimeout(over, 150));
  const { startSync, stopSync, drainAll } = require('@/core/sync') as typeof import('@/core/sync');
  await startSync();
  await drainAll();
  stopSync();
  expect(record).toMatchObject(after);
  expect(await (require('@/core/outbox') as typeof import('@/core/outbox')).unsyncedJobs(kind)).toEqual([]);
});
