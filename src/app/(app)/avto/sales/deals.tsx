import { useTranslation } from 'react-i18next';
import { AddButton } from '@/ui/listKit';
import { SearchList } from '@/ui/searchList';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { fetchDeals, type ListedDeal } from '@/workspaces/avto/deals';
import { avtoErr } from '@/workspaces/avto/errors';
import { DealRow } from '@/workspaces/avto/sale/dealRow';
import { type DealStatus, OPEN_DEALS } from '@/workspaces/avto/salesKit';

/** The states that each chip asks for. */
const ASKED = {
  open: OPEN_DEALS,
  delivered: ['delivered'],
  cancelled: ['cancelled'],
  all: [],
} as const satisfies Record<string, readonly DealStatus[]>;
const FILTERS = Object.keys(ASKED) as (keyof typeof ASKED)[];

export default function SalesDeals() {
  const { t } = useTranslation();
  return (
    <SearchList
      load={(q, chip) => fetchDeals({ q, statuses: ASKED[chip] })}
      rowsOf={(deals: ListedDeal[]) => deals}
      keyOf={(deal) => deal.id}
      row={(deal) => <DealRow deal={deal} />}
      filters={FILTERS}
      first="open"
      labelOf={(chip) => t(`salesA.df_${chip}`)}
      placeholder={t('salesA.deal_search_ph')}
      head={() => (
        <>
          <AvtoTabs active="s_deals" />
          <AddButton icon="file-sign" label={t('salesA.new_deal')} to="/avto/sales/deal/new" />
        </>
      )}
      empty={t('salesA.no_deals')}
      errorText={avtoErr}
    />
  );
}
