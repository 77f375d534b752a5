// The jam jar, and the balls that it throws.

#include "engine/text/Text.h"
#include "game/data/SimpleSound.h"
#include "game/levels/Trophies.h"
#include "game/rules/blockers/CustomFillColorPiece.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/ui/animations/AnimatorExtension.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/blockers/JamJarBallEffect.h"
#include "game/views/effects/GlobalSpreadAbilityHandler.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

void JamJarBallEffect::OnEnabled()
{
    EffectHandler::OnEnabled();
    // Stopped before the scale is set, or a shrinking left from the last use would go on and make
    // the ball small again.
    shrinking.Stop();
    ball->SetScale(1);
}

Task<> JamJarBallEffect::DisposeAsync(ColorIndex effectColor)
{
    const Cancellation::Token shown = WhileEnabled();
    CreateEffect("HitjamJar" + CustomColorIndex::ColorIndexToString(effectColor), GetNode());
    shrinking = ScaleTo(*ball, 0, 0.3f).SetEase(Ease(EaseKind::InBack, 2.5f)).SetDelay(0.1f);
    // The shrinking is over after 0.1 + 0.3 = 0.4 seconds, so the ball has vanished before it is
    // given up.
    co_await Frame.Delay(0.49, shown);
    DestroyEffect();
}

/// The jam inside the jar.
class JarView : public Component
{
    DESCRIBE(JarView, Component, filling)

public:
    void Initialize(Color color) { filling->SetColor(color); }
    void Fill(float rate) { filling->SetFill(rate); }
    float Rate() const { return filling->Fill(); }

private:
    Weak<Image> filling;
};

// Shows a jar that fills with each hit and opens when its durability is used up. Draw sets the
// pictures, level and pose at once, while OnHit moves from the level shown to the new one. The
// entities are spread from within the animation, with the level that OnHit stored.
class CustomFillColorPieceView : public BlockerViewOf<CustomFillColorPiece>, public IHaveCustomThrowPosition
{
    DESCRIBE(CustomFillColorPieceView, BlockerView, specText, dynamicRenderers, dynamicEffectRenderers, dynamicParticle, fillSprites, jar,
             animator, ShowSpreadEntities, ShowCrash)

public:
    bool HasAchieveAnimation() const override { return false; }
    Vector3 GetThrowStartPoint() const override { return entityRoot->Position(); }

    Task<> OnHit(PlayGameView& view, Tile&, Entity&, HitType) override
    {
        const Cancellation::Token inUse = WhileInUse();
        // Read before the waits, because the durability may have changed by the time the clip is
        // over.
        const bool isFull = Durability() < 1; // by this very hit
        // ShowSpreadEntities gets no arguments from the animation, so the level has to be kept for
        // it here.
        level = view.Controller();
        // The hit triggers begin at 01, so a stage of 0 is raised to 1.
        animator->SetTrigger(fmt::format("{:02}_hit", std::max(1, Stage())));
        SimpleSound::Play("fill_jam_jar");
        dynamicParticle->Play();
        // Begins at the level now shown and not at the one before the hit, so a second hit during
        // the rise does not make the jam jump.
        rising = TweenValue(jar->Rate(), Rate(), 0.3f, [this](float rate) { jar->Fill(rate); }).SetTarget(GetNode());
        co_await ::Utility::AnimatorExtension::WaitForCurrentClip(*animator);
        if (!isFull || inUse.IsCancelled()) co_return;
        animator->SetTrigger("open");
        // Keeps the hit going while the opening plays, so that whoever awaits it does not go on
        // too early.
        co_await Frame.Delay(1.166, inUse);
    }

    std::string GetDisplayText() const override
    {
        return fmt::format("젬병 (FillColorPiece)\nColor: {}\nSize: {}\nTarget: 보드에서 제일 {} 색상 / the colour of which there is {}",
                           CustomColorIndex::ColorIndexToString(TypedEntity()->Color()), TypedEntity()->Width(),
                           TakesMostColor() ? "많은" : "적은", TakesMostColor() ? "most" : "least");
    }

private:
    static constexpr int MostStages = 4;
    static constexpr size_t FillRenderer = 3;

