import type { Page } from 'playwright-core';
import { equal, type Road, saved } from '../road';

const MILK = '4761000014423'; // 1.19 each

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

async function scan(page: Page, code: string) {
  const box = page.getByPlaceholder('Scan or type a barcode');
  await box.fill(code);
  await box.press('Enter');
}

async function payCash(page: Page, keys: string) {
  await press(page, 'View basket');
  await press(page, /^Pay/);
  for (const key of keys) await page.getByRole('button', { name: key, exact: true }).click();
  await press(page, 'Complete the sale');
  await page.getByText('Sale recorded').waitFor();
}

/** Sales with and without a network, a held one among them, and a drawer that agrees in the end. */
const aDay: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'cashier', lang: 'en' });
  await page.goto(`${base}/pos`);
  await page.getByText('Choose a location').click();
  await page.getByText('Nərimanov mağazası').last().click();
  await page.getByLabel('Opening float').fill('100');
  await press(page, 'Open shift');
  await page.getByText('Shift is open').waitFor();
  await page.getByText('Quick items').waitFor(); // the catalogue is on the phone

  await scan(page, MILK);
  await scan(page, '000');
  await page.getByText('No product has the code 000').waitFor();
  await press(page, 'View basket');
  await press(page, 'Hold');
  await press(page, 'OK');
  await press(page, /^Held: 1/);
  await press(page, /H-0001/);
  await press(page, /^\+ P/);
  await page.getByRole('button', { name: 'Pay · 2.38 ₼' }).waitFor();
  await page.goBack();
  await payCash(page, '5');
  await page.getByText('Sent to the server').waitFor();
  await page.getByText('2.62 ₼').waitFor();
  await press(page, 'New sale');

  await saved(page);
  await context.setOffline(true);
  await scan(page, MILK);
  await payCash(page, '2');
  await page.getByText('Saved on this phone').waitFor();
  await press(page, 'New sale');
  await context.setOffline(false);

  await press(page, 'Close shift');
  await page.getByLabel('Counted cash').fill('103.57');
  await press(page, 'Close shift');
  await page.getByText('Shift closed').waitFor();
  const [report] = await Promise.all([page.waitForEvent('download'), press(page, 'Z report')]);
  equal(/^z-report-\w{8}\.pdf$/.test(report.suggestedFilename()), true, 'the report of the shift');

  const { page: office } = await open({ as: 'manager', lang: 'en' });
  await office.goto(`${base}/pos/shifts`);
  await office.getByText('Nigar İsmayılova').first().click();
  await office.getByText('Shift', { exact: true }).first().waitFor();
  await office.getByText('103.57 ₼').first().waitFor();
};

export default { 'a day at the till agrees to the cent, also without a network': aDay };
