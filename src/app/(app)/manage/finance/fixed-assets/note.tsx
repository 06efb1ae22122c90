import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { setFaCountLine } from '@/workspaces/assets/counts';
import { faErr } from '@/workspaces/assets/errors';
import { countPath } from '@/workspaces/assets/texts';

/** Tells what a code belongs to that no asset has. */
export default function LineNoteScreen() {
  const { count = '', line = '', code, note = '' } = useParams();
  return <LineNote key={`${count} ${line}`} count={count} line={line} code={code} note={note} />;
}

function LineNote({ count, line, code, note }: { count: string; line: string; code?: string; note: string }) {
  const { t } = useTranslation();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.manage'));
  const close = useClose(countPath(count));
  const start = { note };
  const record = useForm(null, () => start, start, { errorText: faErr });
  const { form, set } = record;
  const save = () => record.act('save', () => setFaCountLine(count, line, true, form.note.trim()), close);
  return (
    <FormScreen saveLabel={t('mobile.fa.save')} onSave={save} record={record} disabled={!manages}>
      <FormSection icon="help-circle-outline" title={t('mobile.fa.note_title')} subtitle={code}>
        <Field
          multiline
          autoFocus
          label={t('fa.note')}
          placeholder={t('mobile.fa.note_hint')}
          value={form.note}
          onChangeText={(typed) => set({ note: typed })}
        />
      </FormSection>
    </FormScreen>
  );
}
