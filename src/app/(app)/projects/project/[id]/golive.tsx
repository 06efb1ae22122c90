import { useRouter } from 'expo-router';
import type { TFunction } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { pathId } from '@/core/paths';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { today } from '@/ui/days';
import { ask } from '@/ui/dialog';
import { Field, ToggleRow } from '@/ui/form';
import { fmtDate, joined } from '@/ui/format';
import { Locked } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { DigitField } from '@/ui/numberField';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { ReportRow } from '@/ui/reportCards';
import { MenuGroup, MenuRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useParams } from '@/ui/useParams';
import { projectErr } from '@/workspaces/projects/errors';
import { goLive, makeAcceptance } from '@/workspaces/projects/goLive';
import type { GoLiveCheck, Project } from '@/workspaces/projects/projects';
import { useProject } from '@/workspaces/projects/useProject';

const READY: GoLiveCheck = { blocking: [], open_tasks: 0, golive_open: [], migration_open: [] };
const BEFORE: string[] = ['planning', 'active', 'on_hold'];
/** A day that nobody has chosen is that of the sending. */
const ACT = { signer_name: '', signer_title: '', act_date: '', note: '' };
const LONGEST = 365; // days of support

export default function GoLivePage() {
  const { id } = useParams<{ id: string }>();
  return <GoLive key={id} id={id} />;
}

/** Whether a project can go live, the step itself, and what the customer signs for then. */
function GoLive({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const record = useProject(id, {
    errorText: projectErr,
    // An act that a colleague has made meanwhile shows first: the customer signs one.
    terms: ({ status, golive_check, acceptances }, action) => [status, action === 'live' ? golive_check : acceptances],
    stays: true, // the next press finds the act whose answer was lost, and opens it
  });
  const [date, setDate] = useState('');
  const [days, setDays] = useState('30');
  const [force, setForce] = useState(false);
  const [form, setForm] = useState(ACT);
  const set = (change: Partial<typeof ACT>) => setForm((old) => ({ ...old, ...change }));
  const badDays = !/^\d{1,3}$/.test(days.trim()) || Number(days) > LONGEST;

  const start = async ({ name }: Project) => {
    const go_live_date = date || today();
    const label = t('prj.gl.do');
    if (!(await ask({ title: label, message: joined(name, fmtDate(go_live_date)), yes: label }))) return;
    await record.act('live', () => goLive(id, { go_live_date, support_days: Number(days), force }));
  };
  const accept = () => {
    const body = {
      signer_name: form.signer_name.trim(),
      signer_title: form.signer_title.trim() || null,
      act_date: form.act_date || today(),
      note: form.note.trim() || null,
    };
    return record.act(
      'act',
      () => makeAcceptance(id, body),
      (act) => {
        setForm(({ act_date }) => ({ ...ACT, act_date }));
        openAct(act.id);
      },
    );
  };
  const openAct = (act: string) => router.navigate(`/projects/acceptance/${pathId(act)}`);

  return (
    <RecordPage record={record}>
      {(project) => {
        const { status, can_manage, golive_check = READY, acceptances = [] } = project;
        const { blocking } = golive_check;
        const warnings = warningsOf(golive_check, t);
        const checks = (project.checklist ?? []).filter(({ kind }) => kind === 'golive');
        return (
          <Locked on={record.sending}>
            <MenuGroup>
              <MenuRow
                first
                icon="clipboard-check-outline"
                tint="purple"
                title={t('prj.gl.checklist')}
                lines={2}
                subtitle={`${checks.filter(({ done }) => done).length}/${checks.length}`}
                onPress={() => router.navigate(`/projects/project/${pathId(id)}/list?key=golive`)}
              />
            </MenuGroup>
            {status === 'live' ? (
              <Notice
                tone="green"
                icon="rocket-launch-outline"
                text={t('prj.gl.done', { date: fmtDate(project.go_live_date), until: fmtDate(project.support_until) })}
              />
            ) : (
              <Panel gap={12}>
                {blocking.length > 0 && (
                  <Text style={kit.error}>
                    {`${t('prj.gl.blocking')}: ${blocking.map(({ title }) => title).join(', ')}`}
                  </Text>
                )}
                {warnings.length > 0 && (
                  <Notice tone="orange" text={t('prj.gl.warnings')}>
                    {warnings.map((text) => (
                      <Text key={text} style={kit.text}>
                        {text}
                      </Text>
                    ))}
                  </Notice>
                )}
                {blocking.length + warnings.length === 0 && <Text style={kit.muted}>{t('mobile.prj2.gl_ready')}</Text>}
                {can_manage && BEFORE.includes(status) && (
                  <>
                    <DateField sheet required label={t('prj.gl.date')} value={date || now} onChange={setDate} />
                    <DigitField
                      label={t('prj.gl.support_days')}
                      value={days}
                      onChange={setDays}
                      maxLength={3}
                      fault={badDays ? t('mobile.prj2.bad_number') : null}
                    />
                    {warnings.length > 0 && <ToggleRow title={t('prj.gl.force')} value={force} onChange={setForce} />}
                    <Button
                      label={t('prj.gl.do')}
                      busy={record.busy === 'live'}
                      disabled={badDays || blocking.length > 0 || (warnings.length > 0 && !force)}
                      onPress={() => start(project)}
                    />
                  </>
                )}
              </Panel>
            )}
            <SectionLabel>{t('prj.gl.act')}</SectionLabel>
            <Panel gap={0} pad={12}>
              {acceptances.length === 0 && <Text style={kit.muted}>{t('mobile.prj2.no_acts')}</Text>}
              {acceptances.map((act, i) => (
                <ReportRow
                  key={act.id}
                  first={i === 0}
                  title={act.doc_no}
                  sub={joined(fmtDate(act.act_date), act.signer_name)}
                  onPress={() => openAct(act.id)}
                />
              ))}
            </Panel>
            {status === 'live' && can_manage && (
              <Panel title={t('prj.gl.act_make')} gap={12}>
                <Field
                  required
                  label={t('prj.gl.act_signer')}
                  value={form.signer_name}
                  onChangeText={(signer_name) => set({ signer_name })}
                  maxLength={160}
                />
                <Field
                  label={t('prj.gl.act_title')}
                  value={form.signer_title}
                  onChangeText={(signer_title) => set({ signer_title })}
                  maxLength={160}
                />
                <DateField
                  sheet
                  required
                  label={t('prj.gl.act_date')}
                  value={form.act_date || now}
                  onChange={(act_date) => set({ act_date })}
                />
                <Field
                  multiline
                  label={t('prj.gl.act_note')}
                  value={form.note}
                  onChangeText={(note) => set({ note })}
                  maxLength={4000}
                />
                <Button
                  label={t('prj.gl.act_make')}
                  busy={record.busy === 'act'}
                  disabled={!form.signer_name.trim()}
                  onPress={accept}
                />
              </Panel>
            )}
          </Locked>
        );
      }}
    </RecordPage>
  );
}

/** What is not finished, in words. */
const warningsOf = ({ open_tasks, golive_open, migration_open }: GoLiveCheck, t: TFunction): string[] =>
  [
    open_tasks > 0 && t('prj.gl.open_tasks', { n: open_tasks }),
    migration_open.length > 0 && t('prj.gl.mig_open', { list: migration_open.join(', ') }),
    golive_open.length > 0 && t('prj.gl.gl_open', { list: golive_open.join(', ') }),
  ].filter((text) => text !== false);
