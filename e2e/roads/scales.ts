import { equal, type Road } from '../road';

const newScale: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'owner', lang: 'en' });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  await page.goto(`${base}/manage/inventory`);
  await press('Scales');
  await press('Scale groups');
  await press('New group');
  await page.getByLabel('Group name').fill('Market stall');
  await page.getByPlaceholder('Name or PLU code').fill('pomidor');
  await page.getByRole('checkbox').first().click();
  await press('Save');
  await page.getByText('Market stall').waitFor();

  await page.goBack();
  await press('Scale list');
  await press('New scale');
  await page.getByLabel('Name', { exact: true }).fill('Tərəzi 1');
  await press('Save');
  await page.getByText('A LAN scale needs an IP address and a port').waitFor();
  await page.getByRole('radio', { name: 'USB' }).click();
  await press('Group: No group');
  await press('Market stall');
  await press('Save');

  await page.getByRole('button', { name: 'Tərəzi 1' }).click();
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Download the PLU file' }).click(),
  ]);
  equal(file.suggestedFilename(), 'plu-T-r-zi-1.xlsx', 'the file of the scale');
  await press('OK');
  await page.getByRole('button', { name: 'Sync history' }).click();
  await page.getByText('1 / 1').waitFor();
};

export default { 'a new scale gets the products of its group': newScale };
