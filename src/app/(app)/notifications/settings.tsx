import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { usePushStore } from '@/core/push';
import { openSettings } from '@/platform/links';
import { Button } from '@/ui/button';
import { ChoiceChips, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useStay } from '@/ui/useStay';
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

function Preferences({ loaded }: { loaded: AlertPreferences }) {
  const { t } = useTranslation();
  const { busy, error, setError, run } = useAction();
  const close = useClose('/notifications');
  const [form, setForm] = useState({ ...loaded, time: loaded.summary_time || '09:00' });
  const set = (change: Partial<typeof form>) => setForm((f) => ({ ...f, ...change }));
  const { enabled, mode, send_sunday, sound } = form;
  const saving = busy !== null;
  useStay(saving);
  const save = async () => {
    const time = tidyTime(form.time);
    set({ time });
    if (mode !== 'single' && !isTime(time)) return setError(t('mobile.oc.s_time_invalid'));
    const choice = { enabled, mode, send_sunday, sound, ...(isTime(time) && { summary_time: time }) };
    if (await run('save', () => saveAlertPrefs(choice))) close();
  };

  return (
    <FormScreen saveLabel={t('common.save')} onSave={save} saving={saving} error={error}>
      <PushNotice />
      <FormSection icon="bell-ring-outline" title={t('mobile.oc.title')} subtitle={t('custreorder.prefs_hint')}>
        <ToggleRow
          title={t('mobile.oc.s_enabled')}
          value={enabled}
          onChange={(on) => set({ enabled: on })}
          disabled={saving}
        />
        {enabled && (
          <View style={{ gap: 8 }}>
            <FieldLabel>{t('mobile.oc.s_mode')}</FieldLabel>
            <ChoiceChips
              options={ALERT_MODES}
              selected={mode}
              onSelect={(one) => set({ mode: one })}
              disabled={saving}
              labelOf={(one) => t(`mobile.oc.mode_${one}`)}
            />
          </View>
        )}
      </FormSection>
      {enabled && mode !== 'single' && (
        <FormSection icon="clock-outline" title={t('mobile.oc.s_time')} subtitle={t('mobile.oc.s_time_hint')}>
          <ChoiceChips
            options={TIMES}
            selected={TIMES.find((one) => one === form.time)}
            onSelect={(time) => set({ time })}
            disabled={saving}
          />
          <Field
            accessibilityLabel={t('mobile.oc.s_time')}
            placeholder="09:00"
            keyboardType="phone-pad"
            maxLength={5}
            editable={!saving}
            value={form.time}
            onChangeText={(text) => set({ time: text.replace(/[^\d:]/g, '').slice(0, 5) })}
            onBlur={() => set({ time: tidyTime(form.time) })}
          />
        </FormSection>
      )}
      {enabled && (
        <FormSection>
          <ToggleRow
            title={t('mobile.oc.s_sunday')}
            value={send_sunday}
            onChange={(on) => set({ send_sunday: on })}
            disabled={saving}
          />
          <ToggleRow
            title={t('mobile.oc.s_sound')}
            value={sound}
            onChange={(on) => set({ sound: on })}
            disabled={saving}
          />
        </FormSection>
      )}
    </FormScreen>
  );
}

export default function NotificationSettings() {
  const { t } = useTranslation();
  const { data, error, reload } = useFresh(fetchAlertPrefs, { focus: false });
  if (data === null) return <PageState error={error} onRetry={async () => reload()} />;
  if (data.can_receive) return <Preferences loaded={data} />;
  return (
    <View style={[kit.page, { justifyContent: 'center', padding: 28 }]}>
      <Text style={[kit.text, { textAlign: 'center' }]}>{t('mobile.oc.s_no_access')}</Text>
    </View>
  );
}
