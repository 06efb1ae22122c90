import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { Field, FormSection } from '@/ui/form';
import { money, NONE } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { dotted, isBadMoney } from '@/ui/numbers';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { EntryRow } from '@/workspaces/tax/entryRow';
import { taxErr } from '@/workspaces/tax/errors';
import { lastMonth, periodLabel } from '@/workspaces/tax/periods';
import {
  addDepositEntry,
  DEPOSIT_KINDS,
  type DepositKind,
  deleteDepositEntry,
  fetchDepositEntries,
  type VatDepositEntry,
} from '@/workspaces/tax/vat';

/** What was written by hand into the deposit account for VAT in a month. */
export default function VatDeposit() {
  const { t } = useTranslation();
  const now = useToday();
  const period = useParams().period ?? lastMonth(now);
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const load = async () => {
    await addDepositEntry.settle(period);
    return fetchDepositEntries(period);
  };
  const entries = useRecord(load, {
    question: period,
    stays: true,
    title: t('mobile.acc3.ui.error'),
    errorText: taxErr,
  });
  return (
    <RecordPage record={entries}>
      {(rows) => (
        <>
          <Text style={kit.heading}>{periodLabel(period)}</Text>
          <Text style={kit.muted}>{t('tax.dep_manual_hint')}</Text>
          {rows.length === 0 && <Text style={[kit.muted, { textAlign: 'center' }]}>{NONE}</Text>}
          {rows.map((entry) => (
            <Entry key={entry.id} entry={entry} period={period} edits={edits} reload={entries.reload} />
          ))}
          {edits && <NewEntry key={period} period={period} entries={entries} />}
        </>
      )}
    </RecordPage>
  );
}

type EntryProps = { entry: VatDepositEntry; period: string; edits: boolean; reload: () => unknown };

function Entry({ entry, period, edits, reload }: EntryProps) {
  const { t } = useTranslation();
  const { id, kind, amount, note } = entry;
  return (
    <EntryRow
      row={entry}
      title={t(`tax.dep.${kind}`)}
      subtitle={note}
      value={money(amount)}
      edits={edits}
      remove={() => deleteDepositEntry({ id, period })}
      reload={reload}
    />
  );
}

type NewEntryProps = { period: string; entries: ReturnType<typeof useRecord<VatDepositEntry[]>> };

function NewEntry({ period, entries: { busy, sending, act } }: NewEntryProps) {
  const { t } = useTranslation();
  const [kind, setKind] = useState<DepositKind>('opening');
  const [amount, setAmount] = useState('');
  const [note, setNote] = useState('');
  const add = () =>
    act(
      'add',
      () => addDepositEntry({ period, kind, amount: dotted(amount), note: note.trim() || null }),
      () => {
        setAmount('');
        setNote('');
      },
    );
  return (
    <Sending value={sending}>
      <FormSection icon="plus" title={t('tax.add')}>
        <ChipSet options={DEPOSIT_KINDS} value={kind} onChange={setKind} labelOf={(one) => t(`tax.dep.${one}`)} />
        <MoneyField minus label={t('tax.amount')} value={amount} onChange={setAmount} />
        <Field label={t('tax.note')} value={note} onChangeText={setNote} />
        <Button
          label={t('tax.add')}
          busy={busy !== null}
          disabled={!amount.trim() || isBadMoney(amount)}
          onPress={add}
        />
      </FormSection>
    </Sending>
  );
}
