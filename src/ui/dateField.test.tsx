import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { initI18n } from '@/i18n/i18n';
import { DateField } from './dateField';
import { businessToday } from './days';
import { fmtDate } from './format';

beforeAll(() => initI18n());

function show(start: string, props: { withTime?: boolean; clearable?: boolean; disabled?: boolean } = {}) {
  const reported = jest.fn();
  function Form() {
    const [value, setValue] = useState(start);
    const change = (next: string) => {
      reported(next);
      setValue(next);
    };
    return <DateField label="Görüş" value={value} onChange={change} {...props} />;
  }
  render(<Form />);
  return reported;
}

test.each([
  ['7:05', '2026-05-17T07:05', '07:05'],
  ['0705', '2026-05-17T07:05', '07:05'],
  ['09:30x', '2026-05-17T09:30', '09:30'],
  ['24:00', null, '24:00'],
  ['12:60', null, '12:60'],
  ['12:6', null, '12:6'],
])('typing the time %s reports %s', (typed, value, shown) => {
  const reported = show('2026-05-17T10:00', { withTime: true });
  fireEvent.changeText(screen.getByPlaceholderText('00:00'), typed);
  expect(reported.mock.calls).toEqual(value ? [[value]] : []);
  expect(screen.getByPlaceholderText('00:00').props.value).toBe(shown);
});

test('a day picked while the time is unfinished begins at midnight', () => {
  const reported = show('2026-05-17T10:00', { withTime: true });
  fireEvent.changeText(screen.getByPlaceholderText('00:00'), '12:6');
  fireEvent.press(screen.getByLabelText(/Görüş: 17.05.2026/));
  fireEvent.press(screen.getByLabelText('20.05.2026'));
  expect(reported).toHaveBeenLastCalledWith('2026-05-20T00:00');
  expect(screen.queryByLabelText('2026-05-20')).toBeNull();
});

test('without a day the calendar opens on this month', () => {
  show('');
  fireEvent.press(screen.getByLabelText(/Görüş/));
  expect(screen.getByLabelText(fmtDate(businessToday()))).toBeTruthy();
});

test('clearing takes the day and the time away', () => {
  const reported = show('2026-05-17T10:00', { withTime: true, clearable: true });
  fireEvent.press(screen.getByLabelText('Təmizlə'));
  expect(reported).toHaveBeenLastCalledWith('');
  expect(screen.getByPlaceholderText('00:00').props.value).toBe('');
  expect(screen.queryByLabelText('Təmizlə')).toBeNull();
});

test('a disabled field neither opens nor clears', () => {
  show('2026-05-17', { clearable: true, disabled: true });
  fireEvent.press(screen.getByLabelText(/Görüş/));
  expect(screen.queryByLabelText('2026-05-20')).toBeNull();
  expect(screen.queryByLabelText('Təmizlə')).toBeNull();
});
