import { uuid } from './kit';

export type Person = {
  id: string;
  /** What `npm run look -- --as` and the tests call this person. */
  key: string;
  name: string | null;
  email: string;
  phone: string;
  role: string;
  perms: string[];
  modules: string[];
  company: string;
  branch: string | null;
  mfa?: boolean;
  hidden?: string[];
  courierLabel?: string;
};

export const PASSWORD = 'tarquen';
export const CODE = '123456'; // by text message and from the authenticator

const OFFICE = [
  'manager',
  'pos',
  'field',
  'customers',
  'sales',
  'inventory',
  'purchasing',
  'delivery',
  'distribution',
  'finance',
  'hr',
  'admin',
];

const person = (
  key: string,
  name: string | null,
  role: string,
  modules: string[],
  perms: string[],
  more: Partial<Person> = {},
): Person => ({
  id: uuid(`person ${key}`),
  key,
  name,
  email: `${key}@tarquen.example`,
  phone: `+99450${String(1000000 + parseInt(uuid(key).slice(0, 5), 16)).slice(0, 7)}`,
  role,
  perms,
  modules,
  company: 'Xəzər Ticarət',
  branch: 'Nərimanov filialı',
  ...more,
});

export const PEOPLE: Person[] = [
  person('owner', 'Leyla Məmmədova', 'owner', OFFICE, ['*'], { branch: null }),
  person(
    'manager',
    'Elçin Quliyev',
    'manager',
    ['manager', 'pos', 'customers', 'sales', 'inventory', 'finance', 'reports'],
    [
      'pos.use',
      'pos.refund',
      'pos.discount_override',
      'cash.read',
      'cash.write',
      'reports.view',
      'customers.read',
      'customers.write',
      'customers.assign',
      'customers.reorder.view',
      'customers.reorder.edit',
      'customers.requests.approve',
      'sales.read',
      'sales_orders.read',
      'sales_orders.write',
      'catalog.read',
      'catalog.write',
      'stock.read',
      'stock.adjust',
      'ar.read',
      'ar.write',
      'inventory.cost.view',
      'credit.sell',
      'credit.view_profit',
      'scale.read',
    ],
  ),
  person(
    'accountant',
    'Günay Əliyeva',
    'accountant',
    ['finance', 'customers', 'sales', 'purchasing'],
    [
      'accounting.view',
      'accounting.post',
      'cash.read',
      'cash.write',
      'ar.read',
      'ar.write',
      'ap.read',
      'ap.write',
      'customers.read',
      'sales.read',
      'finance.tax_reports.view',
      'backdate.customer_payment',
    ],
  ),
  person(
    'agent',
    'Rəşad Həsənov',
    'expeditor',
    ['field'],
    ['customers.read', 'customers.reorder.own', 'sales_orders.read', 'sales_orders.write', 'catalog.read'],
  ),
  person('cashier', 'Nigar İsmayılova', 'cashier', ['pos'], ['pos.use'], { hidden: ['pos.button.clear_basket'] }),
  person(
    'clerk',
    'Səbinə Kərimli',
    'office',
    ['inventory', 'customers'],
    ['catalog.read', 'catalog.write', 'customers.read', 'customers.write', 'stock.read'],
  ),
  person('reader', 'Orxan Babayev', 'office', ['inventory'], ['catalog.read']),
  person('scales', 'Tural Nəbiyev', 'office', ['inventory'], ['scale.read']),
  person('courier', 'Kamran Şirinov', 'courier', ['courier'], ['courier.use'], {
    company: 'Sürət Kuryer',
    courierLabel: 'deliverer',
  }),
  person('secured', 'Aysel Rzayeva', 'manager', ['manager', 'sales'], ['sales.read', 'reports.view'], { mfa: true }),
  person('nobody', null, 'office', [], [], { branch: null }),
  person('neighbour', 'Fuad Cəfərov', 'owner', ['pos', 'inventory'], ['*'], { company: 'Bakı Market' }),
];

export type PortalPerson = {
  id: string;
  key: string;
  name: string;
  phone: string;
  role: 'viewer' | 'editor' | 'admin';
  perms: string[];
  mustChange: boolean;
};

export const PORTAL_PEOPLE: PortalPerson[] = [
  {
    id: uuid('portal viewer'),
    key: 'customer',
    name: 'Zaur Əhmədov',
    phone: '+994552223344',
    role: 'viewer',
    perms: [],
    mustChange: false,
  },
  {
    id: uuid('portal admin'),
    key: 'customer-admin',
    name: 'Sevda Hüseynova',
    phone: '+994553334455',
    role: 'admin',
    perms: ['portal.order', 'portal.users.manage'],
    mustChange: true,
  },
];
