import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ToldError } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { FootSum } from '@/ui/footSum';
import { money, moneyPlain, serverQty } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useRecord } from '@/ui/useRecord';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { BasketLine } from '@/workspaces/avto/part/basketLine';
import { BuyerCard } from '@/workspaces/avto/part/buyerCard';
import type { CounterReceipt } from '@/workspaces/avto/parts';
import { type Payment, useBasketCount, usePartsBasket } from '@/workspaces/avto/partsBasket';
import { saleErrorText, sellBasket, shareReceipt, totalsOf } from '@/workspaces/avto/partsSale';

const PAYMENTS: readonly Payment[] = ['cash', 'card', 'credit'];
const hideReceipt = () => usePartsBasket.setState({ receipt: null });
/** What is booked is an earlier sale: nobody may take it for the one on the screen. */
function tellBooked(e: unknown) {
  if (!(e instanceof ToldError && e.isBooked)) throw e;
  tell(e.message);
}

/** The till of the parts counter: it sells what lies in the basket. */
export default function PartsCounter() {
  const { t } = useTranslation();
  const router = useRouter();
  const lines = usePartsBasket((basket) => basket.lines);
  const customer = usePartsBasket((basket) => basket.customer);
  const chosen = usePartsBasket((basket) => basket.payment);
  const receipt = usePartsBasket((basket) => basket.receipt);
  const count = useBasketCount();
  const [last, setLast] = useState<Payment>('cash'); // at this counter the next customer often pays like the one before
  const [sold, setSold] = useState(0);
  const payment = chosen ?? last;
  useEffect(() => hideReceipt, []);

  const record = useRecord(null, { errorText: saleErrorText });
  const sell = () =>
    record.act(
      'sell',
      () => sellBasket(payment).catch(tellBooked),
      () => {
        setLast(payment);
        setSold((n) => n + 1);
      },
    );
  const needsCustomer = payment === 'credit' && !customer;
  const { rate, subtotal, discount, total } = totalsOf(lines, customer);
  return (
    <FormScreen
      record={record}
      saveLabel={t('partsA.pay_and_print')}
      onSave={sell}
      disabled={lines.length === 0 || needsCustomer}
      showAt={receipt && 0}
      sum={lines.length > 0 && <FootSum error={null} text={t('svcA.total')} total={money(total)} />}
    >
      <AvtoTabs active="p_counter" basket={count} />
      {receipt && <Receipt receipt={receipt} />}
      <Panel title={t('partsA.basket')} gap={0}>
        {lines.length === 0 && (
          <View style={{ gap: 10 }}>
            <Text style={kit.muted}>{t('partsA.counter_hint')}</Text>
            <Button
              look="soft"
              icon="magnify"
              label={t('partsA.search')}
              onPress={() => router.replace('/avto/parts')}
            />
          </View>
        )}
        {lines.map((line, i) => (
          <BasketLine key={line.part.id} line={line} first={i === 0} />
        ))}
      </Panel>
      <BuyerCard key={sold} />
      <ChipSet
        look="segment"
        options={PAYMENTS}
        value={payment}
        onChange={(next) => usePartsBasket.setState({ payment: next })}
        labelOf={(one) => t(`partsA.pay_${one}`)}
      />
      {needsCustomer && <Notice tone="orange" text={t('avto.err_customer_required')} />}
      <Panel gap={2}>
        <Pair label={t('mobile.avto.subtotal')} value={money(subtotal)} />
        {discount > 0 && <Pair label={`${t('partsA.discount')} ${serverQty(rate)}%`} value={`−${money(discount)}`} />}
        <Pair label={t('svcA.total')} value={money(total)} bold="both" />
        <Text style={kit.muted}>{t('mobile.avto.total_note')}</Text>
      </Panel>
    </FormScreen>
  );
}

function Receipt({ receipt }: { receipt: CounterReceipt }) {
  const { t } = useTranslation();
  const { doc_no: no, grand_total, discount_pct } = receipt;
  const rate = numberOf(discount_pct);
  const share = () => shareReceipt(receipt).catch((e) => tell(avtoErr(e)));
  return (
    <Notice tone="green" icon="check-circle" text={t('partsA.sold', { no, total: moneyPlain(grand_total) })}>
      {rate > 0 && <Text style={kit.muted}>{`${t('partsA.discount')}: ${serverQty(rate)}%`}</Text>}
      <View style={kit.wrap}>
        <Button size="s" look="line" icon="file-pdf-box" label={t('mobile.avto.receipt')} onPress={share} />
        <Button size="s" look="soft" label={t('mobile.avto.new_sale')} onPress={hideReceipt} />
      </View>
    </Notice>
  );
}
