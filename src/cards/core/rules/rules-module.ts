/*
 * Sets up the back-end area for rules and exports its address.
 */
import { backEndArea } from '#core';

export const RulesModule = backEndArea('Rules');
export const RulesServiceAddress = RulesModule.address;
