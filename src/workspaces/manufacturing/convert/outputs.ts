import { newKey } from '@/core/mergeRows';
import { dotted, isBadMoney, isBadNumber, isBadQty } from '@/ui/numbers';
import type { DisassemblyInput } from '../conversions';

export const METHODS = ['quantity', 'percentage', 'manual', 'market'] as const;
export type Method = (typeof METHODS)[number];
/** Whether the shares are typed. Otherwise the server works them out. */
export const hasShares = (method: Method) => method === 'percentage' || method === 'manual';

export type OutputForm = { key: string; product: string | null; qty: string; share: string; waste: boolean };
export const emptyOutput = (): OutputForm => ({
  ...{ key: newKey(), product: null, qty: '1' },
  ...{ share: '0', waste: false },
});

/** Lines without a product that are no waste either were left empty. */
export const filledOutputs = (lines: readonly OutputForm[]) => lines.filter(({ waste, product }) => waste || product);

const isBadShare = (method: Method, share: string) => (method === 'manual' ? isBadMoney : isBadNumber)(share);
export const isBadOutput = (method: Method, { qty, share }: OutputForm) =>
  isBadQty(qty) || (hasShares(method) && isBadShare(method, share));

export const outputsOf = (method: Method, lines: readonly OutputForm[]): DisassemblyInput['outputs'] =>
  lines.map(({ product, qty, share, waste }) => ({
    output_product_id: waste ? null : product,
    qty: dotted(qty) || '0',
    // One that can't be typed now may still hold a slip from before.
    cost_share: isBadShare(method, share) ? '0' : dotted(share) || '0',
    is_waste: waste,
  }));
