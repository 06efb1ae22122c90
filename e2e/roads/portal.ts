import { equal, type Road } from '../road';

const order: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'customer-editor', lang: 'en' });
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  await page.goto(`${base}/portal`);
  await press('New order');
  await page.getByPlaceholder('Find a product').fill('kefir');
  await page
    .getByRole('button', { name: /: Add$/ })
    .first()
    .click();
  await page.getByText('1 item · 1').waitFor();
  await press('Place order');
  await page.getByText('Order sent').waitFor();

  await press('Change order');
  await press(/: more$/i);
  await press('Save changes');
  await page.getByText(/^2 × /).waitFor();
  await press('Cancel order');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Yes, cancel it' }).click();
  await page.getByText('Cancelled', { exact: true }).waitFor();
  equal(await page.getByText('Change order').count(), 0, 'ways to change an order that is cancelled');
};

const payment: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'customer', lang: 'en' });
  await page.goto(`${base}/portal`);
  await page.getByText('2 payments await your confirmation').click();
  await page.getByRole('checkbox', { name: 'Confirm that you paid' }).first().click();
  await page.getByRole('button', { name: 'Yes, I paid' }).click();
  await page.getByText('Payments (1)').waitFor();
};

const colleague: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'customer-admin', lang: 'en' });
  await page.goto(`${base}/portal/users/new`);
  await page.getByLabel('Phone').fill('+994 50 222 33 44');
  await page.getByRole('button', { name: 'Invite' }).click();
  const told = await page.getByRole('alertdialog').innerText();
  const password = told.match(/Tq-\w+/)?.[0] ?? '';
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();

  const { page: other } = await open({ as: 'none', lang: 'en' });
  await other.goto(`${base}/login`);
  await other.getByRole('tab', { name: 'Customer' }).click();
  await other.getByLabel('Phone').fill('+994 50 222 33 44');
  await other.getByLabel('Password').fill(password);
  await other.getByRole('button', { name: 'Sign in' }).click();
  await other.getByLabel('Temporary password').fill(password);
  await other.getByLabel('New password', { exact: true }).fill('my own secret');
  await other.getByLabel('New password again').fill('my own secret');
  await other.getByRole('button', { name: 'Save' }).click();
  await other.getByText('Welcome').waitFor();
};

export default {
  'a trade customer orders, changes the order and cancels it': order,
  'a trade customer confirms what he has paid to an agent': payment,
  'a colleague is invited to the portal and chooses a password': colleague,
};
