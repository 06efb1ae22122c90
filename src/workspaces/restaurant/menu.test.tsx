/*
 * Checks the menu's back office on two levels. The form rules for dishes, modifier groups and
 * recipes are called directly with typed strings, to see what would be sent, refused or
 * calculated. The screens are driven as a signed-in role: startAs hands out the tables, open shows
 * a path, and the test types, presses and then looks at the rows. Those rows are shared with the
 * answering side, so a test can change one behind an open form to play a colleague, or use faults
 * to spoil the next matching request.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import RestaurantLayout from '@/app/(app)/restaurant/_layout';
import MenuCategories from '@/app/(app)/restaurant/menu-categories';
import MenuEngineering from '@/app/(app)/restaurant/menu-engineering';
import DishScreen from '@/app/(app)/restaurant/menu-item/[id]';
import MenuItems from '@/app/(app)/restaurant/menu-items';
import ModifierGroupScreen from '@/app/(app)/restaurant/modifiers/[id]';
import ModifierGroups from '@/app/(app)/restaurant/modifiers/index';
import RecipeScreen from '@/app/(app)/restaurant/recipes/[id]';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { dishBody, dishFault, foodCostOf, isDear, NEW_DISH } from './dish/rules';
import { groupBody, NEW_GROUP, newOption } from './modifier/rules';
import { NEW_RECIPE, newIngredient, recipeBody, recipeCost } from './recipe/rules';

// The tests find fields and buttons by their translated wording, so the texts have to be loaded
// before a screen is drawn.
beforeAll(() => initI18n());

/**
 * Paths given to open leave out the /restaurant prefix: /menu-items leads to
 * restaurant/menu-items.
 */
const open = appOf(
  {
    'restaurant/_layout': RestaurantLayout,
    'restaurant/menu-categories': MenuCategories,
    'restaurant/menu-engineering': MenuEngineering,
    'restaurant/menu-item/[id]': DishScreen,
    'restaurant/menu-items': MenuItems,
    'restaurant/modifiers/[id]': ModifierGroupScreen,
    'restaurant/modifiers/index': ModifierGroups,
    'restaurant/recipes/[id]': RecipeScreen,
  },
  '/restaurant',
);
/**
 * Hands back the row itself, not a copy, so a test sees later saves in it and can alter it in
 * place. The first match wins.
 */
const named = (rows: Row[], name: string) => rows.find((one) => one.name === name)!;
/**
 * Fires the change with the wanted state instead of a press; the async act lets the updates that
 * follow settle before the test goes on.
 */
const turn = async (name: string | RegExp, on: boolean) => {
  const toggle = await screen.findByLabelText(name);
  await act(async () => void fireEvent(toggle, 'valueChange', on));
};
const save = () => pressButton('Yadda saxla');

