import { uuid } from './kit';

export type Person = {
  id: string;
  /** What `npm run look -- --as` and the tests call this person. */
  key: string;
  name: string | null;
  email: string;
  phone: string;
  role: string;
  title: string;
  perms: string[];
  /** The workspaces on the home screen, by their keys in demo/home.ts. */
  modules: string[];
  company: string;
  branch: string | null;
  mfa?: boolean;
  /** What the person's screens leave out. */
  hidden?: string[];
};

export const PASSWORD = 'tarquen';
export const CODE = '123456'; // by text message and from the authenticator

/** The company that the demo is about; the others only share its server. */
export const COMPANY = 'Xəzər Ticarət';

type Rights = { title: string; modules?: string; perms?: string } & Partial<Omit<Person, 'modules' | 'perms'>>;
const words = (text = '') => text.split(/\s+/).filter(Boolean);

const person = (key: string, name: string | null, role: string, { modules, perms, ...more }: Rights): Person => ({
  id: uuid(`person ${key}`),
  key,
  name,
  email: `${key}@tarquen.example`,
  phone: `+99450${1_000_000 + parseInt(uuid(key).slice(0, 5), 16)}`,
  role,
  perms: words(perms),
  modules: words(modules),
  company: COMPANY,
  branch: 'Nərimanov filialı',
  ...more,
});

export const PEOPLE: Person[] = [
  person('owner', 'Leyla Məmmədova', 'owner', {
    title: 'Direktor',
    branch: null,
    modules: 'manager pos field customers sales inventory purchasing delivery distribution credit finance hr admin',
    perms: '*',
  }),
  person('manager', 'Elçin Quliyev', 'manager', {
    title: 'Satış müdiri',
    modules: 'manager pos customers sales inventory credit finance reports',
    perms: `pos.use pos.refund pos.discount_override cash.read cash.write reports.view
      customers.read customers.write customers.assign customers.reorder.view customers.reorder.edit
      customers.requests.approve sales.read sales_orders.read sales_orders.write catalog.read catalog.write
      stock.read stock.adjust ar.read ar.write inventory.cost.view credit.sell credit.view_profit scale.read`,
  }),
  person('accountant', 'Günay Əliyeva', 'accountant', {
    title: 'Mühasib',
    modules: 'finance customers sales purchasing credit',
    perms: `accounting.view accounting.post cash.read cash.write ar.read ar.write ap.read ap.write customers.read
      sales.read finance.tax_reports.view backdate.customer_payment credit.view_profit
      customers.opening_advance ar.due_date.extend`,
  }),
  person('agent', 'Rəşad Həsənov', 'expeditor', {
    title: 'Satış agenti',
    modules: 'field customers',
    perms: `customers.read customers.reorder.own sales_orders.read sales_orders.write catalog.read field.use ar.write
      consignment.settle`,
  }),
  person('agent2', 'Elşən Vəliyev', 'expeditor', {
    title: 'Satış agenti',
    modules: 'field',
    perms: 'customers.read customers.reorder.own sales_orders.read sales_orders.write catalog.read',
  }),
  person('cashier', 'Nigar İsmayılova', 'cashier', {
    title: 'Kassir',
    modules: 'pos',
    perms: 'pos.use',
    hidden: ['pos.button.clear_basket'],
  }),
  person('clerk', 'Səbinə Kərimli', 'office', {
    title: 'Operator',
    modules: 'inventory customers',
    perms: 'catalog.read catalog.write customers.read customers.write stock.read',
  }),
  person('reader', 'Orxan Babayev', 'office', { title: 'Təcrübəçi', modules: 'inventory', perms: 'catalog.read' }),
  person('scales', 'Tural Nəbiyev', 'office', { title: 'Tərəzi ustası', modules: 'inventory', perms: 'scale.read' }),
  person('courier', 'Kamran Şirinov', 'courier', { title: 'Kuryer', modules: 'courier', perms: 'courier.use' }),
  person('secured', 'Aysel Rzayeva', 'manager', {
    title: 'Filial müdiri',
    modules: 'manager sales',
    perms: 'sales.read reports.view',
    mfa: true,
  }),
  person('nobody', null, 'office', { title: 'Yeni işçi', branch: null }),
  person('deliverer', 'Samir Qasımov', 'courier', {
    title: 'Çatdırıcı',
    modules: 'courier',
    perms: 'courier.use',
    company: 'Sürət Kuryer',
    branch: null,
  }),
  person('neighbour', 'Fuad Cəfərov', 'owner', {
    title: 'Sahibkar',
    modules: 'pos inventory',
    perms: '*',
    company: 'Bakı Market',
    branch: null,
  }),
];

export type PortalRole = 'viewer' | 'editor' | 'admin';

/** People of the first trade customer, who order through the portal. */
export const PORTAL_PEOPLE = (
  [
    ['customer', 'Zaur Əhmədov', '+994552223344', 'viewer', false],
    ['customer-editor', 'Könül Ağayeva', '+994554445566', 'editor', false],
    ['customer-admin', 'Sevda Hüseynova', '+994553334455', 'admin', true],
  ] as [string, string, string, PortalRole, boolean][]
).map(([key, name, phone, portal_role, must_change_password]) => ({
  id: uuid(`portal ${key}`),
  key,
  name,
  phone,
  portal_role,
  must_change_password,
}));
