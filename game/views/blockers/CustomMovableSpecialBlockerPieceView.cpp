/*
 * Shows one of two roots, by whether the entity is hard, and plays the box's break or the final
 * crash. ShowStage asks the entity each time, so drawing and hits agree without a stored flag.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomMovableSpecialBlockerPiece.h"
#include "game/ui/animations/AnimatorExtension.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/GameParametersManager.h"

namespace Custom
{

/// A muffin; a hard one stands in a box.
class CustomMovableSpecialBlockerPieceView : public BlockerViewOf<CustomMovableSpecialBlockerPiece>
{
    DESCRIBE(CustomMovableSpecialBlockerPieceView, BlockerView, normalRoot, hardRoot, animator)

public:
    bool HasAchieveAnimation() const override { return false; }
    std::string GetDisplayText() const override
    {
        return fmt::format("머핀 {}\n(스페셜 효과로만 제거)\nOnly special effects take it away.",
                           TypedEntity()->IsHard() ? "- 하드레벨" : "");
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        SimpleSound::Play("muffin");
        // Before the check below, so the roots follow IsHard() on the last hit too.
        ShowStage();
        // The last hit has no box to break; OnDestroyEntity shows the crash.
        if (Durability() < 1) return Task<>::Done();
        ShowEffect("CrashMuffinBox");
        animator->SetTrigger("hit");
        // Must follow the trigger: the hit then lasts as long as the clip, not a fixed time.
        return ::Utility::AnimatorExtension::WaitForCurrentClip(*animator);
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        ShowEffect("CrashMovableSpecialBlocker");
        entityRoot->SetActive(false);
        co_await Frame.Delay(GameParameters().AfterMatchSeconds(), WhileInUse());
    }

private:
    void Draw(Ptr<Tile>, Layer) override
    {
        // A redraw starts the animator over, so it does not stay amid an earlier "hit".
        animator->Restart();
        ShowStage();
    }
    void ShowStage()
    {
        hardRoot->SetActive(TypedEntity()->IsHard());
        normalRoot->SetActive(!TypedEntity()->IsHard());
    }

    Weak<Node> normalRoot, hardRoot;
    Animator animator{"hit"};
};

REGISTER(CustomMovableSpecialBlockerPieceView)

}
