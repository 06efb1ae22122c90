import type { Road } from '../road';

/** Somebody has written on the website: he is called, gets an offer as a paper, and becomes a customer. */
const toCustomer: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'owner', lang: 'en' });
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click();
  await page.goto(`${base}/crm/leads`);
  await page.getByLabel('Name, company or phone').fill('rufet nebili');
  await page.getByText('Leads: 1', { exact: true }).waitFor();
  await press(/^Rüfət Nəbili/);
  await page.getByText('Came in through a channel: Saytdakı forma').waitFor();

  await press('Change the status');
  await page.getByRole('radio', { name: /^Zəng gözləyir/ }).click();
  await press('Move to: Zəng gözləyir');
  await page.getByText('Open activities · 1').waitFor();

  await press('Prepare an offer');
  await page.getByRole('checkbox', { name: /Sifariş proqramı/ }).click();
  await page.getByLabel('Number of users').fill('5');
  await page.getByText('Per month (users: 5)').waitFor();
  await press('Prepare the offer');
  const paper = page.waitForEvent('download');
  await press('Share the PDF');
  await paper;
  await press('Back to the lead');
  await page.getByText(/^Offer made: TK-/).waitFor();

  await press('Make a customer');
  await page.getByText('New customer').waitFor();
  await press('Make a customer');
  await press(/Became a customer: Rüfət Nəbili/);
  await page.getByText('No open debt').first().waitFor();
};

export default { 'somebody who writes on the website becomes a customer': toCustomer };
