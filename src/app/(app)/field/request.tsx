import { type Href, Redirect, useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ownText } from '@/ui/errors';
import { FooterButton } from '@/ui/formScreen';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { toParams } from '@/ui/periodFilter';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { fetchDepositReturnRequestsAll } from '@/workspaces/distribution/returnRequests';
import { type Asked, RequestView } from '@/workspaces/field/request/requestView';
import { fetchMyCustomerRequests } from '@/workspaces/field/requests';

async function load(kind: Asked['kind'], id: string): Promise<{ request: Asked | null }> {
  if (kind === 'return') {
    const row = (await fetchDepositReturnRequestsAll()).find((one) => one.id === id);
    return { request: row ? { kind, of: row } : null };
  }
  const row = (await fetchMyCustomerRequests()).find((one) => one.id === id);
  return { request: row ? { kind, of: row } : null };
}

/** One request to the office. Orders and settlements have screens of their own. */
export default function RequestDetail() {
  const { kind, id = '' } = useParams<{ kind?: string; id?: string }>();
  if (kind === 'order') return <Redirect href={`/field/orders/${encodeURIComponent(id)}`} />;
  if (kind === 'settlement') return <Redirect href={`/field/settle?id=${encodeURIComponent(id)}`} />;
  return <Request kind={kind === 'return' ? 'return' : 'customer'} id={id} />;
}

function Request({ kind, id }: { kind: Asked['kind']; id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const close = useClose('/field/requests');
  const { data, error, reload } = useFresh(() => load(kind, id), {
    question: `${kind} ${id}`,
    focus: false,
    errorText: ownText,
  });
  const request = data?.request;
  useHeader({ title: [t(`mobile.field.kind_${kind}`), request?.of.doc_no].filter(Boolean).join(' ') });
  if (!request) return <PageState error={data ? t('mobile.field.rq_gone') : error} onRetry={() => reload()} />;

  const { status, customer_id, resubmitted_by_id } = request.of;
  const lead = (label: string, to: string) => ({ label, onPress: () => router.replace(to as Href) });
  const next =
    status === 'rejected'
      ? resubmitted_by_id
        ? lead(t('mobile.field.open_resent'), `/field/request?kind=${kind}&id=${encodeURIComponent(resubmitted_by_id)}`)
        : lead(t('mobile.field.fix_resend'), correctionOf(request))
      : kind === 'customer' && status === 'approved' && customer_id
        ? lead(t('mobile.field.open_customer'), `/field/${encodeURIComponent(customer_id)}`)
        : null;
  const closing = t('mobile.ui.close');
  return (
    <PageScroll
      foot={
        next ? (
          <FooterButton {...next} leads secondaryLabel={closing} onSecondary={close} />
        ) : (
          <FooterButton label={closing} leads onPress={close} />
        )
      }
    >
      <RequestView request={request} />
    </PageScroll>
  );
}

/** The form that sends a rejected request again, with what it held. */
function correctionOf({ kind, of }: Asked): string {
  const values =
    kind === 'return'
      ? { customer: of.customer_id, from: of.id }
      : {
          name: of.name,
          phone: of.phone,
          contact: of.contact_person,
          address: of.address,
          tax_id: of.tax_id,
          note: of.note,
          district: of.district,
          from: of.id,
        };
  return `/field/${kind === 'return' ? 'deposit-return' : 'new-customer'}?${new URLSearchParams(toParams(values))}`;
}
