import { HttpTestingController, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { emptyPageResult, type PagedResult, type RequestMethod } from '../api';
import type { UserRecord } from '../auth';
import { Environment } from '../config';

/** A method and a path below the main back end, query included: "GET /v1/auth/refresh". */
export type RequestLine = `${RequestMethod} /${string}`;

const lineOf = ({ method, urlWithParams }: TestRequest['request']) =>
  `${method} ${urlWithParams.replace(Environment.API_URL, '')}`;

/** Lets a test play the back ends. Needs `provideTestCore()`. */
export const mockHttp = {
  /** Takes the one open request of this kind, and fails when there is none or more. */
  expect(line: RequestLine): TestRequest {
    const controller = TestBed.inject(HttpTestingController);
    return controller.expectOne((request) => lineOf(request) === line, line);
  },

  /** Answers the request, and gives it back for a look at its body and headers. */
  reply(line: RequestLine, body: object | string | number | null): TestRequest['request'] {
    const open = mockHttp.expect(line);
    open.flush(body);
    return open.request;
  },

  /** Status 0 is a device that is offline. The back end says why in a record, and a filter in a page. */
  fail(line: RequestLine, status = 500, reason: object | string = { message: 'Refused.' }): void {
    const open = mockHttp.expect(line);
    if (status) open.flush(reason, { status, statusText: 'Refused' });
    else open.error(new ProgressEvent('error'));
  },

  /** The open requests, which stay open. */
  pending(): string[] {
    const lines: string[] = [];
    TestBed.inject(HttpTestingController).match((request) => !lines.push(lineOf(request)));
    return lines;
  },
};

/** One page of a listing; without further fields, the only one. */
export function pageOf<T>(docs: T[], fields: Partial<PagedResult<T>> = {}): PagedResult<T> {
  const only = { page: 1, totalPages: 1, totalDocs: docs.length };
  return { ...emptyPageResult(50), ...only, hasNextPage: !!fields.nextPage, docs, ...fields };
}

/** What the sign-in endpoints answer for an account. */
export function signInReplyOf({ token, ...user }: UserRecord) {
  return { user, token: token?.token };
}
