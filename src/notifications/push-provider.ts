import { BehaviorSubject, distinctUntilChanged, filter, Subject, type Subscription } from 'rxjs';
import type { PushAction } from '#platform';
import type { PushMessage, RawPushMessage } from './push-message';

/** One way of receiving push notifications: through the browser, or through a native shell. */
export abstract class PushProvider {
  private readonly token = new BehaviorSubject<string | null>(null);
  protected readonly received = new Subject<PushMessage>();
  protected readonly clicked = new Subject<PushMessage>();
  protected readonly performed = new Subject<PushAction<PushMessage>>();
  protected subscriptions?: Subscription;

  /** The device token, or null while the provider is off. */
  readonly token$ = this.token.pipe(distinctUntilChanged());
  readonly lastToken$ = this.token$.pipe(filter((token): token is string => !!token));
  /** Messages that arrive while the application is open. */
  readonly messageReceived$ = this.received.asObservable();
  /** Messages whose notification the user clicked (web). */
  readonly messageClicked$ = this.clicked.asObservable();
  /** What the user did with a notification (native). */
  readonly actionPerformed$ = this.performed.asObservable();

  abstract name(): 'web' | 'native';
  abstract ready(): Promise<void>;
  abstract isPlatformSupported(): Promise<boolean>;
  abstract isPermissionGranted(): Promise<boolean>;
  abstract requestPermission(): Promise<boolean>;
  /** Whether `openSettings` can show the platform's notification settings. */
  abstract isSettingsSupported(): Promise<boolean>;
  abstract openSettings(): Promise<unknown>;
  /** Starts receiving. False when the platform or a missing permission doesn't allow it. */
  abstract activate(): Promise<boolean>;
  /** Stops receiving, and returns the token that it cleared. */
  abstract deactivate(): Promise<string | null>;
  /** `source` only labels the debug line. */
  abstract unifyMessage(message: RawPushMessage | null | undefined, source: string): PushMessage;

  getToken(): string | null {
    return this.token.value;
  }

  setToken(token: string | null): void {
    this.token.next(token);
  }

  /** Ends the subscriptions that the provider keeps for itself. */
  unsubscribe(): void {
    this.subscriptions?.unsubscribe();
    this.subscriptions = undefined;
  }
}
