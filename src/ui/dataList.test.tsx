import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { ApiError } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { DataList } from './dataList';

beforeAll(() => initI18n());

type Row = { id: string; name: string };
const rows: Row[] = ['Şəki', 'Gəncə', 'Şəki bazar'].map((name, i) => ({ id: String(i), name }));

function show(load: () => Promise<Row[]>) {
  const List = () => (
    <DataList
      load={load}
      keyExtractor={(row) => row.id}
      renderItem={(row) => <Text>{row.name}</Text>}
      searchText={(row) => row.name}
      countLabel={(n) => `${n} müştəri`}
      add={{ label: 'Yeni müştəri', to: '/other' as never }}
    />
  );
  renderRouter({ _layout: () => <Stack />, index: List, other: () => <Text>other</Text> });
}

test('searches as the user types and counts what is left', async () => {
  show(async () => rows);
  expect(screen.queryByText('Yeni müştəri')).toBeNull();
  expect(await screen.findByText('3 müştəri')).toBeTruthy();
  const search = screen.getByPlaceholderText('Axtar');
  fireEvent.changeText(search, 'seki');
  expect(screen.getByText('2 müştəri')).toBeTruthy();
  expect(screen.queryByText('Gəncə')).toBeNull();
  fireEvent.changeText(search, 'Lənkəran');
  expect(screen.getByText('Hələ heç nə yoxdur')).toBeTruthy();
  fireEvent.changeText(search, '  ');
  expect(screen.getByText('Gəncə')).toBeTruthy();
});

test('a failed first load says why; a failed reload keeps the rows', async () => {
  const load = jest.fn<Promise<Row[]>, []>();
  load.mockRejectedValueOnce(new ApiError(403, 'İcazə yoxdur'));
  load.mockResolvedValueOnce(rows);
  load.mockRejectedValueOnce(new Error('offline'));
  show(load);
  expect(await screen.findByText('İcazə yoxdur')).toBeTruthy();
  fireEvent.press(screen.getByText('Yenidən cəhd et'));
  expect(await screen.findByText('Gəncə')).toBeTruthy();
  fireEvent.press(screen.getByText('Yeni müştəri'));
  await waitFor(() => expect(screen.getByText('other')).toBeTruthy());
  act(() => router.back());
  await waitFor(() => expect(load).toHaveBeenCalledTimes(3));
  expect(await screen.findByText('Gəncə')).toBeTruthy();
  expect(screen.queryByText('Məlumat yüklənmədi')).toBeNull();
});
