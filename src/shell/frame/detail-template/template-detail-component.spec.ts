/*
 * Checks when a detail page closes, and that its frame reports a child it has no place for.
 * `setUp` puts a spy in the place of the outlet service's `close`, so the cases count closings
 * without any navigation.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NamedOutletService } from '#navigation';
import { provideTestCore } from '#core/testing';
import { render } from '#ui/testing';
import { TemplateDetailComponent } from './template-detail-component';

function setUp(beforeDismiss: () => unknown) {
  TestBed.configureTestingModule({ providers: [provideTestCore()] });
  const close = vi.spyOn(TestBed.inject(NamedOutletService), 'close').mockResolvedValue(true);
  return { page: render(TemplateDetailComponent, { outlet: 'tools', beforeDismiss }).host, close };
}

describe('closing a detail page', () => {
  // Null is no answer, so `??` turns it into true and the page closes. 0 passes through `??` and,
  // being false-like, keeps the page open.
  it.each([
    [true, 1],
    [null, 1],
    [false, 0],
    [0, 0],
  ])('after the answer %s closes %i times', async (answer, times) => {
    const { page, close } = setUp(async () => answer);
    await page.dismiss();
    expect(close).toHaveBeenCalledTimes(times);
  });

  it('closes its own outlet although the question fails, and passes the failure on', async () => {
    const { page, close } = setUp(() => Promise.reject(new Error('broken')));
    await expect(page.dismiss()).rejects.toThrow('broken');
    // `tools` differs from the input's default of `detail`, so this also shows that the page
    // passes on its own outlet.
    expect(close).toHaveBeenCalledExactlyOnceWith({ outlet: 'tools' });
  });
});

it('reports a child whose slot the frame lacks, once', () => {
  // The second slot is misspelt on purpose; the first is a valid one that must not be reported.
  @Component({
    imports: [TemplateDetailComponent],
    template: `<qv-template-detail
      ><p slot="content"></p>
      <p slot="contnet"></p
    ></qv-template-detail>`,
  })
  class Page {}
  TestBed.configureTestingModule({ providers: [provideTestCore()] });
  const log = vi.spyOn(console, 'error').mockReturnValue();
  onTestFinished(() => log.mockRestore());
  render(Page).set();
  expect(log).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('slot="contnet"'));
});
