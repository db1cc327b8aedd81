/**
 * Gives the texts that tell a user why an email address or password was refused.
 */
export const EMAIL_INVALID_MESSAGE = 'Must use a valid email address.';
export const PASSWORD_TOO_SHORT_MESSAGE = 'Password must be at least 8 characters.';
export const PASSWORD_BLANK_MESSAGE = 'Password must contain non-space characters.';
export const PASSWORDS_DIFFER_MESSAGE = 'Passwords do not match.';
