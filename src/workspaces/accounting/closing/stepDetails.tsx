import { useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { fmtDate, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { type ClosingStep, stepFigures } from '../closingSteps';

type Sums = Record<string, Amount | undefined>;
const SUMS: Record<string, [label: ParseKeys, figure: string][]> = {
  vat: [
    ['mobile.acc3.close.vat_output', 'output_vat'],
    ['mobile.acc3.close.vat_input', 'input_recoverable'],
    ['mobile.acc3.close.vat_payable', 'payable'],
  ],
  pnl_close: [
    ['mobile.acc3.close.revenue', 'revenue'],
    ['mobile.acc3.close.expense', 'expense'],
    ['mobile.acc3.close.result_label', 'result'],
  ],
};

/** The figures behind what a step has found. */
export function StepDetails({ step }: { step: ClosingStep }) {
  const { t } = useTranslation();
  const router = useRouter();
  const figures = stepFigures(step);
  if (!figures) return null;
  const sum = (value: Amount | undefined) => money(numberOf(value ?? 0));

  if (step.code === 'rates')
    return Object.entries((figures.missing ?? {}) as Record<string, string[]>).map(([currency, days]) => (
      <Text key={currency} style={kit.muted}>
        <Text style={[kit.strong, fonts.mono]}>{currency}</Text>
        {`: ${days.map(fmtDate).join(', ')}`}
      </Text>
    ));
  if (step.code === 'documents') {
    const count = (name: string) => String(Math.round(numberOf((figures[name] ?? 0) as Amount)));
    const journal = (status: string) =>
      router.navigate({ pathname: '/manage/finance/accounting/journal', params: { status } });
    return (
      <>
        <Pair
          label={t('mobile.acc3.close.doc_draft')}
          value={count('draft')}
          icon="file-edit-outline"
          onPress={() => journal('draft')}
        />
        <Pair
          label={t('mobile.acc3.close.doc_pending_approval')}
          value={count('pending_approval')}
          icon="check-decagram-outline"
          onPress={() => router.navigate('/manage/finance/accounting/approvals')}
        />
        <Pair
          label={t('mobile.acc3.close.doc_posting_error')}
          value={count('posting_error')}
          icon="alert-circle-outline"
          onPress={() => journal('posting_error')}
        />
      </>
    );
  }
  if (step.code === 'subledgers')
    return (['ar', 'ap'] as const).map((side) => {
      const { subledger, gl, difference } = (figures[side] ?? {}) as Sums;
      const differs = numberOf(difference ?? 0) !== 0;
      return [
        <Text key={side} style={kit.strong}>
          {t(`mobile.acc3.close.${side}`)}
        </Text>,
        <Pair key={`${side} sub`} label={t('mobile.acc3.close.subledger')} value={sum(subledger)} />,
        <Pair key={`${side} gl`} label={t('mobile.acc3.close.gl')} value={sum(gl)} />,
        <Pair
          key={`${side} diff`}
          label={t('mobile.acc3.close.diff')}
          value={sum(difference)}
          bold={differs ? 'value' : undefined}
          color={differs ? colors.danger : undefined}
        />,
      ];
    });
  return SUMS[step.code]?.map(([label, figure], i) => (
    <Pair key={figure} label={t(label)} value={sum((figures as Sums)[figure])} bold={i === 2 ? 'value' : undefined} />
  ));
}
