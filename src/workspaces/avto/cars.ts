import type { TFunction } from 'i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDate } from '@/ui/format';
import type { AvtoAlert } from './vehicles';

type Titled = { make?: string | null; model?: string | null; year?: number | null };
/** "Toyota Camry 2021": what a car is called. */
export const carTitle = (car: Titled | null | undefined): string =>
  [car?.make, car?.model, car?.year].filter(Boolean).join(' ');

export const vinTail = (car: { vin_tail?: string | null }): string => (car.vin_tail ? `…${car.vin_tail}` : '');

export function alertText(t: TFunction, { code, days, eta, doc }: AvtoAlert): string {
  if (code === 'customs_long') return t('avto.al_customs_long', { n: days });
  if (code === 'eta_passed') return t('avto.al_eta_passed', { eta: fmtDate(eta) });
  return t('avto.al_doc_missing', { doc: codeText('avto.doc_', doc ?? 'other') });
}
