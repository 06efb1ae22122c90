import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { PayAccount } from '@/core/company/payAccounts';
import { type AccountBalances, fetchAccountBalances } from '@/core/company/payAccounts';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { AccountChips } from '@/ui/accountChips';
import { Button } from '@/ui/button';
import { businessToday } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { DocDateField } from '@/ui/docDate';
import { Field } from '@/ui/form';
import { fmtDate, money, qty, uom } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { isBadMoney, numberOf, roundMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { IconTile, Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { purErr } from '@/workspaces/purchasing/errors';
import { type Credit, CreditChips } from '@/workspaces/purchasing/return/creditChips';
import { returnTone } from '@/workspaces/purchasing/return/pick';
import {
  cancelPurchaseReturn,
  confirmPurchaseReturn,
  fetchPurchaseReturn,
  type PurchaseReturn,
  refundPurchaseReturn,
  settleRefund,
} from '@/workspaces/purchasing/returns';

const load = async (id: string) => {
  await settleRefund(id);
  return fetchPurchaseReturn(id);
};

export default function PurchaseReturnScreen() {
  const { id } = useParams<{ id: string }>();
  return <Return key={id} id={id} />;
}

function Return({ id }: { id: string }) {
  const { t } = useTranslation();
  const claims = useAuthStore((session) => session.claims);
  const record = useRecord(() => load(id), {
    focus: false,
    errorText: purErr,
    title: t('mobile.purchasing.po_action_failed'),
    terms: ({ return_value, credit_outstanding }) => [return_value, credit_outstanding],
  });
  const { busy, act } = record;
  const balances = useFresh(fetchAccountBalances, { focus: false }).data ?? null;
  return (
    <RecordPage record={record}>
      {(one) => (
        <Sending value={record.sending}>
          <Facts one={one} />
          {one.status === 'confirmed' && <CreditCard one={one} />}
          {one.status === 'draft' && hasPerm(claims, 'po.write') && (
            <Confirm id={id} balances={balances} busy={busy} act={act} />
          )}
          {one.status === 'confirmed' && numberOf(one.credit_outstanding) > 0 && hasPerm(claims, 'ap.write') && (
            <Refund
              id={id}
              most={roundMoney(numberOf(one.credit_outstanding))}
              balances={balances}
              busy={busy}
              act={act}
            />
          )}
        </Sending>
      )}
    </RecordPage>
  );
}

function Facts({ one }: { one: PurchaseReturn }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <>
      <Panel>
        <View style={kit.row}>
          <IconTile icon="keyboard-return" tint="teal" />
          <View style={kit.fill}>
            <Text style={kit.title}>{one.doc_no ?? '—'}</Text>
            <Text style={{ ...fonts.display, fontSize: 26, color: colors.text }}>{money(one.return_value)}</Text>
          </View>
          <Pill label={codeText('mobile.pur2.ret.status_', one.status)} tone={returnTone(one.status)} />
        </View>
      </Panel>
      <Panel gap={2}>
        <Pair
          label={t('mobile.pur2.payable.po')}
          value={one.po_doc_no ?? '—'}
          color={colors.primary}
          onPress={() => router.navigate({ pathname: '/manage/purchasing/orders/[id]', params: { id: one.po_id } })}
        />
        <Pair label={t('mobile.purchasing.po_supplier')} value={one.supplier_name ?? '—'} none="hide" />
        <Pair label={t('mobile.pur2.ret.item')} value={one.product_name || '—'} />
        <Pair
          label={t('mobile.purchasing.qty')}
          value={[qty(numberOf(one.qty)), uom(one.unit)].filter(Boolean).join(' ')}
          none="hide"
        />
        <Pair label={t('mobile.pur2.ret.unit_cost')} value={money(one.unit_cost)} />
        <Pair label={t('mobile.pur2.ret.date')} value={fmtDate(one.return_date)} />
        <Pair label={t('mobile.purchasing.po_location')} value={one.location_name} none="hide" />
        <Pair label={t('mobile.pur2.ret.created_by')} value={one.created_by_name} none="hide" />
        <Pair
          label={t('mobile.pur2.ret.confirmed_at')}
          value={one.confirmed_at && fmtDate(one.confirmed_at)}
          none="hide"
        />
        {one.note ? <Text style={kit.text}>{one.note}</Text> : null}
      </Panel>
    </>
  );
}

function CreditCard({ one }: { one: PurchaseReturn }) {
  const { t } = useTranslation();
  const open = numberOf(one.credit_outstanding) > 0;
  return (
    <>
      <SectionLabel>{t('mobile.pur2.ret.credit')}</SectionLabel>
      <Panel gap={2}>
        <Pair label={t('mobile.pur2.ret.value')} value={money(one.return_value)} />
        <Pair label={t('mobile.pur2.ret.refunded')} value={money(one.refunded_amount)} />
        <Pair
          line="above"
          bold="both"
          color={open ? '#C2410C' : '#1F9D55'}
          label={t('mobile.pur2.ret.outstanding')}
          value={money(one.credit_outstanding)}
        />
        {!open && <Text style={kit.muted}>{t('mobile.pur2.ret.settled')}</Text>}
      </Panel>
    </>
  );
}

type ActProps = {
  id: string;
  balances: AccountBalances | null;
  busy: string | null;
  act: (name: string, work: () => Promise<unknown>, after?: () => void) => Promise<unknown>;
};

function Confirm({ id, balances, busy, act }: ActProps) {
  const { t } = useTranslation();
  const [credit, setCredit] = useState<Credit>('advance');
  const [account, setAccount] = useState<PayAccount>('cash');
  const cancel = async () => {
    const title = t('mobile.pur2.ret.cancel_q');
    const message = t('mobile.pur2.ret.cancel_q_msg');
    const buttons = { yes: t('mobile.pur2.ret.cancel'), no: t('mobile.ui.cancel'), danger: true };
    if (await ask({ title, message, ...buttons })) await act('cancel', () => cancelPurchaseReturn(id));
  };
  return (
    <>
      <SectionLabel>{t('mobile.pur2.ret.confirm_title')}</SectionLabel>
      <Panel>
        <CreditChips value={credit} onChange={setCredit} />
        {credit === 'cash' && (
          <AccountChips
            label={t('mobile.pur2.ret.refund_account')}
            value={account}
            onChange={setAccount}
            texts="mobile.pur2.acc"
            balances={balances}
            amount={0}
            out={false}
          />
        )}
        <Button
          size="l"
          label={t('mobile.pur2.ret.confirm')}
          busy={busy === 'confirm'}
          onPress={() => act('confirm', () => confirmPurchaseReturn(id, credit, account))}
        />
        <Button look="line" tone="red" label={t('mobile.pur2.ret.cancel')} busy={busy === 'cancel'} onPress={cancel} />
      </Panel>
    </>
  );
}

function Refund({ id, most, balances, busy, act }: ActProps & { most: number }) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState<string | null>(null); // untouched: all that is left
  const [account, setAccount] = useState<PayAccount>('cash');
  const [note, setNote] = useState('');
  const [date, setDate] = useState('');
  const amount = typed ?? most.toFixed(2);
  const value = roundMoney(numberOf(amount));
  const refund = () =>
    act(
      'refund',
      () => refundPurchaseReturn(id, value, account, note.trim() || null, date || businessToday()),
      () => {
        setTyped(null);
        setNote('');
        setDate('');
      },
    );
  return (
    <>
      <SectionLabel>{t('mobile.pur2.ret.refund_title')}</SectionLabel>
      <Panel>
        <DocDateField doc="supplier_refund" value={date} onChange={setDate} />
        <MoneyField
          label={t('mobile.pur2.pay.amount')}
          value={amount}
          onChange={(text) => setTyped(text)}
          comma="keep"
          helper={t('mobile.pur2.pay.partial_hint', { max: money(most) })}
          fault={value > most ? t('mobile.pur2.pay.too_much', { max: money(most) }) : undefined}
        />
        <AccountChips
          label={t('mobile.pur2.ret.refund_account')}
          value={account}
          onChange={setAccount}
          texts="mobile.pur2.acc"
          balances={balances}
          amount={0}
          out={false}
        />
        <Field label={t('mobile.pur2.notes')} value={note} onChangeText={setNote} />
        <Button
          size="l"
          label={t('mobile.pur2.ret.refund')}
          busy={busy === 'refund'}
          disabled={isBadMoney(amount) || !(value > 0) || value > most}
          onPress={refund}
        />
      </Panel>
    </>
  );
}
