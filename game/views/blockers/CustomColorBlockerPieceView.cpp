/*
 * Draws a blocker of three layers, each with a picture in the entity's colour, and steps through
 * them as the durability falls. Hit clips and resting stages are both named by the hits taken, 3
 * minus the durability, so the animator's names have to agree with Layers.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/CrashEffectHandler.h"

namespace Custom
{

/// An ice pop, in a wrapper, in a bag. Its stages count the hits that it took.
class CustomColorBlockerPieceView : public BlockerView, public IRecover
{
    DESCRIBE(CustomColorBlockerPieceView, BlockerView, renderer01, renderer02, renderer03, animator)

public:
    bool HasAchieveAnimation() const override { return false; }
    void OnRecoverPlay(IPlayGameController&) override { ShowStage(); }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        const int left = Durability();
        // A durability of 3 or more, or below 0, has no clip. With 2 left "01" is triggered, and
        // with 0 left "03".
        if (left < 0 || left >= Layers) return Task<>::Done();
        animator->SetTrigger(fmt::format("{:02}", Layers - left));
        SimpleSound::Play(left > 0 ? "ice pop_plastic bag" : "ice pop_break");
        // The crash effect is chosen by the colour's value, so a colour that is not real gets
        // none.
        if (const ColorIndex color = GetEntity()->GetColor(); CustomColorIndex::IsRealColor(color))
            CrashEffectHandler::Create(left > 0 ? "CustomColorBlockerPieceCrashPaper" : "CustomColorBlockerPieceCrashIce", color.Value(),
                                       GetNode().Position());
        return Task<>::Done();
    }

private:
    static constexpr int Layers = 3;

    bool ShowsIcon() const override { return false; }
    void Draw(Ptr<Tile>, Layer) override
    {
        renderer01->SetSprite(SpriteOfLayer(1));
        renderer02->SetSprite(SpriteOfLayer(2));
        renderer03->SetSprite(SpriteOfLayer(3));
        ShowStage();
    }

    std::string SpriteOfLayer(int layer) const
    {
        const ColorIndex color = GetEntity()->GetColor();
        if (!CustomColorIndex::IsRealColor(color)) return "movedcolorblocker_m";
        return fmt::format("movedcolorblocker_{}_{:02}", CustomColorIndex::ColorIndexToWord(color), layer);
    }
    void ShowStage()
    {
        // There are three resting stages: durability 3 gives "00idle", 1 gives "02idle", and 0 is
        // held at "02idle" too. A goal shows that innermost stage whatever the durability.
        animator->SetTrigger(fmt::format("{:02}idle", IsMission() ? Layers - 1 : std::clamp(Layers - Durability(), 0, Layers - 1)));
    }

    Weak<Image> renderer01, renderer02, renderer03;
    Animator animator{"00idle", "01idle", "02idle", Stages("{:02}", 1, Layers)};
};

REGISTER(CustomColorBlockerPieceView)

}
