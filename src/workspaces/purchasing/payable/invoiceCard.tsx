import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { KV } from '@/ui/cards';
import { Field } from '@/ui/form';
import { bakuDay, fmtDate } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TypedDateField } from '@/ui/typedDateField';
import type { Payable, PayableFacts } from '../payables';

type Props = { payable: Payable; editable: boolean; busy: boolean; onSave: (facts: PayableFacts) => Promise<unknown> };

/** The supplier's invoice behind a debt. */
export function InvoiceCard({ payable, editable, busy, onSave }: Props) {
  const { t } = useTranslation();
  const [invoice, setInvoice] = useState<string | null>(bakuDay(payable.invoice_date));
  const [due, setDue] = useState<string | null>(bakuDay(payable.due_date));
  const [notes, setNotes] = useState(payable.notes ?? '');
  const [message, setMessage] = useState<string | null>(null);
  const title = <SectionLabel>{t('mobile.pur2.payable.invoice')}</SectionLabel>;
  if (!editable) {
    return (
      <>
        {title}
        <Panel gap={2}>
          <KV label={t('mobile.pur2.payable.invoice_date')} value={fmtDate(payable.invoice_date)} />
          <KV label={t('mobile.pur2.payable.due_date')} value={fmtDate(payable.due_date)} />
          {payable.notes ? <Text style={kit.text}>{payable.notes}</Text> : null}
        </Panel>
      </>
    );
  }
  const save = async () => {
    if (invoice === null || due === null) return setMessage(t('mobile.pur2.bad_date'));
    setMessage(null);
    await onSave({ invoice_date: invoice || null, due_date: due || null, notes: notes.trim() || null });
  };
  const bad = t('mobile.pur2.bad_date');
  return (
    <>
      {title}
      <Panel>
        <TypedDateField
          label={t('mobile.pur2.payable.invoice_date')}
          value={invoice}
          onChange={setInvoice}
          invalidText={bad}
          disabled={busy}
        />
        <TypedDateField
          label={t('mobile.pur2.payable.due_date')}
          value={due}
          onChange={setDue}
          invalidText={bad}
          disabled={busy}
        />
        <Field label={t('mobile.pur2.notes')} value={notes} onChangeText={setNotes} multiline editable={!busy} />
        {message && <Text style={kit.muted}>{message}</Text>}
        <Button label={t('mobile.pur2.save')} busy={busy} onPress={save} />
      </Panel>
    </>
  );
}
