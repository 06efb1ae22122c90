import { ApiError } from '@/core/api';
import { i18n, textOf } from '@/i18n/i18n';
import { detailOf } from '@/ui/errors';

type Told = { code?: string; message?: string };

/** Why a call about a customer failed. The texts of its codes stand under the first prefix that has one. */
export function custErr(e: unknown, ...prefixes: string[]): string {
  if (!(e instanceof ApiError)) return (e instanceof Error && e.message) || textOf('mobile.mgmt.save_failed');
  const { code, message, errors } = detailOf(e) as Told & { errors?: Told[] };
  const told = (code: string | undefined, fallback: string) => {
    const key = code && prefixes.map((prefix) => `${prefix}.${code}`).find((k) => i18n.exists(k));
    return key ? textOf(key) : fallback;
  };
  const head = told(code, message ?? e.message);
  if (!Array.isArray(errors) || errors.length === 0) return head;
  return `${head}: ${errors.map((one) => told(one.code, one.message ?? '')).join('; ')}`;
}
