/*
 * Reads one past order by the id in the route and shows it as a column of cards. The answer passes
 * through toHistoryDetails, whose result goes to Details as its props. Loading, failure and data
 * are shown independently of each other, while the footer with the way back is there in every
 * state.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ActionFooter } from '~/components/ActionFooter';
import { LoadFailure } from '~/components/LoadFailure';
import { Spinner } from '~/components/Spinner';
import { Integration } from '~/core/integration';
import { useAsyncEffect } from '~/hooks/useAsyncEffect';
import { getLanguage } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, IntegrationName } from '~/schema';
import { type HistoryDetails, toHistoryDetails } from '../answers';
import { HistoryOrderCard } from '../HistoryOrderCard';
import { HistoryCommentsCard, HistoryDocumentsCard, HistoryProductsCard, HistoryTimesCard } from './cards';

/** An order of the past, as the cloud keeps it. Nothing of it can be changed. */
export function OrderHistoryScreen() {
  const { goBack } = useNavigation();
  const { id } = useRouteParams(ERoute.HISTORY);
  // Counts the presses on the failure notice. It is listed beside `id` below, so a higher number
  // starts another read of the same order.
  const [tries, setTries] = useState(0);
  // toHistoryDetails throws for an answer that describes an error, such as one with a status and a
  // message, so that also ends in `error`.
  const read = async () => {
    const asked = { orderId: id, language: getLanguage() };
    return toHistoryDetails(await Integration.call(IntegrationName.READ_ORDER_HISTORIES_DETAILED, asked));
  };
  const { loading, data, error } = useAsyncEffect(read, undefined, [id, tries]);
  return (
    <View style={styles.screen}>
      {loading && <Spinner size="large" style={styles.screen} />}
      {!!error && <LoadFailure onPress={() => setTries(tries + 1)} />}
      {data && <Details {...data} />}
      <ActionFooter onCancel={goBack} />
    </View>
  );
}

function Details(details: HistoryDetails) {
  // Lists missing from the answer become empty, and a card without content is left out instead of
  // showing a bare title.
  const { comments = [], workOrderAttachments = [], productConfirmationsWithText = [] } = details;
  const { timeConfirmations: times = [] } = details;
  // The summary card needs an OrderId, yet the other cards appear without it.
  return (
    <ScrollView contentContainerStyle={styles.cards}>
      {!!details.workOrder?.OrderId && <HistoryOrderCard {...details} />}
      {comments.length > 0 && <HistoryCommentsCard data={comments} />}
      {workOrderAttachments.length > 0 && <HistoryDocumentsCard data={workOrderAttachments} />}
      {productConfirmationsWithText.length > 0 && <HistoryProductsCard data={productConfirmationsWithText} />}
      {times.length > 0 && <HistoryTimesCard data={times} />}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  cards: { gap: 8, padding: 8 },
});
