import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareExcel } from '@/core/files';
import { BottomSheet } from './bottomSheet';
import { Button } from './button';
import { ErrorLine } from './errorLine';
import { FieldBox } from './fieldBox';
import { ToggleRow } from './form';
import { Icon } from './icon';
import { Notice } from './notice';
import { kit } from './styles';
import { Tap } from './tap';
import { colors } from './theme';
import { useImport } from './useImport';

type Props = {
  visible: boolean;
  onClose: () => void;
  importPath: string;
  templatePath: string;
  /** Only changes records that are there already. */
  updatePath?: string;
  /** Called after each upload: when an answer was lost, the list below tells what is there. */
  onImported?: () => void;
};

/** Sends a filled-in workbook to the server and shows what became of its rows. */
export function ImportSheet({ visible, onClose, importPath, templatePath, updatePath, onImported }: Props) {
  const { t } = useTranslation();
  const [update, setUpdate] = useState(false);
  const { file, busy, error, rows, result, choose, upload, clear, setOutcome } = useImport();
  const updating = update && updatePath !== undefined;

  const send = async () => {
    await upload(updating ? updatePath : importPath);
    onImported?.();
  };
  const close = () => {
    clear();
    setUpdate(false);
    onClose();
  };
  const missing = result?.skipped_barcodes ?? [];
  return (
    <BottomSheet
      visible={visible}
      title={t('import.title')}
      onClose={close}
      most="85%"
      scroll
      foot={<Button size="l" label={t('import.upload')} busy={busy} disabled={!file} onPress={send} />}
    >
      <Text style={kit.muted}>{t('import.help')}</Text>
      <Tap
        role="link"
        style={kit.row}
        onPress={() =>
          shareExcel(templatePath, 'import-template').catch(() => setOutcome({ error: t('export.failed') }))
        }
      >
        <Icon name="download" size={20} color={colors.primary} />
        <Text style={kit.link}>{t('import.download_template')}</Text>
      </Tap>
      {updatePath !== undefined && (
        <ToggleRow
          title={t('mobile.inv2.imp.update_mode')}
          subtitle={t('mobile.inv2.imp.update_hint')}
          value={update}
          onChange={(on) => {
            setUpdate(on);
            setOutcome({});
          }}
        />
      )}
      <FieldBox
        name={t('import.choose_file')}
        icon="file-excel-outline"
        text={file?.name}
        placeholder={t('import.choose_file')}
        onPress={choose}
      />
      {error && <ErrorLine text={error} />}
      {rows && (
        <Notice tone="red">
          <Text style={kit.strong}>{t('import.errors_title')}</Text>
          {rows.slice(0, 100).map((row, i) => (
            <Text key={`${row.row} ${row.field} ${i}`} style={kit.muted}>
              {`${t('import.row')} ${row.row}${row.field ? ` · ${row.field}` : ''}: ${row.message}`}
            </Text>
          ))}
        </Notice>
      )}
      {result && (
        <Notice
          tone="green"
          text={
            updating
              ? t('mobile.inv2.imp.update_success', {
                  total: result.total_rows,
                  updated: result.updated,
                  skipped: result.skipped ?? 0,
                })
              : t('import.success', {
                  total: result.total_rows,
                  inserted: result.inserted ?? 0,
                  updated: result.updated,
                })
          }
        >
          {missing.length > 0 && (
            <Text style={kit.muted}>
              {`${t('mobile.inv2.imp.skipped_barcodes')}: ${missing.slice(0, 50).join(', ')}`}
            </Text>
          )}
        </Notice>
      )}
    </BottomSheet>
  );
}
