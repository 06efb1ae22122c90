import { useTranslation } from 'react-i18next';
import { Rule } from '@/ui/cards';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { useFresh } from '@/ui/useFresh';
import { fetchInternalBySale, fetchSaleCredit, type InternalCredit, type PartnerSaleCredit } from '../calls';
import { Earnings } from '../partnerPanel';
import { pctText } from '../saleCredit';

const none = () => null; // most sales have no credit, and the server says so with a refusal

/** The credit of a posted sale; nothing for a sale without one. */
export function SaleCreditBlock({ saleId }: { saleId: string }) {
  const { data } = useFresh(
    async () => {
      const [internal, partner] = await Promise.all([
        fetchInternalBySale(saleId).catch(none),
        fetchSaleCredit(saleId).catch(none),
      ]);
      return { internal, partner };
    },
    { question: saleId, focus: false },
  );
  if (data?.internal) return <Internal credit={data.internal} />;
  return data?.partner ? <Partner credit={data.partner} /> : null;
}

function Internal({ credit }: { credit: InternalCredit }) {
  const { t } = useTranslation();
  const count = credit.months;
  return (
    <Panel title={t('mobile.sales2.cr.int_tab')} gap={4}>
      <Pair label={t('mobile.sales2.cr.doc')} value={credit.doc_no || '—'} />
      <Pair label={t('mobile.sales2.cr.customer')} value={credit.customer_name || '—'} />
      <Pair label={t('mobile.sales2.cr.down_payment')} value={money(credit.down_payment)} />
      <Pair label={t('mobile.sales2.cr.int_credit')} value={money(credit.principal)} />
      <Pair
        label={`${t('mobile.sales2.cr.months', { count })} · ${pctText(credit.rate_pct)} %`}
        value={money(credit.monthly_payment)}
      />
      <Pair label={t('mobile.sales2.cr.interest', { count })} value={money(credit.interest_total)} />
      <Rule />
      <Pair bold="both" label={t('mobile.sales2.cr.total_left')} value={money(credit.total_left)} />
      {credit.profit !== null && credit.profit !== undefined && (
        <Pair bold="both" label={t('mobile.sales2.cr.profit_sale')} value={money(credit.profit)} />
      )}
    </Panel>
  );
}

function Partner({ credit }: { credit: PartnerSaleCredit }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('mobile.sales2.cr.tab')} gap={4}>
      <Pair label={t('mobile.sales2.cr.partner')} value={credit.partner_name || '—'} />
      <Pair label={t('mobile.sales2.cr.term')} value={t('mobile.sales2.cr.months', { count: credit.term_months })} />
      <Pair label={t('mobile.sales2.cr.contract_no')} value={credit.contract_no} none="hide" />
      <Pair label={t('mobile.sales2.cr.sale')} value={money(credit.sale_total)} />
      {numberOf(credit.cash_part) > 0 && (
        <Pair label={t('mobile.sales2.cr.cash_today')} value={money(credit.cash_part)} />
      )}
      <Pair label={t('mobile.sales2.cr.credit_part')} value={money(credit.credit_amount)} />
      {credit.commission_amount !== null && credit.commission_amount !== undefined && <Rule />}
      <Earnings of={credit} />
    </Panel>
  );
}
