import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { BASE, signInAsCustomer, startCompany } from 'demo/testing';
import { press, type } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import PortalLayout from '@/app/portal/_layout';
import PortalPassword from '@/app/portal/password';
import { portalLogin, usePortalStore } from '@/core/portal';
import { useServerStore } from '@/core/server';
import { initI18n } from '@/i18n/i18n';
import { newPhone } from '@/platform/twins/phone';
import { mediaUrl, portalTone } from './shared';

beforeAll(() => initI18n());

let company: Company;
let phoneNo: string;
const portal = usePortalStore.getState;
const opens = (password: string) =>
  portalLogin(phoneNo, password).then(
    () => true,
    () => false,
  );

const open = (initialUrl: string) =>
  renderRouter(
    {
      'portal/_layout': PortalLayout,
      'portal/index': () => <Text>Home</Text>,
      'portal/orders': () => <Text>Orders</Text>,
      'portal/password': PortalPassword,
      login: () => <Text>Login</Text>,
    },
    { initialUrl },
  );

beforeEach(async () => {
  newPhone();
  company = startCompany();
  phoneNo = (await signInAsCustomer('customer-invited')).phone; // with a temporary password
  usePortalStore.setState({ me: null }); // as when the app starts
});

const fill = async (next: string, again = next) => {
  await type('Müvəqqəti şifrə', 'tarquen');
  await type('Yeni şifrə', next);
  await type('Yeni şifrə, təkrar', again);
  await press('Yadda saxla');
};

test('whoever has a temporary password replaces it before anything else', async () => {
  open('/portal/orders');
  await screen.findByText(/Müvəqqəti şifrə ilə/);
  expect(screen.queryByText('Geri')).toBeNull();
  await fill('1234567');
  expect(await screen.findAllByText(/ən azı 8/)).toHaveLength(2);
  await fill('12345678', '12345679');
  await screen.findByText(/fərqli yazılıb/);
  expect(await opens('tarquen')).toBe(true);
  await fill('12345678');
  await screen.findByText('Home');
  expect(portal()).toMatchObject({ me: { must_change_password: false }, welcomePending: true });
});

test.each([
  ['the answer to the change is lost', [{ kind: 'drop', match: 'POST /portal/auth/change-password' }]],
  ['the sign-in after it fails', [{ kind: 'status', match: 'POST /portal/auth/login' }]],
  [
    'the answer is lost and nobody can look',
    [
      { kind: 'drop', match: 'POST /portal/auth/change-password' },
      { kind: 'status', match: 'POST /portal/auth/login' },
    ],
  ],
] as const)('a password is changed once though %s', async (_, faults) => {
  open('/portal/password');
  await screen.findByText(/Müvəqqəti şifrə ilə/);
  for (const fault of faults) company.faults.next(fault);
  await fill('12345678');
  await waitFor(async () => expect(await opens('12345678')).toBe(true));
  if (!screen.queryByText('Home')) await press('Yadda saxla');
  await screen.findByText('Home');
});

test('without a session the portal leads to the login', async () => {
  await portal().clear();
  open('/portal');
  await screen.findByText('Login');
});

test.each([
  [BASE, 'uploads/a.png', 'http://company.test/uploads/a.png'],
  [`${BASE}/`, '/uploads/a.png', 'http://company.test/uploads/a.png'],
  [BASE, 'HTTPS://cdn.test/a.png', 'HTTPS://cdn.test/a.png'],
  [BASE, '', null],
])('on %s the picture "%s" is at %s', (baseUrl, path, url) => {
  useServerStore.setState({ baseUrl });
  expect(mediaUrl(path)).toBe(url);
});

test.each([
  ['fulfilled', 'green'],
  ['rejected', 'red'],
  ['', 'grey'],
  ['preparing', 'grey'],
])('the status "%s" is %s', (status, tone) => expect(portalTone(status)).toBe(tone));
