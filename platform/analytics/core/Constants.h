/*
 * Defines the channel set that routes an event and the texts used as event and parameter names.
 * Each channel is one bit, so a caller joins channels with | and Overlap tells whether two sets
 * share one. The names are grouped in structs by who sends or understands them, and the same
 * member name can stand for different texts: PURCHASE is "purchase", "AEO_PURCHASE",
 * "AEO_PURCHASE_CV30" or "af_purchase", depending on the struct. The struct must therefore be
 * chosen along with the name. Everything here is a compile-time constant, so there is no state and
 * no order of calls.
 */
#pragma once

#include <string>

namespace Q7NPlatform::AnalyticsBase
{

/// The channels: the log server, Firebase and the attribution service. A sender has one; a caller chooses any of them.
enum class ANALYTICS_TYPE { NONE = 0, STRANNIC = 1, FIREBASE = 2, APPSFLYER = 4, ALL = 7 };

// An enum class has no | of its own, so the numbers are joined and cast back: FIREBASE | APPSFLYER
// is 2 | 4 = 6. A further channel would need the next free bit, 8, a larger ALL, and a names table
// in format_as that grows from 8 to 16 entries.
constexpr ANALYTICS_TYPE operator|(ANALYTICS_TYPE a, ANALYTICS_TYPE b) { return ANALYTICS_TYPE(int(a) | int(b)); }
// True when at least one channel is in both sets: 3 and 2 share FIREBASE, while 3 and 4 share
// nothing. NONE overlaps with nothing, not even with ALL, because 0 & 7 is 0.
constexpr bool Overlap(ANALYTICS_TYPE a, ANALYTICS_TYPE b) { return (int(a) & int(b)) != 0; }

/// "STRANNIC, FIREBASE"
std::string format_as(ANALYTICS_TYPE type);

// Only a holder of names. The constants are pointers to text, so == between two of them compares
// addresses; compare through std::string or std::string_view to compare the words.
struct Constants
{
    // 1 | 2 = 3, so APPSFLYER is left out and an event meant for it has to name it. The operator
    // has to be constexpr and declared above for this line to compile.
    static constexpr ANALYTICS_TYPE DEFAULT_ANALYTICS_TYPE = ANALYTICS_TYPE::STRANNIC | ANALYTICS_TYPE::FIREBASE;
    static constexpr int MAX_FUNNEL_LEVEL = 5;
    // In such a list each further name needs its own star, because only "const char" is shared
    // between the declarators. Without the star the name would be a single character and the text
    // could not initialize it.
    static constexpr const char *SESSION_EVENT = "session", *ACCOUNT_DELETION = "account_deletion", *ENTER_LEVEL = "enter_level",
                                *CLEARED_LEVEL = "cleared_level";
    static constexpr const char *AGREED_AD_TARGETING = "agreed_ad_targeting", *AGREED_TOS = "agreed_tos", *VID = "vid", *IV = "iv",
                                *IT = "it", *V = "v";

    /// The keys of the counted action events.
    struct AEO_Events
    {
        // The texts do not simply repeat the member names: FIRSTDAY_PLAY_TIME is "AEO_SKAN" and
        // VIDEO is "AEO_RVADS". Search for both forms before changing one.
        static constexpr const char *FIRSTDAY_PLAY_TIME = "AEO_SKAN", *PLAY_TIME = "AEO_PTIME", *SESSION = "AEO_SESS",
                                    *CLEAR_LEVEL = "AEO_LEVEL", *CONTINUE = "AEO_CONT", *INTERSTITIAL = "AEO_INADS", *VIDEO = "AEO_RVADS",
                                    *PURCHASE = "AEO_PURCHASE", *GAIN_COIN_PRICE = "AEO_GETC", *USE_COIN_PRICE = "AEO_USEC";
    };

    /// The keys of their conversion-value events.
    struct AEO_CV30_Events
    {
        // Each text is that of the same member in AEO_Events with "_CV30" added, as "AEO_SESS"
        // becomes "AEO_SESS_CV30". Keep the two lists in step when adding a pair.
        // FIRSTDAY_PLAY_TIME has no partner here.
        static constexpr const char *PLAY_TIME = "AEO_PTIME_CV30", *SESSION = "AEO_SESS_CV30", *CLEAR_LEVEL = "AEO_LEVEL_CV30",
                                    *CONTINUE = "AEO_CONT_CV30", *INTERSTITIAL = "AEO_INADS_CV30", *VIDEO = "AEO_RVADS_CV30",
                                    *PURCHASE = "AEO_PURCHASE_CV30", *GAIN_COIN_PRICE = "AEO_GETC_CV30", *USE_COIN_PRICE = "AEO_USEC_CV30";
    };

    /// What the store and the wallet send.
    struct IAP_Events
    {
        // PURCHASE has no prefix and equals FirRecommendEvents::PURCHASE, so by name alone the two
        // cannot be told apart. The other texts carry the prefix of their source.
        static constexpr const char *USE = "Marrowby_Use", *BUY = "Marrowby_Buy", *EARN = "Marrowby_Earn",
                                    *PREPARE_STORE = "Marrowby_PrepareStore", *PURCHASE = "purchase", *RESTORE = "Marrowby_Restore",
                                    *INITIALIZED = "IAPHelper_Initialized";
    };

