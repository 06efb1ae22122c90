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
import type { useAction } from '@/ui/useAction';
import { useLines } from '@/ui/useLines';
import { useStay } from '@/ui/useStay';
import {
  cancelSupplierInvoice,
  type InvoiceFromPo,
  type InvoiceInput,
  type SupplierInvoice,
} from '../supplierInvoices';
import { useCampaignChoice } from './campaigns';
import { DocFields } from './docFields';
import { InvoiceHead, InvoiceTotals, useWritesInvoices } from './facts';
import { bodyOf, formOf, hasBadFigure, linesOf, newLine, totalsOf } from './form';
import { LineFields } from './lineFields';

type Props = {
  /** The draft; null for a new invoice. */
  doc?: SupplierInvoice | null;
  /** What a new one is written from. */
  order?: InvoiceFromPo | null;
  /** What each new line is charged to. */
  campaign?: string | null;
  action: ReturnType<typeof useAction>;
  /** Saves it and shows what has become of it; gives its number. */
  save: (body: InvoiceInput) => Promise<string | null>;
  onCancelled?: (doc: SupplierInvoice) => void;
  /** Something was not done: the document may have moved on meanwhile. */
  onFailed?: () => void;
};

export function InvoiceForm({ doc = null, order = null, campaign = null, action, save, ...p }: Props) {
  const { t } = useTranslation();
  const writes = useWritesInvoices();
  const [form, setForm] = useState(() => formOf(doc, order));
  const { lines, newest, change, patch, remove } = useLines(() => linesOf(doc, order, campaign));
  const [added, setAdded] = useState('');
  const { busy, error, setError, run } = action;
  const off = busy !== null;
  useStay(off);

  const own = { campaign_doc_no: null, campaign_name: null };
  const campaigns = useCampaignChoice(
    doc?.lines ?? [...(order?.lines ?? []), { campaign_id: campaign }].map((line) => ({ ...own, ...line })),
    false,
  );
  const ofOrder = !!(order || doc?.po_id);
  const { supplier } = form;

  const act = async (name: string, work: () => Promise<unknown>) => {
    if (!(await run(name, work))) p.onFailed?.();
  };
  const send = async (how: InvoiceInput['action']) => {
    if (!supplier) return setError(t('mobile.fin2.si.supplier_required'));
    if (hasBadFigure(newest())) return setError(t('mobile.crm2.bad_number'));
    await act(how, async () => {
      const contract_id = supplier.id === doc?.supplier_id ? doc.contract_id : null; // another supplier has others
      const po_id = doc?.po_id ?? order?.po_id ?? null;
      const rest = { action: how, contract_id, po_id, supplier: supplier.id, today: businessToday() };
      const no = await save(bodyOf(form, newest(), rest));
      tell(t(how === 'post' ? 'mobile.fin2.si.posted_ok' : 'mobile.fin2.si.drafted'), no ?? undefined);
    });
  };
  const cancel = async ({ id, doc_no }: SupplierInvoice) => {
    const sure = await ask({
      title: t('mobile.fin2.si.cancel_title'),
      message: t('mobile.fin2.si.cancel_body', { doc: doc_no ?? '' }).trim(),
      yes: t('mobile.fin2.si.cancel'),
      no: t('mobile.fin2.back'),
      danger: true,
    });
    if (sure) await act('cancel', async () => p.onCancelled?.(await cancelSupplierInvoice(id)));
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
      saving={busy === 'post'}
      disabled={!writes || !supplier || !(totalsOf(lines).net > 0)}
      secondaryLabel={t('mobile.fin2.si.save_draft')}
      onSecondary={writes ? () => send('draft') : undefined}
      error={error}
      onDelete={doc ? () => cancel(doc) : undefined}
      deleteLabel={t('mobile.fin2.si.cancel')}
      deleteIcon="cancel"
    >
      <InvoiceHead doc={doc} order={order} />
      {order?.lines.some((line) => line.needs_confirmation) && (
        <Notice tone="orange" icon="alert-outline" text={t('mobile.fin2.si.needs_confirmation')} />
      )}
      <DocFields
        form={form}
        set={(fields) => setForm((f) => ({ ...f, ...fields }))}
        doc={doc}
        ofOrder={ofOrder}
        disabled={off}
      />
      <FormSection>
        <View style={kit.row}>
          <Text style={[kit.heading, kit.fill]} accessibilityRole="header">
            {t('mobile.fin2.si.lines')}
          </Text>
          {!ofOrder && (
            <Button size="s" look="soft" label={`+ ${t('mobile.fin2.si.add_line')}`} disabled={off} onPress={add} />
          )}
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
            disabled={off}
          />
        ))}
      </FormSection>
      <InvoiceTotals lines={lines} />
      {campaigns && <Text style={kit.muted}>{t('mobile.fin2.si.campaign_hint')}</Text>}
    </FormScreen>
  );
}
