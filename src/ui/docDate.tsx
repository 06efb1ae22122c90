import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from './dateField';
import { colors, fonts } from './theme';
import { useBusinessToday } from './useDay';

/** The kinds of documents that can carry a date before today. */
export type DocKind =
  | 'customer_payment'
  | 'supplier_payment'
  | 'supplier_refund'
  | 'supplier_invoice'
  | 'purchase_receipt'
  | 'purchase_return'
  | 'sales_order'
  | 'sale_return'
  | 'cash_entry'
  | 'journal_entry'
  | 'stock_adjustment'
  | 'stock_count'
  | 'stock_transfer'
  | 'stock_writeoff'
  | 'salary_payment'
  | 'salary_advance';

const useCanBackdate = (kind: DocKind): boolean =>
  useAuthStore((session) => hasPerm(session.claims, `backdate.${kind}`));

type DocDateFieldProps = {
  doc: DocKind;
  /** Empty until somebody touches it. An empty one is sent as `businessToday()`: a form may stay open over midnight. */
  value: string;
  onChange: (day: string) => void;
  label?: string;
  disabled?: boolean;
};

/** The date of a document: never after the business day, and before it only for those who may. */
export function DocDateField({ doc, value, onChange, label, disabled }: DocDateFieldProps) {
  const { t } = useTranslation();
  const mayBackdate = useCanBackdate(doc);
  const today = useBusinessToday();
  const day = value || today;
  return (
    <View style={s.field}>
      <DateField
        sheet
        label={label ?? t('bd.doc_date')}
        value={day}
        onChange={(picked) => onChange(picked && picked <= today ? picked : today)}
        max={today}
        required
        disabled={disabled || !mayBackdate}
      />
      {!disabled && !mayBackdate && <Text style={s.hint}>{t('bd.no_perm_hint')}</Text>}
      {!disabled && mayBackdate && day < today && <Text style={[s.hint, s.warning]}>{t('bd.backdated_hint')}</Text>}
    </View>
  );
}

const s = StyleSheet.create({
  field: { gap: 4 },
  hint: { ...fonts.body, fontSize: 12.5, color: colors.textMuted },
  warning: { color: colors.warning },
});
