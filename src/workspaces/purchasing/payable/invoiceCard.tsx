import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { bakuDay, fmtDate } from '@/ui/format';
import { MineAgain } from '@/ui/mineAgain';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TypedDateField } from '@/ui/typedDateField';
import { useFill } from '@/ui/useFill';
import type { Payable, PayableFacts } from '../payables';

type Props = {
  payable: Payable;
  editable: boolean;
  busy: boolean;
  /** `done` once it is saved. */
  onSave: (facts: PayableFacts, done: () => void) => Promise<unknown>;
};

const formOf = ({ invoice_date, due_date, notes }: Payable) => ({
  invoice: bakuDay(invoice_date) as string | null,
  due: bakuDay(due_date) as string | null,
  notes: notes ?? '',
});

/** The supplier's invoice behind a debt. */
export function InvoiceCard({ payable, editable, busy, onSave }: Props) {
  const { t } = useTranslation();
  const { form, set, reset, showMine } = useFill(payable, formOf, formOf(payable), false, { yields: true });
  const { invoice, due, notes } = form;
  const [message, setMessage] = useState<string | null>(null);
  const title = <SectionLabel>{t('mobile.pur2.payable.invoice')}</SectionLabel>;
  if (!editable) {
    return (
      <>
        {title}
        <Panel gap={2}>
          <Pair label={t('mobile.pur2.payable.invoice_date')} value={fmtDate(payable.invoice_date)} />
          <Pair label={t('mobile.pur2.payable.due_date')} value={fmtDate(payable.due_date)} />
          {payable.notes ? <Text style={kit.text}>{payable.notes}</Text> : null}
        </Panel>
      </>
    );
  }
  const save = async () => {
    if (invoice === null || due === null) return setMessage(t('mobile.pur2.bad_date'));
    setMessage(null);
    await onSave({ invoice_date: invoice || null, due_date: due || null, notes: notes.trim() || null }, reset);
  };
  const bad = t('mobile.pur2.bad_date');
  return (
    <>
      {title}
      <Panel>
        <TypedDateField
          label={t('mobile.pur2.payable.invoice_date')}
          value={invoice}
          onChange={(day) => set({ invoice: day })}
          invalidText={bad}
        />
        <TypedDateField
          label={t('mobile.pur2.payable.due_date')}
          value={due}
          onChange={(day) => set({ due: day })}
          invalidText={bad}
        />
        <Field label={t('mobile.pur2.notes')} value={notes} onChangeText={(text) => set({ notes: text })} multiline />
        {message && <Text style={kit.muted}>{message}</Text>}
        <MineAgain record={{ showMine }} />
        <Button label={t('mobile.pur2.save')} busy={busy} onPress={save} />
      </Panel>
    </>
  );
}
