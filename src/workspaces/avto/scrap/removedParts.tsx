import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { ChoiceChips, Field } from '@/ui/form';
import { joined, money, NONE } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { dotted, num, numberOf, sumMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useUnadded } from '@/ui/unadded';
import { isBadPrice, PriceField } from '../numbers';
import { plainCapitals } from '../reception/draft';
import { type AvtoScrapPart, addScrapPart, PART_CONDITIONS, type PartCondition, removeScrapPart } from '../scraps';
import { type ScrapProps, useManages } from './rules';

/** The used parts that were taken off the car. */
export function RemovedParts({ view, record }: ScrapProps) {
  const { t } = useTranslation();
  const { scrap, parts } = view;
  const canChange = useManages() && scrap?.status === 'open';
  const worth = sumMoney(parts.filter((part) => part.active).map((part) => part.price));
  return (
    <>
      <SectionLabel>
        {t('lifeA.removed_parts', { parts: money(worth), metal: money(scrap?.metal_amount ?? 0) })}
      </SectionLabel>
      <Panel gap={0}>
        {parts.length === 0 && <Text style={kit.muted}>{NONE}</Text>}
        {parts.map((part, i) => (
          <PartRow
            key={part.product_id}
            part={part}
            first={i === 0}
            canChange={canChange}
            view={view}
            record={record}
          />
        ))}
        {canChange && <AddPart view={view} record={record} />}
        <Text style={[kit.muted, s.hint]}>{t('lifeA.condition_hint')}</Text>
      </Panel>
    </>
  );
}

type RowProps = ScrapProps & { part: AvtoScrapPart; first: boolean; canChange: boolean };

function PartRow({ part, first, canChange, view: { vehicle }, record }: RowProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { product_id, name, condition, price, active } = part;
  const isThere = numberOf(part.in_stock) > 0;
  const remove = async () => {
    const message = name;
    if (!(await ask({ title: t('mobile.avto2.delete_q'), message, yes: t('common.delete'), danger: true }))) return;
    await record.act(`remove ${product_id}`, () => removeScrapPart(vehicle.id, product_id));
  };
  return (
    <View style={[kit.row, !first && kit.divided, !active && s.gone]}>
      <View style={kit.fill}>
        <InnerRow
          first
          title={name}
          sub={joined(condition ?? NONE, isThere ? t('lifeA.in_used_stock') : active && t('lifeA.sold'))}
          value={money(price)}
          onPress={() => router.navigate(`/avto/parts/${encodeURIComponent(product_id)}`)}
        />
      </View>
      {canChange && active && isThere && (
        <Bin name={`${t('common.delete')}: ${name}`} disabled={record.busy !== null} onPress={remove} />
      )}
    </View>
  );
}

const EMPTY = { name: '', price: '', oem: '' };

function AddPart({ view: { vehicle }, record }: ScrapProps) {
  const { t } = useTranslation();
  const [form, setForm] = useState(EMPTY);
  const [condition, setCondition] = useState<PartCondition>('B');
  const set = (change: Partial<typeof EMPTY>) => setForm((f) => ({ ...f, ...change }));
  const name = form.name.trim();
  useUnadded(t('lifeA.part_ph'), Object.values(form).join('').trim() !== '');
  const isReady = name !== '' && !isBadPrice(form.price) && Math.abs(num(form.price)) > 0;
  const add = () =>
    record.act(
      'part',
      () => addScrapPart(vehicle.id, { name, condition, price: dotted(form.price), oem: form.oem.trim() || null }),
      () => setForm(EMPTY),
    );
  return (
    <Locked on={record.busy !== null}>
      <View style={s.add}>
        <Field
          placeholder={t('lifeA.part_ph')}
          accessibilityLabel={t('mobile.avto2.name')}
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <ChoiceChips options={PART_CONDITIONS} selected={condition} onSelect={setCondition} />
        <View style={kit.row}>
          <View style={kit.fill}>
            <PriceField
              minus
              placeholder={t('lifeA.price')}
              accessibilityLabel={t('lifeA.price')}
              value={form.price}
              onChange={(price) => set({ price })}
            />
          </View>
          <View style={kit.fill}>
            <Field
              placeholder="OEM"
              accessibilityLabel="OEM"
              selectTextOnFocus
              autoCapitalize="characters"
              autoCorrect={false}
              value={form.oem}
              onChangeText={(oem) => set({ oem: plainCapitals(oem) })}
            />
          </View>
        </View>
        <Button
          look="soft"
          icon="plus"
          label={t('svcA.add')}
          busy={record.busy === 'part'}
          disabled={!isReady}
          onPress={add}
        />
      </View>
    </Locked>
  );
}

const s = StyleSheet.create({
  gone: { opacity: 0.5 },
  add: { gap: 10, paddingTop: 12 },
  hint: { paddingTop: 12 },
});
