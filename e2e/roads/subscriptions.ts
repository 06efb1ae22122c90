import type { Page } from 'playwright-core';
import { equal, loseAnswer, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
const agree = (page: Page, name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();

const billing: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'subs-head', lang: 'en' });
  await page.goto(`${base}/subs/contracts/new`);
  await page.getByPlaceholder('Choose a customer').fill('araz');
  await page.getByRole('button', { name: /Araz Yolu.* Market/ }).click();
  await press(page, /^Add from the price plans/);
  await page.getByText(/^Həftəlik çatdırılma/).click();
  await page.getByLabel('Quantity').fill('3');
  await loseAnswer(page, '/subs/contracts');
  await press(page, 'Save');
  await page.getByText('Draft', { exact: true }).waitFor();
  const card = page.url();

  await loseAnswer(page, '/status');
  await press(page, 'Activate');
  await agree(page, 'Activate');
  await page.getByText('Active', { exact: true }).waitFor();
  await loseAnswer(page, '/billing/run');
  await press(page, 'Bill now');
  await agree(page, 'Bill now');
  await page.getByText('Invoices made: 1').waitFor();
  await page
    .getByText(/^AF-\d+/)
    .first()
    .waitFor();
  equal(await page.getByText(/^AF-\d+/).count(), 1, 'invoices of the contract');

  await page.goto(`${base}/subs/billing`);
  await press(page, 'Preview');
  await page.getByText('Invoices to be made: 3, 305.00 ₼').waitFor();
  await press(page, 'Make invoices');
  await agree(page, 'Make invoices');
  await page.getByText('Invoices made: 3').waitFor();
  await press(page, 'Make invoices');
  await agree(page, 'Make invoices');
  await page.getByText('Nothing is due').waitFor();
  await page.goto(card);
  await page.getByText('Invoice AF-').waitFor();
  equal(await page.getByText(/^AF-\d+/).count(), 1, 'invoices of the contract after the run');
};

export default { 'a contract is billed once for each period, whoever starts it': billing };
