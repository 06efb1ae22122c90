import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { RecordForm } from '@/ui/listRecordForm';
import { DigitField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { AddSpec, SpecFields } from '@/workspaces/manufacturing/kit';
import { ProductChoice, ProductField } from '@/workspaces/manufacturing/productField';
import { type PointForm, START, toBody, toForm } from '@/workspaces/manufacturing/quality/pointForm';
import { emptySpec, isBadSpec, specBody } from '@/workspaces/manufacturing/quality/specs';
import { fetchQualityPoints, POINT_TYPES, saveQualityPoint } from '@/workspaces/manufacturing/qualityPoints';

const FREQUENCIES = ['every_lot', 'sample'] as const;

/** What is checked, where and how often. */
export default function QualityPointScreen() {
  const { t } = useTranslation();
  const params = useParams<{ id?: string }>();
  const id = params.id === 'new' ? undefined : params.id;
  return (
    <ProductChoice>
      <RecordForm
        key={id}
        id={id}
        home="/manufacturing/quality"
        list={() => fetchQualityPoints()}
        toForm={toForm}
        start={START}
        rows={{ specs: specBody }}
        errorText={mfgErr}
        check={({ name, specs }) => {
          if (!name.trim()) return t('mobile.mfg2.qual.err_name');
          return specs.some((spec) => spec.name.trim() && isBadSpec(spec)) ? t('mobile.crm2.bad_number') : null;
        }}
        save={(form) => saveQualityPoint(id, toBody(form))}
        saveLabel={t('common.save')}
      >
        {(form, set) => <Fields isNew={!id} form={form} set={set} />}
      </RecordForm>
    </ProductChoice>
  );
}

type Props = { isNew: boolean; form: PointForm; set: (change: Partial<PointForm>) => void };

function Fields({ isNew, form, set }: Props) {
  const { t } = useTranslation();
  useHeader({ title: isNew ? t('mobile.mfg2.qual.new_point_title') : form.name || t('mobile.mfg2.qual.point') });
  const { specs } = form;
  return (
    <>
      <FormSection icon="clipboard-check-outline" title={t('mobile.mfg2.qual.point')}>
        <Field
          required
          label={t('mobile.mfg2.qual.point_name')}
          placeholder={t('mobile.mfg2.qual.point_name_ph')}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <ChoiceChips
          label={t('mobile.mfg2.qual.type')}
          options={POINT_TYPES}
          selected={form.point_type}
          onSelect={(point_type) => set({ point_type })}
          labelOf={(type) => t(`mobile.mfg2.qual.ptype.${type}`)}
        />
        <ProductField
          title={t('mobile.mfg2.qual.product')}
          none={t('mobile.mfg2.qual.all_products')}
          value={form.product_id}
          own={form.product_name}
          onChange={(product_id) => set({ product_id })}
        />
        <Field
          label={t('mobile.mfg2.qual.operation_name')}
          placeholder={t(
            form.point_type === 'incoming' ? 'mobile.mfg2.qual.where_receipt' : 'mobile.mfg2.qual.operation_ph',
          )}
          value={form.operation_name}
          onChangeText={(operation_name) => set({ operation_name })}
        />
        <ChoiceChips
          label={t('mobile.mfg2.qual.frequency')}
          options={FREQUENCIES}
          selected={form.frequency}
          onSelect={(frequency) => set({ frequency })}
          labelOf={(frequency) => t(`mobile.mfg2.qual.freq.${frequency}`)}
        />
        {form.frequency === 'sample' && (
          <DigitField
            label={t('mobile.mfg2.qual.sample_n')}
            selectTextOnFocus
            most={6}
            value={form.sample_n}
            onChange={(sample_n) => set({ sample_n })}
          />
        )}
        <Field
          multiline
          label={t('mobile.mfg2.qual.instructions')}
          value={form.instructions}
          onChangeText={(instructions) => set({ instructions })}
        />
        <ToggleRow title={t('mobile.mfg2.qual.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
      <FormSection icon="ruler" title={t('mobile.mfg2.qual.specs')}>
        {specs.map((spec, i) => (
          <View key={spec.key} style={[{ gap: 8, paddingTop: 8 }, i > 0 && kit.divided]}>
            <SpecFields
              spec={spec}
              set={(change) => set({ specs: specs.map((one) => (one.key === spec.key ? { ...one, ...change } : one)) })}
              onRemove={() => set({ specs: specs.filter(({ key }) => key !== spec.key) })}
            />
          </View>
        ))}
        <AddSpec onPress={() => set({ specs: [...specs, emptySpec()] })} />
      </FormSection>
    </>
  );
}
