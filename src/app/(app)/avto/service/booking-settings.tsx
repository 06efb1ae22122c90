import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { shareText } from '@/platform/files';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { Across, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { DigitField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { type BookingRules, bookingRules, bookingRulesOf, NO_BOOKING } from '@/workspaces/avto/service/settingsForms';
import { siteUrl } from '@/workspaces/avto/serviceKit';
import { fetchBookingSettings, saveBookingSettings } from '@/workspaces/avto/serviceLists';

/** Whether customers can book a visit themselves, and when. */
export default function BookingSettings() {
  const { t } = useTranslation();
  const settings = useForm(fetchBookingSettings, bookingRules, NO_BOOKING, { errorText: avtoErr });
  const { form } = settings;
  const [isSaved, setSaved] = useState(false);
  const set = (change: Partial<BookingRules>) => {
    setSaved(false);
    settings.set(change);
  };
  const save = async () => {
    const body = bookingRulesOf(form);
    if (typeof body === 'string') return settings.refuse(t(body));
    await settings.act(
      'save',
      () => saveBookingSettings(body),
      () => setSaved(true),
    );
  };
  const figure = (label: string, name: Exclude<keyof BookingRules, 'enabled'>) => (
    <DigitField most={4} label={label} value={form[name]} onChange={(typed) => set({ [name]: typed })} />
  );
  const link = form.enabled && siteUrl(settings.data?.path);
  return (
    <FormScreen record={settings} saveLabel={t(isSaved ? 'avto.saved' : 'avto.save')} onSave={save}>
      <FormSection icon="calendar-clock" title={t('lifeA.booking_title')} subtitle={t('lifeA.booking_hint')}>
        <ToggleRow title={t('lifeA.booking_enabled')} value={form.enabled} onChange={(enabled) => set({ enabled })} />
        <Across>
          {figure(t('lifeA.open_hour'), 'open_hour')}
          {figure(t('lifeA.close_hour'), 'close_hour')}
        </Across>
        <Across>
          {figure(t('lifeA.slot_minutes'), 'slot_minutes')}
          {figure(t('lifeA.days_ahead'), 'days_ahead')}
        </Across>
      </FormSection>
      {link && (
        <Panel gap={12}>
          <Text selectable style={kit.text}>
            {link}
          </Text>
          <View style={s.buttons}>
            <Button
              icon="share-variant-outline"
              label={t('mobile.avto2.share_link')}
              onPress={() => shareText(link)}
              style={s.button}
            />
            <Button
              look="soft"
              icon="open-in-new"
              label={t('svcA.open_link')}
              onPress={() => openLink(link)}
              style={s.button}
            />
          </View>
        </Panel>
      )}
    </FormScreen>
  );
}

const s = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  button: { flexGrow: 1, flexBasis: 130 },
});
