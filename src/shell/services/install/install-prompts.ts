/*
 * Holds the texts of the questions and instructions around an installation, each with one label to
 * go on and one to turn away.
 */
import type { PromptOptions } from '#ui';

export const EMULATION_QUESTION: PromptOptions = {
  header: 'Apple Store Emulation',
  subHeader: 'Did you install Quivane via the Apple App Store?',
  message:
    "There's a better way to experience the full power of Quivane on Mac/PC -- Install our PWA.",
  cancelLabel: 'No thanks',
  proceedLabel: "Let's Go!",
};

export const SAFARI_INSTRUCTIONS: PromptOptions = {
  header: 'Instructions',
  message:
    "Press 'Share' -> 'Add to Home Screen' from the Safari toolbar. (This Installs the Quivane App to your home screen.)",
  cancelLabel: 'Cancel',
  proceedLabel: 'Done',
};

/**
 * Going on means declining here: "Yes" brings the longer quiet time, 21 or 90 days against 5.
 */
export const DECLINE_QUESTION: PromptOptions = {
  header: 'Are you sure?',
  message: 'Quivane can be installed at any time by visiting your Account screen in the main menu',
  proceedLabel: 'Yes',
  cancelLabel: 'Ask me later',
};
