import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { DateField } from '@/ui/dateField';
import { ErrorLine } from '@/ui/errorLine';
import { Across, Field, ToggleRow } from '@/ui/form';
import { DecimalField, DigitField } from '@/ui/numberField';
import { RadioLine } from '@/ui/tickBox';
import { useBusinessToday } from '@/ui/useDay';
import { badPct } from '@/workspaces/crm/dealLines';
import { badDueDays, badTerm, type SubsHead } from '../terms';

type Props = {
  head: SubsHead;
  set: (change: Partial<SubsHead>) => void;
  /** It is no draft any more: its first day stays, and its last one can be chosen. */
  started: boolean;
};

/** The terms of a contract. */
export function HeadForm({ head, set, started }: Props) {
  const { t } = useTranslation();
  const today = useBusinessToday();
  const [wrongTerm, wrongDiscount] = [badTerm(head.term_months), badPct(head.discount_pct)];
  return (
    <>
      <DateField
        label={t('mobile.subs4.start')}
        value={head.start_date || today}
        onChange={(start_date) => set({ start_date })}
        disabled={started}
      />
      <Across>
        <DigitField
          label={t('mobile.subs4.term')}
          value={head.term_months}
          onChange={(term_months) => set({ term_months })}
          fault={wrongTerm ? t('mobile.subs4.bad_term') : null}
          maxLength={3}
        />
        <DecimalField
          label={t('mobile.subs4.discount')}
          value={head.discount_pct}
          onChange={(discount_pct) => set({ discount_pct })}
          fault={wrongDiscount ? t('mobile.subs4.bad_pct') : null}
          maxLength={6}
        />
      </Across>
      {wrongTerm && <ErrorLine text={t('mobile.subs4.bad_term')} />}
      {wrongDiscount && <ErrorLine text={t('mobile.subs4.bad_pct')} />}
      {started && (
        <DateField
          label={t('mobile.subs4.end')}
          value={head.end_date}
          onChange={(end_date) => set({ end_date })}
          clearable
        />
      )}
      <DigitField
        label={t('mobile.subs4.due_days')}
        value={head.due_days}
        onChange={(due_days) => set({ due_days })}
        placeholder={t('mobile.subs4.due_days_ph')}
        fault={badDueDays(head.due_days) ? t('mobile.subs4.bad_due_days') : null}
        maxLength={3}
      />
      <ToggleRow
        title={t('mobile.subs4.auto_renew')}
        value={head.auto_renew}
        onChange={(auto_renew) => set({ auto_renew })}
      />
      <View accessibilityRole="radiogroup">
        <RadioLine
          label={t('mobile.subs4.in_advance')}
          on={head.bill_in_advance}
          onPress={() => set({ bill_in_advance: true })}
        />
        <RadioLine
          label={t('mobile.subs4.after')}
          on={!head.bill_in_advance}
          onPress={() => set({ bill_in_advance: false })}
        />
      </View>
      <Field
        label={t('mobile.subs4.note')}
        value={head.note}
        onChangeText={(note) => set({ note })}
        maxLength={4000}
        multiline
      />
    </>
  );
}
