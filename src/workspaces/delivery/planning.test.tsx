import { act, fireEvent, screen } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import PlanScreen from '@/app/(app)/manage/delivery/plan/index';
import PlanReportScreen from '@/app/(app)/manage/delivery/plan/report';
import WholesaleUploadScreen from '@/app/(app)/manage/delivery/wholesale';
import { post } from '@/core/api';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { addDays, businessToday, today } from '@/ui/days';
import { fmtDate } from '@/ui/format';
import { fetchWholesaleSuppliers, previewFile, saveImportProfile, USUAL_PROFILE } from './wholesale';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'owner');
});

test('what a slow change gives does not show under another day', async () => {
  renderRouter({ plan: PlanScreen }, { initialUrl: '/plan' });
  const next = () => act(async () => void fireEvent.press(screen.getByLabelText('›')));
  if (today() < businessToday()) await next(); // in Baku the day has begun
  company.faults.next({ kind: 'delay', ms: 300, match: 'POST /delivery/plan/rebuild' });
  await press('Yenidən hesabla');
  await act(async () => void phone.alerts.at(-1)?.buttons?.at(-1)?.onPress?.());
  await next();
  await screen.findByText(fmtDate(addDays(businessToday(), 1)));
  await act(() => jest.advanceTimersByTimeAsync(600));
  expect(screen.queryByText('Yenidən hesabla')).toBeNull();
});

const pick = async (name: string, text: string) => {
  phone.files[name] = text;
  phone.picked = { uri: name, name, mimeType: 'text/csv' };
  await press(/^(Fayl|Başqa fayl) seç$/);
  await screen.findByText(name);
};
const canApply = () =>
  screen.getByRole('button', { name: 'Siyahını tətbiq et' }).props.accessibilityState?.disabled !== true;

test("only the checked file's prices are applied, and once though the answer is lost", async () => {
  const [milk] = company.tables.products;
  renderRouter({ wholesale: WholesaleUploadScreen }, { initialUrl: '/wholesale' });
  await press('—');
  await press('Abşeron Süd Zavodu');
  await pick('old.csv', `kod;ad;qiymet;qaliq\n${milk.barcode};Süd;1,00;5`);
  await press('Faylı yoxla');
  await screen.findByText('1.00');
  expect(canApply()).toBe(true);
  await pick('new.csv', `kod;ad;qiymet;qaliq\n${milk.barcode};Süd;2,00;40\nX9;Naməlum;3;1`);
  expect(canApply()).toBe(false);
  await press('Faylı yoxla');
  await screen.findByText('2.00');

  company.faults.next({ kind: 'drop', match: 'POST /wholesale/uploads' });
  await press('Siyahını tətbiq et');
  await act(async () => void phone.alerts.at(-1)?.buttons?.at(-1)?.onPress?.());
  await screen.findByText('Siyahı tətbiq olundu');
  expect(milk.sale_price).toBe('2.50');
});

test("a colleague's list is not taken for the one that never arrived, and new columns ask for a new check", async () => {
  const [milk] = company.tables.products;
  renderRouter({ wholesale: WholesaleUploadScreen }, { initialUrl: '/wholesale' });
  await press('—');
  await press('Abşeron Süd Zavodu');
  await pick('list.csv', `kod;ad;qiymet;qaliq\n${milk.barcode};Süd;1,00;5`);
  await press('Faylı yoxla');
  await screen.findByText('1.00');

  const file = phone.picked;
  if (!file) throw new Error('no file');
  const [{ id }] = await fetchWholesaleSuppliers();
  const theirs = await previewFile(id, file);
  await post(`/wholesale/uploads/${theirs.upload_id}/apply`, { update_sale_price: false });

  company.faults.next({ kind: 'dead', match: 'POST /wholesale/uploads' });
  for (const told of [i18n.t('mobile.common.changed'), 'Yadda saxlanmadı']) {
    await press('Siyahını tətbiq et');
    await act(async () => void phone.alerts.at(-1)?.buttons?.at(-1)?.onPress?.());
    await screen.findByText(told);
  }
  expect(screen.queryByText('Siyahı tətbiq olundu')).toBeNull();

  await act(async () => void fireEvent.changeText(screen.getByLabelText('Qiymət'), 'D'));
  const profileNow = async () => (await fetchWholesaleSuppliers())[0].profile;
  await saveImportProfile(id, { ...USUAL_PROFILE, ...(await profileNow()), header_row: 3 });
  await press('Sütunları yadda saxla');
  await screen.findByText(i18n.t('mobile.common.changed'));
  await press('Sütunları yadda saxla');
  await screen.findByText('Yadda saxlanıldı');
  expect(await profileNow()).toMatchObject({ price_col: 'D', header_row: 3 });
  expect(screen.queryByText('Siyahını tətbiq et')).toBeNull();
});

