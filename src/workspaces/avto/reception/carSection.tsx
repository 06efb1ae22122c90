import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Across, Field, FormSection, SearchBox } from '@/ui/form';
import { joined } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { DigitField } from '@/ui/numberField';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAnswer } from '@/ui/useAnswer';
import { avtoErr } from '../errors';
import { vehicleName } from '../serviceKit';
import { lookupCars } from '../serviceOrders';
import { plainCapitals, type ReceptionDraft, withCar, withoutCar } from './draft';

export type DraftProps = {
  draft: ReceptionDraft;
  set: (change: Partial<ReceptionDraft> | ((draft: ReceptionDraft) => Partial<ReceptionDraft>)) => void;
};

/** The car that is taken in: one that is known, by its plate or VIN, or a new one. */
export function CarSection({ draft, set }: DraftProps) {
  const { t } = useTranslation();
  const { car } = draft;
  return (
    <FormSection icon="car-outline" title={t('svcA.customer_and_car')}>
      {car ? (
        <View>
          <Text style={kit.heading}>{vehicleName(car)}</Text>
          <Text style={kit.muted}>{joined(`VIN ${car.vin}`, t('svcA.visits_n', { n: car.visits }))}</Text>
          <Tap onPress={() => set(withoutCar)} style={s.change}>
            <Text style={kit.link}>{t('svcA.change_car')}</Text>
          </Tap>
        </View>
      ) : (
        <CarSearch draft={draft} set={set} />
      )}
    </FormSection>
  );
}

const LEAST = 2;

function CarSearch({ draft, set }: DraftProps) {
  const { t } = useTranslation();
  const [tries, setTries] = useState(0);
  const typed = draft.search.trim();
  const found = useAnswer(() => lookupCars(typed), typed.length < LEAST ? null : `${tries} ${typed}`, {
    wait: 350,
    errorText: avtoErr,
  });
  return (
    <>
      <SearchBox
        inset
        placeholder={t('svcA.plate_or_vin')}
        value={draft.search}
        onChangeText={(search) => set({ search })}
        autoCapitalize="characters"
      />
      {(found.busy || found.error) && (
        <PageState inline error={found.error} onRetry={() => setTries((count) => count + 1)} />
      )}
      {found.data?.map((car, i) => (
        <InnerRow
          key={car.id}
          first={i === 0}
          title={vehicleName(car)}
          sub={joined(`…${car.vin.slice(-6)}`, car.owner?.name, t('svcA.visits_n', { n: car.visits }))}
          right={<Icon name="chevron-right" size={22} color={colors.textMuted} />}
          onPress={() => set((now) => withCar(now, car))}
        />
      ))}
      {found.data?.length === 0 && <NewCar draft={draft} set={set} />}
    </>
  );
}

function NewCar({ draft, set }: DraftProps) {
  const { t } = useTranslation();
  return (
    <>
      <Text style={kit.muted}>{t('svcA.new_car_hint')}</Text>
      <Field
        required
        label="VIN"
        value={draft.vin || plainCapitals(draft.search)}
        onChangeText={(vin) => set({ vin: plainCapitals(vin) })}
        autoCapitalize="characters"
        autoCorrect={false}
      />
      <Field
        required
        label={t('avto.make')}
        value={draft.make}
        onChangeText={(make) => set({ make })}
        autoCorrect={false}
      />
      <Field
        required
        label={t('avto.model')}
        value={draft.model}
        onChangeText={(model) => set({ model })}
        autoCorrect={false}
      />
      <Across>
        <DigitField most={4} label={t('avto.year')} value={draft.year} onChange={(year) => set({ year })} />
        <Field
          label={t('avto.plate')}
          value={draft.plate}
          onChangeText={(plate) => set({ plate: plainCapitals(plate) })}
          autoCapitalize="characters"
          autoCorrect={false}
        />
      </Across>
    </>
  );
}

const s = StyleSheet.create({ change: { minHeight: 40, justifyContent: 'center', alignSelf: 'flex-start' } });
