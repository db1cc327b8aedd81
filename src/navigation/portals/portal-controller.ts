/*
 * Pairs contents with outlets by slot name. The registry knows which ends exist and which is
 * newest, and the outlet's own `attach` and `detach` do the moving. Both ends register here before
 * they ask to be paired, and pairing picks the newest end that is enabled at that moment. What is
 * shown is not recorded here, since each outlet's `portal` holds it.
 */
import { Service } from '@angular/core';
import { logPortal } from './log-portal';
import type { PortalContent, PortalOutlet, PortalSlot } from './portal';
import { PortalRegistry } from './portal-registry';

/** Decides which content is shown in which outlet. */
@Service()
export class PortalController {
  readonly registry = new PortalRegistry();

  /** Pairs the newest enabled outlet of a slot with its newest enabled content. */
  attach(slot: PortalSlot): void {
    const portal = this.registry.getEnabledPortal(slot);
    if (portal) this.attachPortal(portal);
  }

  /** Fills a free outlet, taking the content away from wherever it is shown. */
  attachOutlet(outlet: PortalOutlet): void {
    const portal = this.registry.getEnabledPortal(outlet.slot());
    if (portal && !outlet.isAttached()) outlet.attach(portal);
  }

  /**
   * Replaces whatever the outlet shows. A caller that must not push another content out has to ask
   * `isAttached` first.
   */
  attachPortal(portal: PortalContent): void {
    const outlet = this.registry.getEnabledOutlet(portal.slot());
    if (outlet) outlet.attach(portal);
    else logPortal('no outlet for', portal);
  }

  /**
   * Empties every outlet of the slot and, unlike `detachPortal`, puts no fallback in.
   */
  detach(slot: PortalSlot): void {
    for (const outlet of this.outletsOf(slot)) outlet.detach();
  }

  detachOutlet(outlet: PortalOutlet): void {
    outlet.detach();
  }

  /** Takes a content out of its outlet, which then shows the next best of the slot. */
  detachPortal(portal: PortalContent): void {
    const outlet = this.registry.getEnabledOutlet(portal.slot());
    if (outlet?.portal !== portal) return;
    outlet.detach();
    // The content just taken out is still registered and may be enabled, so a plain lookup could
    // pick it again at once.
    const fallback = this.registry.getFallbackPortal(portal);
    if (fallback) outlet.attach(fallback);
  }

  disableAllOutlets(slot: PortalSlot): void {
    for (const outlet of this.outletsOf(slot)) outlet.enable(false);
  }

  disableOtherOutlets(kept: PortalOutlet): void {
    for (const outlet of this.outletsOf(kept.slot())) if (outlet !== kept) outlet.enable(false);
  }

  /**
   * Outlets that show another content, or none, receive the data too.
   */
  emit(slot: PortalSlot, portal: PortalContent, data: unknown): void {
    for (const outlet of this.outletsOf(slot)) outlet.receiveDataEvent({ portal, outlet, data });
  }

  isAttached(slot: PortalSlot): boolean {
    return this.outletsOf(slot).some((outlet) => outlet.isAttached());
  }

  getOutlet(slot: PortalSlot): PortalOutlet | null {
    return this.registry.getOutlet(slot);
  }

  getPortal(slot: PortalSlot): PortalContent | null {
    return this.registry.getPortal(slot);
  }

  registerOutlet(outlet: PortalOutlet): void {
    this.registry.registerOutlet(outlet);
  }

  unregisterOutlet(outlet: PortalOutlet): void {
    this.registry.unregisterOutlet(outlet);
  }

  registerPortal(portal: PortalContent): void {
    this.registry.registerPortal(portal);
  }

  unregisterPortal(portal: PortalContent): void {
    this.registry.unregisterPortal(portal);
  }

  private outletsOf(slot: PortalSlot): PortalOutlet[] {
    return this.registry.getOutlets((outlet) => outlet.slot() === slot);
  }
}
