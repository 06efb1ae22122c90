import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { DayField } from '@/ui/dayField';
import { addDays } from '@/ui/days';
import { Field } from '@/ui/form';
import { fmtDate, money, writeNumber } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { extendDueDate, fetchDebtDocuments, type OpenReceivable } from '../receivables';

type DocumentsProps = {
  customerId: string;
  /** With another sum, the documents are others too: a payment was taken meanwhile. */
  debt: string | number;
  extend: boolean;
};

/** What a customer has still to pay, document by document. */
export function DebtDocuments({ customerId, debt, extend }: DocumentsProps) {
  const { t } = useTranslation();
  const { data, error, reload } = useFresh(() => fetchDebtDocuments(customerId), {
    question: customerId,
    watch: String(debt),
    focus: false,
  });
  if (!data) return <PageState inline error={error} onRetry={() => reload()} />;
  if (data.length === 0) return <Text style={kit.muted}>{t('mobile.fin2.ar.no_docs')}</Text>;
  return data.map((doc) => <Document key={doc.receivable_id} doc={doc} extend={extend} reload={reload} />);
}

type DocumentProps = { doc: OpenReceivable; extend: boolean; reload: () => unknown };

function Document({ doc, extend, reload }: DocumentProps) {
  const { t } = useTranslation();
  const [extending, setExtending] = useState(false);
  return (
    <View style={styles.document}>
      <Facts doc={doc} />
      <View style={[kit.wrap, styles.foot]}>
        <Due days={doc.days} />
        {extend && (
          <Tap onPress={() => setExtending(!extending)}>
            <Text style={kit.link}>{t('mobile.fin2.ar.extend')}</Text>
          </Tap>
        )}
      </View>
      {extending && <ExtendForm doc={doc} reload={reload} onClose={() => setExtending(false)} />}
    </View>
  );
}

function Facts({ doc }: { doc: OpenReceivable }) {
  const { t } = useTranslation();
  const before = doc.extended && doc.original_due_date;
  const paid = t('mobile.fin2.ar.amount_paid', { amount: money(doc.amount), paid: money(doc.paid) });
  const method = doc.expected_method && codeText('mobile.fin2.method.', doc.expected_method);
  return (
    <>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{[doc.doc_no || '—', doc.count_no].filter(Boolean).join(' · ')}</Text>
        <Text style={kit.amount}>{money(doc.remaining)}</Text>
      </View>
      <Text style={kit.muted}>
        {`${fmtDate(doc.date)} · ${t('mobile.fin2.ar.due')} `}
        {before && <Text style={styles.struck}>{fmtDate(before)}</Text>}
        {`${before ? ' ' : ''}${fmtDate(doc.due_date)}${doc.extended ? ` (${t('mobile.fin2.ar.extended')})` : ''}`}
      </Text>
      <Text style={kit.muted}>{[paid, method].filter(Boolean).join(' · ')}</Text>
      {doc.currency_code && doc.remaining_fc != null && (
        <Text style={kit.muted}>
          {`${writeNumber(numberOf(doc.remaining_fc), { decimals: 2 })} ${doc.currency_code}`}
        </Text>
      )}
    </>
  );
}

function Due({ days }: { days: number | null }) {
  const { t } = useTranslation();
  if (days === null || days === undefined) return null;
  if (days < 0) return <Pill label={t('mobile.fin2.ar.late', { count: -days })} tone="red" />;
  if (days === 0) return <Pill label={t('mobile.fin2.ar.due_today')} tone="orange" />;
  return <Pill label={t('mobile.fin2.ar.left', { count: days })} tone="grey" />;
}

type FormProps = { doc: OpenReceivable; reload: () => unknown; onClose: () => void };

/** Moves a due date, for a reason. */
function ExtendForm({ doc, reload, onClose }: FormProps) {
  const { t } = useTranslation();
  const now = useToday();
  const { busy, act } = useRowAction(reload, { title: t('mobile.fin2.ar.extend'), row: doc });
  const [day, setDay] = useState('');
  const [reason, setReason] = useState('');
  const due = doc.due_date;
  const save = () => act('extend', () => extendDueDate(doc.receivable_id, day, reason.trim()), onClose);
  return (
    <View style={styles.form}>
      <DayField
        label={t('mobile.fin2.ar.new_due')}
        placeholder={t('mobile.expense.pick')}
        sheet
        after={due ? addDays(due, -1) : '2000-01-01'}
        until="2099-12-31"
        opens={due && due > now ? due : now}
        value={day}
        onChange={setDay}
      />
      <Field label={t('mobile.fin2.ar.reason')} maxLength={500} value={reason} onChangeText={setReason} />
      <View style={[kit.row, styles.foot]}>
        <Button label={t('mobile.fin2.back')} look="soft" onPress={onClose} />
        <Button
          label={t('mobile.fin2.ar.extend')}
          disabled={!day || !reason.trim()}
          busy={busy !== null}
          onPress={save}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  document: { ...kit.divided, gap: 4, paddingTop: 10 },
  foot: { justifyContent: 'space-between', alignItems: 'center' },
  struck: { textDecorationLine: 'line-through' },
  form: { gap: 10, paddingVertical: 6 },
});
