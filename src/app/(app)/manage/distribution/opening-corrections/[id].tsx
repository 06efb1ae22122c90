import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { PageState } from '@/ui/pageState';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { CorrectionForm } from '@/workspaces/distribution/correction/form';
import { fetchCorrection } from '@/workspaces/distribution/corrections';
import { dadErr } from '@/workspaces/distribution/errors';

export default function OpeningCorrectionScreen() {
  const { t } = useTranslation();
  const { id, customer } = useParams<{ id: string; customer?: string }>();
  const may = useAuthStore((session) => hasPerm(session.claims, 'consignment.opening.correct'));
  if (id && id !== 'new') return <Stored key={id} id={id} />;
  return may ? <CorrectionForm doc={null} customer={customer} /> : <PageState error={t('mobile.dist4.no_perm')} />;
}

function Stored({ id }: { id: string }) {
  const { data, error, reload, setData } = useFresh(() => fetchCorrection(id), { question: id, errorText: dadErr });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  return (
    <CorrectionForm
      doc={data}
      onChange={(doc) => {
        setData(doc);
        if (!doc) reload();
      }}
    />
  );
}
