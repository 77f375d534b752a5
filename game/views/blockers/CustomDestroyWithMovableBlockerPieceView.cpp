/*
 * Shows one kind of blocker in five guises. The outer view picks a theme by the entity's display
 * type, and the theme names a sub-view and an icon. The sub-views build on SpawnerSubView, which
 * shows the resting stage on drawing and recovery through ShowStage() and turns the durability
 * into stage numbers. The durability has already gone down when OnHit() runs, so a hit adds one to
 * name the stage that it ended.
 */
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomDestroyWithMovableBlockerPiece.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/BlockerView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

/// What lets something out when it breaks.
class CustomDestroyWithMovableBlockerPieceView : public TypedEntityView<CustomDestroyWithMovableBlockerPiece, ThemedBlockerView>
{
    DESCRIBE(CustomDestroyWithMovableBlockerPieceView, ThemedBlockerView)

public:
    bool HasAchieveAnimation() const override { return false; }
    void OnCreateByThrow(ICustomThrowTarget&) override {} // its sub-view shows that
    std::string GetDisplayText() const override
    {
        return fmt::format("파괴 시 다른 장치 소환\n스폰장치: {0}\nWhen it goes, it leaves others.", TypedEntity()->TypeName());
    }

private:
    Theme GetTheme() const override
    {
        // The pie piece is the one theme whose icon depends on the mode: in placement it has the
        // same picture as the whole pie.
        return ByDisplayType({{},
                              {"SubViewDonutBox", "DonutBox_m"},
                              {"SubViewStrawberryFountain", "SPECIAL_SHADE_fontaine_m"},
                              {"SubViewChocolateBasket", "ChocoBasket_m"},
                              {"SubViewBlueberryPiePiece", IsPlacement() ? "normal_shade2_spreder_m" : "normal_shade2_spreder_life2"},
                              {"SubViewBlueberryPieOrigin", "normal_shade2_spreder_m"}});
    }

    void Draw(Ptr<Tile> tile, Layer visibleMaxLayer) override
    {
        // The base drawing needs a sub-view, so a type without one is logged and not drawn.
        if (!GetTheme().subView.empty()) ThemedBlockerView::Draw(tile, visibleMaxLayer);
        else Q7NLogger::LogError("(CustomDestroyWithMovableBlockerPieceView.OnCreate) Invalid Type: {0}", TypedEntity()->TypeName());
    }
    void DrawIcon() override
    {
        ThemedBlockerView::DrawIcon();
        if (GetTheme().icon.empty())
            Q7NLogger::LogError("(CustomDestroyWithMovableBlockerPieceView.InitOnMission) Cannot Find Mission Sprite of {0} Type",
                                TypedEntity()->TypeName());
    }
};

/// What its five themes share. Each has a picture for so many stages, and calls a hit by the stage that it ends.
class SpawnerSubView : public CustomEntitySubView<CustomDestroyWithMovableBlockerPiece>, public IRecover
{
    DESCRIBE(SpawnerSubView, CustomEntitySubViewBase)

public:
    void OnRecoverPlay(IPlayGameController&) override { ShowStage(); }

protected:
    virtual void ShowStage() {}
    void Draw() override { ShowStage(); }
    void OnCreateInGame() override { ResetRenderers(SortingLayer::Game, GetEntity()->CanMove() ? "MaskSprite3" : "MaskSprite0"); }

    // Held between 1 and the number of pictures: 0 still shows stage 1, and a durability of 7 with
    // 4 stages shows stage 4.
    int Life(int stages) const { return std::clamp(Durability(), 1, stages); }
    // The hit is already counted, so 1 is added back: with 4 stages, 3 left means that stage 4 has
    // ended, and 0 left that stage 1 has.
    int LifeBeforeHit(int stages) const { return std::clamp(Durability() + 1, 1, stages); }
};

// The whole pie, with four stages. Its hit effect comes through OnHitAnimation(), which is
// described for the clip to call, and not from OnHit().
class BlueberryPieOriginView : public SpawnerSubView
{
    DESCRIBE(BlueberryPieOriginView, SpawnerSubView, animator, OnHitAnimation)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        SimpleSound::Play(fmt::format("blueberryhard_life{0}", LifeBeforeHit(4)));
        animator->SetTrigger(GetHitKey());
        co_await Frame.Delay(0.166, WhileInUse());
    }

private:
    void Draw() override
    {
        SetRectSize(nullptr, 0.5f);
        ShowStage();
    }
    // The number is one above the life, so that a hit and the rest after it match: going from 4 to
    // 3 plays "blueberryPieLifeHit4" and rests at "blueberryPieLifeHitIdle4". With 4 left it rests
    // at 5.
    void ShowStage() override { animator->SetTrigger(fmt::format("blueberryPieLifeHitIdle{0}", Life(4) + 1)); }
    std::string GetHitKey() const { return fmt::format("blueberryPieLifeHit{0}", LifeBeforeHit(4)); } // its effect's name too
    void OnHitAnimation() { ShowEffect(GetHitKey()); }

    Animator animator{"blueberryPieLifeHit1", Stages("blueberryPieLifeHit{}", 2, 4), Stages("blueberryPieLifeHitIdle{}", 2, 5)};
};

