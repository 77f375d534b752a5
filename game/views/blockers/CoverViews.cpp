// What lies on a piece: bubble gum, ice, and the badge of an event.

#include "game/data/SimpleSound.h"
#include "game/levels/InterruptedLevel.h"
#include "game/rules/overlays/CustomDurableCover.h"
#include "game/views/blockers/BlockerView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

class CustomDurableCoverView : public ThemedBlockerView
{
    DESCRIBE(CustomDurableCoverView, ThemedBlockerView)

    Theme GetTheme() const override
    {
        // Display type 0 is bubble gum and 1 is ice, so the order of the rows matters. Each row
        // names the sub-view's template first and the icon's sprite second.
        return ByDisplayType({{"SubViewBubbleGum", "frog_m"}, {"SubViewIceCover", "movable_blocker_lock_m"}});
    }
};

class BubbleGumView : public CustomEntitySubView<CustomDurableCover>, public IRecover
{
    DESCRIBE(BubbleGumView, CustomEntitySubViewBase, animator, mainRenderer)

public:
    void Draw() override
    {
        const Gildrake::DrawMode mode = DrawMode();
        const bool isIcon = mode == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT || mode == Gildrake::DrawMode::MISSION_FOR_PLACEMENT;
        mainRenderer->SetSprite(isIcon ? "frog_m" : "frog_22");
        animator->SetTrigger(isIcon || GameSave::InterruptedLevel::IsWaiting() ? "idle" : "drop"); // which goes on to idle
    }

    // In a recovered level the gum already lies on its piece, so idle replaces a drop that may
    // have been started.
    void OnRecoverPlay(IPlayGameController&) override { animator->SetTrigger("idle"); }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        SimpleSound::Play("bubble_pop");
        ShowEffect("CrashDurableCover");
        return Task<>::Done();
    }

private:
    Animator animator{"drop", "idle"};
    Weak<Image> mainRenderer;
};

class IceCoverView : public CustomEntitySubView<CustomDurableCover>, public IRecover
{
    DESCRIBE(IceCoverView, CustomEntitySubViewBase, dur1, dur2)

public:
    // Draw takes everything from the current durability, so it can be repeated whenever that may
    // have changed.
    void OnRecoverPlay(IPlayGameController&) override { Draw(); }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // The entity has already lost the hit. From 2 to 1 the thin ice appears with the Bur2
        // effect; from 1 to 0 both nodes go dark and the Bur1 effect plays.
        Draw();
        ShowEffect(Durability() > 0 ? "SubViewIceCoverBur2Eff" : "SubViewIceCoverBur1Eff");
        SimpleSound::Play("ice_break");
        // Holds the hit's task open for 0.3 seconds after the ice has changed, whereas the gum's
        // hit is done at once.
        co_await Frame.Delay(0.3, WhileInUse());
    }

private:
    void Draw() override
    {
        // At 0 neither node is active, and a durability of 3 looks the same as 2.
        dur1->SetActive(Durability() == 1);
        dur2->SetActive(Durability() >= 2); // or thicker ice would not be seen
    }

    Weak<Node> dur1, dur2;
};

/// Its template is all there is to it.
class CustomEventBadgeView : public BlockerView
{
    DESCRIBE(CustomEventBadgeView, BlockerView)
};

REGISTER(CustomDurableCoverView)
REGISTER(BubbleGumView)
REGISTER(IceCoverView)
REGISTER(CustomEventBadgeView)

}
