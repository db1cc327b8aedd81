/*
 * Follows the version details from the alert's Copy button to the clipboard text and the notice
 * about a failed write.
 */
import { TestBed } from '@angular/core/testing';
import { provideTestCore } from '#core/testing';
import { TestDevice } from '#platform/testing';
import { FakeOverlays } from '#ui/testing';
import { VersionService } from './version-service';

it('VersionService copies its details in the order of their keys, and tells of a failure', async () => {
  const [device, overlays] = [new TestDevice(), new FakeOverlays()];
  TestBed.configureTestingModule({
    providers: [provideTestCore(), device.providers, overlays.provider],
  });
  device.clipboard.write.mockRejectedValue(new Error('Refused'));
  // The extra `V` is there to be overwritten: the copied text must show the real version, while
  // `U` and `P` are kept. The refused write still records its argument, so the text can be read
  // from the mock.
  await TestBed.inject(VersionService).showVersionAlert({ V: 'forged', U: 'ada', P: 'ios' });
  await (await overlays.top('alert')).press('Copy');
  expect(device.clipboard.write.mock.lastCall![0].string).toMatch(
    /^B:1970-01-01T00:00:00.000Z, P:ios, U:ada, V:DEV-__hash__, X:\{"pixelRatio"/,
  );
  expect((await overlays.top('toast')).message).toBe('Failed to copy to clipboard.');
});