    /// The attribution service's names of events and parameters.
    struct AFInAppEvents
    {
        // Events such as "af_purchase" and parameters such as "af_revenue" share this one list, so
        // the type does not stop one from being used as the other. Most texts begin with "af_",
        // but IMPRESSION is plain "impression", and TYPE, NETWORK, ZONE, STATUS and DELAY begin
        // with "ad_".
        static constexpr const char *LEVEL_ACHIEVED = "af_level_achieved", *ADD_PAYMENT_INFO = "af_add_payment_info",
                                    *ADD_TO_CART = "af_add_to_cart", *ADD_TO_WISH_LIST = "af_add_to_wishlist",
                                    *COMPLETE_REGISTRATION = "af_complete_registration", *TUTORIAL_COMPLETION = "af_tutorial_completion",
                                    *INITIATED_CHECKOUT = "af_initiated_checkout", *PURCHASE = "af_purchase", *RATE = "af_rate",
                                    *SEARCH = "af_search", *SPENT_CREDIT = "af_spent_credits",
                                    *ACHIEVEMENT_UNLOCKED = "af_achievement_unlocked", *CONTENT_VIEW = "af_content_view",
                                    *TRAVEL_BOOKING = "af_travel_booking", *SHARE = "af_share", *INVITE = "af_invite", *LOGIN = "af_login",
                                    *RE_ENGAGE = "af_re_engage", *UPDATE = "af_update",
                                    *OPENED_FROM_PUSH_NOTIFICATION = "af_opened_from_push_notification",
                                    *LOCATION_CHANGED = "af_location_changed", *LOCATION_COORDINATES = "af_location_coordinates",
                                    *ORDER_ID = "af_order_id", *LEVEL_CLEAR = "af_level_clear", *LEVEL3_CLEAR = "af_level3_clear",
                                    *IMPRESSION = "impression", *AD_CLICKED = "af_ad_clicked", *LEVEL = "af_level", *SCORE = "af_score",
                                    *SUCCESS = "af_success", *PRICE = "af_price", *CONTENT_TYPE = "af_content_type",
                                    *CONTENT_ID = "af_content_id", *CONTENT_LIST = "af_content_list", *CURRENCY = "af_currency",
                                    *QUANTITY = "af_quantity", *REGSITRATION_METHOD = "af_registration_method",
                                    *PAYMENT_INFO_AVAILIBLE = "af_payment_info_available", *MAX_RATING_VALUE = "af_max_rating_value",
                                    *RATING_VALUE = "af_rating_value", *SEARCH_STRING = "af_search_string", *DATE_A = "af_date_a",
                                    *DATE_B = "af_date_b", *DESTINATION_A = "af_destination_a", *DESTINATION_B = "af_destination_b",
                                    *DESCRIPTION = "af_description", *CLASS = "af_class", *EVENT_START = "af_event_start",
                                    *EVENT_END = "af_event_end", *LATITUDE = "af_lat", *LONGTITUDE = "af_long",
                                    *CUSTOMER_USER_ID = "af_customer_user_id", *VALIDATED = "af_validated", *REVENUE = "af_revenue",
                                    *RECEIPT_ID = "af_receipt_id", *PARAM_1 = "af_param_1", *PARAM_2 = "af_param_2",
                                    *PARAM_3 = "af_param_3", *PARAM_4 = "af_param_4", *PARAM_5 = "af_param_5", *PARAM_6 = "af_param_6",
                                    *PARAM_7 = "af_param_7", *PARAM_8 = "af_param_8", *PARAM_9 = "af_param_9", *PARAM_10 = "af_param_10",
                                    *TOTAL_CLEAR_COUNT = "af_total_clear_count", *TYPE = "ad_type", *NETWORK = "ad_network",
                                    *ZONE = "ad_zone", *STATUS = "ad_status", *DELAY = "ad_delay";
    };

    /// The events that Firebase recommends.
    struct FirRecommendEvents
    {
        // Each text is its member name in small letters. Firebase tells event names apart by case
        // and knows its recommended events by their exact spelling, so a changed text would count
        // as a custom event.
        static constexpr const char *AD_IMPRESSION = "ad_impression", *EARN_VIRTUAL_CURRENCY = "earn_virtual_currency",
                                    *JOIN_GROUP = "join_group", *LOGIN = "login", *PURCHASE = "purchase", *REFUND = "refund",
                                    *SEARCH = "search", *SELECT_CONTENT = "select_content", *SHARE = "share", *SIGN_UP = "sign_up",
                                    *SPEND_VIRTUAL_CURRENCY = "spend_virtual_currency", *TUTORIAL_BEGIN = "tutorial_begin",
                                    *TUTORIAL_COMPLETE = "tutorial_complete", *ADD_PAYMENT_INFO = "add_payment_info",
                                    *ADD_SHIPPING_INFO = "add_shipping_info", *ADD_TO_CART = "add_to_cart",
                                    *ADD_TO_WISHLIST = "add_to_wishlist", *BEGIN_CHECKOUT = "begin_checkout",
                                    *GENERATE_LEAD = "generate_lead", *REMOVE_FROM_CART = "remove_from_cart", *SELECT_ITEM = "select_item",
                                    *SELECT_PROMOTION = "select_promotion", *VIEW_CART = "view_cart", *VIEW_ITEM = "view_item",
                                    *VIEW_ITEM_LIST = "view_item_list", *VIEW_PROMOTION = "view_promotion", *LEVEL_END = "level_end",
                                    *LEVEL_START = "level_start", *LEVEL_UP = "level_up", *POST_SCORE = "post_score",
                                    *UNLOCK_ACHIEVEMENT = "unlock_achievement";
    };
};

}
