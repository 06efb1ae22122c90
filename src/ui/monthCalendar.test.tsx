import { fireEvent, render, screen } from '@testing-library/react-native';
import { initI18n } from '@/i18n/i18n';
import { MonthCalendar, weeksOf } from './monthCalendar';

beforeAll(() => initI18n());
beforeEach(() => jest.useFakeTimers({ now: new Date(2026, 4, 17, 12) }));
afterEach(() => jest.useRealTimers());

test.each([
  ['2027-02', 4, 0], // a common February that begins on a Monday
  ['2026-02', 5, 6], // begins on a Sunday
  ['2026-06', 5, 0],
  ['2026-08', 6, 5],
  ['2024-02', 5, 3],
])('%s has %i weeks and %i blanks before its first day', (month, weeks, blanks) => {
  const cells = weeksOf(month).flat();
  expect(weeksOf(month)).toHaveLength(weeks);
  expect(cells.indexOf(`${month}-01`)).toBe(blanks);
  expect(cells.filter(Boolean)).toHaveLength(new Date(Date.UTC(+month.slice(0, 4), +month.slice(5), 0)).getUTCDate());
});

const show = (props: { after: string; until: string; value?: string }) => {
  const picked = jest.fn();
  render(<MonthCalendar {...props} onChange={picked} />);
  return picked;
};

test('only days after the lower and up to the upper bound can be picked', () => {
  const picked = show({ after: '2026-05-10', until: '2026-05-20', value: '2026-05-12' });
  for (const day of ['10', '11', '20', '21']) fireEvent.press(screen.getByLabelText(`${day}.05.2026`));
  expect(picked.mock.calls).toEqual([['2026-05-11'], ['2026-05-20']]);
  expect(screen.getByLabelText('12.05.2026')).toBeSelected();
});

test('without a value it opens on the month of the lower bound and reaches no month before it', () => {
  show({ after: '1999-12-31', until: '2100-12-31' });
  expect(screen.getByText('Dekabr 1999')).toBeTruthy();
  fireEvent.press(screen.getByLabelText('Əvvəlki ay'));
  expect(screen.getByText('Dekabr 1999')).toBeTruthy();
  fireEvent.press(screen.getByLabelText('Növbəti ay'));
  expect(screen.getByText('Yanvar 2000')).toBeTruthy();
  fireEvent.press(screen.getByText('Yanvar 2000'));
  expect(screen.getByText('May 2026')).toBeTruthy();
});

test('the next month can be reached while one of its days can be picked', () => {
  show({ after: '2026-01-01', until: '2026-06-01', value: '2026-05-31' });
  fireEvent.press(screen.getByLabelText('Növbəti ay'));
  fireEvent.press(screen.getByLabelText('Növbəti ay'));
  expect(screen.getByText('İyun 2026')).toBeTruthy();
});
