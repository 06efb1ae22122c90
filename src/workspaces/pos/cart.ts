import { create } from 'zustand';
import type { Amount } from '@/core/amount';
import { getProducts, type LocalProduct } from '@/core/catalog';
import { onOtherCompany } from '@/core/stored';
import type { CustomerRow } from '@/workspaces/customers/records';
import { usePromotions } from './lists';
import { birthdayPctFor, type CartLine, type DiscountSpec, type SaleTotals, saleTotals } from './pricing';
import { usePosSettings } from './settings';

type Cart = {
  lines: CartLine[];
  addProduct: (product: LocalProduct) => void;
  /** So many more or less; none left takes the product out. */
  addQty: (productId: string, by: number) => void;
  clear: () => void;
};

/** What is being sold, in the order in which it was added. Kept in memory only. */
export const useCartStore = create<Cart>()((set) => ({
  lines: [],
  addProduct: (product) =>
    set(({ lines }) => ({
      lines: lines.some((line) => line.product.id === product.id)
        ? lines.map((line) => (line.product.id === product.id ? { ...line, qty: line.qty + 1 } : line))
        : [...lines, { product, qty: 1 }],
    })),
  addQty: (productId, by) =>
    set(({ lines }) => ({
      lines: lines
        .map((line) => (line.product.id === productId ? { ...line, qty: line.qty + by } : line))
        .filter(({ qty }) => qty > 0),
    })),
  clear: () => set({ lines: [] }),
}));

/** Gives the lines of the cart their products as the phone's catalogue has them now. */
export async function renewPrices() {
  const products = await getProducts(useCartStore.getState().lines.map((line) => line.product.id)).catch(() => []);
  if (products.length === 0) return;
  useCartStore.setState(({ lines }) => ({
    lines: lines.map((line) => ({
      ...line,
      product: products.find(({ id }) => id === line.product.id) ?? line.product,
    })),
  }));
}

/** The id under which a sale was sent, and what it was of. */
export type Attempt = { id: string; of: string };

const noExtras = {
  lineDiscounts: {} as Record<string, DiscountSpec>,
  basketDiscount: null as DiscountSpec | null,
  couponId: null as string | null,
  gifts: {} as Record<string, string>,
  pointsToRedeem: 0,
  customer: null as CustomerRow | null,
  /** The sale was sent without an answer: it may be in the books, and must not get there a second time. */
  attempt: null as Attempt | null,
};
type Extras = typeof noExtras & {
  setLineDiscount: (productId: string, discount: DiscountSpec | null) => void;
  setBasketDiscount: (discount: DiscountSpec | null) => void;
  applyCoupon: (couponId: string, pct: number) => void;
  setGift: (productId: string, reasonId: string | null) => void;
  setPointsToRedeem: (points: number) => void;
  setCustomer: (customer: CustomerRow | null) => void;
  reset: () => void;
};

const without = <V>(map: Record<string, V>, key: string) => {
  const { [key]: _, ...rest } = map;
  return rest;
};
const real = (discount: DiscountSpec | null) => (discount && discount.value > 0 ? discount : null);

/** What belongs to the sale in progress besides its products. */
export const useSaleExtras = create<Extras>()((set) => ({
  ...noExtras,
  setLineDiscount: (productId, discount) =>
    set(({ lineDiscounts }) => {
      const kept = real(discount);
      return { lineDiscounts: kept ? { ...lineDiscounts, [productId]: kept } : without(lineDiscounts, productId) };
    }),
  setBasketDiscount: (discount) => set({ basketDiscount: real(discount), couponId: null }),
  applyCoupon: (couponId, pct) => set({ couponId, basketDiscount: real({ type: 'pct', value: pct }) }),
  setGift: (productId, reasonId) =>
    set(({ gifts, lineDiscounts }) =>
      reasonId
        ? { gifts: { ...gifts, [productId]: reasonId }, lineDiscounts: without(lineDiscounts, productId) }
        : { gifts: without(gifts, productId) },
    ),
  setPointsToRedeem: (points) => set({ pointsToRedeem: Math.max(0, Math.floor(points) || 0) }),
  setCustomer: (customer) =>
    set((s) => ({ customer, pointsToRedeem: customer?.id === s.customer?.id ? s.pointsToRedeem : 0 })),
  reset: () => set(noExtras),
}));

