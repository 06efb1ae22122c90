import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { DecimalField, DigitField } from '@/ui/numberField';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { isBadBudget } from '@/workspaces/crm/campaign/form';
import { CYCLES, PLAN_KINDS, savePlan } from '@/workspaces/crm/meta';
import { NEW_PLAN, planBody, planFault, planForm } from '@/workspaces/crm/offer/planForm';
import { RowForm } from '@/workspaces/crm/rowForm';
import { dealsMeta } from '@/workspaces/crm/setup';

/** A price plan. One that is no longer sold stays in the deals that have it. */
export default function CrmPlanItem() {
  const { t } = useTranslation();
  const { id } = useParams();
  const [name] = useState(() => dealsMeta.last()?.plans.find((plan) => plan.id === id)?.name);
  useHeader({ title: id ? (name ?? t('crm.deal.plans.title')) : t('crm.deal.plans.add') });
  return (
    <RowForm
      key={id}
      id={id}
      from={dealsMeta}
      rowsOf={({ plans }) => plans}
      home={'/crm/plans'}
      toForm={planForm}
      start={NEW_PLAN}
      check={planFault}
      save={(form) => savePlan(id, planBody(form))}
      saveLabel={t(id ? 'crm.save' : 'crm.set.add')}
    >
      {(form, set) => (
        <>
          <FormSection icon="package-variant-closed" title={t('crm.deal.plans.title')}>
            <Field
              required
              label={t('crm.deal.l_name')}
              value={form.name}
              onChangeText={(name) => set({ name })}
              maxLength={160}
            />
            <Field
              label={t('crm.deal.plans.code')}
              value={form.code}
              onChangeText={(code) => set({ code })}
              autoCapitalize="characters"
              maxLength={40}
            />
            <Field
              label={t('crm.f.product')}
              value={form.product}
              onChangeText={(product) => set({ product })}
              maxLength={120}
            />
            <ChoiceChips
              label={t('crm.deal.l_kind')}
              options={PLAN_KINDS}
              selected={form.kind}
              onSelect={(kind) => set({ kind })}
              labelOf={(kind) => codeText('crm.deal.kind.', kind)}
            />
            <ChoiceChips
              label={t('crm.deal.l_cycle')}
              options={CYCLES}
              selected={form.cycle}
              onSelect={(cycle) => set({ cycle })}
              labelOf={(cycle) => codeText('crm.deal.cycle.', cycle)}
            />
          </FormSection>
          <FormSection icon="cash" title={t('crm.deal.l_price')}>
            <DecimalField
              label={t('crm.deal.l_price')}
              value={form.price}
              onChange={(price) => set({ price })}
              isBad={isBadBudget}
              placeholder="0"
              maxLength={14}
            />
            <DecimalField
              label={t('crm.deal.plans.per_user')}
              value={form.per_user_price}
              onChange={(per_user_price) => set({ per_user_price })}
              isBad={isBadBudget}
              maxLength={14}
            />
            <DigitField
              label={t('crm.deal.plans.included')}
              value={form.included_users}
              onChange={(included_users) => set({ included_users })}
              maxLength={6}
            />
            <Field
              label={t('crm.deal.l_unit')}
              value={form.unit}
              onChangeText={(unit) => set({ unit })}
              maxLength={30}
            />
          </FormSection>
          <FormSection>
            <Field
              label={t('crm.deal.plans.desc')}
              value={form.description}
              onChangeText={(description) => set({ description })}
              maxLength={4000}
              multiline
            />
            <ToggleRow
              title={t('crm.deal.plans.active')}
              value={form.is_active}
              onChange={(is_active) => set({ is_active })}
            />
          </FormSection>
        </>
      )}
    </RowForm>
  );
}
