import { useState } from 'react';
import { store } from '~/core/store';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { TimeForm } from './TimeForm';

/** Books the running time before a status changes. Closing the form without saving cancels the status change. */
export function TimeCaptureModal() {
  const { resolve } = useRouteParams(ERoute.TIME_CAPTURE_MODAL);
  const { addTimeConfirmation, deleteTimeConfirmation } = store.dispatch.timeConfirmations;
  const [capture] = useState(() => {
    const { activityType = '', timestamp = Date.now(), endedAt = Date.now() } = store.getState().time;
    // After the clock was set back, the timer seems to begin later than now. Then there is nothing to book but what the
    // user enters.
    return {
      activityType,
      since: Math.min(timestamp, endedAt),
      until: endedAt,
      isUnknown: timestamp >= endedAt,
    };
  });
  return (
    <TimeForm
      start={{ capture, isTool: false }}
      write={async booking => {
        await addTimeConfirmation(booking);
        resolve?.();
      }}
      remove={deleteTimeConfirmation}
    />
  );
}
