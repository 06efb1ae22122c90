import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { i18n, textOf } from '@/i18n/i18n';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { fmtDate } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, type Tone, toneOf } from '@/ui/theme';
import { COST_METHODS, type CostDoc, type CostMethod } from './costing';
import { isPeriodStart, methodText } from './format';

const TONES: Record<CostMethod, Tone> = { avco: 'blue', fifo: 'green', standard: 'orange' };

export function MethodPill({ m }: { m: CostMethod }) {
  const { t } = useTranslation();
  return <Pill label={methodText(m, t)} tone={toneOf(TONES, m)} />;
}

type MethodChipsProps = {
  /** The method that is in use: it is not on offer. */
  without: CostMethod | null | undefined;
  value: CostMethod | null | undefined;
  onChange: (method: CostMethod) => void;
  disabled?: boolean;
};

export function MethodChips({ without, value, onChange, disabled }: MethodChipsProps) {
  const { t } = useTranslation();
  return (
    <ChipSet
      options={COST_METHODS.filter((method) => method !== without)}
      value={value ?? undefined}
      onChange={onChange}
      labelOf={(method) => methodText(method, t)}
      disabled={disabled}
    />
  );
}

/** Something to mind, inside a form. */
export const Amber = ({ children }: { children: string }) => <Text style={s.amber}>{children}</Text>;

type PeriodFieldProps = { label: string; value: string; onChange: (day: string) => void; disabled?: boolean };

/** The day on which a change takes effect. The server takes first days of months only. */
export function PeriodField(field: PeriodFieldProps) {
  const { t } = useTranslation();
  return (
    <>
      <DateField {...field} />
      {field.value !== '' && !isPeriodStart(field.value) && <Amber>{t('mobile.inv2.cost.first_day')}</Amber>}
    </>
  );
}

/** What stands in the way of approving a draft, or should be known before. */
export function DocWarnings({ doc }: { doc: CostDoc }) {
  const { t } = useTranslation();
  const later = doc.later_docs ?? 0;
  const codes = doc.warnings ?? [];
  if (doc.status !== 'draft' || (later === 0 && codes.length === 0)) return null;
  const textFor = (code: string) =>
    i18n.exists(`mobile.inv2.cost.warn.${code}`) ? textOf(`mobile.inv2.cost.warn.${code}`) : code;
  return (
    <Notice tone="orange" icon="alert-outline">
      {later > 0 && <Amber>{t('mobile.inv2.cost.later_docs', { count: later, date: fmtDate(doc.doc_date) })}</Amber>}
      {codes.map((code) => (
        <Amber key={code}>{textFor(code)}</Amber>
      ))}
    </Notice>
  );
}

const s = StyleSheet.create({ amber: { ...kit.muted, fontSize: 14, color: colors.warning } });
