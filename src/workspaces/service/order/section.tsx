import { type Href, useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import type { IconName } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';

type SectionProps = {
  title: string;
  /** Leads to where something is added or changed. */
  add?: { to: Href; label?: string; icon?: IconName } | false;
  /** What is said while there is nothing in it. */
  empty?: string | false;
  children?: ReactNode;
};

export function Section({ title, add, empty, children }: SectionProps) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <Panel
      title={title}
      right={
        add && (
          <Button
            size="s"
            look="soft"
            leads
            icon={add.icon ?? 'plus'}
            label={add.label ?? t('mobile.svc2.add')}
            onPress={() => router.navigate(add.to)}
          />
        )
      }
    >
      {children}
      {empty && <Text style={kit.muted}>{empty}</Text>}
    </Panel>
  );
}

type LineProps = {
  first: boolean;
  title: string;
  sub?: string;
  value?: string;
  /** What can be done with it, below its texts. */
  children?: ReactNode;
  onRemove?: () => Promise<unknown>;
};

/** A line of a section. */
export function Line({ first, title, sub, value, children, onRemove }: LineProps) {
  const { t } = useTranslation();
  return (
    <InnerRow
      first={first}
      title={title}
      sub={sub}
      subLines={3}
      value={value}
      right={onRemove && <Bin name={`${t('common.delete')}: ${title}`} onPress={onRemove} />}
    >
      {children && <View style={[kit.wrap, { paddingTop: 6 }]}>{children}</View>}
    </InnerRow>
  );
}
