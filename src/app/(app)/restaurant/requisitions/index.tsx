import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask } from '@/ui/dialog';
import { AddButton } from '@/ui/listKit';
import { useRecord } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { ManagerControls, RequisitionCard, reqStatusText } from '@/workspaces/restaurant/requisition/card';
import {
  fetchRequisitions,
  type ReqStatus,
  type Requisition,
  requisitionToPo,
  setRequisitionStatus,
} from '@/workspaces/restaurant/requisitions';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const BUY = 'buy ';
const MOVE = 'move ';

/** What a restaurant asks the company to buy, and what has become of it. */
export default function Requisitions() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const { rid } = place;
  const record = useRecord(place.of(fetchRequisitions, []), {
    question: place.question(),
    errorText: restErr,
    // The one that the action is about, as it was seen.
    terms: (all, action) => {
      const of = all.find(({ id }) => action === BUY + id || action === MOVE + id);
      const goods = of?.lines.map(({ product_id, qty, uom }) => [product_id, qty, uom]);
      return of ? [of.status, of.needed_by, of.note, goods] : null;
    },
  });
  const { busy, refuse } = record;
  const claims = useAuthStore((session) => session.claims);
  const [adds, manages] = ['restaurant.pos', 'restaurant.settings.manage'].map((perm) => hasPerm(claims, perm));
  const [suppliers, setSuppliers] = useState<Partial<Record<string, string>>>({}); // chosen, by requisition
  const [notice, setNotice] = useState<string | null>(null);

  const move = async ({ id, doc_no }: Requisition, status: ReqStatus) => {
    const agreed = await ask({
      title: t('mobile.rest2.req.move_title'),
      message: t('mobile.rest2.req.move_confirm', { doc: doc_no ?? '', status: reqStatusText(status) }),
      yes: t('mobile.rest2.req.move'),
    });
    if (!agreed || !rid) return;
    setNotice(null);
    await record.act(MOVE + id, () => setRequisitionStatus(rid, id, status));
  };
  const buy = (req: Requisition) => {
    setNotice(null);
    const supplier = suppliers[req.id];
    if (!supplier) return refuse(t('mobile.rest2.req.pick_supplier'));
    return record.act(
      BUY + req.id,
      () => requisitionToPo(req, supplier),
      (po) => setNotice(t('mobile.rest2.req.po_created', { po })),
    );
  };
  return (
    <RestaurantPage
      record={record}
      notice={notice}
      onNoticeRead={() => setNotice(null)}
      head={adds && <AddButton label={t('mobile.rest2.req.new')} to="/restaurant/requisitions/new" />}
      empty={t('mobile.rest2.req.empty')}
    >
      {(all) =>
        all.map((req) => (
          <RequisitionCard key={req.id} req={req}>
            {manages && (
              <ManagerControls
                req={req}
                supplier={suppliers[req.id] ?? null}
                onSupplier={(id) => setSuppliers((chosen) => ({ ...chosen, [req.id]: id }))}
                onMove={(status) => move(req, status)}
                onBuy={() => buy(req)}
                buying={busy === BUY + req.id}
                disabled={busy !== null}
              />
            )}
          </RequisitionCard>
        ))
      }
    </RestaurantPage>
  );
}