describe('a dish', () => {
  // Code and name are filled in so that a fault can come only from what a case types; typed is
  // spread last and may blank them again.
  const dish = (typed: object) => ({ ...NEW_DISH, code: 'Y1', name: 'Plov', ...typed });

  // A decimal comma becomes a point, blank amounts become 0, and minutes are rounded: 12.6 gives
  // 13. Zero or negative minutes count as not given.
  test.each([
    [{ price: '12,50' }, { price: '12.50' }],
    [{ price: '' }, { price: '0' }],
    [{ vat_rate: '' }, { vat_rate: '0' }],
    [{ prep: '12.6' }, { prep_minutes: 13 }],
    [{ prep: '0' }, { prep_minutes: null }],
    [{ prep: '-3' }, { prep_minutes: null }],
    [
      { name: ' Plov ', allergens: ' ', course: '' },
      { name: 'Plov', allergens: null, course: null, available: true },
    ],
  ])('typed as %j is sent as %j', (typed, sent) => {
    expect(dishFault(dish(typed))).toBeNull();
    expect(dishBody(dish(typed), null)).toMatchObject(sent);
  });
  // A negative price is refused, unlike the negative minutes above. The same unreadable 1,,5 gives
  // a different message in each of the two fields.
  test.each([
    [{ price: '-1' }, 'mobile.rest2.mi.err_price'],
    [{ price: '1,,5' }, 'mobile.rest2.mi.err_price'],
    [{ prep: '1,,5' }, 'mobile.crm2.bad_number'],
    [{ code: ' ' }, 'mobile.rest2.mi.err_code_name'],
  ])('typed as %j is refused', (typed, fault) => expect(dishFault(dish(typed))).toBe(fault));

  // The share is taken of the price without VAT: 11.80 / 1.18 = 10, so a cost of 3.5 makes 35.0%.
  // That is not yet dear, 35.1% is. A price of 0 gives no share at all instead of a division by
  // zero.
  test.each([
    ['11.80', '18', true, 3.5, '35.0', false],
    ['11.80', '18', true, 3.51, '35.1', true],
    ['10', '18', false, 3.5, '35.0', false],
    ['0', '18', true, 3.5, undefined, false],
  ])('for %s with %s%% VAT (included: %s) a recipe of %s takes %s%%', (price, vat_rate, withVat, cost, share, dear) => {
    const found = foodCostOf({ price, vat_rate }, cost, withVat);
    expect([found?.toFixed(1), isDear(found ?? 0)]).toEqual([share, dear]);
  });

  test('sold out while its price was changed, it stays sold out', async () => {
    const { tables } = await startAs('restaurant-manager');
    const plov = named(tables.menuItems, 'Səbzi plov');
    open(`/menu-item/${plov.id}`);
    await type('Qiymət', '17,5');
    // Changed after the form was filled, so the form still holds the old values. Sending all of
    // them back would put the dish on sale again and lose the description.
    Object.assign(plov, { available: false, description: 'Zəfəranlı' });
    await save();
    await waitFor(() => expect(plov.price).toBe('17.5'));
    expect(plov).toMatchObject({ available: false, description: 'Zəfəranlı', vat_rate: '18.00' });
  });

  test('a waiter marks one as sold out, and sees only what is on the menu', async () => {
    const { tables, faults } = await startAs('waiter');
    const eggs = named(tables.menuItems, 'Pomidorlu qayğanaq');
    // Has to happen before the list is opened, as the waiter's list is expected to leave it out.
    named(tables.menuItems, 'Göyərtili kükü').active = false;
    open('/menu-items');
    // The path matches by its beginning, so this hits the availability request of the first turn;
    // the second one goes through.
    faults.next({ kind: 'status', status: 409, code: 'item_not_found', match: 'POST /restaurant/menu/items' });
    await turn(/^Pomidorlu qayğanaq/, false);
    expect(await screen.findByText('Yemək tapılmadı.')).toBeTruthy();
    // The second try waits until the switch can be used again after the refusal.
    await waitFor(() => expect(screen.getByLabelText(/^Pomidorlu qayğanaq/)).toBeEnabled());
    await turn(/^Pomidorlu qayğanaq/, false);
    await waitFor(() => expect(screen.getAllByText('Qurtarıb')).toHaveLength(2)); // another one was already
    expect(eggs.available).toBe(false);
    // Looked for after the list is known to be there; on a screen still loading, a missing text
    // would prove nothing.
    expect(screen.queryByText('Göyərtili kükü')).toBeNull();
    expect(screen.queryByText('Yeni yemək')).toBeNull();
  });
});

test('a category goes to the end of the menu, once though the answer is lost, and can be deleted', async () => {
  const { tables, faults } = await startAs('restaurant-manager');
  // Keeps two categories, so the new one is expected at sort_order 2 and slice(2) holds just what
  // this test added.
  tables.menuCategories.splice(2);
  open('/menu-categories');
  // A name of blanks must add nothing; a row made from it would show up in the slice below.
  await type('Kateqoriya adı', '  ');
  await pressButton('Əlavə et');
  await type('Kateqoriya adı', ' Şirniyyat ');
  // The category is stored but the answer is lost. It has to be recognised by its name, or the
  // slice below would hold it twice.
  faults.next({ kind: 'drop', match: 'POST /restaurant/menu/categories' });
  await pressButton('Əlavə et');
  await press('Şirniyyat');
  expect(tables.menuCategories.slice(2)).toEqual([expect.objectContaining({ name: 'Şirniyyat', sort_order: 2 })]);
  await act(async () => pressAlert('Sil'));
  await waitFor(() => expect(tables.menuCategories).toHaveLength(2));
});

