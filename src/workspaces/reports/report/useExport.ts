import { useTranslation } from 'react-i18next';
import { tell } from '@/ui/dialog';
import { anyError } from '@/ui/errors';
import { useAction } from '@/ui/useAction';

/** Hands over the files of a report, one at a time; `busy` names the one on its way. */
export function useExport() {
  const { t } = useTranslation();
  const { busy, run } = useAction();
  const share = (name: string, work: () => Promise<unknown>) =>
    run(name, () => work().catch((e) => tell(t('mobile.rep3.export_failed'), anyError(e))));
  return { busy, share };
}
