import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { Refusal, type Row, uuid } from 'demo/kit';
import { appOf, press, pressButton, scrollToEnd, startAs, type } from 'demo/user';
import { router } from 'expo-router';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import BomScreen from '@/app/(app)/manufacturing/boms/[id]';
import EcoScreen from '@/app/(app)/manufacturing/eco/[id]';
import MfgReportsScreen from '@/app/(app)/manufacturing/reports';
import RoutingScreen from '@/app/(app)/manufacturing/routings/[id]';
import { initI18n } from '@/i18n/i18n';
import { money } from '@/ui/format';
import { fetchBomTree } from './boms';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/boms/[id]': BomScreen,
    'manufacturing/eco/[id]': EcoScreen,
    'manufacturing/routings/[id]': RoutingScreen,
    'manufacturing/reports': MfgReportsScreen,
  },
  '/manufacturing',
);
const find = ({ tables }: Company, table: string, name: string) =>
  tables[table].find(({ id }) => id === uuid(name)) as Row;

test('approving a recipe saves what was typed first; after a failure only the step that is missing is sent', async () => {
  const bun = find(await startAs('production-head'), 'boms', 'bom 5');
  let status = 'draft';
  let tries = 0;
  Object.defineProperty(bun, 'status', {
    enumerable: true,
    get: () => status,
    set: (next) => {
      if (next === 'active' && ++tries === 1) throw new Refusal(500, 'Server məşğuldur');
      status = next;
    },
  });
  open(`/boms/${bun.id}`);
  await type('Miqdar', '7,2', 0);
  await press('Komponent əlavə et'); // and forgotten
  await press('Təsdiqlə və aktiv et');
  expect(await screen.findByText('Server məşğuldur')).toBeTruthy();
  expect(bun).toMatchObject({ status: 'approved', lines: [{ qty: '7.2' }, { unit_cost: '6' }] });
  await press('Aktiv et');
  await waitFor(() => expect(status).toBe('active'));
  expect(await screen.findByText(/^Bu resept kilidlidir/)).toBeTruthy();
  const { total_cost } = await fetchBomTree(bun.id);
  await waitFor(() => expect(screen.getAllByText(money(total_cost)).length).toBeGreaterThan(0));
});

test('a recipe keeps what was typed while its routing is looked at, and shows what a colleague has changed besides', async () => {
  const bun = find(await startAs('production-head'), 'boms', 'bom 5');
  open(`/boms/${bun.id}`);
  await type('Miqdar', '7,2', 0);
  await press('Bu resept üçün marşrut');
  expect(await screen.findByDisplayValue('Əsas marşrut')).toBeTruthy();
  bun.name = 'Südlü bulka';
  bun.lines[1].qty = '3';
  await act(async () => router.back());
  expect(await screen.findByDisplayValue('Südlü bulka')).toBeTruthy();
  expect(screen.getByDisplayValue('7,2')).toBeTruthy();
  await press('Yadda saxla');
  await screen.findByText('Yadda saxlandı');
  expect(bun.lines).toMatchObject([{ qty: '7.2' }, { qty: '3' }]);
});

test('the owner approves a change of his own only with a reason', async () => {
  const company = await startAs('owner');
  const eco = find(company, 'ecos', 'eco 1');
  eco.created_by = company.people.find(({ key }) => key === 'owner')?.id;
  open(`/eco/${eco.id}`);
  await press('Təsdiqlə');
  const button = await screen.findByRole('button', { name: 'Qaydanı keçib təsdiqlə' });
  expect(button.props.accessibilityState.disabled).toBe(true);
  await type('Səbəbi yazın', ' Müdir məzuniyyətdədir ');
  await pressButton('Qaydanı keçib təsdiqlə');
  expect(await screen.findByText(/qərarı ilə keçilib: Müdir məzuniyyətdədir$/)).toBeTruthy();
  expect(eco.status).toBe('applied');
});

test('the report of the shop floor keeps the last period while a date is no date; without dates it is of all time', async () => {
  await startAs('production-head');
  const asked: string[] = [];
  const real = global.fetch;
  jest.spyOn(global, 'fetch').mockImplementation((url, init) => {
    if (String(url).includes('floor-reports')) asked.push(String(url).split('floor-reports')[1]);
    return real(url, init);
  });
  open('/reports');
  await scrollToEnd();
  await type('Son', '31.04.2026');
  expect(await screen.findByText(/^Tarixi gün\.ay\.il/)).toBeTruthy();
  expect(screen.getByText('OEE')).toBeTruthy();
  await type('Son', '');
  await type('Başlanğıc', '');
  await waitFor(() => expect(asked.at(-1)).toBe(''));
  expect(asked.join()).not.toContain('2026-04');
});
