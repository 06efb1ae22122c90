import { useTranslation } from 'react-i18next';
import { joined } from '@/ui/format';
import { ListField } from '@/ui/listField';
import type { ProjectName } from './timesheets';

/** The chosen project, or else the only one that there is. */
export const chosenProject = (chosen: string | null | undefined, projects: readonly ProjectName[] | null) =>
  chosen || (projects?.length === 1 ? projects[0].id : null);

type Props = {
  /** What `useFresh` tells of the projects. */
  list: { data: readonly ProjectName[] | null; error: string | null; reload: () => Promise<unknown> };
  /** See `chosenProject`. */
  value: string | null;
  onChange: (id: string | null) => void;
  /** What the chosen one is called when it isn't among them. */
  name?: string | null;
  disabled?: boolean;
};

/** Chooses the project on which somebody works. */
export function ProjectField({ list, value, onChange, name, disabled }: Props) {
  const { t } = useTranslation();
  const options = (list.data ?? []).map((one) => ({ id: one.id, label: joined(one.name, one.doc_no) }));
  if (value && name && !options.some(({ id }) => id === value)) options.unshift({ id: value, label: name });
  return (
    <ListField
      list={list}
      title={t('prj.time.project')}
      captioned
      required
      icon="folder-outline"
      options={options}
      selectedId={value}
      onSelect={onChange}
      placeholder={t('mobile.prj.pick_project')}
      disabled={disabled}
    />
  );
}
