import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { Duplicates } from '../records';

type Props = {
  of: Duplicates;
  hint?: string;
  /** Beside a lead: what can be done with it. */
  action?: (lead: Duplicates['leads'][number]) => ReactNode;
};

/** Leads and customers that may be the same person. */
export function DuplicatesPanel({ of: { leads, customers }, hint, action }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <Panel title={t('crm.dup_title')} fill="orange">
      {hint && <Text style={[kit.text, { color: colors.warning }]}>{hint}</Text>}
      {leads.map((lead) => (
        <View key={lead.id} style={kit.row}>
          <Tap
            role="link"
            onPress={() => router.navigate({ pathname: '/crm/lead/[id]', params: { id: lead.id } })}
            style={kit.fill}
          >
            <Text style={kit.link}>
              {`${joined(t('crm.dup_lead'), lead.doc_no, lead.company || lead.name, lead.phone)} ›`}
            </Text>
          </Tap>
          {action?.(lead)}
        </View>
      ))}
      {customers.map(({ id, name, phone }) => (
        <Text key={id} style={kit.text}>
          {joined(t('crm.dup_customer'), name, phone)}
        </Text>
      ))}
    </Panel>
  );
}
