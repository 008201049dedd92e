import { OrderScreen } from './Order/OrderScreen';
import { AssetCard } from './OrderBody/AssetCard';
import { AssignmentHeader } from './OrderBody/AssignmentHeader';
import { CoWorkersCard } from './OrderBody/CoWorkersCard';
import { OrderDescriptionCard } from './OrderBody/OrderDescriptionCard';
import { TasksCard } from './OrderBody/TasksCard';
import { OrderDescriptionScreen } from './OrderDescription/OrderDescriptionScreen';
import { OrderDetailsScreen } from './OrderDetails/OrderDetailsScreen';
import { ReassignModal } from './Reassign/ReassignModal';
import { detailsCards } from './rules/places';
import { TaskScreen } from './Task/TaskScreen';

/** The screens of this feature, by their routes. */
export const orderScreens = {
  ORDER: OrderScreen,
  ORDER_DETAILS: OrderDetailsScreen,
  ORDER_DESCRIPTION: OrderDescriptionScreen,
  TASK: TaskScreen,
  REASSIGN_MODAL: ReassignModal,
};

detailsCards.register({ AssignmentHeader, CoWorkersCard, OrderDescriptionCard, AssetCard, TasksCard });
