import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { today } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { fmtDate } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { hrErr } from '../errors';
import { deleteRecord, endRecord, fetchRecords, type RecordKind, type RecordOf } from '../records';
import { recordPath, useStaffRights } from './rights';
import { RECORDS, type RowAct } from './tabs';

type Props = { kind: RecordKind; employee: string };
type TabProps = Props & {
  /** What stands above follows: the salary, the contract in force. */
  onChanged: () => unknown;
};

/** The dated records of one kind: what is in force, what was, and a way to add one. */
export function RecordTab({ kind, employee, onChanged }: TabProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { writes, pays } = useStaffRights();
  const { hint, needs } = RECORDS[kind];
  const may = needs === 'pay' ? pays : needs === 'write' && writes;
  const { data, error, reload } = useFresh<RecordOf[RecordKind][]>(() => fetchRecords(kind, employee), {
    question: `${kind} ${employee}`,
    errorText: hrErr,
  });
  const changed = () => Promise.all([reload(), onChanged()]);
  return (
    <>
      {hint && <Text style={kit.muted}>{t(hint)}</Text>}
      {may && (
        <Button
          leads
          look="soft"
          icon="plus"
          label={t('mobile.hr2.x.add')}
          onPress={() => router.navigate(recordPath(employee, kind))}
        />
      )}
      {data && error ? <Text style={kit.error}>{error}</Text> : null}
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.length === 0 && <Text style={kit.muted}>{t('mobile.hr2.x.empty')}</Text>}
      {data?.map((row) => (
        <Row key={row.id} kind={kind} employee={employee} row={row} may={may} reload={changed} />
      ))}
    </>
  );
}

type RowProps = Props & { row: RecordOf[RecordKind]; may: boolean; reload: () => unknown };

function Row({ kind, employee, row, may, reload }: RowProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row });
  const { show, act: actOf } = RECORDS[kind] as (typeof RECORDS)['status'];
  const { title, right, pill, dim, from, until, lines = [], pairs = [] } = show(row as never, t);
  const offer: RowAct | null = (may && actOf?.(row as never)) || null;

  const press = async ({ name, label, question }: RowAct) => {
    if (name === 'terminate') return router.navigate(recordPath(employee, 'terminate', row.id));
    const yes = t(label);
    if (question && !(await ask({ title: yes, message: t(question), yes, danger: true }))) return;
    await act(name, () =>
      name === 'end'
        ? endRecord(kind as 'alimony', employee, row.id, today())
        : deleteRecord(kind as 'bank', employee, row.id),
    );
  };
  return (
    <Panel
      title={title}
      dim={dim}
      right={pill ? <Pill {...pill} /> : right ? <Text style={kit.amount}>{right}</Text> : null}
    >
      {from && (
        <Text style={kit.muted}>{`${fmtDate(from)} → ${until ? fmtDate(until) : t('mobile.hr2.w.open_ended')}`}</Text>
      )}
      {pairs.map(([label, value]) => (
        <Pair key={label} none="hide" label={t(label)} value={value} />
      ))}
      {lines.map((line, i) =>
        line ? (
          <Text key={i} style={kit.text} selectable>
            {line}
          </Text>
        ) : null,
      )}
      {offer && (
        <Button
          size="s"
          look="soft"
          tone={offer.question || offer.name === 'terminate' ? 'red' : 'grey'}
          label={t(offer.label)}
          busy={busy !== null}
          onPress={() => press(offer)}
        />
      )}
    </Panel>
  );
}
