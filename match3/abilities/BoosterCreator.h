#pragma once

#include "match3/model/Entity.h"
#include "match3/play/AfterMatchStep.h"
#include "match3/play/ChangeReasons.h"

#include <deque>

namespace Gildrake
{

/// Who wants special pieces on the board: the boosters that were chosen for a level, or the bonus time after it.
class IBoosterCreatorListener
{
public:
    /// Whether another one is wanted.
    virtual bool CanCreate(IPlayGameController& controller) = 0;

    /// The next one, for this tile. It is placed itself, or asked for again when the tile does not do.
    virtual Ref<Entity> GetCreateEntity(IPlayGameController& controller, Tile& tile) = 0;

    /// One was placed. The next follows when this ends.
    virtual Task<> AfterCreateBooster(Engine::Cancellation::Token cancellationToken) = 0;
    virtual int GetBonusScore() = 0; // for each

protected:
    ~IBoosterCreatorListener() = default;
};

/// Turns coloured pieces anywhere into special ones. A rainbow never takes the last move of a board.
struct BoosterCreator
{
    /// Ends when all that were placed have been shown. The listener stays as long.
    static Task<> Create(IPlayGameController& controller, IBoosterCreatorListener& listener, CreateBoosterReason reason);

    static bool CanCreateBooster(const Tile& tile);
    static bool CanMatchAfterCreateBooster(IPlayGameController& controller, const Entity* createEntity, const Tile& targetTile);
    static Task<> CreateBooster(Tile& tile, IPlayGameController& controller, Ref<Entity> entity, IBoosterCreatorListener& listener,
                                CreateBoosterReason reason);
};

/// Places the boosters that wait in its queue, the oldest first. Those that find no tile wait on.
class CheckBoosterStep : public AfterMatchStep, public IBoosterCreatorListener
{
public:
    void AddBooster(Ref<Entity> entity) { boosterEntities.push_back(std::move(entity)); }
    size_t BoosterCount() const { return boosterEntities.size(); }
    const std::deque<Ref<Entity>>& BoosterEntities() const { return boosterEntities; }

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    using AfterMatchStep::IsValidForStep;
    bool IsValidForStep(IPlayGameController& controller) const override { return true; }

    bool CanCreate(IPlayGameController& controller) override;
    Ref<Entity> GetCreateEntity(IPlayGameController& controller, Tile& tile) override;
    Task<> AfterCreateBooster(Engine::Cancellation::Token cancellationToken) override;
    int GetBonusScore() override { return 0; }

private:
    std::deque<Ref<Entity>> boosterEntities;
};

}
