import { TestBed } from '@angular/core/testing';
import { describe, expect, it, vi } from 'vitest';
import { NamedOutletService } from '#navigation';
import { provideTestCore } from '#core/testing';
import { TemplateDetailComponent } from './template-detail-component';

function setUp(beforeDismiss: () => unknown) {
  TestBed.configureTestingModule({ providers: [provideTestCore()] });
  const close = vi.spyOn(TestBed.inject(NamedOutletService), 'close').mockResolvedValue(true);
  const { componentRef } = TestBed.createComponent(TemplateDetailComponent);
  componentRef.setInput('outlet', 'tools');
  componentRef.setInput('beforeDismiss', beforeDismiss);
  return { page: componentRef.instance, close };
}

describe('closing a detail page', () => {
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
    expect(close).toHaveBeenCalledExactlyOnceWith({ outlet: 'tools' });
  });
});
