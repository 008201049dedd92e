/*
 * Gathers the English texts from their JSON files into one object, which also sets the keys and
 * placeholders that the other languages are tested against. Files in the first group become
 * namespaces under their own names. Those in the second are merged into the single namespace
 * `screens`, so a screen name that occurs in two files would keep only the later content. The
 * order counts too, since `catalogue.test.ts` compares the paths of the languages in sequence.
 */
import { putTogether } from '../putTogether';
import appError from './appError.json';
import cards from './cards.json';
import comment from './comment.json';
import commons from './commons.json';
import components from './components.json';
import errors from './errors.json';
import followUpTask from './followUpTask.json';
import notifications from './notifications.json';
import productType from './productType.json';
import assets from './screens/assets.json';
import documents from './screens/documents.json';
import orders from './screens/orders.json';
import products from './screens/products.json';
import readings from './screens/readings.json';
import shell from './screens/shell.json';
import signature from './screens/signature.json';
import smartForms from './screens/smartForms.json';
import teamBacklog from './screens/teamBacklog.json';
import tickets from './screens/tickets.json';
import times from './screens/times.json';
import serviceReport from './serviceReport.json';
import status from './status.json';
import validation from './validation.json';

export const EN = putTogether(
  {
    appError,
    cards,
    comment,
    commons,
    components,
    errors,
    followUpTask,
    notifications,
    productType,
    serviceReport,
    status,
    validation,
  },
  {
    ...assets,
    ...documents,
    ...orders,
    ...products,
    ...readings,
    ...shell,
    ...signature,
    ...smartForms,
    ...teamBacklog,
    ...tickets,
    ...times,
  },
);
