import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchDimensionTypes } from '@/core/company/dimensions';
import { FormSection, ToggleRow } from '@/ui/form';
import { Icon } from '@/ui/icon';
import { ListField } from '@/ui/listField';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { MOST_SLOTS, type Slot } from '../accounts';

type Props = { slots: Slot[]; onChange: (slots: Slot[]) => void; writes: boolean; disabled: boolean };

/** What the lines on an account are analysed by. */
export function Slots({ slots, onChange, writes, disabled }: Props) {
  const { t } = useTranslation();
  const types = useFresh(fetchDimensionTypes, { focus: false });
  const change = (at: number, to: Partial<Slot>) =>
    onChange(slots.map((slot, i) => (i === at ? { ...slot, ...to } : slot)));
  const optionsFor = (own: string) =>
    (types.data ?? [])
      .filter(({ id, active }) => active && (id === own || !slots.some((slot) => slot.dimension_type_id === id)))
      .map(({ id, name }) => ({ id, label: name }));
  return (
    <FormSection title={t('mobile.acc3.gl.analytics_subkonto')} subtitle={t('mobile.acc3.gl.global_dims_hint')}>
      {slots.length === 0 && <Text style={kit.muted}>{t('mobile.acc3.gl.no_analytics')}</Text>}
      {slots.map((slot, i) => {
        const title = `${t('mobile.acc3.gl.analytic_type')} ${i + 1}`;
        return (
          <View key={title} style={{ gap: 6 }}>
            <View style={kit.row}>
              <Text style={[kit.strong, kit.fill]}>{title}</Text>
              {writes && (
                <Tap
                  name={`${t('common.delete')}: ${title}`}
                  disabled={disabled}
                  onPress={() => onChange(slots.filter((_, at) => at !== i))}
                >
                  <Icon name="close" size={22} color={colors.textMuted} />
                </Tap>
              )}
            </View>
            <ListField
              list={types}
              title={t('mobile.acc3.gl.analytic_type')}
              placeholder="—"
              options={optionsFor(slot.dimension_type_id)}
              selectedId={slot.dimension_type_id}
              onSelect={(id) => change(i, { dimension_type_id: id ?? '' })}
              disabled={disabled}
            />
            <ToggleRow
              title={t('mobile.acc3.gl.required')}
              value={slot.required}
              onChange={(required) => change(i, { required })}
              disabled={disabled}
            />
            <ToggleRow
              title={t('mobile.acc3.gl.turnover_only')}
              value={slot.turnover_only}
              onChange={(turnover_only) => change(i, { turnover_only })}
              disabled={disabled}
            />
          </View>
        );
      })}
      {writes && slots.length < MOST_SLOTS && (
        <Tap
          role="link"
          disabled={disabled}
          onPress={() => onChange([...slots, { dimension_type_id: '', required: false, turnover_only: false }])}
        >
          <Text style={kit.link}>+ {t('mobile.acc3.gl.add_analytic')}</Text>
        </Tap>
      )}
    </FormSection>
  );
}
