import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { usePushStore } from '@/core/push';
import { openSettings } from '@/platform/links';
import { Button } from '@/ui/button';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { ALERT_MODES, type AlertPreferences, fetchAlertPrefs, saveAlertPrefs } from '@/workspaces/manager/orderControl';
import { isTime, tidyTime } from '@/workspaces/manager/orderControl/rules';

const TIMES = ['08:00', '09:00', '10:00', '11:00'] as const;

/** Why this phone gets no notifications, and what to do about it. */
function PushNotice() {
  const { t } = useTranslation();
  const state = usePushStore((s) => s.state);
  if (state === 'registered' || state === 'idle') return null;
  return (
    <Notice
      tone="orange"
      icon="bell-off-outline"
      text={t(state === 'denied' ? 'mobile.push.state_denied_android' : `mobile.push.state_${state}`)}
    >
      {state === 'denied' && (
        <Button label={t('mobile.oc.open_settings')} look="soft" tone="orange" size="s" leads onPress={openSettings} />
      )}
    </Notice>
  );
}

const toForm = ({ enabled, mode, summary_time, send_sunday, sound }: AlertPreferences) => ({
  enabled,
  mode,
  time: summary_time || '09:00',
  send_sunday,
  sound,
});
const START: ReturnType<typeof toForm> = {
  enabled: true,
  mode: 'both',
  time: '09:00',
  send_sunday: false,
  sound: true,
};

export default function NotificationSettings() {
  const { t } = useTranslation();
  const close = useClose('/notifications');
  const record = useForm(fetchAlertPrefs, toForm, START);
  const { form, set } = record;
  const { enabled, mode, send_sunday, sound } = form;
  const save = () => {
    const time = tidyTime(form.time);
    set({ time });
    if (mode !== 'single' && !isTime(time)) return record.refuse(t('mobile.oc.s_time_invalid'));
    const choice = { enabled, mode, send_sunday, sound, ...(isTime(time) && { summary_time: time }) };
    return record.act('save', () => saveAlertPrefs(choice), close);
  };
  if (record.data?.can_receive === false) {
    return (
      <View style={[kit.page, { justifyContent: 'center', padding: 28 }]}>
        <Text style={[kit.text, { textAlign: 'center' }]}>{t('mobile.oc.s_no_access')}</Text>
      </View>
    );
  }
  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} record={record}>
      <PushNotice />
      <FormSection icon="bell-ring-outline" title={t('mobile.oc.title')} subtitle={t('custreorder.prefs_hint')}>
        <ToggleRow title={t('mobile.oc.s_enabled')} value={enabled} onChange={(on) => set({ enabled: on })} />
        {enabled && (
          <ChoiceChips
            label={t('mobile.oc.s_mode')}
            options={ALERT_MODES}
            selected={mode}
            onSelect={(one) => set({ mode: one })}
            labelOf={(one) => t(`mobile.oc.mode_${one}`)}
          />
        )}
      </FormSection>
      {enabled && mode !== 'single' && (
        <FormSection icon="clock-outline" title={t('mobile.oc.s_time')} subtitle={t('mobile.oc.s_time_hint')}>
          <ChoiceChips
            options={TIMES}
            selected={TIMES.find((one) => one === form.time)}
            onSelect={(time) => set({ time })}
          />
          <Field
            accessibilityLabel={t('mobile.oc.s_time')}
            placeholder="09:00"
            keyboardType="phone-pad"
            maxLength={5}
            value={form.time}
            onChangeText={(text) => set({ time: text.replace(/[^\d:]/g, '').slice(0, 5) })}
            onBlur={() => set({ time: tidyTime(form.time) })}
          />
        </FormSection>
      )}
      {enabled && (
        <FormSection>
          <ToggleRow title={t('mobile.oc.s_sunday')} value={send_sunday} onChange={(on) => set({ send_sunday: on })} />
          <ToggleRow title={t('mobile.oc.s_sound')} value={sound} onChange={(on) => set({ sound: on })} />
        </FormSection>
      )}
    </FormScreen>
  );
}
