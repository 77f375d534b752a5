#include "game/events/race/Race.h"

#include "engine/core/Program.h"
#include "game/app/Director.h"
#include "game/data/QualitySettingHandler.h"
#include "game/events/race/RaceLog.h"
#include "game/events/race/RacePopups.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/LevelPage.h"
#include "game/Prelude.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "platform/ranking/MerrikHelper.h"

namespace Custom
{

static const AtStart entersTheRace(StartStage::BeforeFirstScene,
                                   [] { Q7NPlatform::Merrik::MerrikHelper::SetMerrikUser(Race::Instance()); });
static const ListEntry raisesTheBalloon(LevelRecords::Cleared, 90, [](const GameEndResult&) { Race::Instance()->CountLevel().Start(); });
static const EntryStep showsTheRace("BalloonRace", {.First = 110, .FromLevel = 120}, [] { return Race::Instance()->ShowOnEntry(); });

const Ref<Race>& Race::Instance()
{
    [[clang::no_destroy]] static const auto race = New<Race>();
    return race;
}

// ---- its rules

int Race::Goal() const
{
    constexpr int usual = 15;
    const Json* goal =
        CurrentSeason() && CurrentSeason()->metaData.is_object() ? CurrentSeason()->metaData.get_object().if_contains("goal") : nullptr;
    return goal && goal->is_int64() && goal->get_int64() > 0 ? int(goal->get_int64()) : usual;
}

bool Race::IsUnlocked() const { return PlayerInfo::HighestClearedLevelIndex() >= UnlockLevel; }

bool Race::CanStart() const
{
    return !Optimization::QualitySettingHandler::IsLowSpecAndroidDevice() &&
           PlayerInfo::HighestClearedLevelIndex() <= LevelEpisodeData::MaxLevel() - Goal();
}

bool Race::IsInSight() const { return Director::IsNetworkOK() && (CurrentGroup() || (IsUnlocked() && CanStart() && IsJoinable())); }

int Race::GetTier(const Season& ranking) const
{
    const int level = PlayerInfo::HighestClearedLevelIndex();
    const auto& limits = ranking.tierClassificationInfo;
    return 1 + int(std::ranges::find_if(limits, [level](int limit) { return level < limit; }) - limits.begin());
}

bool Race::IsTarget(const Season& ranking) const
{
    return ranking.rankingType == "race" && ranking.rankingId == fmt::format("{}-{}", Key(), ranking.seasonNumber);
}

// ---- the way from the lobby

Task<> Race::ShowOnEntry()
{
    constexpr double patience = 3;
    if (!IsUnlocked() || !co_await InTime(Refresh(), patience)) co_return;
    if (GetState() == State::Finished) co_return co_await Finish();
    if (GetState() == State::Progressing) co_return co_await Welcome();

    const int season = CurrentSeason()->seasonNumber;
    if (LevelPage::EnterCount < 2 || LastOfferedSeason() == season) co_return;
    LastOfferedSeason = season;
    if (IsJoinable() && CanStart()) co_await Offer(false);
}

Task<> Race::ShowState()
{
    if (GetState() == State::Finished) co_await Finish();
    else if (GetState() == State::Progressing) PopupUtility::Show<MerrikRaceProgressPopup>({CurrentGroup()});
    else co_await Offer(false);
}

Task<> Race::Offer(bool isAfterAPrize)
{
    HasScored = false;
    if (!co_await PopupUtility::ShowAsync<MerrikRaceEnterPopup>(isAfterAPrize)) co_return;
    RaceLog::Joined(*this);
    if (isAfterAPrize) WelcomedTo = CurrentGroup()->groupId;
    else co_await Welcome();
    co_await PopupUtility::ShowAsync<MerrikRaceProgressPopup>({CurrentGroup()});
}

/// He has his lives for each race that he joined, also when the game was closed before he saw them.
Task<> Race::Welcome()
{
    if (WelcomedTo() == CurrentGroup()->groupId) co_return;
    WelcomedTo = CurrentGroup()->groupId;
    co_await LevelPageEnterTask::ShowStartReward("RACE_TITLE", GainWhere::Common, MinutesOfLives);
}

Task<> Race::Finish()
{
    const std::optional<RewardInfos> prize = co_await Settle();
    if (!prize) co_return;
    SeenScores.clear();
    if (!IsJoinable() || !CanStart()) RaceLog::SeasonEnded(*this);
    co_await Offer(!prize->empty());
}

Task<> Race::ShowEnd(Ref<Group> standings, RewardInfos prize)
{
    RaceLog::Finished(*this);
    co_await PopupUtility::ShowAsync<MerrikRaceProgressPopup>({standings, !prize.empty()});
    if (!prize.empty()) co_await EventStartRewardPopup::ShowBooked({"RACE_PRIZE", prize});
}

}
