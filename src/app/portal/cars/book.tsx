import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ApiError, isRefusal } from '@/core/api';
import { IdError } from '@/core/paths';
import { usePortalStore } from '@/core/portal';
import { i18n } from '@/i18n/i18n';
import { ChipSet } from '@/ui/chipSet';
import { Field, FormSection } from '@/ui/form';
import { fmtDateTime, fmtTime, joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { PageState } from '@/ui/pageState';
import { dm } from '@/ui/periods';
import { ResultPage } from '@/ui/resultPage';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import { toggled } from '@/ui/toggled';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import {
  type BookPage,
  bookingToken,
  bookService,
  carWith,
  fetchBookPage,
  fetchBookSlots,
  fetchPortalCars,
  type PortalCarSummary,
} from '@/workspaces/portal/cars';
import { loadMe } from '@/workspaces/portal/session';
import { portalError } from '@/workspaces/portal/shared';

const isTaken = (e: unknown) => e instanceof ApiError && e.code === 'slot_taken';
const pageError = (e: unknown) =>
  e instanceof IdError || isRefusal(e) ? i18n.t('lifeA.booking_not_found') : portalError(e);
const bookingError = (e: unknown) => (isTaken(e) ? i18n.t('lifeA.slot_taken') : portalError(e));

/** Books a visit to the workshop through its public page. */
export default function PortalBook() {
  const { path = '', plate = '' } = useParams();
  const token = bookingToken(path);
  const page = useFresh(
    async () => {
      const own = fetchPortalCars().catch(() => null); // without them the plate goes as it is typed
      const answer = await fetchBookPage(token);
      if (!usePortalStore.getState().me) await loadMe(); // in his name it is booked
      return { ...answer, cars: (await own)?.cars ?? [] };
    },
    { question: token, focus: false, errorText: pageError },
  );
  if (!page.data) return <PageState error={page.error} onRetry={() => page.reload()} />;
  return <Booking key={`${path} ${plate}`} token={token} page={page.data} plate={plate} />;
}

type Props = { token: string; page: BookPage & { cars: readonly PortalCarSummary[] }; plate: string };

function Booking({ token, page, plate: own }: Props) {
  const { t } = useTranslation();
  const close = useClose('/portal/cars');
  const me = usePortalStore((s) => s.me);
  const [services, setServices] = useState<readonly string[]>([]);
  const [day, setDay] = useState(page.days[0]);
  const [start, setStart] = useState<string | null>(null);
  const [plate, setPlate] = useState(own);
  const [note, setNote] = useState('');
  const [booked, setBooked] = useState<string | null>(null);
  const slots = useFresh(day ? () => fetchBookSlots(token, day, services) : null, {
    question: `${day} ${services}`,
    errorText: portalError,
  });
  const visit = useRecord(null, { errorText: bookingError });
  const tick = (id: string) => {
    setServices(toggled(services, id));
    setStart(null);
  };
  const save = async () => {
    if (!me || !start) return;
    const body = {
      name: me.name || me.phone,
      phone: me.phone,
      plate: carWith(plate, page.cars)?.plate ?? (plate.trim() || null),
      job_type_ids: [...services],
      note: note.trim() || null,
      starts_at: start,
    };
    const names = page.services.filter(({ id }) => services.includes(id)).map(({ name }) => name);
    const book = () =>
      bookService({ token, services: names, body }).catch((e) => {
        if (isTaken(e)) slots.reload();
        throw e;
      });
    await visit.act('book', book, (answer) => setBooked(answer.starts_at));
  };
  if (booked) {
    return (
      <ResultPage
        icon="check-circle-outline"
        tone="green"
        title={t('lifeA.booked', { when: fmtDateTime(booked) })}
        closeLabel={`${t('portal.my_cars')} →`}
        onClose={close}
      />
    );
  }
  const free = day ? slots.data?.slots : [];
  return (
    <FormScreen record={visit} saveLabel={t('lifeA.book_btn')} onSave={save} disabled={!start || !me}>
      {!!page.shop_name && <Text style={kit.heading}>{page.shop_name}</Text>}
      <FormSection icon="wrench-outline" title={t('lifeA.service')}>
        {page.services.map(({ id, name, price_from }, i) => (
          <Tap key={id} role="checkbox" on={services.includes(id)} onPress={() => tick(id)}>
            <InnerRow
              first={i === 0}
              title={name}
              lines={3}
              value={`${t('lifeA.estimate')} ${money(price_from)}`}
              lead={<TickBox on={services.includes(id)} />}
            />
          </Tap>
        ))}
      </FormSection>
      <FormSection icon="calendar-clock" title={t('svcA.when')}>
        <ChipSet
          scroll
          options={page.days}
          value={day}
          onChange={(next) => {
            setDay(next);
            setStart(null);
          }}
          labelOf={(one) => dm(one)}
        />
        {!free && <PageState inline error={slots.error} onRetry={() => slots.reload()} />}
        {free?.length === 0 && <Text style={kit.muted}>{t('lifeA.no_slots')}</Text>}
        {!!free?.length && (
          <ChipSet options={free} value={start ?? undefined} onChange={setStart} labelOf={(slot) => fmtTime(slot)} />
        )}
      </FormSection>
      <FormSection>
        <Field
          label={t('avto.plate')}
          value={plate}
          onChangeText={setPlate}
          autoCapitalize="characters"
          autoCorrect={false}
        />
        <Field label={t('avto.note')} value={note} onChangeText={setNote} />
        {me && <Text style={kit.muted}>{joined(me.name, me.phone)}</Text>}
      </FormSection>
    </FormScreen>
  );
}
