import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { fmtDate, joined, money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { alertText, carTitle } from '../cars';
import { blockerText } from '../errors';
import { km } from '../numbers';
import { canBeScrapped, isInChain, isOurs } from '../stages';
import type { AvtoVehicle } from '../vehicles';
import { StagePill } from './carLine';
import { CarPhoto } from './carPhoto';
import { marginInk } from './carRow';

/** What the car is and where it stands, with what can be done with it. */
export function CarHead({ car }: { car: AvtoVehicle }) {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  const { stage, shipment } = car;
  const open = (screen: string) => router.navigate(`/avto/car/${screen}?id=${encodeURIComponent(car.id)}`);
  return (
    <>
      <CarPhoto vehicleId={car.id} fileId={car.cover_photo_id} style={s.cover} />
      <Panel>
        <Text style={s.title}>{carTitle(car)}</Text>
        <Text style={kit.muted} selectable>
          VIN {car.vin}
        </Text>
        <Text style={kit.text}>{joined(car.stock_no, car.plate, km(car.mileage_km), car.colour, car.location)}</Text>
        <View style={s.line}>
          <StagePill stage={stage} />
          <Text style={kit.muted}>
            {joined(
              t('mobile.avto.in_stage_days', { n: car.days_in_stage }),
              `${t('avto.days_in_stock')}: ${car.days_in_stock}`,
            )}
          </Text>
        </View>
        {shipment && (
          <Text style={kit.muted}>
            {joined(
              `${t('avto.container')}: ${shipment.ref}`,
              shipment.eta && t('avto.eta', { d: fmtDate(shipment.eta) }),
            )}
          </Text>
        )}
        {manages && isOurs(stage) && (
          <Button leads icon="swap-horizontal" label={t('mobile.avto.change_stage')} onPress={() => open('stage')} />
        )}
        {manages && (
          <View style={kit.wrap}>
            <Button
              leads
              size="s"
              look="soft"
              icon="pencil-outline"
              label={t('avto.edit')}
              onPress={() => open('edit')}
            />
            {canBeScrapped(stage) && (
              <Button
                leads
                size="s"
                look="line"
                tone="red"
                icon="car-off"
                label={t(stage === 'scrapped' ? 'avto.st_scrapped' : 'lifeA.scrap_btn')}
                onPress={() => open('scrap')}
              />
            )}
          </View>
        )}
      </Panel>
    </>
  );
}

const Listed = ({ lines }: { lines: readonly string[] }) =>
  lines.map((line) => (
    <Text key={line} style={kit.text}>
      • {line}
    </Text>
  ));

/** What is late, and what still keeps the car from being sold. */
export function CarWarnings({ car }: { car: AvtoVehicle }) {
  const { t } = useTranslation();
  const { alerts, sale_blockers: blockers, stage } = car;
  return (
    <>
      {alerts.length > 0 && (
        <Panel fill="red" title={t('avto.alerts')}>
          <Listed lines={alerts.map((alert) => alertText(t, alert))} />
        </Panel>
      )}
      {isInChain(stage) && stage !== 'for_sale' && blockers.length > 0 && (
        <Panel fill="orange" title={t('avto.for_sale_needs')}>
          <Listed lines={blockers.map((code) => blockerText(t, code))} />
        </Panel>
      )}
    </>
  );
}

export function CarPrices({ car }: { car: AvtoVehicle }) {
  const { t } = useTranslation();
  const { list_price, min_price, sold_price, landed_cost, margin } = car;
  return (
    <Panel title={t('mobile.avto.prices')}>
      <Pair label={t('avto.list_price')} value={money(list_price)} />
      <Pair label={t('avto.min_price')} value={money(min_price)} />
      {sold_price !== null && <Pair label={t('mobile.avto.sold_price')} value={money(sold_price)} />}
      {landed_cost !== null && <Pair bold="both" label={t('avto.landed_cost')} value={money(landed_cost)} />}
      {margin !== null && (
        <Pair bold="both" label={t('avto.margin')} value={money(margin)} color={marginInk(margin).color} />
      )}
    </Panel>
  );
}

const s = StyleSheet.create({
  cover: { width: '100%', aspectRatio: 1.6, borderRadius: 18 },
  title: { ...kit.heading, fontSize: 20 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 },
});
