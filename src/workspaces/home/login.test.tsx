import { screen, waitFor } from '@testing-library/react-native';
import { PASSWORD } from 'demo/people';
import { BASE, startCompany } from 'demo/testing';
import { appOf, press, type } from 'demo/user';
import LoginScreen from '@/app/(auth)/login';
import { usePortalStore } from '@/core/portal';
import { useServerStore } from '@/core/server';
import { initI18n } from '@/i18n/i18n';
import { newPhone } from '@/platform/twins/phone';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

test.each([
  ['+994 055 333 44 55', '+994553334455'],
  ['055 333 44 55', '+994553334455'],
  ['055 333 44 55', '055 333-44-55'],
])('%s signs in whom the server knows as %s, with a password and with a code', async (typed, known) => {
  const company = startCompany();
  company.tables.portalUsers.find(({ phone }) => phone === '+994553334455')!.phone = known;
  await useServerStore.getState().setBaseUrl(BASE);
  await usePortalStore.getState().clear();
  appOf({ login: LoginScreen })('/login');
  await press('Müştəri');
  await type('Telefon', typed);
  await press('Telefona gələn kodla daxil ol');
  await press('Kod göndər');
  await screen.findByText(/\+994553334455/);
  await press('Şifrə ilə daxil ol');
  await type('Şifrə', PASSWORD);
  await press('Daxil ol');
  await waitFor(() => expect(usePortalStore.getState().token).not.toBeNull());
});

test('too many tries are told; the number is not tried in another form', async () => {
  startCompany();
  await useServerStore.getState().setBaseUrl(BASE);
  await usePortalStore.getState().clear();
  const refusal = Response.json({ detail: 'Çox cəhd etdiniz' }, { status: 429 });
  const asked = jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(refusal);
  appOf({ login: LoginScreen })('/login');
  await press('Müştəri');
  await type('Telefon', '055 333 44 55');
  await type('Şifrə', 'wrong');
  await press('Daxil ol');
  await screen.findByText('Çox cəhd etdiniz');
  expect(asked).toHaveBeenCalledTimes(1);
});
