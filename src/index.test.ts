import { phone } from '@/platform/twins/phone';

jest.mock('expo-router/entry', () => {}); // registers the screens without loading any

test('the app takes positions before any screen has loaded', async () => {
  require('./index');
  expect(Object.keys(phone.tasks)).toEqual(['tarquen-courier-location']);
});
