#pragma once

#include "game/Prelude.h"
#include "match3/blockers/PieceSpreaders.h"

namespace Custom
{

/// Two tiles high: a frog that blows a bubble of gum with each hit, or a jar that throws three candies with every third. When the goal
/// lacks no more, the frogs leave and the jars close.
class CustomPermanentPieceSpreader : public PermanentPieceSpreader
{
    ENTITY(CustomPermanentPieceSpreader)

public:
    enum class TYPE { DurableCover, Candy };

    explicit CustomPermanentPieceSpreader(TYPE type) : PermanentPieceSpreader(1, 2) { SetDisplayType(int(type)); }
    CustomPermanentPieceSpreader(const CustomPermanentPieceSpreader& other) : PermanentPieceSpreader(other), isActive(other.isActive) {}

    /// The jar's throw waits until its view clears this, and it takes no hits meanwhile. A copy waits for nothing.
    bool lockSpread = false;

    TYPE Type() const; // throws for a display type that is none
    bool IsCandy() const { return DisplayType() == int(TYPE::Candy); }
    bool IsActive() const { return isActive; } // the same for all of its type on a board
    int DURABILITY_MAX() const override { return IsCandy() ? 3 : 1; }
    int SpreadCount() const { return IsCandy() ? 3 : 1; }
    Ref<Entity> SpreadEntity() const;

    /// How many the goal needs beyond those on the board.
    int GetSpreadableCount(const IPlayGameController& controller) const;

    bool CanDestroy() const override { return Type() == TYPE::DurableCover; }
    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override;
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    bool Throws(const Entity& entity) const;
    Task<> Spread(IPlayGameController& controller);
    Task<> WaitForView(IPlayGameController& controller);
    Ref<Ability> GetSpreadAbility(Ref<Entity> createEntity, int spreadCount) const;
    void UpdateAllViews(IPlayGameController& controller, EntityIndex index) const;
    void Deactivate(IPlayGameController& controller) const; // all of its type

    bool isActive = true;
};

}
