/*
 * Keeps recipes and works out which products, and how much of each, a dish takes. The inner
 * `needs` walks a recipe and its sub-recipes down to products, and `costOf` prices that result.
 * The returned object offers the same by dish: it finds the recipe through the dish's `recipe_id`,
 * and closing an order uses its `needs` to move stock.
 */
import type { Company } from '../company';
import { body, dec, done, need, type Row, refuse, sum } from '../kit';
import { sees } from './rights';

const MANAGE = 'restaurant.menu.manage';
/** How many of a product's unit one of a recipe's is. */
const IN: Record<string, number> = { 'g kg': 0.001, 'ml l': 0.001, 'kg g': 1000, 'l ml': 1000 };

export type Kitchen = ReturnType<typeof recipes>;

/** What dishes are made of. */
export function recipes({ app, tables }: Company) {
  const { restRecipes, products, menuItems } = tables;
  const one = (id: string | undefined): Row =>
    restRecipes.find((row) => row.id === id) ?? refuse(404, 'recipe_not_found', 'Resept tapılmadı.');

  // A product used on two lines appears twice in the result; entries are not merged.
  type Needed = { product: Row; qty: number };
  /** The products that go into so many units of what a recipe makes, those of its sub-recipes, too. */
  function needs(recipe: Row, made: number, depth = 0): Needed[] {
    // A yield that is 0 or missing counts as 1, which avoids dividing by zero.
    const times = made / (Number(recipe.yield_qty) || 1);
    return recipe.lines.flatMap((line: Row) => {
      // For a recipe that yields 10, making 5 gives `times` 0.5. A line of 200 g with 10 percent
      // waste then needs 110 g, which is 0.11 for a product kept in kg.
      const qty = Number(line.qty) * times * (1 + Number(line.waste_pct) / 100);
      const sub = line.sub_recipe_id && restRecipes.find((row) => row.id === line.sub_recipe_id);
      // The depth limit ends the walk when recipes contain each other: five levels of sub-recipes
      // count, and deeper ones add nothing. Units that are equal or not listed in IN are taken one
      // to one.
      if (sub) return depth < 5 ? needs(sub, qty * (IN[`${line.uom} ${sub.yield_uom}`] ?? 1), depth + 1) : [];
      const product = products.find((row) => row.id === line.product_id);
      return product ? [{ product, qty: qty * (IN[`${line.uom} ${product.unit}`] ?? 1) }] : [];
    });
  }
  // By default this is the cost of one unit of the yield, not of the whole batch, at the products'
  // current prices.
  const costOf = (recipe: Row, made = 1) =>
    sum(needs(recipe, made), ({ product, qty }) => qty * Number(product.cost_price));

  const shown = (recipe: Row) => ({
    ...recipe,
    cost_per_yield: dec(costOf(recipe), 4),
    lines: recipe.lines.map((line: Row) => ({
      ...line,
      sub_recipe_name: restRecipes.find((row) => row.id === line.sub_recipe_id)?.name ?? null,
    })),
  });
  const head = (recipe: Row) => {
    const { lines: _, ...rest } = shown(recipe);
    return rest;
  };
  const checked = (sent: Record<string, any>, own?: string) => {
    if (restRecipes.some((row) => row.code === sent.code && row.id !== own)) {
      refuse(409, 'duplicate_code', 'Bu kod tutulub.');
    }
    return sent;
  };
  app.get('/restaurant/recipes', (c) => c.json((sees(c), restRecipes.map(head))));
  app.get('/restaurant/recipes/:id', (c) => c.json((sees(c), shown(one(c.req.param('id'))))));
  app.post('/restaurant/recipes', async (c) => {
    need(c, MANAGE);
    // The empty list is a default that the body may replace; `needs` and `shown` both rely on
    // `lines` being there.
    const row = { lines: [], ...checked(await body(c)), id: crypto.randomUUID() };
    restRecipes.push(row);
    return c.json(shown(row), 201);
  });
  app.put('/restaurant/recipes/:id', async (c) => {
    need(c, MANAGE);
    const row = one(c.req.param('id'));
    return c.json(shown(Object.assign(row, checked(await body(c), row.id), { id: row.id })));
  });
  app.delete('/restaurant/recipes/:id', (c) => {
    need(c, MANAGE);
    const row = one(c.req.param('id'));
    restRecipes.splice(restRecipes.indexOf(row), 1);
    // Dishes that used the recipe go back to the estimated cost, and selling them no longer moves
    // stock.
    for (const item of menuItems) if (item.recipe_id === row.id) item.recipe_id = null;
    return done(c);
  });

  const recipeOf = (item: Row | undefined) => restRecipes.find((row) => row.id === item?.recipe_id);
  return {
    /** What one portion costs the kitchen; about a third of its price where nobody has written a recipe. */
    cost: (item: Row) => {
      const recipe = recipeOf(item);
      // Without a recipe, a dish priced at 10 is taken to cost 3.20.
      return recipe ? costOf(recipe) : 0.32 * Number(item.price);
    },
    /** The products that so many portions take. */
    needs: (item: Row | undefined, portions: number) => {
      const recipe = recipeOf(item);
      // A portion is one unit of the yield: with a yield of 4, two portions take half of the
      // recipe's quantities.
      return recipe ? needs(recipe, portions) : [];
    },
  };
}
