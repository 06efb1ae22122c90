import { create } from 'zustand';
import { countProducts, getProducts } from '@/core/catalog';
import { useAuthStore } from '@/core/session';
import { onOtherCompany, readStored, writeStored } from '@/core/stored';
import { i18n } from '@/i18n/i18n';
import { randomUUID } from '@/platform/device';
import type { CustomerRow } from '@/workspaces/customers/records';
import { type Attempt, ofCart, useCartStore, useSaleExtras } from './cart';
import type { DiscountSpec } from './pricing';

const LIST = 'pos_held_sales';
const COUNTER = 'pos_held_seq';

/** A sale put aside until the customer comes back. */
export type HeldSale = {
  id: string;
  temp_no: string;
  created_at: string;
  cashier_user_id: string | null;
  customer: CustomerRow | null;
  lines: { product_id: string; name: string; qty: number }[];
  line_discounts: Record<string, DiscountSpec>;
  basket_discount: DiscountSpec | null;
  gifts: Record<string, string>;
  points_to_redeem: number;
  total: number;
  /** Under which the sale may have reached the server before it was held. */
  attempt?: Attempt | null;
};

type HeldSales = { list: HeldSale[]; loaded: boolean; load: () => Promise<void> };

/** The held sales of this phone, the newest first; every cashier sees them. */
export const useHeldSales = create<HeldSales>()((set, get) => ({
  list: [],
  loaded: false,
  load: async () => {
    const before = get().list;
    const list = await readStored<HeldSale[]>(LIST).catch(() => undefined);
    // What was held or recalled while it was read is newer; an unread list is not an empty one.
    if (list !== undefined && get().list === before) set({ list: list ?? [], loaded: true });
  },
}));
onOtherCompany(() => useHeldSales.setState({ list: [], loaded: false }));

async function save(list: HeldSale[]) {
  useHeldSales.setState({ list });
  await writeStored(LIST, list);
}

export class RecallBlockedError extends Error {
  constructor() {
    super('recall_blocked');
  }
}

let holding = false;

/** Puts the sale in progress aside and gives its number; null for an empty cart, or while another hold runs. */
export async function holdCurrentSale(total: number): Promise<string | null> {
  const cart = useCartStore.getState;
  if (cart().lines.length === 0 || holding) return null;
  holding = true;
  try {
    const next = (Number(await readStored(COUNTER)) || 0) + 1;
    await writeStored(COUNTER, next);
    const { loaded, load } = useHeldSales.getState();
    if (!loaded) await load();
    if (cart().lines.length === 0) return null;
    // From here to the emptied cart in one go: what is pressed meanwhile would be lost.
    const { customer, lineDiscounts, basketDiscount, gifts, pointsToRedeem, attempt } = useSaleExtras.getState();
    const held: HeldSale = {
      id: randomUUID(),
      temp_no: `H-${String(next).padStart(4, '0')}`,
      created_at: new Date().toISOString(),
      cashier_user_id: useAuthStore.getState().claims?.sub ?? null,
      customer,
      lines: cart().lines.map(({ product, qty }) => ({ product_id: product.id, name: product.name_az, qty })),
      line_discounts: lineDiscounts,
      basket_discount: basketDiscount,
      gifts,
      points_to_redeem: pointsToRedeem,
      total,
      attempt,
    };
    const stored = save([held, ...useHeldSales.getState().list]);
    cart().clear();
    await stored;
    return held.temp_no;
  } finally {
    holding = false;
  }
}

export async function discardHeldSale(id: string) {
  await save(useHeldSales.getState().list.filter((held) => held.id !== id));
}

/** Brings a held sale back into the empty cart, at today's prices; `dropped` lines have products no longer sold. */
export async function recallHeldSale(id: string): Promise<{ held: HeldSale; dropped: number } | null> {
  const blocked = () => useCartStore.getState().lines.length > 0;
  if (blocked()) throw new RecallBlockedError();
  const held = useHeldSales.getState().list.find((one) => one.id === id);
  if (!held) return null;
  const products = new Map((await getProducts(held.lines.map((line) => line.product_id))).map((p) => [p.id, p]));
  // Without a catalogue the phone knows nothing of what is sold; the sale would be lost.
  if (products.size === 0 && (await countProducts()) === 0) throw new Error(i18n.t('mobile.pos.catalog_loading'));
  if (blocked()) throw new RecallBlockedError(); // a product was scanned meanwhile
  const lines = held.lines.flatMap(({ product_id, qty }) => {
    const product = products.get(product_id);
    return product ? [{ product, qty }] : [];
  });
  if (lines.length > 0) {
    useCartStore.setState({ lines });
    useSaleExtras.setState({
      customer: held.customer,
      lineDiscounts: ofCart(held.line_discounts, lines),
      gifts: ofCart(held.gifts, lines),
      basketDiscount: held.basket_discount,
      couponId: null,
      pointsToRedeem: held.points_to_redeem,
      attempt: held.attempt ?? null,
    });
  }
  await discardHeldSale(id);
  return { held, dropped: held.lines.length - lines.length };
}
