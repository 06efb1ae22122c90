import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useStore } from 'zustand';
import { uom } from '@/ui/format';
import { DecimalField } from '@/ui/numberField';
import { returnScanFocus } from '@/ui/scanFocus';
import { useTextInput } from '@/ui/strayCodes';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { fmtDiff, isBlank, rowDiff } from './rows';
import type { CountSession } from './session';

type Props = { session: CountSession; product: string; editable: boolean; locked: boolean };

/** One counted product. It reads its own record: what is typed here draws no other card. */
export function CountCard({ session, product, editable, locked }: Props) {
  const { t } = useTranslation();
  const row = useStore(session.store, (count) => count.records.get(product)?.row);
  const marked = useStore(session.store, (count) => count.marked.includes(product));
  if (!row) return null;
  const { name, unit, barcode, qty, system, reason } = row;
  const diff = rowDiff(row);
  const wrong = qty.trim() !== '' && isBlank(qty);
  return (
    <View style={[kit.card, s.card, marked && s.marked]}>
      <Text style={kit.title} numberOfLines={1}>
        {name}
      </Text>
      <Text style={kit.muted} numberOfLines={1}>
        {barcode || uom(unit)}
      </Text>
      <View style={s.cells}>
        <View style={s.cell}>
          <Text style={s.caption}>{t('mobile.count.col_system')}</Text>
          <Text style={s.figure}>{system ?? '—'}</Text>
        </View>
        <View style={s.cell}>
          <Text style={s.caption}>{t('mobile.count.col_counted')}</Text>
          {editable ? (
            <View style={s.typed}>
              <DecimalField
                accessibilityLabel={`${name}: ${t('mobile.count.col_counted')}`}
                style={s.qty}
                terse
                isBad={() => wrong}
                value={qty}
                onChange={(text) => session.setQty(product, text)}
                onSubmitEditing={returnScanFocus}
                editable={!locked}
              />
            </View>
          ) : (
            <Text style={s.figure}>{qty || '—'}</Text>
          )}
        </View>
        <View style={s.cell}>
          <Text style={s.caption}>{t('mobile.count.col_diff')}</Text>
          <Text style={[s.figure, { color: !diff ? colors.textMuted : diff > 0 ? TINT.green.fg : colors.danger }]}>
            {fmtDiff(diff)}
          </Text>
        </View>
      </View>
      {wrong && <Text style={kit.error}>{t('mobile.crm2.bad_number')}</Text>}
      {editable && !!diff && <Reason session={session} product={product} reason={reason} locked={locked} />}
      {!editable && reason.trim() !== '' && (
        <Text style={kit.text}>{`${t('mobile.count.line_reason')}: ${reason}`}</Text>
      )}
    </View>
  );
}

function Reason({ session, product, reason, locked }: Omit<Props, 'editable'> & { reason: string }) {
  const { t } = useTranslation();
  const common = useStore(session.store, (count) => count.reason.trim());
  const typing = useTextInput({
    value: reason,
    onChangeText: (text) => session.setRowReason(product, text),
    onSubmitEditing: returnScanFocus,
  });
  return (
    <View style={kit.row}>
      <Text style={s.caption}>{t('mobile.count.line_reason')}</Text>
      <TextInput
        accessibilityLabel={t('mobile.count.line_reason')}
        style={[s.input, kit.fill]}
        value={reason}
        {...typing}
        editable={!locked}
        placeholder={common || t('mobile.count.line_reason_placeholder')}
        placeholderTextColor={colors.textMuted}
      />
    </View>
  );
}

const s = StyleSheet.create({
  card: { gap: 6, paddingHorizontal: 12, paddingVertical: 10 },
  marked: { borderColor: TINT.green.fg, backgroundColor: TINT.green.bg },
  cells: { flexDirection: 'row', gap: 8 },
  cell: { flex: 1, gap: 2, alignItems: 'center' },
  caption: { ...fonts.body, fontSize: 12.5, lineHeight: 16, color: colors.textMuted },
  figure: { ...kit.amount, lineHeight: 44 },
  input: {
    ...fonts.body,
    minWidth: 0, // a browser's field is wider than a small phone has room for
    minHeight: 44,
    paddingHorizontal: 10,
    paddingVertical: 4,
    fontSize: 15,
    color: colors.text,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    borderRadius: 10,
    outlineColor: colors.primary,
  },
  typed: { alignSelf: 'stretch' },
  qty: { ...fonts.bodyBold, minWidth: 0, textAlign: 'center' },
});
