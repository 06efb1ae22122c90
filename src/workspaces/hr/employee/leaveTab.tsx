import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { joined, serverQty } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '../errors';
import { BalanceLines } from '../leave/balanceLines';
import { fetchLeaveBalances, type LeaveBalance } from '../leaveBalances';
import { Eligibility } from './eligibility';
import { useStaffRights } from './rights';

/** What an employee is entitled to, and what is left of it this year. */
export function LeaveTab({ employee }: { employee: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { writes } = useStaffRights();
  const year = Number(useToday().slice(0, 4));
  const { data, error, reload } = useFresh(() => fetchLeaveBalances(employee, year), {
    question: `${employee} ${year}`,
    errorText: hrErr,
  });
  const open = (page: 'balance' | 'balances', more: object = {}) =>
    router.navigate(`/manage/hr/leave/${page}?${new URLSearchParams({ employee, ...more })}`);
  const change = (mode: 'adjust' | 'set', { leave_type_id: type, year }: LeaveBalance) =>
    open('balance', { type, mode, year: String(year) });
  return (
    <>
      <Eligibility key={employee} employee={employee} onSaved={reload} />
      <Button
        leads
        look="soft"
        icon="book-open-outline"
        label={joined(t('mobile.hr2.w.balances'), t('mobile.hr2.w.journal'))}
        onPress={() => open('balances')}
      />
      {data && error ? <ErrorLine text={error} /> : null}
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.length === 0 && <Text style={kit.muted}>{t('mobile.hr2.x.empty')}</Text>}
      {data?.map((one) => (
        <Panel
          key={one.id}
          title={joined(one.leave_type_name, String(one.year))}
          right={<Text style={kit.amount}>{`${serverQty(one.available)} ${t('mobile.hr2.w.my.days_left')}`}</Text>}
        >
          <BalanceLines of={one} />
          {writes && (
            <View style={kit.wrap}>
              <Button leads size="s" look="soft" label="±" onPress={() => change('adjust', one)} />
              <Button
                leads
                size="s"
                look="soft"
                label={t('mobile.hr2.w.set_available')}
                onPress={() => change('set', one)}
              />
            </View>
          )}
        </Panel>
      ))}
    </>
  );
}
