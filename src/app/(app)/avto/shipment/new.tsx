import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { UnsureError } from '@/core/sendOnce';
import { codeText } from '@/i18n/codeText';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import { toggled } from '@/ui/toggled';
import { TypedDateField } from '@/ui/typedDateField';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { CarLine } from '@/workspaces/avto/car/carLine';
import { avtoErr } from '@/workspaces/avto/errors';
import { createShipment, fetchWaiting } from '@/workspaces/avto/shipments';
import { SHIPMENT_KINDS, type ShipmentKind } from '@/workspaces/avto/stages';
import type { AvtoCar } from '@/workspaces/avto/vehicles';

const START = {
  ref: '',
  kind: 'container' as ShipmentKind,
  carrier: '',
  from: '',
  to: '',
  /** Null while what is typed is no day. */
  departure: '' as string | null,
  eta: '' as string | null,
  /** The cars, in the order in which they were ticked. */
  ticked: [] as readonly string[],
};

export default function NewShipment() {
  const { t } = useTranslation();
  const close = useClose('/avto/import');
  const cars = useFresh(() => fetchWaiting(), { errorText: avtoErr });
  const record = useForm(null, (typed: typeof START) => typed, START, { errorText: avtoErr });
  const { form, set } = record;
  const send = async () => {
    if (form.departure === null || form.eta === null) return record.refuse(t('mobile.avto2.err_date'));
    const body = {
      ref: form.ref.trim(),
      kind: form.kind,
      carrier: form.carrier.trim() || null,
      route_from: form.from.trim() || null,
      route_to: form.to.trim() || null,
      departure_date: form.departure || null,
      eta: form.eta || null,
      vehicle_ids: form.ticked.filter((id) => cars.data?.some((car) => car.id === id)), // another shipment may have it by now
    };
    const save = () =>
      createShipment(body).catch((e) => {
        if (!(e instanceof UnsureError)) void cars.reload(); // one of them may be on another shipment by now
        throw e;
      });
    await record.act('save', save, close);
  };
  const date = (name: 'departure' | 'eta', label: string) => (
    <TypedDateField
      label={label}
      value={form[name]}
      onChange={(day) => set({ [name]: day })}
      placeholder={t('mobile.avto2.date_ph')}
      invalidText={t('mobile.avto2.err_date')}
    />
  );
  return (
    <FormScreen
      record={record}
      saveLabel={t('avto.save')}
      onSave={send}
      disabled={!form.ref.trim() || !cars.data} // no car can be put on it later
    >
      <FormSection icon="ferry" title={t('mobile.avto2.shipment')}>
        <Field
          required
          label={t('avto.container')}
          value={form.ref}
          onChangeText={(ref) => set({ ref })}
          autoCapitalize="characters"
          autoCorrect={false}
        />
        <ChoiceChips
          label={t('avto.shipment_kind')}
          options={SHIPMENT_KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => codeText('avto.sk_', kind)}
        />
        <Field label={t('avto.carrier')} value={form.carrier} onChangeText={(carrier) => set({ carrier })} />
        <Field label={t('avto.route_from')} value={form.from} onChangeText={(from) => set({ from })} />
        <Field label={t('avto.route_to')} value={form.to} onChangeText={(to) => set({ to })} />
        {date('departure', t('avto.departure'))}
        {date('eta', 'ETA')}
      </FormSection>
      <FormSection icon="car-multiple" title={t('avto.cars_on_shipment')}>
        {cars.data ? (
          <CarsToShip
            cars={cars.data}
            ticked={form.ticked}
            onTick={(id) =>
              set(({ ticked }) => ({
                ticked: toggled(ticked, id),
              }))
            }
          />
        ) : (
          <PageState inline error={cars.error} onRetry={() => cars.reload()} />
        )}
      </FormSection>
    </FormScreen>
  );
}

type CarsProps = { cars: readonly AvtoCar[]; ticked: readonly string[]; onTick: (id: string) => void };

function CarsToShip({ cars, ticked, onTick }: CarsProps) {
  const { t } = useTranslation();
  if (cars.length === 0) return <Text style={kit.muted}>{t('avto.no_cars_to_ship')}</Text>;
  return (
    <View>
      {cars.map((car, i) => (
        <Tap key={car.id} role="checkbox" on={ticked.includes(car.id)} onPress={() => onTick(car.id)}>
          <CarLine
            vin
            first={i === 0}
            car={car}
            sub={[car.source_country, car.source_seller]}
            lead={<TickBox on={ticked.includes(car.id)} />}
          />
        </Tap>
      ))}
    </View>
  );
}
