import { fmtBytes } from './cards';

test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [1048575, '1024.0 KB'],
  [1048576, '1.00 MB'],
])('%i bytes are %s', (bytes, text) => {
  expect(fmtBytes(bytes)).toBe(text);
});
