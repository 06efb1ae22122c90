import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { ChipSet } from '@/ui/chipSet';
import { Figure, Figures } from '@/ui/figure';
import { joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { apiFilters, DIMENSIONS, fromParams, type PeriodFilter } from '@/ui/periodFilter';
import { ListRow, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import {
  DRILL_GROUPS,
  type DrillKind,
  type DrillPage,
  type DrillRow,
  fetchDrill,
} from '@/workspaces/manager/dashboard';
import { DRILL_TITLE, showRow, targetOf, totalsOf } from '@/workspaces/manager/dashboard/drill';
import { periodText } from '@/workspaces/manager/dashboard/filter';
import { bucketsOf, managerErr } from '@/workspaces/manager/dashboard/rules';

export default function ManagerDrill() {
  const params = useParams();
  const kind = params.kind as DrillKind;
  const { t } = useTranslation();
  if (!(kind in DRILL_GROUPS)) return <PageState error={t('mobile.mgmt.load_failed')} />;
  return <Drill key={kind} kind={kind} />;
}

function Drill({ kind }: { kind: DrillKind }) {
  const { t, i18n } = useTranslation();
  const params = useParams();
  const filter = fromParams(params);
  const groups: readonly string[] = DRILL_GROUPS[kind];
  const [group, setGroup] = useState<string | undefined>(groups[0]);
  useHeader({ title: t(DRILL_TITLE[kind]) });
  const asked = apiFilters(filter);
  const list = usePaged<DrillRow, DrillPage>(
    (offset) => fetchDrill(kind, asked, { offset, groupBy: group as never }),
    JSON.stringify([asked, group]),
    { focus: false, errorText: managerErr },
  );
  const names = DIMENSIONS.map((one) => filter[`${one}_id`] && filter[`${one}_name`]);
  const totals = list.page?.totals;
  const cells = totals ? totalsOf(kind, totals) : [];
  return (
    <ListFrame
      items={list.items}
      keyOf={(row) => row.id}
      row={(row) => <DrillLine kind={kind} row={row} filter={filter} />}
      head={
        <>
          <Text style={kit.muted}>{joined(periodText(filter, i18n.language), ...names)}</Text>
          {groups.length > 0 && (
            <ChipSet
              options={groups}
              value={group}
              onChange={setGroup}
              labelOf={(one) => t(`mgrdash.by_${one as 'customer' | 'product' | 'expeditor' | 'month'}`)}
            />
          )}
          {cells.length > 0 && (
            <Figures across={cells.length === 3 ? 3 : 2}>
              {cells.map(({ label, value, red }) => (
                <Figure key={label} valueFirst label={label} value={value} color={red ? TINT.red.fg : undefined} />
              ))}
            </Figures>
          )}
        </>
      }
      error={list.error}
      errorAbove
      empty={t('mgrdash.empty')}
      refreshing={list.refreshing}
      onRefresh={() => list.reload(true)}
      onEnd={list.loadMore}
      more={list.loadingMore}
    />
  );
}

type LineProps = { kind: DrillKind; row: DrillRow; filter: PeriodFilter };

function DrillLine({ kind, row, filter }: LineProps) {
  const router = useRouter();
  const allowed = useMenuAllowed();
  const { title, sub, value, red, aging } = showRow(kind, row);
  const target = targetOf(kind, row, filter);
  const to = target && allowed(target.pathname) ? target : null;
  const ages = aging ? bucketsOf(aging).filter(({ amount }) => Number(amount) > 0) : [];
  return (
    <ListRow
      lines={1}
      title={title}
      subtitle={sub}
      subLines={4}
      value={value}
      valueColor={red ? TINT.red.fg : undefined}
      onPress={to ? () => router.push(to) : undefined}
    >
      {ages.length > 0 && (
        <View style={kit.wrap}>
          {ages.map(({ label, tone, amount }) => (
            <Pill key={label} tone={tone} label={`${label}: ${money(amount)}`} />
          ))}
        </View>
      )}
    </ListRow>
  );
}
