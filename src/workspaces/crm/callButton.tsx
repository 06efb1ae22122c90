import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';

type Props = {
  /** Without it the row stands alone. */
  onCall?: Press;
  first?: boolean;
  /** The row, given `first`: the line above it runs above the button, too. */
  children: (first: boolean | undefined) => ReactNode;
};

/** A row that opens somebody's card, and beside it the button that calls them. */
export function RowWithCall({ onCall, first, children }: Props) {
  const { t } = useTranslation();
  if (!onCall) return children(first);
  return (
    <View style={[kit.row, !first && kit.divided]}>
      <View style={kit.fill}>{children(true)}</View>
      <Tap name={t('mobile.crm.call')} onPress={onCall} style={s.button}>
        <Icon name="phone" size={22} color={colors.primaryText} />
      </Tap>
    </View>
  );
}

const s = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: TINT.green.fg,
  },
});
