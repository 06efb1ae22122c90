import type { Page } from 'playwright-core';
import { loseAnswer, type Road, saved } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

const week: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'seller', lang: 'en' });
  await page.goto(`${base}/projects`);
  await press(page, 'My hours');
  await press(page, 'Add row');
  await page.getByLabel('Note').fill('Shelf labels');
  await press(page, 'Done');
  await page.getByRole('textbox', { name: /^Hours: / }).fill('3,5');
  await press(page, 'Projects'); // back, with hours that aren't saved
  await loseAnswer(page, '/timer/stop');
  await press(page, 'Stop');
  await page.getByText("The timer has stopped, its time is among today's hours").waitFor();
  await press(page, 'My hours');
  await page.getByText('5 h', { exact: true }).waitFor(); // an hour and 23 minutes are an hour and a half
  await page.getByRole('button', { name: 'Save' }).waitFor({ state: 'detached' });
  await saved(page);
  await page.reload();
  await page.getByText('5 h', { exact: true }).waitFor();
  await loseAnswer(page, '/time/submit');
  await press(page, 'Submit');
  await page.getByText('The week was sent for approval').waitFor();

  const { page: head } = await open({ as: 'owner', lang: 'en' });
  await head.goto(`${base}/projects/approvals`);
  await head.getByRole('button', { name: /Fidan Axundova.* 5 h/ }).click();
  await head.getByText('Shelf labels').waitFor();
  await press(head, 'Approve');
  await head.getByRole('button', { name: /Fidan Axundova.* 5 h/ }).waitFor({ state: 'detached' });
  await head.getByRole('button', { name: /Fidan Axundova.* 6 h/ }).waitFor(); // last week's still waits
  await page.reload();
  await page.getByText('Approved').first().waitFor();
};

export default { "a week's typed and timed hours are all there when it is approved": week };
