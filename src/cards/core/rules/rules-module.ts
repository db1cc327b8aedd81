import { backEndArea } from '#core';

export const RulesModule = backEndArea('Rules');
export const RulesForRootOptions = RulesModule.options;
export const RulesServiceAddress = RulesModule.address;
