/*
 * Draws a template's visible elements as tinted, named boxes, scaled from millimetres to the
 * screen. All boxes come first and all names after them, so that no box covers a name. It shows
 * positions and sizes only, not the printed content.
 */
import { useTranslation } from 'react-i18next';
import { useWindowDimensions, View } from 'react-native';
import Svg, { Rect, Text } from 'react-native-svg';
import { colors, spacing } from '@/ui/theme';
import type { ElementType, LabelTemplate } from './pdf';

/**
 * Six digits are required, because "22" is appended for a faint fill.
 */
const INK: Record<ElementType, string> = {
  name: '#6366f1',
  barcode: '#0891b2',
  price: '#16a34a',
  unit: '#ea580c',
  plu: '#dc2626',
};

/** The label as boxes, in true proportion. */
export function LabelPreview({ template: { pageW, pageH, elements } }: { template: LabelTemplate }) {
  const { t } = useTranslation();
  // The tighter side decides: with 350 units of width left, a 58 × 40 label could grow by 6.03,
  // but 220 / 40 = 5.5 wins and it becomes 319 × 220.
  const s = Math.min((useWindowDimensions().width - 4 * spacing.md) / pageW, 220 / pageH);
  const shown = elements.filter((e) => e.visible);
  return (
    <View style={{ alignItems: 'center' }}>
      <Svg width={pageW * s} height={pageH * s}>
        <Rect width={pageW * s} height={pageH * s} fill="#FFFFFF" stroke={colors.border} strokeWidth={2} />
        {shown.map((e, i) => (
          <Rect
            key={`box${i}`}
            x={e.x * s}
            y={e.y * s}
            width={Math.max(1, e.w * s)}
            height={Math.max(1, e.h * s)}
            fill={`${INK[e.type]}22`}
            stroke={INK[e.type]}
          />
        ))}
        {shown.map((e, i) => (
          <Text
            key={`name${i}`}
            x={e.x * s + 3}
            y={e.y * s + Math.min(e.h * s - 2, 12)}
            fontSize={10}
            fontFamily="sans-serif"
            fill={INK[e.type]}
          >
            {t(`mobile.inv2.lbl.el_${e.type}`)}
          </Text>
        ))}
      </Svg>
    </View>
  );
}
