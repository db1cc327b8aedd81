import type { Shortcut } from '#platform';
import type { BinderEntries } from './binder-entries';
import type { EditMode } from './edit-mode';

/** The keys of the binder view, but for those that move and open the list's cursor. */
export function binderShortcuts(mode: EditMode, entries: BinderEntries): Shortcut[] {
  const control = (
    key: string,
    description: string,
    command: () => void,
    allowInInputs = true,
  ): Shortcut => ({
    key,
    description,
    command,
    allowInInputs,
    label: 'Binder Controls',
    preventDefault: true,
  });
  const step = (key: string, description: string, delta: number): Shortcut => ({
    key,
    description,
    label: 'Binder Entries',
    preventDefault: true,
    command: () => {
      const entry = entries.activeCard();
      if (entry) entries.step(entry, delta);
    },
  });
  return [
    control('cmd + e', 'Toggle editing / locked', () => mode.setEditing(!mode.editing())),
    control('cmd + s', 'Save changes & sync', () => mode.save()),
    // In a field this key undoes the typing.
    control('cmd + z', 'View & undo changes', () => mode.openEditPane('changes'), false),
    step('left', 'Decrease entry or selection quantity', -1),
    step('right', 'Increase entry or selection quantity', 1),
  ];
}
