import { inject, Service } from '@angular/core';
import { addIcons } from 'ionicons';
import {
  add,
  addOutline,
  bagAddOutline,
  bagRemoveOutline,
  caretForwardOutline,
  cartOutline,
  closeOutline,
  cloudDownloadOutline,
  cloudUpload,
  codeDownload,
  copy,
  copyOutline,
  create,
  createOutline,
  documentTextOutline,
  eyeOutline,
  images,
  linkOutline,
  listOutline,
  qrCodeOutline,
  remove,
  removeCircleOutline,
  settingsOutline,
  star,
  trash,
} from 'ionicons/icons';
import { firstValueFrom, type Observable } from 'rxjs';
import {
  type Binder,
  type BinderSelection,
  CollectionService,
  getCardCount,
} from '#collection/core';
import { TrackingService } from '#core';
import { NamedOutletService } from '#navigation';
import { transaction } from '#platform';
import { type ActionMenu, ActionMenuService, PromptsService, UndoToastService } from '#ui';
import { getToolsRoute } from './binder-routes';

const MANY_CARDS = 1000;

export const BINDER_ACTIONS_CATEGORY = 'binder-actions';

/** What the menus of a binder, of an entry and of a selection have in common. */
@Service()
export class BinderMenuContext {
  private readonly query = inject(CollectionService).query;
  private readonly menus = inject(ActionMenuService);
  private readonly outlets = inject(NamedOutletService);
  private readonly prompts = inject(PromptsService);
  private readonly tracking = inject(TrackingService);
  private readonly undoToasts = inject(UndoToastService);

  constructor() {
    addIcons({ add, addOutline, bagAddOutline, bagRemoveOutline, caretForwardOutline });
    addIcons({ cartOutline, closeOutline, cloudDownloadOutline, cloudUpload, codeDownload, copy });
    addIcons({ copyOutline, create, createOutline, documentTextOutline, eyeOutline, images });
    addIcons({ linkOutline, listOutline, qrCodeOutline, remove, removeCircleOutline });
    addIcons({ settingsOutline, star, trash });
  }

  /** The binder as it is stored now. One that isn't stored, such as Arena's, is taken as given. */
  current(binder: Binder): Binder {
    return this.query.getEntity(binder.id) ?? binder;
  }

  selectionOf({ id }: Binder): BinderSelection {
    return this.query.ui.getEntity(id)?.selectedCards ?? {};
  }

  isOwner(binder: Binder): boolean {
    return this.query.mayEdit(binder);
  }

  track(event: string, binder: Pick<Binder, 'totalCards'> & { type?: string }, value?: number) {
    const options = { label: binder.type, value: value ?? binder.totalCards };
    void this.tracking.track(event, { category: BINDER_ACTIONS_CATEGORY, ...options });
  }

  /** Fetches the cards for an action. For many, a notice shows that it has begun. */
  load<T>(binder: Binder, cards$: Observable<T>): Promise<T> {
    const work = () => firstValueFrom(cards$);
    const isLong = getCardCount(binder.cards) > MANY_CARDS;
    return isLong ? this.prompts.doInSpinner(work, { message: 'Loading...' }) : work();
  }

  /** `name` begins the events of showing and cancelling the menu. */
  async show(
    name: string,
    binder: Parameters<BinderMenuContext['track']>[1],
    menu: ActionMenu,
  ): Promise<void> {
    await this.menus.show({
      track: (event) => this.track(event, binder),
      showEvent: `${name}-show`,
      cancel: { event: `${name}-cancel` },
      ...menu,
    });
  }

  /** The steps of the undo run in one transaction. */
  offerUndo(message: string, ...steps: (() => unknown)[]): void {
    void this.undoToasts.displayUndo(message, () =>
      transaction(() => steps.forEach((step) => step())),
    );
  }

  openTools({ id }: Binder, segment: string): Promise<boolean> {
    return this.outlets.navigate(getToolsRoute(id), { queryParams: { segment } });
  }
}
