import { TestBed } from '@angular/core/testing';
import { mockHttp, provideTestCore } from '#core/testing';
import { AdminClient } from './admin-client';

describe('AdminClient', () => {
  const TEXTS = ['T', 'M', ''] as const;
  const SENT = '"title":"T","message":"M","image":""';

  it.each<[string, (client: AdminClient) => unknown, string]>([
    ['all', (client) => client.notifyAll(...TEXTS), `{${SENT},"type":"quivaneUpdates"}`],
    [
      'users',
      (client) =>
        client.notifyIndividual(['A@b.c'], ...TEXTS, { payload: '{', nopush: true, pretend: 'no' }),
      `{${SENT},"payload":null,"users":["A@b.c"],"pretend":false}`,
    ],
    [
      'location',
      (client) =>
        client.notifyLocation(...TEXTS, {
          lat: 0,
          long: 2,
          radiusMi: 3,
          payload: '[7]',
          pretend: true,
        }),
      `{"lat":0,"long":2,"radius":3,${SENT},"payload":[7],"pretend":true}`,
    ],
  ])('writes the body of a notice to %s', (audience, notify, expected) => {
    TestBed.configureTestingModule({ providers: provideTestCore() });
    notify(TestBed.inject(AdminClient));
    const { body } = mockHttp.reply(`POST /v1/admin/notify/${audience}`, 1);
    expect(JSON.stringify(body)).toBe(expected);
  });
});
