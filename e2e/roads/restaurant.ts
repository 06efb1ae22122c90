import type { Page } from 'playwright-core';
import { fault, loseAnswer, type Road } from '../road';

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).filter({ visible: true }).last().click();
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first().waitFor();

/** Two waiters serve one table, in a dead spot now and then; the guests pay in parts. */
const evening: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'waiter', lang: 'en' });
  const { page: head } = await open({ as: 'head-waiter', lang: 'en' });
  await Promise.all([page.goto(`${base}/restaurant/pos`), head.goto(`${base}/restaurant/pos`)]);
  await shown(head, 'T06');

  await press(page, /^Table T06/);
  await press(page, 'Add dishes');
  await page.getByLabel('Search dishes').fill('lülə');
  await loseAnswer(page, '/lines');
  await press(page, /^Quzu lülə kabab/);
  await shown(page, 'Added: Quzu lülə kabab');
  await press(page, /^Back to order · 1 ·/);
  await press(page, 'Send to kitchen');
  await shown(page, 'Sent');

  await press(head, /^Table T06/); // free when her board was read
  await shown(head, '1 × Quzu lülə kabab');
  await press(head, 'Add dishes');
  await press(head, /^Çoban salatı/);
  await press(head, /^Back to order · 2 ·/);
  await press(page, /^Pay · 13\.20/);
  await shown(page, /^19\.80/); // with her salad
  await page.getByText('Card', { exact: true }).click();
  await page.getByLabel('Amount').fill('10');
  await page.getByLabel('Tip').fill('2');
  await press(page, 'Take payment');
  await shown(page, /Tip\s2\.00/);

  await press(head, /^Pay · 19\.80/); // her card knows nothing of the payment yet
  await shown(head, /^10\.00/);
  await fault(head, { kind: 'dead', match: 'POST /restaurant/pos/orders' });
  await press(head, 'Take payment');
  await shown(head, 'Not saved');
  await press(head, 'Take payment');
  await press(head, 'Close');
  await shown(head, 'Open orders');
  await head.getByRole('button', { name: /^Table T06, Free/ }).waitFor();
};

const delivery: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'waiter', lang: 'en', width: 320, height: 569 });
  await page.goto(`${base}/restaurant/pos`);
  await press(page, /^Delivery$/);
  await page.getByLabel("Customer's name").fill('Ramin');
  await page.getByLabel('Address').fill('Nizami 48');
  await page.getByLabel('Delivery fee').fill('2.5');
  await press(page, 'Open order');
  await press(page, 'Add dishes');
  await page.getByLabel('Search dishes').fill('pizza pen');
  await press(page, /^Pizza pendirli/);
  await press(page, 'Add');
  await press(page, /^Back to order · 1 · 15\.50/);
  await press(page, 'Send to kitchen');
  await shown(page, 'Sent');
  await page.getByText('Orders', { exact: true }).filter({ visible: true }).first().click(); // back to the board
  await shown(page, 'Open orders');
};

export default {
  'two waiters serve a table whose guests pay in parts': evening,
  'a pizza is ordered by telephone': delivery,
};
