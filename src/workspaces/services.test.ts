import { signInAs, startCompany } from 'demo/testing';
import { useAuthStore } from '@/core/session';
import { initI18n } from '@/i18n/i18n';
import { isTracking, startTracking } from './courier/tracking';
import './services';

test('a courier is followed no longer than his session lasts, however it ends', async () => {
  await initI18n();
  await signInAs(startCompany(), 'courier');
  await startTracking();
  expect(await isTracking()).toBe(true);
  await useAuthStore.getState().clear('replaced');
  await new Promise(setImmediate);
  expect(await isTracking()).toBe(false);
});
