import { backEndArea } from '#core';

export const AdminModule = backEndArea('Admin', 'legacy');
export const AdminServiceAddress = AdminModule.address;
