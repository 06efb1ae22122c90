import { equal, type Road, saved } from '../road';

/** An agent is asked what a customer owes, first in the office, then where there is no network. */
const whatHeOwes: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'agent', lang: 'en' });
  const find = async () => {
    await page.goto(base);
    await page.getByRole('button', { name: /^Customers/ }).click();
    await page.getByRole('button', { name: 'Customers', exact: true }).last().click();
    await page.getByPlaceholder('Name, phone or number').fill('M-1005');
    await page.getByText('1 customer', { exact: true }).waitFor();
    await page.getByRole('button', { name: /Araz Yolu/ }).click();
    const debt = page.getByText('Customer owes').locator('xpath=following-sibling::*[1]');
    return debt.innerText();
  };
  const debt = await find();
  equal(debt, '956.08 ₼', 'the debt');
  await page.getByText('Open debts').waitFor();
  await saved(page);

  await context.route('**/api/**', (route) => route.abort());
  equal(await find(), debt, 'the debt without the server');
  await page.getByText('The server is not answering').waitFor();
};

export default { 'an agent sees what a customer owes, also without the server': whatHeOwes };
