import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChipRow, SelectChip } from '@/ui/filters';
import { SearchBox } from '@/ui/form';
import { decimal } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { numberOf } from '@/ui/numbers';
import { PagedList } from '@/ui/pagedList';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { usePaged } from '@/ui/usePaged';
import { listSalesChannels, type SalesChannel } from '@/workspaces/sales/channels';

const STATUSES = ['all', 'active', 'inactive'] as const;

export default function SalesChannels() {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const [status, setStatus] = useState('all');
  const filter = { q: useDebounced(typed).trim(), active: status === 'all' ? undefined : status === 'active' };
  const list = usePaged((offset) => listSalesChannels(filter, offset), JSON.stringify(filter));
  return (
    <PagedList
      list={list}
      keyOf={({ id }) => id}
      row={(channel) => <ChannelRow channel={channel} />}
      empty={t('mobile.sales2.channels.empty')}
      head={
        <>
          <AddButton label={t('sales_channels.add')} to="/manage/sales/channels/new" />
          <SearchBox inset placeholder={t('mobile.sales2.channels.search')} value={typed} onChangeText={setTyped} />
          <ChipRow>
            <SelectChip
              title={t('common.filter_status')}
              options={STATUSES.map((id) => ({ id, label: t(`common.status_${id}`) }))}
              value={status}
              onChange={(id) => setStatus(id ?? 'all')}
              allId="all"
            />
          </ChipRow>
          {list.items && <Text style={kit.strong}>{t('mobile.sales2.channels.count', { count: list.total })}</Text>}
        </>
      }
    />
  );
}

function ChannelRow({ channel }: { channel: SalesChannel }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, name, commission_pct, active } = channel;
  return (
    <ListRow
      icon="storefront-outline"
      tint={active ? 'teal' : 'grey'}
      title={name}
      subtitle={t('mobile.sales2.channels.commission_line', { pct: decimal(numberOf(commission_pct)) })}
      badge={active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manage/sales/channels/[id]', params: { id } })}
    />
  );
}
