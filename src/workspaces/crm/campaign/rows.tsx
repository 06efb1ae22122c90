import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { ReportRow } from '@/ui/reportCards';
import { useLink } from '@/ui/useLink';
import type { CampaignCosts, CampaignCustomer, CampaignLead, CampaignPerformance, CampaignReport } from '../campaigns';
import { campaignTitle } from './facts';
import { conversionOf, roasOf } from './figures';

type Row<R> = { of: R; first: boolean };

const KINDS: Record<string, 'k_invoice' | 'k_expense' | 'k_po'> = {
  supplier_invoice: 'k_invoice',
  expense_document: 'k_expense',
  purchase_order: 'k_po',
};

/** A document that has cost the campaign something. */
export function CostRow({ of, first }: Row<CampaignCosts['rows'][number]>) {
  const { t } = useTranslation();
  const paid = numberOf(of.paid) !== 0 && `${t('mobile.crm2.camp.paid')} ${money(of.paid)}`;
  const status = codeText('mobile.crm2.camp3.cs_', of.status);
  return (
    <ReportRow
      first={first}
      title={joined(t(`mobile.crm2.camp3.${KINDS[of.kind] ?? 'k_journal'}`), of.doc_no, of.supplier_name)}
      sub={joined(fmtDate(of.date), status, of.description, of.ad_id, paid)}
      subLines={5}
      value={money(of.amount)}
      valueRed={of.status === 'cancelled'}
    />
  );
}

type MonthProps = Row<CampaignPerformance['monthly'][number]> & { costs: boolean };
export function MonthRow({ of, first, costs }: MonthProps) {
  const { t } = useTranslation();
  return (
    <ReportRow
      first={first}
      title={of.month}
      sub={joined(
        costs && of.cost !== null && `${t('mobile.crm2.camp.actual_cost')} ${money(of.cost)}`,
        `${t('mobile.crm2.camp.leads')} ${of.leads}`,
        `${t('mobile.crm2.camp.customers')} ${of.customers}`,
      )}
      subLines={3}
      value={money(of.revenue)}
    />
  );
}

export function LeadOfCampaign({ of, first }: Row<CampaignLead>) {
  const router = useRouter();
  return (
    <ReportRow
      first={first}
      title={joined(of.doc_no, of.company, of.name)}
      sub={joined(of.status?.name, fmtDate(of.created_at), of.owner_name, of.customer_doc_no)}
      subLines={3}
      onPress={() => router.navigate({ pathname: '/crm/lead/[id]', params: { id: of.id } })}
    />
  );
}

export function CustomerOfCampaign({ of, first }: Row<CampaignCustomer>) {
  const link = useLink();
  return (
    <ReportRow
      first={first}
      title={campaignTitle(of)}
      sub={joined(of.originating_lead_doc_no, of.acquired_at && fmtDate(of.acquired_at))}
      value={money(of.revenue)}
      onPress={link({ pathname: '/manage/customers/[id]', params: { id: of.id } })}
    />
  );
}

type ReportedProps = Row<CampaignReport['items'][number]> & { costs: boolean };
/** A campaign among others, with all its figures. */
export function ReportedCampaign({ of, first, costs }: ReportedProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const sum = (name: 'budget' | 'actual_cost' | 'cost_per_lead' | 'cost_per_customer', isShown: boolean) =>
    isShown && `${t(`mobile.crm2.camp.${name}`)} ${money(of[name])}`;
  return (
    <ReportRow
      first={first}
      title={campaignTitle(of)}
      sub={joined(
        sum('budget', of.budget != null),
        sum('actual_cost', costs && of.actual_cost != null),
        `${t('mobile.crm2.camp.leads')} ${of.leads}`,
        `${t('mobile.crm2.camp.customers')} ${of.customers}`,
        `${t('mobile.crm2.camp.conversion')} ${conversionOf(of)}`,
        sum('cost_per_lead', costs && numberOf(of.cost_per_lead) !== 0),
        sum('cost_per_customer', costs && numberOf(of.cost_per_customer) !== 0),
        costs && roasOf(of),
      )}
      subLines={8}
      value={of.revenue == null ? undefined : money(of.revenue)}
      onPress={() => router.navigate({ pathname: '/crm/campaigns/[id]', params: { id: of.id } })}
    />
  );
}
