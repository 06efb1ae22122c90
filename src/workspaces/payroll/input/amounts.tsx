import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ChoiceChips, Field } from '@/ui/form';
import { joined } from '@/ui/format';
import { MonthStepper } from '@/ui/monthPicker';
import { MoneyField } from '@/ui/numberField';
import { dotted, isBadAmount } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { mask, StaffField } from '@/workspaces/hr/kit';
import { addInput, COMPONENTS, deleteInput, fetchInputs, type PayrollInput } from '../inputs';
import { type Entries, EntryForm, EntryList, type TabProps, usePayrollRights } from './parts';

const nameOf = (component: string) => codeText('mobile.hr2.w.pr.components.', component);

/** What is paid or held back once, in one month. */
export function Amounts({ tabs }: TabProps) {
  const { t } = useTranslation();
  const { runs } = usePayrollRights();
  const thisMonth = useToday().slice(0, 7);
  const [chosen, setMonth] = useState<string | null>(null); // null: this month
  const month = chosen ?? thisMonth;
  const list = useRecord(() => fetchInputs(month), { question: month, errorText: hrErr });
  return (
    <EntryList
      of={list}
      head={
        <>
          {tabs}
          <MonthStepper period={month} onChange={setMonth} />
          <Text style={kit.muted}>{t('mobile.hr2.w.pr.inputs_hint')}</Text>
          {runs && <AmountForm month={month} list={list} />}
        </>
      }
      row={(one) => <AmountCard of={one} month={month} deletes={runs} reload={list.reload} />}
    />
  );
}

const START = { employee: '', component: COMPONENTS[0] as (typeof COMPONENTS)[number], amount: '', label: '' };

function AmountForm({ month, list }: { month: string; list: Entries<PayrollInput> }) {
  const { t } = useTranslation();
  const [form, setForm] = useState(START);
  const set = (change: Partial<typeof START>) => setForm((all) => ({ ...all, ...change }));
  const { employee, component, amount, label } = form;
  const add = () => {
    if (isBadAmount(amount)) return list.refuse(t('mobile.crm2.bad_number'));
    const draft = { employee_id: employee, component, amount: dotted(amount), label: label.trim() || null };
    return list.act(
      'add',
      () => addInput(month, draft),
      () => set({ amount: '', label: '' }),
    );
  };
  return (
    <EntryForm to={list} title={t('mobile.hr2.x.add')} ready={!!employee && !!amount.trim()} onAdd={add}>
      <StaffField
        required
        formerToo
        title={t('mobile.hr2.w.employee')}
        placeholder={t('mobile.ui.select')}
        value={employee}
        onChange={(one) => set({ employee: one })}
      />
      <ChoiceChips
        label={t('mobile.hr2.w.component')}
        options={COMPONENTS}
        selected={component}
        onSelect={(one) => set({ component: one })}
        labelOf={nameOf}
      />
      <MoneyField
        required
        comma="first"
        label={t('mobile.hr2.w.amount')}
        value={amount}
        onChange={(typed) => set({ amount: typed })}
      />
      <Field label={t('mobile.hr2.w.pr.label')} value={label} onChangeText={(typed) => set({ label: typed })} />
    </EntryForm>
  );
}

type CardProps = { of: PayrollInput; month: string; deletes: boolean; reload: () => unknown };

function AmountCard({ of, month, deletes, reload }: CardProps) {
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, { title: t('mobile.hr2.action_failed'), errorText: hrErr, row: of });
  const yes = t('mobile.hr2.x.delete');
  const remove = async () => {
    if (await ask({ title: yes, message: t('mobile.hr2.w.confirm_delete'), yes, danger: true }))
      await act('delete', () => deleteInput(of.id, month));
  };
  return (
    <Panel title={of.employee_name} right={<Text style={kit.amount}>{mask(of.amount)}</Text>}>
      <Text style={kit.muted}>
        {joined(nameOf(of.component), of.label, codeText('mobile.hr2.w.pr.sources.', of.source))}
      </Text>
      {deletes && of.source === 'MANUAL' && (
        <View style={kit.wrap}>
          <Button size="s" look="soft" tone="red" label={yes} busy={busy !== null} onPress={remove} />
        </View>
      )}
    </Panel>
  );
}
