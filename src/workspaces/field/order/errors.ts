import { errorText } from '@/ui/errors';

/** Why nothing has come of what the agent did with an order. */
export const orderError = (e: unknown) =>
  errorText(e, {
    keys: (code) => [code === 'insufficient_stock' ? 'mobile.deliver.stock_body' : '', `mobile.sales2.err.${code}`],
    none: (failure) => (failure as Error).message,
  });
