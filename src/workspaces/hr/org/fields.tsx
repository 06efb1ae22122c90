import { useTranslation } from 'react-i18next';
import { Field } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { withOwn } from '@/ui/picker';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '../errors';
import { fetchDepartments } from '../organisation';

type CodeProps = { value: string; onChange: (code: string) => void };
export function CodeField({ value, onChange }: CodeProps) {
  const { t } = useTranslation();
  return (
    <Field
      required
      autoCapitalize="characters"
      autoCorrect={false}
      label={t('mobile.hr2.w.code')}
      value={value}
      onChangeText={onChange}
    />
  );
}

type DepartmentProps = {
  title: string;
  value: string | null;
  onChange: (id: string | null) => void;
  /** The one that can't be chosen. */
  except?: string;
};
export function DepartmentField({ title, value, onChange, except }: DepartmentProps) {
  const departments = useFresh(fetchDepartments, { focus: false, errorText: hrErr });
  const offered = (departments.data ?? []).filter(({ id }) => id !== except);
  return (
    <ListField
      captioned
      list={departments}
      title={title}
      options={[
        { id: null, label: '—' },
        ...withOwn(
          offered.map(({ id, name }) => ({ id, label: name })),
          value,
        ),
      ]}
      selectedId={value}
      onSelect={onChange}
    />
  );
}
