/*
 * Ties the challenge levels to the game: where on the road they are offered, how they are played
 * and what is logged of them. The lobby asks CanShowChance and, when it is true, shows an entry
 * that starts Offer. Offer waits for the player's answer, records it through ChallengeLevelHelper
 * and starts the level. From there the LevelKind entry decides the look, the popups and the
 * rewards, and a handler for ended levels sends the log. Helper, offer and cheats share one
 * manager and the flag EnabledByCheat.
 */
#include "game/analytics/LogHelper.h"
#include "game/app/LevelRoad.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/events/challenge/ChallengeLevelHelper.h"
#include "game/events/challenge/ChallengeLevelPopups.h"
#include "game/events/common/SeasonRecord.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/NextToPlay.h"
#include "game/rewards/RewardManager.h"
#include "game/rewards/Stake.h"
#include "game/rules/definition/CustomGlobalSettings.h"
#include "game/ui/MessageBoxAnim.h"
#include "ui_framework/makers/CheatManager.h"

using Q7NModule::Fennix::CheatManager;

using namespace Custom;

// ---- when there is one

namespace
{

class ChallengeLevelInitializer final : public IChallengeLevelInitializer
{
public:
    int ChallengeLevelCount() const override { return 10; } // as many as are drawn: one for each point of the road so far
    int GetCurrentNormalLevelIndex() const override { return PlayerInfo::HighestClearedLevelIndex(); }
    bool CanBeCandidate(int levelIndex) const override { return std::ranges::count(CandidateLevelIndices(), levelIndex) > 0; }
    RewardInfos Rewards() const override { return {RewardInfo::InfiniteRainbow(15), RewardInfo::Coin(500), RewardInfo::HeartInfinite(15)}; }

private:
    /// At the sixteenth level of an episode. Beyond level 2000 they come every forty levels.
    static std::vector<int> CandidateLevelIndices()
    {
        // An episode that starts at 120 gives 136. From 2000 on, an episode's own start no longer
        // sets the place: each one adds a point forty after the last, so 1996 is followed by 2036
        // and 2076. This relies on the episodes being listed in rising order.
        constexpr int unlockLevel = 100, firstOfRareOnes = 2000, levelsBetweenRareOnes = 40, placeInEpisode = 16;
        std::vector<int> candidates;
        for (const ThemeDrawInfo& episode : LevelEpisodeData::ThemeInfo().DrawInfos)
        {
            const int start = episode.StartLevelZeroBasedIndex;
            if (start < unlockLevel) continue;
            if (start < firstOfRareOnes) candidates.push_back(start + placeInEpisode);
            else if (!candidates.empty()) candidates.push_back(candidates.back() + levelsBetweenRareOnes);
        }
        return candidates;
    }
};

}

ChallengeLevelManager& ChallengeLevelHelper::Manager()
{
    // The manager keeps a reference to the initializer, which must therefore be built first and
    // outlive it. Statics are destroyed in reverse order, so it does.
    static const ChallengeLevelInitializer initializer;
    static ChallengeLevelManager manager(initializer);
    return manager;
}

bool ChallengeLevelHelper::CanShowChance()
{
    // The cheat comes first and passes over the place on the road, the number of levels begun and
    // the season record alike.
    return EnabledByCheat || (Manager().CanShowChance() && SeasonRecord::MayRun("ChallengeLevel"));
}

void ChallengeLevelHelper::SkipLevel()
{
    Manager().SkipChance();
    EnabledByCheat = false;
}

void ChallengeLevelHelper::UseLevel()
{
    Manager().ExhaustChance();
    EnabledByCheat = false;
}

void ChallengeLevelHelper::Reset()
{
    Manager().Reset();
    HasShownTutorial = false;
    EnabledByCheat = false;
}

void ChallengeLevelHelper::SetLevelOnCheat(int level)
{
    // NextLevel is one more than the count, so level 3 needs a count of 2.
    if (::Define::IsTesting()) Manager().SetExhaustCountForce(level - 1);
}

void ChallengeLevelHelper::SendCustomLog(Result result, float narrowness)
{
    const auto uses = LogHelper::GetUsedItemCount;
    const bool isPlayed = result != Result::Skip;
    // The values carry no names, so their order matters. Narrowness has two places, one for a win
    // and one for a loss, and the other stays 0. The count already includes a level that was
    // played, since UseLevel ran before it opened: level 3 is logged with 3, while skipping it is
    // logged with 2.
    LogHelper::SendCustomLog("challenge",
                             {Manager().ExhaustCount(), PlayerInfo::HighestClearedLevelIndex(), uses(ItemId::Line), uses(ItemId::Bomb),
                              uses(ItemId::Rainbow), int(result), result == Result::Clear ? narrowness : 0.f,
                              result == Result::Fail ? narrowness : 0.f, uses(ItemId::Hammer), uses(ItemId::HoneyBrush),
                              uses(ItemId::HoneyStick), uses(ItemId::MiniBomb), isPlayed ? LogHelper::UsedCoinCountByPlayBooster : 0,
                              isPlayed ? ContinueManager::UsedCoinOnThisPlay() : 0, uses(ItemId::MagicGlove)});
}

// ---- the level