// A single piece of pie, with two stages. It can arrive by a throw, which adds a bounce to what
// the base class does.
class BlueberryPiePieceView : public SpawnerSubView
{
    DESCRIBE(BlueberryPiePieceView, SpawnerSubView, animator)

public:
    void OnCreateByThrow(ICustomThrowTarget& throwTarget) override
    {
        SpawnerSubView::OnCreateByThrow(throwTarget);
        animator->SetTrigger("bounce");
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // A failure in ShowHit() is reported with the state of the view. The entity may be what is
        // missing, so it is tested before its durability is read, and -1 is written in its place.
        ReportFailure("BlueberryPiePieceView.OnHit", [this] { ShowHit(); }, [this](const std::exception& failure)
        {
            return Format("{0} on Blueberry Hit | Entity: ({1}) | Animator: {2}", ShortName(typeid(failure)),
                          GetEntity() ? Durability() : -1, bool(animator));
        });
        // When nothing is left there is no wait, so that the removal is not held up.
        if (Durability() >= 1) co_await Frame.Delay(0.2, WhileInUse());
    }

private:
    void ShowHit()
    {
        animator->SetTrigger(fmt::format("{:02}crash", LifeBeforeHit(2)));
        SimpleSound::Play("blueberrypiece_hit");
        ShowEffect(fmt::format("subBlueberryPieHit{0}", LifeBeforeHit(2))); // not by the clip: after its last hit it is gone at once
    }
    void ShowStage() override { animator->SetTrigger(fmt::format("{:02}idle", Life(2))); }

    Animator animator{"01idle", "02idle", "01crash", "02crash", "bounce"};
};

// A basket with four stages. OnHit() returns after 0.1 seconds, and OnDestroyEntity() gives the
// last clip half a second more.
class ChocolateBasketView : public SpawnerSubView
{
    DESCRIBE(ChocolateBasketView, SpawnerSubView, animator)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        animator->SetTrigger(fmt::format("{:02}hit", LifeBeforeHit(4)));
        SimpleSound::Play("destroy_eggBasket");
        co_await Frame.Delay(0.1, WhileInUse());
    }

    Task<> OnDestroyEntity(IGameView&, bool) override { co_await Frame.Delay(0.5, WhileInUse()); } // its last hit's clip goes on

private:
    void Draw() override
    {
        SetRectSize(nullptr, 0.5f);
        // The shift of 10 units is for play alone; icons and the editor keep the node where it is.
        if (DrawMode() == Gildrake::DrawMode::GAME) GetNode().SetLocalPosition(GetNode().LocalPosition() - Vector3(0, 10, 0));
        ShowStage();
    }
    void ShowStage() override { animator->SetTrigger(fmt::format("{:02}idle", Life(4))); }

    Animator animator{"01idle", Stages("{:02}idle", 2, 4), Stages("{:02}hit", 1, 4)};
};

// A box with two stages: 1 left plays "02hit", and 0 left plays "01hit" and adds the crash effect.
class DonutBoxView : public SpawnerSubView
{
    DESCRIBE(DonutBoxView, SpawnerSubView, animator)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        animator->SetTrigger(fmt::format("{:02}hit", LifeBeforeHit(2)));
        SimpleSound::Play("doughnutBox");
        if (Durability() == 0) EffectHandler::CreateEffect("CrashDonutBox", GetNode());
        co_await Frame.Delay(0.1, WhileInUse());
    }

private:
    void Draw() override
    {
        SetRectSize(nullptr, 1);
        ShowStage();
    }
    void ShowStage() override { animator->SetTrigger(fmt::format("{:02}idle", Life(2))); }

    Animator animator{"01idle", "02idle", "01hit", "02hit"};
};

// A fountain with two pictures, numbered the other way round from the basket and the box: 01 is
// the fuller stage and 02 the last.
class StrawberryFountainView : public SpawnerSubView
{
    DESCRIBE(StrawberryFountainView, SpawnerSubView, animator)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // The last hit shows an effect in place of a clip; "01_crash" is for a hit that leaves
        // something.
        const bool isLast = Durability() < 1;
        if (isLast) ShowEffect("CrashSpreadFontaine");
        else animator->SetTrigger("01_crash");
        SimpleSound::Play(isLast ? "destroy_chocolate_fountain" : "machine_hit");
        co_await Frame.Delay(0.1, WhileInUse());
    }

private:
    // Life() is not needed here, as one test covers every value: 2 or more is "01_idle", and 1 or
    // 0 is "02_idle".
    void ShowStage() override { animator->SetTrigger(Durability() >= 2 ? "01_idle" : "02_idle"); } // dry, and flowing

    Animator animator{"01_idle", "02_idle", "01_crash"};
};

REGISTER(CustomDestroyWithMovableBlockerPieceView)
REGISTER(SpawnerSubView)
REGISTER(BlueberryPieOriginView)
REGISTER(BlueberryPiePieceView)
REGISTER(ChocolateBasketView)
REGISTER(DonutBoxView)
REGISTER(StrawberryFountainView)

}
