/*
 * Turns a blocker's durability into animator triggers, a sound and crash effects. Draw sets a
 * still stage, while OnHit works from the durability left after the hit.
 */
#include "game/data/SimpleSound.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/CrashEffectHandler.h"

namespace Custom
{

/// A waffle, which loses its toppings one by one.
class CustomFixedBlockerPieceView : public BlockerView
{
    DESCRIBE(CustomFixedBlockerPieceView, BlockerView, animator)

public:
    bool HasAchieveAnimation() const override { return false; }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        SimpleSound::Play("destroy_waffle");
        if (Durability() < 1) ShowEffect("CrashFixedBlocker01");
        else
        {
            // The clip is named after the stage that was hit: 4 left plays "05hit". With 5 or more
            // left there is no such clip, so the picture stays.
            if (Durability() < MostStages) animator->SetTrigger(fmt::format("{:02}hit", Durability() + 1));
            // Gives 0 to 3: 1 left is 0, and 4 or more are 3.
            CrashEffectHandler::Create("CrashFixedBlocker", std::min(Durability(), MostStages - 1) - 1, GetNode().Position(), GetNode());
        }
        return Task<>::Done();
    }

private:
    static constexpr int MostStages = 5;

    void Draw(Ptr<Tile>, Layer) override { animator->SetTrigger(fmt::format("{:02}idle", std::clamp(Durability(), 1, MostStages))); }

    Animator animator{"01idle", Stages("{:02}idle", 2, MostStages), Stages("{:02}hit", 2, MostStages)};
};

REGISTER(CustomFixedBlockerPieceView)

}
