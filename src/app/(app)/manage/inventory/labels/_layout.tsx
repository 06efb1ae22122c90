import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.inv2.lbl.title',
  '[id]': 'mobile.inv2.lbl.edit_title',
} as const;

export default function LabelsLayout() {
  return <ManageStack titles={TITLES} />;
}
