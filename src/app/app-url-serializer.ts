import { DefaultUrlSerializer, UrlSegmentGroup, UrlTree } from '@angular/router';
import { decodeLeniently } from '#core';

/** A path segment, a name or a value. */
const PIECE = /[^/?#&=;()]+/g;

/** A "(detail:…)" whose brackets a chat or an article has encoded. */
const ENCODED_OUTLET = /^([^?#()]*)%28(detail|tools|modal)(?::|%3A)([^?#()]*)%29/i;

/** What follows a link in its sentence, and was taken for the end of the path. */
const END_OF_SENTENCE = /^([^?#]*\w)[.,:!'*\]]+(?=$|[?#])/;

/** Reads and writes the URLs of the application. */
export class AppUrlSerializer extends DefaultUrlSerializer {
  /** A typed "?q=100%" keeps its percent sign, where the router would give the whole URL up. */
  override parse(url: string): UrlTree {
    const escapeStrays = (piece: string) =>
      decodeLeniently(piece) === piece ? piece.replaceAll('%', '%25') : piece;
    const meant = url.replace(END_OF_SENTENCE, '$1').replace(ENCODED_OUTLET, '$1($2:$3)');
    return super.parse(meant.replace(PIECE, escapeStrays));
  }

  /** Leaves out the hidden loader outlet, which so reaches no link and no entry of the history. */
  override serialize(tree: UrlTree): string {
    const { loader, ...shown } = tree.root.children;
    if (!loader) return super.serialize(tree);
    const root = new UrlSegmentGroup(tree.root.segments, {});
    // Assigned, since the constructor would take the outlets away from the router's own tree.
    root.children = shown;
    return super.serialize(new UrlTree(root, tree.queryParams, tree.fragment));
  }
}
