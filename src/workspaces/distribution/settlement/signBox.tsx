import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/ui/icon';
import { SectionLabel } from '@/ui/rows';
import { AuthImage } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { attachmentFilePath, type SettlementAttachment, type SettlementDetail } from '../settlements';

type Props = {
  settlement: SettlementDetail;
  signature: SettlementAttachment | undefined;
  /** Undefined: it can no longer be signed. */
  onPress: Press | undefined;
  /** Goods were sold or come back. */
  needed: boolean;
};

/** Where the customer signs for the count, or has signed. */
export function SignBox({ settlement, signature, onPress, needed }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <SectionLabel>{t('mobile.dist.sign_title')}</SectionLabel>
      <Tap onPress={onPress} name={t('mobile.dist.sign_title')} style={s.box}>
        {signature ? (
          <>
            <AuthImage
              path={attachmentFilePath({ settlement: settlement.id }, signature.id)}
              style={s.signature}
              contain
            />
            <Text style={kit.muted}>{t('dist.capture.signed', { name: signature.signed_by_name ?? '' })}</Text>
          </>
        ) : (
          <>
            {settlement.customer_name && <Text style={kit.text}>{settlement.customer_name}</Text>}
            <Text style={kit.muted}>{`${t('mobile.dist.sign_here')} ✍`}</Text>
          </>
        )}
      </Tap>
      {onPress && (
        <View style={s.note}>
          <Icon name="map-marker-outline" size={18} color={colors.textMuted} />
          <Text style={[kit.muted, kit.fill]}>
            {[
              needed && t('mobile.dist.sign_needed'),
              t(settlement.approval_required === false ? 'mobile.dist.sign_note_at_once' : 'mobile.dist.sign_note'),
            ]
              .filter(Boolean)
              .join(' ')}
          </Text>
        </View>
      )}
    </>
  );
}

const s = StyleSheet.create({
  box: {
    minHeight: 96,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    padding: 12,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: colors.inputBorder,
    borderRadius: 14,
    backgroundColor: colors.surface,
  },
  signature: { width: '100%', height: 120, backgroundColor: colors.surface },
  note: { flexDirection: 'row', gap: 8 },
});
