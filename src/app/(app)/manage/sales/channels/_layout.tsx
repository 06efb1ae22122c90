import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'nav.sales_channels',
  new: 'sales_channels.add',
  '[id]': 'mobile.sales2.channels.edit_title',
} as const;

export default function ChannelsLayout() {
  return <ManageStack titles={TITLES} />;
}
