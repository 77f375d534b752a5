/*
 * Shows a container whose durability tells how many of its child nodes are still visible. A hit
 * plays its animation, sound and effect, then hides what the lost durability no longer covers.
 * GetThrowStartPoint reads the same durability, which makes it point at the child that was hidden
 * last.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/treasures/CustomDestroyWithSpreadTreasurePiece.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/effects/GlobalSpreadAbilityHandler.h"

namespace Custom
{

/// A fridge with the puddings that are still to come out of it.
class CustomDestroyWithSpreadTreasurePieceView : public BlockerViewOf<CustomDestroyWithSpreadTreasurePiece>,
                                                 public IHaveCustomThrowPosition,
                                                 public IRecover
{
    DESCRIBE(CustomDestroyWithSpreadTreasurePieceView, BlockerView, childs, animator)

public:
    bool HasAchieveAnimation() const override { return false; }
    std::string GetDisplayText() const override
    {
        return "푸딩 냉장고: 하드레벨 장치\n(첫 타격에 열리고, 이후 푸딩을 하나씩 던짐)\nFor hard levels: the first hit opens it, and each one after that gets a pudding.";
    }

    /// Where the one that has just gone stood.
    Vector3 GetThrowStartPoint() const override { return childs.at(size_t(std::clamp(Durability(), 0, 3)))->Position(); }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // Durability is read after the hit. With a maximum of 4, the first hit leaves 3, which is
        // not below 4 - 1, and plays "hitCover"; the next leaves 2 and plays "hit". Without an
        // entity no trigger is set, and Redraw logs the error.
        if (TypedEntity()) animator->SetTrigger(Durability() >= TypedEntity()->DurabilityMax() - 1 ? "hitCover" : "hit");
        SimpleSound::Play("pudding_fridge_hit");
        ShowEffect("FridgeHit");
        Redraw();
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView& view, bool ignoreEffect) override
    {
        SimpleSound::Play("puddingBox");
        ShowEffect("CrashSpreadTreasure");
        return BlockerView::OnDestroyEntity(view, ignoreEffect);
    }

    void OnRecoverPlay(IPlayGameController&) override
    {
        // Draw asks for the closed pose whatever the durability is. Any durability lost means that
        // the cover is already open, so that pose has to be replaced.
        if (Durability() < TypedEntity()->DurabilityMax()) animator->SetTrigger("idleOpen");
    }

private:
    void Draw(Ptr<Tile>, Layer) override
    {
        SetRectSize(entityRoot, 0.5f);
        animator->SetTrigger("idleClose");
        Redraw();
    }

    void Redraw()
    {
        if (!TypedEntity()) return Q7NLogger::LogError("(CustomDestroyWithSpreadTreasurePieceView.Redraw) piece is null");
        // At durability 2 the children 0 and 1 stay visible and 2 is hidden, and index 2 is also
        // what GetThrowStartPoint then picks.
        for (size_t i = 0; i < childs.size(); ++i) childs[i]->SetActive(int(i) < Durability());
    }

    // The order matters, as the highest index disappears first. GetThrowStartPoint can ask for
    // index 3, and at() throws if there are fewer than four.
    std::vector<Weak<Node>> childs; // the puddings
    Animator animator{"idleClose", "idleOpen", "hitCover", "hit"};
};

REGISTER(CustomDestroyWithSpreadTreasurePieceView)

}
