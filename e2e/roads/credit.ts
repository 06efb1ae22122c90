import { equal, fault, type Road } from '../road';

const bankCredit: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'owner', lang: 'en' });
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  await page.goto(`${base}/pos`);
  await press(/^.*Dağ çiçək balı/);
  await press('View basket');
  await press(/^Pay/);
  await page.getByRole('tab', { name: 'Bank credit' }).click();
  await press('Partner');
  await press('Göy Qurşağı Bank');
  await page.getByText('Göy Qurşağı Bank will pay').waitFor();
  const contract = `KM-${Date.now()}`;
  await page.getByLabel('Contract No.').fill(contract);
  await press('Complete the credit sale');
  await page.getByText('Sale recorded').waitFor();

  await page.goto(`${base}/credit`);
  await press('Credits');
  await page.getByRole('tab', { name: 'Partners' }).click();
  await press('Book the money received');
  await page.getByText(contract).waitFor();
  const expected = page.getByText('Expected').locator('xpath=../following-sibling::*[1]');
  await page.getByLabel('Amount received').fill((await expected.innerText()).replace(/[^\d.]/g, ''));
  await press('Confirm the settlement');
  await page.getByRole('heading', { name: 'Settlement', exact: true }).waitFor();
  await page.getByText(contract).last().waitFor();
  await page.getByText('0.00 ₼').waitFor(); // the difference
};

const instalment: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'manager', lang: 'en' });
  await page.goto(`${base}/credit/list`);
  await page.getByRole('radio', { name: 'Late 1' }).click();
  await page.getByRole('button', { name: /DK-.* days late/ }).click();
  await page.getByLabel('Amount', { exact: true }).fill('20');
  await fault(page, { kind: 'drop', match: 'POST /credit/internal' });
  await page.getByRole('button', { name: 'Take a payment' }).click();
  await page.getByText('The payment is booked').waitFor(); // as the contract says
  await page.getByText('DO-').nth(1).waitFor();
  equal(await page.getByText('DO-').count(), 2, 'payments of the contract');
};

export default {
  'a sale that a bank finances is settled with the bank': bankCredit,
  'an instalment whose answer is lost is booked once': instalment,
};