describe('a group of modifiers', () => {
  test('options without a name are left out, the others numbered anew', () => {
    const option = (name: string, price_delta: string) => ({ ...newOption(), name, price_delta });
    // The nameless option is dropped in spite of its price of 9, and the rest close the gap: the
    // third one typed gets sort_order 1. A blank price counts as 0, a negative one stays.
    const modifiers = [option('Pendir', '1,5'), option(' ', '9'), option('Yarım', '-3'), option('Adi', ' ')];
    // Limits become whole numbers from 0 up: 1.6 is rounded to 2, -4 is raised to 0, and blank is
    // 0.
    const body = groupBody({ ...NEW_GROUP, name: 'Əlavə', min: '1.6', max: '-4', free: '', modifiers }, null);
    expect(body).toMatchObject({ min_select: 2, max_select: 0, free_count: 0, active: true });
    expect(body.modifiers.map((one) => [one.sort_order, one.name, one.price_delta])).toEqual([
      [0, 'Pendir', '1.5'],
      [1, 'Yarım', '-3'],
      [2, 'Adi', '0'],
    ]);
  });

  test("what was typed lies over a colleague's save, which gave all options new ids", async () => {
    const { tables } = await startAs('restaurant-manager');
    const group = named(tables.modifierGroups, 'Əlavələr');
    open(`/modifiers/${group.id}`);
    await type('Qiymət fərqi', '2', 0); // of "Pendir"
    // With new ids on all options, the price typed for the first one can no longer be matched to
    // its option by id.
    const others = group.modifiers.map((one: Row) => ({ ...one, id: crypto.randomUUID() }));
    others[1].price_delta = '0.70'; // "Acı sous"
    group.modifiers = [...others, { ...others[2], id: crypto.randomUUID(), name: 'Sarımsaqlı' }];
    // The first save does not go through but brings in the colleague's version, with the typed
    // price kept on top; the second one writes both.
    await save(); // shows what has changed
    expect(await screen.findByDisplayValue('Sarımsaqlı')).toBeTruthy();
    await save();
    await waitFor(() => expect(group.modifiers[0].price_delta).toBe('2'));
    // Number levels out spellings such as 0.70 and 0.7, so the amounts are compared and not their
    // text.
    expect(group.modifiers.map((one: Row) => `${one.name} ${Number(one.price_delta)}`)).toEqual([
      ...['Pendir 2', 'Acı sous 0.7', 'Soğansız 0', 'Yarım porsiya -3', 'Truffel 9', 'Sarımsaqlı 0'],
    ]);
  });

  test('a new option is there once, though the answer to its save was lost', async () => {
    const { tables, faults } = await startAs('restaurant-manager');
    const group = named(tables.modifierGroups, 'Süd');
    open(`/modifiers/${group.id}`);
    await pressButton('Variant əlavə et');
    await type('Variant adı', 'Yulaf südü');
    faults.next({ kind: 'drop', match: 'PUT /restaurant/menu/modifier-groups' });
    await save();
    await waitFor(() => expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeEnabled());
    // A save puts a new array in place. Holding on to this one shows when the second save has
    // arrived; without that, the names could be checked on the result of the first.
    const before = group.modifiers;
    await save();
    await waitFor(() => expect(group.modifiers).not.toBe(before));
    expect(group.modifiers.map((one: Row) => one.name)).toEqual(['Adi', 'Badam südü', 'Laktozasız', 'Yulaf südü']);
  });

  test('a waiter reads the list, and opens nothing', async () => {
    await startAs('waiter');
    open('/modifiers');
    expect(await screen.findByText(/Yarım porsiya \(-3,00\)/)).toBeTruthy();
    expect(screen.queryByText('Yeni qrup')).toBeNull();
    expect(screen.queryByRole('button', { name: /Əlavələr/ })).toBeNull();
  });
});

