import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { usePortalStore } from '@/core/portal';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useForm } from '@/ui/useRecord';
import { changePassword, type Tried } from '@/workspaces/portal/session';
import { portalError } from '@/workspaces/portal/shared';
import { signOut } from '@/workspaces/portal/signOut';

const START = { current: '', next: '', again: '' };
const SHORTEST = 8;

export default function PortalPassword() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const isForced = usePortalStore((s) => s.me?.must_change_password ?? false);
  useHeader({ headerBackVisible: !isForced });
  const [tried] = useState<Tried>({ password: null });
  const record = useForm(null, () => START, START, { errorText: portalError });
  const { form, set } = record;

  const save = () => {
    if (form.next.length < SHORTEST) return record.refuse(t('portal.secret_too_short'));
    if (form.next !== form.again) return record.refuse(t('portal.secret_mismatch'));
    return record.act(
      'save',
      () => changePassword(tried, form.current, form.next),
      () => leave(() => router.dismissTo('/portal')),
    );
  };
  const secret = { secureTextEntry: true, autoCorrect: false } as const;
  return (
    <FormScreen
      saveLabel={t('portal.save_secret')}
      onSave={save}
      record={record}
      // Whoever doesn't know the temporary password has no other way out.
      onDelete={isForced ? signOut : undefined}
      deleteLabel={t('portal.sign_out')}
      deleteIcon="logout"
    >
      {isForced && <Notice tone="orange" icon="lock-alert-outline" text={t('portal.set_secret_hint')} />}
      <FormSection icon="lock-outline" title={t('portal.set_secret_title')}>
        <Field
          {...secret}
          label={t(isForced ? 'portal.current_secret' : 'mobile.portal.current_password')}
          value={form.current}
          onChangeText={(current) => set({ current })}
          autoCapitalize={isForced ? 'characters' : 'none'}
          autoComplete="current-password"
        />
        <Field
          {...secret}
          label={t('portal.new_secret')}
          helper={t('portal.secret_too_short')}
          value={form.next}
          onChangeText={(next) => set({ next })}
          autoCapitalize="none"
          autoComplete="new-password"
        />
        <Field
          {...secret}
          label={t('portal.repeat_secret')}
          value={form.again}
          onChangeText={(again) => set({ again })}
          autoCapitalize="none"
          autoComplete="new-password"
        />
      </FormSection>
    </FormScreen>
  );
}
