import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  DOCUMENT,
  ElementRef,
  inject,
  input,
  output,
  type Signal,
  signal,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { map, switchMap } from 'rxjs';
import { listenOn } from '#platform';
import { DomEvents } from '#util';
import { ClickOutsideDirective } from '../directives';
import { ScopedTimer } from '../events';
import {
  type Placement,
  placeBox,
  POPOVER_PLACEMENT,
  TourDocumentService,
  TourEventListenerService,
} from '../geometry';
import { MediaService } from '../media';
import { contextStream } from './context-stream';
import { goldenSize, POPOVER_TEXT_WIDTH } from './golden-size';
import { PopoverArrowComponent } from './popover-arrow-component';
import { PopoverCloseButtonComponent } from './popover-close-button-component';

const CONTENT_SETTLE_MS = 10;
const READY_MS = 100;
/** The press that opened the popover must not close it again. */
const ARMING_MS = 100;

export type PopoverEvent = CustomEvent<{ popover: PopoverComponent }>;
export type PopoverClosedEvent = CustomEvent<{ popover: PopoverComponent; dismissed: boolean }>;

/** The latest value of a context; none until it has given one. */
function latestContext(context: Signal<unknown>): Signal<object | undefined> {
  const values = toObservable(context).pipe(switchMap(contextStream));
  return toSignal(values.pipe(map((value) => Object(value) as object)));
}

/** Ionic's colour of that name. The usual name leaves the colour to the style sheet. */
function themeColor(name: Signal<string>, usual: string, variant = ''): Signal<string | null> {
  return computed(() => (name() === usual ? null : `var(--ion-color-${name()}${variant})`));
}

/** Whether the key was pressed in a field that holds a text. */
function isTyped(event: KeyboardEvent): boolean {
  const [target] = event.composedPath();
  if (!(target instanceof Element) || !target.matches(':read-write')) return false;
  return !!('value' in target ? target.value : target.textContent);
}

/** A bubble that points at an element. Its owner creates it at the root and removes it. */
@Component({
  selector: 'qv-popover',
  imports: [
    ClickOutsideDirective,
    NgTemplateOutlet,
    PopoverArrowComponent,
    PopoverCloseButtonComponent,
  ],
  templateUrl: './popover-component.html',
  styleUrl: './popover-component.css',
  host: {
    '(mouseenter)': 'popoverMouseEnter.emit(event("popover-mouseenter"))',
    '(mouseleave)': 'popoverMouseLeave.emit(event("popover-mouseleave"))',
  },
})
export class PopoverComponent {
  private readonly document = inject(DOCUMENT);
  private readonly geometry = inject(TourDocumentService);

  readonly id = input<string>();
  readonly position = input<string | null>();
  readonly targetElement = input<Element>();
  readonly elementOrAncestorFixed = input(false);
  readonly title = input<string | null>();
  readonly text = input<string | null>();
  readonly customTitle = input<TemplateRef<unknown> | null>();
  readonly customTitleHtml = input<string | null>();
  readonly customContent = input<TemplateRef<unknown> | null>();
  readonly customHtml = input<string | null>();
  /** A value, a promise or a stream. The box is not drawn before the body's has given a value. */
  readonly customContentContext = input<unknown>();
  readonly customTitleContext = input<unknown>();
  /** Plain text keeps its natural size instead of being brought to the golden ratio. */
  readonly customSize = input(false);
  readonly canDismiss = input(true);
  readonly dismissOnBlur = input(false);
  readonly clickOutsideBubble = input(false);
  readonly closeOnResize = input(true);
  readonly showArrow = input(true);
  readonly showPadding = input(true);
  readonly showCloseButton = input(true);
  readonly themeArrowColor = input('secondary');
  readonly themeBackgroundColor = input('dark');
  readonly themeBorderColor = input('secondary');

  readonly popoverClosed = output<PopoverClosedEvent>();
  readonly popoverMouseEnter = output<PopoverEvent>();
  readonly popoverMouseLeave = output<PopoverEvent>();

  readonly visible = signal(false);
  /** The box's placement; unset until the box has been drawn. */
  readonly placement = signal<Placement | undefined>(undefined);

