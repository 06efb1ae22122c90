import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.oc.notif_title',
  settings: 'mobile.oc.n_settings',
} as const;

export default function NotificationsLayout() {
  return <ManageStack titles={TITLES} />;
}
