#pragma once

#include "match3/view/EntityView.h"

namespace Gildrake::View
{

class MissionView;

/// Makes views from their pools. What cannot be made is null, and the log says why.
class ViewFactory
{
public:
    /// The view watches the entity: for one that stands on no tile the caller keeps it.
    static Ptr<EntityView> CreateEntityView(Ptr<IGameController> controller, Ptr<Tile> tile, Entity& entity, DrawMode mode = DrawMode::GAME,
                                            Layer visibleMaxLayer = Layer::END);
    static Ptr<MissionView> CreateMissionView(Ptr<IGameController> controller, Mission& mission, Engine::Node& parent);
};

/// A view for as long as something is shown with it: it goes back to its pool with this, unless it has gone already. It keeps the
/// entity, which may stand on no board.
///     const PassingView flying(ViewFactory::CreateEntityView(controller, nullptr, *entity), entity);
///     co_await MoveTo(flying->Transform(), goal, 0.5f).Ended();
class PassingView
{
public:
    explicit PassingView(Ptr<EntityView> view, Ref<Entity> entity = {}) : view(view), entity(std::move(entity)), inUse(view->WhileInUse())
    {}
    PassingView(const PassingView&) = delete;
    PassingView& operator=(const PassingView&) = delete;
    ~PassingView()
    {
        if (!HasGone()) Engine::Guard([&] { view->DestroySelf(); });
    }

    EntityView* operator->() const { return &*view; }
    EntityView& operator*() const { return *view; }
    bool HasGone() const { return !view || inUse.IsCancelled(); }

private:
    Ref<EntityView> view;
    Ref<Entity> entity;
    Engine::Cancellation::Token inUse;
};

}
