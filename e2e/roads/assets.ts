import { equal, type Road, saved } from '../road';

/** Labels are read where no network reaches, and the phone is put away before it is back. */
const inACellar: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'asset-keeper', lang: 'en' });
  await page.goto(`${base}/manage/finance/fixed-assets`);
  await page.getByText(/^Mərkəzi anbar/).click();
  await page.getByText('Found: 10 of 61').waitFor();
  const uncounted = page.getByRole('checkbox', { checked: false });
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
  await page.getByText('Found: 10 of 61').waitFor();

  await context.unroute('**/api/**');
  await page.getByRole('button', { name: 'Send now' }).click();
  await page.getByText('Found: 13 of 61').waitFor();
  await page.getByRole('button', { name: 'Close the count' }).click();
  await page.waitForTimeout(1000); // a double tap would not count
  await page.getByRole('button', { name: 'Close with 48 missing' }).click();
  await page.getByText("The count is closed and can't be changed.").waitFor();
};

export default { 'what is scanned in a cellar outlives the app, and the count is closed with it': inACellar };
