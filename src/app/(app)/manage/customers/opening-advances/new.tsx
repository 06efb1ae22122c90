import { OpeningAdvanceForm } from '@/workspaces/customers/openingAdvance/form';

export default function NewOpeningAdvance() {
  return <OpeningAdvanceForm />;
}
