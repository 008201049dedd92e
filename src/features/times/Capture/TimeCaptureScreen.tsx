/*
 * Looks up the booking named by the route and hands it to `TimeForm`, together with the store's
 * effects for writing and deleting. If no booking is found, the form starts for a tool when
 * `tabIndex` is 1.
 */
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute } from '~/schema';
import { selectTimeById } from '../models/timeConfirmations';
import { TimeForm } from './TimeForm';

/** The form for the times of the open order, of people and tools. */
export function TimeCaptureScreen() {
  const { timeId = '', tabIndex, hasTools, isLocked } = useRouteParams(ERoute.TIME_CONFIRMATION_FORM);
  const time = useSelector((state: RootState) => selectTimeById(state, timeId));
  const { addTimeConfirmation, deleteTimeConfirmation, setSelected } = store.dispatch.timeConfirmations;
  // The cleanup sets the selection back to '' when the screen closes and before another `timeId`
  // is set, so no old id stays selected.
  useEffect(() => {
    setSelected(timeId);
    return () => setSelected('');
  }, [timeId, setSelected]);
  return (
    <TimeForm
      key={timeId}
      start={{ time, orderId: time?.OrderId, isTool: time ? Boolean(time.ToolId) : tabIndex === 1 }}
      isLocked={isLocked}
      hasTools={hasTools}
      write={addTimeConfirmation}
      remove={deleteTimeConfirmation}
    />
  );
}
