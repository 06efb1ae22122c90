import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { money } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { type CardEntry, CardFields } from './cardFields';
import { onSplit, type Split, splitSums } from './tender';

type Props = {
  due: number;
  value: Split;
  onChange: (value: Split) => void;
  hasCustomer: boolean;
  online: boolean;
  accounts: readonly { id: string; name: string }[];
  card: CardEntry;
  onCard: (card: CardEntry) => void;
};

/** One sale, paid in several ways. */
export function SplitPanel({ due, value, onChange, hasCustomer, online, accounts, card, onCard }: Props) {
  const { t } = useTranslation();
  const sums = splitSums(value, due);
  const part = (field: keyof Split, label: string, editable = true) => (
    <MoneyField
      label={label}
      comma="all"
      decimals={99}
      placeholder="0.00"
      editable={editable}
      style={!editable && { opacity: 0.5 }}
      value={value[field]}
      onChange={(text) => onChange(onSplit(value, field, text, due, hasCustomer))}
    />
  );
  return (
    <View style={{ gap: 12 }}>
      {part('cash', t('mobile.pos2.pay_cash'))}
      {part('card', t('mobile.pos2.pay_card'))}
      {part('account', t('mobile.pos2.pay_credit'), hasCustomer)}
      {sums.over && <Text style={kit.error}>{t('mobile.pos2.split_over')}</Text>}
      {!hasCustomer && <Text style={kit.muted}>{t('mobile.pos2.select_customer_first')}</Text>}
      {sums.account > 0 && !online && <Text style={kit.error}>{t('mobile.pos2.credit_needs_online')}</Text>}
      {sums.card > 0 && <CardFields accounts={accounts} value={card} onChange={onCard} />}
      <Panel gap={2}>
        <Pair label={t('mobile.pos2.paid')} value={money(sums.paid)} />
        {sums.over ? null : sums.remaining > 0 ? (
          <Pair bold="both" label={t('mobile.pos.still_due')} value={money(sums.remaining)} color={colors.danger} />
        ) : (
          <Pair
            bold="both"
            label={t(sums.change > 0 ? 'mobile.pos.change' : 'mobile.pos2.balanced')}
            value={money(sums.change)}
          />
        )}
      </Panel>
    </View>
  );
}
