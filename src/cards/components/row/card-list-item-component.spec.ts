/*
 * Renders a row with an image and sends that image clicks and presses, first with no listener on
 * the row's outputs and then with one for image clicks.
 */
import { TestBed } from '@angular/core/testing';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { provideGestures } from '#platform';
import { render } from '#ui/testing';
import { picturedCard } from '../testing/pictured-card';
import { CardListItemComponent } from './card-list-item-component';

it('hands a press on its image to whoever listens there, and otherwise to the row', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  TestBed.configureTestingModule({
    providers: [provideTestCore(), provideTestPlatform(), provideGestures()],
  });
  const { all, host, root, fixture } = render(CardListItemComponent, { card: picturedCard('a') });
  // Gets past the 150 ms that the row waits before it shows its image.
  vi.advanceTimersByTime(200);
  fixture.detectChanges();
  const heard: string[] = [];
  for (const type of ['click', 'press']) root.addEventListener(type, () => heard.push(type));
  const use = () => {
    for (const type of ['click', 'press']) {
      all('qv-card-img')[0]!.dispatchEvent(new MouseEvent(type, { bubbles: true }));
    }
    // The outputs emit asynchronously, so their listeners run only once the timers move on.
    vi.advanceTimersByTime(1);
    return heard.splice(0);
  };
  expect(use()).toEqual(['click', 'press']);
  host.imageClicked.subscribe(() => heard.push('image'));
  // Nobody listens for image presses, so the press still reaches the row; "image" comes last
  // because its emitter waits for a timer.
  expect(use()).toEqual(['press', 'image']);
});
