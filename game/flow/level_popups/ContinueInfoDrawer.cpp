/*
 * Draws an offer to continue: the price, the description and the moves, each only where the scene
 * has a place for it. If the moves have just increased, a task then shows the base number and lets
 * a pooled icon carry the extra moves to it.
 */
#include "game/flow/level_popups/ContinueInfoDrawer.h"

#include "game/data/SimpleSound.h"
#include "game/rewards/AddMoveEffect.h"
#include "game/ui/EffectHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using Q7NModule::VQPool::Pool;

REGISTER(ContinueInfoDrawer)

void ContinueInfoDrawer::DrawData(const ContinueInfo& info, Ptr<Node> effectRoot)
{
    if (coinCount) coinCount->SetText(fmt::format("<sprite=4> {0}", info.Cost));
    if (desc)
    {
        // Kept from the first draw, because SetText replaces the text that the key belonged to and
        // a later draw needs it again.
        if (descKey.empty()) descKey = desc->Key();
        desc->SetText(Localized(descKey, info.AddMove));
    }
    if (!moveCount) return;
    // The full number is set first, so it stands when no animation follows or its check fails.
    ShowMoves(info.AddMove);
    if (info.IsMoveIncreasedPoint && effectRoot) DrawDataWithAnimation(info.AddMove, *effectRoot).Start();
}

namespace
{

/// Goes back to its pool however its flight ends.
struct BorrowedIcon
{
    Weak<AddMoveIcon> icon;
    ~BorrowedIcon()
    {
        if (icon) Pool::AbandonImmediate(icon->GetNode());
    }
};

}

Task<> ContinueInfoDrawer::DrawDataWithAnimation(int addMove, Node& effectStart)
{
    constexpr int baseMoves = 5;
    if (!Assertion::Check(addMove > baseMoves, Format("(ContinueInfoDrawer.DrawDataWithAnimation) ContinueInfo is invalid!! | Move: {0} | "
                                                      "Count Text: {1} | Fail Count: {2}",
                                                      addMove, true, ContinueManager::TryCount())))
        co_return;
    // For 8 moves the number steps back to 5, the icon carries 3, and 8 appears when it lands.
    ShowMoves(baseMoves);
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await Frame.Delay(0.3, WhileEnabled());
    {
        const BorrowedIcon extra{Pool::GetItem<AddMoveIcon>("AddMoveIcon", effectStart)};
        Node& icon = extra.icon->GetNode();
        icon.SetLocalPosition({});
        icon.SetAngle(0);
        extra.icon->SetMove(addMove - baseMoves);
        extra.icon->ShowShine();
        icon.SetScale(0);
        SimpleSound::Play("daily_reward");
        // The icon grows until 0.3 seconds, rests until 0.5 and arrives at 1.0, swelling to 1.3 on
        // the way and shrinking to 0.8 in the last tenth.
        co_await Sequence::Make()
            .Append(ScaleTo(icon, 1, 0.3f))
            .Insert(0.5f, MoveTo(icon, moveCount->GetNode().Position(), 0.5f).SetEase(Ease(EaseKind::InBack, 1.05f)))
            .Insert(0.5f, ScaleTo(icon, 1.3f, 0.4f))
            .Insert(0.9f, ScaleTo(icon, 0.8f, 0.1f))
            .Ended(WhileEnabled());
    }
    if (!IsActive()) co_return;
    SimpleSound::Play("event_claim");
    EffectHandler::CreateEffect("AppearIconBig", effectStart, moveCount->GetNode().Position());
    ShowMoves(addMove);
    Node& badge = *moveCount->GetNode().Parent();
    badge.SetScale(0.92f);
    // Completing on cancellation leaves the badge at scale 1, not at a size in between, if the
    // drawer is disabled midway.
    co_await ScaleTo(badge, 1, 0.5f).SetEase(Ease(EaseKind::OutBack, 10)).Ended(WhileEnabled(), WhenCancelled::Complete);
}
