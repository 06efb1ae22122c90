import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { PermissionGroup } from '../roles';
import { moduleLabel, type Permission, permissionLabel } from './permissions';

type Props = {
  groups: readonly PermissionGroup[];
  /** All are open, as while something is searched for. */
  open: boolean;
  /** What the head of a group tells at its end. */
  countOf: (codes: string[]) => { text: string; on: boolean };
  /** Above the permissions of an open group. */
  head?: (codes: string[]) => ReactNode;
  row: (permission: Permission) => ReactNode;
};

/** The permissions by module; a press opens one module and closes the last. */
export function PermissionGroups({ groups, open: allOpen, countOf, head, row }: Props) {
  const [opened, setOpened] = useState<string | null>(null);
  return (
    <View>
      {groups.map(({ module, permissions }, i) => {
        const open = allOpen || module === opened;
        const codes = permissions.map(({ code }) => code);
        const count = countOf(codes);
        return (
          <View key={module} style={i > 0 && kit.divided}>
            <Tap onPress={() => setOpened(module === opened ? null : module)} style={s.head}>
              <Icon name={open ? 'chevron-down' : 'chevron-right'} size={22} color={colors.textMuted} />
              <Text style={[kit.strong, kit.fill]}>{moduleLabel(module)}</Text>
              <Text style={[kit.muted, count.on && s.on]}>{count.text}</Text>
            </Tap>
            {open && head?.(codes)}
            {open && permissions.map((one) => <View key={one.code}>{row(one)}</View>)}
          </View>
        );
      })}
    </View>
  );
}

export const PermissionName = ({ permission }: { permission: Permission }) => (
  <View style={kit.fill}>
    <Text style={kit.text}>{permissionLabel(permission)}</Text>
    <Text style={kit.muted}>{permission.code}</Text>
  </View>
);

const s = StyleSheet.create({
  head: { ...kit.row, gap: 8, minHeight: 48 },
  on: { color: colors.primary },
});
