/*
 * Runs one lesson of the first level as a popup: either three sweets to tap, or the goals to read.
 * OnWillEnter raises the nodes in question above the curtain, AnimationIn darkens it, and
 * OnDidEnter starts the lesson. The tap lesson is a coroutine that watches the states of the
 * sweets and closes the popup by itself, while the goal lesson waits for the player's tap. Leaving
 * cancels the coroutine through `open`; the lifted nodes come down only once the popup has left or
 * is destroyed.
 */
#include "game/modes/match3d/Match3DPlayTutorialPopup.h"

#include "engine/drawing/Fades.h"
#include "game/analytics/LogHelper.h"
#include "game/data/SimpleSound.h"

namespace Custom
{

using Match3D::Sweet;

REGISTER(Match3DPlayTutorialPopup)

static constexpr Color dark{0, 0, 0, 0.7f}, clear{0, 0, 0, 0};
static constexpr float curtainSeconds = 0.3f;
static constexpr double fingerDelay = 3; // he may find the second and the third by himself

void Match3DPlayTutorialPopup::OnWillEnter()
{
    open.Renew();
    running = this;
    SimpleSound::Play("popup");
    finger->SetActive(false);
    bubble->SetActive(false);
    SetSkipAvailable(false);
    curtain->SetColor(clear);
    // In the tap lesson the touches have to get past the curtain to the sweets beneath it.
    curtain->SetTouchable(Param().about == Match3DLesson::About::Goals);
    // Two above the canvas, since the lifted nodes lie one above it: with the canvas at 10 they
    // are at 11 and this is at 12.
    front->SetSorting(SortingLayer::Front, Canvas()->SortingOrder() + 2);
    if (!Param().view) return;
    for (Node* node : Param().about == Match3DLesson::About::Taps ? Param().view->TrayParts() : Param().view->GoalParts())
        lifted.emplace_back(*node, SortingLayer::Front, Canvas()->SortingOrder() + 1, false);
}

Task<> Match3DPlayTutorialPopup::AnimationIn() { return ColorTo(*curtain, dark, curtainSeconds).SetId(CommonTweenKey()).Ended(); }
Task<> Match3DPlayTutorialPopup::AnimationOut() { return ColorTo(*curtain, clear, curtainSeconds).Ended(); }

void Match3DPlayTutorialPopup::OnDidEnter()
{
    if (!Param().view) return SetSkipAvailable(true);
    if (Param().about == Match3DLesson::About::Goals) TeachGoals();
    else TeachTaps(open.GetToken()).Start();
}

void Match3DPlayTutorialPopup::OnWillLeave()
{
    open.Cancel();
    finger->SetActive(false);
    bubble->SetActive(false);
    SetSkipAvailable(false);
}

void Match3DPlayTutorialPopup::OnDestroyed()
{
    open.Cancel();
    LayerDown();
    BasePopupHandler::OnDestroyed();
}

void Match3DPlayTutorialPopup::LayerDown()
{
    lifted.clear();
    // The empty list makes the view put the taught sweets back on their usual layer, and let go of
    // those still on the board.
    if (Param().view) Param().view->SetTutorial({});
}

void Match3DPlayTutorialPopup::OnClickClose()
{
    // The escape key ends up here as well, so neither it nor a tap closes the popup while the
    // three sweets are taught.
    if (canSkip && CanEscape()) Close();
}

void Match3DPlayTutorialPopup::SetSkipAvailable(bool value)
{
    canSkip = value;
    tapToSkip->SetActive(value);
}

void Match3DPlayTutorialPopup::SetFingerOn(Vector3 world)
{
    finger->SetActive(true);
    finger->SetPosition({world.x, world.y, 0});
}

void Match3DPlayTutorialPopup::SetBubble(const char* key, float y)
{
    bubble->SetActive(true);
    bubble->SetLocalPosition({0, y});
    description->SetText(Localized(key));
    PunchScale(*bubble, {0.1f, 0.1f, 0}, 0.3f, 1).SetId(CommonTweenKey());
}

/// In whatever order he takes them. The finger points at the first at once, and at the next when he hesitates.
Task<> Match3DPlayTutorialPopup::TeachTaps(Cancellation::Token token)
{
    constexpr size_t most = 3;
    const Ref<Match3D::PlayController> controller = Param().controller;
    std::vector<Ref<Sweet>> sweets;
    for (const Ref<Sweet>& sweet : controller->Sweets())
        if (sweet->kind == Kind && sweet->state == Sweet::State::OnBoard && sweets.size() < most) sweets.push_back(sweet);
    if (sweets.empty()) LogHelper::SendAssertLog("ZozirIrid.Match3DFirstLevelTutorial.Activate", "tutorialEntityViews.IsEmpty()");
    if (sweets.size() < most) co_return Close(); // they would never go
    Param().view->SetTutorial(sweets);
    constexpr float below = 360;
    const auto heights = sweets | std::views::transform([&](const Ref<Sweet>& sweet) { return Param().view->PlaceOf(*sweet).y; });
    // The bubble hangs under the lowest of the three: with sweets at 100, 30 and -50 it is put at
    // -410.
    SetBubble("ZOZIR_IRID_TUTORIAL_1", std::ranges::min(heights) - below);

    double fingerFrom = Frame.Time;
    size_t left = sweets.size();
    co_await Frame.Until([&]
    {
        const auto isThere = [](const Ref<Sweet>& sweet) { return sweet->state == Sweet::State::OnBoard; };
        const size_t now = size_t(std::ranges::count_if(sweets, isThere));
        // The exchange stores the new count and yields the former one, so this runs only on a
        // change. When a sweet is taken at second 10, the finger vanishes and points at the next
        // from second 13.
        if (std::exchange(left, now) != now)
        {
            fingerFrom = Frame.Time + fingerDelay;
            finger->SetActive(false);
        }
        if (const auto next = std::ranges::find_if(sweets, isThere); next != sweets.end() && Frame.Time >= fingerFrom)
            SetFingerOn(Param().view->PlaceOf(**next));
        // Collected alone is not enough: MatchThree sets it before the view plays the match, and
        // the controller stays busy until that has ended.
        return !controller->IsBusy() &&
               std::ranges::all_of(sweets, [](const Ref<Sweet>& one) { return one->state == Sweet::State::Collected; });
    }, token);
    Close();
}

void Match3DPlayTutorialPopup::TeachGoals()
{
    constexpr float below = 220;
    SetBubble("ZOZIR_IRID_TUTORIAL_2", Param().view->GoalParts().front()->Position().y - below);
    SetSkipAvailable(true);
}

}
