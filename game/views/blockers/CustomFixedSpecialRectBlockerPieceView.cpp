/*
 * Plays a blocker's stages from 5 down to 1, then its crash. Draw sets the full stage whatever the
 * durability is; OnRecoverPlay sets the one that fits it, so a resumed game with 2 left shows
 * "02idle".
 */
#include "game/data/SimpleSound.h"
#include "game/views/blockers/BlockerView.h"

namespace Custom
{

/// A gingerbread house, which is nibbled from its sweets down to its walls. A level shows it whole at first.
class CustomFixedSpecialRectBlockerPieceView : public BlockerView, public IRecover
{
    DESCRIBE(CustomFixedSpecialRectBlockerPieceView, BlockerView, animator)

public:
    bool HasAchieveAnimation() const override { return false; }
    std::string GetDisplayText() const override { return BlockerView::GetDisplayText() + "\n과자 집 / the house of sweets"; }
    void OnRecoverPlay(IPlayGameController&) override { animator->SetTrigger(fmt::format("{:02}idle", std::clamp(Durability(), 1, 5))); }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // The last hit is left to OnDestroyEntity, which has its own sound and effect.
        if (Durability() < 1) return Task<>::Done();
        SimpleSound::Play("cookieHouse_match");
        // Durability is what remains, so 3 left plays "04hit", the stage just lost. 5 or more left
        // play "05hit".
        animator->SetTrigger(fmt::format("{:02}hit", std::min(Durability() + 1, 5)));
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        SimpleSound::Play("destroy_cookiehouse");
        ShowEffect("CrashFixedSpecialRectBlocker");
        return Task<>::Done();
    }

private:
    void Draw(Ptr<Tile>, Layer) override
    {
        animator->SetTrigger("05idle");
        SetRectSize(entityRoot, 0.5f);
    }

    Animator animator{"01idle", Stages("{:02}idle", 2, 5), Stages("{:02}hit", 2, 5)};
};

REGISTER(CustomFixedSpecialRectBlockerPieceView)

}
