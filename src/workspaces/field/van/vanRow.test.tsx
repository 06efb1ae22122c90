import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { initI18n } from '@/i18n/i18n';
import { VanRow } from './vanRow';

beforeAll(() => initI18n());

test('a quantity below 1 is typed sign by sign, and one that ends as 0 takes the goods out', () => {
  const item = { product_id: 'cheese', name: 'Pendir', qty: '12.5', unit: 'kg', sale_price: '13.25' };
  function Row() {
    const [qty, setQty] = useState('');
    return <VanRow item={item} qty={qty} mayOverride={false} onQty={(_, text) => setQty(text)} onPrice={jest.fn()} />;
  }
  render(<Row />);
  fireEvent.press(screen.getByText('Əlavə et'));
  const field = () => screen.getByLabelText('Pendir');
  fireEvent(field(), 'focus');
  for (const text of ['', '0', '0,', '0,7']) fireEvent.changeText(field(), text);
  screen.getByText('9,28 ₼');
  fireEvent.changeText(field(), '0');
  fireEvent(field(), 'blur');
  screen.getByText('Əlavə et');
});
