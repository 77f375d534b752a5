#pragma once

#include "game/rules/board/FlyawayPriority.h"
#include "match3/model/Entity.h"

namespace Custom
{

/// What a flyer makes of an entity.
struct FlyawayRating
{
    FlyawayRating(FlyawayPriorityGroup group = FlyawayPriorityGroup::None) : priority(group) {}
    FlyawayRating(FlyawayPriority priority, bool allowNextCalculate = false) : priority(priority), allowNextCalculate(allowNextCalculate) {}

    FlyawayPriority priority;
    bool allowNextCalculate = false; // the entities below it count too
};

/// An entity that a flyer may hit, where it stands.
struct FlyawayCandidate
{
    Entity& entity;
    Tile& tile;
    IPlayGameController& controller;

    template <class T> T& As() const { return *Ptr(entity.As<T>()); }
    int Durability() const; // 0 for one without
    bool IsWanted() const; // by a goal that is still open
};

/// Rates tiles as targets of flyers. What each kind of blocker is worth, it says itself (BlockerKind.h).
struct TileFlyawayCalculator
{
    /// The target is the entity that a flyer should hit there, null when there is none worth it.
    static FlyawayPriority GetTilePriority(IPlayGameController& controller, Tile& tile, Entity*& targetEntity);

    /// Under a treasure the tiles are wanted more, so that flyers clear its way.
    static void AfterCalculateTilePriorities(IPlayGameController& controller, Tile& currentTile);

    /// Has all playing tiles rate themselves, as after each turn.
    static void RateAll(IPlayGameController& controller);

    static bool CanFlyAway(const Tile& tile);

    /// What an entity is worth by itself. Nothing for those that flyers do not care about.
    static std::optional<FlyawayRating> RateEntity(IPlayGameController& controller, Tile& tile, Entity& entity);
    static bool IsValidTarget(EntityIndex index);

    /// For blockers that only go with their whole group: the last one is wanted most, and one that is done not at all.
    static std::optional<FlyawayRating> RateByGroup(const FlyawayCandidate& candidate, int (*groupOf)(const Entity&));

    /// A blocker that no movable piece can reach is wanted more.
    static FlyawayPriority RateByNeighbours(const Tile& tile);

    /// All tiles through which a piece from there can fall.
    static std::vector<Tile*> TilesBelow(IPlayGameController& controller, const Tile& tile);
};

}
