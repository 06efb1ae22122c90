import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { withOwn } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { TypedDateField } from '@/ui/typedDateField';
import { useFresh } from '@/ui/useFresh';
import { ChoiceField } from '../choiceField';
import { fetchEquipment } from '../equipment';
import { mfgErr } from '../errors';
import { MAINTENANCE_KINDS, type MaintenanceRequest } from '../maintenance';
import { ProductQtyLines } from '../productField';
import type { RequestForm } from './requestForm';

type Props = {
  form: RequestForm;
  set: (change: Partial<RequestForm>) => void;
  request: MaintenanceRequest | null;
  readOnly: boolean;
};

export function RequestFields({ form, set, request, readOnly }: Props) {
  const { t } = useTranslation();
  const machines = useFresh(() => fetchEquipment(), { focus: false, errorText: mfgErr });
  const { equipment_id, work_center_id, parts } = form;
  const time = (name: 'planned_start' | 'planned_end') => (
    <TypedDateField
      withTime
      label={t(`mobile.mfg2.qual.maint.${name}`)}
      value={form[name]}
      onChange={(instant) => set({ [name]: instant })}
      invalidText={t('mobile.mfg2.w3.bad_datetime')}
    />
  );
  return (
    <>
      <FormSection icon="wrench-outline" title={t('mobile.mfg2.qual.maint.job')}>
        <ListField
          list={machines}
          captioned
          icon="cog-outline"
          title={t('mobile.mfg2.qual.maint.equipment')}
          placeholder="—"
          options={[
            { id: null, label: '—' },
            ...withOwn(
              (machines.data ?? [])
                .filter(({ active }) => active)
                .map(({ id, code, name }) => ({ id, label: joined(code, name) })),
              equipment_id,
              equipment_id === request?.equipment_id ? request?.equipment_name : null,
            ),
          ]}
          selectedId={equipment_id}
          onSelect={(id) => {
            const center = machines.data?.find((one) => one.id === id)?.work_center_id;
            set({ equipment_id: id, work_center_id: center ?? work_center_id });
          }}
        />
        <ChoiceField
          from="work_centers"
          title={t('mobile.mfg2.qual.maint.work_center')}
          none="—"
          value={work_center_id}
          own={work_center_id === request?.work_center_id ? request?.work_center_name : null}
          onChange={(id) => set({ work_center_id: id })}
        />
        <ChoiceChips
          label={t('mobile.mfg2.qual.maint.kind_label')}
          options={MAINTENANCE_KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`mobile.mfg2.qual.maint.kind.${kind}`)}
        />
        <Field
          required
          label={t('mobile.mfg2.qual.maint.job')}
          placeholder={t('mobile.mfg2.qual.maint.job_ph')}
          value={form.title}
          onChangeText={(title) => set({ title })}
        />
        <Field
          multiline
          label={t('mobile.mfg2.qual.maint.description')}
          value={form.description}
          onChangeText={(description) => set({ description })}
        />
        {time('planned_start')}
        {time('planned_end')}
        <Field
          label={t('mobile.mfg2.qual.maint.assigned_to')}
          value={form.assigned_to}
          onChangeText={(assigned_to) => set({ assigned_to })}
        />
        <Text style={kit.muted}>{t('mobile.mfg2.qual.maint.calendar_hint')}</Text>
      </FormSection>
      <FormSection icon="package-variant" title={t('mobile.mfg2.qual.maint.parts')}>
        <ChoiceField
          from="places"
          title={t('mobile.mfg2.qual.maint.parts_location')}
          none="—"
          value={form.parts_location_id}
          onChange={(parts_location_id) => set({ parts_location_id })}
        />
        {readOnly && parts.length === 0 && <Text style={kit.muted}>{t('mobile.mfg2.qual.maint.no_parts')}</Text>}
        <ProductQtyLines
          lines={parts}
          onChange={(lines) => set({ parts: lines })}
          readOnly={readOnly}
          productLabel={t('mobile.mfg2.qual.product')}
          qtyLabel={t('mobile.mfg2.qual.qty')}
          addLabel={t('mobile.mfg2.qual.maint.add_part')}
        />
        <Text style={kit.muted}>{t('mobile.mfg2.qual.maint.info_parts_text')}</Text>
      </FormSection>
    </>
  );
}
