/*
 * Holds the menu that the restaurants share: categories, dishes and modifier groups, each an array
 * in `tables`. `remove` registers the delete endpoint for all three, and `one` finds a row or
 * refuses with the code given. Dishes are stored with a category id and leave through `shown`,
 * which adds the category's name. Orders read the same dish and group rows when a line is added.
 */
import type { Company } from '../company';
import { body, done, need, type Row, refuse } from '../kit';
import { sees } from './rights';

const MANAGE = 'restaurant.menu.manage';

/** One menu for all restaurants: categories, dishes and what can be chosen with them. */
export function menu({ app, tables }: Company) {
  const { menuCategories, menuItems, modifierGroups } = tables;
  const nameOf = (id: string | null) => menuCategories.find((one) => one.id === id)?.name ?? null;
  // The name is looked up on each read, so a renamed category shows at once; null stands for no
  // category or one that has been removed.
  const shown = (item: Row) => ({ ...item, category_name: nameOf(item.category_id) });
  const one = (rows: Row[], id: string | undefined, code: string): Row =>
    rows.find((row) => row.id === id) ?? refuse(404, code);
  const codeIsFree = (code: string, own?: string) => {
    if (menuItems.some((item) => item.code === code && item.id !== own)) {
      refuse(409, 'duplicate_code', 'Bu kod tutulub.');
    }
  };
  const remove = (path: string, rows: Row[], code: string) =>
    app.delete(`/restaurant/menu/${path}/:id`, (c) => {
      need(c, MANAGE);
      // `one` refuses an unknown id before `splice` runs. That matters, since an index of -1 would
      // remove the last row.
      rows.splice(rows.indexOf(one(rows, c.req.param('id'), code)), 1);
      return done(c);
    });

  app.get('/restaurant/menu/categories', (c) => c.json((sees(c), menuCategories)));
  app.post('/restaurant/menu/categories', async (c) => {
    need(c, MANAGE);
    const row = { ...(await body(c)), id: crypto.randomUUID() };
    menuCategories.push(row);
    return c.json(row, 201);
  });
  remove('categories', menuCategories, 'category_not_found');

  app.get('/restaurant/menu/items', (c) => c.json((sees(c), menuItems.map(shown))));
  app.post('/restaurant/menu/items', async (c) => {
    need(c, MANAGE);
    const sent = await body(c);
    codeIsFree(sent.code);
    const row = { ...sent, id: crypto.randomUUID() };
    menuItems.push(row);
    return c.json(shown(row), 201);
  });
  app.put('/restaurant/menu/items/:id', async (c) => {
    need(c, MANAGE);
    const row = one(menuItems, c.req.param('id'), 'item_not_found');
    const sent = await body(c);
    // Passing the dish's own id lets it keep its code.
    codeIsFree(sent.code, row.id);
    return c.json(shown(Object.assign(row, sent, { id: row.id })));
  });
  remove('items', menuItems, 'item_not_found');
  app.post('/restaurant/menu/items/:id/availability', async (c) => {
    need(c, MANAGE, 'restaurant.pos', 'restaurant.kitchen');
    const row = one(menuItems, c.req.param('id'), 'item_not_found');
    // Just this field is taken from the body. While it is false, the order endpoint refuses to add
    // the dish.
    row.available = (await body(c)).available;
    return c.json(shown(row));
  });

  /** Options have no ids when they are saved, and get new ones. */
  const withIds = (sent: Record<string, any>) => ({
    ...sent,
    modifiers: sent.modifiers.map((option: object) => ({ ...option, id: crypto.randomUUID() })),
  });
  app.get('/restaurant/menu/modifier-groups', (c) => c.json((sees(c), modifierGroups)));
  app.post('/restaurant/menu/modifier-groups', async (c) => {
    need(c, MANAGE);
    const row = { ...withIds(await body(c)), id: crypto.randomUUID() };
    modifierGroups.push(row);
    return c.json(row, 201);
  });
  app.put('/restaurant/menu/modifier-groups/:id', async (c) => {
    need(c, MANAGE);
    const row = one(modifierGroups, c.req.param('id'), 'group_not_found');
    // An update replaces the whole list of options and gives them new ids, so ids that a client
    // read earlier stop matching. Lines already ordered hold their own copies of name and price.
    // The body must carry `modifiers`, even if empty, because `withIds` maps over it.
    return c.json(Object.assign(row, withIds(await body(c)), { id: row.id }));
  });
  remove('modifier-groups', modifierGroups, 'group_not_found');
}
