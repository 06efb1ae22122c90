import type { Road } from '../road';

const ownPrices: Road = async ({ base, open }) => {
  const honey = 'Dağ çiçək balı «Abşeron» 1 kq';
  const customer = 'M-1014'; // «Mərcan» Market
  const { page } = await open({ as: 'clerk', lang: 'en' });
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();
  await page.goto(`${base}/manage/customers`);
  await press('Price lists');
  await page.getByLabel('Name of the new list').fill('Hotels');
  await press('Add');
  await page.getByPlaceholder('Name or barcode').fill(honey);
  await page.getByLabel(honey).fill('7,5');
  await press('Save prices (1)');
  await page.getByRole('tab', { name: 'Products (1)' }).waitFor();

  await page.getByRole('tab', { name: /^Customers/ }).click();
  await page.getByPlaceholder('Find a customer to add').fill(customer);
  await press(/^(Add|Move here)$/);
  await page.getByText('Already on this list').waitFor();

  await page.goto(`${base}/manage/customers/list`);
  await page.getByPlaceholder(/^Name, phone/).fill(customer);
  await press(/«Mərcan» Market/);
  await page.getByText('Price list: Hotels').waitFor(); // what still loads moves the rows
  await press('Customer prices');
  await page.getByText('Hotels', { exact: true }).last().waitFor();
  await page.getByPlaceholder('Search by name or code').fill(honey);
  await page.getByText('7.50 ₼', { exact: true }).waitFor();
};

export default { 'a product gets a price for one customer': ownPrices };
