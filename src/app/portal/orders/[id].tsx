import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { cancelPortalOrder, fetchPortalOrder, type PortalOrder, usePortalStore } from '@/core/portal';
import { ask } from '@/ui/dialog';
import { fmtDateTime, joined, money, serverQty } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Group } from '@/ui/groupedList';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Timeline } from '@/ui/timeline';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { canChange, progressOf } from '@/workspaces/portal/orders';
import { portalError, portalTone, usePortalStatus } from '@/workspaces/portal/shared';

function Progress({ order }: { order: PortalOrder }) {
  const { t } = useTranslation();
  const steps = progressOf(order).map(({ step, isDone, at, by }) => ({
    text: t(`portal.step_${step}`),
    sub: isDone ? joined(by, at && fmtDateTime(at)) : null,
    ...(isDone ? { tone: 'green' as const } : { ahead: true }),
  }));
  return (
    steps.length > 0 && (
      <Panel>
        <Timeline steps={steps} joined />
      </Panel>
    )
  );
}

export default function PortalOrderScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id = '' } = useParams<{ id: string }>();
  const me = usePortalStore((s) => s.me);
  const statusOf = usePortalStatus();
  const record = useRecord(() => fetchPortalOrder(id), {
    question: id,
    errorText: portalError,
    terms: ({ status, total }) => [status, total],
  });
  const number = record.data?.doc_no || t('portal.order');
  useHeader({ title: number });

  const cancel = async () => {
    const question = { title: t('mobile.portal.cancel_q'), message: t('mobile.portal.cancel_q_msg') };
    if (await ask({ ...question, yes: t('portal.cancel'), no: t('common.no'), danger: true }))
      await record.act('cancel', () => cancelPortalOrder(id));
  };
  return (
    <RecordPage
      record={record}
      foot={(order) =>
        canChange(me, order) && (
          <FooterButton
            label={t('mobile.portal.change_order')}
            onPress={() => router.navigate({ pathname: '/portal/orders/new', params: { edit: id } })}
            secondaryLabel={t('mobile.portal.cancel_order')}
            secondaryDanger
            onSecondary={cancel}
          />
        )
      }
    >
      {(order) => (
        <>
          <Panel>
            <Text style={kit.muted}>{number}</Text>
            <Text style={[kit.heading, { fontSize: 26 }]}>{money(order.total)}</Text>
            <Pill label={statusOf(order.status)} tone={portalTone(order.status)} />
          </Panel>
          {order.status === 'submitted' && (
            <Notice tone="orange" icon="clock-outline" text={t('mobile.portal.submitted_hint')} />
          )}
          {order.status === 'rejected' && order.reject_reason && (
            <Notice
              tone="red"
              icon="alert-circle-outline"
              text={`${t('portal.reject_reason')}: ${order.reject_reason}`}
            />
          )}
          <Progress order={order} />
          <SectionLabel>{t('mobile.mgmt.items_count', { count: order.lines.length })}</SectionLabel>
          <Group>
            {order.lines.map(({ product_name, qty, unit_price, line_total }, i) => (
              <InnerRow
                key={i}
                first={i === 0}
                title={product_name || '—'}
                sub={`${serverQty(qty)} × ${money(unit_price)}`}
                value={money(line_total)}
              />
            ))}
          </Group>
        </>
      )}
    </RecordPage>
  );
}
