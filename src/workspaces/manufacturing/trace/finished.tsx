import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import type { Amount } from '@/core/amount';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, fmtDateTime, joined, NONE, serverQty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { fonts, toneOf } from '@/ui/theme';
import { unitText } from '../bom/units';
import { OrderButton, useOpenOrder } from '../openOrder';
import { RESULT_TONE } from '../quality/specs';
import type { LotTrace } from '../traces';
import { Nothing, Source } from './parts';
import { Recall } from './recall';

const QC_TONE = { pending: 'orange', accepted: 'green', partial: 'orange', rejected: 'red' } as const;
/** To three decimals, as quantities are kept. */
const total = (rows: readonly { qty: Amount }[]) =>
  Math.round(rows.reduce((sum, { qty }) => sum + numberOf(qty), 0) * 1000) / 1000;

/** A lot of the company's own goods, from its materials to its buyers. */
export function FinishedLot({ trace }: { trace: LotTrace }) {
  const { t } = useTranslation();
  const recalls = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.quality'));
  const { backward, forward, quality } = trace;
  const left = total(trace.remaining);
  return (
    <>
      <Production trace={trace} />
      <Panel title={t('mobile.mfg4.trace.backward')}>
        {backward.length === 0 && <Nothing text={t('mobile.mfg4.trace.no_materials')} />}
        {backward.map((source, i) => (
          <Source key={`${i} ${source.lot_no}`} source={source} first={i === 0} />
        ))}
      </Panel>
      <Panel title={t('mobile.mfg4.trace.forward')}>
        {forward.length === 0 && <Nothing text={t('mobile.mfg4.trace.no_sales')} />}
        {forward.map(({ customer, first_sale, qty }, i) => (
          <InnerRow
            key={`${i} ${customer}`}
            first={i === 0}
            title={customer ?? t('mobile.mfg4.trace.walk_in')}
            sub={`${t('mobile.mfg4.trace.first_sale')}: ${fmtDate(first_sale)}`}
            value={serverQty(qty)}
          />
        ))}
        <Pair line="above" label={t('mobile.mfg4.trace.sold_total')} value={serverQty(total(forward))} />
        <Pair bold="value" label={t('mobile.mfg4.trace.remaining')} value={serverQty(left)} />
        <Text style={kit.muted}>
          {t(trace.allocation_rule === 'fefo' ? 'mobile.mfg4.trace.rule_fefo' : 'mobile.mfg4.trace.rule_fifo')}
        </Text>
      </Panel>
      <Panel title={t('mobile.mfg4.trace.quality')}>
        {quality.length === 0 && <Nothing text={t('mobile.mfg4.trace.no_checks')} />}
        {quality.map((row, i) => (
          <Check key={`${i} ${row.check_no}`} row={row} first={i === 0} />
        ))}
      </Panel>
      {recalls && <Recall lot={trace.lot_no} left={left} />}
    </>
  );
}

function Production({ trace: { lot_no, production, label } }: { trace: LotTrace }) {
  const { t } = useTranslation();
  const router = useRouter();
  const prints = useMenuAllowed()('/manufacturing/labels');
  const [first] = production;
  return (
    <Panel title={t('mobile.mfg4.trace.production')}>
      <Text style={s.lot}>{lot_no}</Text>
      <Text style={[kit.text, s.centred]}>{first?.product_name || NONE}</Text>
      <Text style={s.made}>{`${serverQty(total(production))} ${unitText(first?.uom ?? '')}`}</Text>
      {production.map((row, i) => (
        <Made key={`${i} ${row.po_id}`} row={row} />
      ))}
      {label && prints && (
        <Button
          leads
          icon="printer-outline"
          label={t('mobile.mfg4.trace.print_label')}
          onPress={() =>
            router.navigate({ pathname: '/manufacturing/labels/[receiptId]', params: { receiptId: label.receipt_id } })
          }
        />
      )}
    </Panel>
  );
}

/** One receipt of the lot. */
function Made({ row }: { row: LotTrace['production'][number] }) {
  const { t } = useTranslation();
  const { operator, operator_role, work_centers } = row;
  const role = operator_role && codeText('mobile.mfg2.ord.role.', operator_role);
  return (
    <View style={[kit.divided, s.block]}>
      <View style={kit.row}>
        <Text style={[kit.text, fonts.monoBold, kit.fill]}>{row.po_no}</Text>
        <Pill label={codeText('mobile.mfg2.qc.', row.qc_status)} tone={toneOf(QC_TONE, row.qc_status)} />
      </View>
      <Pair label={t('mobile.mfg4.trace.qty')} value={`${serverQty(row.qty)} ${unitText(row.uom)}`} />
      <Pair label={t('mobile.mfg4.trace.produced_at')} value={fmtDateTime(row.date)} />
      <Pair label={t('mobile.mfg4.trace.expiry')} value={fmtDate(row.expiry_date)} />
      <Pair
        none="hide"
        label={t('mobile.mfg4.trace.received_by')}
        value={operator && role ? `${operator} (${role})` : operator || role}
      />
      {work_centers.length > 0 && <Text style={kit.muted}>{t('mobile.mfg4.trace.work_centers')}</Text>}
      {work_centers.map(({ name, work_center, operator: worker }, i) => (
        <Text key={`${i} ${name}`} style={kit.text}>
          {joined(name, work_center, worker)}
        </Text>
      ))}
      <OrderButton id={row.po_id} no={row.po_no} />
    </View>
  );
}

/** A quality check, or what was decided about the goods of an order. */
function Check({ row, first }: { row: LotTrace['quality'][number]; first: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const openOrder = useOpenOrder();
  const { id, check_no, result } = row;
  const decided = joined(
    t('mobile.mfg4.trace.qc_order', { accepted: serverQty(row.accepted ?? 0), rejected: serverQty(row.rejected ?? 0) }),
    row.by,
    row.at && fmtDateTime(row.at),
  );
  return (
    <InnerRow
      first={first}
      title={id ? check_no : joined(row.po_no, check_no)}
      sub={id ? undefined : decided}
      subLines={3}
      right={<Pill label={codeText('mobile.mfg2.qual.result.', result)} tone={toneOf(RESULT_TONE, result)} />}
      onPress={
        id
          ? () => router.navigate({ pathname: '/manufacturing/quality/checks/[id]', params: { id } })
          : openOrder(row.po_id)
      }
    />
  );
}

const s = StyleSheet.create({
  centred: { textAlign: 'center' },
  lot: { ...kit.text, ...fonts.monoBold, fontSize: 24, lineHeight: 32, textAlign: 'center' },
  made: { ...kit.heading, fontSize: 22, textAlign: 'center' },
  block: { gap: 4, paddingTop: 10 },
});
