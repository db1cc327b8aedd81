/*
 * Offers a feedback entry in the menu's footer and passes requests on to whoever has registered to
 * take them. The providers sit in one list in order of registration; requests go to the first,
 * while the entry's visibility follows from the access rule together with that list. Creating the
 * service is enough to add the entry.
 */
import { inject, Service } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, map, type Unsubscribable } from 'rxjs';
import { type MenuItem, type MenuProvider, MenuService } from '#shell/menu';
import { AccessService } from '#core';
import { allTrue } from '#util';

export interface FeedbackOptions {
  /** A text with which the user's message begins. */
  message?: string;
}

export interface FeedbackProvider {
  show(options: FeedbackOptions): unknown;
  hide(): unknown;
  visible(): boolean;
}

/** The menu's "Feedback" entry, and the way to whoever takes feedback. */
@Service()
export class FeedbackService implements MenuProvider {
  private readonly access = inject(AccessService);
  /**
   * Each change puts a new array in place of the old one, so subscribers are told of it.
   */
  private readonly providers = new BehaviorSubject<readonly FeedbackProvider[]>([]);

  /** Shows the entry before a provider has registered. Set it before the menu is drawn. */
  showIfAllowed = true;

  readonly enabled$ = this.providers.pipe(
    map(({ length }) => length > 0),
    distinctUntilChanged(),
  );

  /** Whether the menu shows the entry. */
  readonly offered$ = allTrue(
    this.access.can$(this.access.actions.general.SEND_FEEDBACK),
    this.enabled$.pipe(map((enabled) => enabled || this.showIfAllowed)),
  );

  private readonly item: MenuItem = {
    id: 'feedback',
    title: 'Feedback',
    action: () => this.show(),
    color: 'secondary',
    labelColor: 'secondary',
    slot: 'footer',
    when: this.offered$,
  };

  constructor() {
    inject(MenuService).registerMenuProvider(this);
  }

  init(): Promise<void> {
    return Promise.resolve();
  }

  /**
   * A missing or already listed provider gets a handle that does nothing, so a duplicate cannot
   * end the first registration.
   */
  registerFeedbackProvider(provider?: FeedbackProvider | null): Unsubscribable {
    const { providers } = this;
    if (!provider || providers.value.includes(provider)) return { unsubscribe: () => undefined };
    providers.next([...providers.value, provider]);
    return { unsubscribe: () => providers.next(providers.value.filter((p) => p !== provider)) };
  }

  /**
   * Resolves without doing anything while nobody is registered.
   */
  async show(options: FeedbackOptions = {}): Promise<void> {
    await this.providers.value[0]?.show(options);
  }

  async hide(): Promise<void> {
    await this.providers.value[0]?.hide();
  }

  visible(): boolean {
    return this.providers.value.some((provider) => provider.visible());
  }

  /**
   * Within the footer, this places the entry after those of providers without a priority, which
   * count as 0.
   */
  getMenuPriority(): number {
    return 1;
  }

  /**
   * Hands out the same object each time: actions and streams are compared by identity, so fresh
   * ones would make the list count as changed.
   */
  getMenuItems(): MenuItem[] {
    return [this.item];
  }
}
