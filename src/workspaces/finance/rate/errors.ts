import { dmy } from '@/ui/days';
import { errorText } from '@/ui/errors';

const TEXTS: Record<string, string> = {
  fx_rate_exists: 'mobile.fin2.cr.rate_exists',
  fx_rate_used: 'mobile.fin2.cr.rate_used_err',
};

/** Why a rate was not saved or deleted; `none` is for no answer at all. */
export const rateError = (e: unknown, none: string): string =>
  errorText(e, {
    keys: (code) => (TEXTS[code] ? [TEXTS[code]] : []),
    values: ({ currency, date }) => ({ cur: currency ?? '', date: typeof date === 'string' ? dmy(date) : '' }),
    none,
  });
