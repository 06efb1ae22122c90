import { useRouter } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, joined, serverQty } from '@/ui/format';
import { YearStepper } from '@/ui/monthPicker';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useStaffRights } from '../employee/rights';
import { hrErr } from '../errors';
import { PageBelow } from '../kit';
import {
  fetchBalancesByYear,
  fetchLeaveBalances,
  fetchLeaveLedger,
  type LeaveBalance,
  type LeaveMovement,
  type YearBalance,
} from '../leaveBalances';
import { BalanceLines } from './balanceLines';
import { formatBasis } from './basis';

type Props = {
  employee: string;
  /** Chooses the employee. */
  head: ReactNode;
};

/** The balances of a year, each with its journal, and those by working year. */
export function Balances({ employee, head }: Props) {
  const { t } = useTranslation();
  const thisYear = Number(useToday().slice(0, 4));
  const [chosen, setYear] = useState<number | null>(null); // null: this year
  const [open, setOpen] = useState<string | null>(null); // the type whose journal shows
  const year = chosen ?? thisYear;
  const balances = useFresh(() => Promise.all([fetchLeaveBalances(employee, year), fetchBalancesByYear(employee)]), {
    question: String(year),
    errorText: hrErr,
  });
  return (
    <PageBelow
      record={balances}
      head={
        <>
          {head}
          <YearStepper year={year} onChange={setYear} />
        </>
      }
    >
      {([ofYear, byYear]) => (
        <>
          {ofYear.length === 0 && <Text style={kit.muted}>{t('mobile.hr2.x.empty')}</Text>}
          {ofYear.map((one) => {
            const { leave_type_id: type, leave_type_name: name } = one;
            const isOpen = type === open;
            return (
              <View key={one.id} style={{ gap: 8 }}>
                <Balance of={one} employee={employee} onJournal={() => setOpen(isOpen ? null : type)} />
                {isOpen && <Journal employee={employee} type={type} name={name} />}
              </View>
            );
          })}
          {byYear.length > 0 && <Text style={kit.strong}>{t('mobile.hr2.w.by_entitlement_year')}</Text>}
          {byYear.map((one) => (
            <WorkingYear key={one.id} of={one} />
          ))}
        </>
      )}
    </PageBelow>
  );
}

type BalanceProps = { of: LeaveBalance; employee: string; onJournal: () => void };

function Balance({ of, employee, onJournal }: BalanceProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { writes } = useStaffRights();
  const change = (mode: 'adjust' | 'set') => {
    const place = { employee, type: of.leave_type_id, mode, year: String(of.year) };
    router.navigate(`/manage/hr/leave/balance?${new URLSearchParams(place)}`);
  };
  return (
    <Panel>
      <View style={kit.row}>
        <View style={[styles.dot, { backgroundColor: of.leave_type_color || colors.textMuted }]} />
        <Text style={[kit.heading, kit.fill]}>{of.leave_type_name}</Text>
      </View>
      <BalanceLines of={of} />
      <Pair
        bold="both"
        label={t('mobile.hr2.w.available')}
        value={serverQty(of.available)}
        color={Number(of.available) < 0 ? colors.danger : undefined}
      />
      <View style={kit.wrap}>
        <Button size="s" look="soft" icon="book-open-outline" label={t('mobile.hr2.w.journal')} onPress={onJournal} />
        {writes && (
          <>
            <Button leads size="s" look="soft" label="±" onPress={() => change('adjust')} />
            <Button leads size="s" look="soft" label={t('mobile.hr2.w.set_available')} onPress={() => change('set')} />
          </>
        )}
      </View>
    </Panel>
  );
}

function Journal({ employee, type, name }: { employee: string; type: string; name: string }) {
  const { t } = useTranslation();
  const { data, error, reload } = useFresh(() => fetchLeaveLedger(employee, type), {
    question: type,
    focus: false,
    errorText: hrErr,
  });
  return (
    <Panel title={joined(t('mobile.hr2.w.journal'), name)}>
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.length === 0 && <Text style={kit.muted}>{t('mobile.hr2.x.empty')}</Text>}
      {data?.map((one) => (
        <Movement key={one.id} of={one} />
      ))}
    </Panel>
  );
}

function Movement({ of }: { of: LeaveMovement }) {
  const { t } = useTranslation();
  const notes = formatBasis(of.notes);
  const after = `${t('mobile.hr2.w.available_after')} ${serverQty(of.available_after)}`;
  return (
    <View style={[kit.divided, styles.movement]}>
      <Pair
        bold="value"
        label={joined(fmtDate(of.effective_date), codeText('mobile.hr2.w.tx.', of.tx_type))}
        value={`${Number(of.amount) > 0 ? '+' : ''}${serverQty(of.amount)}`}
      />
      <Text style={kit.muted}>
        {joined(`${t('mobile.hr2.w.year')} ${of.year}`, after, of.source_ref || of.source_type)}
      </Text>
      {notes ? <Text style={kit.muted}>{notes}</Text> : null}
    </View>
  );
}

function WorkingYear({ of }: { of: YearBalance }) {
  const { t } = useTranslation();
  const available = serverQty(of.available);
  return (
    <Panel
      title={joined(of.leave_type_name, String(of.year))}
      right={<Text style={kit.amount}>{`${available} ${t('mobile.hr2.w.days_short')}`}</Text>}
    >
      <Pair label={t('mobile.hr2.w.entitlement')} value={serverQty(of.entitlement_days)} />
      <Pair label={t('mobile.hr2.w.used')} value={serverQty(of.used_days)} />
      <Pair label={t('mobile.hr2.w.compensated')} value={serverQty(of.compensated_days)} />
      <Pair bold="both" label={t('mobile.hr2.w.available')} value={available} />
    </Panel>
  );
}

const styles = StyleSheet.create({
  dot: { width: 10, height: 10, borderRadius: 5 },
  movement: { paddingTop: 6, gap: 2 },
});
