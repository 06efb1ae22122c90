import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { ChipSet } from '@/ui/chipSet';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { NONE } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { KmField } from '../numbers';
import { DamageDiagram, MarkNumber } from '../service/damageDiagram';
import type { ContactChannel } from '../serviceOrders';
import type { DraftProps } from './carSection';
import { withDamage } from './draft';
import { MomentChips } from './momentChips';
import { PROMISED } from './moments';

const FUEL = [0, 25, 50, 75, 100] as const;
const MOST_KEYS = 10;
const CHANNELS: readonly ContactChannel[] = ['whatsapp', 'sms', 'call'];

/** How the car is handed over. */
export function ActSection({ draft, set }: DraftProps) {
  const { t } = useTranslation();
  const { keys } = draft;
  const step = (by: number) => set((now) => ({ keys: Math.min(MOST_KEYS, Math.max(0, now.keys + by)) }));
  return (
    <FormSection icon="clipboard-check-outline" title={t('svcA.at_reception')}>
      <KmField
        label={t('avto.mileage_km')}
        value={draft.mileage}
        onChange={(mileage) => set({ mileage })}
        keyboardType="number-pad"
      />
      <View style={s.field}>
        <FieldLabel>{t('svcA.fuel')}</FieldLabel>
        <ChipSet
          options={FUEL}
          value={FUEL.find((one) => one === draft.fuel)}
          onChange={(fuel) => set({ fuel })}
          labelOf={(fuel) => `${fuel}%`}
        />
      </View>
      <Field
        label={t('svcA.items_left')}
        value={draft.items}
        onChangeText={(items) => set({ items })}
        autoCorrect={false}
      />
      <View style={s.field}>
        <FieldLabel>{t('svcA.spare_wheel')}</FieldLabel>
        <ChipSet
          options={[true, false]}
          value={draft.spare}
          onChange={(spare) => set({ spare })}
          labelOf={(spare) => t(spare ? 'svcA.yes' : 'svcA.no')}
        />
      </View>
      <View style={s.field}>
        <FieldLabel>{t('svcA.keys')}</FieldLabel>
        <View style={kit.row}>
          <Square icon="minus" name={`${t('svcA.keys')}: ${t('mobile.ui.less')}`} onPress={() => step(-1)} />
          <Text style={[kit.heading, s.keys]}>{keys}</Text>
          <Square icon="plus" name={`${t('svcA.keys')}: ${t('mobile.ui.more')}`} onPress={() => step(1)} />
        </View>
      </View>
      <MomentChips
        label={t('svcA.promised_at')}
        chips={PROMISED}
        value={draft.promised}
        onChange={(promised) => set({ promised })}
      />
      <View style={s.field}>
        <FieldLabel>{t('svcA.contact')}</FieldLabel>
        <ChipSet
          options={CHANNELS}
          value={draft.contact}
          onChange={(contact) => set({ contact })}
          labelOf={(channel) => t(`svcA.ch_${channel}`)}
        />
      </View>
    </FormSection>
  );
}

/** What is scratched or dented already. */
export function DamageSection({ draft, set }: DraftProps) {
  const { t } = useTranslation();
  const { damages, selected } = draft;
  const mark = damages.find(({ n }) => n === selected);
  const write = (note: string) =>
    set((now) => ({ damages: now.damages.map((one) => (one.n === selected ? { ...one, note } : one)) }));
  const remove = () => set((now) => ({ damages: now.damages.filter((one) => one.n !== selected), selected: null }));
  return (
    <FormSection icon="car-door" title={t('svcA.body_condition')}>
      <Text style={kit.muted}>{`${t('svcA.tap_to_mark')} · ${t('svcA.front')}\u00a0↑`}</Text>
      <DamageDiagram
        damages={damages}
        selected={selected}
        onAdd={(place) => set((now) => withDamage(now, place))}
        onPressMark={(n) => set({ selected: n })}
      />
      {mark && (
        <View style={kit.row}>
          <MarkNumber on n={mark.n} />
          <View style={kit.fill}>
            <Field
              key={mark.n}
              accessibilityLabel={t('svcA.damage_n', { n: mark.n })}
              placeholder={t('svcA.damage_ph')}
              value={mark.note}
              onChangeText={write}
            />
          </View>
          <Bin name={`${t('common.delete')}: ${t('svcA.damage_n', { n: mark.n })}`} onPress={remove} />
        </View>
      )}
      {damages
        .filter(({ n }) => n !== selected)
        .map(({ n, note }) => (
          <InnerRow key={n} lead={<MarkNumber n={n} />} title={note || NONE} onPress={() => set({ selected: n })} />
        ))}
      <Text style={kit.muted}>{t('svcA.photos_after_save')}</Text>
    </FormSection>
  );
}

const s = StyleSheet.create({ field: { gap: 6 }, keys: { minWidth: 32, textAlign: 'center' } });
