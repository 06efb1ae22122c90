import { equal, type Road, saved } from '../road';

const signIn: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'none' });
  await page.goto(`${base}/login`);
  await page.getByPlaceholder('ad@sirket.az').fill('cashier@tarquen.example');
  await page.getByPlaceholder('Şifrəniz').fill('wrong');
  await page.getByRole('button', { name: 'Daxil ol' }).click();
  await page.getByText('E-poçt və ya şifrə yanlışdır.').waitFor();
  await page.getByPlaceholder('Şifrəniz').fill('tarquen');
  await page.getByRole('button', { name: 'Daxil ol' }).click();
  await page.getByText('Nigar İsmayılova').waitFor();

  await page.getByRole('button', { name: 'Hesab' }).click();
  await page.getByRole('radio', { name: 'Русский' }).click();
  await page.getByRole('button', { name: 'Выйти' }).click();
  await page.getByPlaceholder('Ваш пароль').waitFor();
  equal(await page.evaluate(() => localStorage.getItem('kesta_access_token')), null, 'the token after signing out');
};

const twoSteps: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'none', lang: 'en' });
  await page.goto(`${base}/login`);
  await page.getByPlaceholder('name@company.az').fill('secured@tarquen.example');
  await page.getByPlaceholder('Your password').fill('tarquen');
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await page.getByPlaceholder('000000').fill('12 34a56');
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await page.getByText('Aysel Rzayeva').waitFor();
};

const offline: Road = async ({ base, open }) => {
  const { page, context } = await open({ as: 'agent' });
  await page.goto(base);
  await page.getByText('Rəşad Həsənov').waitFor();
  await saved(page);
  await context.route('**/api/**', (route) => route.abort());
  await page.getByRole('button', { name: 'Hesab' }).click();
  await page.getByText('expeditor').waitFor();
  await page.goBack();
  await page.reload(); // the app opens with what the phone has kept
  await page.getByText('Rəşad Həsənov').waitFor();
};

/** Texts, amounts and units change on the open form; what was entered stays. */
const otherLanguage: Road = async ({ base, open }) => {
  const { page } = await open({ as: 'agent', lang: 'en' });
  await page.goto(`${base}/field/customers`);
  await page.getByText('«Sahil» Supermarket').click();
  await page.getByRole('button', { name: 'Order', exact: true }).click();
  await page.getByText('1.38 ₼ / pcs').first().waitFor();
  await page
    .getByRole('button', { name: /: more$/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'More', exact: true }).last().click();
  await page.getByRole('radio', { name: 'Русский' }).click();
  await page.goBack();
  await page.getByText('В заказе (1)').waitFor();
  await page.getByText('1,38 ₼ / шт.').first().waitFor();
};

export default {
  'a wrong password, a sign-in, another language, a sign-out': signIn,
  'a sign-in in two steps': twoSteps,
  'the app opens without the server': offline,
  'an order that is being made goes on in another language': otherLanguage,
};
