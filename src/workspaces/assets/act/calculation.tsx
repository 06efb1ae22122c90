import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { unbroken } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { colors, fonts } from '@/ui/theme';
import type { DisposalPreview, Settlement } from '../disposals';
import { GainLine } from '../kit';
import { amt, fmtMonth } from '../texts';
import { disposalLines } from './rules';

type Props = {
  found: DisposalPreview;
  /** Null when nothing is sold. */
  settlement: Settlement | null;
  isInUse: boolean;
  isOwner: boolean;
};

/** What a disposal comes to, and the entry that it makes. */
export function Calculation({ found, settlement, isInUse, isOwner }: Props) {
  const { t } = useTranslation();
  const lines = disposalLines(found, isInUse, settlement && t(`mobile.fa3.settle_acc.${settlement}`));
  return (
    <>
      <Pair label={t('mobile.fa3.cost')} value={amt(found.cost)} />
      <Pair
        label={t('mobile.fa3.accumulated_incl', { month: fmtMonth(found.last_month) })}
        value={amt(found.accumulated)}
      />
      {numberOf(found.catch_up_total) > 0 && (
        <Pair label={t('mobile.fa3.catch_up', { n: found.catch_up.length })} value={amt(found.catch_up_total)} />
      )}
      <Pair bold="both" label={t('mobile.fa3.nbv')} value={amt(found.nbv)} />
      {settlement && (
        <>
          <Pair label={t('mobile.fa3.sale_amount')} value={amt(found.amount_incl_vat)} />
          <Pair label={t(found.vat_payer ? 'mobile.fa3.vat_18' : 'mobile.fa3.no_vat')} value={amt(found.vat)} />
          <Pair label={t('mobile.fa3.net_amount')} value={amt(found.net)} />
        </>
      )}
      <GainLine value={found.gain_loss} />
      <View style={styles.entry}>
        {lines.map(({ side, account, amount }) => (
          <Text key={side + account} style={styles.line}>
            {`${t(`mobile.fin2.gl.${side}`)} ${account} ${unbroken(amt(amount))}`}
          </Text>
        ))}
      </View>
      {found.needs_approval && (
        <Notice
          tone="orange"
          text={t(isOwner ? 'mobile.fa3.needs_approval_owner' : 'mobile.fa3.needs_approval', {
            amount: amt(found.approval_amount),
          })}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  entry: { gap: 3, padding: 10, borderRadius: 10, backgroundColor: colors.well },
  line: { ...fonts.mono, fontSize: 13.5, color: colors.text },
});
