/*
 * Shows the given shortcuts in a modal, grouped by label, with each key drawn as its cap. The
 * static open method turns the shortcuts into groups, adds the dialog's own Escape entry, and
 * hands them to the component as a property. It resolves to the presented modal, through which the
 * caller can dismiss it or wait for its end.
 */
import { Component, inject, type Injector } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { ModalFactory } from '../views';
import { isMac, keysOf } from './key-combination';
import { combinationsOf, type Shortcut } from './shortcut';

interface Group {
  label: string;
  /** The dialog's rows. In `pieces`, every second text stood between backticks. */
  rows: { pieces: string[]; combinations: string[][] }[];
}

const CLOSE: Shortcut = {
  key: 'escape',
  label: 'Help & Tips',
  description: 'Close this help dialog',
  // Does nothing, as this entry is passed along only to get a row in the list.
  command: () => undefined,
};

const CAPS: Record<string, string> = { up: '↑', down: '↓', left: '←', right: '→', escape: 'Esc' };

/**
 * For example, "cmd" and "s" become "Ctrl" and "S" off a Mac, and "+" stays as it is.
 */
function capOf(key: string): string {
  if (key === 'cmd') return isMac() ? '⌘' : 'Ctrl';
  return CAPS[key] ?? key.charAt(0).toUpperCase() + key.slice(1);
}

/**
 * Groups keep the order in which their labels first appear, and shortcuts without a label drop
 * out. A description "Press `x` now" splits into "Press ", "x" and " now", so the odd indexes are
 * the quoted texts; a missing one gives a single empty piece.
 */
function groupsOf(shortcuts: Shortcut[]): Group[] {
  const labels = new Set(shortcuts.flatMap(({ label }) => label ?? []));
  return [...labels].map((label) => ({
    label,
    rows: shortcuts
      .filter((shortcut) => shortcut.label === label)
      .map((shortcut) => ({
        pieces: (shortcut.description ?? '').split('`'),
        combinations: combinationsOf(shortcut).map((keys) => keysOf(keys).map(capOf)),
      })),
  }));
}

@Component({
  selector: 'qv-shortcuts-dialog',
  imports: [IonButton, IonButtons, IonContent, IonHeader, IonIcon, IonTitle, IonToolbar],
  templateUrl: './shortcuts-dialog.html',
  styleUrl: './shortcuts-dialog.css',
})
export class ShortcutsDialog {
  // Not named "modal", which Ionic keeps for itself.
  protected readonly dialog = inject(IonModalToken);
  /**
   * Empty until the modal applies the componentProps from open, so the constructor can't use it
   * yet.
   */
  groups: Group[] = [];

  constructor() {
    addIcons({ close });
  }

  static async open(injector: Injector, shortcuts: Shortcut[]): Promise<HTMLIonModalElement> {
    const modal = await injector.get(ModalFactory).create({
      component: ShortcutsDialog,
      componentProps: { groups: groupsOf([...shortcuts, CLOSE]) },
      htmlAttributes: { 'aria-label': 'Keyboard Shortcuts' },
    });
    // Awaited so that whoever holds the result, such as a caller about to dismiss it, gets a modal
    // already on screen.
    await modal.present();
    return modal;
  }
}
