import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Field } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { ActDate, ActForm, actScreen, useAct } from '@/workspaces/assets/act/act';
import { pauseFaAsset } from '@/workspaces/assets/acts';

const START = { date: '', reason: '' };

/** Stops the depreciation of an asset for a while, or goes on with it. */
function Pause({ id }: { id: string }) {
  const { t } = useTranslation();
  const act = useAct(id, START);
  const { form, set, data: asset } = act;
  // It keeps its direction, whatever has become of the asset: the button must not undo what it has just done.
  const [was, setWas] = useState<string | null>(null);
  if (asset && was === null) setWas(asset.status);
  const resumes = was === 'paused';
  const name = t(resumes ? 'mobile.fa3.resume' : 'mobile.fa3.pause');
  useHeader({ title: name });

  const save = () => {
    const body = { date: act.dayNow(), reason: form.reason.trim() || null };
    return act.send(() => pauseFaAsset(id, resumes, body));
  };
  return (
    <ActForm
      act={act}
      icon={resumes ? 'play' : 'pause'}
      hint={t(resumes ? 'mobile.fa3.resume_hint' : 'mobile.fa3.pause_hint')}
      label={name}
      onSave={save}
    >
      {resumes && asset?.paused_from && (
        <Text style={kit.muted}>{t('mobile.fa3.paused_since', { date: fmtDate(asset.paused_from) })}</Text>
      )}
      <ActDate act={act} />
      <Field
        multiline
        label={t(resumes ? 'mobile.fa3.note' : 'mobile.fa3.reason_label')}
        value={form.reason}
        onChangeText={(reason) => set({ reason })}
      />
    </ActForm>
  );
}

export default actScreen(Pause);
