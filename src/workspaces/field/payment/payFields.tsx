import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, TextInput, View } from 'react-native';
import { getItem, setItem } from '@/platform/secureStore';
import { ErrorLine } from '@/ui/errorLine';
import { ChoiceChips } from '@/ui/form';
import { keepNumber } from '@/ui/numbers';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { colors, fonts } from '@/ui/theme';
import { PAY_METHODS, type PayMethod } from '@/workspaces/customers/receivables';
import { fetchKassaBanks, type KassaBank } from '../payments';
import { isBadAmount } from './rules';

type AmountInputProps = { value: string; onChange: (text: string) => void };

/** The one amount that a screen is about. */
export function AmountInput({ value, onChange }: AmountInputProps) {
  const { t } = useTranslation();
  const bad = isBadAmount(value);
  return (
    <View style={s.amount}>
      <TextInput
        accessibilityLabel={t('mobile.field.amount')}
        style={[s.input, bad && s.bad]}
        value={value}
        onChangeText={(text) => onChange(keepNumber(text.replace(',', '.'), { comma: 'keep' }))} // a second comma stays: no amount
        keyboardType="decimal-pad"
        selectTextOnFocus
        placeholder="0.00"
        placeholderTextColor={colors.textMuted}
      />
      {bad && <ErrorLine text={t('mobile.crm2.bad_number')} />}
    </View>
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
  useEffect(() => {
    getItem(LAST_BANK).then(
      (id) => setLast({ id }),
      () => setLast({ id: null }),
    );
  }, []);

  const shown = method !== 'cash' && banks.length > 0;
  const has = (id: string | null | undefined) => banks.some((bank) => bank.id === id);
  const wanted = !shown ? null : has(value) || !last ? value : has(last.id) ? last.id : banks[0].id;
  const report = useRef(onChange);
  useLayoutEffect(() => {
    report.current = onChange;
  });
  useEffect(() => {
    if (wanted !== value) report.current(wanted);
  }, [wanted, value]);
  if (!shown) return null;

  const pick = (id: string | null) => {
    onChange(id);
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
  amount: { gap: 6 },
  input: {
    ...fonts.displayMedium,
    minHeight: 64,
    paddingHorizontal: 12,
    textAlign: 'center',
    fontSize: 30,
    color: colors.text,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    borderRadius: 14,
    outlineColor: colors.primary,
  },
  bad: { borderColor: colors.danger },
});
