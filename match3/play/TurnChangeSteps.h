#pragma once

#include "match3/model/Board.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// What the two steps share: they find the entities of their kind on the playing tiles, and let each of them change.
class EntityChangeStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    /// A kind stands here, and not with another cell of its rectangle.
    bool IsValidForStep(Tile& tile) const override;

protected:
    /// Whether any could be on the board: most levels have none, and are not searched.
    template <class T> static bool HasAny(IPlayGameController& controller)
    {
        if constexpr (EntityRoles::Contains<T>) return controller.GetBoard().template Count<T>() > 0;
        else return true;
    }

    virtual bool IsKind(Entity& entity) const = 0;
    virtual bool Change(Entity& entity, IPlayGameController& controller) const = 0;

    /// Whether any of them changed. What comes or goes meanwhile is none of this pass.
    bool ChangeAll(IPlayGameController& controller);
};

/// Lets every entity of a kind change in every pass.
template <class T> class CheckEveryAfterPlayStateStepOf : public EntityChangeStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override
    {
        const bool changed = HasAny<T>(controller) && Engine::Guard([&] { return ChangeAll(controller); });
        return Task<StepResult>::Done(changed ? StepResult::NEED_REFRESH : StepResult::FINISHED);
    }

protected:
    bool IsKind(Entity& entity) const override { return entity.As<T>() != nullptr; }
    bool Change(Entity& entity, IPlayGameController& controller) const override
    {
        return entity.As<ICheckEveryAfterPlayStateEntity>()->OnChangeToAfterPlayState(controller);
    }
};

/// Lets every entity of a kind change once a turn: `class CheckRegenerateStep : public CheckTurnChangeStepOf<RegenerateBlockerPiece> {};`
template <class T> class CheckTurnChangeStepOf : public EntityChangeStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override
    {
        if (!timePaused && HasAny<T>(controller)) Engine::Guard([&] { ChangeAll(controller); });
        return Task<StepResult>::Done(StepResult::FINISHED);
    }

protected:
    bool IsKind(Entity& entity) const override { return entity.As<T>() != nullptr; }
    bool Change(Entity& entity, IPlayGameController& controller) const override
    {
        return entity.As<IChangeEveryTurnEntity>()->OnChangeTurn(controller);
    }
};

class CheckEveryAfterPlayStateStep : public CheckEveryAfterPlayStateStepOf<ICheckEveryAfterPlayStateEntity>
{};
class CheckTurnChangeStep : public CheckTurnChangeStepOf<IChangeEveryTurnEntity>
{};

}
