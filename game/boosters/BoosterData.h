#pragma once

#include "game/data/BoosterType.h"
#include "game/Prelude.h"
#include "match3/abilities/Ability.h"
#include "match3/model/BoosterIndex.h"

class BoosterHandler;

/// One kind of booster.
class BoosterInfo : public Object
{
public:
    BoosterInfo(BoosterType type, int minLevelIndex, std::string_view inventoryItemId)
        : type(type), inventoryItemId(inventoryItemId), minLevelIndex(minLevelIndex)
    {}
    int GetMinLevelIndex() const { return minLevelIndex; }

    const BoosterType type;
    const std::string_view inventoryItemId;
    Weak<BoosterHandler> boosterHandler; // the button that was set up for it last

private:
    int minLevelIndex;
};

/// One that is used on a tile, during a level.
class PlayBoosterInfo : public BoosterInfo
{
public:
    PlayBoosterInfo(BoosterType type, int minLevelIndex, std::string_view inventoryItemId, Ref<Gildrake::Ability> ability,
                    std::string_view effectName)
        : BoosterInfo(type, minLevelIndex, inventoryItemId), ability(std::move(ability)), effectName(effectName)
    {}

    const Ref<Gildrake::Ability> ability; // the board runs copies of it
    const std::string_view effectName; // the template of its animation
};

struct FreeBoosterInfo
{
    BoosterType boosterType;
    float probability;
};

/// The catalogue of the eight boosters. The game reaches it through BoosterHelper.
class BoosterData
{
public:
    static constexpr std::array ReadyBoosterTypes{BoosterType::LINE, BoosterType::BOMB, BoosterType::RAINBOW};
    static constexpr std::array PlayBoosterTypes{BoosterType::HAMMER, BoosterType::HORIZONTAL, BoosterType::VERTICAL, BoosterType::MINIBOMB,
                                                 BoosterType::MAGICGLOVE};
    static constexpr FreeBoosterInfo FreeBoosters[] = {
        {BoosterType::LINE, 0.49f}, {BoosterType::BOMB, 0.49f}, {BoosterType::RAINBOW, 0.02f}};

    BoosterData();
    const std::vector<Ref<BoosterInfo>>& BoosterInfos() const { return boosterInfos; }
    const std::vector<Ref<PlayBoosterInfo>>& PlayBoosterInfos() const { return playBoosterInfos; }
    Ptr<BoosterInfo> Find(BoosterType type) const;

    // In the player's language. Empty, and reported, for what is no booster.
    static std::string GetBoosterName(BoosterType type);
    static std::string GetDescription(BoosterType type);

    static BoosterType GetRandomFreeBoosterType();
    static BoosterType FreeBoosterAt(float share); // the one that a draw between 0 and 1 gives

    // NONE when there is none.
    BoosterType FindBoosterByAbility(const Gildrake::Ability* ability) const; // the catalogue's own, not a copy
    BoosterType FindBoosterByItemId(std::string_view itemId) const;
    static BoosterType FindReadyBoosterByPiece(const Gildrake::Entity& piece);

    /// New pieces, for a level to begin with.
    static std::vector<Ref<Gildrake::Entity>> GetReadyBoosterEntities(Gildrake::BoosterIndex index);

private:
    std::vector<Ref<PlayBoosterInfo>> playBoosterInfos;
    std::vector<Ref<BoosterInfo>> boosterInfos;
};

struct BoosterExtension
{
    static std::string_view ToItemId(BoosterType type); // empty for what is no booster
    static Gildrake::BoosterIndex ToBoosterIndex(BoosterType type); // of a ready booster; any other is reported, and taken for the line
    static BoosterType ToBoosterType(Gildrake::BoosterIndex index);
};
