import { renderHook } from '@testing-library/react-native';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { recoverPendingPhoto, shrink, takePhoto, useRecoveredPhoto } from './photo';
import { useAuthStore } from './session';

const picture = { uri: 'file:///camera/1', width: 4000, height: 3000 };
const purpose = { route: '/courier/order/7', tag: 'proof' };
const PENDING = 'pending_photo_purpose';

/** What the phone keeps when the system ends the app under the open camera. */
const endedDuringCapture = () => {
  phone.store[PENDING] = JSON.stringify({ ...purpose, opts: { base64: true } });
  phone.pending = picture;
};
const recovered = (route: string, begins?: string) => {
  const handler = jest.fn();
  renderHook(() => useRecoveredPhoto(route, handler, begins)).unmount();
  return handler.mock.calls;
};

beforeAll(initI18n);
beforeEach(() => void newPhone());

test.each([
  [4000, 3000, { width: 1600 }],
  [3000, 4000, { height: 1600 }],
  [2000, 2000, { width: 1600 }],
  [1200, 900, {}],
])('a photo of %d × %d is encoded with %j', async (width, height, size) => {
  await shrink({ uri: 'x', width, height });
  expect(phone.encoded).toEqual([{ ...size, quality: 0.7 }]);
});

test('a taken photo leaves nothing behind; a refusal says where to allow the camera, a failure that it failed', async () => {
  phone.picture = picture;
  expect(await takePhoto(purpose)).toMatchObject({
    type: 'image/jpeg',
    name: expect.stringMatching(/^photo-\d+\.jpg$/),
  });
  phone.cameraFails = true;
  expect(await takePhoto(purpose)).toBeNull();
  phone.cameraAllowed = false;
  expect(await takePhoto(purpose)).toBeNull();
  expect(phone.alerts.map((a) => a.title)).toEqual([
    'Kamera açılmadı.',
    'Şəkil çəkmək üçün kameraya icazə verin: Parametrlər → Tətbiqlər → Tarquen ERP → İcazələr → Kamera.',
  ]);
  expect(phone.store).toEqual({});
});

test('a photo whose capture outlived the app reaches the screen that asked for it, once', async () => {
  endedDuringCapture();
  expect(await recoverPendingPhoto()).toBe(purpose.route);
  expect(await recoverPendingPhoto()).toBeNull();
  expect(recovered('/courier/order/8')).toEqual([]);
  expect(recovered(purpose.route, 'damage:')).toEqual([]); // of another part of the same screen
  expect(recovered(purpose.route)).toEqual([['proof', expect.objectContaining({ base64: expect.any(String) })]]);
  expect(recovered(purpose.route)).toEqual([]);
});

test('a photo waits for whoever took it when a colleague signs in first', async () => {
  endedDuringCapture();
  phone.store[PENDING] = JSON.stringify({ ...purpose, opts: {}, by: 'nigar' });
  const signIn = (sub: string) => useAuthStore.setState({ claims: { sub, tid: 't', role: 'courier' } });
  signIn('tural');
  expect(await recoverPendingPhoto()).toBeNull();
  signIn('nigar');
  expect(await recoverPendingPhoto()).toBe(purpose.route);
  signIn('tural'); // before the screen has come
  expect(recovered(purpose.route)).toEqual([]);
  signIn('nigar');
  expect(recovered(purpose.route)).toHaveLength(1);
  useAuthStore.setState({ claims: null });
});

test('an open camera keeps its record when the recovery is asked again meanwhile', async () => {
  phone.picture = picture;
  const photo = takePhoto(purpose);
  while (!phone.store[PENDING]) await Promise.resolve();
  expect(await recoverPendingPhoto()).toBeNull();
  expect(await photo).not.toBeNull();
});

test('a record that makes no sense recovers nothing and is gone', async () => {
  phone.store[PENDING] = '{';
  phone.pending = picture;
  expect(await recoverPendingPhoto()).toBeNull();
  expect(phone.store).toEqual({});
});
