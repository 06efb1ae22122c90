import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { renderRouter } from 'expo-router/testing-library';
import { api } from '@/core/api';
import { fetchProducts, replaceProducts } from '@/core/catalog';
import { countUnsynced, enqueueJob } from '@/core/outbox';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { LeftByOthers } from './leftWork';

test('what a colleague has left can be read by all, and discarded by who looks after the users', async () => {
  await initI18n();
  const company = startCompany({ products: 3 });
  await signInAs(company, 'cashier');
  await settleScope();
  await api('/mobile/home'); // tells the phone her name
  const products = await fetchProducts();
  await replaceProducts(products);
  const lines = [{ product_id: products[0].id, qty: 2, unit_price: 3.1 }];
  await enqueueJob('sale', 'create_sale', { id: 'sale', grand_total: 6.2, lines, tenders: [] });

  const open = async () => {
    renderRouter({ index: () => <LeftByOthers /> });
    fireEvent.press(await screen.findByText(/^Nigar İsmayılova bu telefonda/));
    await screen.findByText('Satış · 6,20\u00a0₼');
    await screen.findByText(`${products[0].name_az}: 2 × 3,10 ₼`);
  };
  await signInAs(company, 'agent');
  await open();
  expect(screen.queryByText('Telefondan sil')).toBeNull();
  screen.unmount();

  await signInAs(company, 'admin');
  await open();
  fireEvent.press(screen.getByText('Telefondan sil'));
  await waitFor(() => pressAlert('Telefondan sil'));
  await waitFor(() => expect(screen.queryByText(/Nigar/)).toBeNull());
  await signInAs(company, 'cashier');
  expect(await countUnsynced()).toBe(0);
});
