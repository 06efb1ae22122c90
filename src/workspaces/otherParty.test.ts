import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { pressedForm, pressedIn } from '@/core/sendOnce';
import { initI18n } from '@/i18n/i18n';
import { faFromStock, fetchFaStockItems } from './assets/intake';
import { createCorrection } from './distribution/corrections';
import { submitLeave } from './hr/leaveRequests';
import { createCount } from './inventory/counts';
import { paySalary } from './payroll/payments';
import { createSupplierPayment } from './purchasing/payments';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'owner');
});

type Case = [
  name: string,
  path: string,
  look: string,
  parties: (tables: Company['tables']) => Row[],
  write: (party: Row) => Promise<unknown>,
];
const period = day().slice(0, 7);
/** Those with goods on deposit. */
const shops = ({ customers, stores } = company.tables) =>
  customers.filter(({ id }) => stores.some(({ customer_id }) => customer_id === id));
const correct = ({ id, name }: Row) => {
  const about = { doc_date: day(), reason: 'x', reference: null, note: null, lines: [] };
  return createCorrection({ ...about, customer_ref: id, receivable_delta: '77.7' }, true, name);
};
const staff = ({ employees }: Company['tables']) => employees.filter((row) => row.active);

test.each<Case>([
  [
    'a salary',
    '/salary-payments',
    'GET /salary-payments',
    staff,
    ({ id, name }) => {
      const how = { period, amount: 5, account: 'cash', note: null, doc_date: day() } as const;
      return paySalary({ ...how, employee_id: id, employee: name });
    },
  ],
  [
    'an advance to a supplier',
    '/supplier-payments',
    'GET /supplier-payments',
    ({ suppliers }) => suppliers,
    ({ id, name }) => {
      const how = { amount: 5, method: 'bank', account: 'bank', note: null, doc_date: day() };
      return createSupplierPayment({ ...how, supplier_id: id, supplier: name, payable_id: null, is_advance: true });
    },
  ],
  [
    'a leave',
    '/hr/leave-requests',
    'GET /hr/leave-requests',
    staff,
    ({ id }) => {
      const when = { start_date: day(), end_date: day(), half_day: false, use_previous_periods: false };
      return submitLeave({ ...when, employee_id: id, leave_type_id: company.tables.leaveTypes[1].id, reason: null });
    },
  ],
  [
    'goods made into an asset',
    '/fixed-assets/from-stock',
    'GET /fixed-assets/assets',
    ({ assetCategories }) => assetCategories,
    async ({ id, name }) => {
      const form = pressedForm() ?? {};
      const [{ product_id, location_id }] = await fetchFaStockItems('');
      const what = { product_id, location_id, qty: 1, one_card_per_unit: true };
      return pressedIn(form, () => faFromStock({ ...what, category_id: id, date: day(), name, note: null }, name));
    },
  ],
  [
    'a stock count',
    '/stock-counts',
    'GET /stock-counts',
    ({ locations }) => locations.filter((row) => row.active),
    ({ id }) => createCount(id, { counterName: 'A' }),
  ],
  [
    'an opening correction that is posted',
    '/consignment/opening-corrections?post=true',
    'GET /consignment/opening-corrections',
    shops,
    correct,
  ],
])(
  '%s for somebody else tells first whose the one before is, when its answer was lost',
  async (...[, path, look, parties, write]) => {
    const form = {};
    const [first, second] = parties(company.tables);
    losesAnswer(company, path, look, `POST ${path.split('?')[0]}`);
    await expect(pressedIn(form, () => write(first))).rejects.toMatchObject({ reason: 'unknown' });
    company.faults.clear();
    await expect(pressedIn(form, () => write(second))).rejects.toThrow(first.name);
    await pressedIn(form, () => write(second));
  },
);
