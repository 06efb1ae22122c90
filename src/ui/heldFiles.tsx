import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { type HeldFile, removeHeld, useHeldFiles } from '@/core/heldFiles';
import { RemoteImage } from '@/platform/remoteImage';
import { Bin } from './bin';
import { Button } from './button';
import { ask } from './dialog';
import { Icon } from './icon';
import { kit } from './styles';
import { colors } from './theme';

type Props = {
  /** As of `holdFile`. */
  place: string;
  /** Where several parts of a card have files: those of this one. */
  only?: (one: HeldFile) => boolean;
  /** What a file is called; its own name without this. */
  nameOf?: (one: HeldFile) => string;
  /** Sends it once more, by `sendHeld`. */
  onSend: (one: HeldFile) => void | Promise<unknown>;
};

/** The photos and files of a record that are still to be sent. Nothing when there are none. */
export function HeldFiles({ place, only = () => true, nameOf = ({ file }) => file.name, onSend }: Props) {
  const { t } = useTranslation();
  const held = useHeldFiles(place).filter(only);
  const remove = async (one: HeldFile) => {
    const message = t('mobile.ui.held_remove_hint');
    if (await ask({ title: t('mobile.ui.held_remove_q'), message, yes: t('common.delete'), danger: true })) {
      removeHeld(one);
    }
  };
  return held.map((one) => (
    <View key={one.key} style={s.row}>
      <View style={s.picture}>
        {one.file.type.startsWith('image/') ? (
          <RemoteImage uri={one.file.uri} />
        ) : (
          <Icon name="file-outline" size={24} color={colors.textMuted} />
        )}
      </View>
      <View style={s.text}>
        <Text style={kit.title} numberOfLines={1} ellipsizeMode="middle">
          {nameOf(one)}
        </Text>
        <Text style={[kit.muted, !one.sending && s.waits]}>
          {t(one.sending ? 'mobile.ui.held_sending' : 'mobile.ui.held_waits')}
        </Text>
      </View>
      {one.sending ? (
        <ActivityIndicator color={colors.primary} />
      ) : (
        <>
          <Button size="s" look="soft" label={t('mobile.ui.held_again')} onPress={() => onSend(one)} />
          <Bin name={`${t('common.delete')}: ${nameOf(one)}`} onPress={() => remove(one)} />
        </>
      )}
    </View>
  ));
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10, minHeight: 52 },
  picture: {
    width: 44,
    height: 44,
    overflow: 'hidden',
    borderRadius: 8,
    backgroundColor: colors.well,
    alignItems: 'stretch',
    justifyContent: 'center',
  },
  text: { flexGrow: 1, flexShrink: 1, flexBasis: 110 },
  waits: { color: colors.warning },
});
