#pragma once

#include "engine/core/Describe.h"

/// Which tip a loading screen shows: that of the booster which the level brings, or the next of those that the player has met.
class LoadingData
{
public:
    NAMED_MEMBER_ENUM(LoadingImageType, Line, Bomb, Rocket, Rainbow, Hammer, HoneyBrush, HoneyStick, MiniBomb, MagicGlove,
                      CharacterBoosterRed, CharacterBoosterBlue, CharacterBoosterYellow, CharacterBoosterGreen, CharacterBoosterRainbow)
    struct LoadImageData
    {
        int LevelIndex;
        LoadingData::LoadingImageType LoadingImageType;
        bool (*MustExposeCheckCondition)() = nullptr; // with one, it joins the others only after it was shown because that held
    };

    static LoadingImageType GetRandomType();
    static LoadingImageType GetLoadingImageType(bool goToPlay, int levelIndex);

    static void ResetShuffledImageTypes(int levelIndex);
    static const std::vector<LoadingImageType>& ShuffledImageTypes() { return shuffledImageTypes; }
    static std::span<const LoadImageData> NewImageUnlockLevel();
    static const LoadImageData* GetMustExposeImageData(int levelIndex);
    static const LoadImageData* GetLoadingDataAtLevel(int levelIndex);

    static bool IsLoadingImageExposed(LoadingImageType imageType);
    static void SetLoadingImageExposed(LoadingImageType imageType);

private:
    static bool IsWithheld(const LoadImageData& data)
    {
        return data.MustExposeCheckCondition && !IsLoadingImageExposed(data.LoadingImageType);
    }

    static inline std::vector<LoadingImageType> shuffledImageTypes;
    static inline size_t currentIndex = 0;
};
