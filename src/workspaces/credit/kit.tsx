import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Pill } from '@/ui/rows';
import { type Tone, toneOf } from '@/ui/theme';
import type { InternalCreditRow } from './calls';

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
