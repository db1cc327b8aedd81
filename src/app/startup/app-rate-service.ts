/*
 * Loads the stored state once per run, then either asks for a rating or adds this start to the
 * count. The question has three ends: a happy user goes to the store review, an unhappy one is
 * offered the support chat, and one who puts it off is snoozed. Each path writes a whole new state
 * under one storage key, and isRatingDue judges that state at the next start.
 */
import { ErrorHandler, inject, Service } from '@angular/core';
import { AuthService, PlatformService, StorageService, TrackingService, UsersClient } from '#core';
import { IN_APP_REVIEW_PLUGIN } from '#platform';
import { ignoreCancel, PromptsService } from '#ui';
import { Numbers, Time, Timer } from '#util';
import {
  type AppRateOptions,
  type AppRateState,
  DEFAULT_RATE_OPTIONS,
  isRatingDue,
  type RatingOutcome,
} from './app-rate-rules';
import { SupportChatService } from './support-chat-service';

/** Counts the starts, and in the native builds asks an established user once for a rating. */
@Service()
export class AppRateService {
  /**
   * Under another key the saved answers would not be found, and users who have already answered
   * would be asked again.
   */
  static readonly STORAGE_KEY = 'AppRateService';

  private readonly auth = inject(AuthService);
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(StorageService);
  private readonly prompts = inject(PromptsService);
  private readonly review = inject(IN_APP_REVIEW_PLUGIN);
  private readonly chat = inject(SupportChatService);
  private readonly users = inject(UsersClient);
  private readonly tracking = inject(TrackingService);
  private readonly errors = inject(ErrorHandler);
  private options = DEFAULT_RATE_OPTIONS;
  private started?: Promise<void>;

  /**
   * The first call decides: later ones get the same promise, and their options are ignored.
   */
  init(options?: Partial<AppRateOptions>): Promise<void> {
    return (this.started ??= this.start(options));
  }

  async promptRating(state: AppRateState): Promise<void> {
    const delay = Numbers.ensureInteger(this.options.promptDelay, DEFAULT_RATE_OPTIONS.promptDelay);
    const isHappy = await Timer.fn(() => this.askOpinion(), delay);
    // Undefined has to be told apart from false first, or a postponement would be saved as a
    // negative answer.
    if (isHappy === undefined) await this.snoozeFor(this.options.snoozeDelay, state);
    else await (isHappy ? this.requestReview(state) : this.requestFeedback(state));
  }

  /**
   * Saving complete as true is what stops further questions. The tag goes out from a separate
   * timer, so its failure is reported without holding up the save. Tracking gets 1 for 'positive'
   * and 0 for 'negative' and 'error'.
   */
  complete(outcome: RatingOutcome, state: AppRateState): Promise<void> {
    const name = `app-rating-${outcome}`;
    setTimeout(() => {
      const user = this.auth.getUser();
      const error = (failure: unknown) => this.errors.handleError(failure);
      if (user) this.users.tagUserIfRequired(user, name).subscribe({ error });
    });
    this.track(name, outcome === 'positive' ? 1 : 0);
    return this.save({ ...state, complete: true, outcome });
  }

  increment(state: AppRateState): Promise<void> {
    return this.save({ ...state, openedCount: Numbers.ensureInteger(state.openedCount, 0) + 1 });
  }

  /**
   * Resets the count as well as setting the date, so both must be met again. With the defaults,
   * the next five starts are counted even during the three days, and the sixth can ask at the
   * earliest.
   */
  snoozeFor(duration: number | null | undefined, state: AppRateState): Promise<void> {
    const pause = Numbers.ensureInteger(duration, DEFAULT_RATE_OPTIONS.snoozeDelay);
    this.track('app-rating-snoozed', pause);
    const snoozeUntil = Time.offset(pause);
    return this.save({ ...state, snoozeUntil, openedCount: 0, complete: false, outcome: null });
  }

  private async start(options?: Partial<AppRateOptions>): Promise<void> {
    // The user must be known before the check below, which depends on the age of the account.
    await this.auth.ready();
    this.options = { ...this.options, ...options };
    const storage = await this.storage.instance();
    const stored = await storage.get<AppRateState>(AppRateService.STORAGE_KEY);
    const state = stored ?? { openedCount: 0, complete: false };
    // A start that asks is not counted, and outside the native builds each start is only counted.
    const isDue = this.platform.isNative() && isRatingDue(state, this.auth.getUser(), this.options);
    await (isDue ? this.promptRating(state) : this.increment(state));
  }

  /** Gives nothing when the user puts the question off. */
  private async askOpinion(): Promise<boolean | undefined> {
    // Set by the two answer buttons alone, so it stays undefined after a cancel. Their handlers
    // use void because an Ionic alert stays open when a handler returns false, which the bare
    // assignment would do.
    let isHappy: boolean | undefined;
    await this.prompts
      .promptChoice({
        header: 'Help us improve / Rate us',
        message: 'How do you feel about Quivane so far?',
        cancelLabel: 'Ask me later',
        buttons: [
          { text: 'It could be better', handler: () => void (isHappy = false) },
          { text: "It's amazing!", role: 'default', handler: () => void (isHappy = true) },
        ],
      })
      .catch(ignoreCancel);
    return isHappy;
  }

  private async requestReview(state: AppRateState): Promise<void> {
    let outcome: RatingOutcome = 'positive';
    try {
      await this.review.requestReview();
    } catch (error) {
      // A failed review still completes the state below, so the user is not asked again at the
      // next start.
      outcome = 'error';
      this.errors.handleError(error);
    }
    await this.complete(outcome, state);
  }

  private async requestFeedback(state: AppRateState): Promise<void> {
    // Saved before the chat is offered, so declining or quitting at that point does not bring the
    // rating question back.
    await this.complete('negative', state);
    if (!this.chat.isEnabled) return;
    await this.prompts
      .verifyProceed({
        header: 'Could you give us some feedback?',
        cancelLabel: 'No',
        proceedLabel: 'Sure, why not',
      })
      .then(() => this.chat.showNewMessage(''), ignoreCancel);
  }

  private track(name: string, value: number): void {
    void this.tracking.track(name, { category: 'app-rating', label: name, value });
  }

  private async save(state: AppRateState): Promise<void> {
    await (await this.storage.instance()).set(AppRateService.STORAGE_KEY, state);
  }
}
