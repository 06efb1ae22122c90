/*
 * Holds the inputs shared by the payment forms: the amount, the method and the bank that receives
 * the money. They are controlled by their parent, but the bank picker also reports by itself when
 * the current value doesn't fit the method or the list. Its default depends on the bank list and
 * on the last choice, which is read from the phone's storage.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { getItem, setItem } from '@/platform/secureStore';
import { ChoiceChips } from '@/ui/form';
import { MoneyField } from '@/ui/numberField';
import { isBadAmount } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { fonts } from '@/ui/theme';
import { PAY_METHODS, type PayMethod } from '@/workspaces/customers/receivables';
import { fetchKassaBanks, type KassaBank } from '../payments';

type AmountInputProps = { value: string; onChange: (text: string) => void };

/** The one amount that a screen is about. */
export function AmountInput({ value, onChange }: AmountInputProps) {
  const { t } = useTranslation();
  return (
    <MoneyField
      accessibilityLabel={t('mobile.field.amount')}
      style={s.input}
      isBad={isBadAmount}
      value={value}
      onChange={(text) => onChange(text.replace(',', '.'))} // a second comma stays: no amount
      placeholder="0.00"
    />
  );
}

type MethodChipsProps = { value: PayMethod; onChange: (method: PayMethod) => void };

export function MethodChips({ value, onChange }: MethodChipsProps) {
  const { t } = useTranslation();
  return (
    <>
      <SectionLabel>{t('dist.count.method')}</SectionLabel>
      <ChoiceChips options={PAY_METHODS} selected={value} onSelect={onChange} labelOf={(m) => t(`dist.method.${m}`)} />
    </>
  );
}

/** The banks of the agent's kassa; none when they don't come. */
export function useKassaBanks(): KassaBank[] {
  const [banks, setBanks] = useState<KassaBank[]>([]);
  useEffect(() => {
    // A failed fetch leaves the list empty, so the bank picker stays hidden and the payment
    // carries no bank.
    fetchKassaBanks().then(setBanks, () => {});
  }, []);
  return banks;
}

const LAST_BANK = 'tarquen.field.last_bank';

type BankPickerProps = {
  method: PayMethod;
  banks: readonly KassaBank[];
  value: string | null;
  onChange: (id: string | null) => void;
};

/** Where money goes that is not cash. It starts with the bank that was chosen last on this phone. */
export function BankPicker({ method, banks, value, onChange }: BankPickerProps) {
  const { t } = useTranslation();
  const [last, setLast] = useState<{ id: string | null } | null>(null); // null until it has been read
  // A failed read also counts as read. Otherwise the picker would wait forever and never fall back
  // to the first bank.
  useEffect(() => {
    getItem(LAST_BANK).then(
      (id) => setLast({ id }),
      () => setLast({ id: null }),
    );
  }, []);

  const shown = method !== 'cash' && banks.length > 0;
  const has = (id: string | null | undefined) => banks.some((bank) => bank.id === id);
  // Cash or an empty list gives null. A valid value stays, and so does any value until the last
  // bank has been read. After that, with banks A and B and no value, a last bank B gives B, while
  // a last bank no longer listed gives A.
  const wanted = !shown ? null : has(value) || !last ? value : has(last.id) ? last.id : banks[0].id;
  const report = useRef(onChange);
  // The parent passes a new callback on each render. The ref lets the effect below call the newest
  // one without running again for it, and a layout effect has set it before that effect runs.
  useLayoutEffect(() => {
    report.current = onChange;
  });
  // This settles once the parent has taken over the value, as both are then equal. A cleared value
  // is filled in again in the same way.
  useEffect(() => {
    if (wanted !== value) report.current(wanted);
  }, [wanted, value]);
  // This return has to stay below the hooks, which must run in the same order on every render.
  if (!shown) return null;

  const pick = (id: string | null) => {
    onChange(id);
    // Clearing the field doesn't forget the last bank.
    if (!id) return;
    setLast({ id });
    setItem(LAST_BANK, id).catch(() => {}); // the next payment then starts with another one
  };
  return (
    <>
      <SectionLabel>{t('mobile.pay.bank')}</SectionLabel>
      <SelectField
        title={t('mobile.pay.bank')}
        icon="bank-outline"
        options={banks.map(({ id, name }) => ({ id, label: name }))}
        selectedId={value}
        onSelect={pick}
      />
    </>
  );
}

const s = StyleSheet.create({
  input: { ...fonts.displayMedium, minHeight: 64, textAlign: 'center', fontSize: 30, borderRadius: 14 },
});
