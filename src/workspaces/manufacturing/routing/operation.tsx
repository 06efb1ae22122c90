import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Across, Field } from '@/ui/form';
import { joined, NONE } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListField } from '@/ui/listField';
import { DecimalField, DigitField, QtyField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { useFresh } from '@/ui/useFresh';
import type { WorkCenter } from '../workCenters';
import { countOf, type OperationForm } from './form';

type Props = {
  operation: OperationForm;
  first: boolean;
  readOnly: boolean;
  centers: ReturnType<typeof useFresh<WorkCenter[]>>;
  set: (change: Partial<OperationForm>) => void;
  onMove: (by: -1 | 1) => void;
  /** Missing for the only one. */
  onRemove?: () => void;
};

/** A step of a routing: where it is done, and how long it takes. */
export function OperationFields({ operation, first, readOnly, centers, set, onMove, onRemove }: Props) {
  const { t } = useTranslation();
  const number = (name: 'setup_min' | 'run_min' | 'per_qty') => ({
    label: t(`mobile.mfg2.pln.routing.${name}`),
    value: operation[name],
    onChange: (text: string) => set({ [name]: text }),
  });
  return (
    <View style={[{ gap: 10, paddingTop: 12 }, !first && kit.divided]}>
      <View style={kit.row}>
        <View style={{ width: 70 }}>
          <DigitField
            accessibilityLabel="№"
            selectTextOnFocus
            value={String(operation.seq)}
            onChange={(text) => set({ seq: countOf(text) })}
          />
        </View>
        <View style={kit.fill} />
        {!readOnly && (
          <>
            <Tap name={t('mobile.mfg2.pln.routing.up')} onPress={() => onMove(-1)}>
              <Icon name="arrow-up" size={26} color={colors.primary} />
            </Tap>
            <Tap name={t('mobile.mfg2.pln.routing.down')} onPress={() => onMove(1)}>
              <Icon name="arrow-down" size={26} color={colors.primary} />
            </Tap>
            {onRemove && <Bin name={t('common.delete')} onPress={onRemove} />}
          </>
        )}
      </View>
      <Field
        accessibilityLabel={t('mobile.mfg2.pln.routing.op_name_ph')}
        placeholder={t('mobile.mfg2.pln.routing.op_name_ph')}
        value={operation.name}
        onChangeText={(name) => set({ name })}
      />
      <ListField
        list={centers}
        captioned
        icon="factory"
        title={t('mobile.mfg2.pln.routing.work_center')}
        placeholder={readOnly ? NONE : t('mobile.mfg2.pln.routing.pick_wc')}
        options={(centers.data ?? [])
          .filter(({ active }) => active)
          .map(({ id, code, name }) => ({ id, label: joined(code, name) }))}
        selectedId={operation.work_center_id ?? undefined}
        onSelect={(work_center_id) => set({ work_center_id })}
      />
      <Across>
        <DecimalField {...number('setup_min')} />
        <DecimalField {...number('run_min')} />
      </Across>
      <Across>
        <QtyField {...number('per_qty')} />
        <DigitField
          label={t('mobile.mfg2.pln.routing.operators')}
          selectTextOnFocus
          value={String(operation.operators)}
          onChange={(text) => set({ operators: countOf(text) })}
        />
      </Across>
      <Field
        multiline
        label={t('mobile.mfg2.pln.routing.instructions')}
        value={operation.instructions}
        onChangeText={(instructions) => set({ instructions })}
      />
      <Field
        label={t('mobile.mfg2.pln.routing.doc_url')}
        placeholder="https://"
        keyboardType="url"
        autoCapitalize="none"
        autoCorrect={false}
        value={operation.doc_url}
        onChangeText={(doc_url) => set({ doc_url })}
      />
    </View>
  );
}
