import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { errorIn } from '@/ui/errors';
import { inCurrency, joined, money } from '@/ui/format';
import { num, numberOf, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { fmtRate } from '@/workspaces/finance/rates';
import type { FxOpenItem } from '../revaluation';

/** A difference with its sign, in the colour of a gain or a loss. */
export function diffText(value: Amount | null | undefined) {
  const n = num(String(value ?? ''));
  const color = n > 0 ? TINT.green.fg : n < 0 ? TINT.red.fg : colors.textMuted;
  return { text: `${n > 0 ? '+' : ''}${money(n)}`, color };
}
/** The server tells losses above 0. */
export const lossText = (value: Amount) => diffText(-numberOf(value));

export const fxError = errorIn('mobile.fin2.fx.err_');

/** What is open in each currency: debts to the company less its own, in the order in which the currencies come. */
export function netByCurrency(items: readonly FxOpenItem[]) {
  const debts = items.filter((item) => item.item_type !== 'cash');
  return [...new Set(debts.map((item) => item.currency_code))].map((currency) => {
    const total = (field: 'open_fc' | 'booked_azn') =>
      sumMoney(
        debts
          .filter((item) => item.currency_code === currency)
          .map((item) => numberOf(item[field]) * (item.item_type === 'payable' ? -1 : 1)),
      );
    return { currency, foreign: total('open_fc'), manats: total('booked_azn') };
  });
}

/** An item is told from another by type and id together. */
export const itemKey = ({ item_type, item_id }: FxOpenItem) => `${item_type} ${item_id}`;

type WorthProps = {
  currency: string;
  open: Amount;
  booked: Amount;
  rate: Amount | null;
  worth: Amount | null;
};

/** What is open in a currency, as it is booked and at the rate of the day. */
export function Worth({ currency, open, booked, rate, worth }: WorthProps) {
  const { t } = useTranslation();
  return (
    <>
      <Pair label={t('mobile.fin2.fx.col_open_fc')} value={inCurrency(open, currency)} />
      <Pair label={t('mobile.fin2.fx.col_booked')} value={money(booked)} />
      <Pair label={t('mobile.fin2.fx.col_rate_on')} value={fmtRate(rate)} none="—" />
      <Pair label={t('mobile.fin2.fx.col_new')} value={money(worth)} />
    </>
  );
}

export function FxItemCard({ item }: { item: FxOpenItem }) {
  const { t } = useTranslation();
  const { item_type, party_name, doc_no, currency_code, open_fc, booked_azn, rate, new_azn, diff_azn } = item;
  const diff = diffText(diff_azn);
  return (
    <Panel
      title={party_name || '—'}
      right={<Text style={[kit.amount, { color: diff.color }]}>{diff.text}</Text>}
      gap={4}
    >
      <Text style={kit.muted}>{joined(t(`mobile.fin2.fx.type_${item_type}`), doc_no)}</Text>
      <Worth currency={currency_code} open={open_fc} booked={booked_azn} rate={rate} worth={new_azn} />
    </Panel>
  );
}
