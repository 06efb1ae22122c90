import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { type HeldFile, sendHeld, useHeldPhotos } from '@/core/heldFiles';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDateTime, joined, NONE } from '@/ui/format';
import { HeldFiles } from '@/ui/heldFiles';
import { Panel } from '@/ui/panel';
import { AuthImage } from '@/ui/serverFiles';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { DamageDiagram, MarkNumber } from '../service/damageDiagram';
import { type AvtoReception, type AvtoWorkOrder, orderFilePath } from '../serviceOrders';
import { damageOf, damageTag, isOfDamage, sendDamagePhoto } from './damagePhotos';
import type { Act } from './jobs';
import { isOrderOpen } from './steps';

type Props = { order: AvtoWorkOrder; act: AvtoReception; route: string; run: Act };

/** How the car was handed over: its state, its damages with their photos, and who has signed for them. */
export function ReceptionAct({ order, act, route, run }: Props) {
  const { t } = useTranslation();
  const [selected, setSelected] = useState<number | null>(null);
  const { damages } = act;
  const open = isOrderOpen(order.stage);
  const send = (one: HeldFile) => run('photo', () => sendHeld(one, () => sendDamagePhoto(order.id, one)));
  const snap = useHeldPhotos(route, send, 'damage:');
  return (
    <Panel title={t('svcA.reception_act')}>
      <Text style={kit.text}>
        {joined(
          act.fuel_pct !== null && `${t('svcA.fuel')}: ${act.fuel_pct}%`,
          `${t('svcA.spare_wheel')}: ${t(act.spare_wheel ? 'svcA.yes' : 'svcA.no')}`,
          `${t('svcA.keys')}: ${act.keys_count}`,
          `${t('svcA.contact')}: ${codeText('svcA.ch_', act.contact_channel)}`,
        )}
      </Text>
      {!!act.items_left && <Text style={kit.text}>{`${t('svcA.items_left')}: ${act.items_left}`}</Text>}
      {act.promised_at && <Text style={kit.text}>{`${t('svcA.promised_at')}: ${fmtDateTime(act.promised_at)}`}</Text>}
      {damages.length > 0 && <DamageDiagram damages={damages} selected={selected} onPressMark={setSelected} />}
      {damages.map(({ n, note, photo_ids = [] }, i) => (
        <View key={n} style={[s.damage, i > 0 && kit.divided]}>
          <View style={kit.row}>
            <MarkNumber n={n} on={n === selected} />
            <Text style={[kit.text, kit.fill]}>{note || NONE}</Text>
            {open && (
              <Square
                icon="camera-outline"
                name={`${t('svcA.photo')}: ${t('svcA.damage_n', { n })}`}
                onPress={() => snap(damageTag(n))}
              />
            )}
          </View>
          {photo_ids.length > 0 && (
            <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={s.photos}>
              {photo_ids.map((photo) => (
                <AuthImage key={photo} path={orderFilePath(order.id, photo)} style={s.photo} />
              ))}
            </ScrollView>
          )}
        </View>
      ))}
      <HeldFiles
        place={route}
        only={isOfDamage}
        nameOf={(one) => t('svcA.damage_n', { n: damageOf(one) })}
        onSend={send}
      />
      <Signature order={order} act={act} />
    </Panel>
  );
}

function Signature({ order, act }: Pick<Props, 'order' | 'act'>) {
  const { t } = useTranslation();
  const router = useRouter();
  const { signed_name: name, signed_at, signature_id } = act;
  if (name) {
    return (
      <>
        <Text style={[kit.strong, s.signed]}>{`✓ ${t('svcA.signed_by', { name, at: fmtDateTime(signed_at) })}`}</Text>
        {signature_id && <AuthImage contain path={orderFilePath(order.id, signature_id)} style={s.signature} />}
      </>
    );
  }
  if (!isOrderOpen(order.stage)) return null;
  const params = { wo: order.id, name: order.customer?.name ?? '' };
  return (
    <Button
      icon="draw-pen"
      label={t('svcA.customer_signature')}
      onPress={() => router.navigate({ pathname: '/avto/service/sign', params })}
    />
  );
}

const s = StyleSheet.create({
  damage: { gap: 8, paddingVertical: 8 },
  photos: { gap: 8 },
  photo: { width: 72, height: 72, borderRadius: 10 },
  signed: { color: TINT.green.fg },
  signature: { height: 120, borderRadius: 10, backgroundColor: colors.surface },
});
