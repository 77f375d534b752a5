/*
 * Draws a falling blocker through one of four sub-views, each with its own stages and sounds. The
 * outer view handles the bounce, the destruction and the theme, while the sub-views turn
 * durability into pictures. On a hit they read the durability that is left, and add 1 where they
 * need the stage that was struck.
 */
#include "foundation/utility/TransformExtension.h"
#include "game/data/SimpleSound.h"
#include "game/rules/blockers/CustomMovableBlockerPiece.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/GameParametersManager.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

/// The sweets that fall with the pieces. In flight they look as they do on the board.
class CustomMovableBlockerPieceView : public ThemedBlockerView
{
    DESCRIBE(CustomMovableBlockerPieceView, ThemedBlockerView, bounceAnimator)

public:
    bool HasAchieveAnimation() const override { return false; }
    // Plain MISSION mode is left out on purpose: the sub-views draw that one themselves, and ask
    // DrawMode() for it.
    bool IsMission() const override { return DrawMode() == Gildrake::DrawMode::MISSION_FOR_PLACEMENT; }

    void OnCreateByThrow(ICustomThrowTarget& throwTarget) override
    {
        ThemedBlockerView::OnCreateByThrow(throwTarget);
        bounceAnimator->SetTrigger("bounce");
    }

    Task<> OnHit(PlayGameView& view, Tile& tile, Entity& entity, HitType hitType) override
    {
        // Started but not awaited: the finished task returned below keeps the caller from waiting
        // for the hit's animation.
        ThemedBlockerView::OnHit(view, tile, entity, hitType).Start();
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        // The picture goes at once, but the task lasts AfterMatchSeconds() longer, so what awaits
        // it does not go on too early.
        entityRoot->SetActive(false);
        co_await Frame.Delay(GameParameters().AfterMatchSeconds(), WhileInUse());
    }

private:
    Theme GetTheme() const override
    {
        return ByDisplayType({{"SubViewChocolate", "chocoEgg_m"},
                              {"SubViewDonut", "doughnut_m"},
                              {"SubViewCookie", "cookie_m"},
                              {"SubViewCandy", "permanent_spread_bloker_piece_m"}});
    }

    Animator bounceAnimator{"bounce"};
};

/// An egg of chocolate, at first in foil.
class ChocolateView : public CustomEntitySubView<CustomMovableBlockerPiece>
{
    DESCRIBE(ChocolateView, CustomEntitySubViewBase, dur1, dur2)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        SimpleSound::Play("destroy_eggbasket");
        ShowEffect(Durability() == 0 ? "CrashMovableBlocker01" : "CrashPurple");
        Draw();
        return Task<>::Done();
    }

private:
    void Draw() override
    {
        // In flight the durability may already be 0, and the floor of 1 keeps an egg to be seen.
        // On the board 0 hides both nodes, which is how the last hit through Draw() clears it.
        const int shown = DrawMode() == Gildrake::DrawMode::MISSION ? std::max(Durability(), 1) : Durability();
        dur1->SetActive(shown == 1);
        dur2->SetActive(shown >= 2); // or a stronger one would not be seen
    }

    Weak<Node> dur1, dur2;
};

// Has two looks, whole from durability 2 up and damaged at 1.
class DonutView : public CustomEntitySubView<CustomMovableBlockerPiece>
{
    DESCRIBE(DonutView, CustomEntitySubViewBase, animator)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        SimpleSound::Play("destroy_doughnut");
        ShowEffect(Durability() == 0 ? "CrashMovableBlocker02" : "CrashDonut");
        // Plays on the step from 2 to 1 alone; the last hit has only its effect.
        if (Durability() == 1) animator->SetTrigger("02hitDounut"); // a stronger one still looks whole
        return Task<>::Done();
    }

private:
    void Draw() override { animator->SetTrigger(fmt::format("{:02}idleDounut", std::clamp(Durability(), 1, 2))); }

    Animator animator{"01idleDounut", "02idleDounut", "02hitDounut"};
};

// Has three looks, one for each durability from 1 to 3; stronger ones look like 3.
class CookieView : public CustomEntitySubView<CustomMovableBlockerPiece>
{
    DESCRIBE(CookieView, CustomEntitySubViewBase, animator)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // The stage that was struck: 2 left gives 3, so "03_crash" plays with the effect ending in
        // "Cookie03". 5 left also gives 3.
        const int before = std::clamp(Durability() + 1, 1, 3);
        SimpleSound::Play("movable3_hit");
        // There is no "01_crash" among the animator's triggers, so the last hit shows the effect
        // only.
        if (before > 1) animator->SetTrigger(fmt::format("{:02}_crash", before));
        ShowEffect(fmt::format("CrashMovableBlocker_Cookie{:02}", before));
        return Task<>::Done();
    }

private:
    void Draw() override { animator->SetTrigger(fmt::format("{:02}_idle", std::clamp(Durability(), 1, 3))); }

    Animator animator{"02_crash", "03_crash", Stages("{:02}_idle", 1, 3)};
};

/// A cake pop. In flight it draws a tail, which plays on for a second where the flight ended.
class CandyView : public CustomEntitySubView<CustomMovableBlockerPiece>
{
    DESCRIBE(CandyView, CustomEntitySubViewBase, animator)

public:
    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // 1 left gives 2 and 0 left gives 1. Both have a crash clip here, so the trigger below
        // needs no check.
        const int before = std::clamp(Durability() + 1, 1, 2);
        SimpleSound::Play("cakepop_hit");
        ShowEffect(fmt::format("CustomMovableBlocker_{:02}", before));
        animator->SetTrigger(fmt::format("{:02}crash", before));
        return Task<>::Done();
    }

    void DestroySelf() override
    {
        // Emptying the member first means that a second call finds no tail and cannot hand it back
        // twice. Outside a flight it is null and this is skipped.
        if (const Weak<Node> tail = std::exchange(particleTail, nullptr))
        {
            // Climbs to the topmost node, since a tail left under this one would go with it.
            Node* scene = &GetNode();
            while (scene->Parent()) scene = scene->Parent();
            tail->SetParent(scene);
            // Captures the tail itself and not this view, which may be gone when the second is
            // over.
            DelayedCall(1, [tail] { Q7NModule::VQPool::Pool::AbandonImmediate(tail); }).SetTarget(*tail);
        }
        CustomEntitySubView::DestroySelf();
    }

private:
    void Draw() override
    {
        if (DrawMode() == Gildrake::DrawMode::MISSION)
        {
            // Taken from the pool, so DestroySelf has to give it back there.
            particleTail = Q7NModule::VQPool::Pool::GetItem("PinkTail", GetNode());
            Q7NModule::Utility::SetDefault(*particleTail);
        }
        animator->SetTrigger(fmt::format("{:02}idle", std::clamp(Durability(), 1, 2)));
    }

    Animator animator{"01idle", "02idle", "01crash", "02crash"};
    Weak<Node> particleTail;
};

REGISTER(CustomMovableBlockerPieceView)
REGISTER(ChocolateView)
REGISTER(DonutView)
REGISTER(CookieView)
REGISTER(CandyView)

}
