import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { shareExcel } from '@/core/files';
import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { RemoteImage } from '@/platform/remoteImage';
import { Button } from './button';
import { tell } from './dialog';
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
  const [busy, setBusy] = useState(false);
  const share = async () => {
    setBusy(true);
    await shareExcel(path, name).catch(() => tell(t('mobile.crm2.excel_failed'), t('mobile.crm.load_error')));
    setBusy(false);
  };
  return (
    <Button
      label={label ?? t('crm.excel')}
      icon="microsoft-excel"
      look="line"
      size="s"
      busy={busy}
      onPress={share}
      style={compact ? s.compact : s.button}
    />
  );
}

const s = StyleSheet.create({
  frame: { overflow: 'hidden', backgroundColor: TINT.grey.bg },
  button: { alignSelf: 'flex-start' },
  compact: { minHeight: 28, paddingHorizontal: 4, borderWidth: 0, backgroundColor: 'transparent' },
});
