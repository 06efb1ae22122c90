import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { FormScreen, Locked } from '@/ui/formScreen';
import { useHeader } from '@/ui/useHeader';

type Named = { id: string; name: string };
type Props<R extends Named> = Pick<ComponentProps<typeof FormScreen>, 'onSave' | 'children'> & {
  record: NonNullable<ComponentProps<typeof FormScreen>['record']> & { data: R | null; form: { name: string } };
  /** What a new one is called. */
  title: string;
  onDelete?: (one: R) => Promise<unknown>;
};

/** The form of something with a name in a register for the taxes. Who may only see the taxes can't change it. */
export function RegisterForm<R extends Named>({ record, title, onSave, onDelete, children }: Props<R>) {
  const { t } = useTranslation();
  const edits = useAuthStore(({ claims }) => hasPerm(claims, 'finance.tax_reports.edit'));
  const { data, form } = record;
  useHeader({ title: data?.name || title });
  const remove = async (one: R) => {
    const yes = t('common.delete');
    if (await ask({ title: yes, message: one.name, yes, danger: true })) await onDelete?.(one);
  };
  return (
    <FormScreen
      saveLabel={t('common.save')}
      onSave={onSave}
      record={record}
      disabled={!edits || !form.name.trim()}
      onDelete={data && edits && onDelete ? () => remove(data) : undefined}
      deleteLabel={t('common.delete')}
    >
      <Locked on={!edits}>{children}</Locked>
    </FormScreen>
  );
}
