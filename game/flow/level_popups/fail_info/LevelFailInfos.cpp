/*
 * Supplies lines for both warnings, each a class that decides by the level at hand whether it
 * applies. The static entry after a class puts its template's name into a list at start-up, so
 * FailInfoSelector can build the line without knowing the class. The lines keep no copy of the
 * level's state but read it at each call.
 */
#include "engine/text/Text.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelLife.h"
#include "game/rewards/CustomHeartController.h"

using namespace Custom;

static bool IsOrdinaryLevel() { return CurrentGameData::Kind().isOfTheMap; }

class StarFailInfo final : public FailInfo
{
    DESCRIBE(StarFailInfo, FailInfo)

public:
    // This holds for every level of the map, but Star is the lowest order, so the line is seen
    // only when no other in its list holds.
    bool CanShow() const override { return IsOrdinaryLevel(); }
};
REGISTER(StarFailInfo)
static const ListEntry starLine(FailInfo::Lines, FailInfoOrder::Star, [] { return "StarFailInfo"; });

/// The last star of an episode.
class StarFailInfoAdditional final : public FailInfo
{
    DESCRIBE(StarFailInfoAdditional, FailInfo, gaugeText)

public:
    // The tests run from left to right, so the episode is looked up only for a level up to
    // MaxLevel.
    bool CanShow() const override { return IsOrdinaryLevel() && IsOnTheMap() && Episode(false).IsOnLastLevel(); }
    void Redraw() override
    {
        // Both numbers are the same on purpose: an episode of 15 levels reads 15/15, the full
        // gauge that winning this level would have brought.
        if (gaugeText) gaugeText->SetText(fmt::format("{0}/{1}", TargetValue(), TargetValue()));
    }

private:
    static bool IsOnTheMap() { return CurrentGameData::LevelIndex() <= LevelEpisodeData::MaxLevel(); } // its maker may try a later one
    static LevelEpisodeData::CurrentEpisodeInfo Episode(bool includeComplete)
    {
        return LevelEpisodeData::GetCurrentEpisodeInfo(CurrentGameData::LevelIndex(), includeComplete);
    }
    static int TargetValue() { return Episode(true).levelCount; } // of the one that it ends, not of the next

    Weak<Text> gaugeText;
};
REGISTER(StarFailInfoAdditional)
static const ListEntry lastStarLine(FailInfo::AdditionalLines, FailInfoOrder::Star, [] { return "StarFailInfoAdditional"; });

class HeartFailInfo final : public FailInfo
{
    DESCRIBE(HeartFailInfo, FailInfo, warningBubble)

public:
    bool CanShow() const override { return IsOrdinaryLevel() && LevelLife::IsAtStake(); }
    void Redraw() override
    {
        // The bubble is set both ways, because it may still be on from an earlier Setup.
        if (warningBubble) warningBubble->SetActive(!HeartSystemHelper::IsAnyHeart());
    }

private:
    Weak<Node> warningBubble; // it is the last life
};
REGISTER(HeartFailInfo)
static const ListEntry heartLine(FailInfo::Lines, FailInfoOrder::Heart, [] { return "HeartFailInfo"; });

class ChallengeLevelFailInfo final : public FailInfo
{
    DESCRIBE(ChallengeLevelFailInfo, FailInfo)

public:
    bool CanShow() const override { return CurrentGameData::Kind().mode == LevelPlayMode::Challenge; }
};
REGISTER(ChallengeLevelFailInfo)
static const ListEntry challengeLine(FailInfo::Lines, FailInfoOrder::ChallengeLevel, [] { return "ChallengeLevelFailInfo"; });

/// A maker's trial, which costs nothing: what else is told of giving up isn't true there.
class TrialFailInfo final : public FailInfo
{
    DESCRIBE(TrialFailInfo, FailInfo)

public:
    bool CanShow() const override { return LevelLife::IsTrial(); }
    // Trial is the highest order, so this line wins over any other that holds, and HasLastWord is
    // then true.
    bool IsLastWord() const override { return true; }
};
REGISTER(TrialFailInfo)
static const ListEntry trialLine(FailInfo::Lines, FailInfoOrder::Trial, [] { return "TrialFailInfo"; });