namespace
{

// Grants nothing itself: BookWin below claims the rewards.
Task<WayOn> ShowClearPopup(GameEndResult, Cancellation::Token)
{
    co_await PopupUtility::ShowAsync<ChallengeLevelClearPopup>();
    co_return WayOn{};
}

Task<WayOn> ShowFailPopup(GameEndResult, Cancellation::Token)
{
    co_await PopupUtility::ShowAsync<ChallengeLevelFailPopup>();
    co_return WayOn{};
}

const ListEntry challengeLevels(LevelKind::All, LevelPlayMode::Challenge, []
{
    const LevelKind ofTheMap = LevelKind::Of(LevelPlayMode::Normal);
    return LevelKind{.levelSet = "002_CHALLENGE",
                     .StageName = [](const PlayPageParam& level) { return fmt::format("002_CHALLENGE/{0}", level.oneBasedLevelIndex); },
                     .Theme = [](int) { return DynamicThemeHelper::Theme::ChallengeLevel; },
                     .Background = ofTheMap.Background,
                     .Pay = ofTheMap.Pay,
                     .GiveBack = ofTheMap.GiveBack,
                     .BeforeLoading =
                         [](const PlayPageParam& level)
    {
        if (level.isSolver) return; // whoever comes along with it has been chosen
        const CharacterIndex recommended = CharacterBoosterHelper::GetRecommendIndex(level.oneBasedLevelIndex, LevelPlayMode::Challenge);
        const bool isNobody = recommended.Value < 0; // as in the map's first levels, whose list this reads
        // A negative index is not passed on; a random character takes its place.
        CharacterBoosterHelper::SelectBooster(isNobody ? CustomCharacterBoosterIndex::GetRandomIndex() : recommended);
    },
                     .isHard = true,
                     .hasBonusTime = false,
                     .AfterWin = ShowClearPopup,
                     .AfterLoss = ShowFailPopup,
                     .AskToLeave = [] { return PopupUtility::ShowAsync<ChallengeLevelQuitPopup>(); },
                     .BookWin = [](const GameEndResult&)
    { RewardManager::Claim({ChallengeLevelHelper::Rewards(), "challengelevel", GainWhere::ChallengeLevel}); }};
});

const ListEntry reportsTheEnd(LevelRecords::Ended, LevelRecords::Phase::Counts,
                              [](const GameEndResult& result, Ptr<PlayGameController> level)
{
    // Without its controller there is no narrowness to compute, so such an end is not logged.
    if (result.playPageParam->LevelPlayMode != LevelPlayMode::Challenge || !level) return;
    const bool isWin = result.endReason == GameEndReason::WIN;
    ChallengeLevelHelper::SendCustomLog(isWin ? ChallengeLevelHelper::Result::Clear : ChallengeLevelHelper::Result::Fail,
                                        level->ComputeNarrowness(isWin, result.remainMove));
});

// ---- the offer

constexpr std::string_view chanceId = "challenge_chance";
// Answers to the id that Offer stakes. The amount does not matter, as one chance is staked at a
// time.
const ListEntry takesTheChanceBack(RewardManager::CountHandlers, chanceId,
                                   [](int, std::string_view) { ChallengeLevelHelper::Manager().TakeBackChance(); });

/// The chance is used up only when there is a level to play, and that opens. One whose file is damaged can still be skipped.
Task<> Offer()
{
    // Closing the popup matches neither branch below: nothing is recorded, and the chance stays
    // open.
    const ReadyResult choice = co_await PopupUtility::ShowAsync<ChallengeLevelReadyPopup>();
    if (choice == ReadyResult::Skip)
    {
        ChallengeLevelHelper::SkipLevel();
        ChallengeLevelHelper::SendCustomLog(ChallengeLevelHelper::Result::Skip, 0);
    }
    if (choice == ReadyResult::Play)
    {
        // The level has to be picked before UseLevel raises the count. With two begun this gives
        // level 3; afterwards NextLevel would give 4.
        const Ref<PlayPageParam> level = PlayPageParam::Of(LevelPlayMode::Challenge, ChallengeLevelHelper::NextLevel());
        if (level)
        {
            ChallengeLevelHelper::UseLevel();
            GameSave::Stake::Add(RewardInfo::Create(chanceId, 1)); // a kill while it loads costs no challenge
        }
        // Once the level starts, the lobby need not choose again. If it does not, the lobby is
        // told that its choice may have changed.
        if (LevelRoad::Start(level)) co_return;
    }
    NextToPlay::Changed();
}

const ListEntry comesNext(NextToPlay::Choices, 30, []() -> std::optional<NextToPlay>
{
    if (!ChallengeLevelHelper::CanShowChance()) return std::nullopt;
    return NextToPlay{DynamicThemeHelper::Theme::ChallengeLevel, Localized("Challenge[newline]Level"), [] { Offer().Start(); }};
});

// ---- for testers

const ListEntry playsAny(CheatElements::Strip, 60, []
{
    return CheatElements::StripButton{"Challenge", [](const std::string& typed)
    {
        int level = 0;
        if (!FromText(level, Trim(typed)))
        {
            MessageBoxAnim::ShowText("Input ChallengeLevel Index on InputField", 1000, 1);
            return;
        }
        // Typing 12 gives level 10, and 0 or less gives level 1, as the manager clamps the count
        // at 0. Offer does not ask CanShowChance, so the popup opens anywhere on the road.
        ChallengeLevelHelper::SetLevelOnCheat(std::min(level, ChallengeLevelHelper::Manager().Initializer.ChallengeLevelCount()));
        Offer().Start();
    }};
});

const ListEntry opensAChance(CheatManager::Beside, 20,
                             CheatManager::On<LevelPage>({"Set Enable ChallengeLevel", []
{
    // Stays set until the offer is skipped or its level is used, or until a reset; merely closing
    // the popup keeps it.
    ChallengeLevelHelper::EnabledByCheat = true;
    CheatElements::ShowInLobby();
}}));

const ListEntry beginsAnew(CheatManager::Beside, 21,
                           CheatManager::On<LevelPage>({"Reset ChallengeLevel", []
{
    // Also forgets that the tutorial was shown, so the next offer explains itself again.
    ChallengeLevelHelper::Reset();
    CheatElements::ShowInLobby();
}}));

}
