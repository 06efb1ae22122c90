import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { decimal, money, serverQty } from '@/ui/format';
import { ListField } from '@/ui/listField';
import { dec, numberOf, roundMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import {
  lineAmounts,
  reverseSupplierInvoice,
  type SupplierInvoice,
  type SupplierInvoiceLine,
  setInvoiceLineCampaign,
} from '../supplierInvoices';
import { type CampaignChoice, campaignText, useCampaignChoice } from './campaigns';
import { InvoiceFacts, InvoiceHead, InvoiceTotals, useWritesInvoices } from './facts';
import type { InvoiceRecord } from './invoiceForm';

type Props = { doc: SupplierInvoice; record: InvoiceRecord };

/** An invoice that is no longer written: only the campaigns of a posted one still change, and it can be reversed. */
export function InvoiceCard({ doc, record }: Props) {
  const { t } = useTranslation();
  const writes = useWritesInvoices();
  const reverses = useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post'));
  const posted = doc.status === 'posted';
  const campaigns = useCampaignChoice(doc.lines, doc.status !== 'draft');
  const [tagged, setTagged] = useState<{ id: string; campaign: string | null } | null>(null);

  const tag = async (line: SupplierInvoiceLine, campaign: string | null) => {
    if (!line.id || campaign === line.campaign_id) return;
    setTagged({ id: line.id, campaign });
    await record.act(
      'campaign',
      () => setInvoiceLineCampaign(doc.id, line.id, campaign),
      () => tell(t('mobile.fin2.si.campaign_changed')),
    );
    setTagged(null);
  };
  const reverse = (reason: string) =>
    record.act(
      'reverse',
      () => reverseSupplierInvoice(doc.id, reason),
      () => tell(t('mobile.fin2.si.reversed_ok')),
    );

  return (
    <>
      <InvoiceHead doc={doc} />
      <InvoiceFacts doc={doc} />
      <Panel title={t('mobile.fin2.si.lines')}>
        {doc.lines.map((line, i) => (
          <View key={line.id} style={[styles.line, i > 0 && styles.next]}>
            <LineFacts no={i + 1} line={line} />
            {campaigns && (
              <LineCampaign
                line={line}
                campaigns={campaigns}
                chosen={tagged?.id === line.id ? tagged.campaign : line.campaign_id}
                onChoose={posted && writes ? (campaign) => tag(line, campaign) : null}
                disabled={record.sending}
              />
            )}
          </View>
        ))}
      </Panel>
      <InvoiceTotals lines={doc.lines} />
      {campaigns && (
        <Text style={kit.muted}>
          {t(doc.status === 'draft' ? 'mobile.fin2.si.campaign_hint' : 'mobile.fin2.si.campaign_posted_hint')}
        </Text>
      )}
      {posted && reverses && <ReversePanel doc={doc} busy={record.busy === 'reverse'} onReverse={reverse} />}
    </>
  );
}

/** A price of small things has more than two decimals. */
const priceText = (price: SupplierInvoiceLine['unit_price']) => {
  const n = numberOf(price);
  return n === roundMoney(n) ? money(n) : `${decimal(n)} ₼`;
};

function LineFacts({ no, line }: { no: number; line: SupplierInvoiceLine }) {
  const { t } = useTranslation();
  const rate = `${t('mobile.fin2.si.vat_rate')} ${dec(line.vat_rate)}%`;
  return (
    <View style={styles.facts}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{t('mobile.fin2.si.line_n', { n: no })}</Text>
        <Text style={kit.amount}>{money(lineAmounts(line).net)}</Text>
      </View>
      <Text style={kit.text}>{line.description || '—'}</Text>
      <Text style={kit.muted}>{`${serverQty(line.qty)} × ${priceText(line.unit_price)} · ${rate}`}</Text>
    </View>
  );
}

type CampaignProps = {
  line: SupplierInvoiceLine;
  campaigns: NonNullable<CampaignChoice>;
  chosen: string | null;
  /** Null: it stays as it is. */
  onChoose: ((campaign: string | null) => void) | null;
  disabled: boolean;
};

function LineCampaign({ line, campaigns, chosen, onChoose, disabled }: CampaignProps) {
  const { t } = useTranslation();
  const title = t('mobile.fin2.si.campaign');
  if (!onChoose) {
    const text = line.campaign_id ? `${title}: ${campaignText(line)}` : t('mobile.fin2.si.no_campaign');
    return <Text style={kit.muted}>{text}</Text>;
  }
  return (
    <ListField {...campaigns} title={title} captioned selectedId={chosen} onSelect={onChoose} disabled={disabled} />
  );
}

type ReverseProps = {
  doc: SupplierInvoice;
  busy: boolean;
  onReverse: (reason: string) => Promise<unknown>;
};

function ReversePanel({ doc, busy, onReverse }: ReverseProps) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const reason = text.trim();
  const short = reason.length < 3;
  const press = async () => {
    const sure = await ask({
      title: t('mobile.fin2.si.reverse_title'),
      message: doc.doc_no ?? undefined,
      yes: t('mobile.fin2.si.reverse'),
      no: t('mobile.fin2.back'),
      danger: true,
    });
    if (sure) await onReverse(reason);
  };
  return (
    <Panel title={t('mobile.fin2.si.reverse')}>
      <Text style={kit.muted}>{t('mobile.fin2.si.reverse_hint')}</Text>
      <Field
        accessibilityLabel={t('mobile.fin2.si.reason')}
        placeholder={t('mobile.fin2.si.reason')}
        value={text}
        onChangeText={setText}
        multiline
        editable={!busy}
      />
      <Button
        tone="red"
        look="line"
        icon="undo-variant"
        label={t('mobile.fin2.si.reverse')}
        onPress={press}
        disabled={short}
        busy={busy}
      />
      {text !== '' && short && <ErrorLine text={t('mobile.fin2.si.reason_min')} />}
    </Panel>
  );
}

const styles = StyleSheet.create({
  line: { gap: 10 },
  facts: { gap: 4 },
  next: { paddingTop: 10, borderTopWidth: 1, borderTopColor: colors.border },
});
