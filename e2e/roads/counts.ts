import type { Page } from 'playwright-core';
import { equal, type Road, saved } from '../road';

const PRODUCTS = 40;

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

/** As a scanner does: it types where the focus is and ends the line. */
async function scan(page: Page, codes: string[]) {
  await page.waitForFunction(() => document.activeElement?.tagName === 'INPUT');
  for (const code of codes) {
    await page.keyboard.insertText(code);
    await page.keyboard.press('Enter');
    await page.waitForFunction(() => (document.activeElement as HTMLInputElement).value === '');
  }
}

/** A cellar without a network, an old battery, and full shelves. */
const inADeadSpot: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'storekeeper', lang: 'en' });
  await page.goto(`${base}/manage`);
  await page.getByText(/^Catalogue updated: (just|\d)/).waitFor(); // it is on the phone
  await page.goto(`${base}/manage/inventory/count`);
  await press(page, 'New count');
  await press(page, 'Choose a location');
  await page
    .getByText(/^Mərkəzi anbar/)
    .last()
    .click();
  await page.getByLabel('Counted by').fill('Vaqif');
  await press(page, 'Start counting');
  await page.getByText('Nothing counted yet').waitFor();

  const codes: string[] = await page.evaluate(async (count) => {
    const headers = { Authorization: `Bearer ${localStorage.getItem('kesta_access_token')}` };
    const { items } = await (await fetch('/api/products?limit=2000', { headers })).json();
    return items
      .flatMap(({ barcode, active }: { barcode: string | null; active: boolean }) => (active && barcode) || [])
      .slice(0, count);
  }, PRODUCTS);
  equal(new Set(codes).size, PRODUCTS, 'barcodes');
  await saved(page);
  await context.route('**/api/**', (route) => route.abort());
  await scan(page, codes);
  await page.getByText(`${PRODUCTS} ITEMS · ${PRODUCTS} UNITS`).waitFor();
  await page.getByText('Not sent, kept on the phone').waitFor();
  await page.waitForTimeout(400);

  await page.reload();
  await page.getByText(`${PRODUCTS} ITEMS · ${PRODUCTS} UNITS`).waitFor();
  await scan(page, codes.slice(0, 1));
  await page.getByText(`${PRODUCTS} ITEMS · ${PRODUCTS + 1} UNITS`).waitFor();

  await context.unroute('**/api/**');
  await press(page, 'Save draft');
  await page.getByText('Draft saved').waitFor();
  await press(page, 'OK');
  await page.getByText('SY-1043').click();
  await page.getByText(`${PRODUCTS} ITEMS · ${PRODUCTS + 1} UNITS`).waitFor();
  await press(page, 'Post the count');
  await press(page, 'Post');
  await page.getByText('Count posted').waitFor();
  await press(page, 'OK');
  await page.getByRole('tab', { name: 'All' }).click();
  await page.getByText('Posted', { exact: true }).first().waitFor();
};

export default { 'what is counted in a dead spot outlives the app and puts the stock right': inADeadSpot };
