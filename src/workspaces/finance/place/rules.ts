import { ApiError } from '@/core/api';
import { type Detail, detailOf } from '@/ui/errors';

export const currencyCode = (text: string) => text.toUpperCase().slice(0, 3);
/** What the server says to a refusal with this code, which the screen answers itself; any other failure is thrown on. */
export const refusal =
  (code: string) =>
  (e: unknown): Detail => {
    if (e instanceof ApiError && e.code === code) return detailOf(e);
    throw e;
  };
