import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { renderRouter } from 'expo-router/testing-library';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { AttachmentsCard, storableName } from './attachments';

beforeAll(() => initI18n());

test.each([
  ['Akt 12/5: son.jpg', 'Akt 12_5_ son.jpg'],
  ['<?>', '_'],
  ['', 'file'],
])('the file "%s" is stored as "%s"', (name, stored) => expect(storableName(name)).toBe(stored));

describe('the files of an order', () => {
  let company: ReturnType<typeof startCompany>;
  let order: ReturnType<typeof startCompany>['tables'][string][number];
  const changed = jest.fn();
  const show = (editable: boolean) =>
    renderRouter({
      index: () => (
        <AttachmentsCard orderId={order.id} attachments={order.attachments} editable={editable} onChange={changed} />
      ),
    });
  const answer = async (text: string) => {
    await waitFor(() => expect(phone.alerts).toHaveLength(1));
    await act(async () =>
      phone.alerts
        .pop()
        ?.buttons?.find((button) => button.text === text)
        ?.onPress?.(),
    );
  };

  beforeEach(async () => {
    newPhone();
    company = startCompany();
    await signInAs(company, 'owner');
    order = company.tables.salesOrders.find((row) => row.attachments?.length && row.status === 'confirmed')!;
    changed.mockClear();
  });

  test('a photo whose answer is lost is added once, and a refused one says why', async () => {
    phone.picture = { uri: 'file://a', width: 800, height: 600 };
    phone.files['file://a.jpg'] = 'picture';
    show(true);
    company.faults.next({ kind: 'drop', match: 'POST /sales-orders' });
    fireEvent.press(screen.getByText('Şəkil əlavə et'));
    await answer('Kamera');
    await waitFor(() => expect(changed).toHaveBeenCalledTimes(1));
    expect(order.attachments).toHaveLength(2);

    company.faults.next({ kind: 'status', status: 413, code: 'attachment_too_large', match: 'POST /sales-orders' });
    fireEvent.press(screen.getByText('Şəkil əlavə et'));
    await answer('Qalereya');
    await screen.findByText('Fayl çox böyükdür.');
    expect(changed).toHaveBeenCalledTimes(2); // the order may have moved on
    expect(order.attachments).toHaveLength(2);
  });

  test('a photo that is taken after one without an answer is added, too', async () => {
    const snap = async (uri: string) => {
      phone.picture = { uri, width: 800, height: 600 };
      phone.files[`${uri}.jpg`] = 'picture';
      fireEvent.press(screen.getByText('Şəkil əlavə et'));
      await answer('Kamera');
    };
    show(true);
    losesAnswer(company, '/attachments', 'GET /sales-orders', 'POST /sales-orders');
    await snap('file://a');
    await screen.findByText(/^Cavab gəlmədi/);
    company.faults.clear();
    await snap('file://b');
    await waitFor(() => expect(order.attachments).toHaveLength(3));
    await waitFor(() => expect(screen.queryByText(/^(Cavab gəlmədi|Əvvəl göndərdiyiniz)/)).toBeNull());
  });

  test('a file is deleted once the user agrees; who may not change the order can only open it', async () => {
    const view = show(true);
    const [{ filename }] = order.attachments;
    fireEvent.press(screen.getByLabelText(`Sil: ${filename}`));
    await answer('Sil');
    await waitFor(() => expect(changed).toHaveBeenCalled());
    expect(order.attachments).toEqual([]);
    view.unmount();

    show(false);
    expect(screen.queryByText('Şəkil əlavə et')).toBeNull();
  });
});
