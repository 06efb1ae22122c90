import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { writeNumber } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { TaxBook } from '../taxBook';
import { amt } from '../texts';

/** The year as a whole, and how far it is from the company's own books. */
export function YearSums({ book, year }: { book: TaxBook; year: number }) {
  const { t } = useTranslation();
  const { total, accounting_depreciation: own, coefficient } = book;
  return (
    <>
      {book.groups.length > 0 && (
        <Panel title={t('mobile.fa3.total')} gap={4}>
          <Pair label={t('mobile.fa3.tb.opening')} value={amt(total.opening)} />
          <Pair label={t('mobile.fa3.tb.additions')} value={amt(total.additions)} />
          <Pair label={t('mobile.fa3.tb.disposals')} value={amt(total.disposals)} />
          <Pair label={t('mobile.fa3.tb.repairs_over')} value={amt(total.repairs_over_limit)} />
          <Pair label={t('mobile.fa3.tb.base')} value={amt(total.base)} />
          <Pair bold="both" label={t('mobile.fa3.depreciation')} value={amt(total.depreciation)} />
          <Pair label={t('mobile.fa3.tb.cf')} value={amt(total.carry_forward_out)} />
          <Pair label={t('mobile.fa3.tb.closing', { year: year + 1 })} value={amt(total.closing)} />
        </Panel>
      )}
      <Panel gap={4}>
        <Pair label={t('mobile.fa3.tb.accounting_dep')} value={amt(own)} />
        <Pair label={t('mobile.fa3.tb.tax_dep')} value={amt(total.depreciation)} />
        <Pair
          bold="both"
          label={t('mobile.fa3.tb.difference')}
          value={amt(sumMoney([own, -numberOf(total.depreciation)]))}
        />
        <Pair label={t('mobile.fa3.tb.disposal_rule')} value={codeText('mobile.fa3.tdr.', book.disposal_rule)} />
        <Pair
          label={t('mobile.fa3.small_coef')}
          value={coefficient ? writeNumber(numberOf(coefficient), { most: 2, mark: ',' }) : t('mobile.fa3.none')}
        />
        {numberOf(total.negative_income) > 0 && (
          <Pair bold="both" label={t('mobile.fa3.tb.negative_income')} value={amt(total.negative_income)} />
        )}
      </Panel>
      <Text style={kit.muted}>{t('mobile.fa3.tb.rules')}</Text>
    </>
  );
}
