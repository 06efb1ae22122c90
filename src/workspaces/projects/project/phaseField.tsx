import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useRecord } from '@/ui/useRecord';
import { projectErr } from '../errors';
import { createPhase } from '../projectRows';
import type { PrjPhase, Project } from '../projects';

type Props = {
  project: Project;
  /** The phase's id, or an empty text for none. */
  value: string;
  onChange: (id: string) => void;
  /** The project has one more. */
  onCreate: () => unknown;
};

/** The phase of a task. Whoever manages the project can make a new one on the spot. */
export function PhaseField({ project, value, onChange, onCreate }: Props) {
  const { t } = useTranslation();
  const [name, setName] = useState('');
  const [made, setMade] = useState<PrjPhase[]>([]); // they count from their own answer on
  const { busy, refusal, act } = useRecord(null, { errorText: projectErr });
  const known = new Set(project.phases.map(({ id }) => id));
  const phases = [...project.phases, ...made.filter(({ id }) => !known.has(id))].sort((a, b) => a.sort - b.sort);
  const add = () =>
    act(
      'phase',
      () => createPhase(project.id, name.trim()),
      (phase) => {
        setMade((all) => [...all, phase]);
        onChange(phase.id);
        setName('');
        onCreate();
      },
    );
  return (
    <>
      <SelectField
        captioned
        title={t('prj.task.phase')}
        icon="layers-outline"
        options={[{ id: null, label: t('prj.task.no_phase') }, ...phases.map(({ id, name: label }) => ({ id, label }))]}
        selectedId={value || null}
        onSelect={(id) => onChange(id ?? '')}
      />
      {project.can_manage && (
        <View style={kit.row}>
          <View style={kit.fill}>
            <Field
              accessibilityLabel={t('prj.task.new_phase')}
              placeholder={t('prj.task.new_phase')}
              value={name}
              onChangeText={setName}
              maxLength={160}
            />
          </View>
          <Button
            look="soft"
            icon="plus"
            label={t('prj.add')}
            busy={busy !== null}
            disabled={!name.trim()}
            onPress={add}
          />
        </View>
      )}
      {refusal && <ErrorLine text={refusal} />}
    </>
  );
}