    bool TakesMostColor() const { return TypedEntity()->PieceColorFindType() == CustomFillColorPiece::ColorFindType::MostColor; }
    // The number of hits taken, held at the last stage there is: with 6 hits in all and 1 left, 5
    // becomes 4.
    int Stage() const { return std::clamp(TypedEntity()->MaxDurability() - Durability(), 0, MostStages); }
    // A fresh jar shows 0.16 and not an empty glass, one at half its durability 0.58, and a
    // finished one 1.
    float Rate() const { return std::clamp(1 - 0.84f * float(Durability()) / float(TypedEntity()->MaxDurability()), 0.f, 1.f); }

    /// A jar that has no colour yet is red.
    size_t ColorNumber() const
    {
        return CustomColorIndex::IsRealColor(TypedEntity()->Color()) ? size_t(TypedEntity()->Color().Value()) : 0;
    }
    std::string ColorName() const { return CustomColorIndex::ColorIndexToWord(ColorIndex(int(ColorNumber()))); }
    std::string GetSpriteName(size_t oneBasedIndex) const
    {
        const char letter = CustomColorIndex::ColorIndexToChar(TypedEntity()->Color(), 'r');
        // The second yellow picture is exchanged while yellow stands for trophies. The other
        // yellow pictures stay as they are.
        if (letter == 'y' && oneBasedIndex == 2 && YellowIsTrophies()) return "colorchanger_y_trophy_02";
        return fmt::format("colorchanger_{}_{:02}", letter, oneBasedIndex);
    }

    void DrawIcon() override { specText->GetNode().SetActive(false); }

    void Draw(Ptr<Tile>, Layer) override
    {
        specText->GetNode().SetActive(IsPlacement());
        specText->SetText(IsPlacement() ? fmt::format("{0}{1}", TypedEntity()->Width(), TakesMostColor() ? "+" : "-") : "");
        SetRectSize(entityRoot, 1);
        // The jam picture comes from a list by colour, and a number beyond its end takes the last
        // one. The others are found by name, where the count starts at 1.
        for (size_t i = 0; i < dynamicRenderers.size(); ++i)
            if (i == FillRenderer) dynamicRenderers[i]->SetSprite(fillSprites.at(std::min(ColorNumber(), fillSprites.size() - 1)));
            else dynamicRenderers[i]->SetSprite(GetSpriteName(i + 1));
        for (size_t i = 0; i < dynamicEffectRenderers.size(); ++i)
            dynamicEffectRenderers[i]->SetSprite(fmt::format("jamjar_{}_{:02}", ColorName(), i + 1));
        dynamicParticle->SetSprites({Sprite::Named(fmt::format("jamjar_ball_{}", ColorName()))});
        // White leaves the picture as it is, since the sprite chosen above already has the jam's
        // colour.
        jar->Initialize({1, 1, 1, 1});
        jar->Fill(Rate());
        animator->SetTrigger(fmt::format("{:02}", Stage()));
    }

    // By its animation.
    void ShowSpreadEntities()
    {
        SimpleSound::Play("open_jam_jar");
        // Before the first hit there is no stored level, and later it may be gone, so both are
        // tested. The spreading runs on its own, and the animation does not wait for it.
        if (level && TypedEntity()) TypedEntity()->SpreadEntities(*level).Start();
    }
    void ShowCrash()
    {
        SimpleSound::Play("jam_jar_break");
        if (!TypedEntity()) return;
        EffectHandler::CreateEffect("CrashFillColor" + CustomColorIndex::ColorIndexToString(TypedEntity()->Color()),
                                    entityRoot->Position());
    }

    Weak<Text> specText;
    std::vector<Weak<Image>> dynamicRenderers, dynamicEffectRenderers; // the glass, its label, its lid and the jam; what splashes
    Weak<Particles> dynamicParticle;
    std::vector<Ref<Sprite>> fillSprites; // by colour
    Weak<JarView> jar;
    // The plain stages run from 00 to 04 and the hits from 01 to 04, matching the ranges that Draw
    // and OnHit ask for.
    Animator animator{"open", Stages("{:02}", 0, MostStages), Stages("{:02}_hit", 1, MostStages)};
    AnimationSlot rising;
    Weak<IPlayGameController> level;
};

REGISTER(JamJarBallEffect)
REGISTER(JarView)
REGISTER(CustomFillColorPieceView)

}
