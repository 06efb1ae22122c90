import { useRouter } from 'expo-router';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import { displayHost, useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { AuthCard } from '@/ui/authCard';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { LangSwitcher } from '@/ui/langSwitcher';
import { Notice } from '@/ui/notice';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { type Audience, canSubmit, fullPhone, useLogin } from '@/workspaces/home/login';

export default function LoginScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const server = useServerStore((s) => s.baseUrl);
  const notice = useAuthStore((s) => s.notice);
  const { form, set, busy, error, submit, choose } = useLogin();
  const { audience, method, challenge, mfaToken } = form;
  const byCode = method === 'phone';
  const code = { placeholder: '000000', keyboardType: 'number-pad', returnKeyType: 'go' } as const;
  const goOn = { returnKeyType: 'go', onSubmitEditing: submit } as const;
  const password = useRef<TextInput>(null);
  const next = {
    returnKeyType: 'next',
    submitBehavior: 'submit', // the keyboard stays up
    onSubmitEditing: () => password.current?.focus(),
  } as const;

  return (
    <AuthCard title={t('app.name')} tagline={t('mobile.login.tagline')}>
      {notice && <Notice tone="orange" icon="alert-outline" text={t(notice as never)} />}
      <View style={styles.tabs} accessibilityRole="tablist">
        {(['staff', 'customer'] as Audience[]).map((one) => (
          <Tap
            key={one}
            role="tab"
            on={audience === one}
            plain
            style={[styles.tab, audience === one && styles.tabOn]}
            onPress={() => choose({ audience: one })}
          >
            <Text style={[styles.tabText, audience === one && styles.tabTextOn]}>{t(`mobile.portal.${one}`)}</Text>
          </Tap>
        ))}
      </View>

      {byCode || audience === 'customer' ? (
        <Field
          label={t('portal.phone')}
          placeholder={byCode ? '+994 50 123 45 67' : '+994 55 765 43 21'}
          value={form.phone}
          onChangeText={(phone) => set(byCode ? { phone, challenge: null, code: '' } : { phone })}
          keyboardType="phone-pad"
          autoComplete="tel"
          autoCorrect={false}
          {...(byCode ? goOn : next)}
        />
      ) : (
        <Field
          label={t('mobile.login.email')}
          placeholder={t('mobile.login.email_placeholder')}
          value={form.email}
          onChangeText={(email) => set({ email, mfaToken: null })}
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="email"
          {...next}
        />
      )}
      {byCode && challenge && (
        <Field
          label={t('mobile.login.code')}
          helper={t('mobile.login.code_sent', { phone: fullPhone(form.phone) })}
          value={form.code}
          onChangeText={(text) => set({ code: digits(text) })}
          autoComplete="sms-otp"
          {...code}
          {...goOn}
        />
      )}
      {!byCode && (
        <Field
          ref={password}
          label={t('mobile.login.password')}
          placeholder={t('mobile.login.password_placeholder')}
          value={form.password}
          onChangeText={(password) => set({ password, mfaToken: null })}
          secureTextEntry
          autoCapitalize="none"
          autoComplete="current-password"
          {...goOn}
        />
      )}
      {mfaToken && (
        <Field
          label={t('mobile.login.mfa_code')}
          helper={t('mobile.login.mfa_hint')}
          value={form.mfaCode}
          onChangeText={(text) => set({ mfaCode: digits(text) })}
          autoFocus
          autoComplete="one-time-code"
          {...code}
          {...goOn}
        />
      )}
      {error && <ErrorLine text={typeof error === 'string' ? t(error) : error.said} />}

      <Button
        label={byCode && !challenge ? t('mobile.login.send_code') : t('mobile.login.signin')}
        onPress={submit}
        disabled={busy || !canSubmit(form)}
        busy={busy}
        spin="label"
        size="l"
      />
      <Tap
        role="link"
        disabled={busy}
        style={styles.method}
        onPress={() => choose({ method: byCode ? 'email' : 'phone' })}
      >
        <Text style={styles.link}>
          {!byCode
            ? t('mobile.login.with_phone')
            : audience === 'customer'
              ? t('mobile.login.with_password')
              : t('mobile.login.with_email')}
        </Text>
      </Tap>
      <LangSwitcher style={{ alignSelf: 'center' }} />
      {server && (
        <View style={styles.server}>
          <Text style={styles.host} numberOfLines={1}>
            {t('mobile.connect.connected_to', { host: displayHost(server) })}
          </Text>
          <Tap role="link" disabled={busy} onPress={() => router.navigate('/connect')}>
            <Text style={styles.link}>{t('mobile.connect.change')}</Text>
          </Tap>
        </View>
      )}
    </AuthCard>
  );
}

const digits = (text: string) => text.replace(/\D/g, '').slice(0, 6);

const styles = StyleSheet.create({
  tabs: { flexDirection: 'row', padding: 4, gap: 4, borderRadius: 12, backgroundColor: '#F3F2F0' },
  tab: { flex: 1, minHeight: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 9 },
  tabOn: { backgroundColor: colors.surface, borderWidth: 1, borderColor: colors.border },
  tabText: { ...fonts.bodyMedium, fontSize: 15, color: colors.textMuted },
  tabTextOn: { ...fonts.bodyBold, color: colors.text },
  method: { alignSelf: 'center', paddingVertical: 6 },
  link: { ...fonts.bodyBold, fontSize: 14.5, color: colors.primary },
  server: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center', gap: 8 },
  host: { ...fonts.body, flexShrink: 1, fontSize: 13.5, color: colors.textMuted },
});
