/*
 * Builds the tips from two tables of terms and texts and shows them in a prompt. `showHints`
 * either opens it directly or leaves it to `HintsService` to decide whether and when. Both ways
 * end in `show`, whose buttons write to the same hint id.
 */
import { inject, Service } from '@angular/core';
import { PlatformService } from '#core';
import { HintsService, html, PromptsService } from '#ui';

/**
 * `show`, `dismiss` and `reset` must all use this one id, or the buttons would act on another hint
 * than the one on screen.
 */
const HINT_ID = 'simulator_hints_overview_1';
const HINT_DELAY_MS = 500;

const GESTURES = {
  'Drag & Drop': 'Move card between zones.',
  'Tap / Click': 'Cast / play, rotate, or default action.',
  'Double Tap / Right click': 'Display card/zone actions.',
  'Long Press': 'View full card image (Small cards only).',
};
const KEYS = {
  Space: 'Next phase / pass turn (and take default action).',
  '[ or ]': 'Prev or next zone (hand, library, etc).',
  'Left or Right arrow': 'Prev or Next phase (does not perform default actions)',
};
const MORE = 'More options are available in the main menu, and "..." menu buttons.';

function section(heading: string, tips: Record<string, string>) {
  const items = Object.entries(tips).map(([term, text]) => html`<li><b>${term}</b> - ${text}</li>`);
  return html`<b>${heading}</b>
    <ul>
      ${items}
    </ul>`;
}

/** Explains the table's gestures and keys. */
@Service()
export class SimulatorTips {
  private readonly hints = inject(HintsService);
  private readonly prompts = inject(PromptsService);
  private readonly platform = inject(PlatformService);

  /** Without `force` they show three times at most. */
  async showHints(options: { force?: boolean; isWithheld?: () => boolean } = {}): Promise<void> {
    // A forced call passes over the delay and `isWithheld` as well.
    if (options.force) await this.show();
    else await this.hints.show(HINT_ID, () => this.show(), HINT_DELAY_MS, options.isWithheld);
  }

  private show(): Promise<void> {
    const { platform } = this;
    // A desktop browser gets the keyboard section and so does a tablet, but a native desktop app
    // doesn't unless it also counts as a tablet.
    const hasKeys = (platform.isDesktop() && !platform.isNative()) || platform.is('tablet');
    const sections = [
      section('Card & zone actions:', GESTURES),
      hasKeys && section('Keyboard shortcuts:', KEYS),
    ];
    return this.prompts.promptChoice({
      header: 'Simulator Tips',
      subHeader: 'Get started and get testing!',
      message: html`${sections}<small><i>${MORE}</i></small>`,
      cancelLabel: 'Dismiss',
      cancelHandler: () => this.hints.dismiss(HINT_ID),
      buttons: [{ text: 'Show later', role: 'default', handler: () => this.hints.reset(HINT_ID) }],
    });
  }
}
