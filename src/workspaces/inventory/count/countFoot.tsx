import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useStore } from 'zustand';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { joined } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { CountSession } from './session';

type Props = { session: CountSession; error: string | null; busy: boolean; onPost: Press; onSave: Press };

/** The common reason, how the saving goes, and what ends the work. */
export function CountFoot({ session, error, busy, onPost, onSave }: Props) {
  const { t } = useTranslation();
  const reason = useStore(session.store, (count) => count.reason);
  const failed = useStore(session.store, (count) => count.save === 'error');
  const saved = <SaveStatus session={session} />;
  return (
    <>
      <View style={[kit.foot, kit.aboveBar]}>
        {error && <ErrorLine text={error} />}
        <View style={kit.row}>
          <View style={s.label}>
            <Text style={kit.text}>{t('mobile.count.reason_label')}</Text>
            {!failed && saved}
          </View>
          <View style={kit.fill}>
            <Field
              accessibilityLabel={t('mobile.count.reason_label')}
              placeholder={t('mobile.count.reason_placeholder')}
              value={reason}
              onChangeText={session.setReason}
              editable={!busy}
            />
          </View>
        </View>
        {failed && saved}
      </View>
      <FooterButton
        label={t('mobile.count.post_count')}
        onPress={onPost}
        busy={busy}
        secondaryLabel={t('mobile.count.save_draft')}
        onSecondary={onSave}
      />
    </>
  );
}

function SaveStatus({ session }: { session: CountSession }) {
  const { t } = useTranslation();
  const save = useStore(session.store, (count) => count.save);
  const reason = useStore(session.store, (count) => count.refusal?.message);
  if (save === 'error') {
    return (
      <Tap onPress={session.saveNow}>
        <Text style={kit.error}>{joined(reason, t('mobile.count.save_failed'))}</Text>
      </Tap>
    );
  }
  const text = { idle: 'autosaves', saving: 'saving', saved: 'saved' } as const;
  return (
    <View style={[kit.row, s.status]}>
      {save === 'saving' && <ActivityIndicator size="small" color={colors.primary} />}
      <Text style={kit.muted}>{t(`mobile.count.${text[save]}`)}</Text>
    </View>
  );
}

const s = StyleSheet.create({
  label: { width: '40%' },
  status: { gap: 6 },
});
