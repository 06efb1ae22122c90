import type { Company } from '../company';
import { body, done, find, need, Refusal, type Row, refuse, resource, uuid } from '../kit';
import type { Person } from '../people';
import { makeCatalog } from './permissions';

const TYPES = ['manager', 'cashier', 'expeditor', 'courier', 'owner'];

/** What single people may do beyond their role. */
const GRANTED: Record<string, string[]> = { clerk: ['stock.read'] };
const grantedTo = ({ key }: Person) => GRANTED[key] ?? [];

const roleIdOf = ({ title }: Person) => uuid(`role ${title}`);

/** A role for each title, with what its first holder may do, and two that nobody has. */
function makeRoles(people: Person[]): Row[] {
  const first = people.filter((one, i) => people.findIndex(({ title }) => title === one.title) === i);
  const role = { description: null, active: true, is_system: false, has_wildcard: false };
  return [
    ...first.map((person) => {
      const owner = person.role === 'owner';
      const code = owner ? 'owner' : `role_${roleIdOf(person).slice(0, 5)}`;
      const fixed = owner || TYPES.includes(person.role);
      return {
        ...role,
        id: roleIdOf(person),
        code,
        name_az: person.title,
        permissions: person.perms.filter((code) => !grantedTo(person).includes(code)),
        is_system: fixed,
        has_wildcard: owner,
      };
    }),
    {
      ...role,
      id: uuid('role season'),
      code: 'movsumi_satici',
      name_az: 'Mövsümi satıcı',
      description: 'Bayram günləri üçün',
      permissions: ['pos.use', 'catalog.read', 'stock.read'],
    },
    { ...role, id: uuid('role old'), code: 'kohne_rol', name_az: 'Köhnə rol', active: false, permissions: [] },
  ];
}

const makeUsers = (people: Person[], places: Row[]): Row[] =>
  people.map((person) => ({
    id: person.id,
    role: TYPES.includes(person.role) ? person.role : 'manager',
    name: person.name,
    phone: person.phone,
    email: person.email,
    is_active: person.key !== 'reader',
    location_id: person.role === 'cashier' ? places[0]?.id : null,
    role_ids: [roleIdOf(person)],
    has_pin: person.role === 'cashier',
    overrides: grantedTo(person).map((permission) => ({ permission, effect: 'grant' })),
  }));

/** The accounts of the company's people, their roles, and what single ones may do beyond them. */
export function access({ app, tables, people, name, sessions }: Company) {
  const ours = people.filter(({ company }) => company === name);
  const catalog = makeCatalog(ours);
  const known = new Set(catalog.flatMap(({ permissions }) => permissions.map(({ code }) => code)));
  tables.roles = makeRoles(ours);
  tables.users = makeUsers(ours, tables.locations ?? []);
  const { roles, users } = tables;
  const byRoles = (user: Row): string[] =>
    user.role_ids.flatMap((id: string) => roles.find((role) => role.id === id)?.permissions ?? []);
  const atFirst = new Map(users.map((user) => [user.id, byRoles(user)]));
  const { rightsOf } = sessions;
  /** A person's own rights, with what has changed since in the roles, and the overrides. */
  sessions.rightsOf = (person) => {
    const user = users.find(({ id }) => id === person.id);
    if (!user || person.company !== name) return rightsOf(person);
    const [first, now] = [atFirst.get(user.id) ?? [], byRoles(user)];
    const set = (effect: string) =>
      user.overrides.filter((one: Row) => one.effect === effect).map((one: Row) => one.permission);
    const all = [
      ...person.perms.filter((code) => now.includes(code) || !first.includes(code)),
      ...now.filter((code) => !first.includes(code)),
      ...set('grant'),
    ];
    return [...new Set(all)].filter((code) => !set('revoke').includes(code));
  };
  const membersOf = (role: Row) => users.filter(({ role_ids }) => role_ids.includes(role.id)).length;

  app.get('/admin/permissions', (c) => {
    need(c, 'admin.users.manage', 'admin.roles.manage');
    return c.json(catalog);
  });

  resource(app, '/admin/roles', roles, {
    write: ['admin.roles.manage', 'admin.users.manage'],
    read: ['admin.roles.manage'],
    bare: true,
    required: ['name_az', 'code'],
    show: (role) => ({ ...role, permission_count: role.permissions.length, member_count: membersOf(role) }),
    check: (sent, old) => {
      if (!old && roles.some(({ code }) => code === sent.code)) throw new Refusal(409, 'Belə rol artıq var.');
      if (old?.has_wildcard && sent.permissions) throw new Refusal(409, 'Bu rolun icazələri dəyişdirilmir.');
      return old ? sent : { is_system: false, has_wildcard: false, ...sent };
    },
    remove: (role) => {
      if (role.is_system || membersOf(role) > 0) throw new Refusal(409, 'Bu rol silinə bilməz.');
    },
  });

  app.get('/admin/users/:id/permission-overrides', (c) => {
    need(c, 'admin.users.manage');
    return c.json(find(users, c.req.param('id')).overrides);
  });
  app.put('/admin/users/:id/permission-overrides', async (c) => {
    const me = need(c, 'admin.users.manage');
    const user = find(users, c.req.param('id'));
    const { overrides } = await body(c);
    const codes: string[] = overrides.map(({ permission }: Row) => permission);
    if (me.role !== 'owner') {
      if (me.id === user.id) refuse(403, 'self_grant');
      if (user.role === 'owner') refuse(403, 'owner_only');
      const had = new Set(
        user.overrides.filter(({ effect }: Row) => effect === 'grant').map((one: Row) => one.permission),
      );
      const mine = (code: string) => me.perms.includes('*') || me.perms.includes(code) || had.has(code);
      if (overrides.some(({ permission, effect }: Row) => effect === 'grant' && !mine(permission))) {
        refuse(403, 'grant_above_self');
      }
    }
    if (codes.some((code) => !known.has(code))) refuse(422, 'unknown_permission');
    if (new Set(codes).size < codes.length) refuse(422, 'duplicate_permission');
    user.overrides = overrides;
    return done(c);
  });
  app.put('/admin/users/:id/roles', async (c) => {
    need(c, 'admin.users.manage');
    find(users, c.req.param('id')).role_ids = (await body(c)).role_ids;
    return done(c);
  });

  resource(app, '/admin/users', users, {
    write: ['admin.users.manage'],
    bare: true,
    required: ['name', 'role'],
    show: ({ overrides: _, ...user }) => user,
    check: ({ pin, password: _, ...sent }, old, c) => {
      if ([old?.role, sent.role].includes('owner') && need(c).role !== 'owner') refuse(403, 'owner_only');
      const { email, phone } = sent;
      const taken = users.some(
        (one) => one !== old && ((email && one.email === email) || (phone && one.phone === phone)),
      );
      if (taken) throw new Refusal(409, 'Bu telefon və ya e-poçt başqa istifadəçidədir.');
      return { role_ids: [], overrides: [], ...old, ...sent, has_pin: Boolean(pin || old?.has_pin) };
    },
  });
}
