import { screen, waitFor } from '@testing-library/react-native';
import { appOf, press, startAs } from 'demo/user';
import { PRODUCT_FILES } from '@/core/catalog';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { ImportSheet } from '@/ui/importSheet';

beforeAll(() => initI18n());

test('a workbook whose answer was lost is sent again after a question only, also when the list was left', async () => {
  const company = await startAs('owner');
  const { import: importPath, template: templatePath } = PRODUCT_FILES;
  const reload = jest.fn();
  const paths = { importPath, templatePath };
  const open = appOf({ index: () => <ImportSheet visible {...paths} onClose={() => {}} onImported={reload} /> });
  phone.picked = { uri: 'file:///goods.csv', name: 'goods.csv', mimeType: 'text/csv', size: 9 };
  phone.files['file:///goods.csv'] = 'name_az,sale_price\nYeni çay,3.20';
  const count = () => company.tables.products.length;
  const before = count();
  const send = async () => {
    open('/');
    await press('Fayl seçin');
    await press('Yüklə');
  };
  company.faults.next({ kind: 'drop', match: `POST ${importPath}` });
  await send();
  await screen.findByText(/^Cavab gəlmədi/);
  expect(count()).toBe(before + 1);
  expect(reload).toHaveBeenCalled();
  screen.unmount();

  await send();
  await waitFor(() => expect(phone.alerts.at(-1)?.message).toMatch(/^Cavab gəlmədi/));
  pressAlert('Ləğv et');
  expect(count()).toBe(before + 1);
});
