import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { joined } from '@/ui/format';
import { DecimalField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { badSum } from '../hours';
import { PROJECT_RATE, type RatesForm } from './rates';

type Props = {
  people: { id: string; name: string | null }[];
  form: RatesForm;
  set: (change: RatesForm) => void;
  saving: boolean;
  onSave: () => Promise<unknown>;
};

/** What the customer pays for an hour. */
export function RatesCard({ people, form, set, saving, onSave }: Props) {
  const { t } = useTranslation();
  const isBad = Object.values(form).some(badSum);
  const rows = [
    { id: PROJECT_RATE, label: t('prj.time.hourly_rate') },
    ...people.map(({ id, name }) => ({ id, label: joined(name || '—', t('prj.time.member_rate')) })),
  ];
  return (
    <Panel title={t('prj.time.rates')} gap={10}>
      {rows.map(({ id, label }) => (
        <View key={id} style={kit.row}>
          <Text style={[kit.text, kit.fill]}>{label}</Text>
          <View style={s.field}>
            <DecimalField
              terse
              accessibilityLabel={label}
              placeholder="0"
              value={form[id] ?? ''}
              onChange={(rate) => set({ [id]: rate })}
              isBad={badSum}
              maxLength={12}
              style={s.rate}
            />
          </View>
        </View>
      ))}
      {isBad && <Text style={kit.error}>{t('mobile.prj2.bad_number')}</Text>}
      <Button label={t('prj.time.save')} look="line" busy={saving} disabled={isBad} onPress={onSave} />
    </Panel>
  );
}

const s = StyleSheet.create({ field: { width: 116 }, rate: { textAlign: 'right' } });
