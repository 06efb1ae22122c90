import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/button';
import { Across, Field, FieldLabel, FormSection, ToggleRow } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { fromList } from '@/ui/listRecordForm';
import { DecimalField, DigitField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useForm } from '@/ui/useRecord';
import { ruleErr } from '../errors';
import { fetchLeaveTypes, LEAVE_CATEGORIES, saveLeaveType } from '../leaveTypes';
import { bracketAsSent, colorsFor, isUnreadable, newBracket, START, type TypeForm, toBody, toForm } from './type';

const SWITCHES = [
  ['exclude_weekends', 'no_weekends'],
  ['exclude_holidays', 'no_holidays'],
  ['keep_balances_by_year', 'by_year_oldest_first'],
  ['negative_balance_allowed', 'allow_negative'],
  ['allow_half_day', 'half_day'],
  ['is_active', 'active'],
] as const;

/** The rules of a kind of leave; without an id a new one. */
export function LeaveTypeForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/leave/types');
  const record = useForm(id ? () => fromList(fetchLeaveTypes(), id) : null, toForm, START, {
    errorText: ruleErr,
    rows: { brackets: bracketAsSent },
  });
  const { form, set, data } = record;
  useHeader({ title: data ? joined(t('common.edit'), data.name) : t('mobile.hr2.w.new_leave_type') });
  const save = () =>
    isUnreadable(form)
      ? record.refuse(t('mobile.crm2.bad_number'))
      : record.act('save', () => saveLeaveType(id, toBody(form)), close);
  return (
    <FormScreen record={record} saveLabel={t('common.save')} disabled={!form.name.trim()} onSave={save}>
      <FormSection title={t('mobile.hr2.w.leave_type')}>
        <Field
          autoCapitalize="characters"
          autoCorrect={false}
          label={t('mobile.hr2.w.code')}
          value={form.code}
          onChangeText={(typed) => set({ code: typed.toUpperCase() })}
        />
        <Field required label={t('mobile.hr2.w.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <SelectField
          captioned
          title={t('mobile.hr2.w.category')}
          options={LEAVE_CATEGORIES.map((one) => ({ id: one, label: t(`mobile.hr2.w.categories.${one}`) }))}
          selectedId={form.category}
          onSelect={(one) => set({ category: one as TypeForm['category'] })}
        />
        <DecimalField
          comma="first"
          label={t('mobile.hr2.w.annual_days')}
          helper={t('mobile.hr2.w.no_balance')}
          value={form.annual_entitlement_days}
          onChange={(annual_entitlement_days) => set({ annual_entitlement_days })}
        />
        <DecimalField
          comma="first"
          label={t('mobile.hr2.w.carry_limit')}
          helper={t('mobile.hr4.types.carry_empty')}
          value={form.carry_forward_limit_days}
          onChange={(carry_forward_limit_days) => set({ carry_forward_limit_days })}
        />
        <DigitField
          label={t('mobile.hr2.w.carry_expiry_months')}
          value={form.carry_forward_expiry_months}
          onChange={(carry_forward_expiry_months) => set({ carry_forward_expiry_months })}
        />
        <DigitField
          label={t('mobile.hr2.w.max_consecutive')}
          value={form.max_consecutive_days}
          onChange={(max_consecutive_days) => set({ max_consecutive_days })}
        />
        <DecimalField
          comma="first"
          label={t('mobile.hr2.w.max_negative')}
          value={form.max_negative_days}
          onChange={(max_negative_days) => set({ max_negative_days })}
        />
        <View style={{ gap: 6 }}>
          <FieldLabel>{t('mobile.hr2.w.color')}</FieldLabel>
          <View style={kit.wrap} accessibilityRole="radiogroup">
            {colorsFor(data?.color ?? START.color).map((color) => (
              <Tap
                key={color}
                name={color}
                role="radio"
                on={color === form.color}
                onPress={() => set({ color })}
                style={[styles.swatch, { backgroundColor: color }]}
              >
                {color === form.color && <Icon name="check" size={22} color={colors.primaryText} />}
              </Tap>
            ))}
          </View>
        </View>
      </FormSection>
      <FormSection title={t('mobile.hr2.w.balance_rule')}>
        {SWITCHES.map(([name, label]) => (
          <ToggleRow
            key={name}
            title={t(`mobile.hr2.w.${label}`)}
            value={form[name]}
            onChange={(on) => set({ [name]: on })}
          />
        ))}
        <ToggleRow
          title={t('mobile.hr2.w.elig.basis.accrues')}
          value={form.accrues_monthly}
          onChange={(accrues_monthly) => set({ accrues_monthly })}
        />
        {form.accrues_monthly && (
          <DecimalField
            comma="first"
            label={t('mobile.hr2.w.monthly_accrual')}
            value={form.monthly_accrual_days}
            onChange={(monthly_accrual_days) => set({ monthly_accrual_days })}
          />
        )}
      </FormSection>
      <Brackets lines={form.brackets} set={set} />
    </FormScreen>
  );
}

type BracketsProps = { lines: TypeForm['brackets']; set: (change: (form: TypeForm) => Partial<TypeForm>) => void };

function Brackets({ lines, set }: BracketsProps) {
  const { t } = useTranslation();
  const patch = (key: string, change: object) =>
    set(({ brackets }) => ({ brackets: brackets.map((one) => (one.key === key ? { ...one, ...change } : one)) }));
  const remove = (key: string) => set(({ brackets }) => ({ brackets: brackets.filter((one) => one.key !== key) }));
  return (
    <FormSection title={t('mobile.hr2.w.seniority_brackets')}>
      {lines.map(({ key, min_years, days }) => (
        <View key={key} style={styles.line}>
          <View style={kit.fill}>
            <Across>
              <DecimalField
                comma="first"
                label={t('mobile.hr4.types.min_years')}
                value={min_years}
                onChange={(min_years) => patch(key, { min_years })}
              />
              <DecimalField
                comma="first"
                label={t('mobile.hr2.w.days')}
                value={days}
                onChange={(days) => patch(key, { days })}
              />
            </Across>
          </View>
          <Tap name={t('mobile.hr4.types.remove_bracket')} onPress={() => remove(key)} style={styles.remove}>
            <Icon name="trash-can-outline" size={22} color={colors.danger} />
          </Tap>
        </View>
      ))}
      <Button
        look="soft"
        icon="plus"
        label={t('mobile.hr2.w.add_bracket')}
        onPress={() => set(({ brackets }) => ({ brackets: [...brackets, newBracket()] }))}
      />
    </FormSection>
  );
}

const styles = StyleSheet.create({
  swatch: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', borderRadius: 22 },
  line: { flexDirection: 'row', alignItems: 'flex-end', gap: 6 },
  remove: { width: 40, height: 44, alignItems: 'center', justifyContent: 'center' },
});
