#pragma once

#include "match3/abilities/SpreadEntityAbility.h"
#include "match3/blockers/PermanentBlockers.h"

namespace Gildrake
{

/// What all that throw entities onto the board have in common.
struct Spreading
{
    /// The seconds for which a throw waits for free tiles.
    static constexpr float TimeOut = 3;

    /// How many more a mission needs than the board holds: below 1 when there are enough, 0 without a mission.
    static int Lacking(const IGameController& controller, const Mission* mission);

    /// The tiles that a match is clearing, if the ability is one: nothing is thrown there.
    static std::vector<Tile*> TilesOfMatch(const Ability* hitAbility);

    static bool IsNormalPieceOf(const Entity& entity, ColorIndex color);
    static int LackingOfColor(const IGameController& controller, ColorIndex color);
    static Ref<Entity> CreateNormalPiece(IPlayGameController& controller, ColorIndex color);
};

/// Stands for the whole level and counts hits up to its next throw. An interrupted level keeps the count.
template <std::derived_from<Entity> Base, SplashedBy Splashes = SplashedBy::MatchAndRainbow>
class Spreader : public WithRecovery<DurabilityParameter, Permanent<Obstacle<Hittable<Base, HitRules{Splashes}>>>>,
                 public IDurability,
                 public ISave,
                 public IRecover
{
public:
    /// The hits from one throw to the next, and those that are still wanted.
    virtual int DurabilityMax() const = 0;
    int Durability() const override { return durability.value_or(DurabilityMax()); }
    void SetDurability(int value) { durability = value; }

    void OnSavePlay(IPlayGameController& controller) override { this->recoveryParameter.Durability = Durability(); }
    void OnRecoverPlay(IPlayGameController& controller) override { SetDurability(this->recoveryParameter.Durability); }

protected:
    using Spreader::WithRecovery::WithRecovery;

    /// Counts a hit; with the last one it throws, and begins anew.
    HitResult CountHit(const std::invocable auto& spread)
    {
        this->SetMatchState(MatchState::HIT);
        SetDurability(Durability() - 1);
        if (Durability() < 1)
        {
            spread();
            Refill();
        }
        return {true, false, true};
    }

    void Refill() { durability.reset(); }

private:
    std::optional<int> durability; // none while it is full
};

/// Throws normal pieces of its colour for the mission that wants them.
template <SplashedBy Splashes> class NormalPieceSpreader : public Spreader<Piece<ColorParameter>, Splashes>
{
public:
    ColorIndex Color() const { return this->parameter.Color; }

    /// How many the mission still needs beyond those on the board.
    virtual int GetTotalRemainThrowCount(const IGameController& controller) const { return Spreading::LackingOfColor(controller, Color()); }
    bool IsActive(const IGameController& controller) const { return GetTotalRemainThrowCount(controller) >= 1; }

    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return Spreading::IsNormalPieceOf(missionEntity, Color());
    }

protected:
    NormalPieceSpreader(EntityIndex index, ColorIndex color) : NormalPieceSpreader::Spreader(index) { this->parameter.Color = color; }

    virtual Ref<AbstractSpreadPieceAbility> GetSpreadAbility(IPlayGameController& controller, int throwCount, Ref<Entity> createEntity,
                                                             std::vector<Tile*> ignoreTiles) = 0;

    /// Throws what is lacking, but no more than so many. Ends when they have landed.
    Task<> Throw(IPlayGameController& controller, int most, std::vector<Tile*> ignoreTiles)
    {
        const Ref<Entity> piece = Spreading::CreateNormalPiece(controller, Color());
        const int throwCount = std::min(most, GetTotalRemainThrowCount(controller));
        if (throwCount < 1) co_return;
        const Ref<Ability> ability = GetSpreadAbility(controller, throwCount, piece, std::move(ignoreTiles));
        co_await ability->Run(controller, {this->GetTile(controller)}); // a conveyor may have carried it there
    }
};

}
