import { fireEvent, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { initI18n } from '@/i18n/i18n';
import { ListFrame } from './listFrame';

beforeAll(() => initI18n());

const again = jest.fn();

test.each([
  ['still loading', { items: null }, [], ['Boş', 'Yenidən cəhd et']],
  ['empty', { items: [] }, ['Boş'], ['Yenidən cəhd et']],
  ['not loaded', { items: null, error: 'Xəta' }, ['Xəta', 'Yenidən cəhd et'], ['Boş']],
  ['not loaded, with errors above', { items: null, error: 'Xəta', errorAbove: true }, ['Yenidən cəhd et'], ['Boş']],
  ['not loaded again', { items: ['Çay'], error: 'Xəta' }, ['Xəta', 'Yenidən cəhd et'], ['Çay']],
  [
    'not loaded again, with errors above',
    { items: ['Çay'], error: 'Xəta', errorAbove: true },
    ['Çay', 'Xəta'],
    ['Boş'],
  ],
])('a list that is %s', (_, state, there, missing) => {
  const row = (name: string) => <Text>{name}</Text>;
  renderRouter({ index: () => <ListFrame {...state} keyOf={String} row={row} empty="Boş" onRefresh={again} /> });
  for (const text of there) expect(screen.getByText(text)).toBeTruthy();
  for (const text of missing) expect(screen.queryByText(text)).toBeNull();
  const retry = screen.queryByText('Yenidən cəhd et');
  if (retry) fireEvent.press(retry);
  expect(again).toHaveBeenCalledTimes(retry ? 1 : 0);
  again.mockClear();
});
