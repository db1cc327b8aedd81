/*
 * Puts one scrollbar for each axis into the content's shadow root. Scrolling, or on a desktop
 * moving the pointer, shows the bars for a while. Dragging a handle writes the container's scroll
 * offset, and the scroll event that follows moves the handle. The container thus holds the only
 * position, and the abort signal ends the listeners, timer and pending frame.
 */
import type { ContentParts } from './content-scroll-styles';

const HIDE_AFTER_MS = 1000;
const MIN_HANDLE_PX = 32;
const MAX_HANDLE_PX = 200;

/**
 * The DOM property names that differ between the axes, so that one class can serve both.
 */
const AXES = [
  {
    name: 'y',
    length: 'height',
    start: 'top',
    pointer: 'clientY',
    offset: 'scrollTop',
    view: 'clientHeight',
    all: 'scrollHeight',
  },
  {
    name: 'x',
    length: 'width',
    start: 'left',
    pointer: 'clientX',
    offset: 'scrollLeft',
    view: 'clientWidth',
    all: 'scrollWidth',
  },
] as const;

/**
 * A hidden track keeps its size, unlike one with display: none, so it can be measured before it is
 * shown. It also lets the pointer through.
 */
const STYLESHEET = `
  .scrollbar {
    position: absolute; z-index: 10000; touch-action: none;
    opacity: 0; visibility: hidden; transition: opacity var(--q-calm), visibility var(--q-calm);
  }
  .scrollbar.y { inset: 2px 2px 2px auto; width: 8px }
  .scrollbar.x { inset: auto 2px 2px; height: 8px }
  .scrollbar:is(.shown, .dragged) { opacity: 1; visibility: visible }
  @media (hover: hover) { .scrollbar:hover { opacity: 1; visibility: visible } }
  .handle {
    position: absolute; width: 100%; height: 100%; border-radius: 4px;
    background: var(--q-text-3); opacity: 0.45;
  }
  .scrollbar:hover .handle { opacity: 1 }
  .scrollbar.dragged .handle { background: var(--ion-color-primary-shade); opacity: 1 }`;

/**
 * Draws scrollbars over a content element, so that they take no room from it. They are measured
 * whenever they are shown, which is why nothing has to watch the content for changes.
 */
export function addOverlayScrollbars({
  content,
  scroll,
  root,
  isDesktop,
  signal,
}: ContentParts): void {
  // This module is loaded on demand, and the content may be gone by then. The abort listener below
  // would then never run.
  if (signal.aborted) return;
  root.append(Object.assign(document.createElement('style'), { textContent: STYLESHEET }));
  const bars = AXES.map((axis) => new Scrollbar(axis, scroll, root, signal));

  let frame = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const show = () => {
    // Several events within a frame lead to one measurement; 0 means that no frame is pending.
    frame ||= requestAnimationFrame(() => {
      frame = 0;
      for (const bar of bars) bar.show();
    });
    clearTimeout(timer);
    // Each event starts the wait again, so the bars go a second after the last one.
    timer = setTimeout(() => bars.forEach((bar) => bar.hide()), HIDE_AFTER_MS);
  };
  scroll.addEventListener('scroll', show, { passive: true, signal });
  if (isDesktop) content.addEventListener('pointermove', show, { passive: true, signal });
  signal.addEventListener('abort', () => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  });
}

class Scrollbar {
  private readonly track = document.createElement('div');
  private readonly handle = document.createElement('div');
  /** The pointer's offset on the handle while it is dragged. */
  private grip?: number;

  constructor(
    private readonly axis: (typeof AXES)[number],
    private readonly scroll: HTMLElement,
    root: ShadowRoot,
    signal: AbortSignal,
  ) {
    const { track, handle } = this;
    track.className = `scrollbar ${axis.name}`;
    handle.className = 'handle';
    track.append(handle);
    root.append(track);
    track.addEventListener('pointerdown', (event) => this.grab(event), { signal });
    track.addEventListener('pointermove', (event) => this.drag(event), { signal });
    track.addEventListener('lostpointercapture', () => this.release(), { signal });
    // The bar is no child of the scroll container, so the wheel would do nothing over it.
    track.addEventListener('wheel', (event) => scroll.scrollBy(event.deltaX, event.deltaY), {
      passive: true,
      signal,
    });
  }

  show(): void {
    const { range, length, room } = this.measure();
    const overflow = getComputedStyle(this.scroll).getPropertyValue(`overflow-${this.axis.name}`);
    // Both sizes are rounded to whole pixels, so a difference of 1 need not mean that anything
    // scrolls.
    const scrolls = range > 1 && overflow !== 'hidden';
    this.track.classList.toggle('shown', scrolls);
    if (!scrolls) return;
    // Elastic overscrolling can take the offset below 0 or past the range.
    const progress = Math.min(1, Math.max(0, this.scroll[this.axis.offset] / range));
    this.handle.style[this.axis.length] = `${length}px`;
    this.handle.style.transform = `translate${this.axis.name.toUpperCase()}(${progress * room}px)`;
  }

  /**
   * A bar that is hovered or dragged stays visible through its own style rule.
   */
  hide(): void {
    this.track.classList.remove('shown');
  }

  /**
   * For a view of 400 px, content of 1600 px and a track of 396 px, the handle gets 396 * 400 /
   * 1600 = 99 px, the range is 1200 and the room 297. An offset of 600 then puts the handle at
   * 148.5 px. Room is taken from the limited length, so that the handle meets the track's end just
   * when the content does.
   */
  private measure() {
    const { view, all } = this.axis;
    const track = this.track[view];
    const share = (track * this.scroll[view]) / this.scroll[all];
    const length = Math.min(MAX_HANDLE_PX, Math.max(MIN_HANDLE_PX, share));
    return { range: this.scroll[all] - this.scroll[view], length, room: track - length };
  }

  /** A press beside the handle brings its middle under the pointer. */
  private grab(event: PointerEvent): void {
    if (event.button !== 0) return;
    const { pointer, start, length } = this.axis;
    const box = this.handle.getBoundingClientRect();
    this.grip = event.target === this.handle ? event[pointer] - box[start] : box[length] / 2;
    event.preventDefault();
    // With the capture, moves reach the narrow track even when the pointer strays from it, and
    // losing it ends the drag.
    this.track.setPointerCapture(event.pointerId);
    this.track.classList.add('dragged');
    this.drag(event);
  }

  private drag(event: PointerEvent): void {
    // Moves without a press arrive here too. A grip of 0 is valid, so only undefined means that no
    // drag is on.
    if (this.grip === undefined) return;
    const { pointer, start, offset } = this.axis;
    const { range, room } = this.measure();
    const position = event[pointer] - this.track.getBoundingClientRect()[start] - this.grip;
    // The reverse of show(): 148.5 / 297 * 1200 gives 600 again. The browser itself limits an
    // offset outside the range.
    this.scroll[offset] = (position / room) * range;
  }

  private release(): void {
    this.grip = undefined;
    this.track.classList.remove('dragged');
  }
}
