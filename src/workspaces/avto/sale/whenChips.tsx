import { useTranslation } from 'react-i18next';
import { NEXT_WHEN, type NextWhen } from '../salesKit';
import { Choice } from './choice';

type Props = { label?: string; value: NextWhen | null; onChange: (when: NextWhen | null) => void; clears?: boolean };

/** The quick times of a lead's next step. */
export function WhenChips(props: Props) {
  const { t } = useTranslation();
  const labelOf = (key: NextWhen) => {
    const { label, h } = NEXT_WHEN.find((one) => one.key === key) ?? NEXT_WHEN[0];
    return label === 'mobile.avto.in_days' ? t(label, { n: h }) : t(label, { h });
  };
  return <Choice {...props} options={NEXT_WHEN.map((one) => one.key)} labelOf={labelOf} />;
}
