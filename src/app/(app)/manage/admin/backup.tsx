import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareZip } from '@/core/files';
import { today } from '@/ui/days';
import { ownText } from '@/ui/errors';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';

export default function BackupScreen() {
  const { t } = useTranslation();
  const { busy, error, run } = useAction(ownText);
  return (
    <FormScreen
      saveLabel={t('mobile.admin_extra.backup_download')}
      onSave={() => run('download', () => shareZip('/admin/backup.zip', `tarquen-backup-${today()}.zip`))}
      saving={busy !== null}
      error={error}
    >
      <FormSection
        icon="database-export-outline"
        title={t('mobile.admin_extra.backup')}
        subtitle={t('mobile.admin_extra.backup_sub')}
      >
        <Text style={kit.text}>{t('mobile.admin_extra.backup_body')}</Text>
      </FormSection>
    </FormScreen>
  );
}
