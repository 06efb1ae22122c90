import type { Page } from 'playwright-core';
import { equal, loseAnswer, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

/** This phone has no dialler, so the result of a call is asked for after a moment. */
const sale: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'seller', lang: 'en' });
  await page.goto(`${base}/crm/day`);
  await page.getByRole('button', { name: 'Call', exact: true }).first().click();
  await page.getByRole('radio', { name: 'Talked' }).click();
  await page.getByLabel('Outcome').fill('Wants an offer for three shops');
  await loseAnswer(page, '/crm/activities');
  await page.getByRole('button', { name: 'Save' }).dblclick();
  await page.getByText(/done today: Call 2/).waitFor();

  await press(page, /Xəzri Supermarket/);
  await press(page, 'New deal');
  await press(page, /^Add from the price plans/);
  await page.getByText(/^Həftəlik çatdırılma/).click();
  await page.getByLabel('Quantity').fill('3');
  await page.getByLabel('Discount on the deal').fill('12,5');
  await loseAnswer(page, '/crm/deals');
  await page.getByRole('button', { name: 'Save' }).dblclick();
  await page.getByText('118.13 ₼').first().waitFor(); // a month: 3 × 45.00 less 12.5 %

  await press(page, 'Make an offer');
  await page.getByText('Valid until').waitFor();
  await loseAnswer(page, '/offers');
  const [paper] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Make an offer' }).last().dblclick(),
  ]);
  const offer = paper.suggestedFilename().replace('.pdf', '');
  await press(page, 'Accept');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Accept' }).click();
  await page.getByRole('button', { name: new RegExp(`^${offer} · Accepted`) }).waitFor();

  await press(page, 'Change the stage');
  await page.getByRole('radio', { name: 'Qazanılıb' }).click();
  await loseAnswer(page, '/stage');
  await page.getByRole('button', { name: 'Move to: Qazanılıb' }).dblclick();
  await page.getByText(/^Won on /).waitFor();
  equal(await page.getByRole('button', { name: /^TK-\d+/ }).count(), 1, 'offers of the deal');
};

export default { 'a call leads to a deal, its offer and its end, each once though no answer comes': sale };
