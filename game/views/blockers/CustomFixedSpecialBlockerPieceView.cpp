/*
 * Shows the durability left as one of three idle stages, set on drawing and again after each hit
 * that leaves some.
 */
#include "game/data/SimpleSound.h"
#include "game/views/blockers/BlockerView.h"

namespace Custom
{

/// A basket with an egg for each hit that it still takes.
class CustomFixedSpecialBlockerPieceView : public BlockerView
{
    DESCRIBE(CustomFixedSpecialBlockerPieceView, BlockerView, animator)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        SimpleSound::Play("destroy_eggbasket");
        ShowEffect("CrashFixedSpecialBlocker");
        // At 0 the clamp would choose "01idle" and show one egg still there.
        if (Durability() >= 1) ShowStage();
        return Task<>::Done();
    }

private:
    void Draw(Ptr<Tile>, Layer) override { ShowStage(); }
    // 3 and above all look like "03idle".
    void ShowStage() { animator->SetTrigger(fmt::format("{:02}idle", std::clamp(Durability(), 1, 3))); }

    Animator animator{Stages("{:02}idle", 1, 3)};
};

REGISTER(CustomFixedSpecialBlockerPieceView)

}
