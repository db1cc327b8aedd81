/*
 * Lists the deck tags in groups and carries out the changes requested for them. Requests to
 * recolour, rename or delete arrive as streams of DeckTagsService, and the page answers them for
 * as long as it exists. Renaming and deleting can change decks, so they end in a sync when any
 * deck was touched, while a new colour is only saved with the tag.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { pricetags } from 'ionicons/icons';
import { concatMap, map, merge, mergeMap, switchMap } from 'rxjs';
import { AuthService } from '#core';
import { ColorPickerService } from '#decks/components';
import { type Deck, DecksService, DeckTagsService, type TagPref } from '#decks/core';
import { signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import { LoginButtonComponent } from '#shell/services';
import { NotificationBlockComponent, PromptsService } from '#ui';
import { TagRowComponent } from './tag-row-component';

/**
 * Upper limit for the default tags that stand in while no built-in tag is in use.
 */
const DEFAULT_FORMATS_SHOWN = 8;

/** Chooses which decks the overview shows, and recolours, renames and deletes their tags. */
@Component({
  selector: 'app-decks-manage-tags',
  imports: [
    IonButton,
    IonIcon,
    LoginButtonComponent,
    NotificationBlockComponent,
    TagRowComponent,
    TemplateDetailComponent,
  ],
  templateUrl: './decks-manage-tags-page.html',
  styleUrl: '../side-page.css',
  styles: 'h3 ion-icon { float: inline-end; color: var(--q-text-3) }',
})
export class DecksManageTagsPage {
  private readonly colorPicker = inject(ColorPickerService);
  private readonly decks = inject(DecksService);
  private readonly prompts = inject(PromptsService);
  protected readonly tags = inject(DeckTagsService);

  protected readonly user = inject(AuthService).user;
  private readonly activeDecks = signalOf(this.decks.query.selectActiveDecks$);
  protected readonly modeTags = signalOf(this.tags.getModeTags$());
  protected readonly binaryTags = signalOf(this.tags.getBinaryTags$());
  protected readonly customTags = signalOf(this.tags.getActiveCustomTags$());
  /**
   * Each emission of all tags subscribes afresh to the active built-in ones. Three tags in use
   * give those three; none in use gives the first eight defaults, so that the group isn't empty.
   */
  protected readonly formatTags = signalOf(
    this.tags.getAll$().pipe(
      switchMap(() => this.tags.getActiveBuiltinTags$()),
      map((used) =>
        used.length ? used : this.tags.getDefaultDisplayTags().slice(0, DEFAULT_FORMATS_SHOWN),
      ),
    ),
  );

  constructor() {
    addIcons({ pricetags });
    const { tags } = this;
    // One subscription runs all four streams for their side effects, and an error that escaped
    // from one would end them all. `concatMap` holds back a second colour request until the first
    // picker is done; `mergeMap` doesn't make renames wait.
    merge(
      tags.getPopulation$().pipe(map((decks) => tags.updateTagsPrefs(decks))),
      tags.onRequestColorChange.pipe(concatMap((tag) => this.changeColor(tag))),
      tags.onRequestRename.pipe(mergeMap((tag) => this.rename(tag))),
      tags.onRequestDeletion.pipe(map((tag) => this.sync(tags.deleteTag(this.activeDecks(), tag)))),
    )
      .pipe(takeUntilDestroyed())
      .subscribe();
  }

  private async changeColor({ name, color, bgcolor }: TagPref): Promise<void> {
    const pair = await this.colorPicker.chooseColor({ selectedColor: { color, bgcolor } });
    // The tag is looked up again by name, because the one in the request may be out of date once
    // the picker closes. The chosen pair goes last so that it replaces the old colours.
    if (pair) this.tags.save({ ...this.tags.getTag(name), ...pair });
  }

  private async rename(tag: TagPref): Promise<void> {
    const name = await this.prompts
      .promptValue({
        header: 'Rename tag',
        message: `Enter new name for '${tag.name}'.`,
        input: { value: tag.name },
        allowBlank: true,
      })
      .catch(PromptsService.consumeCancel());
    // The prompt accepts a blank, which is ignored here just like a cancel. Trimming serves only
    // this test; the name is passed on as typed.
    if (name?.trim()) this.sync(this.tags.renameTag(this.activeDecks(), tag, name));
  }

  /**
   * Takes the decks that a rename or deletion changed. A tag that no deck carried gives an empty
   * list, and no sync is started.
   */
  private sync(changed: readonly Partial<Deck>[]): void {
    if (changed.length) void this.decks.syncDecks();
  }
}

export const DecksManageTagsPageModule: Routes = [{ path: '', component: DecksManageTagsPage }];
