import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareDownload } from '@/core/files';
import { Button } from '@/ui/button';
import { fmtDate, joined, serverQty } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { DigitField } from '@/ui/numberField';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { unitText } from '@/workspaces/manufacturing/bom/units';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { copiesOf, fileOf, type LabelTexts, shareLabelPdf } from '@/workspaces/manufacturing/label/pdf';
import { LabelPreview } from '@/workspaces/manufacturing/label/preview';
import { fetchLabel, labelZplPath, type ReceiptLabel } from '@/workspaces/manufacturing/traces';

/** The label of finished goods that came in: how it looks, and the ways to a printer. */
export default function LabelScreen() {
  const { receiptId } = useParams<{ receiptId: string }>();
  const record = useFresh(() => fetchLabel(receiptId), { question: receiptId, errorText: mfgErr });
  return <RecordPage record={record}>{(label) => <Label key={receiptId} label={label} />}</RecordPage>;
}

function Label({ label }: { label: ReceiptLabel }) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('1');
  const { busy, error, setError, run } = useAction((e) => mfgErr(e));
  const copies = copiesOf(typed);
  const texts: LabelTexts = {
    lot: t('mobile.mfg2.ord.label.lot'),
    qty: `${serverQty(label.qty)} ${unitText(label.uom)}`,
    produced: t('mobile.mfg2.ord.label.produced'),
    produced_at: fmtDate(label.produced_at),
    expiry: t('mobile.mfg2.ord.label.expiry_short'),
    expiry_date: label.expiry_date ? fmtDate(label.expiry_date) : '',
  };
  const zpl = () => shareDownload(labelZplPath(label.receipt_id, copies), `${fileOf(label)}.zpl`, 'text/plain');
  return (
    <>
      {error && <Notice tone="red" text={error} onClose={() => setError(null)} />}
      <Text style={kit.muted}>{t('mobile.mfg2.ord.label.preview')}</Text>
      <LabelPreview label={label} texts={texts} />
      <Panel>
        <Text style={kit.strong}>{joined(label.po_no, label.receipt_no)}</Text>
        <Pair label={t('mobile.mfg2.ord.label.gtin')} value={label.gtin || t('mobile.mfg2.ord.label.no_gtin')} />
        <DigitField label={t('mobile.mfg2.ord.label.copies')} value={typed} onChange={setTyped} />
        <Button
          icon="printer-outline"
          label={t('mobile.mfg2.w3.share_pdf')}
          busy={busy === 'pdf'}
          onPress={() => run('pdf', () => shareLabelPdf(label, texts, copies))}
        />
        <Text style={kit.muted}>{t('mobile.mfg2.ord.label.size_hint')}</Text>
        <Button
          look="soft"
          tone="grey"
          icon="download"
          label={t('mobile.mfg2.ord.label.zpl')}
          busy={busy === 'zpl'}
          onPress={() => run('zpl', zpl)}
        />
        <Text style={kit.muted}>{t('mobile.mfg2.ord.label.zpl_hint')}</Text>
      </Panel>
    </>
  );
}
