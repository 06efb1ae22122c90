import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { NONE } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { avtoErr } from '../errors';
import { type AvtoPart, checkFit } from '../parts';
import { plainCapitals } from '../reception/draft';
import { fitmentText } from './texts';

const LEAST = 3;

/** The cars that the part fits, and whether a customer's own is among them. */
export function FitCard({ part: { id, fitment } }: { part: AvtoPart }) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const [answer, setAnswer] = useState<string | null>(null);
  const { busy, error, run } = useAction(avtoErr);
  const check = () =>
    run('fit', async () => {
      setAnswer(null);
      const { vehicle, fits } = await checkFit(id, typed.trim());
      const car = vehicle && [vehicle.make, vehicle.model, vehicle.year].filter(Boolean).join(' ');
      setAnswer(car ? `${car}: ${t(fits ? 'partsA.fits_yes' : 'partsA.fits_no')}` : t('partsA.car_not_found'));
    });
  return (
    <Panel title={t('partsA.fits_cars')}>
      {fitment.length === 0 && <Text style={kit.muted}>{NONE}</Text>}
      {fitment.map((fit) => (
        <Text key={fit.id} style={kit.text}>
          {fitmentText(t, fit)}
        </Text>
      ))}
      <View style={kit.row}>
        <View style={kit.fill}>
          <Field
            accessibilityLabel={t('partsA.check_vin_ph')}
            placeholder={t('partsA.check_vin_ph')}
            autoCapitalize="characters"
            autoCorrect={false}
            value={typed}
            onChangeText={(text) => setTyped(plainCapitals(text))}
          />
        </View>
        <Button
          look="soft"
          label={t('partsA.check')}
          busy={busy !== null}
          disabled={typed.trim().length < LEAST}
          onPress={check}
        />
      </View>
      {(error ?? answer) && (
        <Text style={error ? kit.error : kit.strong} accessibilityLiveRegion="polite">
          {error ?? answer}
        </Text>
      )}
    </Panel>
  );
}
