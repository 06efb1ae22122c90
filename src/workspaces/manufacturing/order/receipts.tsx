import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { dmy } from '@/ui/days';
import { Across, ChoiceChips } from '@/ui/form';
import { decimal, fmtDate, joined, serverQty, unbroken } from '@/ui/format';
import { QtyField } from '@/ui/numberField';
import { dotted, isBadQty, num } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useAllAdded } from '@/ui/unadded';
import { useBusinessToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { unitText } from '../bom/units';
import { decideHeldGoods, type PoReceipt, receiveGoods } from '../productionOrders';
import { expiryFrom } from '../texts';
import { fetchProductProfile } from '../traces';
import type { BlockProps } from './actions';
import { LotFields } from './lotFields';
import { isWorking, lotDay, SCRAP_REASONS } from './rules';

const QC_TONE = { pending: 'orange', rejected: 'red' } as const;

/** The finished goods that came in, what waits for quality, and what comes next. */
export function Receipts(block: BlockProps) {
  const { t } = useTranslation();
  const { order } = block;
  const receives = useAuthStore(({ claims }) => hasPerm(claims, 'production_order.receive'));
  const isHeld = order.requires_qc && order.qc_status === 'pending' && Number(order.qc_hold_qty) > 0;
  return (
    <>
      {order.receipts.length > 0 && (
        <Panel title={t('mobile.mfg2.po.receipts')}>
          {order.receipts.map((receipt) => (
            <Receipt key={receipt.id} receipt={receipt} unit={unitText(order.uom)} />
          ))}
        </Panel>
      )}
      {isHeld && receives && <Held {...block} />}
      {isWorking(order) && receives && <Receive key={order.product_id} {...block} />}
    </>
  );
}

function Receipt({ receipt, unit }: { receipt: PoReceipt; unit: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const prints = useMenuAllowed()('/manufacturing/labels');
  const { unit_cost, lot_no, expiry_date } = receipt;
  const some = (label: string, qty: PoReceipt['scrap_qty']) => Number(qty) > 0 && `${label} ${serverQty(qty)}`;
  const status = receipt.qc_status ?? 'not_required';
  return (
    <View style={[kit.divided, { gap: 4, paddingVertical: 10 }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>
          {joined(receipt.receipt_no, `${serverQty(receipt.accepted_qty)} ${unit}`)}
        </Text>
        <Pill label={codeText('mobile.mfg2.qc.', status)} tone={toneOf(QC_TONE, status)} />
      </View>
      <Text style={kit.muted}>
        {unbroken(
          joined(
            some(t('mobile.mfg2.po.rejected'), receipt.rejected_qty),
            some(t('mobile.mfg2.po.scrap'), receipt.scrap_qty),
            unit_cost !== null && `${decimal(unit_cost, 4)} ₼`,
            lot_no && `${t('mobile.mfg2.po.lot')} ${lot_no}`,
            expiry_date && `${t('mobile.mfg2.po.expiry')} ${fmtDate(expiry_date)}`,
            some(t('mobile.mfg2.po.qc_hold'), receipt.qc_hold_qty),
          ),
        )}
      </Text>
      {prints && (
        <Button
          look="soft"
          size="s"
          leads
          icon="printer-outline"
          label={t('mobile.mfg2.ord.rc.print_label')}
          style={{ alignSelf: 'flex-start' }}
          onPress={() =>
            router.navigate({ pathname: '/manufacturing/labels/[receiptId]', params: { receiptId: receipt.id } })
          }
        />
      )}
    </View>
  );
}

/** Decides about the goods that wait for quality. */
function Held({ order, busy, act, refuse }: BlockProps) {
  const { t } = useTranslation();
  const [rejected, setRejected] = useState('0');
  const decide = async () => {
    if (isBadQty(rejected)) return refuse(t('mobile.mfg2.errors.bad_qty'));
    await act(
      'qc',
      (now) => decideHeldGoods(now, dotted(rejected) || '0'),
      () => setRejected('0'),
    );
  };
  return (
    <Panel title={joined(t('mobile.mfg2.qcbox.title'), `${serverQty(order.qc_hold_qty)} ${unitText(order.uom)}`)}>
      <Text style={kit.muted}>{t('mobile.mfg2.qcbox.approve_hint')}</Text>
      <QtyField label={t('mobile.mfg2.qcbox.reject_qty')} value={rejected} onChange={setRejected} />
      <Button tone="green" label={t('mobile.mfg2.qcbox.approve')} busy={busy === 'qc'} onPress={decide} />
    </Panel>
  );
}

const START = {
  ...{ accepted: '', rejected: '0', scrap: '0', lot: '' },
  reason: undefined as (typeof SCRAP_REASONS)[number] | undefined,
  /** Null until somebody types: then it is the day until which the product keeps. */
  expiry: null as string | null,
};

/** Takes finished goods in. */
function Receive({ order, busy, act, refuse }: BlockProps) {
  const { t } = useTranslation();
  const [form, setForm] = useState(START);
  const set = (change: Partial<typeof START>) => setForm((now) => ({ ...now, ...change }));
  const profile = useFresh(() => fetchProductProfile(order.product_id), { focus: false });
  const keepsUntil = expiryFrom(profile.data?.shelf_life_days, useBusinessToday());
  const expiry = form.expiry ?? dmy(keepsUntil);
  const loses = num(form.rejected) > 0 || num(form.scrap) > 0;
  const allAdded = useAllAdded(refuse);
  const receive = async (finalize: boolean) => {
    if (!(num(form.accepted) > 0)) return refuse(t('mobile.mfg2.po.err_accepted'));
    if ([form.accepted, form.rejected, form.scrap].some(isBadQty)) return refuse(t('mobile.mfg2.errors.bad_qty'));
    const day = lotDay(expiry);
    if (day === null) return refuse(t('mobile.mfg2.bad_date'));
    if (finalize && !allAdded()) return;
    const body = {
      accepted_qty: dotted(form.accepted),
      rejected_qty: dotted(form.rejected) || '0',
      scrap_qty: dotted(form.scrap) || '0',
      lot_no: form.lot.trim() || null,
      expiry_date: day || null,
      scrap_reason: (loses && form.reason) || null,
      finalize,
    };
    await act(
      'receive',
      ({ id }) => receiveGoods(id, body),
      () => set({ accepted: '', lot: '', reason: undefined, expiry: null }),
    );
  };
  const left = Math.max(0, Number(order.planned_qty) - Number(order.accepted_qty));
  return (
    <Panel title={t('mobile.mfg2.po.receive_title')}>
      <Across>
        <QtyField
          label={t('mobile.mfg2.po.accepted_now')}
          placeholder={serverQty(left)}
          value={form.accepted}
          onChange={(accepted) => set({ accepted })}
        />
        <QtyField
          label={t('mobile.mfg2.po.rejected')}
          value={form.rejected}
          onChange={(rejected) => set({ rejected })}
        />
        <QtyField label={t('mobile.mfg2.po.scrap')} value={form.scrap} onChange={(scrap) => set({ scrap })} />
      </Across>
      {loses && (
        <ChoiceChips
          label={t('mobile.mfg2.po.scrap_reason')}
          options={SCRAP_REASONS}
          selected={form.reason}
          onSelect={(reason) => set({ reason })}
          labelOf={(reason) => codeText('mobile.mfg2.scrapreason.', reason)}
        />
      )}
      <LotFields lot={form.lot} expiry={expiry} set={set} />
      <Button
        tone="green"
        icon="package-down"
        label={t('mobile.mfg2.po.receive')}
        busy={busy === 'receive'}
        onPress={() => receive(false)}
      />
      <Button look="soft" tone="green" label={t('mobile.mfg2.po.receive_complete')} onPress={() => receive(true)} />
      <Text style={kit.muted}>{t('mobile.mfg2.po.receive_complete_hint')}</Text>
    </Panel>
  );
}
