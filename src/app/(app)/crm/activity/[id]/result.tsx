import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { PageScroll } from '@/ui/pageScroll';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useNow } from '@/ui/useDay';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { cancelActivity, completeActivity, fetchActivity } from '@/workspaces/crm/activities';
import { MeetingLink } from '@/workspaces/crm/activity/meetingLink';
import { emptyNext, NextStepSection, nextBody, openNext } from '@/workspaces/crm/activity/nextStep';
import { hasResult, NO_RESULT, ResultFields, resultBody } from '@/workspaces/crm/activity/result';
import { crmErr } from '@/workspaces/crm/errors';
import { activityWhen } from '@/workspaces/crm/times';

export default function CrmActivityResult() {
  const { id } = useParams<{ id: string }>();
  return <ResultScreen key={id} id={id} />;
}

/** How something planned went, and what comes next. */
function ResultScreen({ id }: { id: string }) {
  const { t } = useTranslation();
  const now = useNow();
  const close = useClose('/crm/day');
  const [start] = useState(() => ({ ...NO_RESULT, skip: false, next: emptyNext() }));
  const record = useForm(
    () => fetchActivity(id),
    () => start,
    start,
    { errorText: crmErr, terms: () => undefined },
  );
  const { data, form, set } = record;
  const [wasOpen, setWasOpen] = useState(false); // has a colleague closed it meanwhile, what was typed stays
  if (data?.status === 'open' && !wasOpen) setWasOpen(true);
  const kind = data?.kind ?? 'task';
  const meeting = kind === 'meeting';
  useHeader({ title: data ? (meeting ? t('crm.meet.result') : codeText('crm.kind.', kind)) : '' });
  if (data && !wasOpen) {
    return (
      <PageScroll>
        <Text style={kit.muted}>{t('crm.errors.activity_closed')}</Text>
      </PageScroll>
    );
  }
  const save = () =>
    record.act(
      'save',
      async () => {
        const next = form.skip ? null : nextBody(form.next);
        await completeActivity(id, { ...resultBody(kind, form), next, skip_next: form.skip }).catch(
          openNext(() => set({ skip: false })),
        );
      },
      close,
    );
  const cancel = () =>
    record.act(
      'cancel',
      async () => {
        await cancelActivity(id);
      },
      close,
    );
  return (
    <FormScreen
      record={record}
      saveLabel={t(meeting ? 'crm.save' : 'crm.complete')}
      onSave={save}
      disabled={!hasResult(kind, form)}
      secondaryLabel={t(meeting ? 'mobile.crm.cancel_meeting' : 'mobile.crm.cancel_activity')}
      onSecondary={cancel}
    >
      {data && (
        <Panel title={data.subject} gap={4}>
          <Text style={kit.muted}>{joined(data.lead_doc_no, data.lead_name, activityWhen(data, now))}</Text>
          {!!data.place && <Text style={kit.text}>{data.place}</Text>}
          {!!data.link && <MeetingLink link={data.link} />}
          {!!data.note && <Text style={kit.text}>{data.note}</Text>}
        </Panel>
      )}
      <FormSection icon="check-circle-outline" title={t(meeting ? 'crm.meet.result' : 'crm.result')}>
        <ResultFields kind={kind} form={form} set={set} neverBack />
      </FormSection>
      <NextStepSection
        required={data?.needs_next}
        by="skip"
        on={!form.skip}
        onSwitch={(on) => set({ skip: !on })}
        value={form.next}
        onChange={(next) => set({ next })}
      />
    </FormScreen>
  );
}
