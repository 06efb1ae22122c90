import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { money, serverQty } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { ruleErr } from '@/workspaces/hr/errors';
import { HIDDEN } from '@/workspaces/hr/kit';
import { lineName } from '../payLines';
import { fetchPayRules, type PayRule } from '../rules';

type Props = { head: ReactNode; edits: boolean };

/** How each kind of hours is paid. */
export function RulesTab({ head, edits }: Props) {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(fetchPayRules, { errorText: ruleErr });
  return (
    <ListFrame
      items={data}
      keyOf={(one) => one.id}
      row={(one) => <RuleCard of={one} edits={edits} />}
      head={
        <>
          {head}
          <Text style={kit.muted}>{t('mobile.hr2.w.pr.rules_hint')}</Text>
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.hr2.x.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function RuleCard({ of, edits }: { of: PayRule; edits: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  // The server sends neither amount to who may not see them.
  const amount = (n: PayRule['flat_amount']) => (of.exempt_per_unit === null ? HIDDEN : Number(n) ? money(n) : '—');
  return (
    <Panel
      title={lineName({ code: of.category_code, label: of.label })}
      right={of.active && <Pill label={t('mobile.hr2.w.active')} tone="green" />}
      dim={!of.active}
      onPress={edits ? () => router.navigate({ pathname: '/manage/hr/pay-rule', params: { id: of.id } }) : undefined}
    >
      <Text style={kit.muted}>{of.category_code}</Text>
      <Pair label={t('mobile.hr2.w.method')} value={codeText('mobile.hr2.w.pr.bases.', of.basis)} />
      <Pair label={t('mobile.hr2.w.pr.multiplier')} value={`× ${serverQty(of.multiplier)}`} />
      <Pair label={t('mobile.hr2.w.pr.flat')} value={amount(of.flat_amount)} />
      <Pair label={t('mobile.hr2.w.pr.exempt_unit')} value={amount(of.exempt_per_unit)} />
    </Panel>
  );
}