  protected readonly armed = signal(false);
  protected readonly contentContext = latestContext(this.customContentContext);
  protected readonly titleContext = latestContext(this.customTitleContext);
  protected readonly arrowColor = themeColor(this.themeArrowColor, 'secondary');
  protected readonly borderColor = themeColor(this.themeBorderColor, 'secondary');
  protected readonly backgroundColor = themeColor(this.themeBackgroundColor, 'dark');
  protected readonly contrastColor = themeColor(this.themeBackgroundColor, 'dark', '-contrast');
  protected readonly isFixed = computed(
    () => this.elementOrAncestorFixed() || this.position() === 'center',
  );
  protected readonly maxWidth = computed(() =>
    this.customContent() || this.customHtml() ? '90vw' : `min(90vw, ${POPOVER_TEXT_WIDTH}px)`,
  );

  private readonly box = viewChild.required<ElementRef<HTMLElement>>('box');
  private readonly drawing = new ScopedTimer();
  private readonly readiness = Promise.withResolvers<void>();
  /** Images and Ionic elements in a template reach their size late. */
  private readonly growth = new ResizeObserver(() => this.place());
  private followingFrame = 0;

  constructor() {
    new ScopedTimer().start(ARMING_MS, () => this.armed.set(true));

    const waiting = afterRenderEffect(() => {
      if (!this.contentContext()) return;
      waiting.destroy();
      this.drawing.start(CONTENT_SETTLE_MS, () => this.draw());
    });

    inject(MediaService)
      .whenResized()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.closeOnResize() && this.close(undefined, false));
    inject(TourEventListenerService)
      .resizeEvent.pipe(takeUntilDestroyed())
      .subscribe(() => this.placement() && this.place());

    // Ahead of the dialog or panel beneath, which the same key would close as well. Only what lets
    // presses through, such as a hint that nobody asked for, lets the key through, too. Not while
    // somebody types: a field would be left, and a search field emptied by the browser.
    const stopListening = listenOn(this.document, {
      keydown: (event) => {
        if (event.key !== 'Escape' || !this.visible()) return;
        if (!this.clickOutsideBubble() || isTyped(event)) DomEvents.stopPropagation(event);
        this.close(event, true);
      },
    });
    inject(DestroyRef).onDestroy(() => {
      stopListening();
      this.growth.disconnect();
      cancelAnimationFrame(this.followingFrame);
      this.readiness.resolve();
    });
  }

  /** Resolves a moment after the box was first shown, or when it is destroyed before that. */
  ready(): Promise<void> {
    return this.readiness.promise;
  }

  show(): void {
    this.visible.set(true);
  }

  hide(): void {
    this.visible.set(false);
  }

  /** `dismissed` says that the user closed it, which `canDismiss` may forbid. */
  close(_cause: Event | undefined, dismissed: boolean): void {
    if (dismissed && !this.canDismiss()) return;
    this.hide();
    this.popoverClosed.emit(
      new CustomEvent('popover-closed', { detail: { dismissed, popover: this } }),
    );
  }

  protected event(type: string): PopoverEvent {
    return new CustomEvent(type, { detail: { popover: this } });
  }

  private draw(): void {
    const box = this.box().nativeElement;
    if (this.text() && !this.customContent() && !this.customSize()) {
      const { width, height } = goldenSize(box.getBoundingClientRect());
      box.style.width = `${width}px`;
      box.style.height = `${height}px`;
    }
    this.place();
    this.growth.observe(box);
    this.followTarget();
    this.show();
    this.drawing.start(READY_MS, this.readiness.resolve);
  }

  /**
   * Polls the target's position: no event reports a move by scrolling or by a docking side panel.
   */
  private followTarget(last?: number[]): void {
    const target = this.targetElement()?.getClientRects()[0];
    // Beside a target that has gone the box stays where it is.
    if (!target) return;
    const now = [target.x, target.y, this.rightEdge()];
    if (last?.some((value, index) => value !== now[index])) this.place();
    this.followingFrame = requestAnimationFrame(() => this.followTarget(now));
  }

  /** The box keeps to the target's own page, beside which another one may be docked. */
  private rightEdge(): number {
    const { clientWidth } = this.document.body;
    const target = this.targetElement();
    const page = target?.closest('ion-modal') ? null : target?.closest('.ion-page');
    return Math.min(clientWidth, page?.getBoundingClientRect().right || clientWidth);
  }

  private place(): void {
    const target = this.targetElement();
    const position = target ? this.position() : 'center';
    const { body } = this.document;
    const scene = {
      target: this.geometry.getElementBox(target ?? body, this.isFixed()),
      box: this.box().nativeElement.getBoundingClientRect(),
      page: {
        width: this.rightEdge(),
        height: this.isFixed() ? window.innerHeight : this.geometry.getDocumentHeight(),
      },
    };
    this.placement.set(placeBox(position, scene, POPOVER_PLACEMENT));
  }
}
