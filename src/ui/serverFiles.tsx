import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { shareExcel } from '@/core/files';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { RemoteImage } from '@/platform/remoteImage';
import { Button } from './button';
import { tell } from './dialog';
import { ownText } from './errors';
import { TINT } from './theme';

type AuthImageProps = { path: string; style?: StyleProp<ViewStyle>; contain?: boolean };

/** A picture that only a signed-in user may fetch; a grey frame while there is none. */
export function AuthImage({ path, style, contain }: AuthImageProps) {
  const token = useAuthStore((session) => session.accessToken);
  const base = useServerStore((server) => server.baseUrl);
  const ours = token && base && path.startsWith('/'); // any other path could name a host that then gets the token
  return (
    <View style={[s.frame, style]}>
      {ours && <RemoteImage uri={base + path} headers={{ Authorization: `Bearer ${token}` }} contain={contain} />}
    </View>
  );
}

type ShareButtonProps = Omit<ComponentProps<typeof Button>, 'onPress' | 'busy'> & {
  /** Fetches the file and hands it on, such as `() => sharePdf(path, name)`. */
  share: () => Promise<unknown>;
  /** The title of the alert that tells why it has failed. */
  failed: string;
  errorText?: (e: unknown) => string | undefined;
};

/** Shares a file of the server. */
export function ShareButton({ share, failed, errorText = ownText, ...button }: ShareButtonProps) {
  const [busy, setBusy] = useState(false);
  const press = async () => {
    setBusy(true);
    await share().catch((e) => tell(failed, errorText(e)));
    setBusy(false);
  };
  return <Button {...button} busy={busy} onPress={press} />;
}

type ExcelButtonProps = {
  /** The server path of the export. */
  path: string;
  /** The file's name without extension. */
  name: string;
  label?: string;
  /** Without an outline, for a place beside a heading. */
  compact?: boolean;
};

export function ExcelButton({ path, name, label, compact }: ExcelButtonProps) {
  const { t } = useTranslation();
  return (
    <ShareButton
      label={label ?? t('crm.excel')}
      icon="microsoft-excel"
      look="line"
      size="s"
      share={() => shareExcel(path, name)}
      failed={t('mobile.crm2.excel_failed')}
      errorText={() => t('mobile.crm.load_error')}
      style={compact ? s.compact : s.button}
    />
  );
}

const s = StyleSheet.create({
  frame: { overflow: 'hidden', backgroundColor: TINT.grey.bg },
  button: { alignSelf: 'flex-start' },
  compact: { minHeight: 28, paddingHorizontal: 4, borderWidth: 0, backgroundColor: 'transparent' },
});
