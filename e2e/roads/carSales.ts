import type { Page } from 'playwright-core';
import { equal, loseAnswer, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
const fill = (page: Page, field: string | RegExp, text: string) =>
  page.getByLabel(field, { exact: true }).last().fill(text);

const sale: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'car-seller', lang: 'en' });
  await page.goto(`${base}/avto/sales`);
  await press(page, 'New lead');
  await fill(page, 'Phone', '050 999 88 77');
  await page
    .getByRole('radio', { name: /Tufan T5/ })
    .first()
    .click();
  await loseAnswer(page, '/avto/leads');
  await press(page, 'New lead');
  await page.getByText('What was said').waitFor();
  const lead = page.url();

  await press(page, 'Open a sale');
  await page.getByText(/^Lowest price: /).waitFor();
  await fill(page, /^Sale price/, '5000');
  await fill(page, 'Explanation for the owner', 'Pays in cash today');
  await press(page, 'Open a sale');
  await page.getByText(/waiting for the owner$/).waitFor();
  const card = page.url();
  equal(await page.getByRole('button', { name: 'Hand over the car' }).isDisabled(), true, 'nothing leaves before');

  const owner = (await open({ as: 'car-approver', lang: 'en' })).page;
  await owner.goto(card);
  await press(owner, 'Approve');
  await owner.getByText(/waiting for the owner$/).waitFor({ state: 'detached' });

  await page.reload();
  await fill(page, 'Deposit, AZN', '500');
  await press(page, 'Take the deposit');
  await page.getByRole('radio', { name: 'Card' }).last().click();
  await press(page, 'Fill in the balance: 4,500.00');
  await loseAnswer(page, '/payments');
  await press(page, 'Add a payment');
  await page.getByText('Add a payment').first().waitFor({ state: 'detached' });
  await press(page, 'Hand over the car');
  await page.getByText(/^✓ Handed over/).waitFor();
  equal(await page.getByText('4,500.00 ₼').count(), 1, 'payments of the rest');
  await page.goto(lead);
  await page.getByText('Sold', { exact: true }).waitFor();
};

export default { 'a car goes from a call to its buyer, at a price that the owner approves': sale };
