import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { decimal } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import type { VanSaleFailure } from './rules';

/** Why the sale was not made, the reason first. */
export function FailureBox({ failure }: { failure: VanSaleFailure }) {
  const { t } = useTranslation();
  const lines = (): string[] => {
    switch (failure.kind) {
      case 'stock':
        return [
          t('pos.err.insufficient_stock'),
          ...failure.items.map(({ name, have, need }) =>
            t('mobile.field.van_short', { name, have: decimal(numberOf(have)), need: decimal(numberOf(need)) }),
          ),
        ];
      case 'credit': {
        const [available, requested] = [failure.available, failure.requested].map((v) => decimal(numberOf(v), 2));
        return [t('pos.err.credit_limit_exceeded'), t('pos.err.credit_limit_line', { available, requested })];
      }
      case 'blocked':
        return [t('pos.err.customer_blocked')];
      case 'not_yours':
        return [t('mobile.field.van_not_yours')];
      case 'other':
        return [failure.message];
    }
  };
  return (
    <ScrollView style={s.box}>
      <Notice tone="red">
        {lines().map((line, i) => (
          <Text key={line} style={[i === 0 ? kit.strong : kit.text, s.ink]} accessibilityLiveRegion="polite">
            {line}
          </Text>
        ))}
      </Notice>
    </ScrollView>
  );
}

const s = StyleSheet.create({ box: { flexGrow: 0, maxHeight: 150 }, ink: { color: TINT.red.fg } });
