import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { signInAs } from 'demo/testing';
import { appOf, press, startAs, told, type } from 'demo/user';
import ComponentScreen from '@/app/(app)/manage/hr/org/component';
import DepartmentScreen from '@/app/(app)/manage/hr/org/department';
import OrganisationScreen from '@/app/(app)/manage/hr/org/index';
import PositionScreen from '@/app/(app)/manage/hr/org/position';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { componentBody, componentForm, isUnreadable, NEW_COMPONENT } from './forms';
import { bandText } from './lists';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('hr-head');
});
const open = appOf(
  {
    'manage/hr/org/index': OrganisationScreen,
    'manage/hr/org/department': DepartmentScreen,
    'manage/hr/org/position': PositionScreen,
    'manage/hr/org/component': ComponentScreen,
  },
  '/manage/hr/org',
);

test.each([
  [{ percent: '33.3' }, { default_percent: '0.333', default_amount: null }],
  [
    { percent: '12,5', amount: '80' },
    { default_percent: '0.125', default_amount: '80' },
  ],
  // Out of sight since the method was changed.
  [
    { percent: '1.2.3', amount: '80' },
    { default_percent: null, default_amount: '80' },
  ],
])('a share is typed in percent and sent as a fraction: %j', (typed, sent) => {
  const form = { ...NEW_COMPONENT, ...typed };
  expect(componentBody(form)).toMatchObject(sent);
  expect(isUnreadable(form)).toBe(false);
  expect(isUnreadable({ ...form, method: 'PERCENT_OF_BASE' })).toBe(sent.default_percent === null);
  expect(componentForm({ ...componentBody(form), id: '1' }).percent).toBe(asTyped(sent.default_percent));
});
const asTyped = (fraction: string | null) =>
  fraction === null ? '' : String(Number((Number(fraction) * 100).toFixed(6)));

test.each([
  [null, null, true, '—'],
  [null, null, false, '**** – ****'],
  ['600', null, true, '600,00 ₼ – ****'],
])('the salary range %s to %s, amounts seen: %s', (salary_min, salary_max, seesPay, text) => {
  expect(bandText({ salary_min, salary_max }, seesPay)).toBe(text);
});

test('a department is there once after a lost answer; one with people in it is not deleted', async () => {
  open('');
  await press('Əlavə et');
  await type('Kod', 'Ş9');
  await type('Ad', 'Marketinq');
  company.faults.next({ kind: 'drop', match: 'POST /hr/departments' });
  await press('Yadda saxla');
  expect(await screen.findAllByText('Marketinq')).toHaveLength(1);
  await press('Sil', 0);
  await act(async () => pressAlert('Sil'));
  await told('Əməliyyat alınmadı');
  expect(company.tables.departments[0].name).toBe('Satış');
  await press('Sil');
  await act(async () => pressAlert('Sil'));
  await waitFor(() => expect(screen.queryByText('Marketinq')).toBeNull());
});

test('who may not see salaries changes a position and leaves its salary range', async () => {
  const [first] = company.tables.positions;
  const { salary_min, salary_max } = first;
  await signInAs(company, 'hr-adviser');
  open(`/position?id=${first.id}`);
  await type('Ştat sayı', '7 nəfər');
  expect(screen.queryByLabelText('Min. maaş')).toBeNull();
  await press('Yadda saxla');
  await waitFor(() => expect(first.headcount).toBe(7));
  expect(first).toMatchObject({ salary_min, salary_max });
});
