#pragma once

#include "engine/core/Describe.h"
#include "foundation/utility/SingletonScriptableBase.h"

/// One episode of the heroes' story.
struct HeroStoryDrawInfo
{
    DESCRIBE_RECORD(HeroStoryDrawInfo, episodeNumber, episodeUnlockLevel, episodeName, bgNameOnLock, bgNameOnUnlock, storyPopupName)

    static HeroStoryDrawInfo Create(int episodeNumber, std::string episodeName, std::string storyPopupName = {});
    static std::string GetIllustName(int oneBasedIndex, bool isLock);

    int episodeNumber = 0; // from 1
    int episodeUnlockLevel = 0; // so many levels must be cleared
    std::string episodeName; // the key of its title
    std::string bgNameOnLock, bgNameOnUnlock;
    std::string storyPopupName; // empty when there is nothing to play
};

/// The episodes, by number: those that assets/HeroStoryDataContainer.json lists, or else the first thirteen.
class HeroStoryDataContainer final : public Q7NModule::Utility::SingletonScriptableBase<HeroStoryDataContainer>
{
    DESCRIBE(HeroStoryDataContainer, void, storyInfos)

public:
    HeroStoryDataContainer();
    std::string GetPathUnderResourcesFolder() const override { return "HeroStoryDataContainer"; }

    static int ItemCount() { return int(Instance()->storyInfos.size()); }
    static const HeroStoryDrawInfo* GetInfoOrDefault(int oneBasedIndex);
    /// The first, when none is open yet.
    static const HeroStoryDrawInfo* GetLastUnlockedInfoOn(int currentLevel);

    std::vector<HeroStoryDrawInfo> storyInfos;

protected:
    void OnInitialize() override { std::ranges::stable_sort(storyInfos, {}, &HeroStoryDrawInfo::episodeNumber); }
};
