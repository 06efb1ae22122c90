import { screen } from '@testing-library/react-native';
import { uuid } from 'demo/kit';
import { appOf, press, startAs } from 'demo/user';
import { Text } from 'react-native';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import FloorLiveScreen from '@/app/(app)/manufacturing/shopfloor/live';
import { initI18n } from '@/i18n/i18n';
import { minutesText } from './floorLive';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/shopfloor/live': FloorLiveScreen,
    'manufacturing/production/[id]': () => <Text>Sifariş açıldı</Text>,
  },
  '/manufacturing',
);

test.each([
  [59.4, '59 dəq'],
  ['59.6', '1 st 0 dəq'],
  [135, '2 st 15 dəq'],
])('%s minutes read %s', (minutes, text) => expect(minutesText(minutes)).toBe(text));

test('the board names why a job stands still, and leads to the goods that wait to be received', async () => {
  const { tables } = await startAs('owner');
  const stop = tables.floorLogs.find((log) => log.kind === 'downtime' && log.ended_at === null);
  open('/shopfloor/live');
  expect(await screen.findByText('Material yoxdur')).toBeTruthy();
  expect(screen.queryByText('Səbəb göstərilməyib')).toBeNull();
  expect(screen.getByText(/^Qəbul ediləcək: 8 /)).toBeTruthy();
  expect(stop?.downtime_reason_id).toBe(uuid('downtime reason no_material'));
  await press('Qəbul et');
  expect(await screen.findByText('Sifariş açıldı')).toBeTruthy();
});
