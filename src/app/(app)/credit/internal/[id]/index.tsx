import { type Href, useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { dmy } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import {
  fetchCreditStores,
  fetchInternalCredit,
  type InternalCredit,
  payInternalCredit,
} from '@/workspaces/credit/calls';
import { isOpen, maybeBooked, rateText } from '@/workspaces/credit/contract';
import { creditErr, creditLoadErr, InfoGrid, moneyInput, StatusPill, saleCard } from '@/workspaces/credit/kit';
import { Payment, Schedule } from '@/workspaces/credit/schedule';

const EMPTY = { amount: '', note: '' };

export default function InternalCreditScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useLocalSearchParams<{ id: string }>();
  const sells = useAuthStore((session) => hasPerm(session.claims, 'credit.sell'));
  const {
    data: credit,
    error,
    refreshing,
    reload,
    setData,
  } = useFresh(() => fetchInternalCredit(id), { question: id, errorText: creditLoadErr });
  const { data: stores } = useFresh(fetchCreditStores, { focus: false });
  const [form, setForm] = useState(EMPTY);
  const [chosen, setChosen] = useState<string | null>(null);
  const [done, setDone] = useState<string | null>(null);
  // The contract as it was when an answer got lost: until a newer one shows whether the money is booked, none is taken.
  const [unsure, setUnsure] = useState<InternalCredit | null>(null);
  const action = useAction((e) => (maybeBooked(e) ? t('mobile.kredit4.int.unsure') : creditErr(e)));
  if (!credit) return <PageState error={error} onRetry={() => reload()} />;

  const location_id = chosen ?? credit.location_id ?? stores?.[0]?.id ?? null;
  const waits = unsure === credit;
  const open = isOpen(credit);
  const pay = (close: boolean) =>
    action.run(close ? 'close' : 'pay', async () => {
      setDone(null);
      try {
        setData(await payInternalCredit(id, { ...form, location_id, note: form.note.trim() || null }, close));
      } catch (e) {
        if (maybeBooked(e)) {
          setUnsure(credit);
          reload();
        }
        throw e;
      }
      setDone(t(close ? 'mobile.kredit4.int.closed_ok' : 'mobile.kredit4.int.paid_ok'));
      setForm(EMPTY);
    });
  const closeEarly = async () => {
    const sure = await ask({
      title: t('mobile.kredit4.int.close_early'),
      message: t('mobile.kredit4.int.close_ask', { amount: money(credit.close_amount) }),
      yes: t('mobile.kredit4.int.close_confirm'),
      danger: true,
    });
    if (sure) await pay(true);
  };
  const { overdue_amount, next_amount } = credit;
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <Head credit={credit} />
      <SectionLabel>{t('mobile.kredit4.int.schedule')}</SectionLabel>
      <Schedule lines={credit.lines} />
      {open && sells && (
        <FormSection title={t('mobile.kredit4.int.take_payment')}>
          <Field
            label={t('mobile.kredit4.int.amount')}
            keyboardType="decimal-pad"
            placeholder={money(Number(overdue_amount) > 0 ? overdue_amount : next_amount)}
            value={form.amount}
            onChangeText={(text) => setForm({ ...form, amount: moneyInput(text) })}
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
            onChangeText={(note) => setForm({ ...form, note })}
          />
          <Text style={kit.muted}>{t('mobile.kredit4.int.pay_hint')}</Text>
          <Button
            size="l"
            icon="cash-plus"
            label={t('mobile.kredit4.int.take_payment')}
            busy={action.busy === 'pay'}
            disabled={action.busy !== null || waits || !(Number(form.amount) > 0)}
            onPress={() => pay(false)}
          />
        </FormSection>
      )}
      {action.error && <ErrorLine text={action.error} />}
      {waits && <Button look="soft" icon="refresh" label={t('common.retry')} onPress={() => reload()} />}
      {done && <Notice tone="green" icon="check-circle-outline" text={done} />}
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
          busy={action.busy === 'close'}
          disabled={action.busy !== null || waits}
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
      {credit.payments.map((payment) => (
        <Payment key={payment.id} payment={payment} />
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
  const customer = { pathname: '/manage/customers/[id]', params: { id: credit.customer_id } } as unknown as Href;
  return (
    <Panel gap={12}>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill, { fontSize: 21 }]}>{credit.doc_no || '—'}</Text>
        <StatusPill row={credit} />
      </View>
      <Tap role="link" onPress={() => router.navigate(customer)}>
        <Text style={kit.link}>{[credit.customer_name, credit.customer_phone].filter(Boolean).join(' · ')}</Text>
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
