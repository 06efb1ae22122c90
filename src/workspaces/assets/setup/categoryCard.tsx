import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { joined } from '@/ui/format';
import { dec } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFaLists } from '../lists';
import type { FaCategory } from '../settings';
import { localName, methodText, taxGroupText } from '../texts';
import { REQUIRED } from './category';

type Props = { category: FaCategory; onPress?: () => void };

/** The rules of a category at a glance. */
export function CategoryCard({ category, onPress }: Props) {
  const { t } = useTranslation();
  const { code, active, method, useful_life_months: months, salvage_pct, tax_group, asset_count } = category;
  const { data } = useFaLists();
  const accounts = REQUIRED.map(
    (name) => data?.accounts.find(({ id }) => id === category[`${name}_account_id`])?.code ?? '',
  );
  return (
    <Panel
      gap={3}
      title={code}
      right={<Pill tone={active ? 'green' : 'grey'} label={t(active ? 'mobile.fa3.active' : 'mobile.fa3.inactive')} />}
      onPress={onPress}
    >
      <Text style={kit.text}>{localName(category)}</Text>
      <Text style={kit.muted}>
        {joined(methodText(method), `${months} ${t('mobile.fa3.months')}`, `${dec(salvage_pct)}%`)}
      </Text>
      <Text style={kit.muted}>{accounts.join(' / ')}</Text>
      <Text style={kit.muted}>
        {joined(tax_group && taxGroupText(tax_group), `${t('mobile.fa3.assets_count')}: ${asset_count ?? 0}`)}
      </Text>
    </Panel>
  );
}
