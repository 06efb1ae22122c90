import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fmtDateTime } from './format';
import { Notice } from './notice';

const PATIENCE = 1000;

/** Says of when the phone's copy is, once the server has kept the user waiting. */
export function KeptNote({ at }: { at: string }) {
  const { t } = useTranslation();
  const [late, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE);
    return () => clearTimeout(timer);
  }, []);
  if (!late) return null;
  return <Notice tone="grey" icon="cloud-off-outline" text={t('mobile.field.as_of', { at: fmtDateTime(at) })} />;
}
