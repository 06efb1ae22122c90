import type { Page } from 'playwright-core';
import { createCompany } from '../../demo/createCompany';
import { equal, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
async function downloaded(page: Page, button: string) {
  const [file] = await Promise.all([page.waitForEvent('download'), press(page, button)]);
  return file.suggestedFilename();
}

/** An order whose customer has a tax number gives its e-invoice, one without says what is missing. */
const invoices: Road = async ({ base, open }) => {
  const { salesOrders, customers } = createCompany().tables;
  const orderWith = (taxed: boolean) => {
    const known = new Set(customers.filter((one) => !!one.vat_code === taxed).map((one) => one.id));
    return salesOrders.find((order) => order.status === 'completed' && known.has(order.customer_id));
  };
  const [ready, lacking] = [orderWith(true), orderWith(false)];
  const { page } = await open({ as: 'owner', lang: 'en' });

  await page.goto(`${base}/manage/sales/orders/${lacking?.id}`);
  await press(page, 'E-invoice');
  await page.getByText('What the e-invoice still lacks').waitFor();
  equal(await page.getByRole('button', { name: 'Download the XML file' }).isDisabled(), true, 'the download is off');

  await page.goto(`${base}/manage/sales/orders/${ready?.id}`);
  await press(page, 'E-invoice');
  await page.getByText('The order is ready for its e-invoice.').waitFor();
  equal(await downloaded(page, 'Download the XML file'), `EQF_${ready?.doc_no}.xml`, 'the invoice');

  await page.goto(`${base}/manage/sales/eqf-export`);
  const month = /^EQF_QAIME_1_\d{4}-\d\d-01_\d{4}-\d\d-\d\d\.zip$/;
  equal(month.test(await downloaded(page, 'Download the archive')), true, 'the archive of this month');
};

export default { 'an order and a month give their e-invoices': invoices };
