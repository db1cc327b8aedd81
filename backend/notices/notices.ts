import { randomUUID } from 'node:crypto';
import type { Database } from '../database';
import type { Delivery, Recipient } from './recipients-of';

export interface Notice extends Pick<Delivery, 'type'> {
  title: string;
  message: string;
  image?: string;
  payload?: unknown;
}

/** No push service or mail server can be reached, so a notice is stored and printed. */
export class Notices {
  constructor(private readonly database: Database) {
    database.exec(`CREATE TABLE IF NOT EXISTS notices (
      id TEXT PRIMARY KEY,
      sent TEXT NOT NULL,
      notice TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS notice_recipients (
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      notice_id TEXT NOT NULL REFERENCES notices ON DELETE CASCADE,
      by_push INTEGER NOT NULL,
      by_mail INTEGER NOT NULL,
      PRIMARY KEY (user_id, notice_id)
    )`);
  }

  /** Returns the id of the stored notice. */
  send({ title, message, image, payload, type }: Notice, recipients: Recipient[]): string {
    const id = randomUUID();
    const record = JSON.stringify({ title, message, image, payload, type });
    this.database.transaction(() => {
      const sent = new Date().toISOString();
      this.database.run('INSERT INTO notices VALUES (?, ?, ?)', id, sent, record);
      for (const { id: userId, byPush, byMail } of recipients) {
        const row = [userId, id, Number(byPush), Number(byMail)];
        this.database.run('INSERT INTO notice_recipients VALUES (?, ?, ?, ?)', ...row);
      }
    });

    // Quoted, so that a line break in a title can't pass for another mail.
    const subject = JSON.stringify(title);
    const lines = recipients.flatMap(({ email, byPush, byMail }) => [
      ...(byPush ? [`Push to ${email}: ${subject}`] : []),
      ...(byMail ? [`Mail to ${email}: ${subject}`] : []),
    ]);
    console.log([`Notice ${record}`, ...lines].join('\n'));
    return id;
  }
}
