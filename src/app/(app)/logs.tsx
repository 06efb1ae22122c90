import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { clearCrashLog, getCrashLog, getCrashLogPath } from '@/core/crashLog';
import { shareText } from '@/platform/files';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ScreenHead } from '@/ui/screenHead';
import { colors, fonts, spacing } from '@/ui/theme';

export default function LogsScreen() {
  const { t } = useTranslation();
  const [log, setLog] = useState('');
  const [path, setPath] = useState('');
  const empty = log.trim() === '';

  const read = useCallback(async () => {
    setLog(await getCrashLog());
    setPath(await getCrashLogPath());
  }, []);
  useEffect(() => {
    read();
  }, [read]);

  const clear = async () => {
    const sure = await ask({
      title: t('mobile.logs.clear_q'),
      message: t('mobile.logs.clear_q_msg'),
      yes: t('mobile.logs.clear'),
      danger: true,
    });
    if (!sure) return;
    await clearCrashLog();
    await read();
  };

  return (
    <SafeAreaView style={styles.page}>
      <ScreenHead title={t('mobile.logs.title')} />
      {path !== '' && (
        <Text style={styles.path} numberOfLines={2} selectable>
          {path}
        </Text>
      )}
      <ScrollView style={styles.box} contentContainerStyle={[styles.boxContent, empty && styles.middle]}>
        <Text style={empty ? styles.empty : styles.log} selectable={!empty}>
          {empty ? t('mobile.logs.empty') : log}
        </Text>
      </ScrollView>
      <View style={styles.buttons}>
        <Button style={styles.button} look="soft" icon="refresh" label={t('mobile.logs.refresh')} onPress={read} />
        <Button
          style={styles.button}
          look="soft"
          icon="share-variant-outline"
          label={t('mobile.logs.share')}
          disabled={empty}
          onPress={() => shareText(log).catch(() => {})}
        />
        <Button
          style={styles.button}
          look="soft"
          tone="red"
          icon="trash-can-outline"
          label={t('mobile.logs.clear')}
          disabled={empty}
          onPress={clear}
        />
      </View>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  path: { ...fonts.mono, fontSize: 11.5, color: colors.textMuted, paddingHorizontal: spacing.md, paddingBottom: 8 },
  box: {
    flex: 1,
    marginHorizontal: 14,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  boxContent: { flexGrow: 1, padding: 12 },
  middle: { alignItems: 'center', justifyContent: 'center' },
  empty: { ...fonts.body, fontSize: 15.5, color: colors.textMuted, textAlign: 'center' },
  log: { ...fonts.mono, fontSize: 11.5, lineHeight: 16, color: colors.text },
  buttons: { flexDirection: 'row', gap: 8, padding: 14 },
  button: { flex: 1 },
});
