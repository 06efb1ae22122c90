import { act, screen } from '@testing-library/react-native';
import { type Href, router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { useParams } from './useParams';

test('of a parameter that is given twice the first counts', async () => {
  const Screen = () => <Text>{JSON.stringify(useParams())}</Text>;
  renderRouter({ index: () => null, '[id]': Screen });
  await act(async () => router.navigate('/7?from=a%26b&from=c' as Href));
  expect(JSON.parse(screen.getByText(/^{/).props.children)).toEqual({ id: '7', from: 'a&b' });
});
