import { EmptyType } from './EmptyState';
import { orderDetailsRoutes } from './routes/orderDetails';
import { SplitStack } from './SplitStack';

/** The screens for the work on an order. They cover the rest of the app. */
export const OrderDetailsStack = () => <SplitStack routes={orderDetailsRoutes} empty={EmptyType.ACTION} />;
