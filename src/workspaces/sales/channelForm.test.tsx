import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { renderRouter } from 'expo-router/testing-library';
import { initI18n } from '@/i18n/i18n';
import { newPhone } from '@/platform/twins/phone';
import { ChannelForm, readCommission } from './channelForm';

beforeAll(() => initI18n());

test.each([
  ['12,5', 12.5],
  ['12.5', 12.5],
  ['', 0],
  ['100', 100],
  ['100,01', null],
  ['-1', null],
  ['1,2,3', null],
])('the commission "%s" reads as %s', (text, pct) => expect(readCommission(text)).toBe(pct));

test('a channel that did not load cannot be saved over; once it is there, only what was changed changes', async () => {
  newPhone();
  const company = startCompany();
  await signInAs(company, 'owner');
  const channel = company.tables.salesChannels.find((one) => !one.active)!;
  company.faults.next({ kind: 'dead', match: 'GET /sales-channels' });
  renderRouter({ index: () => <ChannelForm id={channel.id} /> });
  const retry = await screen.findByText('Yenidən cəhd et');
  expect(screen.queryByText('Yadda saxla')).toBeNull();
  await act(async () => void fireEvent.press(retry));
  fireEvent.changeText(await screen.findByDisplayValue(String(channel.commission_pct)), '8,25');
  await act(async () => void fireEvent.press(screen.getByText('Yadda saxla')));
  await waitFor(() => expect(channel).toMatchObject({ commission_pct: '8.25', active: false }));
});
