import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import type { CapturedPhoto } from '@/core/photo';
import { takePhotoFor, useRecoveredForm } from '@/core/photoForm';
import { RemoteImage } from '@/platform/remoteImage';
import { Button } from '@/ui/button';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { projectErr } from '@/workspaces/projects/errors';
import { chosenProject, ProjectField } from '@/workspaces/projects/projectField';
import { fetchProjects, ISSUE_PRIORITIES, type PrjIssue } from '@/workspaces/projects/projects';
import { reportIssue } from '@/workspaces/projects/reportIssue';
import { issuePriorityText } from '@/workspaces/projects/texts';
import { projectMeta } from '@/workspaces/projects/useProject';

const ROUTE = '/projects/issue/new';
const KINDS = ['issue', 'risk'] as const;
const START = {
  ...{ project: null as string | null, kind: 'issue' as PrjIssue['kind'], title: '', description: '' },
  ...{ priority: 'normal' as PrjIssue['priority'], blocks_go_live: false },
};
type Form = typeof START;

/** Reports what went wrong at a customer's, or what may. */
export default function NewIssue() {
  const { t } = useTranslation();
  const close = useClose('/projects');
  const projects = useFresh(fetchProjects, { focus: false, errorText: projectErr });
  useShared(projectMeta); // whose it will be is known by the time it is sent
  const issue = useForm(null, (typed: Form) => typed, START, { errorText: projectErr });
  const { form, set } = issue;
  const [photo, setPhoto] = useState<CapturedPhoto | null>(null);
  useRecoveredForm<Form>(ROUTE, { fields: set, photo: (_, taken) => setPhoto(taken) });
  const snap = async () => {
    const taken = await takePhotoFor({ route: ROUTE, tag: 'issue' }, form);
    if (taken) setPhoto(taken);
  };
  const project = chosenProject(form.project, projects.data);
  const send = async () => {
    if (!project) return;
    const { project: _, ...fields } = form;
    const report = { ...fields, title: form.title.trim() };
    await issue.act('send', () => reportIssue(project, report, photo), close);
  };
  return (
    <FormScreen
      record={issue}
      saveLabel={t('mobile.prj.send_issue')}
      onSave={send}
      disabled={!project || !form.title.trim()}
    >
      <FormSection icon="alert-circle-outline" title={t('prj.iss.new')} subtitle={t('mobile.prj.issue_hint')}>
        <ProjectField list={projects} value={project} onChange={(id) => set({ project: id })} />
        <ChoiceChips
          label={t('prj.iss.kind')}
          options={KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={(kind) => t(`prj.iss.${kind}`)}
        />
        <Field
          required
          label={t('prj.iss.title')}
          value={form.title}
          onChangeText={(title) => set({ title })}
          maxLength={240}
        />
        <Field
          multiline
          label={t('prj.description')}
          value={form.description}
          onChangeText={(description) => set({ description })}
          maxLength={4000}
        />
        <ChoiceChips
          label={t('prj.iss.priority')}
          options={ISSUE_PRIORITIES}
          selected={form.priority}
          onSelect={(priority) => set({ priority })}
          labelOf={issuePriorityText}
        />
        <ToggleRow
          title={t('prj.iss.blocks')}
          value={form.blocks_go_live}
          onChange={(blocks_go_live) => set({ blocks_go_live })}
        />
      </FormSection>
      <FormSection icon="camera-outline" title={t('mobile.prj.photo')}>
        {photo ? (
          <View style={kit.row}>
            <View style={s.photo}>
              <RemoteImage uri={photo.uri} />
            </View>
            <Button
              look="line"
              tone="red"
              icon="close-circle"
              label={t('mobile.prj.remove_photo')}
              onPress={() => setPhoto(null)}
            />
          </View>
        ) : (
          <Button look="soft" icon="camera-plus-outline" label={t('mobile.prj.take_photo')} onPress={snap} />
        )}
      </FormSection>
    </FormScreen>
  );
}

const s = StyleSheet.create({
  photo: { width: 96, height: 96, borderRadius: 12, overflow: 'hidden' },
});
