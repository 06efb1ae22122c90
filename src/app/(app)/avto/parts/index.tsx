import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { GoodsSearchBox, SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Notice } from '@/ui/notice';
import { isBarcode } from '@/ui/numbers';
import { CameraScanner, scanFeedback } from '@/ui/scan';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { useAnswer } from '@/ui/useAnswer';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { PartRow } from '@/workspaces/avto/part/partRow';
import { grouped, isVin } from '@/workspaces/avto/part/rows';
import { searchParts } from '@/workspaces/avto/parts';
import { useBasketCount } from '@/workspaces/avto/partsBasket';
import { plainCapitals } from '@/workspaces/avto/reception/draft';

const LEAST = 3; // letters of a car

/** Finds parts by name, number, barcode or the car that they are for. */
export default function PartsSearch() {
  const { t, i18n } = useTranslation();
  const keeps = useAuthStore((s) => hasPerm(s.claims, 'avto.parts'));
  const count = useBasketCount();
  const [query, setQuery] = useState('');
  const [car, setCar] = useState('');
  const [camera, setCamera] = useState(false);
  const [tries, setTries] = useState(0);
  const vehicle_q = car.trim().length < LEAST ? '' : car;
  const { data, error, busy } = useAnswer(
    () => searchParts({ q: query, vehicle_q }),
    JSON.stringify([query, car, i18n.language, tries]),
    { wait: query || car ? 350 : 0, keep: true, errorText: avtoErr },
  );
  const answer = error ? null : data;
  const scan = (code: string) => {
    scanFeedback();
    setCamera(false);
    const vin = plainCapitals(code.trim());
    if (isVin(vin)) setCar(vin);
    else setQuery(code.trim());
  };
  const vehicle = answer?.vehicle;
  const clear = t('mobile.ui.close');
  return (
    <ListFrame
      items={answer && !(busy && answer.rows.length === 0) ? grouped(answer.rows) : null}
      keyOf={({ part }, i) => `${part.id} ${i}`}
      row={({ part, isAnalogue }) => <PartRow part={part} isAnalogue={isAnalogue} sells />}
      error={busy ? null : error}
      onRefresh={error ? () => setTries((n) => n + 1) : undefined}
      empty={t('partsA.no_parts')}
      head={
        <>
          <AvtoTabs active="p_search" basket={count} />
          {keeps && <AddButton label={t('mobile.avto2.new_part')} to="/avto/parts/new" />}
          <View style={[kit.row, { gap: 8 }]}>
            <View style={kit.fill}>
              <GoodsSearchBox placeholder={t('partsA.find_ph')} value={query} onChangeText={setQuery} clear={clear} />
            </View>
            <Square
              icon="barcode-scan"
              name={t('mobile.avto.scan')}
              on={camera}
              onPress={() => setCamera((open) => !open)}
            />
          </View>
          {camera && <CameraScanner onScan={scan} label={t('mobile.avto.scan_hint')} />}
          <SearchBox
            placeholder={t('partsA.car_ph')}
            value={car}
            onChangeText={(text) => setCar(plainCapitals(text))}
            onSubmitEditing={() => {
              if (!isBarcode(car)) return;
              setCar('');
              setQuery(car); // a part was scanned there
            }}
            autoCapitalize="characters"
            clear={clear}
          />
          {vehicle ? (
            <Notice
              tone="green"
              icon="check"
              text={`${[vehicle.make, vehicle.model, vehicle.year, vehicle.engine].filter(Boolean).join(' ')} · ${t('partsA.recognised')}`}
            />
          ) : (
            vehicle_q !== '' && answer && !busy && <Text style={kit.muted}>{t('partsA.car_not_found')}</Text>
          )}
        </>
      }
    />
  );
}
