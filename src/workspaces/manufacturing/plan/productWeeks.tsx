import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { dmy } from '@/ui/days';
import { joined, NONE, serverQty, uom } from '@/ui/format';
import { QtyField } from '@/ui/numberField';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import type { MpsRow, MpsWeek } from '../mps';
import { storedText } from './forecasts';

type Props = {
  row: MpsRow;
  /** What was typed for this product, by week. */
  typed: Readonly<Record<string, string>> | undefined;
  onType: (product: string, week: string, text: string) => void;
  readOnly: boolean;
};

/** A product's weeks. Typing into one draws no other product anew. */
export const ProductWeeks = memo(function ProductWeeks({ row, typed, onType, readOnly }: Props) {
  const { t } = useTranslation();
  return (
    <Panel title={row.product_name || NONE}>
      <Text style={kit.muted}>{t('mobile.mfg4.mps.on_hand', { qty: serverQty(row.on_hand), uom: uom(row.uom) })}</Text>
      {row.weeks.map((week) => (
        <Week
          key={week.week_start}
          week={week}
          typed={typed?.[week.week_start]}
          onType={(text) => onType(row.product_id, week.week_start, text)}
          readOnly={readOnly}
        />
      ))}
    </Panel>
  );
});

type WeekProps = { week: MpsWeek; typed: string | undefined; onType: (text: string) => void; readOnly: boolean };

function Week({ week, typed, onType, readOnly }: WeekProps) {
  const { t } = useTranslation();
  const name = t('mobile.mfg4.mps.week_no', { n: week.week_no });
  const fact = (row: 'confirmed' | 'scheduled' | 'safety' | 'projected' | 'suggested') => {
    const label = t(`mobile.mfg4.mps.row.${row}`);
    return `${label}: ${serverQty(week[row])}`;
  };
  return (
    <View style={[s.week, kit.divided]}>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.strong}>{joined(name, dmy(week.week_start).slice(0, 5))}</Text>
          <Text style={kit.muted}>{t('mobile.mfg4.mps.row.forecast')}</Text>
        </View>
        <View style={s.cell}>
          <QtyField
            accessibilityLabel={`${t('mobile.mfg4.mps.row.forecast')} ${name}`}
            placeholder={week.forecast_manual ? undefined : serverQty(week.forecast)}
            value={typed ?? storedText(week)}
            onChange={onType}
            editable={!readOnly}
            terse
            style={[s.input, typed !== undefined ? s.typed : week.forecast_manual && s.manual]}
          />
        </View>
      </View>
      <Text style={kit.muted}>{joined(fact('confirmed'), fact('scheduled'), fact('safety'))}</Text>
      <View style={s.foot}>
        <Text style={numberOf(week.projected) < 0 ? s.short : kit.muted}>{fact('projected')}</Text>
        <Text style={numberOf(week.suggested) > 0 ? s.suggested : kit.muted}>{fact('suggested')}</Text>
      </View>
    </View>
  );
}

/** What the colours of the cells mean. */
export function Legend() {
  const { t } = useTranslation();
  return (
    <View style={{ gap: 6 }}>
      {(['manual', 'unsaved'] as const).map((name) => (
        <View key={name} style={kit.row}>
          <View style={[s.swatch, name === 'manual' ? s.manual : s.typed]} />
          <Text style={kit.muted}>{t(`mobile.mfg4.mps.legend_${name}`)}</Text>
        </View>
      ))}
      <Text style={kit.muted}>{t('mobile.mfg4.mps.clear_hint')}</Text>
    </View>
  );
}

const s = StyleSheet.create({
  week: { gap: 4, paddingVertical: 8 },
  cell: { width: 112 },
  input: { textAlign: 'right' },
  typed: { backgroundColor: TINT.blue.bg, borderColor: TINT.blue.fg },
  manual: { backgroundColor: TINT.orange.bg, borderColor: TINT.orange.fg },
  foot: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: 12 },
  short: { ...kit.strong, fontSize: 13.5, color: colors.danger },
  suggested: { ...kit.strong, fontSize: 13.5, color: colors.primary },
  swatch: { width: 22, height: 16, borderRadius: 5, borderWidth: 1 },
});
