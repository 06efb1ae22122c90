import { Alert, AppState, type AppStateStatus } from 'react-native';

type Shown = { title: string; message?: string; press: (text: string) => void; dismiss: () => void };

/** Android's side: one alert at a time, the next one dismisses it, and a hidden app shows none. */
const android = { hidden: false, shown: null as Shown | null, resume: (_: AppStateStatus) => {} };
jest.spyOn(Alert, 'alert').mockImplementation((title, message, buttons, options) => {
  if (android.hidden) return;
  android.shown?.dismiss();
  android.shown = {
    title,
    message,
    press: (text) => {
      android.shown = null;
      buttons?.find((button) => button.text === text)?.onPress?.();
    },
    dismiss: () => options?.onDismiss?.(),
  };
});
jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
  android.resume = listener as typeof android.resume;
  return { remove: () => {} };
});
const { alert } = require('./alert') as typeof import('./alert');

test('alerts wait for each other, and each gets its answer', () => {
  const answers: string[] = [];
  alert('Password', 'shown once', [{ text: 'OK', onPress: () => answers.push('seen') }]);
  alert('Later?', undefined, [{ text: 'Yes', onPress: () => alert('Really?') }], { cancelable: true });
  expect(android.shown?.title).toBe('Password');
  android.shown?.press('OK');
  expect(answers).toEqual(['seen']);
  expect(android.shown?.title).toBe('Later?');
  android.shown?.press('Yes');
  expect(android.shown?.title).toBe('Really?');
  android.shown?.press('OK');
  expect(android.shown).toBeNull();
});

test('an alert that comes while the app is hidden shows when it is back, and blocks none after it', () => {
  android.hidden = true;
  alert('Sale refused');
  android.hidden = false;
  android.resume('active');
  expect(android.shown?.title).toBe('Sale refused');
  android.resume('active'); // the user was away once more, without an answer
  alert('Next');
  expect(android.shown?.title).toBe('Sale refused');
  android.shown?.press('OK');
  expect(android.shown?.title).toBe('Next');
  android.shown?.press('OK');
});

test('a question too long for a title is shown whole', () => {
  const question = 'Give 50 customers the “Restaurants and cafés” prices?';
  alert(question);
  expect(android.shown).toMatchObject({ title: '', message: question });
});
