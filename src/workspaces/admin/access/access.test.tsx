import { act, screen, waitFor } from '@testing-library/react-native';
import { losesAnswer } from 'demo/testing';
import { appOf, press, startAs, told, type } from 'demo/user';
import { router } from 'expo-router';
import RoleScreen from '@/app/(app)/manage/admin/roles/[id]';
import UserScreen from '@/app/(app)/manage/admin/users/[id]';
import NewUserScreen from '@/app/(app)/manage/admin/users/new';
import OverridesScreen from '@/app/(app)/manage/admin/users/overrides/[id]';
import { getDb } from '@/core/db';
import { initI18n } from '@/i18n/i18n';
import { newPhone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

const open = appOf(
  {
    'manage/admin/users/index': () => null,
    'manage/admin/users/new': NewUserScreen,
    'manage/admin/users/[id]': UserScreen,
    'manage/admin/users/overrides/[id]': OverridesScreen,
    'manage/admin/roles/index': () => null,
    'manage/admin/roles/[id]': RoleScreen,
  },
  '/manage/admin/',
);

test('a new account is made once though the answer is lost, and its PIN stays nowhere on the phone', async () => {
  const company = await startAs('owner');
  const { users } = company.tables;
  const before = users.length;
  open('users/new');
  await press('Kassir');
  await type('Ad və soyad', 'Aynur Babayeva');
  await press('Yadda saxla');
  await screen.findByText('Kassirə PIN, telefon və ya şifrə verin.');
  await type('Kassa PIN-i', '48a15 26');
  losesAnswer(company, '/admin/users', 'GET /admin/users');
  await press('Yadda saxla');
  await waitFor(() => expect(users).toHaveLength(before + 1));
  expect(users[0]).toMatchObject({ role: 'cashier', name: 'Aynur Babayeva', has_pin: true, role_ids: [] });
  await screen.findByText(/hələ bilinmir/);
  const kept = JSON.stringify(await (await getDb()).all('SELECT * FROM meta'));
  expect(kept).toContain('Aynur');
  expect(kept).not.toContain('481526');

  company.faults.clear();
  users[0].role_ids = ['standard'];
  const bodies: object[] = [];
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.method === 'PUT') bodies.push(await request.clone().json());
    return fetch(request);
  };
  await type('Kassa PIN-i', '7310');
  await press('Yadda saxla');
  await waitFor(() => expect(screen.queryByText('Yadda saxla')).toBeNull());
  expect(users).toHaveLength(before + 1);
  expect(bodies).toMatchObject([{ name: 'Aynur Babayeva', pin: '7310' }]);
  expect(users[0].role_ids).toEqual(['standard']);
});

test('an owner is not changed by somebody else', async () => {
  const { tables, people } = await startAs('admin');
  const owner = people.find(({ key }) => key === 'owner')!;
  open(`users/${owner.id}`);
  await screen.findByText('Sahibkarın hesabını yalnız sahibkar dəyişə bilər.');
  expect(screen.getByLabelText('Ad və soyad').props.editable).toBe(false);
  const before = JSON.stringify(tables.users);
  await press('Yadda saxla');
  await waitFor(() => expect(screen.queryByText('Yadda saxla')).toBeNull());
  expect(JSON.stringify(tables.users)).toBe(before);
});

test.each([
  ['owner', 'Kassir'],
  ['admin', 'Sistem inzibatçısı'],
])('nobody takes his own rights by a slip: %s, "%s"', async (who, pressed) => {
  const { tables, people } = await startAs(who);
  const { id } = people.find(({ key }) => key === who)!;
  const before = JSON.stringify(tables.users);
  open(`users/${id}`);
  await screen.findByText('Mövsümi satıcı'); // the roles are there
  await press(pressed, 0);
  await press('Yadda saxla');
  await told('Öz hesabınız dəyişdirilsin?');
  await act(async () => pressAlert('Ləğv et'));
  expect(JSON.stringify(tables.users)).toBe(before);
});

test('one user gets and loses permissions, as far as the administrator has them', async () => {
  const { tables, people } = await startAs('admin');
  const { id } = people.find(({ key }) => key === 'clerk')!;
  const user = tables.users.find((one) => one.id === id)!;
  open(`users/overrides/${id}`);
  await type('İcazə axtar', 'admin.users');
  await press('İcazə ver');
  await type('İcazə axtar', 'customers.read');
  await press('İcazə ver', 0); // the administrator lacks it
  await press('Qadağan et', 0);
  await press('Yadda saxla');
  await waitFor(() =>
    expect(user.overrides).toEqual([
      { permission: 'stock.read', effect: 'grant' },
      { permission: 'admin.users.manage', effect: 'grant' },
      { permission: 'customers.read', effect: 'revoke' },
    ]),
  );
});

