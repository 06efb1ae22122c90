import { Stack } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { shareText } from '@/platform/files';
import { openLink } from '@/platform/links';
import { tell } from '@/ui/dialog';
import { errorIn, errorText } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { FooterButton } from '@/ui/formScreen';
import { manageStackOptions } from '@/ui/header';
import { Icon } from '@/ui/icon';
import { keepDigits } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { disableMfa, fetchMfaStatus, type MfaSetup, startMfaSetup, verifyMfa } from '@/workspaces/admin/security';

const actionError = errorIn('mobile.admin_extra.sec_');

function Link({ label, danger, onPress }: { label: string; danger?: boolean; onPress: () => void }) {
  return (
    <Tap role="link" style={styles.link} onPress={onPress}>
      <Text style={[styles.linkText, danger && { color: colors.danger }]}>{label}</Text>
    </Tap>
  );
}

export default function SecurityScreen() {
  const { t } = useTranslation();
  const status = useRecord(fetchMfaStatus, {
    focus: false,
    terms: ({ mfa_enabled }) => mfa_enabled === true,
    errorText: (e, action) => (action ? actionError(e, action) : errorText(e)),
  });
  const { busy, refusal, refuse, act } = status;
  const [setup, setSetup] = useState<MfaSetup | null>(null);
  const [switchingOff, setSwitchingOff] = useState(false);
  const [code, setCode] = useState('');
  const [password, setPassword] = useState('');

  const header = (
    <Stack.Screen options={{ ...manageStackOptions, headerShown: true, title: t('mobile.admin_extra.hub_security') }} />
  );
  if (!status.data) {
    return (
      <>
        {header}
        <PageState error={status.error} />
      </>
    );
  }
  const on = status.data.mfa_enabled === true;

  const leave = () => {
    setSetup(null);
    setSwitchingOff(false);
    setCode('');
    setPassword('');
    refuse(null);
  };
  const cancel = () => {
    leave();
    status.reload(); // what was sent without an answer may have changed it
  };
  const confirm = (secret: string) =>
    act(
      'save',
      () => verifyMfa(secret, code),
      () => {
        tell(t('mobile.admin_extra.sec_enabled_toast'));
        leave();
      },
    );
  const openApp = async (uri: string) => {
    if (!(await openLink(uri))) tell(t('mobile.admin_extra.sec_no_app'));
  };

  const codeField = (
    <Field
      label={t('mobile.admin_extra.sec_code')}
      placeholder="000000"
      keyboardType="number-pad"
      autoComplete="one-time-code"
      value={code}
      onChangeText={(text) => setCode(keepDigits(text, 6))}
    />
  );

  let content: ReactNode;
  let action: { label: string; press: () => Promise<unknown>; ready: boolean; danger?: boolean } | null = null; // at the bottom
  if (setup) {
    action = {
      label: t('mobile.admin_extra.sec_verify'),
      press: () => confirm(setup.secret),
      ready: code.length === 6,
    };
    content = (
      <>
        <Text style={styles.text}>{t('mobile.admin_extra.sec_enroll_intro')}</Text>
        <Tap role="link" style={styles.openApp} onPress={() => openApp(setup.otpauth_uri)}>
          <Icon name="cellphone-key" size={22} color={colors.primary} />
          <Text style={styles.linkText}>{t('mobile.admin_extra.sec_open_app')}</Text>
        </Tap>
        <Text style={styles.text}>{t('mobile.admin_extra.sec_secret')}</Text>
        <Text style={styles.secret} selectable onPress={() => shareText(setup.secret).catch(() => {})}>
          {setup.secret}
        </Text>
        <Text style={styles.text}>{t('mobile.admin_extra.sec_enter_code')}</Text>
        {codeField}
        <Link label={t('mobile.common.cancel')} onPress={cancel} />
      </>
    );
  } else if (on) {
    content = (
      <>
        <View style={styles.enabled}>
          <Icon name="check-circle" size={22} color={TINT.green.fg} />
          <Text style={[styles.text, styles.strong]}>{t('mobile.admin_extra.sec_enabled')}</Text>
        </View>
        <Text style={styles.text}>{t('mobile.admin_extra.sec_enabled_hint')}</Text>
        {switchingOff ? (
          <>
            <Text style={styles.text}>{t('mobile.admin_extra.sec_disable_intro')}</Text>
            <Field
              label={t('mobile.admin_extra.sec_password')}
              secureTextEntry
              autoCapitalize="none"
              autoCorrect={false}
              value={password}
              onChangeText={setPassword}
            />
            {codeField}
            <Link label={t('mobile.common.cancel')} onPress={cancel} />
          </>
        ) : (
          <Link danger label={t('mobile.admin_extra.sec_disable')} onPress={() => setSwitchingOff(true)} />
        )}
      </>
    );
    if (switchingOff) {
      action = {
        label: t('mobile.admin_extra.sec_disable'),
        press: () => act('save', () => disableMfa(password, code), leave),
        ready: password !== '' && code.length === 6,
        danger: true,
      };
    }
  } else {
    action = {
      label: t('mobile.admin_extra.sec_setup'),
      press: () => act('save', startMfaSetup, setSetup),
      ready: true,
    };
    content = <Text style={styles.text}>{t('mobile.admin_extra.sec_intro')}</Text>;
  }

  return (
    <>
      {header}
      <PageScroll
        error={refusal ?? status.error}
        foot={
          action && (
            <FooterButton
              label={action.label}
              danger={action.danger}
              busy={busy !== null}
              disabled={!action.ready}
              onPress={action.press}
            />
          )
        }
      >
        <Sending value={status.sending}>
          <FormSection
            icon="shield-lock-outline"
            title={t('mobile.admin_extra.sec_title')}
            subtitle={t(on ? 'mobile.admin_extra.sec_on' : 'mobile.admin_extra.sec_off')}
          >
            {content}
          </FormSection>
        </Sending>
      </PageScroll>
    </>
  );
}

const styles = StyleSheet.create({
  text: { ...fonts.body, fontSize: 15, lineHeight: 21, color: colors.textMuted },
  strong: { ...fonts.bodyMedium, flex: 1, color: colors.text },
  enabled: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  link: { alignSelf: 'flex-start', paddingVertical: 4 },
  linkText: { ...fonts.bodyBold, fontSize: 15, color: colors.primary },
  openApp: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 6 },
  secret: { ...fonts.monoBold, fontSize: 17, letterSpacing: 2, color: colors.text },
});
