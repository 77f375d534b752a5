#pragma once

#include "engine/drawing/Sprite.h"
#include "game/data/RewardInfo.h"
#include "game/data/SavedValue.h"
#include "game/levels/ThemeInfo.h"

/// The player's road: its levels and episodes, their backgrounds and their rewards. Levels count from 1.
class LevelEpisodeData
{
    using Sprite = Ref<Sprite>;

public:
    static constexpr std::string_view MainBG = "MainBG", PlayBG = "PlayBG";
    static constexpr std::string_view MarshmallowCupBgImageName = "bg_marshmallowcup", MinigameEndBgImageName = "bg_minigame",
                                      Minigame2BgImageName = "bg_minigame_02", DailyEventBgImageName = "bg_dailyevent",
                                      ChristmasBgImageName = "bg_splash_christmas", HalloweenBgImageName = "bg_halloween",
                                      Thanksgiving = "bg_thanksgiving", ValentineBgImageName = "bg_valentine",
                                      MONTH_1_Bgame = "bg_month_01";

    struct CurrentEpisodeInfo
    {
        int zeroBasedEpisodeIndex = 0, levelCount = 0, clearedLevelCount = 0;

        bool IsOnLastLevel() const { return levelCount >= 1 && (clearedLevelCount == 0 || clearedLevelCount == levelCount); } // between two
        bool operator==(const CurrentEpisodeInfo&) const = default;
    };

    // ---- levels and episodes

    static const Custom::ThemeInfo& ThemeInfo(); // throws when the table cannot be read
    static int MaxLevel(); // as it was last known; this loads nothing
    static void SetMaxLevel(int value);
    static int NextLevelIndex(); // the last one when all are cleared
    static bool IsAllClear();

    static const Custom::ThemeDrawInfo& GetDrawInfo(int levelIndex) { return *ThemeInfo().GetDrawInfoFromLevelIndex(levelIndex); }
    static int GetEpisodeNumber(int levelIndex) { return ThemeInfo().GetEpisodeNumber(levelIndex); }
    static int GetOneBasedLevelIndexInTheme(int levelIndex) { return ThemeInfo().GetOneBasedLevelIndexInTheme(levelIndex); }
    static int GetCurrentEpisodeIndex();

    /// Who has just ended an episode stands at its end with includeComplete, else at the start of the next.
    static CurrentEpisodeInfo GetCurrentEpisodeInfo(bool includeComplete);
    static CurrentEpisodeInfo GetCurrentEpisodeInfo(int oneBasedLevelIndex, bool includeComplete);
    static bool NeedEpisodeChangeAnimation(const CurrentEpisodeInfo& info);

    // ---- backgrounds

    static std::vector<std::string>& BgNames(); // by episode; in a season one for all
    static void Initialize(); // for the season that it is
    static std::string GetBgName(int zeroBasedIndex); // empty without any
    static std::string GetMainBgName() { return GetBgName(GetCurrentEpisodeIndex()); }
    static bool IsEpisodeBg(); // not a season's

    static Sprite LoadBgSprite(std::string_view type, std::string_view imageName, bool caching);
    static Sprite LoadBgSprite(int zeroBasedIndex, bool isMainBg, bool caching)
    {
        return LoadBgSprite(isMainBg ? MainBG : PlayBG, GetBgName(zeroBasedIndex), caching);
    }
    static Sprite GetCurrentMainBg() { return LoadBgSprite(GetCurrentEpisodeIndex(), true, true); }
    static Sprite GetPrevMainBg(); // of the level before, since a place may have no level
    static Sprite GetNextMainBg(); // another one at each call
    static Sprite GetPlayBg(int levelIndex);
    static Sprite GetMarshmallowCupBg() { return LoadBgSprite(PlayBG, MarshmallowCupBgImageName, true); }
    static Sprite GetMinigameBg() { return LoadBgSprite(PlayBG, MinigameEndBgImageName, false); }
    static Sprite GetMinigame2Bg() { return LoadBgSprite(PlayBG, Minigame2BgImageName, false); }
    static Sprite GetDailyEventBg() { return LoadBgSprite(PlayBG, DailyEventBgImageName, false); }
    static void ClearSpriteCache(bool useUnloadUnusedAssets);

    // ---- rewards

    static RewardInfos GetEpisodeRewards(int clearedLevelIndex);
    static RewardInfos GetMilestoneRewards();
    static RewardInfos GetRandomBoosterReward(int readyboosterCnt, int playboosterCnt); // none twice

    // The highest cleared level when each was last paid: write it as the mark of the claim.
    static inline SavedValue<int> LastGainedRewardLevel{"LAST_EPISODE_REWARD_GAIN_LEVEL", InCloud};
    static inline SavedValue<int> LastGainedMilestoneLevel{"LAST_MILESTONE_REWARD_GAIN_LEVEL", InCloud};

    // For the highest cleared level; what was passed over earlier is not paid.
    static bool IsEpisodeRewardUnpaid();
    static bool IsMilestoneUnpaid();

private:
    static void SetMonthMainBG();

    [[clang::no_destroy]] static inline std::optional<std::vector<std::string>> bgNames;
    [[clang::no_destroy]] static inline Sprite CachedMainBG, CachedPlayBG;
    static inline const Custom::ThemeInfo* themeInfo = nullptr;
    static inline size_t cachedBgIndex = 0;
};
