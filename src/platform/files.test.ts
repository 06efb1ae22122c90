import { convertFormDataAsync } from 'expo/src/winter/fetch/convertFormData';
import { appendFile } from './files';

jest.mock('expo-file-system', () => ({
  File: function PhoneFile(uri: string) {
    return { bytes: async () => new TextEncoder().encode(`bytes of ${uri}`) };
  },
}));

test("a phone's file goes into a form as the app's own fetch sends it", async () => {
  // biome-ignore lint/suspicious/noReactNativeDeepImports: the phone's own form, which Jest replaces by Node's
  const PhoneForm = require('react-native/Libraries/Network/FormData').default;
  jest.requireActual('expo/src/winter/FormData').installFormDataPatch(PhoneForm);
  const form = new PhoneForm();
  await appendFile(form, 'file', { uri: 'file:///cache/a.jpg', name: 'photo-1.jpg', type: 'image/jpeg' });
  const { body } = await convertFormDataAsync(form);
  const sent = new TextDecoder().decode(body);
  expect(sent).toContain('name="file"; filename="photo-1.jpg"\r\ncontent-type: image/jpeg\r\n\r\n');
  expect(sent).toContain('bytes of file:///cache/a.jpg');
});
