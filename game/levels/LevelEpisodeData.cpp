/*
 * Works out from the highest cleared level and the table of episodes where the player stands,
 * which background belongs there and which rewards are due. The table is fetched on first use
 * through LevelDownloadHelper and kept by pointer. The list of background names is built on demand
 * and again by each Initialize, while sprites are cached one per type. Whether a reward is due
 * also depends on the saved mark of the last claim, which the claiming code has to write.
 */
#include "game/levels/LevelEpisodeData.h"

#include "engine/core/Random.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/QualitySettingHandler.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/SeasonThemeHelper.h"

using Custom::PlayerInfo;

static const DataSyncTarget showsWhereThePlayerIs({}, LevelEpisodeData::Initialize);

// ---- levels and episodes

const Custom::ThemeInfo& LevelEpisodeData::ThemeInfo()
{
    // A failed load leaves the pointer null, so the next call tries again.
    if (!themeInfo) themeInfo = Custom::LevelDownloadHelper::LoadThemeInfo();
    if (!themeInfo) throw std::runtime_error("there is no table of episodes");
    return *themeInfo;
}

static SavedValue<int> lastMaxLevel{"LEVEL_EPISODE_MAX_LEVEL", OnPhone, 700};
// The saved number stands in until ThemeInfo has been called with success; 700 is its default.
int LevelEpisodeData::MaxLevel() { return themeInfo ? themeInfo->MaxLevel : lastMaxLevel(); }
void LevelEpisodeData::SetMaxLevel(int value) { lastMaxLevel = value; }
// With 700 levels, both 699 and 700 cleared give 700. Unlike MaxLevel this needs the table and
// throws without it.
int LevelEpisodeData::NextLevelIndex() { return std::min(PlayerInfo::HighestClearedLevelIndex() + 1, ThemeInfo().MaxLevel); }
bool LevelEpisodeData::IsAllClear() { return PlayerInfo::HighestClearedLevelIndex() >= MaxLevel(); }

int LevelEpisodeData::GetCurrentEpisodeIndex()
{
    return GuardOr(0, [] { return GetDrawInfo(NextLevelIndex()).ZeroBasedEpisodeIndex; });
}

auto LevelEpisodeData::GetCurrentEpisodeInfo(bool includeComplete) -> CurrentEpisodeInfo
{
    return GetCurrentEpisodeInfo(PlayerInfo::HighestClearedLevelIndex(), includeComplete);
}

auto LevelEpisodeData::GetCurrentEpisodeInfo(int level, bool includeComplete) -> CurrentEpisodeInfo
{
    return Guard([&]() -> CurrentEpisodeInfo
    {
        const Custom::ThemeInfo& table = ThemeInfo();
        // The first match wins, so the episodes must be in ascending order. If the first two have
        // 20 levels each, level 20 gives episode 0 with 20 of 20 cleared when includeComplete is
        // set, else episode 1 with 0 of 20.
        for (const Custom::ThemeDrawInfo& episode : table.DrawInfos)
            if (level < episode.LastLevel() || (includeComplete && level == episode.LastLevel()))
                return {episode.ZeroBasedEpisodeIndex, episode.LevelCount, level - episode.StartLevelZeroBasedIndex};
        // Past the last episode: the index is one beyond the table, with nothing cleared.
        if (level == table.MaxLevel) return {int(table.DrawInfos.size()), 20, 0};
        Q7NLogger::LogError("(LevelEpisodeData.GetCurrentEpisodeInfo) Invalid LevelIndex: {0}", level);
        // A level count of 0 makes IsOnLastLevel false, so a bad level triggers neither a reward
        // nor an animation.
        return {};
    });
}

bool LevelEpisodeData::NeedEpisodeChangeAnimation(const CurrentEpisodeInfo& info)
{
    // Names are compared, not indexes, so neighbouring episodes that share a picture need no
    // animation.
    return info.IsOnLastLevel() && GetBgName(info.zeroBasedEpisodeIndex) != GetBgName(info.zeroBasedEpisodeIndex + 1);
}

// ---- backgrounds

