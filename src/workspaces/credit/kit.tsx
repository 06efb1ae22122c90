import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { errorIn } from '@/ui/errors';
import { Pill } from '@/ui/rows';
import { type Tone, toneOf } from '@/ui/theme';
import type { InternalCreditRow } from './calls';

const inWords = errorIn('mobile.kredit4.err', 'mobile.sales2.cr.err');
/** Why a call failed. The codes have their texts with the sale panels, which met them first. */
export const creditErr = (
  e: unknown,
  action?: string,
  none = action ? 'mobile.kredit4.err.generic' : 'mobile.mgmt.load_failed',
) => inWords(e, action, none) || textOf(none);

/** The card of a sale, which the sales office shows. */
export const saleCard = (id: string): Href => ({ pathname: '/manage/sales/[id]', params: { id } });

const STATUS: Partial<Record<string, Tone>> = { active: 'green', late: 'red', closed: 'grey', returned: 'orange' };

export function StatusPill({ row }: { row: Pick<InternalCreditRow, 'status' | 'overdue_days'> }) {
  const { t } = useTranslation();
  const label =
    row.status === 'late'
      ? t('mobile.kredit4.int.st_late_days', { count: row.overdue_days })
      : codeText('mobile.kredit4.int.st_', row.status);
  return <Pill label={label} tone={toneOf(STATUS, row.status)} />;
}
