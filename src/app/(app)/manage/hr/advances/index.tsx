import { useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { SearchBox } from '@/ui/form';
import { fmtDate, joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Panel } from '@/ui/panel';
import { Avatar, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { useSearcher } from '@/ui/useSearcher';
import { hrErr } from '@/workspaces/hr/errors';
import { fetchAdvances, type SalaryAdvance, settleAdvance } from '@/workspaces/payroll/payments';

const fieldsOf = (one: SalaryAdvance) => [one.employee_name, one.note];

/** What employees have got ahead of their salary. */
export default function Advances() {
  const { t } = useTranslation();
  const pays = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.run'));
  const { data, error, refreshing, reload, setData } = useFresh(fetchAdvances, { errorText: hrErr });
  const [query, setQuery] = useState('');
  const shownQuery = useDeferredValue(query); // what is typed shows first
  const find = useSearcher(data, fieldsOf);
  const restart = () => {
    setQuery('');
    setData(null);
  };
  return (
    <ListFrame
      items={data && find(shownQuery)}
      keyOf={(one) => one.id}
      row={(one) => <AdvanceRow of={one} pays={pays} reload={reload} onSettled={restart} />}
      head={
        <>
          {pays && <AddButton label={t('mobile.hr2.adv.new_title')} to="/manage/hr/advances/new" />}
          <SearchBox inset placeholder={t('mobile.ui.search')} value={query} onChangeText={setQuery} />
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.hr2.adv.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type RowProps = { of: SalaryAdvance; pays: boolean; reload: () => unknown; onSettled: () => void };

function AdvanceRow({ of, pays, reload, onSettled }: RowProps) {
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, { title: t('mobile.mgmt.save_failed'), errorText: hrErr, row: of });
  const name = of.employee_name || '—';
  const amount = money(of.amount);
  const yes = t('mobile.hr2.adv.settle');
  const settle = async () => {
    if (
      await ask({
        title: t('mobile.hr2.adv.settle_q'),
        message: t('mobile.hr2.adv.settle_q_msg', { name, amount }),
        yes,
      })
    )
      await act('settle', () => settleAdvance(of.id), onSettled);
  };
  return (
    <Panel pad={12}>
      <View style={kit.row}>
        <Avatar name={name} />
        <View style={kit.fill}>
          <Text style={kit.title}>{name}</Text>
          <Text style={kit.muted}>{joined(fmtDate(of.advance_date), codeText('accounts.', of.account), of.note)}</Text>
        </View>
        <Text style={kit.amount}>{amount}</Text>
      </View>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Pill
            label={codeText('mobile.hr2.adv.status_', of.status)}
            tone={of.status === 'settled' ? 'green' : 'orange'}
          />
        </View>
        {pays && of.status === 'outstanding' && (
          <Button size="s" look="soft" tone="green" label={yes} busy={busy !== null} onPress={settle} />
        )}
      </View>
    </Panel>
  );
}
