import { EmptyType } from './EmptyState';
import { orderDetailsRoutes } from './routes/orderDetails';
import { SplitStack } from './SplitStack';

/** What opens over everything else once the work on an order has begun. */
export const OrderDetailsStack = () => <SplitStack routes={orderDetailsRoutes} empty={EmptyType.ACTION} />;
