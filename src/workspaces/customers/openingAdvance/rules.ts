import type { Amount } from '@/core/amount';
import { today } from '@/ui/days';
import { amountOf, isBadAmount, numberOf } from '@/ui/numbers';
import { type Tone, toneOf } from '@/ui/theme';
import type { OpeningAdvance, OpeningAdvanceInput } from '../accounts';

export const STATUSES = ['draft', 'posted', 'reversed'] as const;
const TONES: Partial<Record<string, Tone>> = { posted: 'green', reversed: 'red' };
export const aavTone = (status: string) => toneOf(TONES, status);

export type ChosenCustomer = { id: string; name: string; no?: string | null; balance?: Amount | null };
export type AdvanceForm = {
  customer: ChosenCustomer | null;
  /** Empty while nobody has touched it: the day on which it is sent. */
  date: string;
  amount: string;
  note: string;
  reference: string;
  external: string;
};

export const newAdvance = (): AdvanceForm => ({
  customer: null,
  date: '',
  amount: '',
  note: '',
  reference: '',
  external: '',
});
export const advanceForm = (doc: OpeningAdvance): AdvanceForm => ({
  customer: { id: doc.customer_id, name: doc.customer_name || '—', no: doc.customer_no },
  date: doc.date,
  amount: String(numberOf(doc.amount)),
  note: doc.note ?? '',
  reference: doc.reference ?? '',
  external: doc.external_ref ?? '',
});
export const isComplete = (form: AdvanceForm) => !!form.customer && amountOf(form.amount, isBadAmount) > 0;

export const advanceBody = (form: AdvanceForm): OpeningAdvanceInput => ({
  customer_ref: form.customer?.id ?? '',
  amount: form.amount.trim(),
  date: form.date || today(),
  note: form.note.trim() || null,
  reference: form.reference.trim() || null,
  external_ref: form.external.trim() || null,
});
