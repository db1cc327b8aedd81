import type { Contact } from '../accounts/users';

export const NOTICE_TYPES = ['quivaneUpdates', 'critical'] as const;

export interface Delivery {
  type?: (typeof NOTICE_TYPES)[number];
  nomail?: boolean;
  nopush?: boolean;
}

export interface Recipient {
  id: string;
  email: string;
  byPush: boolean;
  byMail: boolean;
}

const ALL_CHANNELS = ['Mobile', 'Email'];

/** An account that never chose has every channel, as in the application's defaults. */
function channelsOf({ preferences }: Contact): unknown[] {
  const notifications = preferences?.['notifications'] as
    { settings?: { quivaneUpdates?: unknown } } | undefined;
  const chosen = notifications?.settings?.quivaneUpdates;
  return Array.isArray(chosen) ? chosen : ALL_CHANNELS;
}

/** Who gets a notice, and how. Only a critical one goes out on channels that a user turned off. */
export function recipientsOf(contacts: Contact[], { type, nomail, nopush }: Delivery): Recipient[] {
  return contacts.flatMap((contact) => {
    const channels = type === 'critical' ? ALL_CHANNELS : channelsOf(contact);
    const byPush = !nopush && channels.includes('Mobile');
    const byMail = !nomail && channels.includes('Email');
    return byPush || byMail ? { id: contact.id, email: contact.email, byPush, byMail } : [];
  });
}
