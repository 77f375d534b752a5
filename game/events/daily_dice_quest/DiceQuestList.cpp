/*
 * Shows the day's quests as a row of cards, lets their gauges catch up with the progress made, and
 * claims the finished ones. A card's index in items is its quest's number of the day, while
 * sortedQuestOrderIndexList holds those numbers in the order they stand on screen. Initialize()
 * makes, sorts and fills the cards and has to come first. AnimProgressQuestItems() then moves the
 * gauges, and AnimIfCompleteQuestItems() claims from the front of the row, which works because
 * sorting has put the finished quests there.
 */
#include "game/events/daily_dice_quest/DiceQuestList.h"

#include "engine/core/Clock.h"
#include "engine/scene/Template.h"
#include "game/data/SimpleSound.h"
#include "game/events/daily_dice_quest/DailyDiceQuest.h"

namespace Custom::DailyDiceQuest
{

REGISTER(DiceQuestItem)
REGISTER(DiceQuestList)

// ---- a card

void DiceQuestItem::InitView(int order)
{
    const DailyDiceQuestQuest& quest = QuestOfToday(order);
    icon->SetSprite(quest.QuestIconSpriteName());
    icon->SetNativeSize();
    icon->GetNode().SetScale(quest.QuestIconScaleValue());
    description->SetText(Localized(quest.QuestDescriptionLocalizationKey(), quest.Goal()));
    gauge->GetNode().SetActive(!quest.IsClaimed());
    reward->SetActive(!quest.IsClaimed());
    animator->Play(quest.IsClaimed() ? "checkIdle" : "idle");
    // A claimed card has its gauge and reward hidden, so there is nothing more to fill.
    if (quest.IsClaimed()) return;
    rewardCount->SetText(std::to_string(DailyDiceQuestController::RewardDiceCountList.at(size_t(order))));
    // The gauge starts from what the player saw last, not from the real progress; AnimProgress()
    // later covers the difference.
    gauge->UpdateGauge(std::min(quest.ShownProgress(), quest.Goal()), quest.Goal(), true).Start();
}

Task<> DiceQuestItem::AnimProgress(int order)
{
    const DailyDiceQuestQuest& quest = QuestOfToday(order);
    return gauge->UpdateGauge(std::min(quest.Progress(), quest.Goal()), quest.Goal());
}

Task<> DiceQuestItem::AnimCheck()
{
    reward->SetActive(false);
    animator->Play("check");
    co_await Frame.Delay(0.65, WhileInUse());
}

Task<> DiceQuestItem::AnimScaleDown()
{
    return Sequence::Make().Append(ScaleTo(*scaleRoot, 1.1f, 0.1f)).Append(ScaleTo(*scaleRoot, 0, 0.2f)).SetTarget(*this).Ended();
}

Task<> DiceQuestItem::AnimScaleUp()
{
    return Sequence::Make().Append(ScaleTo(*scaleRoot, 1.1f, 0.2f)).Append(ScaleTo(*scaleRoot, 1, 0.1f)).SetTarget(*this).Ended();
}

// ---- the row

void DiceQuestList::Initialize()
{
    const int count = std::min(int(TheEvent().Assigned().size()), DailyDiceQuestController::TodayQuestsCount);
    // Cards are kept, so calling this again makes only those that are lacking.
    while (int(items.size()) < count)
        items.emplace_back(Template::Named("DailyDiceQuestItem")->Make(scroll->Content())->Get<DiceQuestItem>());
    SetPositionOrderIndexListBySort();
    // With a padding of 24, a space of 14 and five cards this starts at 48 + 56 = 104, and the
    // cards' widths follow. The max keeps an empty row from having a negative gap.
    float width = 2 * padding + space * float(std::max(count - 1, 0));
    for (int i = 0; i < count; ++i)
    {
        width += items[size_t(i)]->Width();
        items[size_t(i)]->InitView(i);
    }
    scroll->Content().SetSize({width, scroll->Content().Size().y});
    const Vector2 usual = GetNode().Size();
    // The row grows up to the window's width but never below its present one: for cards of 900, a
    // row of 700 and a window of 800 it becomes 800 and scrolls.
    scroll->GetNode().SetSize({std::max(usual.x, std::min(width, window->Size().x)), usual.y});
}

void DiceQuestList::SetPositionOrderIndexListBySort()
{
    sortedQuestOrderIndexList.resize(items.size());
    std::iota(sortedQuestOrderIndexList.begin(), sortedQuestOrderIndexList.end(), 0);
    std::ranges::stable_sort(sortedQuestOrderIndexList, {}, [](int order)
    {
        const DailyDiceQuestQuest& quest = QuestOfToday(order);
        const int percent = quest.Goal() > 0 ? int(float(quest.Progress()) / float(quest.Goal()) * 100) : 0;
        // Claimed quests go last through the first value. In the second a single percent outweighs
        // the order: quest 3 at 50% gives -497 and comes before quest 1 at 20% with -199. At equal
        // percent the lower number wins.
        return std::pair(quest.IsClaimed() ? 1000 : 0, order - 10 * percent);
    });
    for (int i = 0; i < int(items.size()); ++i) items[size_t(i)]->SetPos(GetQuestItemPosX(i));
}

bool DiceQuestList::IsSorted() const
{
    return Assertion::Check(!sortedQuestOrderIndexList.empty(), "Call SetPositionOrderIndexListBySort");
}

float DiceQuestList::GetQuestItemPosX(int order) const
{
    if (!IsSorted()) return 0;
    // For place 2 and cards 200 wide, x is 24 + 2 * (200 + 14) = 452.
    const auto place = std::ranges::find(sortedQuestOrderIndexList, order) - sortedQuestOrderIndexList.begin();
    float x = padding;
    for (long i = 0; i < place; ++i) x += items[size_t(i)]->Width() + space;
    return x;
}

Task<> DiceQuestList::AnimProgressQuestItems()
{
    const std::vector<Ref<Quest>> quests = TheEvent().Assigned();
    const auto isNews = [](const Ref<Quest>& quest) { return quest->ShownProgress() < quest->Progress(); };
    if (std::ranges::any_of(quests, isNews)) SimpleSound::Play("Tier_count");
    std::vector<Task<>> running;
    // All gauges are started before the first is awaited, so they move together.
    for (int i = 0; i < int(items.size()); ++i) running.push_back(items[size_t(i)]->AnimProgress(i));
    for (const Task<>& one : running) co_await one;
    // Only after the animation does the seen value catch up, so the next call is silent unless
    // there is new progress.
    for (const Ref<Quest>& quest : quests) quest->ShownProgress = quest->Progress();
}

Task<> DiceQuestList::AnimIfCompleteQuestItems()
{
    if (!IsSorted()) co_return;
    const Cancellation::Token here = WhileInUse();
    std::vector<int>& order = sortedQuestOrderIndexList;
    // Each claimed quest moves to the back, so the loop ends at the first one in front that cannot
    // be claimed.
    while (QuestOfToday(order.front()).CanClaim())
    {
        const int first = order.front();
        const Weak<DiceQuestItem> item = items[size_t(first)];
        // The claim comes before the animations: if the player leaves in the middle, it has
        // already been made.
        TheEvent().OnClaimQuest(first);
        SimpleSound::Play("particle");
        co_await item->AnimCheck().OrThrow();
        // The list may have gone out of use during a wait, so this is checked before its members
        // are touched again.
        here.ThrowIfCancelled();
        co_await item->AnimScaleDown();
        here.ThrowIfCancelled();
        // Taken out first, so that GetQuestItemPosX() gives the others their places with the gap
        // closed. It is put back at the end before its own place is asked for.
        order.erase(order.begin());
        std::vector<Task<>> moves;
        for (const int other : order)
            moves.push_back(MoveAnchoredTo(items[size_t(other)]->GetNode(), Axis::X, GetQuestItemPosX(other), 0.3f).Ended());
        for (const Task<>& move : moves) co_await move;
        here.ThrowIfCancelled();
        order.push_back(first);
        item->InitView(first);
        item->SetPos(GetQuestItemPosX(first));
        // Not awaited, so the next claim can begin while this card is still growing.
        item->AnimScaleUp().Start();
    }
}

}
