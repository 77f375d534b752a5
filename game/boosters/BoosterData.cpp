/*
 * Holds the fixed facts about the boosters in two tables, one for words and item ids and one for
 * the pieces that ready boosters become. The constructor builds the catalogue of info objects from
 * them, and the lookups translate between type, item id, ability, board index and piece. Searches
 * that find nothing give null, NONE or an empty result, except ToBoosterIndex, which falls back to
 * the line piece.
 */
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

// Searched by type, so the order of the rows does not matter. A type without a row has no item id,
// and asking for its name or description logs an error.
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
    // The end of the array is turned into null here, so callers can test the pointer.
    return found == std::end(boosterWords) ? nullptr : found;
}

/// What a ready booster is on the board.
struct StartPiece
{
    BoosterType type;
    BoosterIndex index;
    EntityIndex kind;
    Ref<Entity> (*make)();
};

constexpr StartPiece startPieces[] = {
    {BoosterType::LINE, BoosterIndex::START_WITH_LINE_PIECE, EntityIndex::LINE_PIECE,
     []() -> Ref<Entity> { return New<CustomLinePiece>(Random::Value() < 0.5f ? LineDirection::HORIZONTAL : LineDirection::VERTICAL); }},
    {BoosterType::BOMB, BoosterIndex::START_WITH_BOMB_PIECE, EntityIndex::BOMB_PIECE,
     []() -> Ref<Entity> { return New<CustomBombPiece>(); }},
    {BoosterType::RAINBOW, BoosterIndex::START_WITH_RAINBOW_PIECE, EntityIndex::RAINBOW_PIECE,
     []() -> Ref<Entity> { return New<CustomRainbowPiece>(0); }},
};
// Fails the build when a type is added to ReadyBoosterTypes without its row here, or when the two
// orders differ.
static_assert(std::ranges::equal(startPieces, BoosterData::ReadyBoosterTypes, {}, &StartPiece::type));

// Searches by whichever field is passed, so one table serves type, index and piece kind alike.
template <class T> const StartPiece* FindStartPiece(T StartPiece::* field, T value)
{
    const auto found = std::ranges::find(startPieces, value, field);
    return found == std::end(startPieces) ? nullptr : found;
}

}

BoosterData::BoosterData()
{
    // Puts the same object into both lists, so a button stored in its boosterHandler is seen
    // whether the info is reached through playBoosterInfos or boosterInfos.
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
    // Ready boosters have no ability or effect here, so they go into the general list alone and
    // FindBoosterByAbility cannot return them.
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
    // Unlike the name, the description has a key built from the type's name, and the English text
    // is passed along with it.
    if (const BoosterWords* words = WordsOf(type))
        return LocalizationHelper::GetString(fmt::format("Custom_Description_{0}", NameOf(type)), words->description);
    Q7NLogger::LogError("(BoosterData.GetDescription) Cannot Find Booster Description!! {0}", NameOf(type));
    return "";
}

BoosterType BoosterData::GetRandomFreeBoosterType() { return FreeBoosterAt(Random::Value()); }

BoosterType BoosterData::FreeBoosterAt(float share)
{
    // Walks the running sum of the shares: 0.49 for the line, 0.98 with the bomb, about 1 with the
    // rainbow. A draw of 0.3 gives LINE, 0.7 passes the first sum and gives BOMB, and 0.99 gives
    // RAINBOW. A draw equal to a sum still belongs to that entry.
    float sum = 0;
    for (const auto& [boosterType, probability] : FreeBoosters)
    {
        sum += probability;
        if (share <= sum) return boosterType;
    }
    // Reached when the draw lies above the total, which float rounding can leave slightly off 1;
    // the last entry then takes it.
    return std::rbegin(FreeBoosters)->boosterType;
}

BoosterType BoosterData::FindBoosterByAbility(const Ability* ability) const
{
    // Compares addresses, not contents, so an equal ability that is another object gives NONE.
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
    // Calls the row's maker anew, so each call gives a fresh piece, and a line piece draws its
    // direction again with even chances.
    if (const StartPiece* piece = FindStartPiece(&StartPiece::index, index)) return {piece->make()};
    return {};
}

BoosterType BoosterData::FindReadyBoosterByPiece(const Entity& piece)
{
    // Goes by the kind of piece alone, so a line piece gives LINE whichever direction it has.
    const StartPiece* found = FindStartPiece(&StartPiece::kind, piece.Index());
    return found ? found->type : BoosterType::NONE;
}

std::string_view BoosterExtension::ToItemId(BoosterType type) { return WordsOf(type) ? WordsOf(type)->itemId : ""; }

BoosterIndex BoosterExtension::ToBoosterIndex(BoosterType type)
{
    if (const StartPiece* piece = FindStartPiece(&StartPiece::type, type)) return piece->index;
    Q7NLogger::LogError("(BoosterExtension.ToBoosterIndex) Cannot Convert Booster Type!! {0}", NameOf(type));
    return BoosterIndex::START_WITH_LINE_PIECE;
}

BoosterType BoosterExtension::ToBoosterType(BoosterIndex index)
{
    const StartPiece* piece = FindStartPiece(&StartPiece::index, index);
    return piece ? piece->type : BoosterType::NONE;
}
