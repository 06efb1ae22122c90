import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { CardTitle, Rule } from '@/ui/cards';
import { ask } from '@/ui/dialog';
import { decimal, fmtDate, joined, minus, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { svcErr } from '@/workspaces/service/errors';
import {
  approveQuotation,
  convertQuotation,
  fetchQuotation,
  quotationStatus,
  type ServiceQuotation,
} from '@/workspaces/service/quotations';
import { pricingText, QUOTE_TONE, quoteKindText, quoteStatusText } from '@/workspaces/service/texts';

/** What is decided about. */
const terms = ({ lines, ...quote }: ServiceQuotation) => [
  ...[quote.status, quote.customer_id, quote.pricing_method, quote.valid_until],
  ...[quote.travel_fee, quote.discount_amount, quote.tax_amount, quote.total],
  lines.map(({ kind, description, qty, unit_price }) => [kind, description, qty, unit_price]),
];

export default function QuotationScreen() {
  const { id } = useParams<{ id: string }>();
  return <QuotationCard key={id} id={id} />;
}

/** A quotation until it has become a work order. */
function QuotationCard({ id }: { id: string }) {
  const { t } = useTranslation();
  const record = useRecord(() => fetchQuotation(id), { errorText: svcErr, terms });
  useHeader({ title: record.data?.quote_no ?? t('mobile.svc2.quote.one') });
  return (
    <RecordPage record={record}>
      {(quote) => (
        <>
          <Head quote={quote} />
          <SectionLabel>{t('mobile.svc2.quote.lines')}</SectionLabel>
          <Lines quote={quote} />
          <Steps quote={quote} busy={record.busy} act={record.act} />
        </>
      )}
    </RecordPage>
  );
}

function Head({ quote }: { quote: ServiceQuotation }) {
  const { t } = useTranslation();
  const { status, valid_until } = quote;
  return (
    <Panel>
      <CardTitle>{quote.customer_name || '—'}</CardTitle>
      <Pill label={quoteStatusText(status)} tone={toneOf(QUOTE_TONE, status)} />
      <View>
        <Pair none="—" label={t('mobile.svc2.wo.service_type')} value={quote.service_type} />
        <Pair label={t('mobile.svc2.wo.pricing_method')} value={pricingText(quote.pricing_method)} />
        <Pair label={t('mobile.svc2.quote.valid_until')} value={valid_until && fmtDate(valid_until)} none="hide" />
        <Pair label={t('mobile.svc2.created')} value={fmtDate(quote.created_at)} />
      </View>
      {!!quote.description && <Text style={kit.text}>{quote.description}</Text>}
    </Panel>
  );
}

function Lines({ quote }: { quote: ServiceQuotation }) {
  const { t } = useTranslation();
  const { lines, travel_fee, discount_amount, tax_amount } = quote;
  const isThere = (amount: unknown) => numberOf(amount as string) !== 0;
  return (
    <Panel>
      <View>
        {lines.map((line, i) => (
          <InnerRow
            key={line.id ?? i}
            first={i === 0}
            lines={3}
            title={line.description}
            sub={joined(quoteKindText(line.kind), `${decimal(numberOf(line.qty))} × ${money(line.unit_price)}`)}
            value={money(line.line_total ?? numberOf(line.qty) * numberOf(line.unit_price))}
          />
        ))}
      </View>
      <Rule />
      <View>
        {isThere(travel_fee) && <Pair label={t('mobile.svc2.quote.travel')} value={money(travel_fee)} />}
        {isThere(discount_amount) && <Pair label={t('mobile.svc2.quote.discount')} value={minus(discount_amount)} />}
        {isThere(tax_amount) && <Pair label={t('mobile.svc2.quote.tax')} value={money(tax_amount)} />}
        <Pair
          label={t('mobile.svc2.quote.total')}
          value={<Text style={kit.heading}>{money(quote.total)}</Text>}
          bold="both"
        />
      </View>
    </Panel>
  );
}

type StepsProps = { quote: ServiceQuotation } & Pick<ReturnType<typeof useRecord<ServiceQuotation>>, 'busy' | 'act'>;

function Steps({ quote, busy, act }: StepsProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const claims = useAuthStore((session) => session.claims);
  const manages = hasPerm(claims, 'service_quotation.manage');
  const { id, status, work_order_id } = quote;
  const isOpen = manages && (status === 'draft' || status === 'sent');
  const openOrder = { pathname: '/service/work-orders/[id]' } as const;
  const reject = async () => {
    const question = { title: t('mobile.svc2.quote.reject_q'), message: quote.quote_no };
    if (await ask({ ...question, yes: t('mobile.svc2.quote.reject'), danger: true }))
      await act('reject', () => quotationStatus(id, 'reject'));
  };
  const convert = () =>
    act(
      'convert',
      () => convertQuotation(id),
      (order) => leave(() => router.replace({ ...openOrder, params: { id: order } })),
    );
  return (
    <>
      {manages && status === 'draft' && (
        <Button
          look="soft"
          icon="send-outline"
          label={t('mobile.svc2.quote.send')}
          busy={busy === 'send'}
          onPress={() => act('send', () => quotationStatus(id, 'send'))}
        />
      )}
      {isOpen && (
        <Button
          icon="check"
          label={t('mobile.svc2.quote.approve')}
          busy={busy === 'approve'}
          onPress={() => act('approve', () => approveQuotation(id))}
        />
      )}
      {isOpen && (
        <Button
          tone="red"
          icon="close"
          label={t('mobile.svc2.quote.reject')}
          busy={busy === 'reject'}
          onPress={reject}
        />
      )}
      {status === 'approved' && hasPerm(claims, 'work_order.create') && (
        <Button
          icon="clipboard-plus-outline"
          label={t('mobile.svc2.quote.convert')}
          busy={busy === 'convert'}
          onPress={convert}
        />
      )}
      {work_order_id && (
        <Button
          leads
          look="soft"
          icon="clipboard-text-outline"
          label={t('mobile.svc2.req.view_wo')}
          onPress={() => router.navigate({ ...openOrder, params: { id: work_order_id } })}
        />
      )}
    </>
  );
}
