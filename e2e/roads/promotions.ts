import type { Page } from 'playwright-core';
import type { Road } from '../road';

const HONEY = /Dağ çiçək balı «Gülüstan» 450 q/;

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

/** One of it in the basket costs this much; then the basket is empty again. */
async function costs(till: Page, amount: string) {
  await press(till, HONEY);
  await press(till, 'View basket');
  await press(till, `Pay · ${amount}`);
  for (const key of ['2', '0']) await till.getByRole('button', { name: key, exact: true }).click();
  await press(till, 'Complete the sale');
  await till.getByText('Sale recorded').waitFor();
  await press(till, 'New sale');
}

/** What the office decides counts for the next sale: the start of a promotion, and its end. */
const fromOfficeToTill: Road = async ({ base, open }) => {
  const { page: till } = await open({ as: 'cashier', lang: 'en' });
  await till.goto(`${base}/pos`);
  await till.getByText('Choose a location').click();
  await till.getByText('Nərimanov mağazası').last().click();
  await till.getByText('100 ₼', { exact: true }).click();
  await press(till, 'Open shift');
  await till.getByText('Quick items').waitFor();
  await costs(till, '12.83 ₼');

  const { page: office } = await open({ as: 'manager', lang: 'en' });
  await office.goto(`${base}/manage/sales/promotions`);
  await press(office, 'New promotion');
  await office.getByLabel('Name', { exact: true }).fill('Honey day');
  await press(office, 'Add a product');
  await office.getByPlaceholder('Search').fill('gulustan 450');
  await press(office, HONEY);
  await office.getByLabel('Discount, %').fill('50');
  await press(office, 'Save');
  await office.getByRole('button', { name: /Honey day.*Running/s }).waitFor();
  await costs(till, '6.42 ₼');

  await press(office, /Honey day/);
  await press(office, 'Stop the promotion');
  await press(office, 'Stop the promotion');
  await office.getByRole('button', { name: /Honey day.*Stopped/s }).waitFor();
  await costs(till, '12.83 ₼');

  await press(office, /Promo Report/);
  await office.getByText(/Product\s· 50%\s· used 1 time/).waitFor();
};

export default {
  'a promotion of the office prices the next sale at the till, and no more once it is stopped': fromOfficeToTill,
};
