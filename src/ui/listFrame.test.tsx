import { act, fireEvent, screen, within } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { useState } from 'react';
import { FlatList, Text } from 'react-native';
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

test('an error above a list stays in view, however far down a button was pressed', () => {
  const row = (name: string) => <Text>{name}</Text>;
  renderRouter({ index: () => <ListFrame items={['Çay']} keyOf={String} row={row} error="Xəta" errorAbove /> });
  const list = within(screen.UNSAFE_getByType(FlatList));
  expect(list.getByText('Çay')).toBeTruthy();
  expect(screen.getByText('Xəta')).toBeTruthy();
  expect(list.queryByText('Xəta')).toBeNull();
});

test('a list that gets shorter and longer at each key keeps its rows, which hold state of their own', () => {
  const all = Array.from({ length: 500 }, (_, i) => `${i * 7}`);
  const row = (name: string) => {
    const [first] = useState(name);
    return <Text>{`${name} ${first}`}</Text>;
  };
  let type = (_: string) => {};
  function List() {
    const [typed, setTyped] = useState('');
    type = setTyped;
    return <ListFrame items={all.filter((name) => name.includes(typed))} keyOf={String} row={row} />;
  }
  renderRouter({ index: List });
  for (const typed of ['3', '34', '343', '34', '9', '', '3493', '1', 'x', '']) {
    act(() => type(typed));
    const first = all.find((name) => name.includes(typed));
    if (first) expect(screen.getByText(`${first} ${first}`)).toBeTruthy();
    else expect(screen.queryAllByText(/\d/)).toEqual([]);
  }
});
