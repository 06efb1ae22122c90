import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { PageState } from '@/ui/pageState';
import { useParams } from '@/ui/useParams';
import { CorrectionForm } from '@/workspaces/distribution/correction/form';

export default function OpeningCorrectionScreen() {
  const { t } = useTranslation();
  const { id, customer } = useParams<{ id: string; customer?: string }>();
  const may = useAuthStore((session) => hasPerm(session.claims, 'consignment.opening.correct'));
  if (id && id !== 'new') return <CorrectionForm key={id} id={id} />;
  return may ? <CorrectionForm customer={customer} /> : <PageState error={t('mobile.dist4.no_perm')} />;
}
