import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';
import { initI18n } from '@/i18n/i18n';
import { parseDmyTime, TypedDateField } from './typedDateField';

beforeAll(() => initI18n());

const local = (hours: number, minutes: number) => new Date(2026, 1, 1, hours, minutes).toISOString();
test.each([
  ['01.02.2026 9.05', local(9, 5)],
  ['1/2/2026  23:59', local(23, 59)],
  [' 01.02.2026 ', local(0, 0)],
  ['01.02.2026 24:00', null],
  ['01.02.2026 9:60', null],
  ['31.02.2026 09:00', null],
  ['01.02.2026T09:05', null],
  ['09:05', null],
])('the moment typed as "%s"', (typed, instant) => expect(parseDmyTime(typed)).toBe(instant));

test('a moment keeps its seconds until another one is typed', () => {
  const start = new Date(2026, 1, 1, 9, 5, 42).toISOString();
  const onChange = jest.fn();
  render(<TypedDateField withTime label="Başlanğıc" value={start} onChange={onChange} invalidText="?" />);
  const field = screen.getByLabelText('Başlanğıc');
  expect(field.props.value).toBe('01.02.2026 09:05');
  for (const typed of ['01.02.2026 09:0', '01.02.2026 09:05', '01.02.2026 09:06', '']) {
    fireEvent.changeText(field, typed);
  }
  expect(onChange.mock.calls.flat()).toEqual([null, start, local(9, 6), '']);
});

test('a value that comes from elsewhere shows; what is typed stays as it is', () => {
  const Form = () => {
    const [day, setDay] = useState<string | null>('2026-02-01');
    return (
      <>
        <TypedDateField label="Gün" value={day || '2026-03-01'} onChange={setDay} invalidText="?" />
        <Text onPress={() => setDay('2026-04-05')}>Mənimki</Text>
      </>
    );
  };
  render(<Form />);
  const shown = () => screen.getByLabelText('Gün').props.value;
  fireEvent.changeText(screen.getByLabelText('Gün'), '');
  expect(shown()).toBe('');
  fireEvent.changeText(screen.getByLabelText('Gün'), '7.2.26');
  expect(shown()).toBe('7.2.26');
  fireEvent.press(screen.getByText('Mənimki'));
  expect(shown()).toBe('05.04.2026');
});

test('a code that is scanned into a day leaves it as it was', () => {
  const onChange = jest.fn();
  render(<TypedDateField label="Gün" value="2026-02-01" onChange={onChange} invalidText="?" />);
  const field = () => screen.getByLabelText('Gün');
  for (const [i, key] of [...'4761000014423'].entries()) {
    fireEvent(field(), 'change', { timeStamp: 1000 + 4 * i });
    fireEvent.changeText(field(), field().props.value + key);
  }
  fireEvent(field(), 'submitEditing', { timeStamp: 1060 });
  expect([field().props.value, onChange.mock.lastCall]).toEqual(['01.02.2026', ['2026-02-01']]);
});
