import { fireEvent, render, screen } from '@testing-library/react-native';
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
