import { equal, type Road } from '../road';

const log: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'owner' });
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.addInitScript(() => localStorage.setItem('crashLog', 'the camera was lost'));
  await page.goto(`${base}/logs`);
  await page.getByRole('button', { name: 'Paylaş' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Copy' }).click();
  equal(await page.evaluate(() => navigator.clipboard.readText()), 'the camera was lost', 'the copied log');

  await page.getByRole('button', { name: 'Təmizlə' }).click();
  const question = page.getByRole('alertdialog');
  await question.waitFor();
  await page.keyboard.press('Escape'); // no answer
  await question.getByRole('button', { name: 'Ləğv et' }).click();
  await question.waitFor({ state: 'detached' });
  await page.getByText('the camera was lost').waitFor();

  await page.getByRole('button', { name: 'Təmizlə' }).click();
  await question.getByRole('button', { name: 'Təmizlə' }).click();
  await page.getByText('the camera was lost').waitFor({ state: 'detached' });
};

export default { 'the log is shared, and cleared after a question': log };
