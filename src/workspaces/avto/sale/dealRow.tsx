import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDate, joined, money, unbroken } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, toneOf } from '@/ui/theme';
import { carTitle } from '../cars';
import type { ListedDeal } from '../deals';
import { DEAL_TONE, isOpenDeal } from '../salesKit';

/** A car's sale, with what is still to be paid and what the owner says to its price. */
export function DealRow({ deal }: { deal: ListedDeal }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, doc_no, status, vehicle, customer, created_at, price, balance, approval_status } = deal;
  return (
    <Panel
      pad={12}
      gap={4}
      onPress={() => router.navigate(`/avto/sales/deal/${encodeURIComponent(id)}`)}
      title={(vehicle && carTitle(vehicle)) || doc_no}
      right={<Pill label={codeText('salesA.ds_', status)} tone={toneOf(DEAL_TONE, status)} />}
    >
      <Text style={kit.muted}>{joined(doc_no, customer?.name, created_at && fmtDate(created_at))}</Text>
      <View style={s.sums}>
        <Text style={kit.amount}>{unbroken(money(price))}</Text>
        {isOpenDeal(status) && (
          <Text style={[kit.muted, numberOf(balance) > 0 && s.owed]}>
            {unbroken(`${t('salesA.balance')}: ${money(balance)}`)}
          </Text>
        )}
      </View>
      {approval_status === 'pending' && <Text style={s.owed}>{`⏳ ${t('salesA.waiting_owner')}`}</Text>}
      {approval_status === 'rejected' && <Text style={kit.error}>{`✗ ${t('salesA.rejected')}`}</Text>}
    </Panel>
  );
}

const s = StyleSheet.create({
  sums: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', alignItems: 'baseline', gap: 8 },
  owed: { ...kit.muted, color: colors.warning },
});
