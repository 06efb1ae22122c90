import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Field } from '@/ui/form';
import { Locked } from '@/ui/formScreen';
import { DigitField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { carTitle } from '../cars';
import { PaidFromField } from '../cost/paidFrom';
import { PriceField } from '../numbers';
import { startScrap } from '../scraps';
import { canStart, isBoughtBack, type ScrapProps, START, type StartForm, startBody } from './rules';

/** Begins the end of a car. One that the dealership had sold is bought back first. */
export function StartCard({ view: { vehicle }, record }: ScrapProps) {
  const { t } = useTranslation();
  const [form, setForm] = useState(START);
  const set = (change: Partial<StartForm>) => setForm((f) => ({ ...f, ...change }));
  const buysBack = isBoughtBack(vehicle);
  const start = async () => {
    const yes = t('lifeA.start_scrap');
    if (!(await ask({ title: yes, message: carTitle(vehicle), yes, danger: true }))) return;
    await record.act('start', () => startScrap(vehicle.id, startBody(form, buysBack)));
  };
  return (
    <Locked on={record.busy !== null}>
      <Panel gap={12}>
        <Text style={kit.muted}>{t('lifeA.start_hint')}</Text>
        <Field
          required
          label={t('lifeA.reason')}
          placeholder={t('lifeA.reason_ph')}
          value={form.reason}
          onChangeText={(reason) => set({ reason })}
        />
        <DigitField label={t('lifeA.final_km')} value={form.km} onChange={(km) => set({ km })} />
        {buysBack && (
          <>
            <PriceField required label={t('lifeA.buy_price')} value={form.price} onChange={(price) => set({ price })} />
            <PaidFromField value={form.paid} onChange={(paid) => set({ paid })} />
          </>
        )}
        <Button
          size="l"
          tone="red"
          label={t('lifeA.start_scrap')}
          busy={record.busy === 'start'}
          disabled={!canStart(form, buysBack)}
          onPress={start}
        />
      </Panel>
    </Locked>
  );
}
