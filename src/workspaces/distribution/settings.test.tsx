import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import DistributionSettings from '@/app/(app)/manage/distribution/settings';
import { initI18n, setLanguage } from '@/i18n/i18n';

beforeAll(() => initI18n());

test('the rules are saved whole, also what a switch hides; a refusal keeps what was typed', async () => {
  const company = startCompany();
  const me = await signInAs(company, 'owner');
  const [rules] = company.tables.consignmentSettings;
  const other = company.people.find((person) => person.key === 'field-manager')!;
  rules.approver_ids = [me.id, other.id];
  renderRouter({ _layout: () => <Stack />, index: DistributionSettings });
  const save = async () => act(async () => void fireEvent.press(screen.getByText('Yadda saxla')));
  const minimum = async () => screen.findByLabelText('Bu məbləğdən yuxarı olanlar, ₼');

  const mine = () => screen.getByRole('checkbox', { name: me.name! });
  fireEvent.changeText(await minimum(), '12,5');
  fireEvent.press(mine());
  await act(async () => {}); // a press is over when its work is
  fireEvent.press(mine());
  fireEvent(screen.getByLabelText('Hesablaşma təsdiqə getsin'), 'valueChange', false);
  expect(screen.queryByText('Kim təsdiqləyir')).toBeNull();
  await save();
  expect(await screen.findByText('Yadda saxlanıldı')).toBeTruthy();
  expect(rules).toMatchObject({
    count_approval: false,
    approver_ids: [other.id, me.id],
    pay_approval_min: '12.5',
  });

  fireEvent.changeText(await minimum(), '1,2,5');
  expect(screen.queryByText('Yadda saxlanıldı')).toBeNull();
  await save();
  expect(await screen.findByText('Məbləğ səhvdir.')).toBeTruthy();
  await waitFor(async () => expect((await minimum()).props.value).toBe('1,2,5'));
  fireEvent(screen.getByLabelText('Ödəniş admin təsdiqinə getsin'), 'valueChange', false);
  await save(); // nobody can correct it where it does not show
  expect(await screen.findByText('Yadda saxlanıldı')).toBeTruthy();
  expect(rules).toMatchObject({ pay_approval: false, pay_approval_min: '12.5' });
});

test('an amount with an English comma for thousands is not saved as a thousandth of it', async () => {
  const company = startCompany();
  await signInAs(company, 'owner');
  await setLanguage('en');
  renderRouter({ _layout: () => <Stack />, index: DistributionSettings });
  fireEvent.changeText(await screen.findByDisplayValue('300'), '1,234');
  await act(async () => void fireEvent.press(screen.getByText('Save')));
  expect(company.tables.consignmentSettings[0].pay_approval_min).toBe('300');
  screen.unmount();
  await setLanguage('az');
});
