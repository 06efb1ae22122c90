import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useFeaturesStore } from '@/core/features';
import { shareExcel } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { ChipRow, SelectChip } from '@/ui/filters';
import { SearchBox, ToggleRow } from '@/ui/form';
import { money } from '@/ui/format';
import { HeaderActions, HeaderPill } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { TINT } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { DebtCard } from '@/workspaces/customers/receivable/debtCard';
import {
  type DebtFilter,
  debtsExportPath,
  fetchCollectors,
  fetchDebts,
  PAY_METHODS,
} from '@/workspaces/customers/receivables';

const TILES = [
  ['total', 'all'],
  ['not_due', 'not_due', 'green'],
  ['this_week', 'this_week', 'orange'],
  ['overdue_1_30', 'overdue_1_30', 'red'],
  ['overdue_30_plus', 'overdue_30_plus', 'red'],
] as const;
const CHIPS = ['all', 'overdue', 'this_week'] as const;

export default function ReceivablesScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const receives = hasPerm(claims, 'ar.write');
  const extend = hasPerm(claims, 'ar.due_date.extend');
  const withDeposit = useFeaturesStore((s) => s.tenantModules?.includes('distribution') ?? false);
  const [typed, setTyped] = useState('');
  const [chosen, setChosen] = useState<DebtFilter>({ bucket: 'all' });
  const [opened, setOpened] = useState<string | null>(null);
  const set = (change: Partial<DebtFilter>) => setChosen({ ...chosen, ...change });
  const { bucket, method = null, expeditor_id = null, district = null } = chosen;

  const q = useDebounced(typed, 350).trim();
  const filter = { ...chosen, q, deposit_only: withDeposit && chosen.deposit_only };
  const asked = JSON.stringify(filter);
  const load = async () => ({ ...(await fetchDebts(filter)), asked });
  const { data, error, refreshing, reload } = useFresh(load, { watch: asked });
  const { data: collectors } = useFresh(fetchCollectors, { focus: false });

  const exportPath = debtsExportPath(filter);
  const share = () => shareExcel(exportPath, 'debitor-borclari').catch(() => tell(t('mobile.sales2.file_failed')));
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderPill icon="microsoft-excel" label="Excel" onPress={share} />
      </HeaderActions>
    ),
  });

  const districts = [...new Set((data?.rows ?? []).flatMap((row) => row.district || []))].sort();
  const receive = (customer_id?: string) => {
    const params = customer_id ? { customer_id } : {};
    router.navigate({ pathname: '/manage/finance/customer-payment', params });
  };
  return (
    <ListFrame
      items={data?.asked === asked ? data.rows : null} // the sums stay until the next ones come, other debtors do not
      keyOf={(row) => row.customer_id}
      row={(row) => (
        <DebtCard
          row={row}
          open={opened === row.customer_id}
          withDeposit={withDeposit}
          extend={extend}
          onToggle={() => setOpened(opened === row.customer_id ? null : row.customer_id)}
          onReceive={receives ? () => receive(row.customer_id) : undefined}
        />
      )}
      error={error}
      errorAbove={!!data?.rows.length}
      empty={t('mobile.fin2.ar.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          {receives && (
            <Button label={t('mobile.fin2.ar.receive')} icon="cash-plus" size="l" onPress={() => receive()} />
          )}
          <Figures across={2} caps>
            {TILES.map(([total, own, tone]) => (
              <Figure
                key={total}
                label={t(`mobile.fin2.ar.card_${total}`)}
                value={money(data?.totals[total])}
                color={tone && TINT[tone].fg}
                on={bucket === own}
                onPress={() => set({ bucket: bucket === own ? 'all' : own })}
              />
            ))}
          </Figures>
          <SearchBox inset placeholder={t('mobile.fin2.ar.search')} value={typed} onChangeText={setTyped} />
          <ChipSet
            look="tint"
            scroll
            options={CHIPS}
            value={CHIPS.find((one) => one === bucket) ?? 'all'}
            onChange={(one) => set({ bucket: one === bucket ? 'all' : one })}
            labelOf={(one) =>
              `${t(one === 'all' ? 'mobile.fin2.all' : `mobile.fin2.ar.chip_${one}`)} ${data?.counts[one] ?? ''}`.trim()
            }
          />
          <ChipSet
            look="tint"
            scroll
            options={[null, ...PAY_METHODS]}
            value={method}
            onChange={(one) => set({ method: one === method ? null : one })}
            labelOf={(one) => t(one ? `mobile.fin2.method.${one}` : 'mobile.fin2.ar.any_method')}
          />
          <ChipRow>
            {!!collectors?.length && (
              <SelectChip
                title={t('mobile.fin2.ar.expeditor')}
                options={[
                  { id: null, label: t('mobile.fin2.ar.any_expeditor') },
                  ...collectors.map(({ id, name }) => ({ id, label: name, icon: 'account-tie-outline' as const })),
                ]}
                value={expeditor_id}
                onChange={(id) => set({ expeditor_id: id })}
              />
            )}
            {(districts.length > 0 || district) && (
              <SelectChip
                title={t('mobile.fin2.ar.district')}
                options={[
                  { id: null, label: t('mobile.fin2.ar.any_district') },
                  ...(districts.length > 0 || !district ? districts : [district]).map((id) => ({
                    id,
                    label: id,
                    icon: 'map-marker-outline' as const,
                  })),
                ]}
                value={district}
                onChange={(id) => set({ district: id })}
              />
            )}
          </ChipRow>
          {withDeposit && (
            <ToggleRow
              title={t('mobile.fin2.ar.deposit_only')}
              value={chosen.deposit_only ?? false}
              onChange={(deposit_only) => set({ deposit_only })}
            />
          )}
        </>
      }
    />
  );
}
