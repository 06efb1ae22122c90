import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { initI18n, setLanguage } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import { LangSwitcher } from './langSwitcher';

beforeEach(newPhone);
beforeEach(initI18n);

function Page() {
  const { t } = useTranslation();
  return (
    <>
      <Text>{t('nav.vendors')}</Text>
      <LangSwitcher />
    </>
  );
}

test('a press changes the texts on the open screen', async () => {
  render(<Page />);
  fireEvent.press(screen.getByText('EN'));
  expect(await screen.findByText('Vendors')).toBeTruthy();
  expect(screen.getByRole('radio', { checked: true })).toHaveTextContent('EN');
});

test('the mark stays where it is when the choice cannot be kept', async () => {
  render(<Page />);
  phone.storeFails = true;
  fireEvent.press(screen.getByText('RU'));
  await act(() => setLanguage('en').catch(() => {})); // waits for the press before it, and fails as well
  expect(screen.getByText('Təchizatçılar')).toBeTruthy();
  expect(screen.getByRole('radio', { checked: true })).toHaveTextContent('AZ');
});
