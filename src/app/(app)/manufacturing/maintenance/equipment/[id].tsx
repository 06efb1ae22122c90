import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { DecimalField, DigitField } from '@/ui/numberField';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { ChoiceField } from '@/workspaces/manufacturing/choiceField';
import { type Equipment, fetchEquipment, saveEquipment } from '@/workspaces/manufacturing/equipment';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { faultOf, START, toBody, toForm } from '@/workspaces/manufacturing/service/machineForm';
import { hours, hoursOrNone } from '@/workspaces/manufacturing/service/texts';

export default function EquipmentScreen() {
  const { id } = useParams<{ id?: string }>();
  return <Machine key={id} id={id === 'new' ? undefined : id} />;
}

/** A machine: where it stands, and how often it is serviced. */
function Machine({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manufacturing/maintenance');
  const record = useForm(id ? () => fromList(fetchEquipment(), id) : null, toForm, START, { errorText: mfgErr });
  const { data, form, set } = record;
  useHeader({
    title: id ? (data?.name ?? t('mobile.mfg2.qual.maint.equipment')) : t('mobile.mfg2.qual.maint.new_equipment_title'),
  });
  const save = () => {
    const fault = faultOf(form);
    if (fault) return record.refuse(t(fault));
    return record.act('save', () => saveEquipment(id, toBody(form)), close);
  };
  return (
    <FormScreen record={record} saveLabel={t('common.save')} onSave={save}>
      {data && <Figures machine={data} />}
      <FormSection icon="cog-outline" title={t('mobile.mfg2.qual.maint.equipment')}>
        <Field
          required
          label={t('mobile.mfg2.qual.maint.code')}
          autoCapitalize="characters"
          autoCorrect={false}
          value={form.code}
          onChangeText={(code) => set({ code })}
        />
        <Field
          required
          label={t('mobile.mfg2.qual.maint.name')}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <ChoiceField
          from="work_centers"
          title={t('mobile.mfg2.qual.maint.work_center')}
          none="—"
          value={form.work_center_id}
          own={form.work_center_id === data?.work_center_id ? data?.work_center_name : null}
          onChange={(work_center_id) => set({ work_center_id })}
        />
        <DecimalField
          label={t('mobile.mfg2.qual.maint.hours_offset')}
          value={form.running_hours_offset}
          onChange={(running_hours_offset) => set({ running_hours_offset })}
        />
        <DecimalField
          label={t('mobile.mfg2.qual.maint.pm_hours')}
          value={form.pm_interval_hours}
          onChange={(pm_interval_hours) => set({ pm_interval_hours })}
        />
        <DigitField
          label={t('mobile.mfg2.qual.maint.pm_days')}
          most={5}
          value={form.pm_interval_days}
          onChange={(pm_interval_days) => set({ pm_interval_days })}
        />
        <Text style={kit.muted}>{t('mobile.mfg2.qual.maint.pm_hint')}</Text>
        <Field
          multiline
          label={t('mobile.mfg2.qual.maint.notes')}
          value={form.notes}
          onChangeText={(notes) => set({ notes })}
        />
        <ToggleRow title={t('mobile.mfg2.qual.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
    </FormScreen>
  );
}

/** How it has run so far. */
function Figures({ machine }: { machine: Equipment }) {
  const { t } = useTranslation();
  return (
    <FormSection icon="chart-line" title={machine.name}>
      <Pair label={t('mobile.mfg2.qual.maint.running_hours')} value={hours(machine.running_hours)} />
      <Pair label={t('mobile.mfg2.qual.maint.since_service')} value={hours(machine.hours_since_service)} />
      <Pair label="MTBF" sub={t('mobile.mfg2.qual.maint.mtbf')} value={hoursOrNone(machine.mtbf_hours)} />
      <Pair label="MTTR" sub={t('mobile.mfg2.qual.maint.mttr')} value={hoursOrNone(machine.mttr_hours)} />
      <Pair label={t('mobile.mfg2.qual.maint.last_service')} value={fmtDateTime(machine.last_service_at)} />
    </FormSection>
  );
}
