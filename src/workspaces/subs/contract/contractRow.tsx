import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fmtDate, joined, money, unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import type { ListedContract } from '../contracts';
import { isEnding, overdueText } from './facts';
import { SubsStatusPill } from './statusPill';

type Props = {
  contract: ListedContract;
  onPress: () => void;
  picked?: boolean;
  /** Without it there is nothing to tick. */
  onToggle?: () => void;
};

/** A contract in a list. */
export function ContractRow({ contract, onPress, picked = false, onToggle }: Props) {
  const { t } = useTranslation();
  const { doc_no, customer_name, customer_phone, owner_name, status, start_date, end_date, auto_renew } = contract;
  const name = customer_name ?? '—';
  const end = end_date ? fmtDate(end_date) + (auto_renew ? ' ↻' : '') : '…';
  const isLate = numberOf(contract.overdue_amount) > 0;
  return (
    <View style={[kit.card, s.row]}>
      {onToggle && (
        <Tap role="checkbox" on={picked} name={joined(name, doc_no)} onPress={onToggle} style={s.tick}>
          <TickBox on={picked} />
        </Tap>
      )}
      <Tap onPress={onPress} style={[s.main, onToggle && s.ticked]}>
        <View style={s.head}>
          <Text style={[kit.title, kit.fill]} numberOfLines={3}>
            {name}
          </Text>
          <View style={s.sum}>
            <Text style={kit.amount}>{unbroken(money(contract.mrr))}</Text>
            <Text style={kit.muted}>{t('mobile.subs4.per_month')}</Text>
          </View>
          <Icon name="chevron-right" size={22} color={colors.textMuted} />
        </View>
        <Text style={kit.muted} numberOfLines={3}>
          {joined(doc_no, customer_phone, owner_name)}
        </Text>
        <Text style={[kit.muted, isEnding(contract) && s.ending]}>{`${fmtDate(start_date)} – ${end}`}</Text>
        <SubsStatusPill s={status} />
        {isLate && <Text style={kit.error}>{unbroken(overdueText(contract))}</Text>}
      </Tap>
    </View>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'stretch', borderRadius: 14 },
  tick: { width: 44, alignItems: 'center', justifyContent: 'center' },
  main: { flex: 1, gap: 2, padding: 12 },
  ticked: { paddingLeft: 0 },
  head: { flexDirection: 'row', gap: 8 },
  ending: { color: colors.warning },
  sum: { alignItems: 'flex-end', maxWidth: '40%' },
});
