#pragma once

#include "match3/model/Entity.h"
#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// An entity that may change in every pass after a move, and again until nothing changes any more.
class ICheckEveryAfterPlayStateEntity
{
public:
    /// True when the entity changed, and its tile and view must hear of it.
    virtual bool OnChangeToAfterPlayState(IPlayGameController& controller) = 0;

protected:
    ~ICheckEveryAfterPlayStateEntity() = default;
};

/// An entity that changes once a turn.
class IChangeEveryTurnEntity
{
public:
    virtual bool OnChangeTurn(IPlayGameController& controller) = 0;

protected:
    ~IChangeEveryTurnEntity() = default;
};

/// What the two steps share: they find the entities of their kind on the playing tiles, and let each of them change.
class EntityChangeStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    /// A kind stands here, and not with another cell of its rectangle.
    bool IsValidForStep(Tile& tile) const override;

protected:
    virtual bool IsKind(Entity& entity) const = 0;
    virtual bool Change(Entity& entity, IPlayGameController& controller) const = 0;

    /// Whether any of them changed. What comes or goes meanwhile is none of this pass.
    bool ChangeAll(IPlayGameController& controller);
};

/// Lets every entity of a kind change in every pass.
template <class T>
class CheckEveryAfterPlayStateStepOf : public EntityChangeStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override
    {
        const bool changed = Guard([&] { return ChangeAll(controller); });
        return Task<StepResult>::Done(changed ? StepResult::NEED_REFRESH : StepResult::FINISHED);
    }

protected:
    bool IsKind(Entity& entity) const override { return dynamic_cast<T*>(&entity) != nullptr; }
    bool Change(Entity& entity, IPlayGameController& controller) const override
    {
        return dynamic_cast<ICheckEveryAfterPlayStateEntity&>(entity).OnChangeToAfterPlayState(controller);
    }
};

/// Lets every entity of a kind change once a turn: `class CheckRegenerateStep : public CheckTurnChangeStepOf<RegenerateBlockerPiece> {};`
template <class T>
class CheckTurnChangeStepOf : public EntityChangeStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override
    {
        if (!timePaused) Guard([&] { ChangeAll(controller); });
        return Task<StepResult>::Done(StepResult::FINISHED);
    }

protected:
    bool IsKind(Entity& entity) const override { return dynamic_cast<T*>(&entity) != nullptr; }
    bool Change(Entity& entity, IPlayGameController& controller) const override
    {
        return dynamic_cast<IChangeEveryTurnEntity&>(entity).OnChangeTurn(controller);
    }
};

class CheckEveryAfterPlayStateStep : public CheckEveryAfterPlayStateStepOf<ICheckEveryAfterPlayStateEntity> {};
class CheckTurnChangeStep : public CheckTurnChangeStepOf<IChangeEveryTurnEntity> {};

}
