import { ManageStack } from '@/ui/header';

const TITLES = {
  index: 'archive.title',
  '[id]': 'archive.doc_title',
  import: 'mobile.arch3.import_title',
  report: 'mobile.arch3.report_screen',
  'supplier/[id]': 'mobile.arch3.supplier_title',
  'deposit/[id]': 'mobile.arch3.tl.deposit_title',
} as const;

export default function ArchiveLayout() {
  return <ManageStack titles={TITLES} />;
}
