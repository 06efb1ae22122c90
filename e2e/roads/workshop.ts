import type { Page } from 'playwright-core';
import type { Phone } from '../phone';
import { equal, loseAnswer, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
const JOBS = { 'Anar Quliyev': 'Ön əyləc bəndlərinin dəyişimi', 'Tahir Səmədov': 'Yağ və filtr dəyişimi' };

const repair: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'car-adviser', lang: 'en' });
  await page.goto(`${base}/avto/service`);
  await page.getByText(/^Fərid Quliyev/).click(); // he has booked
  const fill = (field: string, text: string) => page.getByLabel(field, { exact: true }).fill(text);
  await fill('VIN', 'trz-a4c2e7 81999999');
  await fill('Make', 'Tufan');
  await fill('Model', 'T5');
  for (const job of Object.values(JOBS)) await page.getByRole('checkbox', { name: job }).click();
  await loseAnswer(page, '/avto/service/orders');
  await press(page, 'Create order');
  await press(page, 'Send estimate');
  await page.getByText(/^Estimate sent/).waitFor();
  const card = page.url();
  await page.request.post(`${base}/api/demo/avto/estimate/${card.split('/').pop()}`, { data: {} }); // he approves it
  await page.reload();
  await page.getByText(/^Approved by the customer/).waitFor();
  for (const mechanic of Object.keys(JOBS)) {
    await page.getByText('Choose a mechanic').first().click();
    await page.getByRole('radio', { name: mechanic }).click();
    await page.getByText(`Mechanic: ${mechanic}`).waitFor();
  }

  const [anar, tahir] = [await open({ as: 'mechanic', lang: 'en' }), await open({ as: 'mechanic2', lang: 'en' })];
  const cardOf = async ({ page: his }: Phone) => {
    await his.goto(`${base}/avto/mechanic`);
    await his.getByText('Tufan T5 10-DD-070').click();
    await his.getByText('Jobs', { exact: true }).waitFor();
  };
  await Promise.all([anar, tahir].map(cardOf));
  await anar.context.setOffline(true); // below the car
  await press(anar.page, 'Start');
  await anar.page.getByText('Sending').waitFor();
  await press(tahir.page, 'Start');
  await press(tahir.page, 'Request a part');
  await tahir.page.getByPlaceholder('Part name or barcode').fill('filtr');
  await tahir.page
    .getByText(/in stock: [1-9]/)
    .first()
    .click();
  await loseAnswer(tahir.page, '/parts');
  await press(tahir.page, 'Request a part');
  await press(tahir.page, 'Finish');
  await press(anar.page, 'Finish');
  await anar.page.getByText(/\s· Done$/).waitFor();
  await anar.context.setOffline(false);
  await anar.page.getByText('Sending').waitFor({ state: 'detached' });

  await page.reload();
  await press(page, 'Issue');
  await page.getByText('issued', { exact: true }).waitFor();
  equal(await page.getByText('Done', { exact: true }).count(), 2, 'jobs that are done');
  await press(page, 'Ready');
  await loseAnswer(page, '/stage');
  await press(page, 'Hand over');
  await page.getByText('Handed over', { exact: true }).waitFor();
};

export default { 'a car is repaired, from its booking to the handover': repair };
