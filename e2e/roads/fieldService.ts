import type { Page } from 'playwright-core';
import { loseAnswer, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).last().click();
const choose = async (page: Page, field: string | RegExp, option: string, search = true) => {
  await press(page, field);
  const sheet = page.getByRole('dialog');
  if (search) await sheet.getByRole('textbox').fill(option);
  await sheet.getByText(option).first().click();
};

const repair: Road = async ({ base, open }) => {
  const { page: office } = await open({ as: 'service-dispatcher', lang: 'en' });
  await office.goto(`${base}/service/requests/new`);
  await choose(office, /^Customer/, '«Ulduz» Kafesi');
  await office.getByLabel('Description').fill('The display fridge is warm');
  await press(office, 'Create the request');
  await press(office, 'Prepare a quotation');
  await office.getByRole('textbox', { name: 'Price' }).fill('150');
  await press(office, 'Create the quotation');
  await press(office, 'Approve');
  await loseAnswer(office, '/convert');
  await press(office, 'Create a work order');
  await choose(office, 'Assign a technician', 'Ruslan Əliyev');
  await office.getByText("Technician's answer: awaited").waitFor();

  const { page } = await open({ as: 'technician', lang: 'en' });
  await page.goto(office.url());
  await press(page, 'Accept the job');
  await press(page, 'Start work');
  await press(page, 'Start the timer');
  await choose(page, 'Use a ready checklist', 'Soyuducunun təmiri', false);
  await page.getByText('Temperaturu ölç').click();
  await page.getByRole('dialog').getByRole('textbox').fill('3,5');
  await press(page, 'Save');
  await page.getByText('3.5', { exact: true }).waitFor();
  await page.getByRole('button', { name: 'Add', exact: true }).nth(1).click();
  await choose(page, /^Product/, 'Freon R404A');
  await page.getByRole('textbox', { name: 'Quantity' }).fill('1,5');
  await press(page, 'Add');
  await loseAnswer(page, '/issue');
  await press(page, 'Issue: 1.5');
  await page.getByRole('button', { name: 'Return: 1.5' }).waitFor();
  await press(page, 'Complete');
  await page.getByText('Required tasks not done: 2').waitFor();
  await press(page, 'Complete');
  await page.getByText('Ready to invoice').waitFor();

  await office.reload();
  await press(office, 'Invoice');
  await office.getByRole('alertdialog').getByText('150.00 ₼').waitFor();
  await press(office, 'Invoice');
  await press(office, 'Close');
  await office.getByText('Closed', { exact: true }).waitFor();
};

export default { 'a call becomes a quotation, a repair and a bill': repair };
