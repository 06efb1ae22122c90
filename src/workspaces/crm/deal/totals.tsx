import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { Figure, Figures } from '@/ui/figure';
import { money } from '@/ui/format';

type Props = { month: Amount; once: Amount; year: Amount };

/** What a deal brings in a month, once, and in the first year. */
export function DealTotals({ month, once, year }: Props) {
  const { t } = useTranslation();
  return (
    <Figures across={3}>
      <Figure valueFirst size={16} label={t('crm.deal.t_mrr')} value={money(month)} />
      <Figure valueFirst size={16} label={t('crm.deal.t_one_off')} value={money(once)} />
      <Figure valueFirst size={16} label={t('crm.deal.t_first_year')} value={money(year)} />
    </Figures>
  );
}
