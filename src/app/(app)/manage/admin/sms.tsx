/*
 * Edits the SMS settings and message templates, sends a test message and shows the latest log rows
 * delivered by the server. Settings and templates live in the form record, whereas the test number
 * and the green notice are local state. Saving and testing share the record's act and refuse, so
 * both report problems in the same place. A successful test also reloads the log.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { errorText, notDone } from '@/ui/errors';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import {
  fetchSmsMessages,
  fetchSmsSettings,
  type SmsSettings,
  sendSmsTest,
  updateSmsSettings,
} from '@/workspaces/admin/sms';

/**
 * Merges the templates into one list of rows, with stored texts spread last so that they win over
 * defaults of the same key. Defaults {a: 'x', b: 'y'} with stored {a: 'z'} give a = 'z' and b =
 * 'y'. A null sender becomes '' for the input.
 */
const toForm = ({ enabled, sender, notify_portal, notify_email, ...texts }: SmsSettings) => ({
  enabled,
  sender: sender ?? '',
  notify_portal,
  notify_email,
  templates: Object.entries({ ...texts.default_templates, ...texts.templates }).map(([key, text]) => ({ key, text })),
});
const EMPTY: ReturnType<typeof toForm> = {
  enabled: false,
  sender: '',
  notify_portal: false,
  notify_email: false,
  templates: [],
};
/**
 * The test action has its own text for the none case; other actions take theirs from notDone.
 */
const smsError = (e: unknown, action?: string) =>
  errorText(e, { none: action === 'test' ? 'mobile.admin_extra.sms_test_unknown' : notDone(action) });

/**
 * Upper bound on the log rows drawn, counted from the start of the list in the order it arrives.
 */
const SHOWN = 30;

export default function SmsScreen() {
  const { t } = useTranslation();
  const messages = useFresh(fetchSmsMessages, { focus: false });
  const record = useForm(fetchSmsSettings, toForm, EMPTY, {
    errorText: smsError,
    // Gives the stored settings, in form shape, for a save only. A test sends nothing but a phone
    // number, so it has no form values to compare.
    terms: (stored, action) => (action === 'save' ? toForm(stored) : undefined),
    rows: { templates: (template) => template },
  });
  const { data: stored, form, set } = record;
  const [to, setTo] = useState('');
  const [notice, setNotice] = useState('');

  // Turns the rows back into an object, so [{key: 'a', text: 'z'}] becomes {a: 'z'}. Every row is
  // sent, including defaults that were left unchanged. An empty sender goes back as null, the
  // reverse of toForm.
  const save = () => {
    setNotice('');
    const templates = Object.fromEntries(form.templates.map(({ key, text }) => [key, text]));
    // The answer is stored before the reset, so the form is not reset against the earlier
    // settings. The notice is set last, once the save has succeeded.
    return record.act(
      'save',
      () => updateSmsSettings({ ...form, sender: form.sender || null, templates }),
      (answer) => {
        record.setData(answer);
        record.reset();
        setNotice(t('mobile.settings_form.saved'));
      },
    );
  };
  // Works from the test number alone, so unsaved edits in the form are neither sent nor lost. A
  // blank number is refused before the old notice is cleared. On success the returned status goes
  // into the notice and the log is reloaded to pick up the new message.
  const test = async () => {
    const phone = to.trim();
    if (!phone) return record.refuse(t('mobile.customers_form.required_phone'));
    setNotice('');
    await record.act(
      'test',
      () => sendSmsTest(phone),
      ({ status }) => {
        setNotice(t('mobile.admin_extra.sms_test_sent', { status }));
        messages.reload();
      },
    );
  };
  // The missing configuration warning waits for stored, so it does not flash up during loading.
  // Template edits use the updater form of set and replace just the row with the matching key,
  // working from the current list. Placeholders ['name', 'sum'] appear under a template as '{name}
  // {sum}'. A log row shows the message body when error is null, and otherwise the error in the
  // error style.
  return (
    <FormScreen saveLabel={t('mobile.admin_lists.save')} onSave={save} record={record} showAt={notice ? 0 : null}>
      {notice !== '' && <Notice tone="green" icon="check-circle-outline" text={notice} />}
      {stored && !stored.has_config && (
        <Notice tone="orange" icon="alert-outline" text={t('mobile.admin_extra.sms_no_config')} />
      )}
      <FormSection
        icon="message-text-outline"
        title={t('mobile.admin_extra.sms')}
        subtitle={t('mobile.admin_extra.sms_sub')}
      >
        <ToggleRow
          title={t('mobile.admin_extra.sms_enabled')}
          value={form.enabled}
          onChange={(enabled) => set({ enabled })}
        />
        <Field
          label={t('mobile.admin_extra.sms_sender')}
          maxLength={11}
          autoCorrect={false}
          value={form.sender}
          onChangeText={(sender) => set({ sender })}
        />
        {(['notify_portal', 'notify_email'] as const).map((way) => (
          <ToggleRow
            key={way}
            title={t(`mobile.admin_extra.${way}`)}
            value={form[way]}
            onChange={(on) => set({ [way]: on })}
          />
        ))}
      </FormSection>
      <FormSection icon="text-box-edit-outline" title={t('mobile.admin_extra.sms_templates')}>
        {form.templates.map(({ key, text }) => (
          <Field
            key={key}
            multiline
            label={key}
            helper={stored?.placeholders?.[key]?.map((name) => `{${name}}`).join(' ')}
            value={text}
            onChangeText={(text) =>
              set(({ templates }) => ({ templates: templates.map((one) => (one.key === key ? { key, text } : one)) }))
            }
          />
        ))}
      </FormSection>
      <FormSection icon="send-outline" title={t('mobile.admin_extra.sms_test')}>
        <Field
          label={t('mobile.admin_extra.sms_test_to')}
          keyboardType="phone-pad"
          returnKeyType="send"
          onSubmitEditing={test}
          value={to}
          onChangeText={setTo}
        />
        <Tap onPress={test}>
          <Text style={kit.link}>{t('mobile.admin_extra.sms_test_send')}</Text>
        </Tap>
      </FormSection>
      {!!messages.data?.length && (
        <FormSection icon="history" title={t('mobile.admin_extra.sms_log')}>
          {messages.data.slice(0, SHOWN).map(({ id, to_phone, status, created_at, body, error }) => (
            <View key={id}>
              <Text style={kit.muted}>{joined(to_phone, status, fmtDateTime(created_at))}</Text>
              <Text style={error === null ? kit.text : kit.error} numberOfLines={3}>
                {error ?? body}
              </Text>
            </View>
          ))}
        </FormSection>
      )}
    </FormScreen>
  );
}
