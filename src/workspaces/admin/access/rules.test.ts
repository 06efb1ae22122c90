import type { Claims } from '@/core/session';
import type { Role } from '../roles';
import type { UserAccount, UserType } from '../users';
import { inForce, lockOf, mayGrant, overridesOf } from './overrideRules';
import { findPermissions, roleCode } from './permissions';
import { NEW_USER, rolesFor, type UserForm, userFault, userInput } from './userRules';

const form = (change: Partial<UserForm>): UserForm => ({ ...NEW_USER, name: 'Aynur', ...change });

it.each<[string, Partial<UserForm>, boolean, string | null]>([
  ['no name', { name: ' ', phone: '1' }, true, 'err_name'],
  ['a short PIN, left from another type', { pin: '123', phone: '1' }, true, 'err_pin'],
  ['a password without an e-mail', { password: 'x', phone: '1' }, true, 'err_email_for_password'],
  ['a cashier with nothing but a name', { type: 'cashier' }, true, 'err_cashier_pin'],
  ['a cashier whose PIN is stored', { type: 'cashier', hasPin: true }, false, null],
  ['a cashier with a new PIN', { type: 'cashier', pin: '1234' }, true, null],
  ['a new user with an e-mail alone', { email: 'a@b.az' }, true, 'err_channel'],
  ['one who is there already', { email: 'a@b.az' }, false, null],
  ['a new user with an e-mail and a password', { email: 'a@b.az', password: 'x' }, true, null],
  ['a phone alone', { phone: '+994501234567' }, true, null],
])('%s', (_, change, isNew, fault) => {
  expect(userFault(form(change), isNew)).toBe(fault && `mobile.users_form.${fault}`);
});

it.each([
  ['050 777 66 55', '+994507776655'],
  [' +994 50 999 88 77 ', '+994 50 999 88 77'],
  [' ', null],
])('the phone "%s" signs in as %s', (phone, sent) =>
  expect(userInput(form({ phone }), undefined, []).account.phone).toBe(sent),
);

it('gives nobody the rights of the owner unseen', () => {
  const roles = [
    { id: 'o', code: 'owner', active: true },
    { id: 'k', code: 'kassir', active: true },
    { id: 'x', code: 'old', active: false },
  ] as Role[];
  expect(rolesFor('manager', roles).map(({ id }) => id)).toEqual(['k']);
  expect(rolesFor('owner', roles).map(({ id }) => id)).toEqual(['o', 'k']);
  const sent = (held: string[], was?: UserType) =>
    userInput(form({ type: 'manager', roles: held, ticked: { o: true, k: true } }), was, roles).roles;
  expect(sent([])).toEqual(['k']);
  expect(sent(['o', 'x'], 'manager')).toEqual(['o', 'x', 'k']); // what the account holds is not taken away in silence
  expect(sent(['o', 'x'], 'owner')).toEqual(['x', 'k']); // but a former owner is none any more
});

it.each([
  ['Anbar müdiri', 'anbar_mudiri'],
  ['Satış — şöbə 2', 'satis_sobe_2'],
  ['İşçi', 'isci'],
  ['Кассир', /^role_[0-9a-z]{5}$/],
  ['A', /^role_[0-9a-z]{5}$/],
  [`${'a'.repeat(33)} b`, `${'a'.repeat(33)}_`],
])('the code of the role %s', (name, code) => {
  expect(roleCode(name)).toEqual(typeof code === 'string' ? code : expect.stringMatching(code));
});

it('finds permissions by code and words', () => {
  const groups = [
    {
      module: 'pos',
      permissions: [
        { code: 'pos.use', label: 'till' },
        { code: 'pos.x', label: 'İadə' },
      ],
    },
    { module: 'hr', permissions: [{ code: 'hr.read', label: 'people' }] },
  ];
  const found = (query: string) =>
    findPermissions(groups, query).flatMap((group) => group.permissions.map((p) => p.code));
  expect(found(' ')).toHaveLength(3);
  expect(found('POS.')).toEqual(['pos.use', 'pos.x']);
  expect(found('iadə')).toEqual(['pos.x']);
  expect(findPermissions(groups, '', (code) => code === 'hr.read')).toHaveLength(1);
});

it('puts what is set for the user above the roles', () => {
  const all = { all: true, codes: new Set<string>() };
  const some = { all: false, codes: new Set(['a']) };
  const revoked = overridesOf({ a: 'revoke' });
  expect([inForce(all, revoked, 'a'), inForce(all, revoked, 'b'), inForce(some, new Map(), 'b')]).toEqual([
    false,
    true,
    false,
  ]);
  expect(inForce(some, overridesOf({ a: undefined }), 'a')).toBe(true);
});

it('locks what the viewer may not change', () => {
  const me = (role: string, ...perms: string[]): Claims => ({ sub: 'me', tid: 't', role, perms });
  const user = (id: string, role: UserAccount['role']) => ({ id, role }) as UserAccount;
  expect(lockOf(me('manager'), user('me', 'manager'))).toBe('self');
  expect(lockOf(me('manager'), user('other', 'owner'))).toBe('owner');
  expect(lockOf(me('manager'), user('other', 'cashier'))).toBeNull();
  expect(lockOf(me('owner'), user('me', 'owner'))).toBeNull();
  expect([mayGrant(me('manager', 'a'), 'a'), mayGrant(me('manager', 'a'), 'b'), mayGrant(me('owner'), 'b')]).toEqual([
    true,
    false,
    true,
  ]);
});
