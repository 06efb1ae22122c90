import { fmtDate, parseDmy } from '@/ui/format';
import { isBadMoney, isNoNumber, numberOf } from '@/ui/numbers';
import { orNull } from '@/ui/orNull';
import type { CustomerInput, CustomerProfile } from '../records';

/** The form as it is typed: texts where the record has amounts and days. */
export type CustomerDraft = Omit<
  CustomerInput,
  'credit_limit' | 'birthday_date' | 'email' | 'vat_code' | 'address' | 'notes' | 'price_list_id' | 'expeditor_id'
> & {
  credit_limit: string;
  birthday: string;
  email: string;
  vat_code: string;
  address: string;
  notes: string;
  price_list_id: string | null;
  expeditor_id: string | null;
};

export const emptyCustomer: CustomerDraft = {
  name: '',
  phone: '+994',
  email: '',
  birthday: '',
  tier: 'bronze',
  status: 'active',
  consent_marketing: false,
  payment_terms: 'cash',
  credit_limit: '',
  vat_code: '',
  currency_code: null,
  default_payment_method: null,
  price_list_id: null,
  address: '',
  district: null,
  expeditor_id: null,
  works_with_deposit: false,
  notes: '',
};

export const draftOf = (p: CustomerProfile): CustomerDraft => ({
  name: p.name ?? '',
  phone: p.phone ?? '',
  email: p.email ?? '',
  birthday: p.birthday_date ? fmtDate(p.birthday_date) : '',
  tier: p.tier || 'bronze',
  status: p.status || 'active',
  consent_marketing: !!p.consent_marketing,
  payment_terms: p.payment_terms || 'cash',
  credit_limit: p.credit_limit == null ? '' : String(p.credit_limit),
  vat_code: p.vat_code ?? '',
  currency_code: p.currency_code || null,
  default_payment_method: p.default_payment_method || null,
  price_list_id: p.price_list_id || null,
  address: p.address ?? '',
  district: p.district || null,
  expeditor_id: p.expeditor_id || null,
  works_with_deposit: !!p.works_with_deposit,
  notes: p.notes ?? '',
});

/** What keeps the form from being saved. */
export function faultOf({ name, phone, birthday, credit_limit }: CustomerDraft) {
  if (!name.trim()) return 'mobile.customers_form.required_name';
  if (!phone.trim()) return 'mobile.customers_form.required_phone';
  if (birthday.trim() && !parseDmy(birthday)) return 'mobile.cust2.err_birthday';
  // A limit of points that is no number, such as 1.2.3, is only marked; any other is an amount that would be lost.
  if (isBadMoney(credit_limit) && (credit_limit.includes(',') || !isNoNumber(credit_limit)))
    return 'mobile.crm2.bad_number';
  return null;
}

/** What is sent. Price list and agent have rules of their own on the server, so they go only when they changed. */
export function bodyOf(d: CustomerDraft, loaded: CustomerDraft, mayAssign: boolean): CustomerInput {
  return {
    name: d.name.trim(),
    phone: d.phone.trim(),
    tier: d.tier,
    status: d.status,
    payment_terms: d.payment_terms,
    credit_limit: d.credit_limit.trim() ? numberOf(d.credit_limit) : null,
    notes: orNull(d.notes),
    ...(d.price_list_id !== loaded.price_list_id && { price_list_id: d.price_list_id }),
    consent_marketing: d.consent_marketing,
    birthday_date: parseDmy(d.birthday),
    currency_code: d.currency_code,
    vat_code: orNull(d.vat_code),
    email: orNull(d.email),
    address: orNull(d.address),
    district: d.district,
    works_with_deposit: d.works_with_deposit,
    default_payment_method: d.default_payment_method,
    ...(mayAssign && d.expeditor_id !== loaded.expeditor_id && { expeditor_id: d.expeditor_id }),
  };
}
