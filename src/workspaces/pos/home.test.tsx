import { act, screen, waitFor } from '@testing-library/react-native';
import { startAs } from 'demo/user';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import PosHome from '@/app/(app)/pos/index';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n } from '@/i18n/i18n';
import { doOpenShift } from './shiftStore';

beforeAll(() => initI18n());

test('the till knows when a shift opened offline is sent, and what each sale brings into the drawer', async () => {
  const { tables, faults } = await startAs('manager');
  const network = (online: boolean) => act(async () => useSyncStore.getState().patch({ online }));
  await network(false);
  faults.next({ kind: 'dead', match: '/', times: 2 });
  await doOpenShift({ location_id: tables.locations[1].id, opening_float: 100, opening_source: 'safe' });
  const pages = { _layout: () => <Stack />, 'pos/index': PosHome, 'pos/done': () => <Text>Satıldı</Text> };
  renderRouter(pages, { initialUrl: '/pos' });
  await screen.findByText('Serverə göndərilməyib');
  faults.clear();
  await network(true);
  await act(() => drainOutbox());
  await waitFor(() => expect(screen.queryByText('Serverə göndərilməyib')).toBeNull());

  await act(async () => router.push('/pos/done'));
  const [shift] = tables.shifts;
  tables.sales.unshift({ id: 'sale', shift_id: shift.id, lines: [], tenders: [{ type: 'cash', amount: 5 }] });
  await act(async () => router.back());
  await screen.findByText('Kassada 105,00 ₼');
});
