import type { Page } from 'playwright-core';
import { PEOPLE } from '../../demo/people';
import { MANAGER_PIN, RETURN_PASSCODE } from '../../demo/pos/till';
import { equal, type Road, saved } from '../road';

const MILK = '4761000014423'; // 1.19 each

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

/** As a scanner does: it types wherever the focus is. */
async function scan(page: Page, code: string) {
  await page.waitForFunction(() => document.activeElement?.tagName === 'INPUT');
  await page.keyboard.type(code);
  await page.keyboard.press('Enter');
}

async function type(page: Page, keys: string) {
  for (const key of keys) await page.getByRole('button', { name: key, exact: true }).click();
}

async function openShift(page: Page) {
  await page.getByText('Choose a location').click();
  await page.getByText('Nərimanov mağazası').last().click();
  await page.getByLabel('Opening float').fill('100');
  await press(page, 'Open shift');
  await page.getByText('Shift is open').waitFor();
  await page.getByText('Quick items').waitFor(); // the catalogue is on the phone
}

async function payCash(page: Page, keys: string) {
  await press(page, 'View basket');
  await press(page, /^Pay/);
  await type(page, keys);
  await press(page, 'Complete the sale');
  await page.getByText('Sale recorded').waitFor();
}

/** Sales with and without a network, a held one among them, and a drawer that agrees in the end. */
const aDay: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'cashier', lang: 'en' });
  await page.goto(`${base}/pos`);
  await openShift(page);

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

async function approve(page: Page) {
  const manager = PEOPLE.find(({ key }) => key === 'manager');
  await page.getByLabel("Manager's phone").fill(manager?.phone ?? '');
  await page.getByLabel('PIN').fill(MANAGER_PIN);
  await press(page, 'Approve');
}

/** Change put into the drawer, two sales, and the dearer one taken back: a manager has to agree twice. */
async function dayWithReturn(page: Page, offline?: (on: boolean) => Promise<void>) {
  await openShift(page);
  await press(page, 'Cash in/out');
  await page.getByLabel('Amount').fill('20');
  await press(page, 'Save');
  await approve(page);
  await page.getByText('Recorded').waitFor();
  await press(page, 'OK');

  await press(page, /Dağ çiçək balı/); // 12.83
  await payCash(page, '20');
  const receipt = await page.getByText('Receipt no.').innerText();
  await press(page, 'New sale');
  await saved(page);
  await offline?.(true);
  await scan(page, MILK);
  await payCash(page, '2');
  await press(page, 'New sale');
  await offline?.(false);

  await press(page, 'Return');
  await page.getByPlaceholder('Receipt number').fill(receipt.split(' ').at(-1) ?? '');
  await press(page, 'Find the sale');
  await press(page, 'Return everything');
  await press(page, 'Confirm with the passcode');
  await type(page, RETURN_PASSCODE);
  await press(page, 'Confirm with the passcode');
  await approve(page);
  await page.getByText('Refunded 12.83 ₼').waitFor();
  await press(page, 'OK');

  await press(page, 'Close shift');
  await page.getByLabel('Counted cash').fill('121.19');
  await press(page, 'Close shift');
  await page.getByText('Shift closed').waitFor();
  await press(page, 'Later');
}

const returned: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'cashier', lang: 'en' });
  const { page: office } = await open({ as: 'manager', lang: 'en' });
  const figures = async () => {
    await office.goto(`${base}/pos/shifts`);
    await office.getByText('Nigar İsmayılova').first().click();
    await office.getByText('Number of sales').waitFor();
    const shown = (await office.locator('body').innerText()).replace(/\s+/g, ' ');
    return shown.slice(shown.indexOf('Number of sales'));
  };
  await page.goto(`${base}/pos`);
  await dayWithReturn(page);
  const day = await figures();
  const wanted = ['Number of sales 2', 'Returns −12.83 ₼', 'Cash in 20.00 ₼', 'Difference 0.00 ₼'];
  equal(
    wanted.filter((figure) => !day.includes(figure)),
    [],
    `missing in "${day}"`,
  );
  await dayWithReturn(page, (on) => context.setOffline(on));
  equal(await figures(), day, 'the same day with the network cut in the middle');
};

export default {
  'a day at the till agrees to the cent, also without a network': aDay,
  'a manager approves a return, and the shift comes out the same with the network cut in the middle': returned,
};
