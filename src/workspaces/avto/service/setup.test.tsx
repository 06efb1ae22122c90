import { screen, waitFor } from '@testing-library/react-native';
import { typeId } from 'demo/avto/workshopLists';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import Bay from '@/app/(app)/avto/service/bay';
import JobType from '@/app/(app)/avto/service/job-type';
import ServiceSetup from '@/app/(app)/avto/service/setup';
import { initI18n } from '@/i18n/i18n';
import { newPhone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

const open = appOf(
  { 'avto/service/setup': ServiceSetup, 'avto/service/bay': Bay, 'avto/service/job-type': JobType },
  '/avto/service',
);

test('a new bay comes last, behind those of a colleague and those switched off', async () => {
  const { tables } = await startAs('car-adviser');
  const there = tables.bays.length;
  open('/bay');
  await type('Ad', ' Lift 4 ');
  tables.bays.push({ ...tables.bays[0], id: 'new', name: 'Lift 9' });
  await press('Yuma');
  await pressButton('Yadda saxla');
  await waitFor(() => expect(tables.bays[0]).toMatchObject({ name: 'Lift 4', kind: 'wash', sort: there + 1 }));
  await screen.findByText('Onlayn yazılış');
  expect(screen.queryByText('Servis qaydaları')).toBeNull(); // for the head
});

test('norms are stored at once, and what was typed in the job type stays', async () => {
  const { tables } = await startAs('car-adviser');
  const belt: Row = tables.jobTypes.find(({ id }) => id === typeId('belt'))!;
  open(`/job-type?id=${belt.id}`);
  await type('İşin adı', 'Kəmər');
  await pressButton('Sil: Tufan bütün modellər');
  pressAlert('Sil');
  await waitFor(() => expect(belt.norms).toHaveLength(1));
  await type('Marka', 'Tufan');
  await type('Norma, saat', '6,5');
  await pressButton('Norma əlavə et');
  await waitFor(() => expect(belt.norms[1]).toMatchObject({ make: 'Tufan', model: null, norm_hours: '6.5' }));
  belt.rate = '55'; // a colleague
  await waitFor(() => expect(screen.getByLabelText('Marka').props.value).toBe(''));
  await pressButton('Yadda saxla');
  await screen.findByDisplayValue('55'); // it shows before it is agreed to
  await pressButton('Yadda saxla');
  await waitFor(() => expect(belt).toMatchObject({ name: 'Kəmər', rate: '55', norm_hours: '4.5' }));
});
