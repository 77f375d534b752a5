#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomFixedResistancePiece.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/BlockerView.h"

namespace Custom
{

/// A cake that boils higher with each hit, until it erupts. Its stages count the hits that it took.
class CustomFixedResistancePieceView : public BlockerView, public IRecover
{
    DESCRIBE(CustomFixedResistancePieceView, BlockerView, entityAnimator, centerTransform)

public:
    void OnRecoverPlay(IPlayGameController&) override { ShowStage(); } // as it stood, also when nothing had hit it

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        if (!entityRoot->IsActiveSelf() || Durability() == 0) return Task<>::Done();
        SimpleSound::Play("volcano_cake_boil");
        entityAnimator->SetTrigger(fmt::format("{:02}", std::max(1, AnimIndex())));
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool ignoreEffect) override
    {
        if (ignoreEffect) co_return;
        entityAnimator->SetTrigger("05");
        co_await Frame.Delay(0.133, WhileInUse());
        SimpleSound::Play("volcano_cake_explosion");
        EffectHandler::CreateEffect("CustomFixedResistanceCrush", centerTransform->Position());
    }

private:
    static constexpr int MaxDurability = CustomFixedResistancePiece::MAX_DURABILITY;

    bool ShowsIcon() const override { return IsPlacement(); }
    void Draw(Ptr<Tile>, Layer) override
    {
        if (IsMission()) entityRoot->SetActive(false); // nothing is left of it to fly
        else ShowStage();
    }

    int AnimIndex() const { return std::clamp(MaxDurability - Durability(), 0, MaxDurability - 1); }
    void ShowStage() { entityAnimator->SetTrigger(fmt::format("{:02}idle", AnimIndex())); }

    Animator entityAnimator{"00idle", Stages("{:02}idle", 1, 4), Stages("{:02}", 1, 5)};
    Weak<Node> centerTransform;
};

REGISTER(CustomFixedResistancePieceView)

}
