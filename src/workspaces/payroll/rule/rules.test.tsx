import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs } from 'demo/testing';
import { appOf, press, startAs, type } from 'demo/user';
import PayRuleScreen from '@/app/(app)/manage/hr/pay-rule';
import PayrollSettingsScreen from '@/app/(app)/manage/hr/settings';
import { initI18n } from '@/i18n/i18n';
import type { HrSettings, StatutoryRule } from '../rules';
import { questionOf, START as SALARY } from './calculator';
import { toBody as ratesBody, toForm as ratesForm } from './rates';
import { toBody as settingsBody, toForm as settingsForm } from './settings';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf({ 'manage/hr/settings': PayrollSettingsScreen, 'manage/hr/pay-rule': PayRuleScreen }, '/manage/hr');

const RULE: StatutoryRule = {
  ...{ id: '1', code: 'AZ', effective_from: '2026-01-01', effective_to: null, notes: null },
  rule_json: {
    incomeTax: { floor: '200.00', lowRate: 0.03, highRate: '0.14', topRate: '0.25', own: 'x' },
    spf: { employee: '0.030' },
    lifeInsuranceCapRate: '0.50',
    later: '1',
  },
};
test('rates are typed in percent; what is untouched or unknown goes back as it came', () => {
  const form = ratesForm(RULE);
  expect([form['incomeTax.lowRate'], form['incomeTax.highRate'], form['medical.lowRate']]).toEqual(['3', '14', '']);
  expect(ratesBody(form, RULE)).toEqual({ ...RULE, id: undefined });
  const typed = {
    'incomeTax.highRate': '0,5',
    'incomeTax.topRate': '',
    'spf.employee': '',
    lifeInsuranceCapRate: '33.3',
  };
  expect(ratesBody({ ...form, ...typed }, RULE).rule_json).toEqual({
    incomeTax: { ...(RULE.rule_json.incomeTax as object), highRate: '0.005', topRate: null },
    spf: { employee: '0' },
    lifeInsuranceCapRate: '0.333',
    later: '1',
  });
});

test('of the settings only what was changed is sent anew', () => {
  const now = {
    night_start: '22:00:00',
    standard_daily_hours: '8.00',
    max_daily_hours: null,
    more: 1,
  } as never as HrSettings;
  const form = settingsForm(now);
  expect(form).toMatchObject({ night_start: '22:00', standard_daily_hours: '8.00', max_daily_hours: '' });
  expect(settingsBody(form, now)).toMatchObject(now);
  expect(settingsBody({ ...form, night_start: '21:30', standard_daily_hours: '7,5' }, now)).toMatchObject({
    ...{ night_start: '21:30', standard_daily_hours: '7.5', max_daily_hours: null, more: 1 },
  });
});

test('a salary is asked about with texts; alimony only where there is some', () => {
  const none = { exempt: '0', sick: '0', life_insurance: '0', on: null };
  expect(questionOf({ ...SALARY, gross: '' })).toEqual({ gross: '0', ...none });
  expect(questionOf({ ...SALARY, alimony: '25' })).toEqual({
    ...{ gross: '1500', ...none, alimony_type: 'PERCENTAGE', alimony_rate: '0.25' },
  });
});

test('what is typed stays while another tab shows, and a colleague’s change is not undone', async () => {
  open('/settings?tab=rates');
  await type('Kod', 'AZ-YENİ');
  await press('Ayarlar');
  await type('Xəstəlik vərəqəsi (%)', '75');
  await press('Vergi və sığorta dərəcələri');
  expect((await screen.findByLabelText('Kod')).props.value).toBe('AZ-YENİ');
  await press('Ayarlar');
  const sick = async () => (await screen.findByLabelText('Xəstəlik vərəqəsi (%)')).props.value;
  expect(await sick()).toBe('75');

  Object.assign(company.tables.hrSettings[0], { max_daily_hours: '10.00', sick_pay_percent: '60.00' });
  await press('Yadda saxla');
  expect(await screen.findByText(/dəyişib/i)).toBeTruthy(); // it shows first
  expect(await sick()).toBe('60.00');
  await press('Mənim yazdığımı göstər');
  await press('Yadda saxla');
  expect(await screen.findByText('Yadda saxlandı')).toBeTruthy();
  expect(company.tables.hrSettings[0]).toMatchObject({ sick_pay_percent: '75', max_daily_hours: '10.00' });
  await press('Vergi və sığorta dərəcələri');
  await press('Ayarlar');
  expect(await sick()).toBe('75');
  expect(screen.queryByText('Yadda saxlandı')).toBeNull();
});

test('another rule shows its own rates, and is the one that is saved', async () => {
  const [newest, older] = company.tables.statutoryRules;
  const before = JSON.stringify(newest);
  open('/settings?tab=rates');
  await type('Dərəcə (%)', '5');
  await press(new RegExp(`^${newest.code} ·`));
  await press(new RegExp(`^${older.code} ·`));
  expect((await screen.findByLabelText('Dərəcə (%)')).props.value).toBe('0');
  await type('Dərəcə (%)', '1,5');
  await press('Yadda saxla');
  await waitFor(() => expect(older.rule_json.incomeTax.lowRate).toBe('0.015'));
  expect(JSON.stringify(newest)).toBe(before);
});

test('a pay rule whose amounts are hidden is not saved without them', async () => {
  const meals = company.tables.payRules.find((one) => one.category_code === 'MEAL_ALLOWANCE_DAYS')!;
  await signInAs(company, 'payroll-clerk');
  open(`/pay-rule?id=${meals.id}`);
  const isOff = async () =>
    (await screen.findByRole('button', { name: 'Yadda saxla' })).props.accessibilityState.disabled;
  await type('Ad', 'Nahar');
  expect(await isOff()).toBe(true);
  await act(() => signInAs(company, 'hr-head'));
  open(`/pay-rule?id=${meals.id}&again=1`);
  await type('Ad', 'Nahar');
  await press('Yadda saxla');
  await waitFor(() => expect(meals.label).toBe('Nahar'));
  expect(meals).toMatchObject({ flat_amount: '5', exempt_per_unit: '4' });
});

test('who may not change the settings reads them', async () => {
  await signInAs(company, 'payroll-head');
  open('/settings?tab=rates');
  expect((await screen.findByLabelText('Kod')).props.editable).toBe(false);
  expect(await screen.findByText('açıq')).toBeTruthy();
  await press('Ayarlar');
  expect((await screen.findByLabelText('Gecə başlayır')).props).toMatchObject({ value: '22:00', editable: false });
  expect(screen.queryByText('Yadda saxla')).toBeNull();
});
