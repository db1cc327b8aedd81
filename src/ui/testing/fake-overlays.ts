import type { Provider } from '@angular/core';
import type { AlertInput } from '@ionic/core/components';
import { type Message, OverlayFactory } from '../prompts';

export type OverlayKind = 'alert' | 'toast' | 'loading' | 'actionSheet';

interface FakeButton {
  text?: string;
  icon?: string;
  role?: string;
  handler?: (values?: unknown) => unknown;
}

interface FakeOptions {
  header?: string;
  subHeader?: string;
  message?: Message | null;
  inputs?: AlertInput[];
  buttons?: FakeButton[];
  [option: string]: unknown;
}

/** An overlay that draws nothing, opens and closes at once, and treats buttons as Ionic does. */
export class FakeOverlay extends EventTarget {
  buttons: FakeButton[];
  open = false;
  private readonly element = document.createElement('div');
  readonly style = this.element.style;
  readonly classList = this.element.classList;
  private readonly closed = Promise.withResolvers<{ data?: unknown; role?: string }>();

  constructor(
    readonly kind: OverlayKind,
    readonly options: FakeOptions,
  ) {
    super();
    this.buttons = options.buttons ?? [];
  }

  get message(): string {
    return String(this.options.message ?? '');
  }

  /** The buttons by text, or by icon where they have none. */
  get labels(): string[] {
    return this.buttons.map(({ text, icon }) => text ?? icon ?? '');
  }

  /** Presses a button; `values` are the texts of an alert's fields by name. */
  async press(label: string, values?: unknown): Promise<void> {
    const button = this.buttons[this.labels.indexOf(label)];
    if (!button) throw new Error(`No "${label}" among: ${this.labels.join(', ')}`);
    if (button.role !== 'cancel' && (await button.handler?.(values)) === false) return;
    await this.dismiss(this.kind === 'alert' ? { values } : undefined, button.role);
  }

  async present(): Promise<void> {
    this.open = true;
  }

  async dismiss(data?: unknown, role?: string): Promise<boolean> {
    if (!this.open) return false;
    this.open = false;
    if (role === 'cancel' || role === 'backdrop') {
      this.buttons.find((button) => button.role === 'cancel')?.handler?.();
    }
    this.closed.resolve({ data, role });
    return true;
  }

  onWillDismiss = () => this.closed.promise;
  onDidDismiss = () => this.closed.promise;
  querySelector = () => null;
  closest = () => null;
  contains = () => false;
}

/** Stands in for every alert, toast, wait overlay and action sheet: `providers: [overlays.provider]`. */
export class FakeOverlays {
  readonly created: FakeOverlay[] = [];

  readonly provider: Provider = {
    provide: OverlayFactory,
    useValue: {
      alert: this.creator('alert'),
      toast: this.creator('toast'),
      loading: this.creator('loading'),
      actionSheet: this.creator('actionSheet'),
    },
  };

  /** The overlays of a kind that are showing now, oldest first. */
  showing(kind: OverlayKind): FakeOverlay[] {
    return this.created.filter((overlay) => overlay.kind === kind && overlay.open);
  }

  /** The topmost overlay of a kind, once pending promises have run. It needs no clock. */
  async top(kind: OverlayKind): Promise<FakeOverlay> {
    for (let turn = 0; turn < 100; turn++) await Promise.resolve();
    const overlay = this.showing(kind).at(-1);
    if (!overlay) throw new Error(`No ${kind} is showing.`);
    return overlay;
  }

  private creator(kind: OverlayKind) {
    return async (options: FakeOptions) => {
      const overlay = new FakeOverlay(kind, options);
      this.created.push(overlay);
      return overlay;
    };
  }
}
