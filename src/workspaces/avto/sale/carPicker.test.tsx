import { screen } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs } from 'demo/user';
import { useState } from 'react';
import { Text } from 'react-native';
import { initI18n } from '@/i18n/i18n';
import type { AvtoCar } from '../vehicles';
import { SaleCarPicker } from './carPicker';

beforeAll(() => initI18n());

test('a car named by its id is handed over whole, a press on it takes it back, and a failed list is not an empty one', async () => {
  const company = await startAs('car-seller');
  const car: Row = company.tables.avtoCars.filter(({ stage }) => stage === 'for_sale').at(-1)!;
  Object.assign(car, { model: 'Seçilən', list_price: '12345.00' });
  function Form() {
    const [id, setId] = useState<string | null>(car.id);
    const [chosen, setChosen] = useState<AvtoCar | null>(null);
    const change = (next: AvtoCar | null) => {
      setId(next?.id ?? null);
      setChosen(next);
    };
    return (
      <>
        <SaleCarPicker value={id} onChange={change} />
        <Text>Qiymət: {chosen ? Number(chosen.list_price) : 'yoxdur'}</Text>
      </>
    );
  }
  company.faults.next({ kind: 'status', match: 'GET /avto/vehicles', message: 'Server məşğuldur' });
  appOf({ index: Form })('/');
  expect(await screen.findByText('Server məşğuldur')).toBeTruthy();
  await pressButton('Yenidən cəhd et');
  expect(await screen.findByText('Qiymət: 12345')).toBeTruthy();
  await press(`${car.make} Seçilən ${car.year}`);
  expect(await screen.findByText('Qiymət: yoxdur')).toBeTruthy();
});
