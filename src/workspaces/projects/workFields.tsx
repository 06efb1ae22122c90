import { useTranslation } from 'react-i18next';
import { Field, ToggleRow } from '@/ui/form';

type Work = { note: string; billable: boolean };
type Props = { form: Work; set: (change: Partial<Work>) => void };

/** What was done in the hours of a project, and whether its customer pays for them. */
export function WorkFields({ form, set }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <Field label={t('prj.time.note')} value={form.note} onChangeText={(note) => set({ note })} maxLength={1000} />
      <ToggleRow
        title={t('prj.time.billable')}
        subtitle={t('mobile.prj.billable_hint')}
        value={form.billable}
        onChange={(billable) => set({ billable })}
      />
    </>
  );
}
