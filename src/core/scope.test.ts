import { signInAs, startCompany } from 'demo/testing';
import { initI18n } from '@/i18n/i18n';
import * as database from '@/platform/database';
import { phone } from '@/platform/twins/phone';
import { getDb, setMeta } from './db';
import { countUnsynced, enqueueJob } from './outbox';
import { settleScope } from './scope';
import { startSync, stopSync } from './sync';

test('a start that fails on a full disk is made good by the next drain, without a restart of the app', async () => {
  await initI18n();
  await signInAs(startCompany({ judges: false }), 'cashier');
  await getDb();
  jest.spyOn(database, 'openDatabase').mockRejectedValueOnce(new Error('the disk is full'));
  jest.useFakeTimers({ doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
  await expect(startSync()).rejects.toThrow('the disk is full');
  await enqueueJob('a', 'create_sale', { id: 'a' });
  jest.advanceTimersByTime(15_000);
  for (let i = 0; i < 100 && (await countUnsynced()) > 0; i++) await new Promise(setImmediate);
  expect(await countUnsynced()).toBe(0);
  stopSync();
  jest.useRealTimers();
});

test('the waybills of another company go, also when the app was ended in between', async () => {
  await initI18n();
  await signInAs(startCompany(), 'courier');
  await settleScope();
  const waybill = 'file:///document/qaime-1.pdf';
  phone.files[waybill] = '%PDF';
  await settleScope();
  expect(phone.files[waybill]).toBe('%PDF');
  await setMeta('scope', 'https://other.example/api|other');
  await settleScope();
  expect(phone.files[waybill]).toBeUndefined();
});
