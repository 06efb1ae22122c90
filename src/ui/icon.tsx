import MaterialCommunityIcons from '@expo/vector-icons/MaterialCommunityIcons';
import type { ComponentProps } from 'react';

export type IconName = ComponentProps<typeof MaterialCommunityIcons>['name'];

type Props = { name: IconName; size?: number; color?: string };

/** Decoration beside a text or a named button, so a screen reader passes it over. */
export const Icon = ({ name, size = 24, color }: Props) => (
  <MaterialCommunityIcons name={name} size={size} color={color} accessible={false} importantForAccessibility="no" />
);
