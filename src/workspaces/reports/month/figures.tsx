import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { MonthEnd } from '../monthEnd';
import { Kpi, Kpis } from '../report/kpis';
import { inkOf, moodOf } from '../report/rows';

/** Sales and what is left of them; of the company's expenses only where they aren't split among customers. */
export function SalesFigures({ of: { sales, approved_pending: pending, company } }: { of: MonthEnd }) {
  const { t } = useTranslation();
  return (
    <>
      <Kpis>
        <Kpi
          wide
          label={t('mobile.rep3.net_sales')}
          value={money(sales.net_sales)}
          sub={t('mobile.rep3.gross', { amount: money(sales.gross_sales) })}
        />
        <Kpi label={t('mobile.rep3.returns_total')} value={money(sales.returns)} tone="out" />
        {pending && (
          <Kpi
            wide
            label={t('mobile.rep3.me_approved_pending')}
            value={money(pending.net)}
            sub={t('mobile.rep3.me_approved_sub', { n: pending.count })}
          />
        )}
        <Kpi label={t('mobile.rep3.vat')} value={money(sales.vat)} />
        <Kpi label={t('mobile.rep3.cogs')} value={money(sales.cogs)} tone="out" />
        <Kpi
          label={t('mobile.rep3.gross_profit')}
          value={money(sales.gross_profit)}
          tone={moodOf(numberOf(sales.gross_profit))}
        />
        {company && (
          <Kpi
            label={t('mobile.rep3.net_profit')}
            value={money(company.net_profit)}
            sub={t('mobile.rep3.expenses', { amount: money(company.total_expenses) })}
            tone={moodOf(numberOf(company.net_profit))}
          />
        )}
      </Kpis>
      {company ? (
        <Panel gap={2} style={{ marginTop: 12 }}>
          <Pair label={t('mobile.rep3.me_walk_in')} value={money(sales.walk_in_net_sales)} bold="value" />
          <Pair label={t('mobile.rep3.salaries')} value={money(company.salary_payments)} bold="value" />
          <Pair label={t('mobile.rep3.supplier_payments')} value={money(company.supplier_payments)} bold="value" />
        </Panel>
      ) : (
        <Text style={[kit.muted, { marginTop: 12 }]}>{t('mobile.rep3.me_filtered_note')}</Text>
      )}
    </>
  );
}

const AGES = [
  ['d0_30', '0–30'],
  ['d31_60', '31–60'],
  ['d60_plus', '60+'],
] as const;

/** How the debt of the customers has changed, and how old it is. */
export function DebtPanel({ of: { opening, charges, collections, closing, aging } }: { of: MonthEnd['receivables'] }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('mobile.rep3.me_receivables')} gap={2}>
      <Pair label={t('mobile.rep3.debt_opening')} value={money(opening)} bold="value" />
      <Pair label={t('mobile.rep3.debt_charges')} value={money(charges)} bold="value" />
      <Pair label={t('mobile.rep3.debt_collections')} value={money(collections)} bold="value" />
      <Pair label={t('mobile.rep3.debt_closing')} value={money(closing)} bold="both" line="above" />
      {aging &&
        AGES.map(([age, b]) => (
          <Pair
            key={age}
            label={t('mobile.rep3.debt_aging', { b })}
            value={money(aging[age])}
            color={age === 'd60_plus' ? inkOf('warn') : undefined}
            bold="value"
          />
        ))}
    </Panel>
  );
}
