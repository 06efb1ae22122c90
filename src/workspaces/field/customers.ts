import { fetchCustomers } from '@/workspaces/customers/customers';

/** The agent's customers with their balances. The phone keeps them for the moments without a network. */
export const fetchMyCustomers = () => fetchCustomers();
