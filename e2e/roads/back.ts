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

/** Else what is added to the basket meanwhile would go out with it, unpaid. */
const paying: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'owner', lang: 'en' });
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  await page.goto(`${base}/pos`);
  await press(/^.*Dağ çiçək balı/);
  await press('View basket');
  await press(/^Pay/);
  await page.getByRole('tab', { name: 'Bank credit' }).click(); // the server has to agree to it
  await press('Partner');
  await press('Göy Qurşağı Bank');
  await page.getByText('Göy Qurşağı Bank will pay').waitFor();
  await fault(page, { kind: 'delay', ms: 3000, match: 'POST /sales' });
  await press('Complete the credit sale');
  await page.goBack();
  await page.waitForTimeout(300);
  equal(new URL(page.url()).pathname, '/pos/checkout', 'the screen during the sale');
  await page.getByText('Sale recorded').waitFor();
};

export default {
  'a form stays while it is being sent, also when the browser goes back': held,
  'the checkout stays during a sale, also when the browser goes back': paying,
};
