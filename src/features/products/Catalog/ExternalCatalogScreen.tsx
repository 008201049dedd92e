/*
 * Loads the provider from the settings, opens its page in a web view and waits for it to navigate
 * to the submit address. The cart is then read from the cloud under the assignment's id, the user
 * picks a storage location, and the items are booked against the products there and staged. Every
 * step is asynchronous and the user can leave in between, so `isOpen` guards what happens after a
 * wait. Failures of the search, the cart and the staging all end in `fail`.
 */
import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { Alert } from '~/components/overlays/Alert';
import { Modal } from '~/components/overlays/Modal';
import { RootLoadingIndicator } from '~/components/RootLoadingIndicator';
import { Integration } from '~/core/integration';
import { logFailure } from '~/core/log';
import { selectCurrentUser } from '~/core/models/app';
import { report } from '~/core/report';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { AddressError, isWebAddress, toWebAddress } from '~/core/webAddress';
import { WebView } from '~/device/WebView';
import { useConfig } from '~/hooks/config';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, type RecordOf } from '~/schema';
import { selectLines } from '../models/orderParts';
import { bookCart, type CartItem, readCart } from '../rules/cart';
import { getRowKey } from '../rules/rows';
import { StorageLocationPickerModal } from './StorageLocationPickerModal';

type Provider = NonNullable<RecordOf<'GlobalSettings'>['ExternalCatalogProvider']>;

const SETTINGS = 'GLOBAL_SETTING';

/** The page of a supplier. What the user buys there is staged for the open order. */
export function ExternalCatalogScreen() {
  const { t } = useTranslation('screens');
  const { goBack, navigate } = useNavigation();
  const isTablet = useIsTablet();
  const { selectConfig, setConfig } = useConfig();
  const { EmployeeId = '', StorageLocations = [] } = useSelector(selectCurrentUser);
  const assignmentId = useSelector((state: RootState) => state.workOrderSchedulingAssignment.selectedId);
  // Set only after the settings proved usable; until then the screen shows the loading indicator.
  const [provider, setProvider] = useState<Provider>();
  const [isBusy, setBusy] = useState(false);
  // A ref and not state, because callbacks that started in an earlier render must see the current
  // value.
  const isOpen = useRef(false);

  function fail(failure: unknown) {
    logFailure('Cannot use the external catalogue: ', failure);
    // The failure is logged in any case, but once the screen is closed, going back would leave
    // whichever screen is open now.
    if (!isOpen.current) return;
    if (failure instanceof AddressError) showFailure(failure);
    else report('error', 'commons:error');
    goBack();
  }

  async function findProvider() {
    // Both parts are needed: the address to open the page, the hook to recognise the end of the
    // purchase.
    const isComplete = (settings: RecordOf<'GlobalSettings'> | null) =>
      isWebAddress(settings?.ExternalCatalogProvider?.Url) && settings?.ExternalCatalogProvider?.HookUrl;
    // Settings that are already at hand save the request; they are read from the cloud only if
    // incomplete.
    let settings = selectConfig<RecordOf<'GlobalSettings'>>(SETTINGS);
    if (!isComplete(settings)) {
      settings = await Integration.call('read-global-setting-mobile', { id: SETTINGS });
      const { Url, HookUrl } = settings?.ExternalCatalogProvider ?? {};
      if (!Url || !HookUrl) throw new Error('The settings name no catalogue.');
      // Called for its error alone. It comes before `setConfig`, so settings with an unusable
      // address aren't kept.
      toWebAddress(Url);
      setConfig(SETTINGS, settings);
    }
    setProvider(settings?.ExternalCatalogProvider);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once when the screen opens
  useEffect(() => {
    isOpen.current = true;
    // Bought parts must be assigned to a location of the user, so without one the catalogue isn't
    // opened.
    if (StorageLocations.length) findProvider().catch(fail);
    else
      Alert.show({
        title: 'screens:ExternalCatalog.noUserLocation',
        icon: 'bell-badge-outline',
        onCancel: goBack,
      });
    return () => {
      isOpen.current = false;
    };
  }, []);

  async function follow(address: string) {
    // Called for each navigation of the page; only the submit address with the provider's hook
    // ends the purchase, and only once.
    if (isBusy || !address.includes(`/submit/${provider?.HookUrl}`)) return;
    // Also replaces the page with the loading indicator, so the cart can't be submitted again.
    setBusy(true);
    try {
      const cart = readCart(await Integration.call('read-external-catalog-cart', { key: assignmentId }));
      if (!isOpen.current) return;
      // The screen stays open behind the modal; `stage` or a cancel closes it later. An empty cart
      // goes straight back with a notice.
      if (cart.length) return askForLocation(cart);
      report('info', 'commons:noData');
      goBack();
    } catch (failure) {
      fail(failure);
    }
  }

  function askForLocation(cart: CartItem[]) {
    const storageLocations = StorageLocations.map(text => ({
      key: text,
      value: text,
      title: text.replace('~', ' - '),
    }));
    // Cancelling drops the cart and leaves the catalogue. A selection only hides the modal, since
    // `stage` still has work to do before the screen closes.
    const close = () => {
      Modal.hide();
      goBack();
    };
    Modal.show({
      title: t('ExternalCatalog.selectLocation'),
      onClose: goBack,
      children: (
        <StorageLocationPickerModal
          storageLocations={storageLocations}
          onClose={close}
          onSelect={location => {
            Modal.hide();
            stage(cart, location).catch(fail);
          }}
        />
      ),
    });
  }

  async function stage(cart: CartItem[], chosen: string) {
    const { products } = store.dispatch;
    // A location is written as organization and storage location: 'north~van' gives 'north' and
    // 'van'.
    const [organizationId, storageLocation = ''] = chosen.split('~');
    const location = { organizationId, storageLocation };
    // The products must be in the store before the booking, which looks them up there.
    await products.getProducts(cart.map(({ productId }) => ({ ...location, productId })));
    // Read after the wait, as an earlier state would lack the products just loaded.
    const state = store.getState();
    const booking = bookCart(cart, state.products.data, location, selectLines(state));
    const { entries, isIncomplete, batchRow } = booking;
    if (entries.length) await products.addStaged({ entries, text: 'notifications:product.added' });
    if (isIncomplete) report('error', 'notifications:product.externalCatalogNotAdded');
    // Only a tablet goes on to the batches of a booked part; otherwise the screen closes, whatever
    // was staged.
    if (!batchRow || !isTablet) return goBack();
    // The part opens beside the order's parts, in place of this page.
    navigate(ERoute.PRODUCTS_FORM);
    navigate(ERoute.PRODUCTS_BATCH_LIST, { rowKey: getRowKey(batchRow), move: ERoute.PRODUCTS_FORM });
  }

  if (isBusy || !provider) return <RootLoadingIndicator />;
  // URLSearchParams encodes the values, so special characters in an id can't break the address.
  const parameters = new URLSearchParams({
    USER: EmployeeId,
    IdSap: assignmentId,
    HOOK_URL: provider.HookUrl ?? '',
    woid: assignmentId,
    sourceApp: 'Vantorin',
  });
  return (
    <WebView
      address={`${provider.Url}?${parameters}`}
      label={t('ExternalCatalog.navHeader')}
      onNavigate={follow}
    />
  );
}
