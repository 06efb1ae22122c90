import { equal, fault, type Road } from '../road';

/** The browser's own "back" asks the screen too, as the phone's does. */
const held: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'owner', lang: 'en' });
  const path = () => new URL(page.url()).pathname;
  await page.goto(`${base}/manage/inventory/brands`);
  await page.getByRole('button', { name: 'New brand' }).click();
  await page.getByLabel('Name').first().fill('Kəpəz');
  await fault(page, { kind: 'delay', ms: 3000, match: 'POST /brands' });
  await page.getByRole('button', { name: 'Save' }).click();
  await page.goBack();
  await page.waitForTimeout(300);
  equal(path(), '/manage/inventory/brands/new', 'the screen while the brand is being saved');
  await page.getByText('Kəpəz').first().waitFor(); // in the list, to which the form has closed
  equal(path(), '/manage/inventory/brands', 'the screen after it');
  await page.getByRole('button', { name: 'New brand' }).click();
  await page.goBack();
  await page.getByText('Kəpəz').first().waitFor();
};

export default { 'a form stays while it is being sent, also when the browser goes back': held };
