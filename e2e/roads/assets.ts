import { equal, type Road, saved } from '../road';

/** Labels are read where no network reaches, and the phone is put away before it is back. */
const inACellar: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'asset-keeper', lang: 'en' });
  await page.goto(`${base}/manage/finance/fixed-assets`);
  await page.getByText(/^Mərkəzi anbar/).click();
  const uncounted = page.getByRole('checkbox', { checked: false });
  await uncounted.first().waitFor();
  const [, found, all] = /(\d+) of (\d+)/.exec(await page.getByText(/^Found: \d/).innerText()) ?? [];
  const codes = (await uncounted.allInnerTexts()).slice(0, 3).map((text) => /ƏV-\d+/.exec(text)?.[0] ?? '');
  equal(codes.length, 3, 'assets not counted yet');
  await saved(page);
  await context.route('**/api/**', (route) => route.abort());

  const field = page.getByLabel('Type the code');
  for (const code of [...codes, codes[0]]) {
    await field.fill(code);
    await field.press('Enter');
  }
  await page.getByText(`${codes[0]} is already waiting to be sent.`).waitFor();
  await saved(page);
  await page.reload();
  await page.getByText('3 waiting to be sent').waitFor();
  await page.getByText(`Found: ${found} of ${all}`).waitFor();

  await context.unroute('**/api/**');
  await page.getByRole('button', { name: 'Send now' }).click();
  await page.getByText(`Found: ${Number(found) + 3} of ${all}`).waitFor();
  await page.getByRole('button', { name: 'Close the count' }).click();
  await page.waitForTimeout(1000); // a double tap would not count
  await page.getByRole('button', { name: `Close, not found yet: ${Number(all) - Number(found) - 3}` }).click();
  await page.getByText("The count is closed and can't be changed.").waitFor();
};

/** Bought and put into use last month, improved, depreciated, and sold for more than the accountant may decide alone. */
const wholeLife: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'asset-accountant', lang: 'en' });
  const go = (to: string) => page.goto(`${base}/manage/finance/fixed-assets${to}`);
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click();
  const type = (field: string | RegExp, text: string) => page.getByRole('textbox', { name: field }).fill(text);
  const choose = async (field: RegExp, option: string | RegExp) => {
    await press(field);
    await page.getByRole('dialog').getByText(option).click();
  };
  const lastMonth = async (field: RegExp) => {
    await press(field);
    await press('Previous month');
    await press(/^05\./);
  };

  await go('/asset-form');
  await type('Name', 'Oven line');
  await choose(/^Category/, /^AV/);
  await lastMonth(/^Acquisition date/);
  await type('Cost', '12000.55');
  await choose(/^Offset account/, /^1090 /);
  await press('Save');
  await press('Put into use');
  await lastMonth(/^Date put into use/);
  await press('Put into use and post');
  await press('Modernise');
  await type('Amount added', '599.45');
  await press('Post');
  await page.waitForURL(/\/asset\//);
  const card = page.url();

  for (const _ of ['last month', 'this month']) {
    await go('/run');
    await press('Post the entry');
    await page.getByRole('alertdialog').getByRole('button', { name: 'Post the entry' }).click();
    await page.getByText(/^Entry posted/).waitFor();
  }
  await go('/run');
  const [year, month] = new Date(Date.now() - 365 * 86_400_000).toISOString().split('-');
  await choose(/^Month/, `${month}.${year}`); // far down in the list
  await page.getByText('Posted', { exact: true }).waitFor();

  await page.goto(card);
  await page.getByText('Net book value today').waitFor();
  const text = await page.locator('body').innerText();
  const [worn, left] = ['Accumulated depreciation', 'Net book value today'].map((name) =>
    Math.round(100 * Number(new RegExp(`${name}\\n([\\d,.]+)`).exec(text)?.[1].replace(/,/g, ''))),
  );
  equal([worn > 0, worn + left], [true, 1260000], 'what the asset has lost, and with what is left');

  await press('Sell or write off');
  await type('Sale amount, VAT included', '11800');
  await page.getByText('Cash desk').click();
  await press('Send for approval');
  await page.getByText("It awaits the owner's approval.").waitFor();
  const { page: owner } = await open({ as: 'owner', lang: 'en' });
  await owner.goto(page.url());
  await owner.getByRole('button', { name: 'Approve' }).click();
  await owner.getByRole('alertdialog').getByRole('button', { name: 'Approve' }).click();
  await owner.getByText('Disposal entry').waitFor();

  await page.goto(card);
  await page.getByText('Sold', { exact: true }).waitFor();
  await go('/hub');
  await page.getByText(/^Cards without opening values/).waitFor();
  equal(await page.getByText('The register disagrees').count(), 0, 'differences from the ledger');
};

export default {
  'an asset is bought, used up and sold, and the register agrees with the ledger': wholeLife,
  'what is scanned in a cellar outlives the app, and the count is closed with it': inACellar,
};
