import { act, renderHook } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import * as react from 'react';
import { holdFile, sendHeld, useHeldFiles } from '@/core/heldFiles';
import * as i18n from '@/i18n/i18n';
import { endApp, phone } from '@/platform/twins/phone';
import { addCostWithReceipt, type NewCost } from './avto/costs';
import { damageTag, sendDamagePhoto } from './avto/order/damagePhotos';
import { uploadVehicleFile } from './avto/vehicles';
import { reportIssue } from './projects/reportIssue';

// A photo goes first, and then what it belongs to.

beforeAll(() => i18n.initI18n());

const PHOTO = { uri: 'file:///cache/photo.jpg', name: 'photo.jpg', type: 'image/jpeg' } as const;
let company: Company;
beforeEach(() => {
  company = startCompany();
  phone.files[PHOTO.uri] = 'a picture';
});
const order = () => company.tables.workOrders.find((one) => one.wo_no === 'NR-2404')!;
const project = () => company.tables.projects[0];
const car = () => company.tables.avtoCars.find(({ stage }) => stage === 'prep')!;

/** A colleague signs in while the server answers its first write. */
async function replacedDuring(work: () => Promise<unknown>) {
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if ((init?.method ?? 'GET') === 'GET') return send(input, init);
    globalThis.fetch = send;
    const answer = await send(input, init);
    await signInAs(company, 'owner');
    return answer;
  };
  await work().catch(() => {});
  globalThis.fetch = send;
}

const COST: NewCost = {
  ...{ cost_type: 'freight', amount: '100.01', currency: 'AZN', rate: null },
  ...{ payee: 'Kür Trans', description: null, paid_account: 'cash' },
};
const ISSUE = {
  kind: 'issue',
  title: 'Çek çıxmır',
  description: '',
  priority: 'normal',
  blocks_go_live: false,
} as const;

test.each([
  ['a cost', 'car-owner', () => addCostWithReceipt(car().id, COST, { ...PHOTO }), car, 'costs'],
  ['an issue', 'consultant', () => reportIssue(project().id, ISSUE, { ...PHOTO }), project, 'issues'],
] as const)(
  '%s is not booked in the name of who signs in while its photo is sent',
  async (_, who, work, record, rows) => {
    await signInAs(company, who);
    const [before, photos] = [record()[rows].length, record().files.length];
    await replacedDuring(work);
    expect([record()[rows].length, record().files.length]).toEqual([before, photos + 1]);
  },
);

test('a photo that waits for the one before is not sent in the name of who signs in meanwhile', async () => {
  await signInAs(company, 'car-owner');
  const photos = car().files.length;
  const send = (name: string) => uploadVehicleFile(car().id, { ...PHOTO, name }, 'photo');
  await replacedDuring(() => Promise.all([send('1.jpg'), send('2.jpg')]));
  expect(car().files).toHaveLength(photos + 1);
});

test("the photo of a damage waits for who has taken it, hidden from a colleague, and isn't uploaded twice", async () => {
  await signInAs(company, 'workshop-head');
  const { id, reception } = order();
  const [damage] = reception.damages;
  const photos = damage.photo_ids.length;
  const one = await holdFile('/card', PHOTO, damageTag(damage.n));
  const shown = () => {
    const { result, unmount } = renderHook(() => useHeldFiles('/card'));
    unmount();
    return result.current;
  };
  await replacedDuring(() => sendHeld(one, () => sendDamagePhoto(id, one)));
  expect([order().reception.damages[0].photo_ids.length, shown()]).toEqual([photos, []]);

  await signInAs(company, 'workshop-head');
  expect(shown()).toMatchObject([{ key: one.key, sending: false }]);
  const sent = jest.spyOn(globalThis, 'fetch');
  await sendHeld(one, () => sendDamagePhoto(id, one));
  expect(sent.mock.calls.filter(([url]) => String(url).endsWith('/photos'))).toEqual([]);
  sent.mockRestore();
  expect([order().reception.damages[0].photo_ids.length, shown()]).toEqual([photos + 1, []]);
});

/** The app ends when the server has done all of it, before it answers. */
const endedDuring = (work: () => Promise<unknown>) =>
  new Promise<void>((ended) => {
    const { fetch } = company;
    company.fetch = async (request) => {
      const answer = await fetch(request);
      if (request.method === 'PUT') {
        company.fetch = fetch;
        endApp();
        ended();
      }
      return answer;
    };
    work();
  });

/** The next start of the app: its modules have nothing in memory. */
function startApp() {
  jest.resetModules();
  jest.doMock('react', () => react);
  jest.doMock('@/i18n/i18n', () => i18n);
  return {
    ...(require('demo/testing') as typeof import('demo/testing')),
    ...(require('@/core/heldFiles') as typeof import('@/core/heldFiles')),
    ...(require('@/core/stored') as typeof import('@/core/stored')),
    ...(require('./avto/order/damagePhotos') as typeof import('./avto/order/damagePhotos')),
  };
}

test('a photo that was being sent when the app ended waits for who has taken it, and the server gets it once', async () => {
  await signInAs(company, 'workshop-head');
  const { id, reception } = order();
  const [damage] = reception.damages;
  const photos = damage.photo_ids.length;
  const one = await holdFile('/card', PHOTO, damageTag(damage.n));
  const lost = await holdFile('/card', PHOTO);
  delete phone.files[lost.file.uri];
  await endedDuring(() => sendHeld(one, () => sendDamagePhoto(id, one)));
  expect(order().reception.damages[0].photo_ids).toHaveLength(photos + 1);

  const app = startApp();
  const shownTo = async (who: string) => {
    await app.signInAs(company, who);
    const { result, unmount } = renderHook(() => app.useHeldFiles('/card'));
    await act(() => app.readStored('')); // by its turn the list has been read
    unmount();
    return result.current;
  };
  expect(await shownTo('owner')).toEqual([]);
  expect(await shownTo('workshop-head')).toEqual([one]);
  await app.sendHeld(one, () => app.sendDamagePhoto(id, one));
  expect(order().reception.damages[0].photo_ids).toHaveLength(photos + 1);
  expect([await shownTo('workshop-head'), phone.files[one.file.uri]]).toEqual([[], undefined]);
});
