import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { QtyField } from '@/ui/numberField';
import { TypedDateField } from '@/ui/typedDateField';
import { ChoiceField } from '../choiceField';
import { NCR_DECISIONS, NCR_STATUSES, type Ncr } from '../ncrs';
import { OrderField } from '../orderField';
import { ProductField } from '../productField';
import type { NcrForm } from './ncrForm';

type Props = { form: NcrForm; set: (change: Partial<NcrForm>) => void; ncr: Ncr | null };

export function NcrFields({ form, set, ncr }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <FormSection icon="alert-octagon-outline" title={t('mobile.mfg2.qual.ncr_problem')}>
        <Field
          required
          label={t('mobile.mfg2.qual.ncr_title')}
          placeholder={t('mobile.mfg2.qual.ncr_title_ph')}
          value={form.title}
          onChangeText={(title) => set({ title })}
        />
        <ProductField
          title={t('mobile.mfg2.qual.product')}
          none="—"
          value={form.product_id}
          own={form.product_id === ncr?.product_id ? ncr?.product_name : null}
          onChange={(product_id) => set({ product_id })}
        />
        <OrderField title={t('mobile.mfg2.qual.order')} value={form.order} onChange={(order) => set({ order })} />
        <ChoiceField
          from="suppliers"
          title={t('mobile.mfg2.qual.supplier')}
          none="—"
          value={form.supplier_id}
          onChange={(supplier_id) => set({ supplier_id })}
        />
        <Field
          label={t('mobile.mfg2.qual.lot')}
          selectTextOnFocus
          autoCapitalize="characters"
          autoCorrect={false}
          value={form.lot_no}
          onChangeText={(lot_no) => set({ lot_no })}
        />
        <QtyField
          label={t('mobile.mfg2.qual.qty_affected')}
          value={form.qty_affected}
          onChange={(qty_affected) => set({ qty_affected })}
        />
        <Chips label={t('mobile.mfg2.qual.decision')}>
          <ChoiceChips
            options={NCR_DECISIONS}
            selected={form.decision}
            onSelect={(decision) => set({ decision: decision === form.decision ? null : decision })}
            labelOf={(decision) => t(`mobile.mfg2.qual.ncr_decision.${decision}`)}
          />
        </Chips>
        <Field
          multiline
          label={t('mobile.mfg2.qual.cause')}
          placeholder={t('mobile.mfg2.qual.cause_ph')}
          value={form.cause}
          onChangeText={(cause) => set({ cause })}
        />
      </FormSection>
      <FormSection icon="clipboard-text-clock-outline" title={t('mobile.mfg2.qual.capa')}>
        <Field
          multiline
          label={t('mobile.mfg2.qual.capa_action')}
          placeholder={t('mobile.mfg2.qual.capa_action_ph')}
          value={form.capa_action}
          onChangeText={(capa_action) => set({ capa_action })}
        />
        <Field
          label={t('mobile.mfg2.qual.capa_owner')}
          value={form.capa_owner}
          onChangeText={(capa_owner) => set({ capa_owner })}
        />
        <TypedDateField
          label={t('mobile.mfg2.qual.capa_due')}
          value={form.capa_due}
          onChange={(capa_due) => set({ capa_due })}
          invalidText={t('mobile.mfg2.bad_date')}
        />
        <Chips label={t('mobile.mfg2.qual.status')}>
          <ChoiceChips
            options={NCR_STATUSES}
            selected={form.status}
            onSelect={(status) => set({ status })}
            labelOf={(status) => t(`mobile.mfg2.qual.ncr_status.${status}`)}
          />
        </Chips>
      </FormSection>
    </>
  );
}

const Chips = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={{ gap: 6 }}>
    <FieldLabel>{label}</FieldLabel>
    {children}
  </View>
);
