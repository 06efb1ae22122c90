import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Figure, Figures } from '@/ui/figure';
import { NONE } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { SearchList } from '@/ui/searchList';
import { colors } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { type AvtoLeadKpis, fetchLeadKpis, fetchLeads, type ListedLead } from '@/workspaces/avto/leads';
import { ASKED, LEAD_FILTERS, leadRows } from '@/workspaces/avto/sale/leadList';
import { LeadRow } from '@/workspaces/avto/sale/leadRow';

function Kpis({ kpis }: { kpis: AvtoLeadKpis }) {
  const { t } = useTranslation();
  const { conversion_pct, best_source, overdue, top_loss_reason } = kpis;
  return (
    <Figures across={2}>
      <Figure label={t('salesA.kpi_conversion')} value={conversion_pct === null ? NONE : `${conversion_pct}%`} />
      <Figure label={t('salesA.kpi_best_source')} value={best_source ? codeText('salesA.src_', best_source) : NONE} />
      <Figure
        label={t('salesA.kpi_overdue')}
        value={String(Math.round(overdue))}
        color={overdue > 0 ? colors.danger : undefined}
      />
      <Figure label={t('salesA.kpi_loss')} value={top_loss_reason ? codeText('salesA.lr_', top_loss_reason) : NONE} />
    </Figures>
  );
}

export default function SalesLeads() {
  const { t } = useTranslation();
  const today = useToday();
  const [kpis, setKpis] = useState<AvtoLeadKpis | null>(null); // the same for every chip, so they stay
  return (
    <SearchList
      load={async (q, chip) => {
        const [leads, figures] = await Promise.all([fetchLeads({ ...ASKED[chip], q }), fetchLeadKpis()]);
        setKpis(figures);
        return leads;
      }}
      rowsOf={(leads: ListedLead[], chip) => leadRows(leads, chip, today)}
      keyOf={(lead) => lead.id}
      row={(lead, reload) => <LeadRow lead={lead} onNoted={reload} />}
      filters={LEAD_FILTERS}
      first="today"
      labelOf={(chip) => t(`mobile.avto.lf_${chip}`)}
      placeholder={t('mobile.avto.lead_search')}
      head={() => (
        <>
          <AvtoTabs active="s_leads" />
          {kpis && <Kpis kpis={kpis} />}
          <AddButton label={t('salesA.new_lead')} to="/avto/sales/lead/new" />
        </>
      )}
      empty={t('mobile.avto.no_leads')}
      errorText={avtoErr}
    />
  );
}
