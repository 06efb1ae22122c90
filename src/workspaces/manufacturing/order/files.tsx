import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { chooseFile } from '@/core/files';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Attachments } from '@/ui/attachments';
import { ChoiceChips } from '@/ui/form';
import { fmtDateTime, joined, kb } from '@/ui/format';
import { mfgErr } from '../errors';
import { attachmentPath, deleteOrderFile, type ProductionOrder, uploadOrderFile } from '../productionOrders';

const KINDS = ['doc', 'photo', 'spec', 'coa', 'other'] as const;
const ANY = 'application/octet-stream';

async function pickPaper() {
  const file = await chooseFile(['*/*']);
  return file && { uri: file.uri, name: file.name, type: file.mimeType || ANY };
}

type Props = { order: ProductionOrder /** The list may have changed on the server. */; onChange: () => unknown };

/** The papers and photos that belong to an order. */
export function OrderFiles({ order, onChange }: Props) {
  const { t } = useTranslation();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'production_order.create'));
  const [kind, setKind] = useState<(typeof KINDS)[number]>('doc');
  const kindText = (code: string) => codeText('mobile.mfg2.m1.attkind.', code);
  const change = (work: Promise<unknown>) => work.finally(onChange);
  return (
    <Attachments
      files={(order.attachments ?? []).map((file) => ({
        ...file,
        filename: file.file_name,
        mime_type: file.content_type || ANY,
      }))}
      texts={{
        title: t('mobile.mfg2.m1.att.title'),
        none: t('mobile.mfg2.m1.att.empty'),
        add: t('mobile.mfg2.m1.att.upload'),
        remove: t('common.delete'),
        removeTitle: t('mobile.mfg2.w3.delete_file'),
        notOpened: t('mobile.mgmt.load_failed'),
      }}
      subOf={(file) => joined(kindText(file.kind), kb(file.size_bytes), fmtDateTime(file.created_at))}
      pathOf={(file) => attachmentPath(order.id, file.id)}
      nameOf={(file) => file.filename}
      addIcon="paperclip"
      asks={<ChoiceChips options={KINDS} selected={kind} onSelect={setKind} labelOf={kindText} />}
      choose={pickPaper}
      onAdd={edits ? (file) => change(uploadOrderFile(order.id, file, { kind })) : undefined}
      onRemove={edits ? (file) => change(deleteOrderFile(order.id, file.id)) : undefined}
      errorText={mfgErr}
    />
  );
}
