#pragma once

#include "engine/core/Clock.h"
#include "engine/scene/Node.h"
#include "game/play/InGameEvents.h"
#include "match3/play/GameState.h"

namespace Custom
{

/// Counts what an event collects on the board of a level, and shows where it was: a "+3" for three pieces that went together.
///
///     class InGameZurIvoreEvent : public CollectingHook
///     {
///         InGameZurIvoreEvent() : CollectingHook("ZurIvore") {}
///         bool Collects(GameStateIndex state, const Entity& hit) const override { … }
///     };
class CollectingHook : public InGameEventBase, public IPlayGameHitEvent
{
public:
    /// The count is saved with the level under this name.
    explicit CollectingHook(std::string name) : name(std::move(name)) {}

    int CollectedCount() const { return collectedCount; }

    void Init(IPlayGameController& controller) override;
    void Load(InGameCounts saved) override { collectedCount = saved.CollectCount(name); }
    void Save(InGameCounts& counts) const override { counts.CollectCount(name) = collectedCount; }
    void Dispose() override;
    void OnHit(IPlayGameController& controller, Tile& tile, Entity& entity, HitType hitType, Ability* hitAbility) override;

protected:
    virtual bool Collects(GameStateIndex state, const Entity& hit) const = 0;
    /// The template of the "+3", which uses "CollectedCountEffect". Without one nothing is shown.
    virtual std::string EffectName() const { return {}; }

    void Collect(IPlayGameController& controller, Tile& tile, HitType hitType, Ability* hitAbility);

private:
    /// What one ability, or one sort of hit, collects without a pause.
    struct Burst : Object
    {
        Burst(Ability* ability, HitType hitType, const Tile& tile, Ptr<Node> place)
            : ability(ability), hitType(hitType), tile(&tile), place(place)
        {}

        Ability* ability; // or null
        HitType hitType;
        const Tile* tile; // where it is shown
        Weak<Node> place;
        int count = 1;
        double lastTime = Frame.RealTime;
    };
    Task<> ShowWhenQuiet(Ref<Burst> burst, Cancellation::Token token);

    const std::string name;
    int collectedCount = 0;
    std::vector<Ref<Burst>> bursts; // what is not shown yet
};

/// What most events collect.
bool IsPlainPiece(const Entity& entity, ColorIndex color);

}
