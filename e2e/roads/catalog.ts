import { equal, type Road } from '../road';

const newProduct: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'owner', lang: 'en' });
  await page.goto(`${base}/manage/inventory`);
  await page.getByText('Quick entry').click();
  await page.getByLabel('Barcode', { exact: true }).waitFor();
  await page.keyboard.type('4001234500025\nMountain honey 500 g'); // a scanner, then the user
  await page.getByRole('button', { name: 'Make a barcode' }).click();
  await page.getByRole('button', { name: 'Save and next' }).click();
  await page.getByText('1 product saved').waitFor();

  await page.goto(`${base}/manage/inventory/catalog`);
  await page.getByPlaceholder(/search/i).fill('honey mountain');
  await page.getByText('1 product', { exact: true }).waitFor();
  await page.getByRole('button', { name: 'More' }).last().click();
  await page.getByText('Print labels').click();
  await page.getByText('Select all').click();
  await page.getByRole('button', { name: 'Print 1 label' }).click();
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Make PDF' }).click(),
  ]);
  equal(file.suggestedFilename(), 'labels.pdf', 'the file of labels');
};

export default { 'a new product is found and gets its label': newProduct };
