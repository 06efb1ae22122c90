import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { Field } from '@/ui/form';
import { fmtDateTime, joined, money, NONE, serverQty } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { aboveZero, numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { TickLine } from '@/ui/tickBox';
import { useAllAdded, useUnadded } from '@/ui/unadded';
import { addDealExtra, cancelDeal, deleteDealExtra, deliverDeal, setDealDocument } from '../deals';
import { isBadPrice, PriceField } from '../numbers';
import { isOpenDeal, PRINT_DOCS } from '../salesKit';
import type { DealProps } from './dealHead';
import { balanceOf, canBeDelivered, hasDeposit, papersOf } from './dealRules';

/** What the buyer takes besides the car. */
export function Extras({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const isOpen = isOpenDeal(deal.status);
  return (
    <Panel title={t('mobile.avto.extras')} gap={0}>
      {deal.extras.length === 0 && <Text style={kit.muted}>{NONE}</Text>}
      {deal.extras.map(({ id, name, qty, price }, i) => (
        <InnerRow
          key={id}
          first={i === 0}
          title={numberOf(qty) === 1 ? name : `${name} × ${serverQty(qty)}`}
          value={money(price)}
          right={
            isOpen && (
              <Bin
                name={`${t('common.delete')}: ${name}`}
                disabled={record.busy !== null}
                onPress={() => record.act(`extra ${id}`, () => deleteDealExtra(deal.id, id))}
              />
            )
          }
        />
      ))}
      {isOpen && <AddExtra deal={deal} record={record} />}
    </Panel>
  );
}

function AddExtra({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  const [price, setPrice] = useState('');
  const off = name.trim() === '' || isBadPrice(price) || record.busy !== null;
  useUnadded(t('mobile.avto.extras'), (name + price).trim() !== '');
  const clear = () => {
    setName('');
    setPrice('');
  };
  return (
    <Locked on={record.busy === 'extra'}>
      <View style={s.add}>
        <View style={s.name}>
          <Field
            placeholder={t('salesA.add_extra_ph')}
            accessibilityLabel={t('mobile.avto.extras')}
            value={name}
            onChangeText={setName}
          />
        </View>
        <View style={s.price}>
          <PriceField
            terse
            placeholder="0.00"
            accessibilityLabel={`${t('mobile.avto.extras')}, AZN`}
            value={price}
            onChange={setPrice}
          />
        </View>
        <Tap
          name={t('salesA.add_extra')}
          disabled={off}
          onPress={() => record.act('extra', () => addDealExtra(deal.id, name.trim(), aboveZero(price) || '0'), clear)}
          style={[s.plus, off && s.off]}
        >
          <Icon name="plus" size={22} color={colors.primaryText} />
        </Tap>
      </View>
    </Locked>
  );
}

export function Papers({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const isLocked = record.busy !== null || deal.status === 'cancelled';
  return (
    <Panel title={t('salesA.docs_and_handover')} gap={4}>
      {papersOf(deal).map((doc) => {
        const done = deal.documents[doc] === 'done';
        return (
          <Tap
            key={doc}
            role="checkbox"
            on={done}
            disabled={isLocked}
            onPress={() => record.act(`paper ${doc}`, () => setDealDocument(deal.id, doc, !done))}
            style={s.paper}
          >
            <Icon
              name={done ? 'check-circle' : 'circle-outline'}
              size={24}
              color={done ? TINT.green.fg : colors.textMuted}
            />
            <Text style={[kit.text, kit.fill]}>{codeText('salesA.doc_', doc)}</Text>
          </Tap>
        );
      })}
      <View style={kit.wrap}>
        {PRINT_DOCS.map((doc) => (
          <Button
            key={doc}
            leads
            size="s"
            look="soft"
            icon="printer-outline"
            label={codeText('salesA.doc_', doc)}
            onPress={() => router.navigate(`/avto/sales/deal/print?id=${encodeURIComponent(deal.id)}&doc=${doc}`)}
          />
        ))}
      </View>
    </Panel>
  );
}

/** The handover, or how the sale has ended. */
export function DealEnd({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const { status, delivered_at, cancel_reason, deposit_kept } = deal;
  const allAdded = useAllAdded(record.refuse);
  if (status === 'delivered') {
    return <Text style={s.delivered}>✓ {t('salesA.delivered_at', { at: fmtDateTime(delivered_at) })}</Text>;
  }
  if (status === 'cancelled') {
    return (
      <Text style={kit.error}>
        {`${t('salesA.ds_cancelled')}: ${joined(cancel_reason, deposit_kept && t('salesA.deposit_kept'))}`}
      </Text>
    );
  }
  if (!isOpenDeal(status)) return null;
  const deliver = async () => {
    if (allAdded()) await record.act('deliver', () => deliverDeal(deal.id));
  };
  return (
    <View style={s.end}>
      {balanceOf(deal) > 0 && <Text style={kit.muted}>{t('salesA.balance_must_be_zero')}</Text>}
      <Button
        size="l"
        icon="car-key"
        label={t('salesA.deliver')}
        disabled={!canBeDelivered(deal)}
        busy={record.busy === 'deliver'}
        onPress={deliver}
      />
    </View>
  );
}

export function CancelBox({ deal, record }: DealProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const [reason, setReason] = useState('');
  const [keeps, setKeeps] = useState(false);
  if (!open) {
    return (
      <Tap onPress={() => setOpen(true)} style={s.cancel}>
        <Text style={[kit.link, { color: colors.danger }]}>{t('salesA.cancel_deal')}</Text>
      </Tap>
    );
  }
  const why = reason.trim();
  const canKeep = hasDeposit(deal);
  const busy = record.busy === 'cancel';
  return (
    <Panel>
      <Locked on={busy}>
        <Field label={t('salesA.cancel_reason')} value={reason} onChangeText={setReason} />
        {canKeep && <TickLine label={t('salesA.keep_deposit')} on={keeps} onChange={setKeeps} />}
        <View style={kit.row}>
          <Button leads look="soft" label={t('avto.cancel')} onPress={() => setOpen(false)} style={kit.fill} />
          <Button
            tone="red"
            label={t('salesA.cancel_deal')}
            disabled={why === ''}
            busy={busy}
            onPress={() =>
              record.act(
                'cancel',
                () => cancelDeal(deal.id, why, canKeep && keeps),
                () => setOpen(false),
              )
            }
            style={kit.fill}
          />
        </View>
      </Locked>
    </Panel>
  );
}

const s = StyleSheet.create({
  add: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingTop: 10 },
  name: { flex: 2 },
  price: { flex: 1, minWidth: 76 },
  plus: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: colors.primary,
  },
  off: { opacity: 0.5 },
  paper: { ...kit.row, gap: 10, minHeight: 44 },
  delivered: { ...kit.strong, color: TINT.green.fg },
  end: { gap: 8 },
  cancel: { minHeight: 44, justifyContent: 'center', alignSelf: 'center' },
});