/** The entries whose product is in the cart; the same record when all are. */
export function ofCart<V>(map: Record<string, V>, lines: readonly CartLine[]): Record<string, V> {
  const kept = Object.entries(map).filter(([id]) => lines.some((line) => line.product.id === id));
  return kept.length === Object.keys(map).length ? map : Object.fromEntries(kept);
}

useCartStore.subscribe(({ lines }, before) => {
  if (lines === before.lines) return;
  const extras = useSaleExtras.getState();
  if (lines.length === 0) return extras.reset();
  const lineDiscounts = ofCart(extras.lineDiscounts, lines);
  const gifts = ofCart(extras.gifts, lines);
  if (lineDiscounts !== extras.lineDiscounts || gifts !== extras.gifts) {
    useSaleExtras.setState({ lineDiscounts, gifts });
  }
});

/**
 * Takes out what was sold: all, or the lines of an earlier attempt. What has been added to these stays for a sale of its own,
 * without what was given on the whole of the first one. Tells whether there is any.
 */
export function takeSold(sold?: readonly { product_id: string; qty: Amount }[]): boolean {
  const left = ({ product, qty }: CartLine) =>
    (sold ?? []).reduce((rest, line) => (line.product_id === product.id ? rest - Number(line.qty) : rest), qty);
  const lines = useCartStore.getState().lines.flatMap((line) => {
    return sold && left(line) > 0 ? [{ ...line, qty: left(line) }] : [];
  });
  useCartStore.setState({ lines });
  if (lines.length === 0) return false;
  // So many manats off were given for the pieces that are sold; per cent hold for each piece.
  const stays = ([id, { type }]: [string, DiscountSpec]) =>
    type === 'pct' || !sold?.some(({ product_id }) => product_id === id);
  useSaleExtras.setState(({ lineDiscounts }) => ({
    attempt: null,
    basketDiscount: null,
    couponId: null,
    pointsToRedeem: 0,
    lineDiscounts: Object.fromEntries(Object.entries(lineDiscounts).filter(stays)),
  }));
  return true;
}

onOtherCompany(() => {
  useCartStore.getState().clear();
  useSaleExtras.getState().reset(); // a customer may have been chosen before the first product
});

let last: { of: readonly unknown[]; totals: SaleTotals } | null = null;

/** The totals of the sale in progress. Several screens of the till show them: they are computed once for each change. */
export function useSaleTotals(): SaleTotals {
  const lines = useCartStore((s) => s.lines);
  const lineDiscounts = useSaleExtras((s) => s.lineDiscounts);
  const basketDiscount = useSaleExtras((s) => s.basketDiscount);
  const gifts = useSaleExtras((s) => s.gifts);
  const pointsToRedeem = useSaleExtras((s) => s.pointsToRedeem);
  const customer = useSaleExtras((s) => s.customer);
  const promotions = usePromotions();
  const settings = usePosSettings();
  const of = [lines, lineDiscounts, basketDiscount, gifts, pointsToRedeem, customer, promotions, settings];
  if (last && of.every((value, i) => value === last?.of[i])) return last.totals;
  const totals = saleTotals(lines, lineDiscounts, basketDiscount, {
    promotions,
    gifts,
    birthdayPct: birthdayPctFor(customer?.birthday_date, settings),
    pointsToRedeem,
    pointsBalance: Number(customer?.points_balance) || 0,
    redeemRate: Number(settings?.loyalty_points_redeem_rate) || 0,
  });
  last = { of, totals };
  return totals;
}
