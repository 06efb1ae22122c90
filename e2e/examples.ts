import type { Company } from '../demo/company';

type Tables = Company['tables'];

/** Who looks at the routes below a path; everywhere else it is the owner. */
export const PEOPLE_OF: [prefix: string, person: string][] = [
  ['/connect', 'none'],
  ['/login', 'none'],
  ['/portal', 'customer-editor'],
];

/**
 * Addresses for routes with a name in brackets. `/manage/price-lists/[id]` needs none: it opens the first record of
 * the demo company's table `priceLists`.
 */
export const ADDRESSES: Record<string, (tables: Tables) => string> = {
  '/manage/inventory/catalog/[id]': ({ products }) => `/manage/inventory/catalog/${products[0].id}`,
  '/manage/inventory/catalog/cost/[id]': ({ products }) => `/manage/inventory/catalog/cost/${products[0].id}`,
  '/manage/inventory/labels/[id]': () => '/manage/inventory/labels/tpl-shelf',
};

/** Routes that only lead on to another one. */
export const LEADS_TO: Record<string, string> = {};
