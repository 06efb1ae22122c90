import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { fetchAllExpenseCategories } from '@/core/company/expenseCategories';
import { fetchExpenseAccounts } from '@/core/company/ledgerAccounts';
import { DayField } from '@/ui/dayField';
import { DocDateField } from '@/ui/docDate';
import { Field, FormSection } from '@/ui/form';
import { ListField, orNone } from '@/ui/listField';
import { withOwn } from '@/ui/picker';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { accountOptions } from '../options';
import { SupplierField } from '../supplierField';
import type { SupplierInvoice } from '../supplierInvoices';
import type { InvoiceForm } from './form';

const ONCE = { focus: false };
const fetchCategories = orNone(fetchAllExpenseCategories);
const fetchAccounts = orNone(fetchExpenseAccounts);

type Props = {
  form: InvoiceForm;
  set: (change: Partial<InvoiceForm>) => void;
  /** What is being changed. */
  doc: SupplierInvoice | null;
  /** An order's invoice is its supplier's. */
  ofOrder: boolean;
};

/** Whose invoice it is, of which day, and where it is booked. */
export function DocFields({ form, set, doc, ofOrder }: Props) {
  const { t } = useTranslation();
  const today = useBusinessToday();
  const [categories, accounts] = [useFresh(fetchCategories, ONCE), useFresh(fetchAccounts, ONCE)];
  const offered = (categories.data ?? []).filter(({ id, active }) => active || id === form.category);
  return (
    <FormSection icon="file-document-outline" title={t('mobile.fin2.si.one')}>
      {ofOrder ? (
        <Field label={t('mobile.fin2.si.supplier')} required value={form.supplier?.name || '—'} editable={false} />
      ) : (
        <SupplierField
          title={t('mobile.fin2.si.supplier')}
          required
          placeholder={t('mobile.fin2.si.pick')}
          value={form.supplier}
          onChange={(supplier) => set({ supplier })}
        />
      )}
      <Field
        label={t('mobile.fin2.si.invoice_no')}
        value={form.no}
        onChangeText={(no) => set({ no })}
        maxLength={60}
        autoCorrect={false}
      />
      <View style={styles.days}>
        <View style={styles.day}>
          <DocDateField
            doc="supplier_invoice"
            label={t('mobile.fin2.si.invoice_date')}
            value={form.date}
            onChange={(date) => set({ date })}
          />
        </View>
        <View style={styles.day}>
          <DayField
            sheet
            label={t('mobile.fin2.si.due_date')}
            value={form.due}
            after="1999-12-31"
            until="2099-12-31"
            opens={form.date || today}
            onChange={(due) => set({ due })}
          />
        </View>
      </View>
      <Field
        label={t('mobile.fin2.si.eqaime')}
        value={form.eqaime}
        onChangeText={(eqaime) => set({ eqaime })}
        maxLength={60}
        autoCapitalize="characters"
        autoCorrect={false}
      />
      <ListField
        list={categories}
        title={t('mobile.fin2.si.category')}
        captioned
        options={withOwn(
          [{ id: null, label: '—' }, ...offered.map(({ id, name }) => ({ id, label: name }))],
          doc?.category_id,
          doc?.category_name,
        )}
        selectedId={form.category}
        onSelect={(category) => set({ category })}
      />
      <ListField
        list={accounts}
        title={t('mobile.fin2.si.account')}
        captioned
        options={withOwn(
          [{ id: null, label: t('mobile.fin2.si.from_category') }, ...accountOptions(accounts.data)],
          doc?.account_id,
          accounts.data ? null : '…',
        )}
        selectedId={form.account}
        onSelect={(account) => set({ account })}
      />
      <Field label={t('mobile.fin2.si.memo')} value={form.memo} onChangeText={(memo) => set({ memo })} multiline />
    </FormSection>
  );
}

const styles = StyleSheet.create({
  days: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 }, // what is said below one of them moves neither
  day: { flexGrow: 1, flexBasis: 132 }, // a day's room: narrower phones show them one below the other
});
