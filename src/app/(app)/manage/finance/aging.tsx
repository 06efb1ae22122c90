import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { DayField } from '@/ui/dayField';
import { ExcelSquare } from '@/ui/excelSquare';
import { FieldLabel } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { HeaderActions } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import {
  type AgingFilter,
  type AgingReport,
  type AgingRow,
  agingExportPath,
  fetchAging,
} from '@/workspaces/finance/aging';
import { finErr } from '@/workspaces/finance/errors';
import { useCustomerCard } from '@/workspaces/finance/payment/customerCard';

const KINDS = ['ar', 'ap'] as const;
const GROUPS = ['party', 'contract'] as const;
const BUCKETS = ['30,60,90', '15,30,60,90', '30,60,90,180'] as const;

/** What is owed, by how long it has been due. */
export default function AgingScreen() {
  const { t } = useTranslation();
  const openCustomer = useCustomerCard('field');
  const now = useToday();
  const [kind, setKind] = useState<AgingFilter['kind']>('ar');
  const [day, setDay] = useState<string | null>(null); // null: today
  const [group, setGroup] = useState<AgingFilter['group']>('party');
  const [buckets, setBuckets] = useState<string>(BUCKETS[0]);
  const filter: AgingFilter = { kind, as_of: day ?? now, buckets, group };
  const asked = JSON.stringify(filter);
  const load = async () => ({ ...(await fetchAging(filter)), group, of: asked });
  const { data: last, error, refreshing, reload } = useFresh(load, { question: kind, watch: asked, errorText: finErr });
  const data = error && last?.of !== asked ? null : last; // no debts under a day that did not load
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <ExcelSquare path={agingExportPath(filter)} name={`aging-${kind}`} errorText={finErr} />
      </HeaderActions>
    ),
  });
  const labelOf = (label: string | undefined) =>
    label === 'current' ? t('mobile.fin2.ag.current') : [label, t('mobile.fin2.ag.days')].filter(Boolean).join(' ');
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => `${row.party_id} ${row.contract_id}`}
      row={(row) => (
        <PartyCard
          row={row}
          labels={(data?.bucket_labels ?? []).map(labelOf)}
          byContract={data?.group === 'contract'}
          onPress={kind === 'ar' && openCustomer ? () => openCustomer(row.party_id) : undefined}
        />
      )}
      head={
        <>
          <ChipSet
            look="segment"
            options={KINDS}
            value={kind}
            onChange={setKind}
            labelOf={(one) => t(`mobile.fin2.ag.${one}`)}
          />
          <DayField
            sheet
            label={t('mobile.fin2.ag.as_of')}
            value={filter.as_of}
            after="2000-01-01"
            until="2099-12-31"
            onChange={setDay}
          />
          <FieldLabel>{t('mobile.fin2.ag.group')}</FieldLabel>
          <ChipSet
            options={GROUPS}
            value={group}
            onChange={setGroup}
            labelOf={(one) => t(`mobile.fin2.ag.group_${one}`)}
          />
          <FieldLabel>{t('mobile.fin2.ag.buckets')}</FieldLabel>
          <ChipSet
            options={BUCKETS as readonly string[]}
            value={buckets}
            onChange={setBuckets}
            labelOf={(one) => `${one.replaceAll(',', ' · ')} ${t('mobile.fin2.ag.days')}`}
          />
          {data && <Text style={kit.muted}>{t('mobile.fin2.ag.hint', { date: fmtDate(data.as_of) })}</Text>}
          {data && data.rows.length > 0 && <Totals report={data} labelOf={labelOf} />}
        </>
      }
      foot={data && <Text style={kit.muted}>{t('mobile.fin2.ag.note')}</Text>}
      error={error}
      errorAbove
      empty={t('mobile.fin2.ag.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const oldest = (isLast: boolean, amount: number) => (isLast && amount !== 0 ? TINT.orange.fg : undefined);

function Totals({ report, labelOf }: { report: AgingReport; labelOf: (label: string) => string }) {
  const { t } = useTranslation();
  const total = numberOf(report.total);
  const last = report.bucket_labels.length - 1;
  return (
    <Panel title={t('mobile.fin2.ag.total')} gap={2}>
      <Pair label={t('mobile.fin2.ag.total')} value={money(total)} bold="both" />
      {report.bucket_labels.map((label, i) => {
        const amount = numberOf(report.totals[i]);
        return (
          <Pair
            key={label}
            label={joined(labelOf(label), total !== 0 && `${((amount / total) * 100).toFixed(1)}%`)}
            value={money(amount)}
            color={oldest(i === last, amount)}
          />
        );
      })}
    </Panel>
  );
}

type CardProps = { row: AgingRow; labels: string[]; byContract: boolean; onPress?: () => void };

function PartyCard({ row, labels, byContract, onPress }: CardProps) {
  const { t } = useTranslation();
  const { party_name, contract_number, total, buckets, credit_limit, over_limit } = row;
  return (
    <Panel title={party_name || '—'} edge={over_limit ? TINT.orange.fg : undefined} gap={2} onPress={onPress}>
      <Pair label={byContract ? contract_number || '—' : t('mobile.fin2.ag.total')} value={money(total)} bold="value" />
      {buckets.map((bucket, i) => {
        const amount = numberOf(bucket);
        if (amount === 0) return null;
        const label = labels[i] ?? t('mobile.fin2.ag.days');
        return (
          <Pair key={label} label={label} value={money(amount)} color={oldest(i === buckets.length - 1, amount)} />
        );
      })}
      {(numberOf(credit_limit) !== 0 || over_limit) && (
        <View style={kit.row}>
          <Text style={[kit.muted, kit.fill]}>
            {numberOf(credit_limit) !== 0 && t('mobile.fin2.ag.limit', { amount: money(credit_limit) })}
          </Text>
          {over_limit && <Pill tone="orange" label={t('mobile.fin2.ag.over_limit')} />}
        </View>
      )}
    </Panel>
  );
}
