/*
 * Keeps contents and outlets in two sets and announces each arrival and departure through a
 * subject. Lookups of a single entry go through `newest`, which reads slot and enabled state
 * afresh, so switching an entry off or on needs no new registration. The sets change before the
 * subjects fire, so a subscriber that looks something up sees the new state.
 */
import { Subject } from 'rxjs';
import { logPortal } from './log-portal';
import type { PortalContent, PortalOutlet, PortalSlot } from './portal';

/** All contents and outlets in the order in which they came. Lookups answer the newest match. */
export class PortalRegistry {
  readonly registeredPortal = new Subject<PortalContent>();
  readonly unregisteredPortal = new Subject<PortalContent>();
  readonly registeredOutlet = new Subject<PortalOutlet>();
  readonly unregisteredOutlet = new Subject<PortalOutlet>();

  private readonly portals = new Set<PortalContent>();
  private readonly outlets = new Set<PortalOutlet>();

  getPortals(filter: (portal: PortalContent) => boolean = () => true): PortalContent[] {
    return [...this.portals].filter(filter);
  }

  getOutlets(filter: (outlet: PortalOutlet) => boolean = () => true): PortalOutlet[] {
    // Filtering a copy lets callers register or unregister outlets while they loop over the
    // result.
    return [...this.outlets].filter(filter);
  }

  getPortal(slot: PortalSlot): PortalContent | null {
    return newest(this.portals, slot);
  }

  getOutlet(slot: PortalSlot): PortalOutlet | null {
    return newest(this.outlets, slot);
  }

  getEnabledPortal(slot: PortalSlot): PortalContent | null {
    return newest(this.portals, slot, (portal) => portal.isEnabled());
  }

  getEnabledOutlet(slot: PortalSlot): PortalOutlet | null {
    return newest(this.outlets, slot, (outlet) => outlet.isEnabled());
  }

  getFallbackPortal(portal: PortalContent): PortalContent | null {
    return newest(this.portals, portal.slot(), (other) => other !== portal && other.isEnabled());
  }

  registerPortal(portal: PortalContent): void {
    // A second registration neither fires an event nor makes the entry newer. To become the
    // newest, it has to be unregistered first, as a content does when its slot changes.
    if (this.portals.has(portal)) return;
    logPortal('register content', portal);
    this.portals.add(portal);
    this.registeredPortal.next(portal);
  }

  registerOutlet(outlet: PortalOutlet): void {
    if (this.outlets.has(outlet)) return;
    logPortal('register outlet', outlet);
    this.outlets.add(outlet);
    this.registeredOutlet.next(outlet);
  }

  unregisterPortal(portal: PortalContent): void {
    logPortal('unregister content', portal);
    if (this.portals.delete(portal)) this.unregisteredPortal.next(portal);
  }

  unregisterOutlet(outlet: PortalOutlet): void {
    logPortal('unregister outlet', outlet);
    if (this.outlets.delete(outlet)) this.unregisteredOutlet.next(outlet);
  }
}

function newest<T extends PortalContent | PortalOutlet>(
  entries: Set<T>,
  slot: PortalSlot,
  test: (entry: T) => boolean = () => true,
): T | null {
  // A set iterates in insertion order, so the last match is the newest. With A and then B in one
  // slot, B wins; once B is disabled, an enabled-only lookup answers A.
  return [...entries].findLast((entry) => entry.slot() === slot && test(entry)) ?? null;
}
