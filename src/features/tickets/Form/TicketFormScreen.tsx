import { useEffect, useState } from 'react';
import { CardSkeleton } from '~/components/Skeleton';
import { logFailure } from '~/core/log';
import { report } from '~/core/report';
import type { ParamsOf } from '~/routing/RouteParams';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { type PreparedForm, prepareForm } from './prepareForm';
import { TicketForm } from './TicketForm';

/** A request: a new one, one that is stored, or one that is stored later with the answer from which it is raised. */
export function TicketFormScreen() {
  const params = useRouteParams(ERoute.TICKET);
  return <OpenTicket key={`${params.isTicketStaged} ${params.id}`} params={params} />;
}

/** Fills the form once. It keeps its input while one of its lists hides it. */
function OpenTicket({ params }: { params: ParamsOf<'TICKET'> }) {
  const { goBack, isFocused } = useNavigation();
  const [opening] = useState(params);
  const [prepared, setPrepared] = useState<PreparedForm>();
  useEffect(() => {
    let isOpen = true;
    prepareForm(opening)
      .catch(failure => {
        logFailure('Cannot open a ticket: ', failure);
        report('error', 'screens:Error.description');
      })
      .then(found => {
        if (!isOpen) return;
        if (found) setPrepared(found);
        // There is no such ticket, or it can't be read. The user has been told.
        else if (isFocused()) goBack();
      });
    return () => {
      isOpen = false;
    };
  }, [opening, goBack, isFocused]);
  return prepared ? <TicketForm params={params} prepared={prepared} /> : <CardSkeleton />;
}
