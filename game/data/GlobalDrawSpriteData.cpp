/*
 * Finds the sprite for an item or a booster and fetches it through the sprite cache. Text passes
 * through up to three steps, the item's own sprite, the table of common names and finally the text
 * itself, while a booster has to be in its table.
 */
#include "game/data/GlobalDrawSpriteData.h"

#include "foundation/caches/CacheHelpers.h"
#include "game/data/Items.h"
#include "game/Prelude.h"

using Q7NModule::ResourceCacheSystem::SpriteCacheHelper;

const std::map<BoosterType, std::string_view> GlobalDrawSpriteData::BoosterSpriteNames{
    {BoosterType::LINE, "icon_booster_lineblock"},  {BoosterType::BOMB, "icon_booster_bomb"},
    {BoosterType::RAINBOW, "icon_booster_rainbow"}, {BoosterType::HAMMER, "booster_hammer"},
    {BoosterType::HORIZONTAL, "booster_remove_h"},  {BoosterType::VERTICAL, "booster_remove_v"},
    {BoosterType::MINIBOMB, "booster_minibomb"},    {BoosterType::MAGICGLOVE, "booster_glove"},
};

// The map holds views and owns no text, so keys and values have to be literals or something else
// that outlives it.
const std::map<std::string_view, std::string_view> GlobalDrawSpriteData::CommonSpriteNames{
    {"sugarbundle", "coin_image_01"},  {"honeybundle", "coin_image_01"},  {"jellybundle", "coin_image_02"},
    {"candybundle", "coin_image_02"},  {"zafflebundle", "coin_image_03"}, {"marshmallowbundle", "coin_image_03"},
    {"coin1000", "coin_image_01"},     {"coin5000", "coin_image_01"},     {"coin10000", "coin_image_01"},
    {"coin25000", "coin_image_01"},    {"coin50000", "coin_image_01"},    {"coin100000", "coin_image_01"},
    {"santa'sgift", "santasgift"},     {"dailySpin", "icon_spin"}, // turns of the daily wheel
    {"rocket", "ui_item_linebreaker"}, {"spell_book", "ui_item_book"}, // from a team's chest
};

Ref<Sprite> GlobalDrawSpriteData::Get(std::string_view id)
{
    // This comes first, so a row in CommonSpriteNames has no effect for an id whose ItemKind names
    // a sprite.
    if (const std::string_view sprite = ItemKind::Of(id).sprite; !sprite.empty()) return SpriteCacheHelper::Get(sprite);
    const auto found = CommonSpriteNames.find(id);
    return SpriteCacheHelper::Get(found == CommonSpriteNames.end() ? id : found->second);
}

Ref<Sprite> GlobalDrawSpriteData::Get(BoosterType boosterType)
{
    const auto found = BoosterSpriteNames.find(boosterType);
    // NONE has no row and fails this check, as would a new BoosterType until it is added to the
    // table.
    if (!Assertion::Check(found != BoosterSpriteNames.end(), "(Get) boosterType 을 BoosterSpriteNames 에 추가 필요")) return nullptr;
    return SpriteCacheHelper::Get(found->second);
}
