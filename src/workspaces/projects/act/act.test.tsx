import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { day, type Row } from 'demo/kit';
import { losesAnswer } from 'demo/testing';
import { appOf, pressButton, startAs, told, type } from 'demo/user';
import ProjectsLayout from '@/app/(app)/projects/_layout';
import Acceptance from '@/app/(app)/projects/acceptance/[id]';
import GoLive from '@/app/(app)/projects/project/[id]/golive';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import type { AcceptanceAct } from '../goLive';
import { asText } from './content';

beforeAll(() => initI18n());

const open = appOf(
  {
    'projects/_layout': ProjectsLayout,
    'projects/project/[id]/golive': GoLive,
    'projects/acceptance/[id]': Acceptance,
  },
  '/projects/project',
);
const start = () => screen.getByRole('button', { name: 'İşə sal' });

test('a project goes live in spite of just what the manager has seen, and its act is signed once', async () => {
  const company = await startAs('project-head');
  const { tables } = company;
  const project = tables.projects[3];
  const task: Row = { ...tables.projects[0].tasks[0], id: 'open', status: 'todo' };
  project.tasks.push(task);
  open(`/${project.id}/golive`);
  expect(await screen.findByText('Açıq tapşırıqlar: 1')).toBeTruthy();
  expect(start()).toBeDisabled();
  await act(
    async () => void fireEvent(screen.getByLabelText('Bitməyən işlərə baxmayaraq işə sal'), 'valueChange', true),
  );
  for (const [days, isGood] of [
    ['366', false],
    ['', false],
    ['0', true],
    ['365', true],
  ] as const) {
    await type('Dəstək, gün', days);
    expect(start().props.accessibilityState.disabled).toBe(!isGood);
  }
  project.tasks.push({ ...task, id: 'another' }); // by a colleague
  const go = async () => {
    await pressButton('İşə sal');
    await told('İşə sal');
    await act(async () => pressAlert('İşə sal'));
  };
  await go();
  expect(await screen.findByText('Açıq tapşırıqlar: 2')).toBeTruthy();
  expect(project.status).not.toBe('live');
  await waitFor(() => expect(start()).toBeEnabled());
  await go();
  expect(await screen.findByText(/tarixində işə düşüb/)).toBeTruthy();
  expect(project).toMatchObject({ status: 'live', go_live_date: day() });

  await type('Müştəridən kim imzalayır', ' Sevda Hüseynova ');
  tables.acceptances.unshift({ ...tables.acceptances[0], id: 'theirs', doc_no: 'TA-1900', project_id: project.id });
  const before = tables.acceptances.length;
  await pressButton('Akt yarat');
  expect(await screen.findByText('TA-1900')).toBeTruthy(); // a colleague's, made meanwhile
  expect(tables.acceptances).toHaveLength(before);
  await waitFor(() => expect(screen.getByRole('button', { name: 'Akt yarat' })).toBeEnabled());
  losesAnswer(company, '/acceptance', 'GET /projects', `POST /projects/${project.id}/acceptance`);
  await pressButton('Akt yarat');
  await screen.findByText(/əvvəlcə yoxlanacaq/);
  await waitFor(() => expect(screen.getByRole('button', { name: 'Akt yarat' })).toBeEnabled());
  company.faults.clear();
  await pressButton('Akt yarat');
  expect(await screen.findByText('İcraçı')).toBeTruthy();
  expect(tables.acceptances).toHaveLength(before + 1);
  expect(tables.acceptances[0]).toMatchObject({ signer_name: 'Sevda Hüseynova', signer_title: null, act_date: day() });
  await pressButton('Paylaş');
  expect(phone.shared.at(-1)).toEqual({ text: expect.stringContaining('Müştəri: Sevda Hüseynova') });
});

test('an act as a message has what there is, and no tax numbers', () => {
  const bare: AcceptanceAct = {
    ...{ doc_no: 'TA-1', act_date: '2026-12-24', signer_name: 'Sevda', signer_title: null, note: null },
    snapshot: {
      seller: { name: 'Xəzər', voen: '1402335671' },
      customer: { name: null, voen: null },
      project: { doc_no: 'LY-1', name: 'Kassa', start_date: null, go_live_date: '2026-12-01', support_until: null },
      ...{ phases: [], migration: [], changes: [], trainings: [] },
    },
  };
  const head = ['Təhvil-təslim aktı TA-1 · 24.12.2026', 'Xəzər → ', 'Layihə: LY-1 · Kassa (— – 01.12.2026)'];
  expect(asText(bare, i18n.t).split('\n')).toEqual([...head, '', 'Müştəri: Sevda']);
  const { snapshot } = bare;
  const full: AcceptanceAct = {
    ...{ ...bare, signer_title: 'Direktor', note: 'Bir\nİki' },
    snapshot: {
      ...snapshot,
      project: { ...snapshot.project, support_until: '2027-01-01' },
      migration: [
        { name: 'Müştərilər', rows: 1200 },
        { name: 'Borclar', rows: 0 },
      ],
      trainings: [{ at: '2026-12-02', topic: 'Kassa' }],
    },
  };
  expect(asText(full, i18n.t).split('\n')).toEqual([
    ...head,
    ...['', 'Köçürülən məlumat (sətir sayı):', '• Müştərilər: 1200', '• Borclar'],
    ...['', 'Keçirilən təlimlər:', '• 02.12.2026 · Kassa'],
    ...['', 'Dəstək 01.01.2027 tarixinədək göstərilir.', '', 'Bir', 'İki', '', 'Müştəri: Sevda, Direktor'],
  ]);
});
