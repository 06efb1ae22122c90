import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { unbroken } from '@/ui/format';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';

type Props = { name: string; sub: string; first: boolean; busy: boolean; onShare: Press; children?: ReactNode };

/** A file of a project. A tap hands it to another app; what else can be done with it stands at its end. */
export function FileRow({ name, sub, first, busy, onShare, children }: Props) {
  const { t } = useTranslation();
  return (
    <View style={[s.row, !first && kit.divided]}>
      <Tap onPress={onShare} style={s.texts}>
        <Text style={kit.title} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted}>{unbroken(sub)}</Text>
      </Tap>
      {busy ? (
        <View style={s.busy}>
          <ActivityIndicator color={colors.primary} />
        </View>
      ) : (
        <Square icon="share-variant-outline" name={`${t('mobile.prj2.share')}: ${name}`} onPress={onShare} />
      )}
      {children}
    </View>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 6 },
  texts: { flex: 1, gap: 2, minHeight: 48, justifyContent: 'center' },
  busy: { width: 44, height: 44, justifyContent: 'center' },
});
