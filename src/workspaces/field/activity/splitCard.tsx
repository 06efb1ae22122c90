import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Range } from '@/ui/days';
import { money } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { toParams } from '@/ui/periodFilter';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, type Tone } from '@/ui/theme';
import { type ActivityTotals, SPLIT_LINES } from '../activity';
import { SPLIT_LOOKS, splitLabel } from './rules';

type SplitLineProps = {
  icon: IconName;
  tint: Tone;
  label: string;
  sub?: string;
  value: string;
  /** The colour of the value. */
  strong?: string;
  muted?: boolean;
  onPress?: Press;
};

export function SplitLine({ icon, tint, label, sub, value, strong, muted, onPress }: SplitLineProps) {
  const ink = muted && { color: colors.textMuted };
  return (
    <Tap onPress={onPress} style={s.line}>
      <IconTile icon={icon} tint={tint} size={32} />
      <View style={kit.fill}>
        <Text style={[kit.text, ink]}>{label}</Text>
        {sub && <Text style={kit.muted}>{sub}</Text>}
      </View>
      <Text style={[kit.amount, ink, strong !== undefined && { color: strong }]}>
        {value}
        {onPress && ' ›'}
      </Text>
    </Tap>
  );
}

type Props = { split: ActivityTotals['split']; range: Range; label: string };

/** The period's sales by how they were settled; each line leads to what it is made of. */
export function SplitCard({ split, range, label }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const lines = SPLIT_LINES.map((line) => ({ line, amount: numberOf(split?.[line]) }));
  if (!lines.some(({ amount }) => amount > 0)) return null;
  return (
    <Panel title={t('mobile.activity.split_title')} gap={2}>
      {lines.map(({ line, amount }) => {
        if (line === 'undelivered' && amount <= 0) return null;
        const open = () =>
          router.navigate({ pathname: '/field/activity-split', params: toParams({ m: line, ...range, label }) });
        return (
          <SplitLine
            key={line}
            {...SPLIT_LOOKS[line]}
            label={splitLabel(line)}
            sub={line === 'open' ? t('mobile.activity.s_open_sub') : undefined}
            value={money(amount)}
            strong={line === 'open' ? colors.warning : undefined}
            muted={line === 'undelivered' || line === 'old_debt'}
            onPress={amount > 0 ? open : undefined}
          />
        );
      })}
    </Panel>
  );
}

const s = StyleSheet.create({ line: { ...kit.row, minHeight: 46, paddingVertical: 4 } });
