import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox } from '@/ui/form';
import { joined, money, unbroken } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { DealRow } from '@/workspaces/crm/deal/dealRow';
import { DEAL_STATES, type DealsPage, fetchDeals } from '@/workspaces/crm/deals';
import { crmErr } from '@/workspaces/crm/errors';
import { activeOf, type DealStage } from '@/workspaces/crm/meta';
import { dealsMeta } from '@/workspaces/crm/setup';

/** The deals by their state and stage, with what they will bring. */
export default function CrmDeals() {
  const { t } = useTranslation();
  const [state, setState] = useState<(typeof DEAL_STATES)[number]>('open');
  const [stage, setStage] = useState<string | null>(null);
  const [typed, setTyped] = useState('');
  const filter = { q: useDebounced(typed.trim()), state, stage_id: stage };
  const meta = useShared(dealsMeta);
  const tab = `${state} ${stage}`;
  const load = async () => ({ tab, ...(await fetchDeals(filter)) });
  const {
    data: last,
    error,
    refreshing,
    reload,
  } = useFresh(load, {
    watch: JSON.stringify(filter),
    errorText: crmErr,
  });
  const data = last?.tab === tab ? last : null; // open deals never stand under those won
  const stages = activeOf(meta.data?.stages ?? []).filter(({ kind }) => state === 'all' || kind === state);
  return (
    <ListFrame
      items={data?.items ?? null}
      keyOf={({ id }) => id}
      row={(deal) => <DealRow deal={deal} />}
      head={
        <>
          <AddButton label={t('crm.deal.new')} to={'/crm/deal/new'} />
          <SearchBox inset placeholder={t('crm.search')} value={typed} onChangeText={setTyped} />
          <ChipSet
            tabs
            look="segment"
            options={DEAL_STATES}
            value={state}
            onChange={(next) => {
              setState(next);
              setStage(null);
            }}
            labelOf={(one) => t(`crm.deal.st_${one}`)}
          />
          {stages.length > 1 && <Stages stages={stages} sums={last?.by_stage} chosen={stage} onChoose={setStage} />}
          {data && (
            <Text style={kit.muted}>
              {unbroken(
                joined(
                  t('crm.deal.count', { n: data.total }),
                  `${t('crm.deal.t_mrr')}: ${money(data.sum.mrr)}`,
                  `${t('crm.deal.t_first_year')}: ${money(data.sum.first_year)}`,
                ),
              )}
            </Text>
          )}
        </>
      }
      error={error}
      errorAbove
      empty={t('crm.deal.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type StagesProps = {
  stages: readonly DealStage[];
  sums?: DealsPage['by_stage'];
  chosen: string | null;
  onChoose: (id: string | null) => void;
};

/** How many deals stand in each stage, and what they bring in the first year. */
const Stages = ({ stages, sums, chosen, onChoose }: StagesProps) => (
  <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={s.stages}>
    {stages.map(({ id, name, color }) => {
      const { count, first_year } = sums?.[id] ?? { count: 0, first_year: 0 };
      const on = id === chosen;
      return (
        <Tap
          key={id}
          role="tab"
          on={on}
          onPress={() => onChoose(on ? null : id)}
          style={[kit.card, s.stage, on && s.on]}
        >
          <View style={[s.bar, { backgroundColor: color || colors.primary }]} />
          <Text style={[kit.muted, kit.fill]} numberOfLines={2}>
            {name}
          </Text>
          <Text style={kit.heading}>{count}</Text>
          <Text style={kit.muted}>{money(first_year)}</Text>
        </Tap>
      );
    })}
  </ScrollView>
);

const s = StyleSheet.create({
  stages: { gap: 8 },
  stage: { width: 128, gap: 4, padding: 10, borderRadius: 14 },
  on: { borderWidth: 2, borderColor: colors.primary, padding: 9 },
  bar: { height: 4, borderRadius: 2 },
});
