import type { Page } from 'playwright-core';
import type { Road } from '../road';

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

export default {
  'what runs short is planned, ordered and placed on the board': planned,
  'a batch that does not pass is followed until it is settled': checked,
};
