import { screen, waitFor } from '@testing-library/react-native';
import { appOf, press, pressButton, startAs, told, type } from 'demo/user';
import ProjectsLayout from '@/app/(app)/projects/_layout';
import TimeApproval from '@/app/(app)/projects/approval';
import TimeApprovals from '@/app/(app)/projects/approvals';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

const open = appOf(
  { 'projects/_layout': ProjectsLayout, 'projects/approvals': TimeApprovals, 'projects/approval': TimeApproval },
  '/projects',
);

test('a week is returned with a reason only, and nobody decides it as it no longer is', async () => {
  const { tables, faults } = await startAs('owner');
  const row = tables.projectTimes.find(
    ({ status, note }) => status === 'submitted' && note === 'Şəbəkənin yoxlanması',
  )!;
  open('/approvals');
  await press('Kənan Həsənli');
  await pressButton('Geri qaytar');
  expect(await screen.findByText('Səbəbi yazın')).toBeTruthy();
  await type('Səbəb', ' Şənbə yoxdur ');
  expect(screen.queryByText('Səbəbi yazın')).toBeNull();
  row.hours[5] = 3; // by him, on another phone
  await pressButton('Geri qaytar');
  expect(await screen.findByText(/dəyişib/)).toBeTruthy();
  expect(row.status).toBe('submitted');
  await waitFor(() => expect(screen.getByRole('button', { name: 'Geri qaytar' })).toBeEnabled());
  faults.next({ kind: 'drop', match: '/projects/time/decide' });
  await pressButton('Geri qaytar');

  await told('Həftəyə qərar verilib'); // by whom, nobody can tell
  await waitFor(() => expect(row).toMatchObject({ status: 'returned', return_reason: 'Şənbə yoxdur' }));
  expect(await screen.findByText('Fidan Axundova')).toBeTruthy();
});
