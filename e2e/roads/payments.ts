import { equal, type Road } from '../road';

const corrected: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'accountant', lang: 'en' });
  await page.goto(`${base}/manage/finance/receipts`);
  await page.getByRole('button', { name: 'New payment' }).click();
  await page.getByText('Choose a customer', { exact: true }).click();
  await page.getByPlaceholder('Name or phone').fill('Mərcan');
  await page.getByRole('button', { name: /^«Mərcan» Market/ }).click();
  await page.getByLabel('Amount, ₼').fill('73.40');
  await page.getByRole('button', { name: 'take 73.40' }).click();
  await page.getByText('OK', { exact: true }).click();

  await page.getByRole('button', { name: '73.40 ₼' }).click(); // the message that closes names the sum, too
  await page.getByRole('button', { name: 'Correct the payment' }).click();
  await page.getByLabel('Amount, ₼').fill('37.40');
  await page.getByLabel('Reason').fill('Two figures were swapped');
  await page.getByRole('button', { name: 'Save the correction' }).click();
  await page.getByText('37.40 ₼').waitFor();
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Receipt (PDF)' }).click(),
  ]);
  equal(/^OD-\d+\.pdf$/.test(file.suggestedFilename()), true, 'the receipt has its number');
};

export default { 'a payment is taken, corrected and printed': corrected };
