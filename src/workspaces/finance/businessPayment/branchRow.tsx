import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { joined, money, unbroken } from '@/ui/format';
import { numberOf, roundMoney } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { ShareInput } from '../payment/shareInput';

type Props = {
  id: string;
  name: string;
  about: string;
  debt: number;
  advance: number;
  /** The payment is being corrected: the figures are those from before it. */
  corrects: boolean;
  share: string;
  onShare: (id: string, share: string) => void;
};

/** One branch: how it stands, what it gets, and how it stands then. */
export const BranchRow = memo(function BranchRow({ id, name, about, debt, advance, corrects, share, ...p }: Props) {
  const { t } = useTranslation();
  const after = roundMoney(debt - advance - roundMoney(numberOf(share)));
  const now = joined(
    `${t(corrects ? 'mobile.misc4.br.col_debt_before' : 'mobile.fin2.bp.col_debt')} ${money(debt)}`,
    advance > 0 &&
      `${t(corrects ? 'mobile.misc4.br.col_advance_before' : 'mobile.fin2.bp.col_advance')} ${money(advance)}`,
  );
  const then = after < 0 ? t('mobile.fin2.bp.advance', { amount: money(-after) }) : money(after);
  return (
    <View style={[kit.row, styles.row]}>
      <View style={kit.fill}>
        <Text style={kit.strong}>{name}</Text>
        {about ? <Text style={kit.muted}>{about}</Text> : null}
        <Text style={kit.muted}>{unbroken(now)}</Text>
        <Text style={[kit.muted, after < 0 && { color: TINT.green.fg }]}>
          {unbroken(`${t('mobile.fin2.bp.after')}: ${then}`)}
        </Text>
      </View>
      <ShareInput
        name={`${t('mobile.fin2.bp.share')} ${name}`}
        value={share}
        onChange={(text) => p.onShare(id, text)}
      />
    </View>
  );
});

const styles = StyleSheet.create({ row: { ...kit.divided, paddingTop: 8 } });
