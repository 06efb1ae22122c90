import { RecordPage } from '@/ui/recordPage';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { fetchDeal } from '@/workspaces/avto/deals';
import { avtoErr } from '@/workspaces/avto/errors';
import { Approval, DealHead, Prices, TradeInCard } from '@/workspaces/avto/sale/dealHead';
import { AddPaymentBox, DepositBox, Payments } from '@/workspaces/avto/sale/dealMoney';
import { CancelBox, DealEnd, Extras, Papers } from '@/workspaces/avto/sale/dealPapers';
import { takesDeposit, takesPayments, termsOf } from '@/workspaces/avto/sale/dealRules';
import { isOpenDeal } from '@/workspaces/avto/salesKit';

export default function DealCard() {
  const { id = '' } = useParams();
  return <Card key={id} id={id} />;
}

function Card({ id }: { id: string }) {
  const record = useRecord(() => fetchDeal(id), { errorText: avtoErr, terms: termsOf });
  useHeader({ title: record.data?.doc_no ?? '' });
  return (
    <RecordPage record={record}>
      {(deal) => (
        <>
          <DealHead deal={deal} />
          <Approval deal={deal} record={record} />
          <Prices deal={deal} />
          <TradeInCard deal={deal} />
          <Payments deal={deal} record={record} />
          {takesDeposit(deal) && <DepositBox deal={deal} record={record} />}
          {takesPayments(deal) && <AddPaymentBox deal={deal} record={record} />}
          <Extras deal={deal} record={record} />
          <Papers deal={deal} record={record} />
          <DealEnd deal={deal} record={record} />
          {isOpenDeal(deal.status) && <CancelBox deal={deal} record={record} />}
        </>
      )}
    </RecordPage>
  );
}
