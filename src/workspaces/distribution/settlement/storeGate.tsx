import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ownText } from '@/ui/errors';
import { money } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { setParams, useParams } from '@/ui/useParams';
import { PickList } from '@/workspaces/customers/pickList';
import { type DepositRow, fetchDeposits } from '../settlements';

const loadStores = async () => (await fetchDeposits('all')).rows;

/** A flow with a shop that holds the company's goods. */
export function StoreGate({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const { store, id } = useParams<{ store?: string; id?: string }>();
  const named = Boolean(store || id);
  const { data, error, reload } = useFresh(named ? null : loadStores, { focus: false, errorText: ownText });
  if (named) return children;
  return (
    <PickList<DepositRow>
      rows={data}
      error={error}
      onRetry={reload}
      keyOf={({ store_id }) => store_id}
      textsOf={({ customer_name, store_name }) => [customer_name, store_name]}
      none={() => t('mobile.field.no_deposit')}
      row={({ store_id, store_name, customer_name, value }) => (
        <ListRow
          avatar={customer_name || store_name}
          title={customer_name || store_name}
          subtitle={customer_name ? store_name : null}
          subLines={3}
          value={money(value)}
          onPress={() => setParams({ store: store_id })}
        />
      )}
    />
  );
}
