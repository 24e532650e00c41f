import { addAdministration } from './admin';
import { addAnalysis } from './analysis';
import { addBilling } from './billing';
import { addComplaints } from './complaints';
import { addExpenses } from './expenses';
import { addOrders } from './orders';
import { addParties } from './party';
import { addVisits } from './visit-day';
import type { Company } from '../../tables';

/** The order matters, since later features use the rows of earlier ones. */
export const features: ((company: Company) => void)[] = [
  addParties,
  addVisits,
  addAdministration,
  addComplaints,
  addOrders,
  addAnalysis,
  addExpenses,
  addBilling,
];
