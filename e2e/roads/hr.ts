import type { Page } from 'playwright-core';
import { day } from '../../demo/kit';
import type { Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

/** The cashier has no right in the office; the head of HR decides. */
const month: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'cashier', lang: 'en' });
  await page.goto(`${base}/manage/hr`);
  await press(page, 'My HR data');
  await press(page, 'My timesheet');
  const missing = [day(-1), day()].filter((date) => date.slice(0, 7) === day().slice(0, 7));
  for (const date of missing) {
    await press(page, new RegExp(`^${date.slice(-2)}`));
    await page.getByRole('radio', { name: 'On site' }).click();
    await page.getByLabel('Hours', { exact: true }).fill('4,5');
    await press(page, 'OK');
  }
  await press(page, 'Submit'); // saves them first
  await page.getByRole('switch', { name: /right/ }).click();
  await press(page, 'Submit');
  await page.getByText('Submitted').waitFor();

  await page.goBack();
  await press(page, 'New leave request');
  await press(page, /^Leave type/);
  await press(page, 'Ödənişsiz məzuniyyət');
  await page.getByRole('switch', { name: /^Half a day/ }).click();
  await page.getByLabel('Reason').fill('A doctor');
  await page.getByText('Days counted: 0.5').waitFor();
  await press(page, 'Submit');
  await page.getByText('“A doctor”').waitFor();
  await page.getByText('Pending').waitFor();

  const { page: office } = await open({ as: 'hr-head', lang: 'en' });
  await office.goto(`${base}/manage/hr/timesheets`);
  await press(office, /^Nigar İsmayılova/);
  await office
    .getByText(/4\.5\sh/)
    .first()
    .waitFor();
  await press(office, 'Approve');
  await office.getByText('Approved').waitFor();
  await office.goto(`${base}/manage/hr/leave`);
  await office.getByPlaceholder('Employee, type or number').fill('nigar ismayilova');
  await office.getByText('“A doctor”').waitFor();
  await press(office, 'Approve');
  await office.getByText('No requests').waitFor();

  await page.reload();
  await page.getByText('Approved').waitFor();
  await press(page, 'My timesheet');
  await page.getByText('Approved').last().waitFor();
  await page.getByText('Ödənişsiz məzuniyyət ½').waitFor();
};

export default { 'an employee enters his hours and asks for leave, and the office approves both': month };
