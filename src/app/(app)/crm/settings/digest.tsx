import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isRefusal } from '@/core/api';
import { ToldError } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { useForm } from '@/ui/useRecord';
import { crmErr } from '@/workspaces/crm/errors';
import { type DigestSettings, fetchDigestSettings, saveDigestSettings, sendDigestNow } from '@/workspaces/crm/reports';

const START: DigestSettings = { digest_push: false, digest_sms: false };

/** How the managers get their figures each day. */
export default function CrmDigestSettings() {
  const { t } = useTranslation();
  const [note, setNote] = useState<string | null>(null);
  const [unsure, setUnsure] = useState(false);
  const record = useForm(fetchDigestSettings, (there) => there, START, { errorText: crmErr });
  const { form, set, busy, act } = record;
  const save = () => {
    setNote(null);
    return act(
      'save',
      (there) => saveDigestSettings({ ...there, ...form }),
      () => setNote(t('common.saved')),
    );
  };
  const send = async () => {
    const again = { title: t('mgmt.digest.again'), message: t('mgmt.digest.maybe'), yes: t('mgmt.digest.send_now') };
    if (unsure && !(await ask(again))) return;
    setNote(null);
    await act(
      'send',
      () =>
        sendDigestNow().catch((e) => {
          if (isRefusal(e)) throw e;
          setUnsure(true);
          throw new ToldError(t('mgmt.digest.maybe'));
        }),
      (sent) => {
        setUnsure(false);
        setNote(t('mgmt.digest.sent', { n: sent }));
      },
    );
  };
  return (
    <FormScreen record={record} saving={busy === 'save'} saveLabel={t('crm.save')} onSave={save}>
      <FormSection icon="weather-sunset-up" title={t('mgmt.digest.settings')} subtitle={t('mgmt.digest.settings_sub')}>
        <ToggleRow
          title={t('mgmt.digest.push')}
          value={form.digest_push}
          onChange={(digest_push) => set({ digest_push })}
        />
        <ToggleRow
          title={t('mgmt.digest.sms')}
          value={form.digest_sms}
          onChange={(digest_sms) => set({ digest_sms })}
        />
      </FormSection>
      <Button
        look="line"
        size="l"
        icon="send-outline"
        label={t('mgmt.digest.send_now')}
        busy={busy === 'send'}
        onPress={send}
      />
      {note && <Notice tone="green" icon="check" text={note} />}
    </FormScreen>
  );
}
