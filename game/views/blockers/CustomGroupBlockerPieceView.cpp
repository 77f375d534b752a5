/*
 * Fills up as durability falls, the reverse of a blocker that crumbles. Drawing and recovery set
 * the still stage through ShowStage, and OnHit plays the change between two stages.
 */
#include "game/data/SimpleSound.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/MatchableView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// A cup that gets its cream, and then its cocoa.
class CustomGroupBlockerPieceView : public BlockerView, public IRecover
{
    DESCRIBE(CustomGroupBlockerPieceView, BlockerView, animator)

public:
    void OnRecoverPlay(IPlayGameController&) override { ShowStage(); }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        const int left = Durability();
        // Only the steps to 1 and to 0 have a clip; a hit that leaves more shows and plays
        // nothing.
        if (left != 0 && left != 1) co_return;
        animator->SetTrigger(left == 1 ? "01change" : "02change");
        SimpleSound::Play(left == 1 ? "cocoa_whipcream" : "cocoa_fill");
        // Keeps the hit's task open for a second, so whoever awaits it sees the filling first.
        if (left == 0) co_await Frame.Delay(1, WhileInUse());
    }

    Task<> OnAchieveMission(PlayGameView&, Vector3 goalPosition, Ptr<Tile>, Ptr<Entity>) override
    {
        SimpleSound::Play("cocoa_collect");
        return EntityViewMoveAnimator::SwellShakeAndFly(goalPosition, GetNode());
    }

private:
    void Draw(Ptr<Tile>, Layer) override { ShowStage(); }
    // 2 left is "00idle", 0 left is "02idle"; more than 2 also counts as empty.
    void ShowStage() { animator->SetTrigger(fmt::format("{:02}idle", std::clamp(2 - Durability(), 0, 2))); }

    Animator animator{"01change", "02change", Stages("{:02}idle", 0, 2)};
};

REGISTER(CustomGroupBlockerPieceView)

}
