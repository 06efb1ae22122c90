import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { inCurrency, joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { FxItemCard, itemKey, netByCurrency, Worth } from '@/workspaces/accounting/fx/items';
import { fetchFxCashBalances, fetchFxOpenItems } from '@/workspaces/accounting/revaluation';

const TYPES = ['receivable', 'payable'] as const;

/** Unpaid debts and money in other currencies, at the rates of a day. */
export default function FxOpenItemsScreen() {
  const { t } = useTranslation();
  const params = useParams<{ type?: string; party?: string }>();
  const now = useToday();
  const [picked, setPicked] = useState<string | null>(null); // null: today
  const [type, setType] = useState(TYPES.find((one) => one === params.type) ?? null);
  const day = picked ?? now;
  const filter = { on: day, item_type: type, party_id: params.party };
  const debts = useFresh(() => fetchFxOpenItems(filter), { question: JSON.stringify(filter) });
  const cash = useFresh(() => fetchFxCashBalances(day), { question: day });
  const items = debts.data?.items.filter((item) => item.item_type !== 'cash') ?? null;
  return (
    <ListFrame
      items={items}
      keyOf={itemKey}
      row={(item) => <FxItemCard item={item} />}
      head={
        <>
          <Text style={kit.muted}>{t('mobile.fin2.fx.open_intro')}</Text>
          <DateField sheet required label={t('mobile.fin2.cr.date')} value={day} onChange={setPicked} />
          <ChipSet
            options={[null, ...TYPES]}
            value={type}
            onChange={(one) => setType(one === type ? null : one)}
            labelOf={(one) => (one ? t(`mobile.fin2.fx.type_${one}`) : t('mobile.fin2.all'))}
            look="tint"
          />
          {netByCurrency(items ?? []).map(({ currency, foreign, manats }) => (
            <Pair
              key={currency}
              bold="both"
              label={t('mobile.fin2.fx.net_in', { cur: currency })}
              value={joined(inCurrency(foreign, currency), money(manats))}
            />
          ))}
        </>
      }
      foot={
        <>
          <SectionLabel>{t('mobile.fin2.fx.cash_title')}</SectionLabel>
          {cash.data?.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.fx.no_cash')}</Text>}
          {cash.data?.map(({ id, name, account_code, currency_code, open_fc, booked_azn, rate, azn_at_rate }) => (
            <Panel key={id} title={name} gap={4}>
              <Text style={kit.muted}>{joined(account_code, currency_code)}</Text>
              <Worth currency={currency_code} open={open_fc} booked={booked_azn} rate={rate} worth={azn_at_rate} />
            </Panel>
          ))}
          {!cash.data && <PageState inline error={cash.error} onRetry={() => cash.reload()} />}
        </>
      }
      error={debts.error}
      errorAbove
      empty={t('mobile.fin2.fx.no_open_items')}
      refreshing={debts.refreshing || cash.refreshing}
      onRefresh={() => Promise.all([debts.reload(true), cash.reload(true)])}
    />
  );
}
