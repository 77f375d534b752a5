/*
 * Shows a blocker with two looks, chosen by whether its durability is at least 2. A hit that
 * leaves something plays the crash of the outer layer and hides it, while the last break is left
 * to destruction.
 */
#include "game/data/SimpleSound.h"
#include "game/views/blockers/BlockerView.h"

namespace Custom
{

/// A pretzel, at first dipped in chocolate.
class CustomResistanceBlockerView : public BlockerView
{
    DESCRIBE(CustomResistanceBlockerView, BlockerView, animator, durability)

public:
    bool HasAchieveAnimation() const override { return false; }
    std::string GetDisplayText() const override
    {
        return "스페셜 효과를 막는 블로커 / stops special effects\n" + BlockerView::GetDisplayText();
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // OnDestroyEntity has its own sound and effect for the last hit, and the chocolate's crash
        // would play on top of them.
        if (Durability() < 1) return Task<>::Done();
        animator->SetTrigger("02_crash");
        SimpleSound::Play("destroy_eggBasket");
        ShowEffect("CrashResistanceBlocker_02");
        // Hides the chocolate without going through Draw, whose idle trigger would cut off
        // "02_crash".
        Redraw();
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        SimpleSound::Play("destroy_pretzel");
        ShowEffect("CrashResistanceBlocker_01");
        return Task<>::Done();
    }

private:
    void Draw(Ptr<Tile>, Layer) override
    {
        animator->SetTrigger(Durability() >= 2 ? "02_idle" : "01_idle");
        Redraw();
    }
    void Redraw() { durability->SetActive(Durability() >= 2); }

    Animator animator{"01_idle", "02_idle", "02_crash"};
    Weak<Node> durability; // the chocolate
};

REGISTER(CustomResistanceBlockerView)

}
