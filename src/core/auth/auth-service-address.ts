/*
 * Gives sign-in an address of its own, which is the legacy back end by default.
 */
import { backEndArea } from '../api';

const area = backEndArea('Auth', 'legacy');

export const AuthForRootOptions = area.options;
export const AuthServiceAddress = area.address;
