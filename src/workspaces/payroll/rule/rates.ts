import type { ParseKeys } from 'i18next';
import { asFraction, asPercent, dotted, isBadMoney, isBadNumber } from '@/ui/numbers';
import type { StatutoryRates, StatutoryRule, StatutoryRuleInput } from '../rules';

// The rates of the law, as the form shows them: shares in percent, and what may be missing.

type Unit = '%' | '₼';
export type RateField = {
  /** "group.rate", or a rate by itself. */
  path: string;
  label: ParseKeys;
  unit: Unit;
  optional: boolean;
};
const rate = (path: string, label: ParseKeys, unit: Unit, optional = false): RateField => ({
  ...{ path, label, unit, optional },
});

export const RATE_GROUPS: { title: ParseKeys; fields: RateField[] }[] = [
  {
    title: 'mobile.hr2.w.lines.INCOME_TAX',
    fields: [
      rate('incomeTax.floor', 'mobile.hr2.w.rate_fields.tax_floor', '₼'),
      rate('incomeTax.lowRate', 'mobile.hr2.w.rate_fields.tax_rate', '%'),
      rate('incomeTax.bracket', 'mobile.hr2.w.rate_fields.tax_bracket', '₼'),
      rate('incomeTax.highRate', 'mobile.hr2.w.rate_fields.tax_high_rate', '%', true),
      rate('incomeTax.highBase', 'mobile.hr2.w.rate_fields.tax_high_base', '₼', true),
      rate('incomeTax.topThreshold', 'mobile.hr2.w.rate_fields.tax_top_at', '₼', true),
      rate('incomeTax.topRate', 'mobile.hr2.w.rate_fields.tax_top_rate', '%', true),
    ],
  },
  {
    title: 'mobile.hr2.w.rate_groups.spf',
    fields: [
      rate('spf.employee', 'mobile.hr2.w.rate_fields.spf_employee', '%'),
      rate('spf.employeeBandThreshold', 'mobile.hr2.w.rate_fields.band_at', '₼', true),
      rate('spf.employeeHighRate', 'mobile.hr2.w.rate_fields.above_band', '%', true),
      rate('spf.employer', 'mobile.hr2.w.rate_fields.spf_employer', '%'),
      rate('spf.employerBandThreshold', 'mobile.hr2.w.rate_fields.employer_band_at', '₼', true),
      rate('spf.employerHighRate', 'mobile.hr2.w.rate_fields.employer_above_band', '%', true),
    ],
  },
  {
    title: 'mobile.hr2.w.rate_groups.unemployment',
    fields: [
      rate('unemployment.employee', 'mobile.hr2.w.rate_fields.employee', '%'),
      rate('unemployment.employer', 'mobile.hr2.w.rate_fields.employer', '%'),
    ],
  },
  {
    title: 'mobile.hr2.w.rate_groups.medical',
    fields: [
      rate('medical.threshold', 'mobile.hr2.w.rate_fields.changes_at', '₼'),
      rate('medical.lowRate', 'mobile.hr2.w.rate_fields.below', '%'),
      rate('medical.highRate', 'mobile.hr2.w.rate_fields.above', '%'),
    ],
  },
  {
    title: 'mobile.hr2.w.rate_groups.life',
    fields: [
      rate('lifeInsuranceCapRate', 'mobile.hr2.w.rate_fields.life_cap', '%'),
      rate('employerLifeInsuranceRate', 'mobile.hr2.w.rate_fields.employer_life', '%'),
    ],
  },
];
const FIELDS = RATE_GROUPS.flatMap(({ fields }) => fields);

type Group = Exclude<StatutoryRates[string], string | number | null>;
const groupOf = (rates: StatutoryRates, name: string) => (rates[name] ?? {}) as Group;

function shown(rates: StatutoryRates, { path, unit }: RateField): string {
  const [name, part] = path.split('.');
  const value = part ? groupOf(rates, name)[part] : (rates[name] as Group[string]);
  return unit === '%' ? asPercent(value) : String(value ?? '');
}

/** The rates are in it by their paths, so that each is kept by itself while the rule loads again. */
export type RuleForm = Record<string, string>;
export const START: RuleForm = {
  ...{ code: '', from: '', to: '', notes: '' },
  ...Object.fromEntries(FIELDS.map(({ path }) => [path, ''])),
};
export const toForm = (rule: StatutoryRule | undefined): RuleForm =>
  rule
    ? {
        code: rule.code,
        from: rule.effective_from,
        to: rule.effective_to ?? '',
        notes: rule.notes ?? '',
        ...Object.fromEntries(FIELDS.map((field) => [field.path, shown(rule.rule_json, field)])),
      }
    : START;

export const isUnreadable = (form: RuleForm) =>
  FIELDS.some(({ path, unit }) => (unit === '%' ? isBadNumber(form[path]) : isBadMoney(form[path])));

const typed = (text: string, { unit, optional }: RateField) => {
  if (!text.trim()) return optional ? null : '0';
  return unit === '%' ? asFraction(text) : dotted(text);
};

/** A rate that nobody has touched goes back as it came, and so does what the form doesn't show. */
export function toBody(form: RuleForm, now: StatutoryRule): StatutoryRuleInput {
  const rates = { ...now.rule_json };
  for (const field of FIELDS) {
    const text = form[field.path];
    if (text === shown(now.rule_json, field)) continue;
    const [name, part] = field.path.split('.');
    const value = typed(text, field);
    rates[name] = part ? { ...groupOf(rates, name), [part]: value } : value;
  }
  return {
    code: form.code.trim(),
    effective_from: form.from,
    effective_to: form.to || null,
    rule_json: rates,
    notes: form.notes || null,
  };
}
