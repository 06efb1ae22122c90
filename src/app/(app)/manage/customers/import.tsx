import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareDownload } from '@/core/files';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { errorText } from '@/ui/errors';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { type ImportRowError, useImport } from '@/ui/useImport';
import { CUSTOMERS_IMPORT_PATH, CUSTOMERS_TEMPLATE_PATH } from '@/workspaces/customers/customers';

export default function CustomersImport() {
  const { t } = useTranslation();
  const close = useClose('/manage/customers/list');
  const { file, busy, error, rows, result, choose, upload } = useImport();

  const template = () =>
    shareDownload(CUSTOMERS_TEMPLATE_PATH, 'customers-import-template.xlsx').catch((e) => tell(errorText(e)));
  const lineOf = ({ row, field, message }: ImportRowError) => {
    const place = [t('mobile.cust3.imp.row', { n: row }), field].filter(Boolean).join(' · ');
    return `${place}: ${message}`;
  };
  return (
    <FormScreen
      saveLabel={t(result ? 'common.close' : busy ? 'mobile.cust3.imp.uploading' : 'mobile.cust3.imp.upload')}
      onSave={result ? close : () => upload(CUSTOMERS_IMPORT_PATH)}
      saving={busy}
      disabled={!result && !file}
      error={rows ? null : error}
    >
      <FormSection icon="file-excel-outline" title={t('mobile.cust3.imp.title')} subtitle={t('mobile.cust3.imp.help')}>
        <Button label={t('mobile.cust3.imp.template')} icon="download" look="soft" onPress={template} />
        <Button
          label={t(file ? 'mobile.cust3.imp.change_file' : 'mobile.cust3.imp.choose_file')}
          icon="file-upload-outline"
          look={file ? 'soft' : 'fill'}
          disabled={busy}
          onPress={choose}
        />
        {file && (
          <Text style={kit.strong} numberOfLines={2}>
            {file.name}
          </Text>
        )}
      </FormSection>
      {result && (
        <Notice
          tone="green"
          icon="check-circle-outline"
          text={t('mobile.cust3.imp.success', {
            total: result.total_rows,
            inserted: result.inserted ?? 0,
            updated: result.updated,
          })}
        />
      )}
      {rows && (
        <Notice tone="red" text={error || t('mobile.cust3.imp.errors_title')}>
          {/* one text for all lines: a file may have thousands of wrong rows */}
          <Text style={kit.text} selectable>
            {rows.map(lineOf).join('\n')}
          </Text>
        </Notice>
      )}
    </FormScreen>
  );
}
