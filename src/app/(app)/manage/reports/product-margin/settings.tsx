import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { FormSection } from '@/ui/form';
import { decimal } from '@/ui/format';
import { FormScreen, Locked } from '@/ui/formScreen';
import { DecimalField } from '@/ui/numberField';
import { isBadNumber, numberOf, roundQty } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import {
  type SettingsForm,
  settingsForm,
  settingsOf,
  type Threshold,
  targetOf,
  typedNumber,
} from '@/workspaces/reports/margin/settingsForm';
import { fetchPmSettings, pmOptions, savePmSettings } from '@/workspaces/reports/productMargin';

const EMPTY: SettingsForm = {};

/** What the margin report goes by when it sorts the products and advises. */
export default function ProductMarginSettings() {
  const { t } = useTranslation();
  const close = useClose('/manage/reports/product-margin');
  const options = useShared(pmOptions);
  const record = useForm(fetchPmSettings, settingsForm, EMPTY);
  const { form, set } = record;

  const save = () => {
    if (isBadNumber(...Object.values(form))) return record.refuse(t('mobile.crm2.bad_number'));
    return record.act('save', (there) => savePmSettings(settingsOf(there, form)), close);
  };
  const row = (field: Threshold, label: string, hint: string, unit = t('mobile.rep3.pm.s_days')) => (
    <NumberRow
      label={label}
      hint={hint}
      unit={unit}
      value={form[field]}
      onChange={(text) => set({ [field]: typedNumber(text) })}
    />
  );
  const rest = roundQty(Math.max(0, 100 - numberOf(form.abc_a) - numberOf(form.abc_b)));
  const readOnly = options.data?.can_settings === false;
  return (
    <FormScreen saveLabel={t('mobile.rep3.save')} onSave={save} record={record} readOnly={readOnly}>
      <Locked on={readOnly}>
        <FormSection icon="alpha-a-box-outline" title={t('mobile.rep3.pm.s_abc')}>
          {row('abc_a', t('mobile.rep3.pm.s_abc_a'), t('mobile.rep3.pm.s_abc_a_hint'), '%')}
          {row('abc_b', t('mobile.rep3.pm.s_abc_b'), t('mobile.rep3.pm.s_abc_b_hint'), '%')}
          <Text style={kit.muted}>{t('mobile.rep3.pm.s_abc_c', { n: decimal(rest) })}</Text>
        </FormSection>
        <FormSection icon="truck-delivery-outline" title={t('mobile.rep3.pm.s_reorder')}>
          {row('lead_days', t('mobile.rep3.pm.s_lead'), t('mobile.rep3.pm.s_lead_hint'))}
          {row('safety_days', t('mobile.rep3.pm.s_safety'), t('mobile.rep3.pm.s_safety_hint'))}
          {row('drop_pct', t('mobile.rep3.pm.s_drop'), t('mobile.rep3.pm.s_drop_hint'), '%')}
          {row('dead_days', t('mobile.rep3.pm.s_dead'), t('mobile.rep3.pm.s_dead_hint'))}
        </FormSection>
        <FormSection icon="target" title={t('mobile.rep3.pm.s_targets')} subtitle={t('mobile.rep3.pm.s_targets_hint')}>
          {options.data ? (
            options.data.categories.map(({ id, name }) => (
              <NumberRow
                key={id}
                label={name}
                unit="%"
                placeholder="-"
                value={form[targetOf(id)] ?? ''}
                onChange={(text) => set({ [targetOf(id)]: text.trim() && typedNumber(text) })}
              />
            ))
          ) : (
            <PageState inline error={options.error} onRetry={options.reload} />
          )}
        </FormSection>
      </Locked>
    </FormScreen>
  );
}

type NumberRowProps = {
  label: string;
  hint?: string;
  unit: string;
  placeholder?: string;
  value: string;
  onChange: (text: string) => void;
};

function NumberRow({ label, hint, unit, ...field }: NumberRowProps) {
  return (
    <View style={kit.row}>
      <View style={kit.fill}>
        <Text style={kit.text}>{label}</Text>
        {hint && <Text style={kit.muted}>{hint}</Text>}
      </View>
      <DecimalField {...field} accessibilityLabel={label} terse style={s.number} />
      <Text style={[kit.muted, s.unit]}>{unit}</Text>
    </View>
  );
}

const s = StyleSheet.create({ number: { width: 76, textAlign: 'right' }, unit: { minWidth: 30 } });
