/*
 * Takes a notice from the pool, pops it in, keeps it for its duration, fades it out and gives it
 * back. Display drives these steps, while OnUpdate counts presses between the two pops and may
 * give the box back sooner. Asserts reported for testers are shown in the same box.
 */
#include "game/ui/MessageBoxAnim.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/drawing/Fades.h"
#include "engine/input/Input.h"
#include "game/analytics/LogHelper.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::VQPool::Pool;

REGISTER(MessageBoxAnim)

/// The place of an error has no blanks, and in one piece it would be printed very small.
static std::string WithBreaks(std::string_view place)
{
    std::string text;
    // A zero-width space after each dot and underscore lets the line break there: Foo.Bar_Baz may
    // break after the dot or after the underscore.
    for (const char c : place) (text += c) += c == '.' || c == '_' ? "\u200B" : "";
    return text;
}

static const AtStart showsErrorsToTesters(StartStage::BeforeFirstScene, []
{
    LogHelper::OnAssertOfTester.Add([](const std::string& where)
    {
        if (where.starts_with("MessageBoxAnim")) return; // it would fail again
        MessageBoxAnim::ShowText("Error! Check log:\n" + WithBreaks(where), 10000, 10);
    });
});

Ptr<MessageBoxAnim> MessageBoxAnim::Show(std::string_view message, int durationMillisecond, int closeCount, float height, bool hasInboxIcon)
{
    return ShowText(LocalizationHelper::GetString(message, message), durationMillisecond, closeCount, height, hasInboxIcon);
}

Ptr<MessageBoxAnim> MessageBoxAnim::ShowText(std::string text, int durationMillisecond, int closeCount, float height, bool hasInboxIcon)
{
    const Ptr<MessageBoxAnim> box = Pool::GetItem<MessageBoxAnim>();
    if (!Assertion::Check(bool(box), "(MessageBoxAnim) instance is null!")) return nullptr;
    // A box sent away by a press still has this set from its last showing; presses must not count
    // before the new one has popped in.
    box->canCloseForce = false;
    box->duration = durationMillisecond;
    box->closeInputCount = closeCount;
    box->canvasGroup->SetAlpha(0);
    box->messageText->SetText(std::move(text));
    box->inboxIcon->SetActive(hasInboxIcon);
    box->scaleRoot->SetLocalPosition({0, height, 0});
    box->scaleRoot->SetScale(1);
    box->Display().Start();
    return box;
}

Task<> MessageBoxAnim::Display()
{
    co_await Pop(0.05f, 1).OrThrow();
    canCloseForce = true;
    co_await Frame.Delay(duration / 1000.0, WhileEnabled());
    canCloseForce = false;
    co_await Pop(0.1f, 0).OrThrow();
    Pool::Abandon(GetNode());
}

Task<> MessageBoxAnim::Pop(float punch, float alpha)
{
    // Taken before the wait, so it belongs to this showing. If the box was disabled and shown
    // again meanwhile, it is active but this token is cancelled, and the old Display stops instead
    // of steering the new notice.
    const Cancellation::Token showing = WhileEnabled();
    Sequence& pop = Sequence::Make().Append(PunchScale(*scaleRoot, {punch, punch, punch}, 0.2f, 1, 1));
    co_await pop.Join(FadeTo(*canvasGroup, alpha, 0.2f)).SetId(Id()).Ended();
    if (showing.IsCancelled() || !IsActive()) throw Cancelled{};
}

void MessageBoxAnim::OnUpdate()
{
    // The order of the tests matters: presses during the pops do not use up the count. With a
    // count of 1 the first press closes the box, with 10 the tenth.
    if (canCloseForce && Input::IsAnyDown() && --closeInputCount <= 0) Pool::AbandonImmediate(GetNode());
}

// The tweens carry this Id, so none goes on changing a box that is back in the pool.
void MessageBoxAnim::OnDisabled() { Tweens::Kill(Id()); }
