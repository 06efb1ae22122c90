import { Redirect } from 'expo-router';

export default function RestaurantIndex() {
  return <Redirect href="/restaurant/dashboard" />;
}
