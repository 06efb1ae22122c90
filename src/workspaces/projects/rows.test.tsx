/*
 * Tests the project screens and the helpers beneath them. The first tests call pure functions with
 * fixed values; the later ones start a demo company as a certain person, open a route, press and
 * type as a user would, and then look at both the screen and the company's tables. Those tables
 * are live objects: a test can change a row behind the screen's back, and sees there what the app
 * has saved. `company.faults` makes chosen requests fail.
 */
import { act, screen, waitFor } from '@testing-library/react-native';
import { type Row, uuid } from 'demo/kit';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import NewIssue from '@/app/(app)/projects/issue/new';
import ProjectItem from '@/app/(app)/projects/item/[id]';
import Board from '@/app/(app)/projects/project/[id]/board';
import Files from '@/app/(app)/projects/project/[id]/files';
import ProjectPage from '@/app/(app)/projects/project/[id]/index';
import SubList from '@/app/(app)/projects/project/[id]/list';
import SubForm from '@/app/(app)/projects/project/[id]/sub';
import TaskForm from '@/app/(app)/projects/project/[id]/task';
import { i18n, initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { kb } from '@/ui/format';
import { mimeOf } from './fileShare';
import { EMPTY_TASK, inOrder, taskBody } from './project/taskForm';
import { barOf, markOf } from './project/timelineBars';
import type { Project } from './projects';
import { LIST_KEYS, type SubField, subSpec } from './subList/fields';
import { initial, isIncomplete, out } from './subList/values';

// The tests find buttons and fields by their translated texts, so the translations have to be
// ready before the first screen opens.
beforeAll(() => initI18n());

/**
 * Paths given to `open` leave out the `/projects` prefix: `/issue/new` leads to the screen under
 * `projects/issue/new`.
 */
const open = appOf(
  {
    'projects/issue/new': NewIssue,
    'projects/item/[id]': ProjectItem,
    'projects/project/[id]/index': ProjectPage,
    'projects/project/[id]/board': Board,
    'projects/project/[id]/files': Files,
    'projects/project/[id]/list': SubList,
    'projects/project/[id]/sub': SubForm,
    'projects/project/[id]/task': TaskForm,
  },
  '/projects',
);
/**
 * Sets up both the file on the phone and the answer of the file picker. The size of 4 fits the
 * content `text`, and the type is left empty, as if the picker did not know it.
 */
const picked = (name: string) => {
  phone.files[`file:///${name}`] = 'text';
  phone.picked = { uri: `file:///${name}`, name, mimeType: '', size: 4 };
};

test('bars and the mark of today stand on the scale of the whole project', () => {
  // Both ends count, so the scale is ten days long and each day takes 10 per cent. A bar from the
  // 6th to the 10th starts after five days, at 50, and covers five days, so it is 50 wide.
  const scale = { from: '2026-03-01', to: '2026-03-10' };
  const bar = (start_date: string, due_date: string, on = scale) => barOf({ start_date, due_date }, on);
  expect(bar('2026-03-06', '2026-03-10')).toEqual({ left: 50, width: 50 });
  expect(bar('2026-03-05', '2026-03-05', { from: '2026-03-05', to: '2026-03-05' })).toEqual({ left: 0, width: 100 });
  // A due date before the start would give a negative width; the bar keeps a least width of 2 so
  // that it can still be seen.
  expect(bar('2026-03-06', '2026-03-02').width).toBe(2);
  // The left edge stops at 98, which leaves room for the least width of 2 within the scale.
  expect(bar('2026-05-01', '2026-03-02')).toEqual({ left: 98, width: 2 }); // due before it starts, far beyond the end
  // The mark stands at the start of its day: the 10th is at 90, and the day after the end is still
  // shown, at 100. A day before the scale or further beyond it has no mark.
  const marks = ['2026-02-28', '2026-03-01', '2026-03-10', '2026-03-11', '2026-03-12'].map((day) => markOf(day, scale));
  expect(marks).toEqual([null, 0, 90, 100, null]);
});

test('the type of a file comes from its name when nobody has said it', () => {
  // The ending is matched whatever its case. `constructor` is a name that every plain object
  // inherits, so a careless lookup would find a function there instead of no type.
  const types = ['report.PDF', 'LICENSE', 'a.constructor', 'photo.jpeg'].map((filename) => mimeOf({ filename }));
  expect(types).toEqual(['application/pdf', 'application/octet-stream', 'application/octet-stream', 'image/jpeg']);
  expect(mimeOf({ filename: 'a.pdf', mime_type: 'text/plain' })).toBe('text/plain');
  // Sizes are rounded up to whole kilobytes and never shown as less than 1: 1025 bytes make 2 KB.
  expect([0, 1024, 1025].map(kb)).toEqual(['1 KB', '1 KB', '2 KB']);
});

test('fields go to the server as it takes them, and come back as they were typed', () => {
  const field = (k: string, type?: SubField['type']): SubField => ({ k, label: k, type });
  expect(initial(field('price', 'sum'), { id: 'a', price: '12.50' } as object as { id: string })).toBe('12.5');
  // A decimal comma is taken as a point and outer spaces go, but the value stays a text, as hours
  // and money are decimal texts.
  expect(out(field('estimate_hours', 'number'), ' 1,5 ')).toBe('1.5');
  // The empty entry between the two commas is dropped instead of becoming an attendee without a
  // name.
  expect(out(field('attendees', 'area'), 'Nigar, , Tural ')).toEqual(['Nigar', 'Tural']);
  // The typed time has no zone and is read as local time, so the expected value is built from
  // local parts and holds in whatever zone the test runs.
  expect(out(field('held_at', 'datetime'), '2026-03-05T10:30')).toBe(new Date(2026, 2, 5, 10, 30).toISOString());
  expect([out(field('note'), '  '), out(field('sort', 'int'), '-3')]).toEqual([null, -3]);
  const isBad = (type: SubField['type'], text: string) => isIncomplete([field('x', type)], { x: text });
  expect(['-3', '3.5', 'x'].map((text) => isBad('int', text))).toEqual([false, true, true]);
  // A `number` field takes no minus sign and no second point, and may be empty unless it is
  // required. Three decimals pass here, while the same `12.000` is refused for a `sum` below.
  expect(['-3', '1.5.2', '12.000', ''].map((text) => isBad('number', text))).toEqual([true, true, false, false]);
  expect(isBad('sum', '12.000')).toBe(true);
  expect(isIncomplete([{ ...field('x'), required: true }], { x: '  ' })).toBe(true);
  // The customer's person isn't sent for a task that keeps the default side, even if a name has
  // been typed.
  expect(taskBody({ ...EMPTY_TASK, customer_owner: 'Zaur', planned_hours: '7,5' })).toMatchObject({
    ...{ customer_owner: null, planned_hours: '7.5', title: '', phase_id: null },
  });
  expect(inOrder({ ...EMPTY_TASK, start_date: '2026-03-05', due_date: '2026-03-05' })).toBe(true);
  expect(inOrder({ ...EMPTY_TASK, start_date: '2026-03-05', due_date: '2026-03-04' })).toBe(false);
});

test('each list lets in whom it concerns', async () => {
  const { tables, people } = await startAs('project-head');
  const me = people.find(({ key }) => key === 'consultant')!.id;
  // Gives three digits for each list: may add, how many rows may be edited, may delete. `141`
  // means adding, four editable rows and deleting; the middle part is a count, not a yes or no.
  const rights = (can_manage: boolean, status: string) => {
    const project = { users: {}, ...tables.projects[0], can_manage, status } as unknown as Project;
    const meta = { me, users: [], templates: [], datasets: [] };
    return LIST_KEYS.map((key) => {
      const spec = subSpec(key, i18n.t, project, meta)!;
      return [spec.canAdd, spec.rows.filter(spec.canEditRow).length, spec.canDelete].map(Number).join('');
    });
  };
  //                       migration setup golive changes trainings issues members phases
  expect(rights(true, 'active')).toEqual(['141', '131', '131', '170', '111', '130', '131', '131']);
  // Who doesn't manage the project still edits the rows that are his own, and may add changes and
  // issues, but deletes nothing.
  expect(rights(false, 'active')).toEqual(['040', '000', '000', '140', '000', '120', '000', '000']);
  expect(rights(true, 'closed')).toEqual(LIST_KEYS.map(() => '000'));
  // An inherited object name must not pass for a list key, for instance when it comes from a
  // route.
  expect(subSpec('constructor', i18n.t, tables.projects[0] as unknown as Project, null)).toBeNull();
});

test('a phase that was made in the task form is chosen, and is there once when the project then fails to load', async () => {
  const company = await startAs('project-head');
  const [project] = company.tables.projects;
  open(`/project/${project.id}/task`);
  await type('Tapşırıq', ' Etiketlər ');
  await type('Yeni mərhələ', 'Dəstək');
  const add = project.phases.push;
  // The fault is set only at the moment when the phase is stored. Set any earlier, it could be
  // used up by the load that opens the form; this way the reload after the phase was added is what
  // fails.
  project.phases.push = (...rows: Row[]) => {
    company.faults.next({ kind: 'status', match: `GET /projects/${project.id}` });
    return add.apply(project.phases, rows);
  };
  await pressButton('Əlavə et', 0);
  await screen.findByText('Dəstək');
  // One row proves that the failed reload did not make the app send the phase again.
  expect(project.phases.filter(({ name }: Row) => name === 'Dəstək')).toHaveLength(1);
  await pressButton('Əlavə et');
  await waitFor(() => expect(project.tasks.at(-1).title).toBe('Etiketlər'));
  expect(project.tasks.at(-1)).toMatchObject({ phase_id: project.phases.at(-1).id, owner_id: null, status: 'todo' });
});

test('a task is changed in one field only, and only by whom it concerns', async () => {
  const { tables } = await startAs('project-head');
  const [project] = tables.projects;
  const task = project.tasks.at(-1);
  const view = open(`/project/${project.id}/task?task=${task.id}`);
  await press('Yüksək');
  // Written straight into the table after the form has opened, so the form still holds the old
  // description.
  task.description = 'Başqası yazıb'; // by a colleague, meanwhile
  await pressButton('Yadda saxla');
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  // The first press brought up the notice that the task has changed; this second one saves. Only
  // the priority may go out, or the colleague's text would be overwritten.
  await pressButton('Yadda saxla');
  await waitFor(() => expect(task.priority).toBe('high'));
  expect(task.description).toBe('Başqası yazıb');
  view.unmount();

  // The ids come from the company started before, so this relies on the demo data having the same
  // ids at each start.
  await startAs('biller');
  open(`/project/${project.id}/task?task=${task.id}`);
  expect(await screen.findByText(/yalnız məsul şəxs/)).toBeTruthy();
  expect(screen.queryByText('Yadda saxla')).toBeNull();
});

// Opened by a link, the task has no project screen beneath it; opened from the board, it has the
// board. Both ways have to end on the project's card.
test.each(['by a link', 'from the board'])('a task opened %s leaves no way back to it once deleted', async (way) => {
  const { tables } = await startAs('project-head');
  const [project] = tables.projects;
  const task = project.tasks.find(({ status }: Row) => status === 'todo');
  open(`/project/${project.id}${way === 'by a link' ? `/task?task=${task.id}` : ''}`);
  if (way === 'from the board') {
    await press('Lövhə');
    await press(task.title);
  }
  await pressButton('Sil');
  await told('Tapşırıq silinsin?');
  await act(async () => pressAlert('Sil'));
  expect(await screen.findByText('Layihəni ləğv et')).toBeTruthy(); // the project's card
  expect(project.tasks).not.toContain(task);
});

test('a file for the data waits until it can be sent, and moves the data on while the note stays as typed', async () => {
  const company = await startAs('project-head');
  const [project] = company.tables.projects;
  const item = project.migration[2];
  const route = `/project/${project.id}/sub?key=migration&item=${item.id}`;
  picked('qaliq.xlsx');
  const view = open(route);
  // Only the sending fails here; the project itself still loads, so the form stays usable.
  company.faults.next({ kind: 'dead', match: `POST /projects/${project.id}` });
  await pressButton('Fayl əlavə et');
  expect(await screen.findByText('Göndərilməyib')).toBeTruthy();
  view.unmount();
  // The form is opened anew to show that the unsent file outlives the screen on which it was
  // picked.
  open(route);
  // Typed before the file goes out: the upload sets the status to received, and the refresh that
  // follows must not wipe the unsaved note.
  await type('Qeyd', 'Excel-dən');
  await pressButton('Yenidən göndər');
  expect(await screen.findByRole('button', { name: 'Paylaş: qaliq.xlsx' })).toBeTruthy();
  expect(screen.getByRole('radio', { name: 'Fayl alınıb' })).toBeSelected();
  await pressButton('Yadda saxla');
  await waitFor(() => expect(item).toMatchObject({ note: 'Excel-dən', status: 'file_received' }));
  expect(project.files[0]).toMatchObject({ kind: 'migration', migration_item_id: item.id });
});

test('data to take over waits for the kinds that there are', async () => {
  const company = await startAs('owner');
  const [project] = company.tables.projects;
  // Repeated tries fail as well, so the form is still without its kinds of data until the faults
  // are cleared.
  company.faults.next({ kind: 'dead', match: 'GET /projects/meta', times: 9 });
  open(`/project/${project.id}/sub?key=migration`);
  await screen.findByText('Yenidən cəhd et');
  company.faults.clear();
  await pressButton('Yenidən cəhd et');
  await type('Ad', 'Müştərilər');
  await pressButton('Əlavə et');
  await waitFor(() => expect(project.migration.at(-1).name).toBe('Müştərilər'));
  expect(project.migration.at(-1).dataset).not.toBe('other');
});

test('a set-up item is added to its own list, and what does not exist is said so', async () => {
  const { tables } = await startAs('project-head');
  const [project] = tables.projects;
  // `setup` is a key of the screens only: its rows lie in the project's `checklist` and are told
  // apart by `kind`, which the form has to fill in.
  const view = open(`/project/${project.id}/sub?key=setup`);
  await type('Nə edilməlidir', ' Tərəzi ');
  await pressButton('Əlavə et');
  await waitFor(() => expect(project.checklist.at(-1).title).toBe('Tərəzi'));
  expect(project.checklist.at(-1)).toMatchObject({ kind: 'setup', area: 'modules', done: false, note: null });
  view.unmount();
  open(`/project/${project.id}/sub?key=setup&item=${uuid('gone')}`);
  expect(await screen.findByText('Tapılmadı')).toBeTruthy();
});

test('the files of a closed project can be shared, and no more are added', async () => {
  const { tables } = await startAs('project-head');
  const [project] = tables.projects;
  // The name contains folder steps. The shared path may use its last part only, so the pattern
  // below refuses a dot, a dash or a slash right before `/plan.pdf`.
  project.files[0].filename = '../../plan.pdf';
  project.status = 'closed';
  open(`/project/${project.id}/files`);
  await pressButton(/^Paylaş: .*plan\.pdf/);
  await waitFor(() => expect(phone.shared).toHaveLength(1));
  expect(phone.shared[0].uri).toMatch(/[^/.-]\/plan\.pdf$/);
  expect(screen.queryByText('Fayl əlavə et')).toBeNull();
});

test('the photo of an issue is sent once, however often the issue is tried, and the issue belongs to who reports it', async () => {
  const company = await startAs('consultant');
  const me = company.people.find(({ key }) => key === 'consultant')?.id;
  const [project] = company.tables.projects;
  const [files, issues] = [project.files.length, project.issues.length];
  phone.files['file:///fault.jpg.jpg'] = 'a picture';
  phone.picture = { uri: 'file:///fault.jpg', width: 800, height: 600 };
  open('/issue/new');
  await pressButton('Layihə');
  await press(new RegExp(project.doc_no));
  await type('Nə baş verib', ' Çek çıxmır ');
  await pressButton('Şəkil çək');
  await screen.findByText('Şəkli sil');
  // Only the issue's own request fails; the photo before it gets through. The second press must
  // reuse the uploaded photo, hence one more file and one more issue at the end.
  company.faults.next({ kind: 'dead', match: `POST /projects/${project.id}/issues` });
  await pressButton('Göndər');
  await screen.findByRole('alert');
  await pressButton('Göndər');
  await waitFor(() => expect(project.issues).toHaveLength(issues + 1));
  expect(project.files).toHaveLength(files + 1);
  // No description was typed, so the text consists of the line naming the photo alone. The new
  // file is expected first in the list, the new issue last.
  expect(project.issues.at(-1)).toMatchObject({
    ...{ title: 'Çek çıxmır', owner_id: me, priority: 'normal' },
    description: `Şəkil: ${project.files[0].filename}`,
  });
});

test('who has to do it moves data on and counts its rows', async () => {
  const { tables } = await startAs('consultant');
  const [project] = tables.projects;
  const item = project.migration[2];
  open(`/item/${item.id}?pid=${project.id}&kind=migration`);
  await press('Köçürülüb');
  // Whatever isn't a digit is dropped, so `1 2a0` is saved as the number 120.
  await type('Sətir sayı', '1 2a0');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(item).toMatchObject({ status: 'final_imported', rows_count: 120, note: null }));
});
