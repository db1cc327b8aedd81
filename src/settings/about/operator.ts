import { AppConstants, Environment } from '#core';

/** Who runs this service, by the build's settings. A missing detail says so. */
export const OPERATOR = {
  name: AppConstants.OPERATOR_NAME || '(no operator is named)',
  addressLines: (AppConstants.LEGAL_ADDRESS || '(no postal address is set)').split(';'),
  email: Environment.SUPPORT_EMAIL || '(no e-mail address is set)',
};
