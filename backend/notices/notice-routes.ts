/*
 * Lets notices be sent to all users, to listed ones or to those near a place. The routes differ
 * only in the contacts they pick; all pass them to `notify`, which works out the channels and then
 * counts or sends.
 */
import type { FastifyInstance } from 'fastify';
import { AREA, type Area, isNear } from '../accounts/is-near';
import type { Contact } from '../accounts/users';
import type { Backend } from '../backend';
import { type JsonSchema, Schema } from '../http/schema';
import { type Notice, Notices } from './notices';
import { type Delivery, NOTICE_TYPES, recipientsOf } from './recipients-of';

interface NoticeRequest extends Notice, Delivery {
  /** A dry run: the reply is the number of recipients, and nothing is sent. */
  pretend?: boolean;
}

/**
 * The fields of the audience join title and message as required ones, while the second record
 * holds the optional ones.
 */
function schemaWith(audience: Record<string, JsonSchema> = {}) {
  const body = Schema.record(
    { title: Schema.text(1000, 1), message: Schema.text(4000, 1), ...audience },
    {
      image: Schema.text(4000),
      payload: {},
      nomail: Schema.flag,
      nopush: Schema.flag,
      type: { enum: NOTICE_TYPES },
      pretend: Schema.flag,
    },
  );
  return { schema: { body } };
}

export function noticeRoutes(server: FastifyInstance, { database, users }: Backend): void {
  // Made once, at registration, since the constructor creates the tables that `send` writes to.
  const notices = new Notices(database);

  function notify(contacts: Contact[], request: NoticeRequest) {
    const recipients = recipientsOf(contacts, request);
    // Counted after users without an open channel are left out, so a dry run gives the same number
    // as `recipients` in a real reply.
    if (request.pretend) return recipients.length;
    // A notice without recipients is stored too, and gets an id.
    return { id: notices.send(request, recipients), recipients: recipients.length };
  }

  server.post<{ Body: NoticeRequest }>('/api/v1/admin/notify/all', schemaWith(), ({ body }) =>
    notify(users.contacts(), body),
  );

  server.post<{ Body: NoticeRequest & { users: string[] } }>(
    '/api/v1/admin/notify/users',
    schemaWith({ users: Schema.list(Schema.text()) }),
    ({ body }) => notify(users.contacts(body.users), body),
  );

  server.post<{ Body: NoticeRequest & Area }>(
    '/api/v1/admin/notify/location',
    schemaWith(AREA),
    ({ body }) => {
      const near = users.contacts().filter(({ preferences }) => isNear(preferences, body));
      return notify(near, body);
    },
  );
}