describe('a recipe', () => {
  const line = (fields: object) => ({ ...newIngredient(), ...fields });
  // Cost is per unit: lamb 15.5 a kilogram, oil 0.004 a millilitre.
  const products = new Map([
    ['a', { cost_price: '0.02', unit: 'pcs' }],
    ['b', { cost_price: '0.1', unit: 'g' }],
    ['lamb', { cost_price: '15.5', unit: 'kg' }],
    ['oil', { cost_price: '0.004', unit: 'ml' }],
  ]);
  // 100 × 0.02 plus 10% waste is 2.20, and 50 × 0.1 is 5.00, so 7.20 in all. The sub-recipe adds
  // nothing to the cost.
  const lines = [
    line({ product_id: 'a', qty: '100', waste_pct: '10' }),
    line({ product_id: 'b', qty: '50' }),
    line({ sub_recipe_id: 'c', qty: '5' }),
  ];
  // 7.20 / 4 = 1.8. A yield that is zero, blank or no number gives 0 each, never Infinity or NaN,
  // while the total stays.
  test.each([
    ['4', 1.8],
    ['0', 0],
    ['', 0],
    ['dörd', 0],
  ])('that yields "%s" costs %s each', (yield_qty, each) => {
    const cost = recipeCost({ lines, yield_qty }, products);
    expect([cost.total.toFixed(2), Number(cost.each.toFixed(4))]).toEqual(['7.20', each]);
  });
  // Amounts are converted to the product's unit: 280 g is 0.28 kg, × 15.5 = 4.34, and 0.5 L is 500
  // ml, × 0.004 = 2.00. Blanks and capitals in the unit do not matter. A portion has no conversion
  // to kilograms, so the 2 is taken as it stands: 31.00.
  test.each([
    ['lamb', '280', 'g', '4.34'],
    ['lamb', '280', 'qr ', '4.34'],
    ['lamb', '0.28', 'kg', '4.34'],
    ['lamb', '2', 'portion', '31.00'],
    ['oil', '0.5', 'L', '2.00'],
  ])('with %s, %s %s of it, costs %s', (product_id, qty, uom, total) =>
    expect(recipeCost({ lines: [line({ product_id, qty, uom })], yield_qty: '1' }, products).total.toFixed(2)).toBe(
      total,
    ),
  );
  // A line left as newIngredient makes it is dropped, and a blank yield goes out as 1 portion.
  test('goes out without its empty lines', () => {
    expect(recipeBody({ ...NEW_RECIPE, yield_qty: '', yield_uom: ' ', lines: [line({})] }, null)).toMatchObject({
      ...{ yield_qty: '1', yield_uom: 'portion', lines: [], active: true },
    });
  });

  test('keeps its sub-recipe and what the form does not show', async () => {
    const { tables } = await startAs('restaurant-manager');
    const kebab = named(tables.restRecipes, 'Quzu tikə kabab');
    // Set on the row because the form has no field for it; the save must not wipe it out.
    kebab.instructions = 'Közdə 12 dəqiqə';
    open(`/recipes/${kebab.id}`);
    expect(await screen.findByText('Kabab marinadı · Yarımfabrikat')).toBeTruthy();
    // An unreadable quantity is answered with a message, and the same form can be corrected and
    // saved afterwards.
    await type('Miqdar', '1,,5', 0);
    await save();
    expect(await screen.findAllByText('Rəqəmi düzgün yazın')).toBeTruthy();
    await type('Miqdar', '300', 0);
    await save();
    await waitFor(() => expect(kebab.lines[0].qty).toBe('300'));
    expect(kebab.lines[1].sub_recipe_id).toBe(named(tables.restRecipes, 'Kabab marinadı').id);
    expect(kebab.instructions).toBe('Közdə 12 dəqiqə');
  });
});

test('the analysis shows one class of dishes at a time', async () => {
  await startAs('restaurant-manager');
  open('/menu-engineering');
  await press('Keçən ay');
  // The pattern asks for a count that starts with 1 to 9, so the chosen class has dishes to list.
  await pressButton(/^Zəiflər: [1-9]/);
  await waitFor(() => expect(screen.queryAllByText('Ulduzlar')).toHaveLength(1)); // the tile alone
  // The tile and at least one more place, while the other class is left with its tile.
  expect(screen.getAllByText('Zəiflər').length).toBeGreaterThan(1);
});
