const ATOM = '[^<>()[\\]\\\\.,;:\\s@"]+';
const LOCAL_PART = `${ATOM}(?:\\.${ATOM})*|".+"`;
const DOMAIN = '\\[\\d{1,3}(?:\\.\\d{1,3}){3}\\]|(?:[a-zA-Z\\d-]+\\.)+[a-zA-Z]{2,}';

/** One e-mail address, with any white space around it. */
export const EMAIL_PATTERN = new RegExp(`^\\s*(?:${LOCAL_PART})@(?:${DOMAIN})\\s*$`);