std::vector<std::string>& LevelEpisodeData::BgNames()
{
    if (!bgNames) Initialize();
    return *bgNames;
}

void LevelEpisodeData::Initialize()
{
    const std::string_view seasonal = SeasonThemeHelper::BgNameOf(SeasonThemeHelper::CurrentTheme());
    // Starts an empty list, also on a repeated call. It must come before the filling below, which
    // dereferences the optional.
    bgNames.emplace();
    if (seasonal.empty()) SetMonthMainBG();
    else bgNames->emplace_back(seasonal);
}

void LevelEpisodeData::SetMonthMainBG()
{
    if (PlayerPrefsHelper::Now().Month() == 1 && PlayerInfo::HighestClearedLevelIndex() >= 1100)
    {
        bgNames->emplace_back(MONTH_1_Bgame);
        return;
    }
    int place = 1;
    // Each number is how many episodes in a row share a picture: 2, 1 gives bg_001, bg_001,
    // bg_002. The 14 numbers add up to 56 names.
    for (const int episodes : {2, 1, 1, 1, 1, 2, 3, 5, 5, 7, 3, 10, 10, 5})
        bgNames->insert(bgNames->end(), size_t(episodes), fmt::format("bg_{:03}", place++));
}

std::string LevelEpisodeData::GetBgName(int zeroBasedIndex)
{
    const std::vector<std::string>& names = BgNames();
    // Clamping lets episodes beyond the list keep the last picture, and lets a list of one name
    // serve every episode.
    return names.empty() ? "" : names[size_t(std::clamp(zeroBasedIndex, 0, int(names.size()) - 1))];
}

bool LevelEpisodeData::IsEpisodeBg()
{
    const std::string name = GetMainBgName();
    // A new seasonal picture has to be added here, or it counts as an episode's.
    return name != ChristmasBgImageName && name != HalloweenBgImageName && name != Thanksgiving && name != ValentineBgImageName;
}

auto LevelEpisodeData::LoadBgSprite(std::string_view type, std::string_view imageName, bool caching) -> Sprite
{
    // Each of the two types remembers one picture; other types have no slot and are loaded anew.
    // With caching off, a matching picture in the slot is still used, but the slot is not changed.
    Sprite* const slot = type == MainBG ? &CachedMainBG : type == PlayBG ? &CachedPlayBG : nullptr;
    if (slot && *slot && (*slot)->Name() == imageName) return *slot;
    const bool isSmall = type == MainBG && Optimization::QualitySettingHandler::IsLowSpecAndroidDevice();
    const std::string path = fmt::format("{}/{}{}", type, imageName, isSmall ? "_lq" : "");
    if (!Assertion::Check(Engine::Sprite::Exists(path), "(LoadBgSprite) sprite is null!")) return nullptr;
    const Sprite sprite = Engine::Sprite::Named(path);
    if (caching && slot) *slot = sprite;
    return sprite;
}

auto LevelEpisodeData::GetNextMainBg() -> Sprite
{
    // The counter only grows and the remainder wraps it: with 56 names, the 57th call is back at
    // the first.
    const size_t index = cachedBgIndex++;
    return BgNames().empty() ? nullptr : LoadBgSprite(int(index % BgNames().size()), true, true);
}

auto LevelEpisodeData::GetPlayBg(int levelIndex) -> Sprite
{
    return Guard([&] { return LoadBgSprite(GetDrawInfo(levelIndex).ZeroBasedEpisodeIndex, false, true); });
}

auto LevelEpisodeData::GetPrevMainBg() -> Sprite
{
    // With nothing cleared the next level is 1, and the maximum keeps the lookup at 1 instead of
    // 0.
    const int episode = GuardOr(0, [] { return GetDrawInfo(std::max(NextLevelIndex() - 1, 1)).ZeroBasedEpisodeIndex; });
    return LoadBgSprite(episode, true, false);
}

void LevelEpisodeData::ClearSpriteCache(bool useUnloadUnusedAssets)
{
    // The references go first, since sprites still held here would be in use during the unload.
    CachedMainBG = CachedPlayBG = nullptr;
    if (useUnloadUnusedAssets) Resources::UnloadUnused();
}

