/*
 * Edits a salary component, or creates one when the route has no id. An existing component is
 * picked from the fetched list and turned into form values by componentForm; on saving,
 * componentBody turns the values back into a request, and success closes the screen. The chosen
 * kind and method decide which fields are drawn, but all values live in one form object.
 */
import { useTranslation } from 'react-i18next';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { useStaffRights } from '@/workspaces/hr/employee/rights';
import { hrErr } from '@/workspaces/hr/errors';
import { CodeField } from '@/workspaces/hr/org/fields';
import { componentBody, componentForm, isUnreadable, NEW_COMPONENT } from '@/workspaces/hr/org/forms';
import { fetchSalaryComponents, saveSalaryComponent } from '@/workspaces/hr/organisation';

export default function ComponentScreen() {
  const { id } = useParams();
  // The key remounts the form when the id changes, so values typed for one component can't end up
  // in another. Without an id the key is undefined and the form starts as a new component.
  return <ComponentForm key={id} id={id} />;
}

/** What is added to a salary or taken off it. */
function ComponentForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  // This right governs the save button alone. Without it the fields are still drawn and filled,
  // but nothing can be saved.
  const { pays } = useStaffRights();
  const close = useClose('/manage/hr/org');
  // With an id, the whole list is fetched and fromList looks up the entry in it. Without one, the
  // loader is null and the form starts from NEW_COMPONENT.
  const record = useForm(id ? () => fromList(fetchSalaryComponents(), id) : null, componentForm, NEW_COMPONENT, {
    errorText: hrErr,
  });
  const { form, set } = record;
  // The title follows the name as it is typed. The || matters here: an emptied name is a string
  // and not null, so ?? would leave the header blank instead of falling back to the general
  // heading.
  useHeader({ title: id ? form.name || t('mobile.hr2.w.salary_components') : t('mobile.hr2.w.new_component') });
  // The numbers have to be checked before componentBody runs, because the fields hold free text. A
  // refused form sends nothing and the screen stays open; close is handed to act to run after a
  // successful save.
  const save = () =>
    isUnreadable(form)
      ? record.refuse(t('mobile.crm2.bad_number'))
      : record.act('save', () => saveSalaryComponent(id, componentBody(form)), close);
  // Percent and amount are separate form fields, so changing the method hides one without clearing
  // it: type 5 as a percentage, switch to a fixed amount and back, and the 5 is still there. The
  // same holds for the three treatment switches, which are drawn for earnings only and keep their
  // values while the kind is a deduction. What is sent of the hidden values is up to
  // componentBody.
  return (
    <FormScreen
      record={record}
      saveLabel={t('common.save')}
      disabled={!pays || !form.code.trim() || !form.name.trim()}
      onSave={save}
    >
      <FormSection
        icon="cash-plus"
        title={t('mobile.hr2.w.salary_components')}
        subtitle={t('mobile.hr2.w.components_hint')}
      >
        <CodeField value={form.code} onChange={(code) => set({ code })} />
        <Field required label={t('mobile.hr2.w.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <ChoiceChips
          label={t('mobile.hr2.w.kind')}
          options={['EARNING', 'DEDUCTION'] as const}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`mobile.hr2.w.kinds.${kind}`)}
        />
        <ChoiceChips
          label={t('mobile.hr2.w.method')}
          options={['FIXED_AMOUNT', 'PERCENT_OF_BASE'] as const}
          selected={form.method}
          onSelect={(method) => set({ method })}
          labelOf={(method) => t(`mobile.hr2.w.methods.${method}`)}
        />
        {form.method === 'PERCENT_OF_BASE' ? (
          <DecimalField
            comma="first"
            label={t('mobile.hr2.w.default_percent')}
            value={form.percent}
            onChange={(percent) => set({ percent })}
          />
        ) : (
          <MoneyField
            comma="first"
            label={t('mobile.hr2.w.default_amount')}
            value={form.amount}
            onChange={(amount) => set({ amount })}
          />
        )}
        <ToggleRow title={t('mobile.hr2.w.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
      {form.kind === 'EARNING' && (
        <FormSection icon="scale-balance" title={t('mobile.hr2.w.treatment')}>
          <ToggleRow
            title={t('mobile.hr2.w.exempt_tax')}
            value={form.exempt_income_tax}
            onChange={(exempt_income_tax) => set({ exempt_income_tax })}
          />
          <ToggleRow
            title={t('mobile.hr2.w.exempt_contrib')}
            value={form.exempt_contributions}
            onChange={(exempt_contributions) => set({ exempt_contributions })}
          />
          <ToggleRow
            title={t('mobile.hr2.w.alimony_base')}
            value={form.alimony_eligible}
            onChange={(alimony_eligible) => set({ alimony_eligible })}
          />
        </FormSection>
      )}
    </FormScreen>
  );
}
