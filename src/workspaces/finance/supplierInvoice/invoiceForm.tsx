import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { businessToday } from '@/ui/days';
import { ask, tell } from '@/ui/dialog';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { useAskBack } from '@/ui/useAskBack';
import { useLeave } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { showMineOf, useLines } from '@/ui/useLines';
import type { useRecord } from '@/ui/useRecord';
import { leadsToBooked } from '../drafts';
import {
  cancelSupplierInvoice,
  type InvoiceFromPo,
  type InvoiceInput,
  type SupplierInvoice,
  saveSupplierInvoice,
} from '../supplierInvoices';
import { useCampaignChoice } from './campaigns';
import { DocFields } from './docFields';
import { InvoiceHead, InvoiceTotals } from './facts';
import { bodyOf, formOf, hasBadFigure, lineAsSent, linesOf, newLine, totalsOf } from './form';
import { LineFields } from './lineFields';

/** What is done with the invoice, whichever record it starts from. */
export type InvoiceRecord = Pick<
  ReturnType<typeof useRecord>,
  'busy' | 'sending' | 'refusal' | 'refuse' | 'missing' | 'error' | 'reload' | 'act'
>;

type Props = {
  /** The draft; null for a new invoice. */
  doc?: SupplierInvoice | null;
  /** What a new one is written from. */
  order?: InvoiceFromPo | null;
  /** What each new line is charged to. */
  campaign?: string | null;
  record: InvoiceRecord;
};

export function InvoiceForm({ doc = null, order = null, campaign = null, record }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const source = doc ?? order;
  // An order only proposes what a new invoice has.
  const head = useFill(source, () => formOf(doc, order), formOf(null, null), false, { yields: doc !== null });
  const { form } = head;
  const goods = useLines(() => linesOf(doc, order, campaign), source, lineAsSent, doc !== null);
  const { lines, newest, change, patch, remove } = goods;
  useAskBack(goods.hasTypedRows);
  const [added, setAdded] = useState('');

  const own = { campaign_doc_no: null, campaign_name: null };
  const campaigns = useCampaignChoice(
    doc?.lines ?? [...(order?.lines ?? []), { campaign_id: campaign }].map((line) => ({ ...own, ...line })),
    false,
  );
  const ofOrder = !!(order || doc?.po_id);
  const { supplier } = form;

  const send = async (how: InvoiceInput['action']) => {
    if (!supplier) return record.refuse(t('mobile.fin2.si.supplier_required'));
    if (hasBadFigure(newest())) return record.refuse(t('mobile.crm2.bad_number'));
    const contract_id = supplier.id === doc?.supplier_id ? doc.contract_id : null; // another supplier has others
    const po_id = doc?.po_id ?? order?.po_id ?? null;
    const rest = { action: how, contract_id, po_id, supplier: supplier.id, today: businessToday() };
    const body = bodyOf(form, newest(), rest);
    const card = (id: string) => ({ pathname: '/manage/finance/supplier-invoices/[id]' as const, params: { id } });
    const toBooked = leadsToBooked(body, (id) => router.navigate(card(id)));
    await record.act(
      how,
      async () => (doc ? saveSupplierInvoice(doc.id, body) : saveSupplierInvoice(null, body).catch(toBooked)),
      ({ id, doc_no }) => {
        tell(t(how === 'post' ? 'mobile.fin2.si.posted_ok' : 'mobile.fin2.si.drafted'), doc_no ?? undefined);
        head.reset();
        goods.reset();
        if (!doc) leave(() => router.replace(card(id)));
      },
    );
  };
  const cancel = async ({ id, doc_no }: SupplierInvoice) => {
    const sure = await ask({
      title: t('mobile.fin2.si.cancel_title'),
      message: t('mobile.fin2.si.cancel_body', { doc: doc_no ?? '' }).trim(),
      yes: t('mobile.fin2.si.cancel'),
      no: t('mobile.fin2.back'),
      danger: true,
    });
    if (sure) await record.act('cancel', () => cancelSupplierInvoice(id));
  };
  const add = () => {
    const line = newLine(campaign);
    setAdded(line.key);
    change((all) => [...all, line]);
  };

  return (
    <FormScreen
      saveLabel={t('mobile.fin2.si.post')}
      onSave={() => send('post')}
      record={{ ...record, showMine: showMineOf(head, goods) }}
      disabled={!supplier || !(totalsOf(lines).net > 0)}
      secondaryLabel={t('mobile.fin2.si.save_draft')}
      onSecondary={() => send('draft')}
      onDelete={doc ? () => cancel(doc) : undefined}
      deleteLabel={t('mobile.fin2.si.cancel')}
      deleteIcon="cancel"
    >
      <InvoiceHead doc={doc} order={order} />
      {order?.lines.some((line) => line.needs_confirmation) && (
        <Notice tone="orange" icon="alert-outline" text={t('mobile.fin2.si.needs_confirmation')} />
      )}
      <DocFields form={form} set={head.set} doc={doc} ofOrder={ofOrder} />
      <FormSection>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]} accessibilityRole="header">
            {t('mobile.fin2.si.lines')}
          </Text>
          {!ofOrder && <Button size="s" look="soft" label={`+ ${t('mobile.fin2.si.add_line')}`} onPress={add} />}
        </View>
        {order && lines.length === 0 && <Text style={kit.muted}>{t('mobile.pur2.po.inv_all_invoiced')}</Text>}
        {lines.map((line, i) => (
          <LineFields
            key={line.key}
            no={i + 1}
            line={line}
            campaigns={campaigns}
            fresh={line.key === added}
            onChange={(fields) => patch(line.key, fields)}
            onRemove={lines.length > 1 ? () => remove(line.key) : null}
          />
        ))}
      </FormSection>
      <InvoiceTotals lines={lines} />
      {campaigns && <Text style={kit.muted}>{t('mobile.fin2.si.campaign_hint')}</Text>}
    </FormScreen>
  );
}