// ---- rewards

static void DrawBoosters(RewardInfos& drawn, RewardInfos pool, int count)
{
    // Drawn entries leave the pool, which is a copy, so none comes twice. Asking for 5 out of 3
    // gives 3.
    for (; count > 0 && !pool.empty(); --count)
    {
        const auto chosen = pool.begin() + Random::Range(0, int(pool.size()));
        drawn.push_back(*chosen);
        pool.erase(chosen);
    }
}

RewardInfos LevelEpisodeData::GetRandomBoosterReward(int readyboosterCnt, int playboosterCnt)
{
    using R = RewardInfo;
    RewardInfos drawn;
    DrawBoosters(drawn, {R::Line(1), R::Bomb(1), R::Rainbow(1)}, readyboosterCnt);
    DrawBoosters(drawn, {R::Hammer(1), R::HoneyBrush(1), R::HoneyStick(1), R::MiniBomb(1), R::MagicGlove(1)}, playboosterCnt);
    return drawn;
}

static RewardInfos FillChest(int readyBoosters, int playBoosters, const RewardInfos& fixed = {})
{
    RewardInfos chest = LevelEpisodeData::GetRandomBoosterReward(readyBoosters, playBoosters);
    chest.insert(chest.end(), fixed.begin(), fixed.end());
    chest.push_back(RewardInfo::Coin(300));
    return chest;
}

RewardInfos LevelEpisodeData::GetEpisodeRewards(int clearedLevelIndex)
{
    // The small chests are filled once for as long as the game runs.
    static const RewardInfos InitialEpisodeReward = FillChest(1, 0, {RewardInfo::Hammer(1)});
    static const std::array EpisodeRewardsNormal{FillChest(1, 0, {RewardInfo::HoneyStick(1)}), FillChest(1, 1), FillChest(1, 1),
                                                 FillChest(1, 1)};

    const int episode = GetDrawInfo(clearedLevelIndex).ZeroBasedEpisodeIndex;
    if (clearedLevelIndex <= ThemeInfo().DrawInfos[0].LevelCount) return InitialEpisodeReward;
    // These two ranges draw anew at each call, so whoever shows a chest must keep the result to
    // pay out the same one.
    if (clearedLevelIndex >= 100 && clearedLevelIndex <= 980) return FillChest(2, 2);
    if (clearedLevelIndex >= 1000) return FillChest(0, 3, {RewardInfo::Line(1), RewardInfo::Bomb(1), RewardInfo::Rainbow(1)});
    // Reached after the first episode by levels below 100 and by 981 to 999. Episodes 1 to 4 take
    // chests 0 to 3, and episode 5 starts again at 0.
    return EpisodeRewardsNormal[size_t(std::max(episode - 1, 0)) % EpisodeRewardsNormal.size()];
}

RewardInfos LevelEpisodeData::GetMilestoneRewards()
{
    RewardInfos rewards{RewardInfo::Coin(1000), RewardInfo::Line(1), RewardInfo::Bomb(1), RewardInfo::Rainbow(1)};
    if (PlayerInfo::HighestClearedLevelIndex() != ThemeInfo().MaxLevel) rewards.push_back(RewardInfo::HeartInfinite(60));
    return rewards;
}

bool LevelEpisodeData::IsEpisodeRewardUnpaid()
{
    // The mark is needed at level 0 too: no cleared levels also counts as being on the last one,
    // and only a mark of 0 or more, as in 0 < 0, refuses the reward.
    return LastGainedRewardLevel() < PlayerInfo::HighestClearedLevelIndex() && GetCurrentEpisodeInfo(true).IsOnLastLevel();
}

bool LevelEpisodeData::IsMilestoneUnpaid()
{
    const int cleared = PlayerInfo::HighestClearedLevelIndex();
    // 2000 cleared with a mark of 1000 is due if an episode ends there. At 2001 it no longer is,
    // whether claimed or not.
    return cleared % 1000 == 0 && LastGainedMilestoneLevel() < cleared && GetCurrentEpisodeInfo(true).IsOnLastLevel();
}
