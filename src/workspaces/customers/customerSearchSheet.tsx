/*
 * Joins the general search sheet to `searchPayCustomers` and draws each hit as a row with its
 * balance. A tap passes the whole record to `onPick`, not just an id, and the parent decides
 * through `visible` when the sheet goes away.
 */
import { useTranslation } from 'react-i18next';
import { money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { SearchSheet } from '@/ui/searchSheet';
import { TINT } from '@/ui/theme';
import { searchPayCustomers } from './customers';
import type { CustomerRow } from './records';

type Props = { visible: boolean; onPick: (customer: CustomerRow) => void; onClose: () => void };

/** Finds a customer by name or phone and shows what each owes. It stays open until its screen hides it. */
export function CustomerSearchSheet({ visible, onPick, onClose }: Props) {
  const { t } = useTranslation();
  return (
    <SearchSheet
      visible={visible}
      title={t('mobile.fin2.pay.customer')}
      placeholder={t('mobile.fin2.pay.search_customer')}
      none={t('mobile.fin2.pay.no_customers')}
      search={searchPayCustomers}
      wait={350}
      keep={false}
      keyOf={(one) => one.id}
      row={(one) => {
        // Colour alone tells the sign: 120 shows as 120 in red, -30 as 30 in green, and 0 shows no
        // amount.
        const balance = numberOf(one.current_balance);
        return (
          <InnerRow
            title={one.name || one.phone || '—'}
            sub={one.phone ?? undefined}
            value={balance === 0 ? undefined : money(Math.abs(balance))}
            color={TINT[balance > 0 ? 'red' : 'green'].fg}
            onPress={() => onPick(one)}
          />
        );
      }}
      onClose={onClose}
    />
  );
}
