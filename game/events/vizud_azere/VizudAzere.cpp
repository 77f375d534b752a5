#include "game/events/vizud_azere/VizudAzere.h"

#include "engine/core/Program.h"
#include "game/analytics/LogHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/EventStanding.h"
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/events/vizud_azere/VizudAzereViews.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelRecords.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/side_bar/SideBarController.h"

using namespace Custom;

// ---- the seasons

/// A short one to try it out, and since then one that does not end.
static std::optional<::Season> SeasonOf(int index)
{
    if (index < 0) return std::nullopt;
    if (index == 0) return ::Season{0, DateTime(2024, 7, 30), DateTime(2024, 8, 15)};
    return ::Season{1, DateTime(2024, 8, 16), DateTime::MaxValue()};
}

static Seasons TwoSeasons()
{
    const auto at = [](DateTime moment) -> std::optional<::Season>
    {
        for (const int index : {0, 1})
            if (const auto season = SeasonOf(index); season->start <= moment && moment <= season->end) return season;
        return std::nullopt;
    };
    return {at, SeasonOf};
}

VizudAzere::VizudAzere()
    : SeasonEvent("VizudAzere", "event_vizudazere", CharacterBoosterHelper::GetUnlockLevel(CustomCharacterBoosterIndex::Rainbow),
                  TwoSeasons())
{}

/// It begins by itself when the lobby is entered, and has a lock until then.
SeasonPhase VizudAzere::Phase() const
{
    const SeasonPhase phase = SeasonEvent::Phase();
    return phase == SeasonPhase::MayBegin ? SeasonPhase::Locked : phase;
}

void VizudAzere::OnEnterLevelPage()
{
    if (Season.Owing())
    {
        Season.Reset();
        WinStreakCountAfterActivated = 0;
        Fill(0);
        HasExposedPopup = false;
    }
    if (SeasonEvent::Phase() == SeasonPhase::MayBegin) Season.Begin();
    if (HasMasterGift() && IsActivated()) MakeMaster(true);
    TellStanding();
}

// ---- the book

bool VizudAzere::CanPlay() const { return IsActivated() && CurrentGameData::Kind().isOfTheMap; }

void VizudAzere::Fill(int pages)
{
    CurrentWinStreakCount = pages;
    OnShownAnim();
}

void VizudAzere::OnShownAnim()
{
    PrevWinStreakCount = CurrentWinStreakCount();
    TellStanding();
}

void VizudAzere::OnClearLevel()
{
    if (!CanPlay()) return;
    if (IsMaster()) WinStreakCountAfterActivated += 1;
    else CurrentWinStreakCount += 1;
    TellStanding();
}

void VizudAzere::OnFailLevel()
{
    if (!CanPlay() || !IsMaster()) return;
    WinStreakCountAfterActivated = 0;
    Fill(0);
}

void VizudAzere::TellStanding() const
{
    EventStanding::IsMaster = IsMaster();
    EventStanding::WinStreakCountAfterActivated = WinStreakCountAfterActivated();
    EventStanding::CanBecomeMaster = Season.Current().has_value();
}

void VizudAzere::ActivateMasterCharacterForce() { MakeMaster(false); }

/// The gift comes only once, so it is not used up before the event has begun.
void VizudAzere::MakeMaster(bool isLate)
{
    LogHelper::SendCustomLog("master_activate", {isLate ? "1" : "0", IsActivated(), Season.Current().has_value()});
    HasMasterGift = !IsActivated();
    if (!IsActivated()) return;
    WinStreakCountAfterActivated = 0;
    Fill(MaxWinStreakCount);
}

void VizudAzere::CheatForceWinStreak(int value) { Fill(value); }

// ---- what is seen of it

void VizudAzere::OpenMainPopup() const
{
    PopupUtility::Show<VizudAzerePopup>({}, [](bool wantsToPlay)
    {
        if (!wantsToPlay || !Lobby::Instance) return;
        Lobby::Instance->GoToHome();
        NextToPlay::ShowReadyPopupAtIcon();
    });
}

/// He is one as soon as the icon has shown the last page.
bool VizudAzere::HasNewMaster() const { return IsActivated() && CurrentWinStreakCount() == MaxWinStreakCount && !HasExposedMasterPopup(); }

/// Once for each season, and once for the first time that he is a master; one of them in each entry.
Task<> VizudAzere::ShowNews()
{
    SavedValue<bool>& hasSeen = HasExposedPopup() ? HasExposedMasterPopup : HasExposedPopup;
    const bool isDue = HasExposedPopup() ? IsMaster() : IsActivated();
    if (!isDue || hasSeen() || !Invitations::TakeTurn()) co_return;
    const bool wantsToPlay = co_await PopupUtility::ShowAsync<VizudAzerePopup>();
    hasSeen = true;
    if (wantsToPlay) LevelPageEnterTask::AddShowReadyPopup();
}

// ---- where it takes part

namespace
{

VizudAzere event;

const ListEntry beginsAndEnds(Lobby::AfterSetup, Lobby::Setup::Seasons, [] { event.OnEnterLevelPage(); });
const ListEntry comesBeforeInvitations(Invitations::Alone, Invitations::Cause::Honour,
                                       [] { return event.HasNewMaster() ? "VizudAzere" : nullptr; });
const EntryStep showsNews("VizudAzere", {.First = EntryPhase::Invitations + 50, .FromLevel = EntryPhase::Invitations + 50},
                          [] { return event.ShowNews(); });

const ListEntry fillsAPage(LevelRecords::Cleared, LevelRecords::Phase::Earns, [](const GameEndResult&) { event.OnClearLevel(); });
const ListEntry losesItsMaster(LevelRecords::Failed, LevelRecords::Phase::Counts, [](GameEndResult)
{
    event.OnFailLevel();
    return Task<>::Done();
});
const ListEntry losesItsMasterToo(LevelRecords::Quit, LevelRecords::Phase::Counts, [](const GameEndResult&) { event.OnFailLevel(); });

const ListEntry comesAsAGift(KasbrinRewardHelper::Commands, "master_activate", [](int) { event.ActivateMasterCharacterForce(); });

const AtStart tellsAnInterruptedLevel(StartStage::BeforeFirstScene, [] { event.TellStanding(); });
const DataSyncTarget tellsAfterASync([](SyncDataContainer&) {}, [] { event.TellStanding(); });

const ListEntry cheats(CheatElements::All, CheatGroup::VizudAzere, []
{
    const auto fill = [](float pages)
    {
        event.CheatForceWinStreak(int(pages));
        SideBarController::RedrawAll();
    };
    return std::vector{PanelRow::Slider("Pages", {.least = 0, .most = VizudAzere::MaxWinStreakCount, .format = "{:.0f}/10"},
                                        {[] { return float(event.CurrentWinStreakCount()); }, fill})};
});

}
