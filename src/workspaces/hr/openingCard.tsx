import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { Icon } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';

type Props = {
  title: string;
  right?: ReactNode;
  dim?: boolean;
  /** Opens the card's form. */
  onPress?: Press;
  /** Buttons of their own. */
  foot?: ReactNode;
  children?: ReactNode;
};

export const OpeningCard = ({ title, right, dim, onPress, foot, children }: Props) => (
  <Panel dim={dim}>
    <Tap onPress={onPress} style={{ gap: 6 }}>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill]}>{title}</Text>
        {typeof right === 'string' ? <Text style={kit.amount}>{right}</Text> : right}
        {onPress && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
      </View>
      {children}
    </Tap>
    {foot ? <View style={kit.wrap}>{foot}</View> : null}
  </Panel>
);
