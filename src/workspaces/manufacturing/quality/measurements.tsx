import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { NONE } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { DecimalField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { AddSpec, SpecFields } from '../kit';
import type { QualityCheck } from '../qualityChecks';
import { type AddedForm, addedRow, type CheckForm, measuredOf } from './checkForm';
import { evalOk, hintOf, specLimit } from './specs';

type Props = {
  check: QualityCheck;
  form: CheckForm;
  set: (change: Partial<CheckForm>) => void;
  readOnly: boolean;
};

/** What the quality point wants measured, and what was added here. */
export function Measurements({ check, form, set, readOnly }: Props) {
  const { t } = useTranslation();
  const { measurements } = check;
  const { added } = form;
  const patch = (key: string, change: Partial<AddedForm>) =>
    set({ added: added.map((row) => (row.key === key ? { ...row, ...change } : row)) });
  const hint = hintOf([
    ...measurements.map((row, i) => evalOk(row, measuredOf(check, form, i))),
    ...added.map((row) => evalOk(row, row.value)),
  ]);
  const isEmpty = measurements.length + added.length === 0;
  return (
    <Panel title={t('mobile.mfg2.qual.measurements')} gap={12}>
      {isEmpty && <Text style={kit.muted}>{t('mobile.mfg2.qual.no_specs')}</Text>}
      {measurements.map((row, i) => (
        <View key={i} style={[{ gap: 8, paddingTop: 8 }, i > 0 && kit.divided]}>
          <View style={kit.row}>
            <Text style={[kit.strong, kit.fill]}>{row.name}</Text>
            <Text style={kit.muted}>{specLimit(row) || NONE}</Text>
          </View>
          <Value
            name={row.name}
            limits={row}
            value={measuredOf(check, form, i)}
            onChange={(value) => set({ values: { ...form.values, [i]: value } })}
            readOnly={readOnly}
          />
        </View>
      ))}
      {added.map((row) => (
        <View key={row.key} style={[{ gap: 8, paddingTop: 12 }, kit.divided]}>
          <SpecFields
            spec={row}
            set={(change) => patch(row.key, change)}
            onRemove={() => set({ added: added.filter(({ key }) => key !== row.key) })}
          >
            <Value
              name={row.name}
              limits={row}
              value={row.value}
              onChange={(value) => patch(row.key, { value })}
              readOnly={readOnly}
            />
          </SpecFields>
        </View>
      ))}
      {!readOnly && <AddSpec onPress={() => set({ added: [...added, addedRow()] })} />}
      {!readOnly && !isEmpty && (
        <Text style={hint === 'fail' ? kit.error : kit.muted}>{t(`mobile.mfg2.qual.hint_${hint}`)}</Text>
      )}
    </Panel>
  );
}

type ValueProps = {
  name: string;
  limits: Parameters<typeof evalOk>[0];
  value: string;
  onChange: (value: string) => void;
  readOnly: boolean;
};

/** A measured value, with whether it lies within its limits. */
function Value({ name, limits, value, onChange, readOnly }: ValueProps) {
  const { t } = useTranslation();
  const isOk = evalOk(limits, value);
  const [icon, color] =
    isOk === null
      ? (['minus-circle-outline', colors.textMuted] as const)
      : isOk
        ? (['check-circle', TINT.green.fg] as const)
        : (['close-circle', colors.danger] as const);
  return (
    <View style={kit.row}>
      <View style={kit.fill}>
        <DecimalField
          accessibilityLabel={`${t('mobile.mfg2.qual.value')}: ${name}`}
          placeholder={t('mobile.mfg2.qual.value')}
          minus
          value={value}
          onChange={onChange}
          editable={!readOnly}
        />
      </View>
      <Icon name={icon} size={26} color={color} />
    </View>
  );
}
