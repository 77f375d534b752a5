#pragma once

#include "match3/spare/JumpMoveData.h"
#include "match3/view/AbilityView.h"
#include "match3/view/PlayGameView.h"

namespace Gildrake::View
{

/// Shows how a boss jumps: to another place, over one edge of the screen and back in over another, or in from outside. The game adds
/// what happens before and at the landing.
class JumpMoveAbilityView : public AbilityView
{
public:
    Task<> OnPrepareAbility(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected,
                            std::function<void(Tile&)> onTileComplete) override;
    Task<> OnRun(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected) override;

protected:
    virtual float Margin() const { return 2.5f * PointsPerUnit; } // how far beyond the edge, twice as far at the bottom
    virtual void InitializeIfNotInitialized(); // the edges, once

    virtual Task<> OnBeforeJump(IPlayGameController& controller, JumpMoveData data, Ptr<EntityView> entityView) { return Task<>::Done(); }
    virtual Task<> OnBeforeMoveOut(JumpMoveData data, Ptr<EntityView> entityView) { return Task<>::Done(); }
    virtual Task<> OnLand(JumpMoveData data, Ptr<EntityView> entityView) { return Task<>::Done(); }

    virtual Task<> MoveBossNormal(Ptr<EntityView> entityView, JumpMoveData data);
    virtual Task<> MoveBossChangeDirection(Ptr<EntityView> entityView, JumpMoveData data);
    virtual Task<Ref<EntityView>> MoveBossNewSpawn(JumpMoveData data);
    virtual Task<> OnMoveOut(JumpMoveData data, Ptr<EntityView> entityView, TileView& fromTileView);
    virtual Task<> OnMoveIn(JumpMoveData data, Ptr<EntityView> entityView, TileView& toTileView);
    virtual Task<> CreateJumpTween(Engine::Node& node, Engine::Vector3 destPos);
    virtual Task<> CreateMoveOutTween(Engine::Node& node, Engine::Vector3 destPos);
    virtual Task<> CreateMoveInTween(Engine::Node& node, Engine::Vector3 destPos);

    PlayGameView& View() const { return *view; }

private:
    Engine::Vector3 BeyondEdge(Engine::Vector3 point, Direction edge) const; // in the point's column or row

    Engine::Vector2 bottomLeftWorldPosition, topRightWorldPosition;
    Weak<PlayGameView> view;
};

}
