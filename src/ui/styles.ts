import { PixelRatio, StyleSheet } from 'react-native';
import { colors, fonts, spacing } from './theme';

/** The lines of a text that belongs on one: two for those who read with the phone's large type. */
export const ONE_LINE = PixelRatio.getFontScale() > 1.2 ? 2 : 1;

/** Text and layout styles that the components of the app spread and extend. */
export const kit = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  pad: { padding: spacing.md, gap: 12 },
  card: { borderRadius: 18, borderWidth: 1, borderColor: colors.border, backgroundColor: colors.surface },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  fill: { flex: 1 },
  /** Below a page, always in view. */
  foot: {
    gap: 8,
    paddingTop: 10,
    paddingHorizontal: 14,
    backgroundColor: colors.footer,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.border,
  },
  /** Above the bar with the buttons: one area with it, without a line between. */
  aboveBar: { marginBottom: -1, zIndex: 1 },
  divided: { borderTopWidth: 1, borderTopColor: colors.border },
  title: { ...fonts.bodyBold, fontSize: 16, color: colors.text },
  heading: { ...fonts.bodyBold, fontSize: 17, color: colors.text },
  text: { ...fonts.body, fontSize: 15, lineHeight: 21, color: colors.text },
  muted: { ...fonts.body, fontSize: 13.5, color: colors.textMuted },
  strong: { ...fonts.bodyBold, fontSize: 15, color: colors.text },
  amount: { ...fonts.bodyBold, fontSize: 15.5, color: colors.text, fontVariant: ['tabular-nums'] },
  error: { ...fonts.bodyMedium, fontSize: 14, color: colors.danger },
  link: { ...fonts.bodyBold, fontSize: 15, color: colors.primary },
});
