#pragma once

#include "game/rules/spreaders/CustomPermanentNormalPieceSpreader.h"
#include "game/views/pieces/CustomEntitySubView.h"

namespace Custom
{

/// A hat out of which sweets rise, hit by hit, until they fly. A lid closes it for good.
class CustomPermanentNormalPieceSpreaderView : public TypedEntityView<CustomPermanentNormalPieceSpreader>, public IRecover
{
    DESCRIBE(CustomPermanentNormalPieceSpreaderView, CustomEntityView, animator, sweets, OnCloseThis)

public:
    /// Once in a level, and never in the mini game. With isIdle it makes no sound.
    static void CloseAll(PlayGameView& view, bool isIdle);

    void OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                  Ref<IEntityMoveStrategy> entityMoveStrategy) override;
    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override;
    void OnRecoverPlay(IPlayGameController& controller) override;
    std::string GetDisplayText() const override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void KeepClosed();
    void OnCloseThis() { isCloseThisMachine = true; } // by its animation

    Animator animator{"off", Stages("{:02}idle", 1, 3), Stages("{:02}hit", 1, 3)};
    std::vector<Weak<Image>> sweets; // they have its colour
    bool isClose = false; // all machines were told to close,
    bool isCloseThisMachine = false; // and this one has
};

}
