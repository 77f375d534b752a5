/*
 * Fills the popups of an event that runs in seasons: its start, its end and the ladder between
 * them. They look up the event by name when they open and draw from what it holds. The start popup
 * also begins the season for a player who is not locked out, and the end popup settles it. The
 * ladder popup makes a view from a template for each step, which draws itself against the step the
 * player has come to.
 */
#include "game/events/common/EventPopups.h"

#include "engine/scene/Template.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/events/common/LadderEvent.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/EventLocks.h"

REGISTER(EventStartPopup)
REGISTER(EventEndPopup)
REGISTER(LadderStepView)
REGISTER(LadderPopup)

static std::function<void()> AfterSteps(const std::string& event, int steps)
{
    // The name is captured by value, since this runs after the call has returned.
    return [event, steps] { LadderClimb::Of(event).PretendSteps(steps); };
}

/// For who may begin, and for who has not cleared enough levels.
auto EventStartPopup::Samples() const -> std::vector<Sample>
{
    const auto before = [this](bool isLocked)
    {
        return Sample({}, [name = event, isLocked]
        {
            SeasonEvent& about = SeasonEvent::Of(name);
            about.Season.Pretend(0);
            about.Season.Reset();
            Custom::PlayerInfo::SetHighestClear(isLocked ? 0 : about.UnlockLevel);
        });
    };
    return {before(false), before(true)};
}

void EventStartPopup::OnWillEnter()
{
    SeasonEvent& about = SeasonEvent::Of(event);
    const bool isLocked = about.Phase() == SeasonPhase::Locked;
    if (!isLocked) about.BeginInvited();
    if (gauge) gauge->ShowAll();
    playButton->SetActive(!isLocked);
    lockButton->SetActive(isLocked, about.UnlockLevel);
}

auto EventEndPopup::Samples() const -> std::vector<Sample>
{
    const int all = int(LadderClimb::Of(event).Ladder().steps.size());
    return {Sample({}, AfterSteps(event, 1)), Sample({}, AfterSteps(event, all))};
}

void EventEndPopup::OnWillEnter()
{
    SeasonEvent& ended = SeasonEvent::Of(event);
    over->SetActive(!ended.IsComplete());
    complete->SetActive(ended.IsComplete());
    // Comes after the words are chosen, so that they tell of the season as it stood before it was
    // settled.
    ended.Season.Settle();
}

// ---- the ladder

/// Many coins lie there as a pile.
static void DrawPile(const RewardInfos& rewards, StepPrize& prize)
{
    constexpr int many = 500;
    // A single reward of 500 coins becomes the pile; 499, or 500 beside another reward, keep their
    // usual picture.
    if (rewards.size() == 1 && rewards[0].IsCoin() && rewards[0].count >= many)
        prize.GetNode().GetBelow<RewardDrawer>(true)->SetSpriteForce(GlobalDrawSpriteData::Get(GlobalDrawSpriteData::BigCoin));
}

void LadderStepView::Draw(const LadderClimb& climb, int step)
{
    const int here = climb.Ladder().ShownStepAt(climb.EarnedCount());
    const bool isLast = size_t(step) + 1 == climb.Ladder().steps.size();
    const auto show = [](const std::vector<Weak<Node>>& parts, bool isShown)
    {
        for (const Weak<Node>& part : parts) part->SetActive(isShown);
    };
    show(first, step == 0);
    show(last, isLast);
    show(reached, step < here);
    show(current, step == here);
    show(ahead, step > here);
    // Follows the other switches, because a node of butLast may also be in reached, current or
    // ahead, which would show it again.
    if (isLast) show(butLast, false);
    number->SetText(std::to_string(step + 1));
    if (reachedNumber) reachedNumber->SetText(std::to_string(step + 1));
    prize->GetNode().SetActive(step >= here);
    prize->Draw(climb.Ladder(), step);
    DrawPile(climb.Ladder().steps[size_t(step)].rewards, *prize);
}

auto LadderPopup::Samples() const -> std::vector<Sample> { return {Sample({}, AfterSteps(event, 1))}; }

void LadderPopup::OnWillEnter()
{
    const LadderClimb& shown = LadderClimb::Of(event);
    const Ref<Template> look = Template::Named(event + "Step");
    const float height = look->Prototype().Size().y;
    const int count = int(shown.Ladder().steps.size()), here = shown.Ladder().ShownStepAt(shown.EarnedCount());
    gauge->ShowAll();

    Node& list = scroll->Content();
    const float room = roomBelow + height * float(count) + roomAbove;
    list.SetSize({list.Size().x, std::max(room, scroll->GetNode().Size().y)}); // a short one stands on its ground too
    for (int step = 0; step < count; ++step)
    {
        Node& made = *look->Make(&list);
        // Step 0 lies half a height above roomBelow: with 20 below and a height of 100 it is at
        // 70, and step 1 at 170.
        made.SetAnchoredPosition({0, roomBelow + height * (float(step) + 0.5f), 0});
        made.Get<LadderStepView>()->Draw(shown, step);
    }
    scroll->Stop();
    // The share runs from 0 at the first step to 1 at the last: index 3 of 7 steps gives 3 / 6 =
    // 0.5. A single step would divide by zero, so it takes 0.
    scroll->SetShare({0, count > 1 ? float(here) / float(count - 1) : 0});
}

void LadderPopup::OnClickInfo() { LadderClimb::Of(event).Explain(); }
