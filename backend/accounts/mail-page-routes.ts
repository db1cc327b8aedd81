/*
 * Serves the pages behind mailed links, where the token in the query stands in for a sign-in. A
 * GET finds the owner through `mailLinks` and either confirms the address or shows a password
 * form; the POST to the same path sets the password. Links that no longer count end in
 * `sendSpent`. Whatever uses up a link does so in the transaction that makes the change, so
 * neither happens without the other.
 */
import type { FastifyInstance, FastifyReply } from 'fastify';
import type { Backend } from '../backend';
import { escapeHtml, sendHtmlPage } from '../http/html-page';
import { Schema } from '../http/schema';
import { NEW_PASSWORD } from './account-schemas';
import { replacePassword } from './change-account';
import { type MailPurpose, MAILS } from './mail-links';
import { hashPassword, MAX_PASSWORD_LENGTH, MIN_PASSWORD_LENGTH } from './passwords';

interface LinkRequest {
  Querystring: { token: string };
}

const querystring = Schema.record({ token: Schema.text() });

/**
 * `text` goes into the markup as it is, so pass fixed wording only and escape anything that comes
 * from a user.
 */
function sendNotice(reply: FastifyReply, title: string, text: string): FastifyReply {
  return sendHtmlPage(reply, { title, body: `<p>${text}</p><a href="/">Open Quivane</a>` });
}

function sendSpent(reply: FastifyReply): FastifyReply {
  return sendNotice(
    reply.code(410),
    'This link no longer works',
    'It has been used or is too old. Please ask for a new one.',
  );
}

/**
 * The form has no `action`, so the browser posts to the address of the page, and the token in its
 * query comes along. The length limits here only help the user; the route's schema enforces them.
 */
function passwordForm(email: string): string {
  return `<form method="post">
    <label>Email address <input autocomplete="username" value="${escapeHtml(email)}" readonly></label>
    <label>New password <input name="password" type="password" autocomplete="new-password" required
      minlength="${MIN_PASSWORD_LENGTH}" maxlength="${MAX_PASSWORD_LENGTH}" aria-describedby="rule" autofocus></label>
    <p id="rule">It needs at least ${MIN_PASSWORD_LENGTH} characters.</p>
    <button>Set password</button>
  </form>`;
}

/** The two pages that mails link to. */
export function mailPageRoutes(server: FastifyInstance, backend: Backend): void {
  const { database, users, mailLinks } = backend;
  // Also called inside the transaction of the POST handler, so `transaction` has to allow nesting.
  const confirm = (userId: string) =>
    database.transaction(() => {
      users.markVerified(userId);
      mailLinks.revoke('verify', userId);
    });
  const sendPasswordForm = (reply: FastifyReply, purpose: MailPurpose, userId: string) =>
    sendHtmlPage(reply, {
      title: MAILS[purpose].subject,
      body: passwordForm(users.get(userId).local.email),
    });

  // A mail program that only probes the link with HEAD must not use it up.
  server.get<LinkRequest>(
    MAILS.verify.path,
    { schema: { querystring }, exposeHeadRoute: false },
    ({ query }, reply) => {
      const userId = mailLinks.ownerOf('verify', query.token);
      if (!userId) return sendSpent(reply);
      // Anybody may have registered the address. Its owner takes the account over by a password.
      if (users.hasListedEmail(userId)) return sendPasswordForm(reply, 'verify', userId);
      confirm(userId);
      return sendNotice(reply, 'Your address is confirmed', 'Thank you. You can close this page.');
    },
  );

  // Showing the form changes nothing, so this link can be opened repeatedly until a password is
  // submitted.
  server.get<LinkRequest>(MAILS.reset.path, { schema: { querystring } }, ({ query }, reply) => {
    const userId = mailLinks.ownerOf('reset', query.token);
    if (!userId) return sendSpent(reply);
    return sendPasswordForm(reply, 'reset', userId);
  });

  // In a scope of its own, since no other path may accept what a form on any site can send.
  void server.register(async (scope) => {
    // Turns the form's text into a plain object for the schema to check; if a name is repeated,
    // its last value counts.
    scope.addContentTypeParser<string>(
      'application/x-www-form-urlencoded',
      { parseAs: 'string' },
      (_, text, done) => done(null, Object.fromEntries(new URLSearchParams(text))),
    );
    for (const purpose of ['reset', 'verify'] as const) {
      scope.post<LinkRequest & { Body: { password: string } }>(
        MAILS[purpose].path,
        { schema: { querystring, body: Schema.record({ password: NEW_PASSWORD }) } },
        async ({ query, body }, reply) => {
          // Hashed first, so that nothing waits between checking the link and using it up.
          const passwordHash = await hashPassword(body.password);
          const userId = mailLinks.ownerOf(purpose, query.token);
          // A `verify` link may set a password only for a listed address; for others it merely
          // confirms.
          const isAllowed = userId && (purpose === 'reset' || users.hasListedEmail(userId));
          if (!isAllowed) return sendSpent(reply);
          database.transaction(() => {
            // No session is passed, so none is spared. This call also revokes the `reset` links,
            // which is what uses up such a link; `verify` links are left to `confirm`.
            replacePassword(backend, userId, passwordHash);
            if (purpose === 'verify') confirm(userId);
          });
          return sendNotice(reply, 'Your password is set', 'You can sign in with it now.');
        },
      );
    }
  });
}
