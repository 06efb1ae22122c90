import type { Page } from 'playwright-core';
import { type Road, saved } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();

/** What runs short is found by the plan, ordered, and placed on the board, where a step gives way to another. */
const planned: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'planner', lang: 'en' });
  await page.goto(`${base}/manufacturing/mps`);
  await page.getByLabel('Forecast Week').nth(1).fill('600');
  await press(page, 'Save 1 week');
  await page.getByText('1 week saved').waitFor();
  await page.goto(`${base}/manufacturing/mrp/run`);
  await press(page, /^Create documents for/);
  await page.getByText(/^Production orders: [1-9]/).waitFor();

  await page.goto(`${base}/manufacturing/planning`);
  await press(page, 'Plan automatically');
  await page.getByText(/^\d+ orders planned/).waitFor();
  await page
    .getByRole('button', { name: /Waiting/ })
    .first()
    .click();
  await press(page, '+1 day');
  await press(page, 'Move');
  await page.getByText(/^IS-\d+ · .+: \d\d\.\d\d\.\d{4} \d\d:\d\d, /).waitFor();
};

/** A batch does not pass, and what comes of that is written down until it is settled. */
const checked: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'inspector', lang: 'en' });
  await page.goto(`${base}/manufacturing/quality`);
  await press(page, 'New check');
  await press(page, /^Quality point/);
  await page
    .getByRole('dialog')
    .getByText(/^Bişirmədən sonra/)
    .click();
  await press(page, 'Create check');
  await page.getByLabel('Value: Daxili temperatur').fill('88');
  await page.getByText(/^A measurement is outside/).waitFor();
  await page.getByLabel(/^Name of the non-conformance/).fill('Raw in the middle');
  await press(page, 'Fail');
  await press(page, /^Non-conformance UY-/);
  await page.getByText('Rework', { exact: true }).click();
  await page.getByText('Closed', { exact: true }).click();
  await press(page, 'Save');
  await page.getByText('Saved', { exact: true }).waitFor();
  await page.getByText(/^Closed: /).waitFor();
};

/** An operator counts in a dead spot and leaves; the next one finds his pieces, and the office gets them once. */
const counted: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'kiosk', lang: 'en' });
  const signIn = async (pin: string) => {
    for (const digit of pin) await press(page, digit);
    await press(page, 'Sign in');
  };
  await page.goto(`${base}/manufacturing/shopfloor`);
  await page.getByText('Soba xətti').click();
  await signIn('2222');
  await page.getByText(/^IS-2009/).click();
  await page.getByLabel('+ Good').waitFor();
  await saved(page);
  await context.setOffline(true);
  await page.getByLabel('+ Good').fill('7');
  await press(page, 'Record the quantity');
  await page.getByText(/^Kept on this device/).waitFor();
  await press(page, 'Shop floor');
  await press(page, 'Sign out');
  await signIn('2222');
  await page.getByText(/^7 \/ 30/).waitFor();
  await context.setOffline(false);
  await page.getByText(/^Waiting to be sent/).waitFor({ state: 'detached', timeout: 30_000 });
  await page.getByText(/^7 \/ 30/).waitFor();
};

export default {
  'what is counted at a terminal without a network arrives once': counted,
  'what runs short is planned, ordered and placed on the board': planned,
  'a batch that does not pass is followed until it is settled': checked,
};
