import type { Amount } from '@/core/amount';
import { money, moneyPlain } from '@/ui/format';

export const isForeign = (currency: string | null | undefined): boolean => !!currency && currency !== 'AZN';

/** An amount in the currency of its order or debt. */
export const inCurrency = (value: Amount | null | undefined, currency: string | null | undefined): string =>
  isForeign(currency) ? `${moneyPlain(value)} ${currency}` : money(value);
