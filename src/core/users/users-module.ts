/*
 * Makes the main and the legacy back-end area for users, whose addresses the REST clients are
 * built with.
 */
import { backEndArea } from '../api';

export const UsersModule = backEndArea('Users');
export const UsersForRootOptions = UsersModule.options;
export const UsersServiceAddress = UsersModule.address;

export const LegacyUsersModule = backEndArea('LegacyUsers', 'legacy');
export const LegacyUsersForRootOptions = LegacyUsersModule.options;
export const LegacyUsersServiceAddress = LegacyUsersModule.address;
