import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from './button';
import type { IconName } from './icon';
import { Notice } from './notice';
import { kit } from './styles';
import type { Press } from './tap';
import { fonts, TINT } from './theme';

type Props = {
  title?: string;
  /** What the server did not take, and why. */
  text?: string;
  action?: { label: string; icon?: IconName; onPress: Press };
  children?: ReactNode;
};

/** Work that the server has refused: it is in no books, so whoever did it has to know. */
export function Unsent({ title, text, action, children }: Props) {
  return (
    <View style={s.unsent}>
      <Notice tone="red" icon="cloud-alert-outline">
        {title && <Text style={[fonts.bodyBold, { color: TINT.red.fg }]}>{title}</Text>}
        {text && <Text style={[kit.muted, { color: TINT.red.fg }]}>{text}</Text>}
        {children}
        {action && <Button {...action} size="s" look="line" tone="red" />}
      </Notice>
    </View>
  );
}

const s = StyleSheet.create({ unsent: { paddingBottom: 8 } });
