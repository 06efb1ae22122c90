import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { fmtDate, joined, NONE } from '@/ui/format';
import { sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { categoryOptions } from '@/workspaces/costing/categories';
import { fetchCostCategories } from '@/workspaces/costing/costing';
import { cfmt, costErr, cqty } from '@/workspaces/costing/format';
import { LayerCard } from '@/workspaces/reports/cost/cards';
import { fetchCostLayers } from '@/workspaces/reports/costing';
import { Pick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { useReport } from '@/workspaces/reports/report/useReport';

export default function FifoLayersScreen() {
  const { t } = useTranslation();
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'inventory.cost.view'));
  return may ? <Layers /> : <PageState error={t('mobile.inv2.no_permission')} />;
}

/** From which receipts the goods in stock are, and what they have cost. */
function Layers() {
  const { t } = useTranslation();
  const [category, setCategory] = useState<string | null>(null);
  const categories = useFresh(fetchCostCategories, { focus: false });
  const report = useReport({ category }, ({ category }) => fetchCostLayers(category), {
    focus: false,
    errorText: costErr,
  });
  const { data } = report;
  const layers = data?.filter((one) => one.kind !== 'negative') ?? [];
  const below = data?.filter((one) => one.kind === 'negative') ?? [];
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <Text style={kit.muted}>{t('mobile.misc4.cr.layers_hint')}</Text>
          <Pick
            label={t('mobile.inv2.cost.doc.category')}
            icon="tag-outline"
            all={t('mobile.inv2.cost.rep.all_categories')}
            list={categories}
            options={categoryOptions(categories.data ?? [])}
            value={category}
            onChange={setCategory}
          />
        </>
      }
    >
      {data && (
        <>
          <Panel>
            <Pair
              label={t('mobile.inv2.cost.rep.total')}
              value={`${cfmt(sumMoney(layers.map((one) => one.value)))} ₼`}
              bold="both"
            />
          </Panel>
          {layers.map((layer, i) => (
            <LayerCard key={layer.id} of={layer} at={i} />
          ))}
          {layers.length === 0 && <Text style={kit.muted}>{t('mobile.misc4.cr.no_layers')}</Text>}
          {below.length > 0 && (
            <Panel title={t('mobile.misc4.cr.negatives')} gap={2}>
              {below.map((one) => (
                <Pair
                  key={one.id}
                  label={joined(one.product || NONE, fmtDate(one.layer_date))}
                  value={`${cqty(one.qty_left)} × ${cfmt(one.unit_cost)}`}
                  color={colors.danger}
                  bold="value"
                />
              ))}
            </Panel>
          )}
        </>
      )}
    </ReportPage>
  );
}
