import { act, screen } from '@testing-library/react-native';
import { appOf, startAs } from 'demo/user';
import { refreshSession } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { ManagerTabs } from '@/workspaces/manager/managerTabs';
import { StaffSession } from './staffSession';

beforeAll(() => initI18n());

function Home() {
  return (
    <>
      <StaffSession />
      <ManagerTabs active="figures" />
    </>
  );
}

test('what waits for a manager still shows once his session has been renewed', async () => {
  await startAs('manager');
  appOf({ index: Home })('/');
  const counts = [/^Təsdiqlər, \d/, /^Sifariş, \d/];
  for (const count of counts) await screen.findByLabelText(count);
  await act(refreshSession);
  for (const count of counts) await screen.findByLabelText(count);
});
