#include "engine/core/Clock.h"
#include "engine/resources/Resources.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/EventStanding.h"
#include "game/events/common/LadderCheats.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/banners/TopBannerController.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/tabs/TabHome.h"
#include "game/notifications/GamePushes.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "ui_framework/makers/FennixManager.h"

using Q7NModule::Fennix::FennixManager, Q7NModule::Fennix::PanelTab;

namespace
{

/// The fuel.
class InGameZurIvoreEvent final : public Custom::CollectingHook
{
public:
    InGameZurIvoreEvent() : CollectingHook("ZurIvore") {}
    bool Collects(Custom::GameStateIndex state, const Custom::Entity& hit) const override
    {
        return state != Custom::GameStateIndex::BONUS && Custom::IsPlainPiece(hit, Custom::CustomColorIndex::BLUE);
    }
};

/// Blue candies fuel a plane, which climbs from gift to gift through the clouds. A season has three days, and another begins at once.
class ZurIvore final : public LadderEvent
{
public:
    ZurIvore()
        : LadderEvent("ZurIvore", "event_zurivore", 15, Seasons::Every(DateTime(2022, 9, 15), TimeSpan::FromDays(3), TimeSpan::FromDays(3)))
    {}

    /// It makes way for the cup, whose players collect other pieces.
    SeasonPhase Phase() const override { return EventStanding::HasTrophies ? SeasonPhase::Closed : PhaseOnTheMap(); }

    /// While the cup has the map, only the banner makes way. After a flight nothing is there until the player comes back to the lobby; the
    /// next one then waits for him, though its invitation may still wait for its turn.
    bool IsShown() const override
    {
        const SeasonPhase phase = PhaseOnTheMap();
        const bool isOver = phase == SeasonPhase::Owing || (phase == SeasonPhase::Running && IsComplete());
        if (isOver) return ShownCount() < EarnedCount(); // the last gifts are still to be seen
        return phase == SeasonPhase::Locked || phase == SeasonPhase::Running || (phase == SeasonPhase::MayBegin && !HasJustEnded());
    }

    /// Who has heard of the end of a flight is invited to the next one when he comes back to the lobby.
    Task<> ShowDuePopups() override
    {
        Q7NLogger::Log("Called ZurIvore.Helper:ShowPopupAsyncIfCan()");
        const Cancellation::Token entered = Lobby::WhileEntered();
        const bool isOver = Phase() == SeasonPhase::Owing || (Phase() == SeasonPhase::Running && IsComplete());
        if (!isOver && HasJustEnded()) co_return;
        if (isOver) goodbye = entered;
        co_await LadderEvent::ShowDuePopups();
    }

    int NewCount() const override { return Progress().Earned() - ShownCount(); }

    /// The designs of assets/ZurIvoreData.json take turns.
    const RewardLadder& LadderOf(int season) const override
    {
        static const auto designs = []
        {
            std::vector<RewardLadder> read;
            FromJson(read, ParseJson(Resources::ReadText("ZurIvoreData")));
            if (read.empty()) throw JsonError("ZurIvore Manager :: GetSeason :: Data.seasonList is null");
            return read;
        }();
        return designs.at(size_t(std::max(season, 0)) % designs.size());
    }

    /// Who has flown before that begins with the number of his candies. His paid gifts are not forgotten, or he would have them twice.
    void BeginToCountLevels()
    {
        if (wonLevels() < 0) wonLevels = Phase() == SeasonPhase::Running ? Progress().Earned() : 0;
    }

private:
    bool HasJustEnded() const { return goodbye && !goodbye->IsCancelled(); }

    /// Behind its last level no flight begins.
    SeasonPhase PhaseOnTheMap() const
    {
        const SeasonPhase phase = LadderEvent::Phase();
        return phase == SeasonPhase::MayBegin && LevelEpisodeData::IsAllClear() ? SeasonPhase::Closed : phase;
    }

    Ref<Custom::CollectingHook> MakeHook() const override { return New<InGameZurIvoreEvent>(); }
    int MostEarned() const override { return std::numeric_limits<int>::max(); } // the log hears the full count

    void OnEarned(int paidSteps) override
    {
        if (IsInLevel()) wonLevels += 1;
        if (paidSteps > 0)
            LogHelper::SendCustomLog("CollectEvent",
                                     {Ladder().StepAt(Progress().Earned()), Q7NModule::CommonLog::MarrowbyStage::StageName(), wonLevels(),
                                      Progress().Earned(), Progress().Season + 1, 1});
    }

    SavedValue<int> wonLevels{"ZurIvorePlayLevelCount", InCloud, -1}; // below zero: not counted yet
    std::optional<Cancellation::Token> goodbye; // the visit to the lobby in which a flight has ended
};

ZurIvore event;
const ListEntry countsLevels(Director::WithPlatform, Director::Late::ZurIvore, [] { event.BeginToCountLevels(); });
const ListEntry countsFromTheFirstLevel(Custom::InGameEventController::Hooks, -10,
                                        [](Custom::InGameEventController&) { event.BeginUninvited(); });
const ListEntry hasBanner(TopBannerController::Banners, 10, [] { return "ZurIvoreBanner"; });
const ListEntry hasTile(TabEvent::Widgets, 32, [] { return "ZurIvoreTile"; });
const ListEntry warnsOfLoss(FailInfo::Lines, FailInfoOrder::ZurIvore, [] { return "ZurIvoreFailInfo"; });
const ListEntry warnsOfGift(FailInfo::AdditionalLines, FailInfoOrder::ZurIvore, [] { return "ZurIvoreFailInfoAdditional"; });

/// A flight ends while the lobby is open. The player hears of it after whatever is on the screen, and the banner goes.
Task<> TurnToTheNextFlight()
{
    co_await Frame.Until([] { return PopupUtility::IsNoPopup() && !SwitchSceneManager::OnLoading; }, Lobby::WhileEntered());
    if (event.Phase() == SeasonPhase::Owing) co_await event.ShowDuePopups().OrThrow();
    TabHome::RefreshTopBanner();
}
const ListEntry turnsAtMidnight(Lobby::DayChanged, Lobby::Setup::Seasons, []
{
    if (Lobby::Instance->IsEnterProcessEnd()) TurnToTheNextFlight().Start(); // else the entry comes to it, or the next one
});

/// That the fuel runs out in six hours, and that the next plane waits. Neither is of use without a level to win.
class ZurIvorePush final : public Q7NModule::PushCenter::PushBase
{
    Generator<Q7NModule::PushCenter::PushInfo> GetPushInfos() override
    {
        if (event.Phase() != SeasonPhase::Running || event.IsComplete() || LevelEpisodeData::IsAllClear()) co_return;
        const DateTime end = event.Season.EndOf();
        co_yield PushInfoFactory::Create(PushMessageKey::ZurIvoreEndSoon, end.AddHours(-6));
        co_yield PushInfoFactory::Create(PushMessageKey::ZurIvoreStarted, end.AddHours(9));
    }
};
const ListEntry cheats(CheatElements::All, CheatGroup::ZurIvore, [] { return LadderCheats(event); });
const ListEntry cheatTab(FennixManager::Tabs, 70, [] { return PanelTab{"ZurIvore", [] { return LadderCheats(event); }}; });
const GamePushes::Entry<ZurIvorePush> remindsOfTheFlight(GamePushes::Resting);

}
