import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchSupplierOptions } from '@/core/catalog';
import { type PickedFile, pickFile } from '@/core/files';
import { FieldBox } from '@/ui/fieldBox';
import { FieldLabel, FormSection } from '@/ui/form';
import { NONE } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import type { PartsImport } from '@/workspaces/avto/parts';
import { avtoPartsErr } from '@/workspaces/avto/partsErrors';
import { checkImport, importParts } from '@/workspaces/avto/partsImport';

/** Takes parts and prices from a vendor's file: it is checked first, then written. */
export default function ImportParts() {
  const { t } = useTranslation();
  const [supplier, setSupplier] = useState<string | null>(null);
  const [file, setFile] = useState<PickedFile | null>(null);
  const [answer, setAnswer] = useState<PartsImport | null>(null);
  const suppliers = useFresh(fetchSupplierOptions, { focus: false, errorText: avtoPartsErr });
  const record = useRecord(null, { errorText: avtoPartsErr });
  const isChecked = answer?.dry_run === true;

  const choose = async () => {
    const picked = await pickFile();
    if (!picked) return;
    setFile(picked);
    setAnswer(null);
    record.refuse(null);
  };
  const run = async () => {
    if (!file) return;
    const sent = { file, supplier };
    await record.act('send', () => (answer?.dry_run ? importParts(sent, answer) : checkImport(sent)), setAnswer);
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t(isChecked ? 'partsA.apply_import' : 'partsA.check_file')}
      onSave={run}
      disabled={!file || answer?.dry_run === false}
    >
      <FormSection icon="file-table-outline" title={t('partsA.import_title')} subtitle={t('partsA.import_hint')}>
        <ListField
          captioned
          title={t('partsA.supplier')}
          list={suppliers}
          options={[{ id: null, label: NONE }, ...(suppliers.data ?? []).map(({ id, name }) => ({ id, label: name }))]}
          selectedId={supplier}
          onSelect={(id) => {
            setSupplier(id);
            setAnswer(null);
          }}
        />
        <FieldLabel>{t('mobile.avto2.import_file')}</FieldLabel>
        <FieldBox
          name={t('mobile.avto2.import_file')}
          icon={file ? 'file-check-outline' : 'file-upload-outline'}
          text={file?.name}
          placeholder={t('mobile.avto2.import_pick')}
          onPress={choose}
        />
        <Text style={kit.muted}>{file ? t('mobile.avto2.import_change') : 'Excel (.xlsx) / CSV'}</Text>
        {answer && (
          <Notice
            tone={isChecked ? 'blue' : 'green'}
            text={t(isChecked ? 'partsA.import_preview' : 'partsA.import_done', {
              rows: answer.rows,
              created: answer.created,
              updated: answer.updated,
              skipped: answer.skipped,
            })}
          >
            <Text style={kit.muted}>{t('partsA.columns_found', { cols: answer.columns.join(', ') })}</Text>
          </Notice>
        )}
      </FormSection>
    </FormScreen>
  );
}
