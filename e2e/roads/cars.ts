import type { Page } from 'playwright-core';
import { loseAnswer, type Road } from '../road';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
/** What all its costs come to, on the car's card. */
const landed = (page: Page, sum: string) => page.getByText(sum, { exact: true }).last().waitFor();

const fromAbroad: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'car-owner', lang: 'en' });
  await page.goto(`${base}/avto/car/new`);
  await page.getByLabel(/^VIN ·/).fill('kp4w-7000 012345678');
  await press(page, 'Fill in by VIN');
  await page.waitForFunction(() => document.querySelector<HTMLInputElement>('[aria-label="Model"]')?.value === 'K4');
  await page.getByLabel('Purchase price').fill('8000');
  await loseAnswer(page, '/avto/vehicles');
  await press(page, 'Save');
  await page.getByText('VIN KP4W7000012345678').waitFor();
  await landed(page, '13,600.00 ₼');
  const card = page.url();

  await page.goto(`${base}/avto/shipment/new`);
  await page.getByLabel('Container / trip').fill('TQ-900');
  await page.getByRole('checkbox', { name: /…345678/ }).click();
  await loseAnswer(page, '/avto/shipments');
  await press(page, 'Save');
  await press(page, 'TQ-900 ›');
  await press(page, 'Split a cost');
  await page.getByRole('radio', { name: 'Freight' }).click();
  await page.getByLabel('Amount').fill('500,5');
  await loseAnswer(page, '/costs');
  await press(page, 'Split a cost');
  await press(page, 'Move all');
  await page.getByRole('radio', { name: 'At sea' }).click();
  await press(page, 'Move all');
  await page.getByText('Cars moved: 1').waitFor();

  await page.goto(card);
  await page.getByText('At sea', { exact: true }).first().waitFor();
  await landed(page, '14,100.50 ₼');
};

export default { 'a car comes from an auction abroad, and each of its costs is booked once': fromAbroad };
