import type { TFunction } from 'i18next';
import { ApiError } from '@/core/api';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { writeNumber } from '@/ui/format';
import { isBadAmount, numberOf, type Typed } from '@/ui/numbers';
import type { CreditPartner, CreditSettings, InternalCreditQuote, PartnerCreditQuote } from './calls';

/** What the seller has entered for a sale that a partner finances. */
export type PartnerCreditInput = {
  partner_id: string;
  term_months: number | null;
  /** Typed text, as all amounts here. */
  cash_part: string;
  contract_no: string;
};

/** What the seller has entered for an instalment contract of the store itself. */
export type InternalCreditInput = {
  down_payment: string;
  months: string;
  rate_pct: string;
  /** Empty: the day that the server proposes. */
  first_due: string;
};

export const emptyPartnerCredit: PartnerCreditInput = {
  partner_id: '',
  term_months: null,
  cash_part: '',
  contract_no: '',
};
export const emptyInternalCredit: InternalCreditInput = { down_payment: '', months: '', rate_pct: '', first_due: '' };

/** A percentage in Azerbaijani writing, whatever the language. */
export const pctText = (value: Typed) => writeNumber(numberOf(value), { most: 3, mark: ',' });

/** The part of a sale that is left for the partner. */
export const creditPart = (total: number, cashPart: string) => Math.round((total - numberOf(cashPart)) * 100) / 100;

/** Whether what is paid now leaves nothing to finance. */
export const coversAll = (total: number, paid: string) => total > 0 && numberOf(paid) >= total - 0.005;

const leavesCredit = (total: number, paid: string) =>
  !isBadAmount(paid) && numberOf(paid) >= 0 && numberOf(paid) < total - 0.005;

export const partnerCreditReady = (value: PartnerCreditInput, total: number, quote: PartnerCreditQuote | null) =>
  value.partner_id !== '' && !!value.term_months && leavesCredit(total, value.cash_part) && quote?.ok === true;

export const internalCreditReady = (
  value: InternalCreditInput,
  total: number,
  hasCustomer: boolean,
  quote: InternalCreditQuote | null,
) => hasCustomer && leavesCredit(total, value.down_payment) && numberOf(value.months) > 0 && quote?.ok === true;

/** Chooses where there is no choice, and drops a term that the partner no longer offers. */
export function settlePartner(value: PartnerCreditInput, partners: readonly CreditPartner[]): PartnerCreditInput {
  const partner_id = value.partner_id || (partners.length === 1 ? partners[0].id : '');
  const terms = partners.find((partner) => partner.id === partner_id)?.terms;
  const kept = value.term_months && terms && !terms.includes(value.term_months) ? null : value.term_months;
  const term_months = value.term_months || terms?.length !== 1 ? kept : terms[0];
  return partner_id === value.partner_id && term_months === value.term_months
    ? value
    : { ...value, partner_id, term_months };
}

/** The company's usual terms, where the seller has typed none. */
export const withDefaults = (value: InternalCreditInput, settings: CreditSettings): InternalCreditInput =>
  value.months
    ? value
    : {
        ...value,
        months: String(settings.default_months),
        rate_pct: value.rate_pct || String(numberOf(settings.default_rate_pct)),
      };

/** Why a credit sale was refused; `fallback` words whatever else went wrong. */
export function creditErrText(t: TFunction, error: unknown, fallback: (error: unknown) => string): string {
  const key = error instanceof ApiError && error.code ? `mobile.sales2.cr.err.${error.code}` : '';
  return key && i18n.exists(key) ? t(key as never) : fallback(error);
}

/** Why the server gives no quote for an in-house credit. */
export const refusalText = ({ code, message }: { code?: string | null; message?: string | null }) =>
  codeText('mobile.sales2.cr.err.', code ?? '', message ?? '');
