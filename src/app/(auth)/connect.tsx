import { useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { changeServer } from '@/core/changeServer';
import { InstanceUrlError, resolveInstanceUrl, SUGGESTED_API_BASE, useServerStore } from '@/core/server';
import { AuthCard } from '@/ui/authCard';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { LangSwitcher } from '@/ui/langSwitcher';

const ERROR_TEXT = {
  invalid_url: 'mobile.connect.error_invalid',
  not_an_instance: 'mobile.connect.error_not_instance',
  unreachable: 'mobile.connect.error_unreachable',
} as const;

export default function ConnectScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const [address, setAddress] = useState(useServerStore.getState().baseUrl ?? SUGGESTED_API_BASE);
  const [running, setRunning] = useState(false);
  const [error, setError] = useState<keyof typeof ERROR_TEXT | null>(null);
  const ready = !running && address.trim() !== '';
  const open = useRef(true);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);

  const connect = async () => {
    if (!ready) return;
    setRunning(true);
    setError(null);
    try {
      const found = await resolveInstanceUrl(address.trim());
      if (open.current) await changeServer(found, () => open.current);
      if (!open.current) return;
      if (router.canDismiss()) router.dismissAll(); // the screens below belong to the old server
      router.replace('/login');
    } catch (e) {
      setError(e instanceof InstanceUrlError ? e.code : 'unreachable');
      setRunning(false);
    }
  };

  return (
    <AuthCard title={t('app.name')} tagline={t('mobile.connect.tagline')}>
      <Field
        label={t('mobile.connect.address')}
        helper={t('mobile.connect.hint')}
        placeholder={t('mobile.connect.address_placeholder')}
        value={address}
        onChangeText={setAddress}
        onSubmitEditing={connect}
        editable={!running}
        keyboardType="url"
        inputMode="url"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="url"
        returnKeyType="go"
      />
      {error && <ErrorLine text={t(ERROR_TEXT[error])} />}
      <Button
        label={t('mobile.connect.connect')}
        onPress={connect}
        disabled={!ready}
        busy={running}
        spin="label"
        size="l"
      />
      <LangSwitcher style={{ alignSelf: 'center' }} />
    </AuthCard>
  );
}
