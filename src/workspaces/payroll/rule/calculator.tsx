import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { ErrorLine } from '@/ui/errorLine';
import { Figure, Figures } from '@/ui/figure';
import { FormSection } from '@/ui/form';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { asFraction, dotted, isBadAmount, isBadNumber } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import { mask } from '@/workspaces/hr/kit';
import { lineName, PayLines } from '../payLines';
import { type PayPreview, type PayQuestion, previewPay } from '../rules';

export const START = { gross: '1500', exempt: '', sick: '', life: '', alimony: '', on: '' };

export const questionOf = ({ gross, exempt, sick, life, alimony, on }: typeof START): PayQuestion => ({
  gross: dotted(gross) || '0',
  exempt: dotted(exempt) || '0',
  sick: dotted(sick) || '0',
  life_insurance: dotted(life) || '0',
  on: on || null,
  ...(alimony.trim() && { alimony_type: 'PERCENTAGE', alimony_rate: asFraction(alimony) }),
});

/** What is left of a salary, and what it costs the company. */
export function Calculator({ head }: { head: ReactNode }) {
  const { t } = useTranslation();
  const [form, setForm] = useState(START);
  const set = (change: Partial<typeof START>) => setForm((all) => ({ ...all, ...change }));
  const [asked, ask] = useState(() => questionOf(START));
  const watch = JSON.stringify(asked);
  const { data, error, busy, reload } = useFresh(() => previewPay(asked), { focus: false, watch, errorText: hrErr });
  const calculate = () => {
    const question = questionOf(form);
    if (JSON.stringify(question) === watch) return reload();
    ask(question);
  };
  const money = (name: 'gross' | 'exempt' | 'sick' | 'life') => ({
    comma: 'first' as const,
    value: form[name],
    onChange: (typed: string) => set({ [name]: typed }),
  });
  const isReadable = !isBadAmount(form.gross, form.exempt, form.sick, form.life) && !isBadNumber(form.alimony);
  return (
    <PageScroll>
      {head}
      <FormSection icon="calculator-variant-outline" title={t('mobile.hr2.w.calculator')}>
        <MoneyField required label={t('mobile.hr2.w.gross')} {...money('gross')} />
        <MoneyField
          label={t('mobile.hr2.w.exempt_amount')}
          helper={t('mobile.hr2.w.exempt_amount_hint')}
          {...money('exempt')}
        />
        <MoneyField label={t('mobile.hr2.w.sick_pay')} {...money('sick')} />
        <MoneyField label={t('mobile.hr2.w.life_insurance')} {...money('life')} />
        <DecimalField
          comma="first"
          label={t('mobile.hr2.w.alimony_percent')}
          value={form.alimony}
          onChange={(alimony) => set({ alimony })}
        />
        <DateField sheet clearable label={t('mobile.hr2.w.on_date')} value={form.on} onChange={(on) => set({ on })} />
        <Button
          size="l"
          label={t('mobile.hr2.w.calculate')}
          busy={busy}
          disabled={!isReadable}
          onPress={async () => calculate()}
        />
        {error && <ErrorLine text={error} />}
      </FormSection>
      {data && <Result of={data} />}
    </PageScroll>
  );
}

function Result({ of }: { of: PayPreview }) {
  const { t } = useTranslation();
  return (
    <>
      <Figures across={2}>
        <Figure label={t('mobile.hr2.w.gross')} value={mask(of.gross)} />
        <Figure label={t('mobile.hr2.w.net_pay')} value={mask(of.net_pay)} color={TINT.green.fg} />
      </Figures>
      <Figure label={t('mobile.hr2.w.employer_cost')} value={mask(of.employer_cost)} />
      <PayLines lines={of.trace} titleOf={lineName} />
      <Panel>
        <Pair label={t('mobile.hr2.w.employee_total')} value={mask(of.employee_total)} bold="both" />
        <Pair label={t('mobile.hr2.w.employer_total')} value={mask(of.employer_total)} bold="both" />
        <Pair label={t('mobile.hr2.w.pr.regime')} value={of.rule_code} />
      </Panel>
    </>
  );
}
