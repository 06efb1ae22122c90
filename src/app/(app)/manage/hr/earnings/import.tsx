import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ToldError } from '@/core/sendOnce';
import { detailOf } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { fonts } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { hrErr } from '@/workspaces/hr/errors';
import { importEarnings, useEditsEarnings } from '@/workspaces/payroll/earnings';
import { readPasted, unclearRows } from '@/workspaces/payroll/pastedRows';

const EXAMPLE = 'EMP00001\t2025\t11\t1500.00\t\t21\t120.00';

/** All lines that the server found wrong, by their number. */
function whyNot(e: unknown, action: string): string {
  const { errors } = detailOf(e);
  if (!Array.isArray(errors) || errors.length === 0) return hrErr(e, action);
  return errors.map(({ row, error }) => `#${row}: ${error}`).join('\n');
}

/** Takes over earnings of many months and employees from a sheet. */
export default function ImportEarnings() {
  const { t } = useTranslation();
  const edits = useEditsEarnings();
  const [text, setText] = useState('');
  const [saved, setSaved] = useState<number | null>(null);
  const { busy, error, run } = useAction(whyNot);
  const send = () => {
    setSaved(null);
    return run('import', async () => {
      const rows = readPasted(text);
      const unclear = unclearRows(rows).map((row) => `#${row}: ${t('mobile.crm2.bad_number')}`);
      if (unclear.length > 0) throw new ToldError(unclear.join('\n'));
      setSaved(await importEarnings(rows));
    });
  };
  return (
    <FormScreen
      saveLabel={t('mobile.hr2.w.import')}
      saving={busy !== null}
      disabled={!edits || !text.trim()}
      error={error}
      onSave={send}
    >
      <FormSection icon="clipboard-text-outline" title={t('mobile.hr2.w.import_paste')}>
        <Text style={kit.muted}>{t('mobile.hr2.w.import_format')}</Text>
        <Field
          multiline
          accessibilityLabel={t('mobile.hr2.w.import_paste')}
          autoCapitalize="none"
          autoCorrect={false}
          spellCheck={false}
          placeholder={EXAMPLE}
          value={text}
          onChangeText={setText}
          style={[fonts.mono, { minHeight: 180, fontSize: 13.5 }]}
        />
      </FormSection>
      {saved !== null && <Notice tone="green" text={t('mobile.hr2.w.imported', { n: saved })} />}
    </FormScreen>
  );
}
