import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DigitField } from '@/ui/numberField';
import { PageScroll } from '@/ui/pageScroll';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { errText } from '../errors';
import { Pick } from '../product/fields';
import {
  CONNECTION_TYPES,
  deleteScale,
  loadScaleForm,
  type Scale,
  SYNC_SCHEDULES,
  saveScale,
  scheduleText,
} from '../scales';
import { newScale, placeOf, scaleBody, scaleDraft, scaleFault } from './drafts';
import { PlaceField } from './placeField';
import { ScaleActions, ScaleCard } from './scaleCard';

const whyNot = errText('sc.err');

/** A new scale, or the one with this id. */
export function ScaleForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/inventory/scales/list');
  const manages = useAuthStore((session) => hasPerm(session.claims, 'scale.manage'));
  const record = useForm(
    () => loadScaleForm(id),
    ({ scale }) => (scale ? scaleDraft(scale) : newScale),
    newScale,
    { errorText: whyNot, terms: ({ scale }) => (scale ? scaleDraft(scale) : undefined) },
  );
  const { set, refuse } = record;
  const { scale = null, places = [], groups = [] } = record.data ?? {};
  const form = { ...record.form, location_id: placeOf(record.form.location_id, !id, places) };
  const actions = scale && <ScaleActions scale={scale} onExported={() => record.reload()} />;
  if (scale && !manages) {
    return (
      <PageScroll error={record.error} refreshing={record.refreshing} onRefresh={() => record.reload(true)}>
        <ScaleCard scale={scale} places={places} groups={groups} />
        {actions}
      </PageScroll>
    );
  }

  const save = () => {
    const fault = scaleFault(form);
    if (fault) return refuse(t(`mobile.inv2.sc.err.${fault}`));
    return record.act('save', () => saveScale(id, scaleBody(form)), close);
  };
  const remove = async ({ id, name }: Scale) => {
    const sure = await ask({
      title: t('mobile.inv2.sc.delete_title'),
      message: t('mobile.inv2.sc.delete_confirm', { name }),
      yes: t('common.delete'),
      danger: true,
    });
    if (sure) await record.act('delete', () => deleteScale(id), close);
  };
  const type = form.connection_type;
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={save}
      record={record}
      onDelete={scale ? () => remove(scale) : undefined}
      deleteLabel={t('common.delete')}
    >
      {actions}
      <FormSection icon="scale" title={t('mobile.inv2.sc.section_main')}>
        <Field
          label={t('mobile.inv2.sc.name')}
          required
          maxLength={100}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <PlaceField places={places} value={form.location_id} onChange={(location_id) => set({ location_id })} />
        <Field
          label={t('mobile.inv2.sc.brand')}
          maxLength={40}
          value={form.brand}
          onChangeText={(brand) => set({ brand })}
        />
        <Field
          label={t('mobile.inv2.sc.model')}
          maxLength={40}
          value={form.model}
          onChangeText={(model) => set({ model })}
        />
      </FormSection>
      <FormSection icon="lan-connect" title={t('mobile.inv2.sc.connection')}>
        <ChoiceChips
          options={CONNECTION_TYPES}
          selected={type}
          onSelect={(connection_type) => set({ connection_type })}
        />
        {type === 'LAN' && (
          <>
            <Field
              label={t('mobile.inv2.sc.ip_address')}
              required
              maxLength={45}
              placeholder="192.168.1.50"
              keyboardType="phone-pad"
              autoCapitalize="none"
              autoCorrect={false}
              value={form.ip_address}
              onChangeText={(ip_address) => set({ ip_address })}
            />
            <DigitField
              label={t('mobile.inv2.sc.port')}
              required
              placeholder="4001"
              value={form.port}
              onChange={(port) => set({ port })}
            />
          </>
        )}
        {type === 'RS232' && (
          <>
            <Field
              label={t('mobile.inv2.sc.com_port')}
              required
              maxLength={20}
              placeholder="COM3"
              autoCapitalize="characters"
              autoCorrect={false}
              value={form.com_port}
              onChangeText={(com_port) => set({ com_port })}
            />
            <DigitField
              label={t('mobile.inv2.sc.baud_rate')}
              required
              placeholder="9600"
              value={form.baud_rate}
              onChange={(baud_rate) => set({ baud_rate })}
            />
          </>
        )}
      </FormSection>
      <FormSection icon="sync" title={t('mobile.inv2.sc.section_sync')}>
        <Pick
          label={t('mobile.inv2.sc.group')}
          icon="folder-multiple-outline"
          options={[
            { id: null, label: t('mobile.inv2.sc.no_group') },
            ...groups.map((group) => ({ id: group.id, label: group.name })),
          ]}
          value={form.scale_group_id}
          onChange={(scale_group_id) => set({ scale_group_id })}
        />
        <Pick
          label={t('mobile.inv2.sc.schedule')}
          icon="clock-outline"
          options={SYNC_SCHEDULES.map((schedule) => ({ id: schedule, label: scheduleText(schedule) }))}
          value={form.sync_schedule}
          onChange={(schedule) => schedule && set({ sync_schedule: schedule })}
        />
        <Text style={kit.muted}>{t('mobile.inv2.sc.schedule_hint')}</Text>
        <ToggleRow title={t('mobile.inv2.sc.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
    </FormScreen>
  );
}
