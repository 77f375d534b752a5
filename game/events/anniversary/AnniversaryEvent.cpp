#include "game/events/anniversary/AnniversaryEvent.h"

#include "engine/resources/Resources.h"
#include "game/events/anniversary/AnniversaryPopups.h"
#include "game/events/anniversary/InGameAnniversaryEvent.h"
#include "game/events/common/ChestIcon.h"
#include "game/events/common/LadderCheats.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/ui/NoConnectionPopup.h"
#include "platform/time/ServerTime.h"

using namespace Engine;

static std::optional<Season> SeasonOf(const DatedRound* round)
{
    return round ? std::optional(Season{round->number, round->from, round->until}) : std::nullopt;
}

static Seasons RoundsOf(const Dated& days)
{
    const auto of = [&days](int number)
    {
        const auto round = std::ranges::find(days.Rounds(), number, &DatedRound::number);
        return SeasonOf(round == days.Rounds().end() ? nullptr : &*round);
    };
    return {[&days](DateTime moment) { return SeasonOf(days.On(moment)); }, of};
}

AnniversaryEvent::AnniversaryEvent(const Dated& days, int unlockLevel)
    : ChestEvent(days.Name, "AnniversaryEventStartReward", unlockLevel, RoundsOf(days))
{}

auto AnniversaryEvent::Data() const -> const Contents&
{
    if (!contents) FromJson(contents.emplace(), ParseJson(Resources::ReadText(Name + "TierData")));
    return *contents;
}

Ref<Custom::CollectingHook> AnniversaryEvent::MakeHook() const { return New<Custom::InGameAnniversaryEvent>(); }

int AnniversaryEvent::LastConfirmedTicketCount() const
{
    return std::max(Progress().Counted() - Ladder().GoalBefore(RewardReceivedCount()), 0);
}
int AnniversaryEvent::TicketCount() const { return std::max(Progress().Earned() - Ladder().GoalBefore(RewardReceivedCount()), 0); }

/// Badges of a level that was begun in time count after the last midnight too.
void AnniversaryEvent::OnLevelWon()
{
    if (Phase() != SeasonPhase::Owing) return ChestEvent::OnLevelWon();
    Progress().Earned = std::min(Progress().Earned() + CollectedInLevel(), Ladder().TotalGoal());
}

// ---- in the lobby

/// What joining brings would come again with each date that the player sets, so it waits for a time that he cannot.
static bool IsSureOfTheDate() { return Q7NModule::TimeUtility::ServerTime::Instance().IsValidServerTime(); }

Task<> AnniversaryEvent::CheckEventStart()
{
    if (!IsSureOfTheDate() || Phase() != SeasonPhase::MayBegin || !Pay(StartRewards(), [this] { Season.Begin(); })) co_return;
    SideBarController::RedrawAll();
    co_await PopupUtility::ShowByNameAsync(Name + "StartPopup");
    co_await GainAnimateHelper::GainRewardsIfCan(Origin);
    if (!KnowsTheRules()) co_await SideBarController::PointAt([this] { return ChestIcon::Of(*this); }, Name + "Icon");
}

void AnniversaryEvent::OpenMainPopup() const
{
    if (Phase() != SeasonPhase::MayBegin) OpenScreen().Start();
    else if (IsSureOfTheDate()) Of<AnniversaryEvent>(Name).CheckEventStart().Start();
    else PopupUtility::Show<NoConnectionPopup>();
}

Task<> AnniversaryEvent::OpenScreen() const
{
    const bool wantsToPlay = co_await PopupUtility::ShowByNameAsync<AnniversaryEventMainPopup>(Name + "MainPopup", Nothing());
    SideBarController::RedrawAll();
    if (IsComplete()) co_await Of<AnniversaryEvent>(Name).SayGoodbye();
    else if (wantsToPlay) LevelPage::ShowReadyPopupAtIcon();
}

/// Once in the player's life.
Task<> AnniversaryEvent::SayGoodbye()
{
    const std::string popup = Name + "CompletePopup";
    if (!BasePopupHandler::HaveEverSeen(popup)) co_await PopupUtility::ShowByNameAsync(popup);
}

namespace
{

const Dated christmas("ChristmasEvent");
AnniversaryEvent event(christmas, 49);
const EntryStep joinsTheEvent("AnniversaryEvent", {.FromLevel = 240}, [] { return event.CheckEventStart(); });
const ListEntry showsNewTickets(IconGainAnimations::Icons, 80, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    if (ChestIcon::HasNewsOf(event)) co_await run->Await(ChestIcon::ShowNewsOf(event));
    co_return false;
});
const ListEntry hasIcon(SideBarController::Icons, 80, [] { return "ChristmasEventIcon"; });
const ListEntry hasTile(TabEvent::Widgets, 80, [] { return "ChristmasEventTile"; });
const ListEntry cheats(CheatElements::All, CheatGroup::AnniversaryEvent, [] { return LadderCheats(event); });

}
