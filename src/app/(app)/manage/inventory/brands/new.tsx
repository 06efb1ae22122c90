import { BrandScreen } from '@/workspaces/catalog/brandScreen';

export default function NewBrandScreen() {
  return <BrandScreen />;
}
