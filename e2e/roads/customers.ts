import { equal, type Road } from '../road';

const newCustomer: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'manager', lang: 'en' });
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click();
  await page.goto(`${base}/manage/customers`);
  await press('Customers');
  await press('New customer');
  await page.getByLabel('Name', { exact: true }).fill('Mountain Inn');
  await page.getByLabel('Phone', { exact: true }).fill('+994 50 777 88 99');
  await press('Save');

  await page.getByPlaceholder('Name, phone or number').fill('mountain');
  await page.getByText('1 customer', { exact: true }).waitFor();
  await press('Select');
  await page.getByRole('checkbox', { name: /Mountain Inn/ }).click();
  await press('Agent');
  await press('Rəşad Həsənov');
  await press('Apply');
  await page.getByText('Agent assigned to 1 customer').waitFor();
  await press('OK');

  await press(/Mountain Inn.*Rəşad Həsənov/);
  await press('+ Invite');
  await page.locator('input[value="+994 50 777 88 99"]').last().waitFor(); // filled in from the card
  await press('Invite');
  const told = await page.getByRole('alertdialog').innerText();
  equal(told.includes('+994 50 777 88 99'), true, 'the phone beside the one-time password');
  await press('OK');
  await page.getByText('Not signed in yet').waitFor();
};

export default { 'a new customer gets an agent and an invitation to the portal': newCustomer };
