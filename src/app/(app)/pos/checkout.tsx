import { useNavigation, useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { useFeaturesStore } from '@/core/features';
import { UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { refreshCatalog } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { tell } from '@/ui/dialog';
import { FitText } from '@/ui/fitText';
import { minus, money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { amountOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useStay } from '@/ui/useStay';
import { Sending } from '@/ui/working';
import type { InternalCreditQuote, PartnerCreditQuote } from '@/workspaces/credit/calls';
import { InternalCreditPanel } from '@/workspaces/credit/internalPanel';
import { PartnerCreditPanel } from '@/workspaces/credit/partnerPanel';
import {
  creditErrText,
  emptyInternalCredit,
  emptyPartnerCredit,
  internalCreditReady,
  partnerCreditReady,
} from '@/workspaces/credit/saleCredit';
import { renewPrices, takeSold, useSaleExtras, useSaleTotals } from '@/workspaces/pos/cart';
import { AccountPanel } from '@/workspaces/pos/checkout/accountPanel';
import { sellOnce } from '@/workspaces/pos/checkout/attempt';
import { type CardEntry, CardFields } from '@/workspaces/pos/checkout/cardFields';
import { CashPanel } from '@/workspaces/pos/checkout/cashPanel';
import { CustomerRow } from '@/workspaces/pos/checkout/customerRow';
import { LoyaltyCard } from '@/workspaces/pos/checkout/loyaltyCard';
import { ModeTabs } from '@/workspaces/pos/checkout/modeTabs';
import { noteSold } from '@/workspaces/pos/checkout/sold';
import { SplitPanel } from '@/workspaces/pos/checkout/splitPanel';
import {
  buildTenders,
  emptySplit,
  HALF,
  isCredit,
  MODES,
  type Mode,
  nameOf,
  type Payment,
  paidToday,
  splitSums,
} from '@/workspaces/pos/checkout/tender';
import { creditBlockReason, earlierText, saleErrorText } from '@/workspaces/pos/checkout/texts';
import { discountCapPct, pointsToEarn, saleOverCap } from '@/workspaces/pos/pricing';
import { usePosSettings } from '@/workspaces/pos/settings';
import { loadCurrentShift, useShiftStore } from '@/workspaces/pos/shiftStore';
import { fetchBankAccounts } from '@/workspaces/pos/shifts';
import { NeedsConnectionError } from '@/workspaces/pos/submitSale';

export default function CheckoutScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const totals = useSaleTotals();
  const settings = usePosSettings();
  const online = useSyncStore((s) => s.online);
  const shift = useShiftStore((s) => s.shift);
  const claims = useAuthStore((s) => s.claims);
  const lends = useFeaturesStore((s) => s.tenantModules?.includes('credit')) && hasPerm(claims, 'credit.sell');
  const customer = useSaleExtras((s) => s.customer);
  const couponId = useSaleExtras((s) => s.couponId);
  const { busy, run } = useAction();
  const selling = useRef(false); // nobody leaves meanwhile: the basket has to stay as it is being sold

  const [mode, setMode] = useState<Mode>('cash');
  const [received, setReceived] = useState('');
  const [typedSplit, setSplit] = useState(emptySplit);
  const split = customer ? typedSplit : { ...typedSplit, account: '' }; // nobody would owe it
  const [accounts, setAccounts] = useState<{ id: string; name: string }[]>([]);
  const [card, setCard] = useState<CardEntry>({ account: null, terminalRef: '' });
  const [partner, setPartner] = useState(emptyPartnerCredit);
  const [partnerQuote, setPartnerQuote] = useState<PartnerCreditQuote | null>(null);
  const [internal, setInternal] = useState(emptyInternalCredit);
  const [internalQuote, setInternalQuote] = useState<InternalCreditQuote | null>(null);
  useEffect(() => {
    fetchBankAccounts().then((rows) => {
      setAccounts(rows);
      setCard((entry) => ({ ...entry, account: entry.account ?? rows[0]?.id ?? null }));
    });
  }, []);

  const navigation = useNavigation();
  useEffect(
    () => navigation.addListener('beforeRemove', (event) => selling.current && event.preventDefault()),
    [navigation],
  );
  useStay(busy !== null); // a browser's "back" asks only this

  const due = totals.grandTotal;
  const blocked = creditBlockReason(customer, due);
  const cap = discountCapPct(claims?.role, settings);
  const over = saleOverCap(totals, cap);
  const sums = splitSums(split, due);
  const ready = {
    cash: amountOf(received) + HALF >= due,
    card: true,
    credit: blocked === null && online,
    partner: online && partnerCreditReady(partner, due, partnerQuote),
    internal: online && internalCreditReady(internal, due, customer !== null, internalQuote),
    split: sums.ready && (sums.account <= 0 || (customer !== null && online)),
  }[mode];
  const can = due > 0 && totals.lines.length > 0 && shift !== null && !over && ready;
  const payment: Payment = {
    due,
    received: amountOf(received),
    split,
    bankAccount: card.account,
    terminalRef: card.terminalRef,
    partner,
    internal,
  };
  const points = customer ? pointsToEarn(paidToday(mode, payment), settings) : 0;
  const creditLines = totals.lines.map((l) => ({ product_id: l.product.id, qty: l.qty, line_total: l.lineTotal }));

  const complete = async () => {
    if (!can || !shift) return;
    const { tenders, change } = buildTenders(mode, payment);
    const requireOnline = tenders.some(isCredit);
    selling.current = true;
    try {
      const { saleId, docNo, sent, earlier, bank } = await sellOnce({
        totals,
        locationId: shift.location_id,
        customerId: customer?.id ?? null,
        couponId,
        tenders,
        changeGiven: change,
        requireOnline,
        waitForServer: online && settings?.allow_negative_stock !== true,
      }).finally(() => {
        selling.current = false;
      });
      const hasMore = takeSold(earlier?.lines);
      router.dismissAll();
      router.navigate({
        pathname: '/pos/done',
        params: noteSold({
          id: saleId,
          doc: docNo ?? '',
          total: String(earlier ? Number(earlier.grand_total) : due),
          change: String(earlier ? 0 : change),
          sent: sent ? '1' : '0',
        }),
      });
      if (earlier) tell(t('mobile.pos2.earlier_title'), earlierText(earlier.tenders, hasMore, bank));
    } catch (e) {
      const [title, text] = failure(e, requireOnline);
      tell(title, text);
    }
  };
  const failure = (e: unknown, onCredit: boolean): [title: string, text: string] => {
    const failed = t('mobile.pos.sale_failed_title');
    if (e instanceof NeedsConnectionError) return [failed, t('mobile.pos2.credit_needs_online')];
    if (e instanceof UnsureError) return [t('mobile.pos2.unsure_sale'), e.message];
    if (!(e instanceof ApiError)) return [failed, (e instanceof Error && e.message) || t('mobile.pos.unknown_error')];
    const ofCredit = onCredit ? creditErrText(t, e, () => '') : '';
    if (ofCredit) return [failed, ofCredit];
    if (e.code === 'tender_mismatch') refreshCatalog().then(renewPrices); // for the next attempt
    if (e.code === 'no_open_shift') loadCurrentShift(); // somebody has closed it
    const { title, lines } = saleErrorText(e);
    return [title, lines.join('\n')];
  };

  const onCredit = mode === 'credit' || mode === 'partner' || mode === 'internal';
  return (
    <PageScroll
      gap={10}
      foot={
        <FooterButton
          label={t(onCredit ? 'mobile.pos2.complete_credit_sale' : 'mobile.pos.complete_sale')}
          disabled={!can}
          busy={busy !== null}
          onPress={() => run('complete', complete)}
        />
      }
    >
      <Sending value={busy !== null}>
        <View style={[kit.row, { paddingHorizontal: 4 }]}>
          <View style={kit.fill}>
            <Text style={kit.title}>{t('mobile.pos.amount_due')}</Text>
            {totals.discountTotal > 0 && (
              <Text style={kit.muted}>{`${t('mobile.pos.discount')} ${minus(totals.discountTotal)}`}</Text>
            )}
          </View>
          <FitText style={[kit.amount, { fontSize: 30, flexShrink: 1 }]}>{money(due)}</FitText>
        </View>
        <CustomerRow />
        <LoyaltyCard />
        {points > 0 && <Text style={kit.muted}>{t('mobile.pos2.loyalty.will_earn', { count: points, points })}</Text>}
        <ModeTabs
          modes={MODES.filter((one) => lends || (one !== 'partner' && one !== 'internal'))}
          value={mode}
          onChange={setMode}
        />
        {mode === 'cash' && <CashPanel due={due} value={received} onChange={setReceived} />}
        {mode === 'card' && (
          <>
            <CardFields accounts={accounts} value={card} onChange={setCard} />
            <Text style={kit.muted}>{t('mobile.pos2.card_hint')}</Text>
          </>
        )}
        {mode === 'credit' && <AccountPanel customer={customer} blocked={blocked} online={online} />}
        {mode === 'partner' && (
          <PartnerCreditPanel
            total={due}
            lines={creditLines}
            value={partner}
            onChange={setPartner}
            onQuote={setPartnerQuote}
          />
        )}
        {mode === 'internal' && (
          <InternalCreditPanel
            total={due}
            lines={creditLines}
            value={internal}
            onChange={setInternal}
            onQuote={setInternalQuote}
            customerName={nameOf(customer)}
          />
        )}
        {(mode === 'partner' || mode === 'internal') && !online && (
          <Text style={kit.error}>{t('mobile.pos2.credit_needs_online')}</Text>
        )}
        {mode === 'split' && (
          <SplitPanel
            due={due}
            value={split}
            onChange={setSplit}
            hasCustomer={customer !== null}
            online={online}
            accounts={accounts}
            card={card}
            onCard={setCard}
          />
        )}
        {!shift && <Notice tone="orange" text={t('mobile.pos2.close_err.no_open_shift')} />}
        {over && <Notice tone="red" text={t('mobile.pos2.discount_over_cap_sale', { cap })} />}
      </Sending>
    </PageScroll>
  );
}
