import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchPlaces } from '@/core/company/places';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { dmy } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { Field, FormSection } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { InfoGrid } from '@/ui/infoGrid';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { isBadAmount } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { Sending } from '@/ui/working';
import type { InternalCredit } from '@/workspaces/credit/calls';
import { isOpen, rateText } from '@/workspaces/credit/contract';
import { StatusPill, saleCard } from '@/workspaces/credit/kit';
import { Payment, Schedule } from '@/workspaces/credit/schedule';
import { usePayment } from '@/workspaces/credit/usePayment';

export default function InternalCreditScreen() {
  const { id } = useParams<{ id: string }>();
  return <Contract key={id} id={id} />;
}

function Contract({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const sells = useAuthStore((session) => hasPerm(session.claims, 'credit.sell'));
  const payment = usePayment(id);
  const { data: stores } = useFresh(fetchPlaces, { focus: false });
  const [chosen, setChosen] = useState<string | null>(null);
  const { credit, form, busy } = payment;
  if (!credit) return <PageState error={payment.error} onRetry={() => payment.reload()} />;

  const location_id = chosen ?? credit.location_id ?? stores?.[0]?.id ?? null;
  const open = isOpen(credit);
  const closeEarly = async () => {
    const sure = await ask({
      title: t('mobile.kredit4.int.close_early'),
      message: t('mobile.kredit4.int.close_ask', { amount: money(credit.close_amount) }),
      yes: t('mobile.kredit4.int.close_confirm'),
      danger: true,
    });
    if (sure) await payment.pay(location_id, true);
  };
  const { overdue_amount, next_amount } = credit;
  return (
    <PageScroll
      error={payment.refusal ?? payment.error}
      refreshing={payment.refreshing}
      onRefresh={() => payment.reload(true)}
    >
      <Head credit={credit} />
      <SectionLabel>{t('mobile.kredit4.int.schedule')}</SectionLabel>
      <Schedule lines={credit.lines} />
      {open && sells && (
        <Sending value={payment.sending}>
          <FormSection title={t('mobile.kredit4.int.take_payment')}>
            <MoneyField
              label={t('mobile.kredit4.int.amount')}
              comma="first"
              decimals={2}
              placeholder={money(Number(overdue_amount) > 0 ? overdue_amount : next_amount)}
              value={form.amount}
              onChange={(amount) => payment.set({ amount })}
            />
            <SelectField
              captioned
              title={t('mobile.kredit4.int.kassa')}
              icon="store-outline"
              placeholder={t('mobile.kredit4.pay.pick')}
              options={(stores ?? []).map(({ id, name }) => ({ id, label: name }))}
              selectedId={location_id}
              onSelect={setChosen}
            />
            <Field
              label={t('mobile.kredit4.int.note')}
              maxLength={500}
              value={form.note}
              onChangeText={(note) => payment.set({ note })}
            />
            <Text style={kit.muted}>{t('mobile.kredit4.int.pay_hint')}</Text>
            <Button
              size="l"
              icon="cash-plus"
              label={t('mobile.kredit4.int.take_payment')}
              busy={busy === 'pay'}
              disabled={!(Number(form.amount) > 0) || isBadAmount(form.amount)}
              onPress={() => payment.pay(location_id)}
            />
          </FormSection>
        </Sending>
      )}
      {payment.done && <Notice tone="green" icon="check-circle-outline" text={payment.done} />}
      <Button
        look="soft"
        icon="file-document-outline"
        label={t('mobile.kredit4.int.contract')}
        onPress={() => router.navigate({ pathname: '/credit/internal/[id]/contract', params: { id } })}
      />
      {open && sells && (
        <Button
          look="soft"
          icon="lock-check-outline"
          label={t('mobile.kredit4.int.close_early')}
          busy={busy === 'close'}
          onPress={closeEarly}
        />
      )}
      {open && (
        <Button
          look="line"
          tone="red"
          icon="undo-variant"
          label={t('mobile.kredit4.int.return')}
          onPress={() => router.navigate(saleCard(credit.sale_id))}
        />
      )}
      {credit.payments.length > 0 && <SectionLabel>{t('mobile.kredit4.int.payments')}</SectionLabel>}
      {credit.payments.map((one) => (
        <Payment key={one.id} payment={one} />
      ))}
    </PageScroll>
  );
}

function Head({ credit }: { credit: InternalCredit }) {
  const { t } = useTranslation();
  const router = useRouter();
  const int = (name: 'down_payment' | 'credit' | 'principal_left' | 'total_left' | 'overdue' | 'profit_sale') =>
    t(`mobile.kredit4.int.${name}`);
  const terms = `${t('mobile.kredit4.months', { count: credit.months })} · ${rateText(credit.rate_pct)} % ${t('mobile.kredit4.int.monthly_short')}`;
  const customer: Href = { pathname: '/manage/customers/[id]', params: { id: credit.customer_id } };
  return (
    <Panel gap={12}>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill, { fontSize: 21 }]}>{credit.doc_no || '—'}</Text>
        <StatusPill row={credit} />
      </View>
      <Tap role="link" onPress={() => router.navigate(customer)}>
        <Text style={kit.link}>{joined(credit.customer_name, credit.customer_phone)}</Text>
      </Tap>
      <Tap role="link" onPress={() => router.navigate(saleCard(credit.sale_id))}>
        <Text style={kit.link}>
          {`${t('mobile.kredit4.res.sale')} ${credit.sale_doc_no ?? ''} · ${dmy(credit.sale_date)}`}
        </Text>
      </Tap>
      {credit.products.length > 0 && <Text style={kit.muted}>{credit.products.join(', ')}</Text>}
      <InfoGrid
        items={[
          [t('mobile.kredit4.res.sale'), money(credit.sale_total)],
          [int('down_payment'), money(credit.down_payment)],
          [int('credit'), money(credit.principal)],
          [terms, `${money(credit.monthly_payment)} / ${t('mobile.kredit4.month_short')}`],
          [int('principal_left'), money(credit.principal_left)],
          [int('total_left'), money(credit.total_left)],
          ...(Number(credit.overdue_amount) > 0 ? [[int('overdue'), money(credit.overdue_amount)] as const] : []),
          ...(credit.profit != null ? [[int('profit_sale'), money(credit.profit)] as const] : []),
        ]}
      />
    </Panel>
  );
}
