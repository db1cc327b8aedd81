/*
 * Builds a tree of named access rules, grouped by area of the program. Each leaf comes from one
 * helper, which joins a name with optional conditions, and conditions that several rules need are
 * kept as constants and combined by spreading. Nothing is decided here: the rules are plain data
 * for whoever evaluates them, so a changed constant alters every rule built on it.
 */
import type { AccessRule } from './access-rule';

/**
 * The const assertion keeps the type as the literal "admin" instead of any string.
 */
export const ROLES = { ADMIN: 'admin' } as const;

/**
 * Spread together with OWNER for the two privacy rules, which thus carry the role and the owner
 * conditions side by side.
 */
const ADMINS = { rolesRequired: ROLES.ADMIN };
/**
 * Three rules share this one array, as spreading copies only the outer object. Changing it in
 * place would change them all.
 */
const TESTERS = { rolesAllowed: [ROLES.ADMIN, 'beta'] };
/**
 * Used alone for tagging decks and as a part of the privacy and edit rules, so a condition added
 * here reaches five rules.
 */
const OWNER = { userId: true, userIdRefCanBeNil: true };
/**
 * Differs from OWNER by a single condition, and only the rules for editing a binder or a deck use
 * it. Tagging decks and managing privacy go without.
 */
const OWNER_OR_VISITOR = { ...OWNER, userIdRefNilIfUnauthenticated: true };

/**
 * The type parameter keeps the exact shape of the conditions, so each rule's type shows just the
 * fields it was given. Left out, they add nothing, as spreading undefined is allowed:
 * rule('cards_add_tags') gives { name: 'cards_add_tags' }.
 */
function rule<Conditions extends Omit<AccessRule, 'name'>>(name: string, conditions?: Conditions) {
  // The conditions are spread last, so a name among them would replace the first argument; the
  // constraint on their type leaves that field out.
  return { name, ...(conditions as Conditions) };
}

/** Everything that can be allowed or refused, by area. */
export const ACCESS_ACTIONS = {
  admin: { USE_ADMIN_TOOLS: rule('admin_tools', ADMINS) },
  arena: { CONNECT: rule('arena_connect_account', { denyAll: true }) },
  cards: {
    DATA: { DOWNLOAD: rule('cards_data_download') },
    GENERAL: {
      ADD_TAGS: rule('cards_add_tags'),
      ADJUST_SIZE: rule('cards_general_adjust_size', TESTERS),
      ADVANCED_SEARCH: rule('cards_general_advanced_search'),
      EDIT_DETAILS: rule('cards_edit_card_details'),
      PREFER_ORIGINAL_PRINTINGS: rule('cards_general_prefer_original'),
      USE_UNRELEASED: rule('cards_general_use_unreleased'),
      VIEW_FULL_IMG_DETAILS: rule('cards_general_view_full_image'),
    },
    PRICES: { VIEW_DETAILED_TRENDS: rule('cards_prices_view_detailed_trends') },
    PURCHASE: {
      CARDHOARDER: rule('cards_purchase_cardhoarder'),
      CARDKINGDOM: rule('cards_purchase_cardkingdom'),
      CARDMARKET: rule('cards_purchase_cardmarket'),
      TCGPLAYER: rule('cards_purchase_tcgplayer'),
    },
    SYNERGIES: { ADD: rule('cards_synergies_add'), VIEW: rule('cards_synergies_view') },
  },
  collection: {
    ADD_BINDER: rule('collection_add_binder'),
    ADD_CARDS: rule('collection_binder_add_cards'),
    ADD_ENTRIES: rule('collection_binder_add_entries'),
    EDIT_BINDER: rule('collection_edit_binder', OWNER_OR_VISITOR),
    MANAGE_PRIVACY: rule('collection_edit_binder_privacy', { ...ADMINS, ...OWNER }),
    TAG_BINDERS: rule('collection_tag_binder'),
    TRENDS: { VIEW: rule('collection_trends_view') },
  },
  decks: {
    ADD_DECK: rule('decks_add_deck'),
    ANALYSIS: {
      VIEW_RECOMMENDED: rule('decks_analysis_view_recommended_cards'),
      VIEW_SCORES: rule('decks_analysis_view_scores'),
    },
    EDIT: { VIEW_CHANGES: rule('decks_edit_view_change_history') },
    EDIT_DECK: rule('decks_edit_deck', OWNER_OR_VISITOR),
    GROUP_CARDS_BY_TAGS: rule('decks_group_cards_by_tags'),
    IMPORT: rule('decks_import_deck'),
    MANAGE_PRIVACY: rule('decks_edit_deck_privacy', { ...ADMINS, ...OWNER }),
    SAVE_TO_DECKS: rule('decks_save_deck', {
      authenticationRequired: true,
      deniedMessage: 'You must be logged in to quick-add decks.',
    }),
    SIMULATE: {
      ADD_LOCAL_DECK: rule('decks_simulations_add_local_deck'),
      BEGIN: rule('decks_simulations_begin'),
      CREATE_TOKENS: rule('decks_simulations_create_tokens'),
      JOIN: rule('decks_simulations_join', TESTERS),
      LINK: rule('decks_simulations_link', ADMINS),
      LIST: rule('decks_simulations_list'),
      SAVE: rule('decks_simulations_save'),
      STREAM: rule('decks_simulations_stream', ADMINS),
      USE_ACTIONS: rule('decks_simulations_use_actions'),
    },
    TAG_DECKS: rule('decks_tag_decks', OWNER),
    USE_AS_INVENTORY: rule('decks_enable_inventory'),
    VIEW_EMBED: rule('decks_view_embed'),
  },
  events: {
    TOURNEYS: {
      ADD_PLAYERS: rule('events_tourneys_add_players'),
      HOST: rule('events_tourneys_host'),
      INVITE: rule('events_tourneys_invite', { rolesAllowed: [ROLES.ADMIN] }),
      JOIN: rule('events_tourneys_join', { rolesAllowed: [ROLES.ADMIN] }),
      LIST: rule('events_tourneys_list'),
    },
  },
  general: {
    ACCESS_BETA: rule('general_access_beta', TESTERS),
    INSTALL_PWA: rule('general_install_pwa'),
    SEND_FEEDBACK: rule('general_send_feedback'),
    SET_DEFAULT_LANDING_SCREEN: rule('general_set_default_landing_screen'),
  },
  life: { COUNTER: { REUSE_SETTINGS: rule('life_counter_reuse_settings') } },
  trade: {
    USE_TRADE_TOOL: rule('trade_tools'),
    USE_TRADE_TOOL_ADVANCED: rule('trade_tools_advanced'),
  },
};
