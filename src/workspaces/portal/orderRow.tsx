import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import type { PortalOrder } from '@/core/portal';
import { money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { portalTone, usePortalStatus } from './shared';

export function OrderRow({ order: { id, doc_no, status, total } }: { order: PortalOrder }) {
  const { t } = useTranslation();
  const router = useRouter();
  const statusOf = usePortalStatus();
  return (
    <ListRow
      title={doc_no || t('portal.order')}
      badge={{ label: statusOf(status), tone: portalTone(status) }}
      value={money(total)}
      onPress={() => router.navigate({ pathname: '/portal/orders/[id]', params: { id } })}
    />
  );
}
