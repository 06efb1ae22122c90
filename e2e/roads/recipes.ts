import type { Page } from 'playwright-core';
import type { Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
async function choose(page: Page, field: string | RegExp, what: string) {
  await press(page, field);
  await page.getByRole('dialog').getByPlaceholder('Search').fill(what);
  await page.getByRole('dialog').getByRole('button', { name: what }).first().click();
}

/** A sweet gets its recipe; later it takes less of the walnuts, which two others have to agree to. */
const changed: Road = async ({ base, open }) => {
  const { page: head } = await open({ as: 'production-head', lang: 'en' });
  await head.goto(`${base}/manufacturing/boms`);
  await press(head, 'New bill of materials');
  await choose(head, 'Product made', 'Kərəli bulka');
  await head.getByLabel('Name', { exact: true }).fill('Walnut bun');
  await head.getByLabel('Output').fill('10');
  await choose(head, /^Component: A cost without/, 'Qoz ləpəsi');
  await head.getByLabel('Quantity').fill('2');
  await press(head, 'Save');
  await press(head, 'Approve and activate');
  await head.getByText('This bill of materials is locked (Active).').waitFor();

  await press(head, 'Create change order');
  await head.getByLabel('What changes').fill('Less walnut');
  await press(head, 'Create change order');
  await press(head, 'Edit the new version');
  await head.getByLabel('Quantity').last().fill('1,5');
  await press(head, 'Save');
  await head.getByText('Saved', { exact: true }).waitFor();
  await head.goBack();
  await head.getByText('Quantity: 2 kg → 1.5 kg').waitFor();
  const address = head.url();
  await press(head, 'Submit for approval');
  await head.getByRole('button', { name: 'Approve' }).first().click();
  await head
    .getByText(/can't approve/)
    .last()
    .waitFor();

  const { page: inspector } = await open({ as: 'inspector', lang: 'en' });
  await inspector.goto(address);
  await inspector.getByRole('button', { name: 'Approve' }).first().click();
  await inspector.getByText(/^Cavid Şükürov/).waitFor();
  const { page: owner } = await open({ as: 'owner', lang: 'en' });
  await owner.goto(address);
  await press(owner, 'Approve');
  await owner.getByText('The new version is active, and the product is made by it.').waitFor();
};

export default { 'a recipe is written, put to use, and changed with two approvals': changed };
