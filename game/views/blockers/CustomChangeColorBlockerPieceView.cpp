/*
 * Draws a blocker of several sticks that changes its colour with the moves and loses sticks as it
 * is hit. A new colour takes two steps: PrepareNextColor() puts it in the upper picture of each
 * stick, and TakeNextColor() copies it to the lower one, either at once or when the clip calls for
 * it. The durability, already lowered when OnHit() reads it, decides how many sticks show.
 */
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomChangeColorBlockerPiece.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/effects/RainbowHandlers.h"

namespace Custom
{

/// One candy stick. Its next colour fades in over the one that it has.
class ChangeColorBlockerPieceViewElement : public Component
{
    DESCRIBE(ChangeColorBlockerPieceViewElement, Component, size, mainSprite, nextSprite, particlePos)

public:
    void OnBeforeChangeColor(ColorIndex next) { nextSprite->SetSprite(GetSpite(next)); }
    // Copies whatever the upper picture holds, so OnBeforeChangeColor() has to come first.
    void OnAfterChangeColor() { mainSprite->SetSprite(Ref<Sprite>(nextSprite->GetSprite())); }
    Vector3 GetParticlePos() const { return particlePos->Position(); }

private:
    std::string GetSpite(ColorIndex color) const
    {
        // Sizes count from 0 and pictures from 01: size 2 with a colour that is not real gives
        // "color_changer_light_03".
        if (size < 0 || size > 2) throw std::out_of_range(fmt::format("InValid Size: {0}", size));
        const std::string word = CustomColorIndex::IsRealColor(color) ? CustomColorIndex::ColorIndexToWord(color) : "light";
        return fmt::format("color_changer_{}_{:02}", word, size + 1);
    }

    int size = 0; // small, middle or big
    Weak<Image> mainSprite, nextSprite;
    Weak<Node> particlePos;
};

/// A glass with a stick for each hit that it still takes. The last one stays, and sends out the beams.
class CustomChangeColorBlockerPieceView : public BlockerViewOf<CustomChangeColorBlockerPiece>, public IRecover, public IBeamSource
{
    DESCRIBE(CustomChangeColorBlockerPieceView, BlockerView, animator, elements, beamStartPos, TakeNextColor)

public:
    bool HasAchieveAnimation() const override { return false; }
    Vector3 GetBeamStartPos() const override { return beamStartPos->Position(); }
    void OnRecoverPlay(IPlayGameController&) override { ShowStage(); }
    std::string GetDisplayText() const override
    {
        return fmt::format("{0}\n턴마다 색상 바꾸는 장치\n시작 색상: {1}\nIt changes its colour with each move, from this one on.",
                           IndexName(), CustomColorIndex::ColorIndexToString(TypedEntity()->Color()));
    }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        PrepareNextColor();
        // Under a colour lock the clip is not played, so it cannot take over the colour later; the
        // change is made at once instead.
        if (tile.HasEntity(EntityIndex::COLLECT_COLOR_LOCK)) TakeNextColor();
        else animator->SetTrigger("color_change");
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        const int left = Durability();
        animator->SetTrigger(left == 0 ? "hit_last" : "hit_match");
        SimpleSound::Play("Color_changer_hit");
        ShowElements();
        if (left != 0)
        {
            // What is left is also the index of the stick just lost: from 3 to 2, ShowElements()
            // has hidden elements[2], and the effect starts there. With more durability than
            // sticks there is no effect.
            if (size_t(left) < elements.size())
                EffectHandler::CreateEffect("CrashColorChangerSmall", elements[size_t(left)]->GetParticlePos());
            co_return;
        }
        // The last hit alone gets this far. The glass is lifted to the effects' layer before the
        // waits, so that it is drawn there while the beams are made ready.
        ResetRenderers(SortingLayer::GameEffect, "MaskSprite0");
        co_await Frame.Delay(0.2, WhileInUse());
        SimpleSound::Play("Color_changer_activate");
        co_await Frame.Delay(0.4, WhileInUse());
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        co_await Frame.Delay(1.5, WhileInUse());
        EffectHandler::CreateEffect("CrashColorChangerLast", entityRoot->Position());
        SimpleSound::Play("Color_changer_explode");
    }

private:
    void Draw(Ptr<Tile>, Layer) override
    {
        SetRectSize(entityRoot, 0.5f);
        animator->Restart();
        ShowStage();
    }
    void ShowStage()
    {
        ShowElements();
        // Both steps run one after the other, since no clip is started here that would take over
        // the colour.
        PrepareNextColor();
        TakeNextColor();
    }
    void ShowElements()
    {
        // Starts at 1, so that the first stick stays even at durability 0. With three sticks and
        // durability 2, elements[1] shows and elements[2] does not.
        for (size_t i = 1; i < elements.size(); ++i) elements[i]->GetNode().SetActive(int(i) < Durability());
    }
    void PrepareNextColor()
    {
        for (const auto& element : elements) element->OnBeforeChangeColor(TypedEntity()->Color());
    }
    void TakeNextColor() // also by its animation
    {
        for (const auto& element : elements) element->OnAfterChangeColor();
    }

    Animator animator{"color_change", "hit_match", "hit_last"};
    std::vector<Weak<ChangeColorBlockerPieceViewElement>> elements;
    Weak<Node> beamStartPos;
};

REGISTER(ChangeColorBlockerPieceViewElement)
REGISTER(CustomChangeColorBlockerPieceView)

}
