import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { CameraScanner, ScanField, ScanInput } from './scan';

beforeAll(() => initI18n());
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const later = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const see = (code: string) => fireEvent(screen.getByTestId('camera'), 'submitEditing', { nativeEvent: { text: code } });

test('a code held before the camera counts once, and again after it was out of sight', () => {
  const read = jest.fn();
  render(<CameraScanner onScan={read} />);
  for (let i = 0; i < 50; i++) {
    see(' 4760001 ');
    later(200);
  }
  expect(read.mock.calls).toEqual([['4760001']]);
  later(1400);
  see('4760001');
  expect(read).toHaveBeenCalledTimes(2);
  see('  ');
  see('4760002');
  see('4760001');
  expect(read).toHaveBeenCalledTimes(4);
});

test('a code that is held there while a notice shows is not read again after it', () => {
  const read = jest.fn();
  const { rerender } = render(<CameraScanner onScan={read} />);
  see('4760009');
  rerender(<CameraScanner onScan={read} active={false} />);
  later(4000);
  rerender(<CameraScanner onScan={read} />);
  see('4760009');
  expect(read).toHaveBeenCalledTimes(1);
});

test('a scanner that types gives one code for its line end and the done action', () => {
  const read = jest.fn();
  render(<ScanInput onScan={read} />);
  const input = screen.getByPlaceholderText(/.+/);
  const done = (text: string) => fireEvent(input, 'submitEditing', { nativeEvent: { text } });
  fireEvent.changeText(input, '476');
  fireEvent.changeText(input, '4760001\r\n');
  done('4760001');
  expect(read.mock.calls).toEqual([['4760001']]);
  expect(input.props.value).toBe('');
  later(120);
  done('4760001');
  later(500);
  done('');
  fireEvent.changeText(input, '\t12 \n');
  expect(read.mock.calls).toEqual([['4760001'], ['4760001'], ['12']]);
});

test('the camera of a scan field closes after a code, with a beep', () => {
  const read = jest.fn();
  renderRouter({ index: () => <ScanField onScan={read} /> });
  fireEvent.press(screen.getByRole('tab', { name: 'Kamera' }));
  expect(screen.queryByTestId('camera')).toBeNull();
  fireEvent.press(screen.getByText('Barkodu skan et'));
  see('77');
  expect(read).toHaveBeenCalledWith('77');
  expect(phone.beeps).toBe(1);
  expect(screen.queryByTestId('camera')).toBeNull();
});
