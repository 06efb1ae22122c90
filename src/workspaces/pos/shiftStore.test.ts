import { createCompany } from 'demo/company';
import { BASE, routeTo } from 'demo/testing';
import * as i18n from '@/i18n/i18n';
import { endApp, newPhone, setOnline } from '@/platform/twins/phone';

/** A start of the app: its modules begin with nothing in memory, but for the texts, which take long to load. */
function startApp() {
  jest.resetModules();
  jest.doMock('@/i18n/i18n', () => i18n);
  return {
    outbox: require('@/core/outbox') as typeof import('@/core/outbox'),
    server: (require('@/core/server') as typeof import('@/core/server')).useServerStore.getState(),
    session: (require('@/core/session') as typeof import('@/core/session')).useAuthStore.getState(),
    sync: (require('@/core/syncStore') as typeof import('@/core/syncStore')).useSyncStore.getState(),
    till: require('./shiftStore') as typeof import('./shiftStore'),
  };
}

const opening = { location_id: 'shop', opening_float: 1, opening_source: 'safe' } as const;
const closing = {
  closing_counted: 1,
  closing_keep: 1,
  closing_to_safe: 0,
  closing_to_bank: 0,
  closing_owner_withdrawal: 0,
  closing_other_out: 0,
};

test.each(['open', 'close'])(
  'an app ended offline in the middle of a shift_%s knows whether it is queued',
  async (what) => {
    const company = createCompany({ products: 3 });
    routeTo(company);
    const cashier = company.people.find((p) => p.key === 'cashier')!;
    const { access_token, refresh_token } = company.sessions.open(cashier);
    const outcomes = new Set();
    for (let instants = 0; instants < 60; instants++) {
      newPhone();
      setOnline(false);
      const { server, session, sync, till } = startApp();
      await server.setBaseUrl(BASE);
      await session.setSession(access_token, refresh_token);
      sync.patch({ online: false });
      await (what === 'close' ? till.doOpenShift(opening) : till.loadCurrentShift());
      if (what === 'close') till.doCloseShift(closing);
      else till.doOpenShift(opening);
      for (let i = 0; i < instants; i++) await null;
      endApp();

      const next = startApp();
      await Promise.all([next.server.restore(), next.session.restore()]);
      await next.till.loadCurrentShift();
      const queued = await next.outbox.isPending(`shift_${what}`);
      const isOpen = next.till.useShiftStore.getState().shift !== null;
      expect({ instants, isOpen }).toEqual({ instants, isOpen: queued === (what === 'open') });
      outcomes.add(queued);
    }
    expect(outcomes.size).toBe(2);
  },
  60_000,
);
