import { useTranslation } from 'react-i18next';
import { type ExpenseCategory, fetchAllExpenseCategories, saveExpenseCategory } from '@/core/company/expenseCategories';
import { fetchExpenseAccounts } from '@/core/company/ledgerAccounts';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { RecordForm } from '@/ui/listRecordForm';
import { SelectField } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';
import { accountOptions } from '@/workspaces/finance/options';

export function ExpenseCategoryForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const { data: accounts } = useFresh(fetchExpenseAccounts, { focus: false });
  const usual = t('mobile.expense_cat.account_default');
  return (
    <RecordForm
      home="/manage/admin/expense-categories"
      id={id}
      list={fetchAllExpenseCategories}
      toForm={({ name, active, account_id }: ExpenseCategory) => ({ name, active, account_id })}
      start={{ name: '', active: true, account_id: null as string | null }}
      check={({ name }) => (name.trim() ? null : t('mobile.expense_cat.required_name'))}
      save={(form) => saveExpenseCategory(id, { ...form, name: form.name.trim() })}
      saveLabel={t('mobile.expense_cat.save')}
    >
      {(form, set) => (
        <>
          <FormSection
            icon="shape-outline"
            title={t('mobile.expense_cat.section')}
            subtitle={t('mobile.expense_cat.section_sub')}
          >
            <Field
              required
              label={t('mobile.expense_cat.name')}
              placeholder={t('mobile.expense_cat.name_ph')}
              maxLength={120}
              value={form.name}
              onChangeText={(name) => set({ name })}
            />
            {accounts && (
              <SelectField
                captioned
                title={t('mobile.expense_cat.account')}
                icon="book-open-variant"
                placeholder={usual}
                options={[{ id: null, label: usual }, ...accountOptions(accounts)]}
                selectedId={form.account_id}
                onSelect={(account_id) => set({ account_id })}
              />
            )}
          </FormSection>
          <FormSection icon="cog-outline" title={t('mobile.mgmt.settings')}>
            <ToggleRow
              title={t('mobile.expense_cat.active')}
              subtitle={t('mobile.expense_cat.active_sub')}
              value={form.active}
              onChange={(active) => set({ active })}
            />
          </FormSection>
        </>
      )}
    </RecordForm>
  );
}
