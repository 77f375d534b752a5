#include "game/boosters/BoosterData.h"

#include "engine/core/Random.h"
#include "game/data/Items.h"
#include "game/Prelude.h"
#include "game/rules/abilities/PlayBoosters.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "match3/abilities/SwitchAbility.h"

using namespace Custom;

namespace
{

/// The English name is its own key in the string tables.
struct BoosterWords
{
    BoosterType type;
    std::string_view itemId, name, description;
};

constexpr BoosterWords boosterWords[] = {
    {BoosterType::HAMMER, ItemId::Hammer, "Zivir Ezerud", "Tap any item to remove it!"},
    {BoosterType::HORIZONTAL, ItemId::HoneyBrush, "Honey Brush", "Tap any item to remove\neverything in that row!"},
    {BoosterType::VERTICAL, ItemId::HoneyStick, "Honey Stick", "Tap any item to remove\neverything in that column!"},
    {BoosterType::MINIBOMB, ItemId::MiniBomb, "Sugar Bomb", "Tap any item to remove\neverything around!"},
    {BoosterType::MAGICGLOVE, ItemId::MagicGlove, "Magic Glove", "Swap two adjacent candies\nwithout losing a move!"},
    {BoosterType::LINE, ItemId::Line, "Line Breaker", "Start the level with\na Line Breaker"},
    {BoosterType::BOMB, ItemId::Bomb, "Bomb", "Start the level with\na Bomb"},
    {BoosterType::RAINBOW, ItemId::Rainbow, "Rainbow", "Start the level with\na Rainbow"},
};

const BoosterWords* WordsOf(BoosterType type)
{
    const auto found = std::ranges::find(boosterWords, type, &BoosterWords::type);
    return found == std::end(boosterWords) ? nullptr : found;
}

}

BoosterData::BoosterData()
{
    const auto addPlayBooster = [this](BoosterType type, Ref<Ability> ability, std::string_view effectName)
    {
        playBoosterInfos.push_back(New<PlayBoosterInfo>(type, UnlockLevelOf(type), BoosterExtension::ToItemId(type), ability, effectName));
        boosterInfos.push_back(playBoosterInfos.back());
    };
    addPlayBooster(BoosterType::HAMMER, New<CustomPlayBoosterHammerAbility>(false), "BoosterHammer");
    addPlayBooster(BoosterType::HORIZONTAL, New<CustomPlayBoosterLineAbility>(LineDirection::HORIZONTAL), "HoneyBrush");
    addPlayBooster(BoosterType::VERTICAL, New<CustomPlayBoosterLineAbility>(LineDirection::VERTICAL), "HoneyStick");
    addPlayBooster(BoosterType::MINIBOMB, New<CustomPlayBoosterMiniBombAbility>(1), "MiniBomb");
    addPlayBooster(BoosterType::MAGICGLOVE, New<SwitchAbility>(), "MagicGlove");
    for (const BoosterType type : ReadyBoosterTypes)
        boosterInfos.push_back(New<BoosterInfo>(type, UnlockLevelOf(type), BoosterExtension::ToItemId(type)));
}

Ptr<BoosterInfo> BoosterData::Find(BoosterType type) const
{
    for (const Ref<BoosterInfo>& info : boosterInfos)
        if (info->type == type) return info;
    return nullptr;
}

std::string BoosterData::GetBoosterName(BoosterType type)
{
    if (const BoosterWords* words = WordsOf(type)) return Localized(words->name);
    Q7NLogger::LogError("(BoosterData.GetBoosterName) Cannot Find Booster Name!! {0}", NameOf(type));
    return "";
}

std::string BoosterData::GetDescription(BoosterType type)
{
    if (const BoosterWords* words = WordsOf(type))
        return LocalizationHelper::GetString(fmt::format("Custom_Description_{0}", NameOf(type)), words->description);
    Q7NLogger::LogError("(BoosterData.GetDescription) Cannot Find Booster Description!! {0}", NameOf(type));
    return "";
}

BoosterType BoosterData::GetRandomFreeBoosterType() { return FreeBoosterAt(Random::Value()); }

BoosterType BoosterData::FreeBoosterAt(float share)
{
    float sum = 0;
    for (const auto& [boosterType, probability] : FreeBoosters)
    {
        sum += probability;
        if (share <= sum) return boosterType;
    }
    return std::rbegin(FreeBoosters)->boosterType;
}

BoosterType BoosterData::FindBoosterByAbility(const Ability* ability) const
{
    for (const Ref<PlayBoosterInfo>& info : playBoosterInfos)
        if (info->ability.Get() == ability) return info->type;
    return BoosterType::NONE;
}

BoosterType BoosterData::FindBoosterByItemId(std::string_view itemId) const
{
    for (const Ref<BoosterInfo>& info : boosterInfos)
        if (info->inventoryItemId == itemId) return info->type;
    return BoosterType::NONE;
}

std::vector<Ref<Entity>> BoosterData::GetReadyBoosterEntities(BoosterIndex index)
{
    switch (index)
    {
    case BoosterIndex::START_WITH_LINE_PIECE:
        return {New<CustomLinePiece>(Random::Value() < 0.5f ? LineDirection::HORIZONTAL : LineDirection::VERTICAL)};
    case BoosterIndex::START_WITH_BOMB_PIECE: return {New<CustomBombPiece>()};
    case BoosterIndex::START_WITH_RAINBOW_PIECE: return {New<CustomRainbowPiece>(0)};
    default: return {};
    }
}

std::string_view BoosterExtension::ToItemId(BoosterType type) { return WordsOf(type) ? WordsOf(type)->itemId : ""; }

BoosterIndex BoosterExtension::ToBoosterIndex(BoosterType type)
{
    switch (type)
    {
    case BoosterType::LINE: return BoosterIndex::START_WITH_LINE_PIECE;
    case BoosterType::BOMB: return BoosterIndex::START_WITH_BOMB_PIECE;
    case BoosterType::RAINBOW: return BoosterIndex::START_WITH_RAINBOW_PIECE;
    default:
        Q7NLogger::LogError("(BoosterExtension.ToBoosterIndex) Cannot Convert Booster Type!! {0}", NameOf(type));
        return BoosterIndex::START_WITH_LINE_PIECE;
    }
}

BoosterType BoosterExtension::ToBoosterType(BoosterIndex index)
{
    for (const BoosterType type : BoosterData::ReadyBoosterTypes)
        if (ToBoosterIndex(type) == index) return type;
    return BoosterType::NONE;
}
