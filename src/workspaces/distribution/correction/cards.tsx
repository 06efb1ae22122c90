import { useTranslation } from 'react-i18next';
import { chooseFile } from '@/core/files';
import { takePhoto, useRecoveredPhoto } from '@/core/photo';
import type { FilePart } from '@/platform/files';
import { Attachments } from '@/ui/attachments';
import { tell } from '@/ui/dialog';
import { kb, money, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import {
  type CorrectionPreview,
  correctionPhotoFile,
  deleteCorrectionPhoto,
  type OpeningCorrection,
  uploadCorrectionPhoto,
} from '../corrections';
import { dadErr } from '../errors';

/** What posting the document would change. */
export function CheckCard({ preview: p }: { preview: CorrectionPreview }) {
  const { t } = useTranslation();
  const change = (before: string, after: string) => `${before} → ${after}`;
  return (
    <Panel title={t('mobile.dist4.dad.check_title')} gap={2}>
      <Pair
        label={t('mobile.dist4.dad.shelf_units')}
        value={change(serverQty(p.shelf_units_before), serverQty(p.shelf_units_after))}
        none="hide"
      />
      <Pair
        label={t('mobile.dist4.dad.shelf_value')}
        value={change(money(p.shelf_value_before), money(p.shelf_value_after))}
        none="hide"
      />
      <Pair
        label={t('mobile.dist4.dad.balance')}
        value={change(money(p.receivable_before), money(p.receivable_after))}
        none="hide"
      />
      {p.total_before != null && (
        <Pair
          label={t('mobile.dist4.dad.debt_plus_shelf')}
          value={change(money(p.total_before), money(p.total_after))}
          bold="both"
          none="hide"
        />
      )}
    </Panel>
  );
}

/** Where the customer stands now, for a document that has been posted. */
export function FiguresCard({ doc }: { doc: OpeningCorrection }) {
  const { t } = useTranslation();
  const cost = money(Math.abs(numberOf(doc.value_at_cost)));
  return (
    <Panel gap={2}>
      <Pair label={t('mobile.dist4.dad.shelf_units')} value={serverQty(doc.shelf_units_now)} />
      <Pair label={t('mobile.dist4.dad.shelf_value')} value={money(doc.shelf_value_now)} />
      <Pair label={t('mobile.dist4.dad.balance')} value={money(doc.receivable_now)} />
      <Pair label={t('mobile.dist4.dad.gl')} value={t('mobile.dist4.dad.gl_text', { cost })} />
    </Panel>
  );
}

async function pickImage(): Promise<FilePart | null> {
  const file = await chooseFile(['image/jpeg', 'image/png']);
  return file && { uri: file.uri, name: file.name, type: file.mimeType || 'image/jpeg' };
}

type PhotosProps = {
  doc: OpeningCorrection;
  mayAdd: boolean;
  mayRemove: boolean;
  /** The photos may be others now. */
  onChange: () => Promise<unknown>;
};

export function PhotosCard({ doc, mayAdd, mayRemove, onChange }: PhotosProps) {
  const { t } = useTranslation();
  const route = `/manage/distribution/opening-corrections/${doc.id}`;
  const add = (photo: FilePart) => uploadCorrectionPhoto(doc.id, photo).finally(onChange);
  useRecoveredPhoto(route, (_, photo) => void add(photo).catch((e) => tell(dadErr(e))));
  return (
    <Attachments
      files={doc.attachments}
      texts={{
        title: t('mobile.dist4.dad.photos'),
        none: t('mobile.dist4.dad.no_photos'),
        add: t('mobile.dist4.dad.add_photo'),
        remove: t('common.delete'),
        removeTitle: t('common.delete'),
        notOpened: t('mobile.mgmt.load_failed'),
      }}
      icon="file-image-outline"
      subOf={(file) => kb(file.size_bytes)}
      pathOf={(file) => correctionPhotoFile(doc.id, file.id)}
      nameOf={(file) => file.filename}
      choose={(): Promise<FilePart | null> => takePhoto({ route, tag: 'photo' })}
      also={{ icon: 'paperclip', label: t('mobile.dist4.dad.add_file'), choose: pickImage }}
      onAdd={mayAdd ? add : undefined}
      onRemove={mayRemove ? (file) => deleteCorrectionPhoto(doc.id, file.id).finally(onChange) : undefined}
      errorText={dadErr}
    />
  );
}
