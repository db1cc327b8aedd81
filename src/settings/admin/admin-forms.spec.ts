import { TestBed } from '@angular/core/testing';
import { TEST_USER_ID } from '#core/testing';
import { AdminForms } from './admin-forms';
import { getPayload } from './notice-rules';

describe('a notice', () => {
  it.each<[field: string, valid: string[], invalid: string[]]>([
    ['title', [' '], ['']],
    ['message', ['x'.repeat(235)], ['', 'x'.repeat(236)]],
    ['payload', [' ', '{}', '[7]'], ['7', 'null', '"a"', '{a:1}']],
    [
      'image',
      [' ', '/a.png', 'HTTPS://x.org/a.jpeg?w=1'],
      ['https://x.org/a.PNG', 'a.png', '/png'],
    ],
    ['target', [' ', '/decks', 'http://x.org', '["/decks"]'], ['decks', 'javascript:alert(1)']],
    ['users', [' ,', `${TEST_USER_ID}, Ada@example.org\nbo@example.org`], ['ada@example.org, bo']],
  ])('can be sent only with a valid %s', (field, valid, invalid) => {
    const forms = TestBed.runInInjectionContext(() => new AdminForms());
    forms.notifyForm.patchValue({ title: 'Hello', message: 'News.' });
    const accepts = (text: string) => {
      (field === 'users' ? forms.usersForm.controls.users : forms.notifyForm.get(field))?.setValue(
        text,
      );
      return forms.canSend();
    };
    expect([...valid, ...invalid].filter(accepts)).toEqual(valid);
  });

  it.each([
    [' ', ' ', undefined],
    ['{"a":1}', '', '{"a":1}'],
    ['', '/decks', { target: '/decks', target_force: 'true' }],
    ['{"a":1,"target":"/x"}', '/decks', { a: 1, target: '/decks', target_force: 'true' }],
  ])('makes its push data of the Data %j and the Link %j', (payload, target, expected) => {
    expect(getPayload({ payload, target, targetForce: true })).toEqual(expected);
  });
});
