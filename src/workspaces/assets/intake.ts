import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesTotals } from '@/core/booked';
import { type PickedFile, uploadFile } from '@/core/files';
import { fetchFaAssets, sameNamed } from './assets';
import { fetchFaSummary } from './reports';

// ---------------------------------------------------------------- goods that become assets

/** A product at one place, which two ids tell. */
export type StockItem = {
  product_id: string;
  location_id: string;
  name: string;
  on_hand: Amount;
  unit: string;
  avg_cost?: Amount | null;
  fa_category_id?: string | null;
};
/** The server wants the text also when it is empty. */
export const fetchFaStockItems = (text: string, location?: string | null) =>
  api<StockItem[]>(
    `/fixed-assets/stock-items?q=${encodeURIComponent(text.trim())}${location ? `&location_id=${encodeURIComponent(location)}` : ''}`,
  );

export type FromStock = {
  product_id: string;
  location_id: string;
  qty: number;
  category_id: string;
  date: string;
  /** Null: the product's. */
  name: string | null;
  one_card_per_unit: boolean;
  note: null;
};
const take = changesTotals({
  kind: 'asset_from_stock',
  forOne: true,
  decides: true, // a colleague may take the same goods
  of: ({ body, product }: { body: FromStock; product: string }) => ({
    id: body.category_id,
    q: body.name ?? product,
  }),
  read: sameNamed,
  totals: (cards) => ({ cards: cards.length }),
  change: ({ body }) => ({ cards: body.one_card_per_unit ? body.qty : 1 }),
  name: ({ body, product }) => body.name ?? product,
  send: ({ body }, signal) => post<{ assets: { id: string }[] }>('/fixed-assets/from-stock', body, { signal }),
});
/** The ids of the new cards; none when the answer was lost and the register only tells that they are there. */
export async function faFromStock(body: FromStock, product: string): Promise<string[]> {
  const answer = await take({ body, product });
  return 'assets' in answer ? answer.assets.map(({ id }) => id) : [];
}

// ---------------------------------------------------------------- assets from before, in a workbook

export const OPENING_TEMPLATE = '/fixed-assets/opening/template.xlsx';

export type OpeningRow = {
  /** Its number in the file. */
  row: number;
  asset_no?: string | null;
  /** "complete": a card that lacks its opening values gets them. */
  action: 'create' | 'complete';
  name?: string | null;
  category?: string | null;
  acquisition_date?: string | null;
  cost: Amount;
  accumulated: Amount;
  nbv: Amount;
  remaining_months?: number | null;
  monthly: Amount;
};
export type OpeningPreview = {
  count: number;
  cost: Amount;
  accumulated: Amount;
  nbv: Amount;
  monthly: Amount;
  /** The first month of depreciation. */
  start: string;
  opening_date: string;
  errors: { row: number; field?: string | null; code: string }[];
  rows: OpeningRow[];
};
const sendBook = <T>(action: 'preview' | 'import', file: PickedFile, opening_date: string) =>
  uploadFile<T>(`/fixed-assets/opening/${action}`, file, 'file', { opening_date });
/** Checks a file and changes nothing. */
export const previewOpening = (file: PickedFile, opening_date: string) =>
  sendBook<OpeningPreview>('preview', file, opening_date);

export type OpeningResult = { created: number; completed: number; doc_no?: string | null };
type Opening = {
  file: PickedFile;
  opening_date: string;
  count: number;
  /** Of the cards that are new. */
  names: string[];
};
const INCOMPLETE = 'incomplete';
function byName(names: readonly string[]) {
  const times: Record<string, number> = {};
  for (const name of names) times[name] = (times[name] ?? 0) + 1;
  return times;
}
const importBook = changesTotals({
  kind: 'asset_opening',
  of: ({ names }: Opening) => ({ id: 'all', names }),
  // New cards stand in the register; the others are no longer incomplete.
  read: async ({ names }, signal) => {
    if (names.length === 0) return { [INCOMPLETE]: (await fetchFaSummary(signal)).incomplete_opening };
    const wanted = new Set(names);
    return byName((await fetchFaAssets({}, signal)).flatMap(({ name }) => (wanted.has(name) ? name : [])));
  },
  totals: (there) => there,
  change: ({ names, count }): Record<string, number> => (names.length === 0 ? { [INCOMPLETE]: -count } : byName(names)),
  send: ({ file, opening_date }) => sendBook<OpeningResult>('import', file, opening_date),
  limit: 120_000,
  goesOn: () => true,
});
/** Takes over what the preview has shown. Null when the answer was lost and only the register tells of it. */
export async function importOpening(file: PickedFile, { opening_date, count, rows }: OpeningPreview) {
  const names = rows.flatMap(({ action, name }) => (action === 'create' && name ? name : []));
  const answer = await importBook({ file, opening_date, count, names });
  return 'created' in answer && 'completed' in answer ? (answer as OpeningResult) : null;
}