test('during a search, "all" means what it has found', async () => {
  const { tables } = await startAs('owner');
  const role = tables.roles.find(({ code }) => code === 'movsumi_satici')!;
  open(`roles/${role.id}`);
  await type('İcazə axtar', 'pos.');
  await press('Hamısını seç');
  await press('Yadda saxla');
  await waitFor(() =>
    expect(role.permissions).toEqual(['pos.use', 'catalog.read', 'stock.read', 'pos.discount_override', 'pos.refund']),
  );
});

test('"back" asks before it loses the permissions ticked for a role', async () => {
  const { tables } = await startAs('owner');
  open('roles');
  act(() => router.push(`/manage/admin/roles/${tables.roles.find(({ code }) => code === 'movsumi_satici')!.id}`));
  await type('İcazə axtar', 'pos.refund');
  await press('Hamısını seç');
  act(() => router.back());
  await told('Yazdıqlarınız yadda saxlanmayıb');
  expect(screen.getByText('Yadda saxla')).toBeTruthy();
});

test('a role that nobody has is deleted, though the answer is lost', async () => {
  const { tables, faults } = await startAs('owner');
  const role = tables.roles.find(({ code }) => code === 'movsumi_satici')!;
  open(`roles/${role.id}`);
  await press('Rolu sil');
  faults.next({ kind: 'drop', match: 'DELETE /admin/roles' });
  await act(async () => pressAlert('Rolu sil'));
  await waitFor(() => expect(screen.queryByText('Rolu sil')).toBeNull());
  expect(tables.roles).not.toContain(role);
});

describe('what a colleague has changed meanwhile stays', () => {
  /** The first press shows it, the second one saves. */
  const save = async () => {
    await press('Yadda saxla');
    await screen.findByText(/^Bu arada dəyişib/);
    await press('Yadda saxla');
    await waitFor(() => expect(screen.queryByText('Yadda saxla')).toBeNull());
  };

  test('a role that was taken away, when a phone number is saved', async () => {
    const { tables, people } = await startAs('owner');
    const user = tables.users.find(({ id }) => id === people.find(({ key }) => key === 'manager')!.id)!;
    open(`users/${user.id}`);
    await type('Telefon', '+994 50 999 88 77');
    user.role_ids = [];
    await save();
    expect(user).toMatchObject({ phone: '+994 50 999 88 77', role_ids: [] });
  });

  test('a permission that a role has lost, when another one is given', async () => {
    const { tables } = await startAs('owner');
    const role = tables.roles.find(({ code }) => code === 'movsumi_satici')!;
    open(`roles/${role.id}`);
    await type('İcazə axtar', 'pos.refund');
    await press('Hamısını seç');
    role.permissions = ['pos.use'];
    await save();
    expect(role.permissions).toEqual(['pos.use', 'pos.refund']);
  });

  test('an override of a user, when another one is set; and the user has these rights from then on', async () => {
    const { tables, people, sessions } = await startAs('owner');
    const clerk = people.find(({ key }) => key === 'clerk')!;
    const user = tables.users.find(({ id }) => id === clerk.id)!;
    open(`users/overrides/${user.id}`);
    await type('İcazə axtar', 'customers.read');
    await press('Qadağan et', 0);
    user.overrides = [];
    await save();
    expect(user.overrides).toEqual([{ permission: 'customers.read', effect: 'revoke' }]);
    expect(sessions.rightsOf(clerk)).toEqual(['catalog.read', 'catalog.write', 'customers.write', 'stock.read']);
  });

  test('a permission that a colleague has forbidden, when it was about to be given', async () => {
    const { tables, people } = await startAs('owner');
    const user = tables.users.find(({ id }) => id === people.find(({ key }) => key === 'clerk')!.id)!;
    open(`users/overrides/${user.id}`);
    await type('İcazə axtar', 'admin.users');
    await press('İcazə ver');
    const forbidden = [{ permission: 'admin.users.manage', effect: 'revoke' }];
    user.overrides = forbidden;
    await save();
    expect(user.overrides).toEqual(forbidden);
  });
});
