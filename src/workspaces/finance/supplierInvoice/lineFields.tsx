import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Across, ChoiceChips, Field } from '@/ui/form';
import { money, serverQty } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { oneMark } from '@/ui/numbers';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { CampaignChoice } from './campaigns';
import { amountsOf, type InvoiceLine, oneAtLeast } from './form';

const VAT_RATES = ['18', '0'] as const;

type Props = {
  no: number;
  line: InvoiceLine;
  campaigns: CampaignChoice;
  /** It has just been added, so it is the next to be filled in. */
  fresh: boolean;
  onChange: (change: Partial<InvoiceLine>) => void;
  /** Null for the only one. */
  onRemove: (() => void) | null;
};

export function LineFields({ no, line, campaigns, fresh, onChange, onRemove }: Props) {
  const { t } = useTranslation();
  const { left } = line;
  const title = t('mobile.fin2.si.line_n', { n: no });
  const named = (label: string) => `${title}: ${label}`;
  return (
    <View style={styles.line}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{title}</Text>
        <Text style={kit.amount}>{money(amountsOf(line).net)}</Text>
        {onRemove && (
          <Square
            icon="trash-can-outline"
            name={t('mobile.fin2.si.remove_line')}
            color={colors.danger}
            onPress={onRemove}
          />
        )}
      </View>
      <Field
        label={t('mobile.fin2.si.description')}
        accessibilityLabel={named(t('mobile.fin2.si.description'))}
        value={line.text}
        onChangeText={(text) => onChange({ text })}
        autoFocus={fresh}
      />
      <Across>
        <DecimalField
          label={t('mobile.fin2.si.qty')}
          accessibilityLabel={named(t('mobile.fin2.si.qty'))}
          comma="first"
          value={line.qty}
          onChange={(qty) => onChange({ qty: oneMark(qty) })}
          onBlur={() => onChange({ qty: oneAtLeast(line.qty) })}
        />
        <MoneyField
          label={t('mobile.fin2.si.unit_price')}
          accessibilityLabel={named(t('mobile.fin2.si.unit_price'))}
          placeholder="0.00"
          value={line.unit_price}
          onChange={(unit_price) => onChange({ unit_price })}
        />
      </Across>
      {left && (
        <Text style={kit.muted}>
          {left.goods
            ? t('mobile.fin2.si.left_qty_on_po', { q: serverQty(left.value) })
            : t('mobile.fin2.si.left_on_po', { v: money(left.value) })}
        </Text>
      )}
      <ChoiceChips
        label={t('mobile.fin2.si.vat_rate')}
        options={VAT_RATES}
        selected={VAT_RATES.find((rate) => rate === line.vat_rate)}
        onSelect={(vat_rate) => onChange({ vat_rate })}
        labelOf={(rate) => `${rate}%`}
      />
      {campaigns && left?.goods && <Text style={kit.muted}>{t('mobile.fin2.si.goods_no_campaign')}</Text>}
      {campaigns && !left?.goods && (
        <>
          <ListField
            {...campaigns}
            title={t('mobile.fin2.si.campaign')}
            captioned
            selectedId={line.campaign}
            onSelect={(campaign) => onChange({ campaign })}
          />
          <Field
            label={t('mobile.fin2.si.ad_id')}
            accessibilityLabel={named(t('mobile.fin2.si.ad_id'))}
            value={line.ad}
            onChangeText={(ad) => onChange({ ad })}
            maxLength={60}
            autoCapitalize="none"
            autoCorrect={false}
          />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { gap: 10, paddingTop: 12, borderTopWidth: 1, borderTopColor: colors.border },
});
