import { type ReactNode, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateField } from '@/ui/dateField';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { fromList } from '@/ui/listRecordForm';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useForm } from '@/ui/useRecord';
import { ruleErr } from '@/workspaces/hr/errors';
import { fetchStatutoryRules, type StatutoryRule, saveStatutoryRule } from '../rules';
import { KeptForm, useSaved } from './kept';
import { isUnreadable, RATE_GROUPS, type RateField, START, toBody, toForm } from './rates';

type Rules = { all: StatutoryRule[]; rule?: StatutoryRule };

/** `shown`: it loads each time its tab is chosen. The rule that is open stays so, whatever comes before it in the list. */
export function useRates(shown: boolean) {
  const open = useRef<string>(undefined);
  const load = async (): Promise<Rules> => {
    const all = await fetchStatutoryRules();
    const rule = open.current === undefined ? all[0] : await fromList(Promise.resolve(all), open.current);
    open.current = rule?.id;
    return { all, rule };
  };
  const record = useForm(shown ? load : null, ({ rule }: Rules) => toForm(rule), START, { errorText: ruleErr });
  const pick = (rule: StatutoryRule) => {
    open.current = rule.id;
    record.reset();
    record.refuse(null);
    record.setData({ all: record.data?.all ?? [], rule });
  };
  return { ...record, pick };
}

type Props = { head: ReactNode; record: ReturnType<typeof useRates>; edits: boolean };

/** The rates by which taxes and contributions are reckoned, from a day on. */
export function RatesTab({ head, record, edits }: Props) {
  const { t } = useTranslation();
  const { form, data, pick } = record;
  const { saved, set, save } = useSaved(record);
  const { all = [], rule } = data ?? {};
  const store = async ({ all, rule }: Rules) => {
    if (!rule) return { all, rule };
    const stored = await saveStatutoryRule(rule.id, toBody(form, rule));
    return { all: all.map((one) => (one.id === stored.id ? stored : one)), rule: stored };
  };
  const figure = ({ path, label, unit, optional }: RateField) => {
    const Input = unit === '%' ? DecimalField : MoneyField;
    return (
      <Input
        key={path}
        required={!optional}
        comma="first"
        label={`${t(label)} (${unit})`}
        helper={optional ? t('mobile.hr4.rates.optional') : undefined}
        value={form[path]}
        onChange={(typed) => set({ [path]: typed })}
      />
    );
  };
  return (
    <KeptForm
      head={
        <>
          {head}
          {all.length > 1 && (
            <SelectField
              captioned
              title={t('mobile.hr4.rates.rule')}
              options={all.map((one) => ({ id: one.id, label: joined(one.code, fmtDate(one.effective_from)) }))}
              selectedId={rule?.id}
              onSelect={(id) => all.filter((one) => one.id === id).forEach(pick)}
            />
          )}
        </>
      }
      record={record}
      edits={edits && !!rule}
      ready={!!form.code.trim() && !!form.from}
      saved={saved}
      onSave={() => (isUnreadable(form) ? record.refuse(t('mobile.crm2.bad_number')) : save(store))}
    >
      {rule ? (
        <>
          <FormSection icon="scale-balance" title={t('mobile.hr2.w.statutory_rates')}>
            <Field required label={t('mobile.hr2.w.code')} value={form.code} onChangeText={(code) => set({ code })} />
            {edits ? (
              <>
                <DateField
                  sheet
                  required
                  label={t('mobile.hr2.w.effective_from')}
                  value={form.from}
                  onChange={(from) => set({ from })}
                />
                <DateField
                  sheet
                  clearable
                  label={t('mobile.hr2.w.effective_to')}
                  value={form.to}
                  onChange={(to) => set({ to })}
                />
              </>
            ) : (
              <>
                <Pair label={t('mobile.hr2.w.effective_from')} value={fmtDate(form.from)} />
                <Pair
                  label={t('mobile.hr2.w.effective_to')}
                  value={form.to ? fmtDate(form.to) : t('mobile.hr2.w.open_ended')}
                />
              </>
            )}
            <Text style={kit.muted}>{t('mobile.hr4.rates.hint')}</Text>
          </FormSection>
          {RATE_GROUPS.map(({ title, fields }) => (
            <FormSection key={title} title={t(title)}>
              {fields.map(figure)}
            </FormSection>
          ))}
          <FormSection>
            <Field
              multiline
              label={t('mobile.hr2.w.notes')}
              value={form.notes}
              onChangeText={(notes) => set({ notes })}
            />
          </FormSection>
        </>
      ) : (
        <Text style={kit.muted}>{t('mobile.hr4.rates.none')}</Text>
      )}
    </KeptForm>
  );
}
