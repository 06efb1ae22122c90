import { StyleSheet, Text, View } from 'react-native';
import Svg, { Rect } from 'react-native-svg';
import { colors, fonts } from '@/ui/theme';
import type { ReceiptLabel } from '../traces';
import { barcodeOf, barsOf, code128, type LabelTexts } from './pdf';

/** The label as it will be printed, with the same bars. */
export function LabelPreview({ label, texts }: { label: ReceiptLabel; texts: LabelTexts }) {
  const { value, text, gs1 } = barcodeOf(label);
  const { bars, modules } = barsOf(value ? code128(value, gs1) : []);
  return (
    <View style={s.label}>
      <Text style={s.name} numberOfLines={2} allowFontScaling={false}>
        {label.product_name}
      </Text>
      <Row left={`${texts.lot}: ${label.lot_no || '-'}`} right={texts.qty} />
      <Row
        left={`${texts.produced}: ${texts.produced_at}`}
        right={texts.expiry_date && `${texts.expiry}: ${texts.expiry_date}`}
      />
      <View style={s.code}>
        {modules > 0 && (
          <Svg width="100%" height={44} viewBox={`0 0 ${modules} 44`} preserveAspectRatio="none">
            {bars.map(({ x, width }) => (
              <Rect key={x} x={x} y={0} width={width} height={44} fill="#000000" />
            ))}
          </Svg>
        )}
        <Text style={s.digits} numberOfLines={1} adjustsFontSizeToFit allowFontScaling={false}>
          {text}
        </Text>
      </View>
    </View>
  );
}

const Row = ({ left, right }: { left: string; right: string }) => (
  <View style={s.row}>
    <Text style={s.text} allowFontScaling={false}>
      {left}
    </Text>
    {right !== '' && (
      <Text style={s.text} allowFontScaling={false}>
        {right}
      </Text>
    )}
  </View>
);

const s = StyleSheet.create({
  label: {
    alignSelf: 'center',
    width: 290,
    maxWidth: '100%',
    height: 200,
    padding: 10,
    gap: 4,
    backgroundColor: '#FFFFFF',
    borderWidth: 1,
    borderColor: colors.border,
  },
  name: { ...fonts.bodyBold, fontSize: 16, color: '#000000' },
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
  text: { ...fonts.body, flexShrink: 1, fontSize: 12, color: '#000000' },
  code: { flex: 1, justifyContent: 'flex-end', gap: 3 },
  digits: { ...fonts.mono, fontSize: 11, color: '#000000', textAlign: 'center' },
});
