/*
 * Gives screens one place to ask for shared pictures, by item id, by booster or by one of the
 * constants. The two tables and the lookups are in the .cpp, while the constants are plain sprite
 * names that can be handed to the text form of Get.
 */
#pragma once

#include "engine/drawing/Sprite.h"
#include "game/data/BoosterType.h"
#include "game/Prelude.h"

/// Which sprite draws an item, a booster or one of the shared widgets.
struct GlobalDrawSpriteData
{
    /// Of an item's id; any other text is taken as a sprite's name. Empty, and logged, when there is none.
    static Ref<Sprite> Get(std::string_view id);
    // Null for a type without a row in BoosterSpriteNames, such as NONE.
    static Ref<Sprite> Get(BoosterType boosterType);

    // Both maps are filled during static initialisation, whose order between .cpp files is not
    // fixed, so a static object elsewhere must not read them while it is being built.
    static const std::map<BoosterType, std::string_view> BoosterSpriteNames;
    // Keys are compared by exact text, upper and lower case included: "dailySpin" is found,
    // "dailyspin" is not.
    static const std::map<std::string_view, std::string_view> CommonSpriteNames; // of goods and prizes without an ItemKind

    // None of these constants is a key of CommonSpriteNames, so Get passes them on unchanged
    // unless an ItemKind names a sprite for the same text.
    static constexpr std::string_view HeartBrokenIconId = "heart_broken";
    static constexpr std::string_view StarIconId = "star_shadow";
    static constexpr std::string_view GreenLongButtonId = "btn_long_green";
    static constexpr std::string_view GrayLongButtonId = "btn_long_gray";
    static constexpr std::string_view RibbonBackBlue = "ribbon_back_blue";
    static constexpr std::string_view RibbonFrontBlue = "ribbon_front_blue";
    static constexpr std::string_view RibbonBackRed = "ribbon_back_red";
    static constexpr std::string_view RibbonFrontRed = "ribbon_front_red";
    static constexpr std::string_view PiggyIconNormal = "img_piggy_01";
    static constexpr std::string_view PiggyIconFull = "img_piggy_02";
    static constexpr std::string_view IconTitleBgEmpty = "bg_icon_title";
    static constexpr std::string_view IconTitleBgPurple = "bg_icon_title_purple";
    static constexpr std::string_view IconTitleBgGreen = "bg_icon_title_green";
    static constexpr std::string_view SeasonPassRankViewBgPurple = "step_bg_purple";
    static constexpr std::string_view SeasonPassRankViewBgSummer = "step_bg_summer";
    static constexpr std::string_view SeasonPassRankViewBgGreen = "step_bg_green";
    // A tail's name cannot be derived from its background's: blue, pp and red only insert "tip",
    // but pink goes with "content_bg_tip_challenge".
    static constexpr std::string_view BubbleBgBlue = "content_bg_blue";
    static constexpr std::string_view BubbleTailBlue = "content_bg_tip_blue";
    static constexpr std::string_view BubbleBgPurple = "content_bg_pp";
    static constexpr std::string_view BubbleTailPurple = "content_bg_tip_pp";
    static constexpr std::string_view BubbleBgRed = "content_bg_red";
    static constexpr std::string_view BubbleTailRed = "content_bg_tip_red";
    static constexpr std::string_view BubbleBgPink = "content_bg_pink";
    static constexpr std::string_view BubbleTailPink = "content_bg_tip_challenge";
    static constexpr std::string_view LogoutIconFacebook = "icn_faceBook";
    static constexpr std::string_view LogoutIconApple = "icn_apple";
    // Also the picture of "jellybundle" and "candybundle" in CommonSpriteNames, but written out
    // separately, so a change there does not reach this one.
    static constexpr std::string_view BigCoin = "coin_image_02";
};
