import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { today } from '@/ui/days';
import { rangeLabel } from '@/ui/filters';
import { SearchBox } from '@/ui/form';
import { joined } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { AddButton } from '@/ui/listKit';
import { PagedList } from '@/ui/pagedList';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { usePaged } from '@/ui/usePaged';
import type { Promotion } from '@/workspaces/pos/till';
import { usePromoLookups, usePromoText } from '@/workspaces/promotions/lookups';
import { listPromotions, PROMO_STATUS_TONE, PROMO_TYPE_TINT, promoStatus } from '@/workspaces/promotions/promotions';

const ICONS: Record<string, IconName> = {
  coupon: 'ticket-percent-outline',
  bogo: 'gift-outline',
  spend_free: 'cart-heart',
};

export default function Promotions() {
  const { t } = useTranslation();
  const router = useRouter();
  const mayWrite = useAuthStore((session) => hasPerm(session.claims, 'catalog.write'));
  const mayReport = useAuthStore((session) => hasPerm(session.claims, 'catalog.write', 'reports.view'));
  const [typed, setTyped] = useState('');
  const q = useDebounced(typed).trim();
  const [day] = useState(today);
  const list = usePaged((offset) => listPromotions(q, offset), q);
  const { productName, categoryName } = usePromoLookups();
  const { target, benefit } = usePromoText(productName, categoryName);

  const row = (promotion: Promotion) => {
    const { id, name, promo_type, starts_at, ends_at } = promotion;
    const status = promoStatus(promotion, day);
    return (
      <ListRow
        icon={ICONS[promo_type] ?? 'sale'}
        tint={PROMO_TYPE_TINT[promo_type] ?? 'purple'}
        title={name}
        subtitle={joined(
          codeText('mobile.sales2.promo.type_', promo_type),
          target(promotion),
          rangeLabel(starts_at ?? '', ends_at ?? ''),
        )}
        subLines={3}
        value={benefit(promotion)}
        badge={{ label: t(`mobile.sales2.promo.status_${status}`), tone: PROMO_STATUS_TONE[status] }}
        onPress={
          mayWrite ? () => router.navigate({ pathname: '/manage/sales/promotions/[id]', params: { id } }) : undefined
        }
      />
    );
  };
  return (
    <PagedList
      list={list}
      keyOf={({ id }) => id}
      row={row}
      empty={t('mobile.sales2.promo.empty')}
      head={
        <>
          {mayWrite && <AddButton label={t('mobile.sales2.promo.new_title')} to="/manage/sales/promotions/new" />}
          {mayReport && (
            <ListRow
              icon="chart-bar"
              tint="teal"
              title={t('nav.promo_report')}
              subtitle={t('mobile.sales2.promo.report_sub')}
              onPress={() => router.navigate('/manage/sales/promotions/report')}
            />
          )}
          <SearchBox
            inset
            placeholder={t('mobile.sales2.promo.search')}
            value={typed}
            onChangeText={setTyped}
            maxLength={100}
          />
          {list.items && <Text style={kit.strong}>{t('mobile.sales2.promo.count', { count: list.total })}</Text>}
        </>
      }
    />
  );
}
