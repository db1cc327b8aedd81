import type { Database } from '../database';
import type { Preferences } from './users';

/** A user's account on the chat service. */
export interface ChatLink {
  user_id: string;
  user_nickname?: string;
  user_avatar?: string;
}

/** The preferences with this link as their `social.discord`, whatever they claimed there. */
export function withChatLink(preferences: Preferences, discord: ChatLink | null): Preferences {
  const { social } = preferences;
  if (!discord && !social) return preferences;
  return { ...preferences, social: { ...(typeof social === 'object' && social), discord } };
}

/** Adds the column for the links, and moves there those that older files hold in the preferences. */
export function addChatLinkColumn(database: Database): void {
  if (database.get("SELECT 1 FROM pragma_table_info('users') WHERE name = 'chat_link'")) return;
  database.transaction(() =>
    database.exec(`
      ALTER TABLE users ADD COLUMN chat_link TEXT;
      UPDATE users SET
        chat_link = preferences -> '$.social.discord',
        preferences = json_set(preferences, '$.social.discord', NULL)
      WHERE json_valid(preferences) AND json_type(preferences, '$.social.discord.user_id') = 'text'
    `),
  );
}
