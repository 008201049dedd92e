/*
 * Derives the codes that a ticket form offers from the type and asset it holds now: these select a
 * profile, and the profile selects the codes. The effects request what is still to be loaded, the
 * asset, its location and the profile's catalogs.
 */
import { useEffect } from 'react';
import { useWatch } from 'react-hook-form';
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import {
  getCatalogIds,
  selectTicketCodes,
  selectTicketProfile,
  type TicketCodes,
} from '~/models/tickets/ticketCodes';
import type { TicketForm } from '~/models/tickets/ticketFields';
import type { CreationType } from '~/models/tickets/ticketSettings';

/** The codes that the ticket in this form can use. They depend on its type and on its asset. */
export function useTicketCodes(control: TicketForm['control'], creationType?: CreationType): TicketCodes {
  const [type, asset] = useWatch({ control, name: ['TicketType', 'Details.Asset'] });
  const { assetId, locationId } = asset;
  const profile = useSelector((state: RootState) => selectTicketProfile(state, type, asset, creationType));
  // An empty id and a record already in the store are skipped. The effect goes by the two ids, so
  // a new asset object with the same ids requests nothing.
  useEffect(() => {
    for (const id of [assetId, locationId])
      if (id && !store.getState().assets.byId[id]) store.dispatch.assets.getAssetById(id);
  }, [assetId, locationId]);
  // The void drops the promise, because an effect may return only a cleanup function.
  useEffect(() => void store.dispatch.catalog.getCatalogs(getCatalogIds(profile)), [profile]);
  return useSelector((state: RootState) => selectTicketCodes(state, profile));
}
