import type { IconName } from '@/ui/icon';
import { ListField } from '@/ui/listField';
import { withOwn } from '@/ui/picker';
import { useShared } from '@/ui/sharedAnswer';
import { projectErr } from './errors';
import type { Project } from './projects';
import { projectMeta } from './useProject';

type Props = {
  title: string;
  icon?: IconName;
  /** The user's id, or an empty text for nobody. */
  value: string;
  onChange: (id: string) => void;
  /** Of the project: it knows those, too, who have left. */
  users: Project['users'];
};

/** Chooses one of our people, or nobody. */
export function UserField({ title, icon = 'account-outline', value, onChange, users }: Props) {
  const meta = useShared(projectMeta, { errorText: projectErr });
  const people = (meta.data?.users ?? []).map(({ id, name }) => ({ id, label: name }));
  return (
    <ListField
      list={meta}
      captioned
      title={title}
      icon={icon}
      placeholder="—"
      options={[{ id: null, label: '—' }, ...withOwn(people, value, users[value])]}
      selectedId={value || null}
      onSelect={(id) => onChange(id ?? '')}
    />
  );
}
