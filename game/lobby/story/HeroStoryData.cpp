/*
 * Builds the default list of episodes and finds one by its number or by the player's level. The
 * search by level relies on the ascending order into which the container's OnInitialize sorts
 * them.
 */
#include "game/lobby/story/HeroStoryData.h"

#include "game/lobby/story/ShowStoryPopup.h"

HeroStoryDrawInfo HeroStoryDrawInfo::Create(int episodeNumber, std::string episodeName, std::string storyPopupName)
{
    // Episode 1 opens at level 0, episode 2 at 20 and episode 13 at 240.
    constexpr int LevelsPerEpisode = 20;
    return {.episodeNumber = episodeNumber,
            .episodeUnlockLevel = (episodeNumber - 1) * LevelsPerEpisode,
            .episodeName = std::move(episodeName),
            .bgNameOnLock = GetIllustName(episodeNumber, true),
            .bgNameOnUnlock = GetIllustName(episodeNumber, false),
            .storyPopupName = std::move(storyPopupName)};
}

std::string HeroStoryDrawInfo::GetIllustName(int oneBasedIndex, bool isLock)
{
    // Episode 7 gives img_bg_007_lock_illustlist while locked and img_bg_007_illustlist once open.
    return fmt::format("img_bg_{:03}{}_illustlist", oneBasedIndex, isLock ? "_lock" : "");
}

HeroStoryDataContainer::HeroStoryDataContainer()
{
    storyInfos.push_back(HeroStoryDrawInfo::Create(1, "Cotton candy tornado", ShowStoryPopup::DescribedName));
    // The number is the size of the list so far plus one, so a name put in between renumbers those
    // after it.
    for (const char* name : {"Gingerbread rescue", "Ice cream flood", "Pudding landing", "Chocolate Jungle", "Rainbow Jelly Jump",
                             "New Hero, Zoduv", "Cookie House Escape", "Across the Honey River", "Colorful Snow Cup",
                             "Tingling Peppermint Stick", "We Just Cake It!", "Frogs’ Gummy Attack"})
        storyInfos.push_back(HeroStoryDrawInfo::Create(int(storyInfos.size()) + 1, name));
}

const HeroStoryDrawInfo* HeroStoryDataContainer::GetInfoOrDefault(int oneBasedIndex)
{
    for (const HeroStoryDrawInfo& info : Instance()->storyInfos)
        if (info.episodeNumber == oneBasedIndex) return &info;
    return nullptr;
}

const HeroStoryDrawInfo* HeroStoryDataContainer::GetLastUnlockedInfoOn(int currentLevel)
{
    const HeroStoryDrawInfo* last = nullptr;
    // The first entry is taken whatever its level. Level 45 then passes 20 and 40 but not 60,
    // which gives episode 3. An empty list gives null.
    for (const HeroStoryDrawInfo& info : Instance()->storyInfos)
        if (!last || info.episodeUnlockLevel <= currentLevel) last = &info;
    return last;
}
