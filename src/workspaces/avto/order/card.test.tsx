import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import ServiceJob from '@/app/(app)/avto/service/job';
import ServiceOrder from '@/app/(app)/avto/service/order/[id]';
import ServicePart from '@/app/(app)/avto/service/part';
import ServiceSign from '@/app/(app)/avto/service/sign';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: Company;
const order = (no: string): Row => company.tables.workOrders.find((one) => one.wo_no === `NR-${no}`)!;
beforeEach(async () => {
  newPhone();
  company = await startAs('car-adviser');
});

const open = appOf(
  {
    'avto/service/order/[id]': ServiceOrder,
    'avto/service/job': ServiceJob,
    'avto/service/part': ServicePart,
    'avto/service/sign': ServiceSign,
  },
  '/avto/service',
);
/** Calls that reached the company. */
function callsTo(path: string) {
  const calls: string[] = [];
  const { fetch } = company;
  company.fetch = (request) => {
    if (`${request.method} ${request.url}`.includes(path)) calls.push(request.method);
    return fetch(request);
  };
  return calls;
}

test('an estimate that has changed meanwhile shows, and is sent once the adviser has seen it', async () => {
  const mine = order('2409');
  open(`/order/${mine.id}`);
  await screen.findByText('NR-2409', { exact: false });
  const [job] = mine.jobs;
  job.norm_hours = '10.00'; // a colleague
  await pressButton('Smetanı müştəriyə göndər');
  await screen.findByText('400,00 ₼');
  expect(mine.approval_sent_at).toBeNull();
  await pressButton('Smetanı müştəriyə göndər');
  await screen.findByText(/^Smeta göndərilib:/);
  await pressButton('WhatsApp ilə göndər');
  expect(decodeURIComponent(phone.links[0])).toMatch(/^https:\/\/wa\.me\/994\d{9}\?text=Salam, .*\/estimate\/nr-2409$/);
});

test('the customer whose car is ready is not told a sum that a colleague has changed', async () => {
  const mine = order('2410');
  open(`/order/${mine.id}`);
  await screen.findByText('NR-2410', { exact: false });
  mine.jobs[0].norm_hours = '10.00'; // a colleague
  await pressButton('Hazır olduğunu yaz');
  await screen.findByText(/^Bu arada dəyişib/);
  expect(phone.links).toEqual([]);
  await pressButton('Hazır olduğunu yaz');
  await waitFor(() => expect(decodeURIComponent(phone.links[0])).toMatch(/500,00/));
});

test('a job is timed for its mechanic, a part issued, and the order cancelled after a question', async () => {
  const mine = order('2404');
  open(`/order/${mine.id}`);
  await pressButton('Fasilə');
  await waitFor(() => expect(mine.jobs[0].work_status).toBe('paused'));
  await pressButton('Ver');
  await waitFor(() => expect(mine.parts[1].issued_qty).toBe('2.000'));
  await press('Usta: Anar Quliyev', 0);
  await press('Tahir Səmədov');
  await waitFor(() => expect(mine.jobs[0].mechanic_id).toBe(mine.jobs[2].mechanic_id));
  await pressButton('Naryadı ləğv et');
  expect(mine.stage).toBe('in_work');
  pressAlert('Naryadı ləğv et');
  await waitFor(() => expect(mine.stage).toBe('cancelled'));
  await waitFor(() => expect(screen.queryAllByRole('button', { name: 'İş əlavə et' })).toEqual([]));
});

test('a photo of a damage that got stuck is uploaded once, also while the order doesn’t load, and a colleague keeps his', async () => {
  const mine = order('2410');
  mine.stage = 'in_work';
  const photos = callsTo('/photos');
  phone.picture = { uri: 'file:///scratch', width: 800, height: 600 };
  phone.files['file:///scratch.jpg'] = 'jpeg';
  const view = open(`/order/${mine.id}`);
  await screen.findByText('Cızıq');
  company.faults.next({ kind: 'dead', match: 'PUT /avto/service', times: 2 });
  await pressButton('Foto: Zədə 2');
  await screen.findByRole('button', { name: 'Yenidən göndər' });
  mine.reception.damages[0].photo_ids.push('of-a-colleague');
  company.faults.clear();
  view.unmount();
  company.faults.next({ kind: 'status', match: 'GET /avto/service/orders' });
  open(`/order/${mine.id}`);
  await screen.findByRole('button', { name: 'Yenidən cəhd et' });
  await pressButton('Yenidən göndər');
  await waitFor(() => expect(mine.reception.damages[1].photo_ids).toHaveLength(1));
  expect(mine.reception.damages[0].photo_ids).toContain('of-a-colleague');
  expect(photos).toEqual(['POST']);
});

test('a job of its own name is added, also when the answer is lost', async () => {
  const mine = order('2404');
  open(`/job?wo=${mine.id}`);
  await press('Tahir Səmədov');
  await press('Tahir Səmədov'); // let go again
  await press('Başqa iş');
  await type('İşin adı', ' Qapı kilidi ');
  await type('Norma, saat', '1,5');
  company.faults.next({ kind: 'drop', match: 'POST /avto/service' });
  await pressButton('İş əlavə et');
  const added = () => mine.jobs.filter((job: Row) => job.name === 'Qapı kilidi');
  await waitFor(() => expect(added()).toMatchObject([{ norm_hours: '1.50', mechanic_id: null, urgency: 'normal' }]));
  expect(await screen.findByText('Qapı kilidi')).toBeTruthy(); // on the card
});

test('a part is found, and no quantity but a proper one is added', async () => {
  const mine = order('2404');
  open(`/part?wo=${mine.id}`);
  await type('Hissənin adı və ya barkod', 'Hava filtri');
  await pressButton(/^Hava filtri/, 0);
  const add = () => screen.getByRole('button', { name: 'Əlavə et' });
  for (const qty of ['0', '', '1,2,3']) {
    await type('Miqdar', qty);
    expect(add().props.accessibilityState.disabled).toBe(true);
  }
  await type('Miqdar', '0,5');
  await pressButton('Əlavə et');
  await waitFor(() => expect(mine.parts[2]).toMatchObject({ qty: '0.500' }));
});

test('a mechanic asks the store for a part of his job', async () => {
  company = await startAs('mechanic');
  const mine = order('2404');
  open(`/part?wo=${mine.id}&job=${mine.jobs[0].id}&title=Əyləc`);
  await screen.findByText('İş: Əyləc');
  await type('Hissənin adı və ya barkod', 'Hava filtri');
  await pressButton(/^Hava filtri/, 0);
  await type('Qeyd', ' Təcili ');
  await pressButton('Hissə istə');
  await waitFor(() => expect(mine.parts[2]).toMatchObject({ qty: '1.000', note: 'Təcili' }));
});

test('the customer signs under his name', async () => {
  const mine = order('2408');
  open(`/sign?wo=${mine.id}&name=R`);
  const save = await screen.findByRole('button', { name: 'İmzanı saxla' });
  const pad = (await screen.findByTestId('drawing')).parent?.parent as never;
  const at = { nativeEvent: { locationX: 5, locationY: 5 } };
  fireEvent(pad, 'responderGrant', at);
  fireEvent(pad, 'responderRelease', at);
  expect(save.props.accessibilityState.disabled).toBe(true); // one letter is no name
  await type('Müştərinin adı', ' Rəna Əliyeva ');
  await pressButton('İmzanı saxla');
  await waitFor(() => expect(mine.reception.signed_name).toBe('Rəna Əliyeva'));
});
