import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { addDays } from '@/ui/days';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { dec, isBadMoney, sendDec } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { taxErr } from '@/workspaces/tax/errors';
import { fetchFiling, PAYMENT_ONLY, saveFiling, type TaxFiling } from '@/workspaces/tax/filings';
import { periodLabel } from '@/workspaces/tax/periods';
import { TaxLock } from '@/workspaces/tax/taxLock';

const START = { status: 'open', receipt: '', filed: '', paid: '', amount: '', note: '' };
const toForm = ({ status, receipt_no, filed_at, paid_at, amount, note }: TaxFiling) => ({
  status,
  receipt: receipt_no ?? '',
  filed: filed_at ?? '',
  paid: paid_at ?? '',
  amount: dec(amount),
  note: note ?? '',
});

export default function FilingScreen() {
  const { tax = '', period = '' } = useParams();
  const title = joined(codeText('tax.code.', tax), periodLabel(period));
  useHeader({ title });
  return <Filing key={`${tax} ${period}`} tax={tax} period={period} title={title} />;
}

/** What was filed and paid of one tax for one period, and its lock. */
function Filing({ tax, period, title }: { tax: string; period: string; title: string }) {
  const { t } = useTranslation();
  const now = useToday();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const close = useClose('/manage/finance/tax');
  const filing = useForm(() => fetchFiling(tax, period), toForm, START, { errorText: taxErr });
  const { form, set, data } = filing;
  const [lacksReceipt, setLacksReceipt] = useState(false);
  const onlyPaid = PAYMENT_ONLY.has(tax);
  const isOpen = form.status === 'open';
  const isPaid = form.status === 'paid';
  // What is done now is done today; what was done already has the day that is stored, or none.
  const filed = form.filed || (data?.status === 'open' ? now : '');
  const paid = form.paid || (data?.status === 'paid' ? '' : now);
  const labelOf = (status: string) => {
    if (status === 'open') return t(onlyPaid ? 'tax.status.unpaid' : 'tax.filing.open');
    return codeText('tax.status.', status);
  };

  const save = () => {
    const receipt_no = form.receipt.trim() || null;
    if (!isOpen && !receipt_no) return setLacksReceipt(true);
    if (isPaid && isBadMoney(form.amount)) return filing.refuse(t('mobile.crm2.bad_number'));
    const body = {
      status: form.status,
      receipt_no,
      filed_at: isOpen ? null : filed || null,
      paid_at: isPaid ? paid || null : null,
      amount: isBadMoney(form.amount) ? null : sendDec(form.amount),
      note: form.note.trim() || null,
    };
    return filing.act('save', () => saveFiling(tax, period, body), close);
  };
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={filing} disabled={!edits}>
      <FormSection icon="file-check-outline" title={t('tax.filing_status')} subtitle={title}>
        <ChipSet
          options={onlyPaid ? ['open', 'paid'] : ['open', 'filed', 'paid']}
          value={form.status}
          onChange={(status) => set({ status })}
          labelOf={labelOf}
        />
        <Field
          label={t('tax.receipt_no')}
          required={!isOpen}
          value={form.receipt}
          onChangeText={(receipt) => {
            set({ receipt });
            setLacksReceipt(false);
          }}
          fault={lacksReceipt && !isOpen ? t('mobile.tax.receipt_required') : null}
          autoCapitalize="characters"
          autoCorrect={false}
        />
        {!isOpen && <Day label={t('tax.filed_at')} value={filed} today={now} onChange={(filed) => set({ filed })} />}
        {isPaid && (
          <>
            <Day label={t('tax.paid_at')} value={paid} today={now} onChange={(paid) => set({ paid })} />
            <MoneyField label={t('tax.paid_amount')} value={form.amount} onChange={(amount) => set({ amount })} />
          </>
        )}
        <Field multiline label={t('tax.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
      {data && (
        <FormSection icon="lock-outline" title={t('tax.period_lock')}>
          <Text style={kit.muted}>
            {data.locked ? t('tax.locked_since', { date: fmtDate(data.locked_at) }) : t('tax.lock_hint')}
          </Text>
          {data.unlock_reason && <Text style={kit.muted}>{`${t('tax.last_unlock')}: ${data.unlock_reason}`}</Text>}
          <TaxLock tax={tax} period={period} report={data} reload={filing.reload} />
        </FormSection>
      )}
    </FormScreen>
  );
}

type DayProps = { label: string; value: string; today: string; onChange: (day: string) => void };

/** One of the last days, the older one that is held, or none. */
function Day({ label, value, today, onChange }: DayProps) {
  const days = Array.from({ length: 7 }, (_, i) => addDays(today, -i));
  return (
    <>
      <FieldLabel>{label}</FieldLabel>
      <ChipSet
        scroll
        options={!value || days.includes(value) ? days : [value, ...days]}
        value={value}
        onChange={onChange}
        labelOf={fmtDate}
      />
    </>
  );
}
