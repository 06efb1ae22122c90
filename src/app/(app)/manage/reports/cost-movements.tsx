import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { joined } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { ProductSearch } from '@/workspaces/catalog/productSearch';
import { cfmt, costErr, cqty } from '@/workspaces/costing/format';
import { MethodPill } from '@/workspaces/costing/pieces';
import { MoveCard } from '@/workspaces/reports/cost/cards';
import { fetchCostMovements } from '@/workspaces/reports/costing';
import { FromTo } from '@/workspaces/reports/report/periodBar';
import { ReportPage } from '@/workspaces/reports/report/reportPage';

export default function CostMovementsScreen() {
  const { t } = useTranslation();
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'inventory.cost.view'));
  return may ? <CostMovements /> : <PageState error={t('mobile.inv2.no_permission')} />;
}

/** Every movement of a product with its cost, and what was there after it. */
function CostMovements() {
  const { t } = useTranslation();
  const { product = '' } = useParams();
  const [chosen, choose] = useState({ id: product, name: '' });
  const [days, setDays] = useState({ date_from: '', date_to: '' });
  const report = useFresh(chosen.id ? () => fetchCostMovements(chosen.id, days) : null, {
    question: JSON.stringify([chosen.id, days]),
    focus: false,
    errorText: costErr,
  });
  const { data } = report;
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <Text style={kit.muted}>{t('mobile.misc4.cr.movements_hint')}</Text>
          <ProductSearch onPick={({ id, name_az }) => choose({ id, name: name_az })} />
          {!data && chosen.name !== '' && <Text style={kit.muted}>{chosen.name}</Text>}
          <FromTo clear value={days} onChange={setDays} />
        </>
      }
    >
      {!chosen.id && <Text style={kit.muted}>{t('mobile.misc4.cr.pick_product')}</Text>}
      {data && (
        <>
          <Panel title={data.name} right={<MethodPill m={data.method} />} gap={4}>
            <Text style={kit.muted}>
              {data.method_source
                ? t('mobile.inv2.cost.from_category', { name: data.method_source })
                : t('mobile.inv2.cost.from_company')}
            </Text>
            {data.opening && (
              <Pair
                label={t('mobile.misc4.cr.opening')}
                value={joined(cqty(data.opening.qty), `${cfmt(data.opening.value)} ₼`)}
                bold="value"
              />
            )}
          </Panel>
          {data.rows.map((row, i) => (
            <MoveCard key={i} of={row} />
          ))}
          {data.rows.length === 0 && <Text style={kit.muted}>{t('mobile.inv2.cost.rep.empty')}</Text>}
        </>
      )}
    </ReportPage>
  );
}
