import type { TFunction } from 'i18next';
import { codeText } from '@/i18n/codeText';
import { joined } from '@/ui/format';
import type { PartFitment, PartNumber } from '../parts';

/** "Tufan T5 · 2015–… · 1.6" */
export function fitmentText(t: TFunction, { make, model, year_from, year_to, engine }: Omit<PartFitment, 'id'>) {
  const years = (year_from || year_to) && `${year_from ?? '…'}–${year_to ?? '…'}`;
  return joined(`${make} ${model ?? t('partsA.all_models')}`, years || null, engine);
}

export const numberKind = ({ kind, brand }: Pick<PartNumber, 'kind' | 'brand'>) =>
  joined(codeText('partsA.n_', kind), brand);
