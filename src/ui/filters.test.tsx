import { fireEvent, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { initI18n } from '@/i18n/i18n';
import { monthLabel, today } from './days';
import { DateRangeSheet, rangeLabel, SelectChip } from './filters';

beforeAll(() => initI18n());

test.each([
  ['', '', null],
  ['2026-05-01', '', '01.05.2026 – …'],
  ['', '2026-05-17', '… – 17.05.2026'],
  ['2026-05-01', '2026-05-17', '01.05.2026 – 17.05.2026'],
])('the range from %j to %j is called %j', (from, to, label) => {
  expect(rangeLabel(from, to)).toBe(label);
});

test('a range that ends before it begins cannot be applied, but cleared', () => {
  const applied = jest.fn();
  renderRouter({
    index: () => <DateRangeSheet visible from="2026-05-05" to="" onApply={applied} onClose={jest.fn()} />,
  });
  fireEvent.press(screen.getByLabelText('10.05.2026')); // the start; the end comes next
  expect(screen.getByText('May 2026')).toBeTruthy();
  fireEvent.press(screen.getByText('Başlanğıc: 10.05.2026'));
  fireEvent.press(screen.getByText('Tətbiq et'));
  expect(applied).toHaveBeenLastCalledWith('2026-05-10', '');
  fireEvent.press(screen.getByText('Sıfırla'));
  expect(applied).toHaveBeenLastCalledWith('', '');
});

test('with no day chosen the calendar opens on this month', () => {
  renderRouter({ index: () => <DateRangeSheet visible from="" to="" onApply={jest.fn()} onClose={jest.fn()} /> });
  expect(screen.getByText(monthLabel(today(), 'az'))).toBeTruthy();
});

test('an end before the start is refused', () => {
  const applied = jest.fn();
  renderRouter({
    index: () => <DateRangeSheet visible from="2026-05-10" to="2026-05-20" onApply={applied} onClose={jest.fn()} />,
  });
  fireEvent.press(screen.getByText('Son: 20.05.2026'));
  fireEvent.press(screen.getByLabelText('02.05.2026'));
  expect(screen.getByText('Başlanğıc tarixi son tarixdən sonra ola bilməz.')).toBeTruthy();
  fireEvent.press(screen.getByText('Tətbiq et'));
  expect(applied).not.toHaveBeenCalled();
});

test('a select chip names its choice and finds options by what they are called', () => {
  const chosen = jest.fn();
  const names = ['Bakı', 'Gəncə', 'Şəki', 'Lənkəran', 'Quba'];
  const options = [{ label: 'Hamısı' }, ...names.map((label) => ({ id: label, label, keywords: `${label} anbarı` }))];
  renderRouter({ index: () => <SelectChip title="Anbar" options={options} value="Quba" onChange={chosen} /> });
  fireEvent.press(screen.getByText('Anbar: Quba'));
  fireEvent.changeText(screen.getByPlaceholderText('Axtar'), 'seki anbari');
  expect(screen.queryByText('Hamısı')).toBeNull();
  fireEvent.press(screen.getByText('Şəki'));
  expect(chosen).toHaveBeenCalledWith('Şəki');
  expect(screen.queryByPlaceholderText('Axtar')).toBeNull();
});
