import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { hasPerm, useAuthStore } from '@/core/session';
import { i18n, textOf } from '@/i18n/i18n';
import type { TextKey } from '@/i18n/keys';
import { errorText } from '@/ui/errors';
import { decimal, joined, moneyPlain } from '@/ui/format';
import type { Tone } from '@/ui/theme';
import type { Approval, ExpPayCard } from '../expPay';

type Names<K> = K extends `mobile.exppay2.${infer Name}` ? Name : never;
type ExpText = (name: Names<TextKey>, values?: Record<string, unknown>) => string;

/** The texts of expeditor pay by their short names, and all others. */
export function useExpText() {
  const { t } = useTranslation();
  const x: ExpText = (name, values) => t(`mobile.exppay2.${name}`, { ...values });
  return { t, x };
}

export const expPayError = (e: unknown) =>
  errorText(e, {
    keys: (code) => [`mobile.exppay2.errors.${code}`],
    none: (other) => (other instanceof Error ? other.message : String(other)),
  });

export function useExpPerms() {
  const claims = useAuthStore((session) => session.claims);
  return { canManage: hasPerm(claims, 'exp_pay.manage'), canApprove: hasPerm(claims, 'exp_pay.approve') };
}

export const STATUS_TONE: Record<ExpPayCard['status'], Tone> = { no_plan: 'grey', open: 'blue', approved: 'green' };

/** An amount without its currency; a missing one is 0. */
export const m2 = (value: Amount | null | undefined) => moneyPlain(value ?? 0);
export const pct = (value: Amount | null | undefined) => (value == null ? '-' : `${decimal(Number(value))} %`);

type Named = Pick<ExpPayCard, 'name' | 'phone'>;
export const nameOf = ({ name, phone }: Named) => name ?? phone ?? '-';

export const expeditorHref = (userId: string, month: string) =>
  ({ pathname: '/manage/distribution/exp-pay/[userId]', params: { userId, month } }) as const;
export const planHref = (month: string) =>
  ({ pathname: '/manage/distribution/exp-pay/plan', params: { month } }) as const;

/** How many months were approved, and whose were not, with the reason. */
export const approvalText = (x: ExpText, { approved, failed }: Approval) =>
  joined(
    x('approved_n', { n: approved.length }),
    ...failed.map(({ name, code }) => {
      const key = `mobile.exppay2.errors.${code}`;
      return `${name ?? '-'}: ${code && i18n.exists(key) ? textOf(key) : (code ?? '-')}`;
    }),
  );
