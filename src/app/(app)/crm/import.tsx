import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { isRefusal } from '@/core/api';
import { type PickedFile, pickFile } from '@/core/files';
import { ToldError } from '@/core/sendOnce';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { ToggleRow } from '@/ui/form';
import { FooterButton } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { LongPage, Rows } from '@/ui/longPage';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { ExcelButton } from '@/ui/serverFiles';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { crmErr } from '@/workspaces/crm/errors';
import { ImportRow } from '@/workspaces/crm/lead/importRow';
import { IMPORT_TEMPLATE, type ImportPreview, importLeads, previewImport } from '@/workspaces/crm/leads';

/** Leads from a sheet: it is checked first, row by row, and then imported. */
export default function LeadImport() {
  const { t } = useTranslation();
  const router = useRouter();
  const [file, setFile] = useState<PickedFile | null>(null);
  const [preview, setPreview] = useState<ImportPreview | null>(null);
  const [skips, setSkips] = useState(true);
  const [answer, setAnswer] = useState<Record<string, unknown> | null>(null);
  const { busy, refusal, refuse, act } = useRecord(null, { errorText: crmErr });

  const pick = async () => {
    refuse(null);
    const picked = await pickFile();
    if (!picked) return;
    setFile(picked);
    setPreview(null);
    setAnswer(null);
  };
  const check = (sheet: PickedFile) => act('check', () => previewImport(sheet), setPreview);
  /** Without an answer the leads may be there: a new check shows them as duplicates. */
  const checkAgain = async (sheet: PickedFile) => {
    setSkips(true);
    const found = await previewImport(sheet).catch(() => null);
    setPreview(found);
    throw new ToldError(t(found ? 'crm.imp.maybe' : 'crm.imp.maybe_check'));
  };
  const send = (sheet: PickedFile) => {
    const sent = () =>
      importLeads(sheet, skips).catch((e) => {
        if (isRefusal(e)) throw e;
        return checkAgain(sheet);
      });
    return act('import', sent, setAnswer);
  };
  const error = refusal && <ErrorLine text={refusal} />;
  return (
    <View style={kit.page}>
      <LongPage
        waits={false}
        head={
          <>
            <Text style={kit.muted}>{t('crm.import_sub')}</Text>
            <Panel title={t('crm.imp.step1')}>
              <ExcelButton path={IMPORT_TEMPLATE} name="crm-lid-import-shablon" label={t('crm.imp.template')} />
              <Text style={kit.muted}>{t('crm.imp.hint')}</Text>
            </Panel>
            <Panel title={t('crm.imp.step2')} gap={10}>
              <Tap onPress={pick} disabled={busy !== null} style={[s.file, busy !== null && s.off]}>
                <Icon name="file-excel-outline" size={26} color={colors.primary} />
                <Text style={[file ? kit.strong : kit.muted, kit.fill]} numberOfLines={1}>
                  {file?.name ?? t('mobile.crm2.imp.pick')}
                </Text>
              </Tap>
              <Button
                look={preview ? 'soft' : 'fill'}
                label={t('crm.imp.preview')}
                busy={busy === 'check'}
                disabled={!file}
                onPress={() => (file ? check(file) : undefined)}
              />
            </Panel>
            {!preview && error}
          </>
        }
      >
        {preview
          ? [
              <SectionLabel key="title">{t('crm.imp.step3')}</SectionLabel>,
              <View key="counts" style={kit.wrap}>
                <Text style={kit.strong}>{t('crm.imp.rows', { n: preview.total })}</Text>
                <Text style={[kit.strong, preview.errors > 0 && { color: colors.danger }]}>
                  {t('crm.imp.errors', { n: preview.errors })}
                </Text>
                <Text style={[kit.strong, preview.duplicates > 0 && { color: colors.warning }]}>
                  {t('crm.imp.dups', { n: preview.duplicates })}
                </Text>
              </View>,
              <Panel key="skips">
                <ToggleRow
                  title={t('crm.imp.skip_dups')}
                  value={skips}
                  onChange={setSkips}
                  disabled={busy !== null || answer !== null}
                />
              </Panel>,
              <Rows key="rows" rows={preview.rows} row={(one, first) => <ImportRow of={one} first={first} />} />,
            ]
          : null}
      </LongPage>
      {file && preview && (
        <>
          {(error || answer) && (
            <View style={s.told}>
              {error}
              {answer && <Notice tone="green" icon="check-circle-outline" text={t('crm.imp.done', answer as never)} />}
            </View>
          )}
          {answer ? (
            <FooterButton leads label={t('crm.leads')} onPress={() => router.replace('/crm/leads')} />
          ) : (
            <FooterButton
              label={t('crm.imp.do')}
              busy={busy === 'import'}
              disabled={busy !== null}
              onPress={() => send(file)}
            />
          )}
        </>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  file: {
    ...kit.row,
    minHeight: 52,
    paddingHorizontal: 14,
    borderRadius: 12,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: colors.primary,
  },
  off: { opacity: 0.5 },
  told: { paddingHorizontal: 16, paddingVertical: 8 },
});
