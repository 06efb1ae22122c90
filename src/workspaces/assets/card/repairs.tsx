import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDate, joined } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { deleteFaRepair, type FaRepair, fetchFaRepairs } from '../acts';
import { faErr } from '../errors';
import { amt, FA, percent } from '../texts';

type Props = {
  id: string;
  /** Whether repairs can be removed, and whether further ones can be added. */
  edits: boolean;
  adds: boolean;
};

/** What repairs have cost, year by year beside the limit of the tax rules. */
export function Repairs({ id, edits, adds }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error, reload } = useFresh(() => fetchFaRepairs(id), { errorText: faErr });
  if (!data) return <PageState inline error={error} onRetry={() => reload()} />;
  return (
    <>
      {error && <ErrorLine text={error} />}
      <Panel>
        {data.years.map(({ year, limit_pct, amount }) => (
          <Pair
            key={year}
            label={joined(String(year), t('mobile.fa3.rep.limit', { pct: percent(limit_pct) }))}
            value={amt(amount)}
          />
        ))}
        <Pair bold="both" label={t('mobile.fa3.total')} value={amt(data.total)} />
        {adds && (
          <Button
            look="soft"
            icon="plus"
            leads
            label={t('mobile.fa3.rep.add')}
            onPress={() => router.navigate(`${FA}/act/repair?id=${encodeURIComponent(id)}`)}
          />
        )}
      </Panel>
      {data.rows.length === 0 && <Text style={kit.muted}>{t('mobile.fa3.rep.empty')}</Text>}
      {data.rows.map((repair) => (
        <Repair key={repair.id} asset={id} repair={repair} edits={edits} reload={reload} />
      ))}
      <Text style={kit.muted}>{t('mobile.fa3.rep.hint')}</Text>
    </>
  );
}

type RepairProps = { asset: string; repair: FaRepair; edits: boolean; reload: () => unknown };

function Repair({ asset, repair, edits, reload }: RepairProps) {
  const { t } = useTranslation();
  const { id, amount, date, work_order_id, wo_no, description, locked } = repair;
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.mgmt.delete_failed'),
    errorText: faErr,
    row: repair,
  });
  const remove = async () => {
    const label = t('mobile.fa3.rep.remove');
    if (await ask({ title: label, message: t('mobile.fa3.m.remove_repair_q'), yes: label, danger: true }))
      await act('delete', () => deleteFaRepair(asset, id));
  };
  return (
    <Panel gap={4}>
      <View style={kit.row}>
        <Text style={[kit.amount, kit.fill]}>{amt(amount)}</Text>
        <Text style={kit.muted}>{fmtDate(date)}</Text>
      </View>
      <Text style={kit.muted}>{(work_order_id && wo_no) || t('mobile.fa3.rep.manual')}</Text>
      {!!description && <Text style={kit.text}>{description}</Text>}
      {edits && !locked && (
        <View style={kit.wrap}>
          <Button
            size="s"
            look="line"
            tone="red"
            label={t('mobile.fa3.rep.remove')}
            busy={busy !== null}
            onPress={remove}
          />
        </View>
      )}
    </Panel>
  );
}
