import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDate, joined, money, unbroken } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { ListedDeal } from '../records';
import { StagePill } from './stagePill';

/** A deal in a list. A press opens its card. */
export function DealRow({ deal }: { deal: ListedDeal }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, mrr, one_off, expected_close } = deal;
  const figures = joined(
    numberOf(mrr) > 0 && `${money(mrr)} / ${t('crm.deal.per.month')}`,
    numberOf(one_off) > 0 && `${t('crm.deal.t_one_off')} ${money(one_off)}`,
    expected_close && `${t('crm.deal.expected_close')}: ${fmtDate(expected_close)}`,
  );
  return (
    <ListRow
      title={deal.title}
      lines={1}
      subtitle={joined(deal.doc_no, deal.party, deal.owner_name)}
      onPress={() => router.navigate({ pathname: '/crm/deal/[id]', params: { id } })}
    >
      <StagePill deal={deal} />
      {!!figures && <Text style={kit.muted}>{unbroken(figures)}</Text>}
      {deal.overdue_close && <Text style={kit.error}>{t('crm.overdue')}</Text>}
    </ListRow>
  );
}
