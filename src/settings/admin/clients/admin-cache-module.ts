import { backEndArea } from '#core';

export const AdminCacheModule = backEndArea('AdminCache');
export const AdminCacheServiceAddress = AdminCacheModule.address;