test("one day's money does not stand under another", async () => {
  renderRouter({ report: PlanReportScreen }, { initialUrl: '/report' });
  const step = (name: string, which: number) =>
    act(async () => void fireEvent.press(screen.getAllByLabelText(name)[which]));
  await step('‹', 0);
  await screen.findByText('Cəmi');
  await step('›', 0);
  await step('›', 0); // after the last day
  await screen.findByText('Başlanğıc tarixi sondan sonra ola bilməz');
  expect(screen.getByText('Cəmi')).toBeTruthy();
  company.faults.next({ kind: 'status', match: 'GET /delivery/plan/report' });
  await step('›', 1);
  await screen.findByText('demo_fault');
  expect(screen.queryByText('Cəmi')).toBeNull();
});

test('ticked orders go to the chosen courier, and stay ticked when the move fails', async () => {
  renderRouter({ plan: PlanScreen }, { initialUrl: '/plan' });
  if (today() < businessToday()) await act(async () => void fireEvent.press(screen.getByLabelText('›')));
  const [order] = await screen.findAllByRole('checkbox');
  await act(async () => void fireEvent.press(order));
  await press('Kuryeri seçin');
  await press('Əkrəm Məmmədov');
  company.faults.next({ kind: 'status', match: 'POST /delivery/plan/move' });
  await press('Köçür');
  await screen.findByText('demo_fault');
  await screen.findByText('Dəyiş: seçilənləri (1) →');
  await press('Köçür');
  await screen.findByText('Dəyiş: seçilənləri (0) →');
  await screen.findByText('Əkrəm Məmmədov · 1');
});

test('a ticked order that has left with another courier meanwhile stays with him', async () => {
  renderRouter({ plan: PlanScreen }, { initialUrl: '/plan' });
  if (today() < businessToday()) await act(async () => void fireEvent.press(screen.getByLabelText('›')));
  const [order] = await screen.findAllByRole('checkbox');
  await act(async () => void fireEvent.press(order));
  const left = company.tables.deliveries.filter((one) => ['new', 'picking', 'on_the_way'].includes(one.status));
  const courier_id = company.tables.couriers.find(({ id }) => id !== left[0].courier_id)?.id;
  for (const one of left) Object.assign(one, { status: 'on_the_way', courier_id });
  await press('Kuryeri seçin');
  await press('Əkrəm Məmmədov');
  await press('Köçür');
  await screen.findByText(i18n.t('mobile.common.changed'));
  expect(new Set(left.map((one) => one.courier_id))).toEqual(new Set([courier_id]));
});

test('a plan that takes longer than half a minute still comes', async () => {
  company.faults.next({ kind: 'delay', ms: 40_000, match: 'GET /delivery/plan', times: 9 });
  renderRouter({ plan: PlanScreen }, { initialUrl: '/plan' });
  await act(() => jest.advanceTimersByTimeAsync(45_000));
  expect(screen.getByText(/^Hamısı \d/)).toBeTruthy();
});
