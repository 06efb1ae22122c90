import type { Page } from 'playwright-core';
import type { Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

/** Opens the first period of a tax in the calendar and notes what the portal has answered. */
async function note(page: Page, tax: string, status: 'Filed' | 'Paid', receipt: string) {
  await page.getByRole('button', { name: tax }).first().click();
  await page.getByRole('radio', { name: status }).click();
  await page.getByLabel('Receipt number from the portal').fill(receipt);
}

/** What comes after a month was filed and locked is let in by the chief accountant alone, who has to say why. */
const quarter: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'accountant', lang: 'en' });
  await page.goto(`${base}/manage/finance/tax`);
  await page.getByRole('button', { name: /^VAT/ }).first().waitFor();
  const due = await page.getByRole('button', { name: /^VAT/ }).first().innerText();
  const payable = due.match(/[\d,.]+(?= ₼)/)?.[0] as string;

  await press(page, /Tax centre/);
  await press(page, 'VAT report');
  await page.getByText(`VAT: ${payable} ₼`).first().waitFor();
  const [form] = await Promise.all([page.waitForEvent('download'), press(page, /Declaration form/)]);
  const month = /^EDV_(\d{4}-\d\d)\.xlsx$/.exec(form.suggestedFilename())?.[1];

  await page.goto(`${base}/manage/finance/tax`);
  await note(page, 'VAT', 'Filed', 'V-101');
  await press(page, 'Lock the period');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Lock the period' }).click();
  await page.getByText('Only the chief accountant can unlock it.').waitFor();
  await press(page, 'Save');
  await note(page, 'VAT', 'Paid', 'V-102');
  await page.getByLabel('Amount paid').fill(payable.replace(',', ''));
  await press(page, 'Save');
  await page.getByText(/V-102$/).waitFor(); // among what is done
  await note(page, 'Withholding and other taxes', 'Paid', 'V-103');
  await press(page, 'Save');
  await page.getByText(/V-103$/).waitFor();

  // A vendor's e-invoice has come late.
  await page.goto(`${base}/manage/finance/tax/vat?period=${month}`);
  await page.getByText(/^Purchases without an e-invoice: 3/).click();
  await page.getByRole('button', { name: /^AS-/ }).first().click();
  await page.getByLabel('E-invoice number').fill('EQ-LATE');
  await press(page, 'Save');
  await page.getByText('The VAT period is locked.').waitFor();

  const { page: chief } = await open({ as: 'chief-accountant', lang: 'en' });
  await chief.goto(`${base}/manage/finance/tax/vat/${month}`);
  await press(chief, 'Unlock');
  await chief.getByLabel('Reason for unlocking').fill('An e-invoice came late');
  await press(chief, 'Unlock');
  await chief.getByText('Last unlocked: An e-invoice came late').waitFor();

  await press(page, 'Save');
  await page.getByText(/^Purchases without an e-invoice: 2/).waitFor();
};

export default {
  'the taxes of a quarter are declared, filed, locked, paid, and unlocked for a late e-invoice': quarter,
};
