import type { ReactNode } from 'react';
import { codeText } from '@/i18n/codeText';
import { joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Pill } from '@/ui/rows';
import type { Press } from '@/ui/tap';
import { toneOf } from '@/ui/theme';
import { carTitle, vinTail } from '../cars';
import { STAGE_TONE, type Stage } from '../stages';
import type { AvtoCar } from '../vehicles';

export const StagePill = ({ stage }: { stage: Stage }) => (
  <Pill label={codeText('avto.st_', stage)} tone={toneOf(STAGE_TONE, stage)} />
);

type Props = {
  car: Pick<AvtoCar, 'make' | 'model' | 'year' | 'vin_tail'> & Partial<AvtoCar>;
  /** What stands beside the end of its VIN. */
  sub?: readonly (string | null | undefined)[];
  /** Shows the stage. */
  stage?: boolean;
  /** Says that it is a VIN whose end shows. */
  vin?: boolean;
  lead?: ReactNode;
  right?: ReactNode;
  value?: string;
  first?: boolean;
  onPress?: Press;
  children?: ReactNode;
};

/** A car as a row on a card. */
export const CarLine = ({ car, sub = [], stage, vin, children, ...row }: Props) => (
  <InnerRow
    title={carTitle(car)}
    sub={joined(vinTail(car) && (vin ? `VIN ${vinTail(car)}` : vinTail(car)), ...sub)}
    {...row}
  >
    {stage && car.stage && <StagePill stage={car.stage} />}
    {children}
  </InnerRow>
);
