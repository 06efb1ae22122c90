import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'mobile.kredit4.tile_title',
  'partners/index': 'mobile.kredit4.partners.title',
  'partners/new': 'mobile.kredit4.partners.new',
  'partners/[id]': 'mobile.kredit4.partners.edit',
  'day-report': 'mobile.kredit4.day.title_short',
  list: 'mobile.kredit4.list.title',
  'internal/[id]/index': 'mobile.kredit4.int.doc',
  'internal/[id]/contract': 'mobile.kredit4.ct.screen',
  'settlements/index': 'mobile.kredit4.st.title',
  'settlements/new': 'mobile.kredit4.st.new',
  'settlements/[id]': 'mobile.kredit4.st.one',
  settings: 'mobile.kredit4.set.title',
} as const;

export default function CreditLayout() {
  return <ManageStack titles={TITLES} />;
}
